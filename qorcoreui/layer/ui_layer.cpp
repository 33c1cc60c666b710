#include "qorcoreui/layer/ui_layer.h"

#include <algorithm>

#include "base/call_if_set.h"
#include "base/logger.h"
#include "base/numbers.h"
#include "qorcoreui/layer/picture_place.h"
#include "qorcoreui/layer/ui_layer_group.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"
#include "qorcoreui_adapter/canvas/render_task.h"
#include "qorcoreui_adapter/thread/qor_ui_director.h"

namespace KIVO::QOR {

UILayer::UILayer() = default;

UILayer::~UILayer() {
    LeaveParent();
}

void UILayer::LeaveParent() {
    if (parent_ != nullptr) {
        parent_->DeleteChild(*this);
    }
}

int UILayer::GetOpenedClips() const {
    return renderTask_ != nullptr ? renderTask_->GetOpenedClips() : 0;
}

void UILayer::SetDirty() {
    RequestUpdate();
    RequestCopy();
}

void UILayer::RequestUpdate() {
    // A group that is marked already will be visited, so its ancestors need no mark.
    for (UILayer* above = parent_; above != nullptr && !above->updateChildren_;
         above = above->parent_) {
        above->updateChildren_ = true;
    }
}

void UILayer::RequestCopy() {
    if (state_ < DIRTY) {  // a layer that was added or removed keeps that state
        state_ = DIRTY;
        RequestParentDirty();
    }
}

void UILayer::RequestParentDirty() {
    for (UILayer* layer = parent_; layer != nullptr; layer = layer->parent_) {
        if (layer->state_ == CLEAN) {
            layer->state_ = CHILD_DIRTY;
        }
    }
}

void UILayer::Invalidate() {
    SetDirty();
    if (QORUIDirector* director = QORUIDirector::InstanceForThread()) {
        director->ScheduleDoFrame(/*force=*/false);
    } else {
        LogError("Please call Invalidate in UITread!");
    }
}

void UILayer::SetRenderDirty() {
    if (renderTask_ != nullptr) {
        renderTask_->SetDirty();
    }
}

void UILayer::AddToScene() {
    BeforeAddToScene();
    SetDirtyAdded();
    AfterAddToScene();
}

void UILayer::RemoveFromSceneGraph() {
    renderTask_.reset();
    InvalidatePosition();
    SetDirtyRemoved();
}

void UILayer::SetDirtyAdded() {
    state_ = ADDED;
    RequestParentDirty();
}

void UILayer::SetDirtyRemoved() {
    state_ = REMOVED;
    RequestParentDirty();
}

void UILayer::SetParent(UILayerGroup* parent) {
    parent_ = parent;
    InvalidatePosition();  // the position in the window depends on the parent
}

void UILayer::InvalidatePosition() {
    geometry_.changed = true;
    RequestUpdate();
}

void UILayer::SetPosition(int x, int y) {
    if (x == geometry_.x && y == geometry_.y) {
        return;
    }
    geometry_.x = x;
    geometry_.y = y;
    geometry_.changed = true;
    Invalidate();
}

void UILayer::SetWidth(int width) {
    if (width == geometry_.width) {
        return;
    }
    geometry_.width = width;
    geometry_.changed = true;
    if (renderTask_ != nullptr) {
        renderTask_->SetWidth(width);
    }
    Invalidate();
}

void UILayer::SetHeight(int height) {
    if (height == geometry_.height) {
        return;
    }
    geometry_.height = height;
    geometry_.changed = true;
    if (renderTask_ != nullptr) {
        renderTask_->SetHeight(height);
    }
    Invalidate();
}

void UILayer::SetRect(const RectT<int>& rect) {
    SetPosition(rect.x, rect.y);
    SetWidth(rect.width);
    SetHeight(rect.height);
}

bool UILayer::SetTransform(float ObjAbsGeometry::*field, float value) {
    if (NearlyEqual(geometry_.*field, value)) {
        return false;
    }
    geometry_.*field = value;
    geometry_.changed = true;
    RequestUpdate();
    return true;
}

bool UILayer::IsScaledOrTurned() const {
    return GetScaleX() != 1 || GetScaleY() != 1 || GetRotation() != 0;
}

void UILayer::SetPivotX(float x) {
    if (SetTransform(&ObjAbsGeometry::pivotX, x) && IsScaledOrTurned()) {
        Invalidate();
    }
}

void UILayer::SetPivotY(float y) {
    if (SetTransform(&ObjAbsGeometry::pivotY, y) && IsScaledOrTurned()) {
        Invalidate();
    }
}

void UILayer::SetScaleX(float scale) {
    if (SetTransform(&ObjAbsGeometry::scaleX, scale)) {
        Invalidate();
    }
}

void UILayer::SetScaleY(float scale) {
    if (SetTransform(&ObjAbsGeometry::scaleY, scale)) {
        Invalidate();
    }
}

void UILayer::SetRotation(float degrees) {
    if (SetTransform(&ObjAbsGeometry::rotation, degrees)) {
        Invalidate();
    }
}

void UILayer::SetAlpha(float alpha) {
    alpha_ = alpha > 0 ? std::min(alpha, 1.0f) : 0;
    hasAlpha_ = true;
    Invalidate();
}

void UILayer::SetRenderFlag(bool enabled) {
    if (enabled != renderFlag_) {
        renderFlag_ = enabled;
        Invalidate();
    }
}

void UILayer::SetDrawEnable(bool enabled) {
    if (enabled != drawEnable_) {
        drawEnable_ = enabled;
        Invalidate();
    }
}

void UILayer::SetClipMode(ClipMode mode) {
    requestedClipMode_ = mode;
    clipMode_ = mode;  // until Update resolves it
    // Layers below may come into view. This makes CanBeSeen count them as in view until the next
    // Update.
    geometry_.changed = true;
    SetChildrenDirty();
}

UILayer::ClipMode UILayer::ResolveClipMode(ClipMode parentMode) const {
    const bool isLikeParent = requestedClipMode_ == CLIP_LIKE_PARENT ||
                              (requestedClipMode_ == CLIP_BY_SCROLLERS && parentMode == CLIP_NEVER);
    return isLikeParent ? parentMode : requestedClipMode_;
}

bool UILayer::Update(bool force, const RectT<int>* clip) {
    // 1. The clip mode.
    clipMode_ = ResolveClipMode(parent_ != nullptr ? parent_->clipMode_ : CLIP_ALWAYS);

    // 2. The position, and what the ancestors leave of the rectangle there.
    const bool moved = force || geometry_.changed;
    if (moved) {
        geometry_.UpdateMatrix(parent_ != nullptr ? &parent_->geometry_ : nullptr);
    }
    if (clip == nullptr && parent_ != nullptr) {
        clip = &parent_->clipRect_;
    }
    clipRect_ = clip != nullptr ? geometry_.absRect.IntersectRect(*clip) : geometry_.absRect;
    if (moved) {
        geometry_.changed = false;
        CallIfSet(*positionChanged_);
    }

    // 3. The alpha. If it or the position has changed, the layers below have to follow.
    const bool faded = CalcAlpha();
    if (moved || faded) {
        updateChildren_ = true;
        RequestCopy();
    }
    return moved;
}

bool UILayer::CalcAlpha() {
    const bool inherits = parent_ != nullptr && parent_->hasCombinedAlpha_;
    const bool hasCombined = hasAlpha_ || inherits;
    const float combined = inherits ? alpha_ * parent_->combinedAlpha_ : alpha_;
    if (hasCombined == hasCombinedAlpha_ && NearlyEqual(combined, combinedAlpha_)) {
        return false;
    }
    hasCombinedAlpha_ = hasCombined;
    combinedAlpha_ = combined;
    return true;
}

bool UILayer::IsScrolledContent() const {
    return scrollsInParent && parent_ != nullptr && parent_->NeedClip();
}

const UILayer* UILayer::FindScrollContent() const {
    if (clipMode_ == CLIP_NEVER) {
        return nullptr;
    }
    const UILayer* above = parent_;
    while (above != nullptr && !above->IsScrolledContent()) {
        above = above->parent_;
    }
    return above;
}

RectT<int> UILayer::ClipByScrollers(const RectT<int>& area) const {
    const UILayer* content = FindScrollContent();
    return content != nullptr ? area.IntersectRect(content->GetCoveredRect()) : area;
}

bool UILayer::IsClippedAway() const {
    if (!clipRect_.IsEmpty()) {
        return false;
    }
    // A layer outside its scroller may still draw into the scroller, as a shadow does. So only the
    // clips inside the scroller can make the layer disappear.
    const UILayer* content = FindScrollContent();
    RectT<int> visible = geometry_.absRect;
    for (const UILayer* above = parent_; above != content; above = above->parent_) {
        if (above->NeedClip()) {
            visible = visible.IntersectRect(above->geometry_.absRect);
            if (visible.IsEmpty()) {
                return true;
            }
        }
    }
    return false;
}

RectT<int> UILayer::GetCoveredRect() const {
    if (IsScrolledContent()) {
        return parent_->GetCoveredRect();
    }
    if (NeedClip()) {
        return clipRect_;
    }
    return IsClippedAway() ? RectT<int>() : ClipByScrollers(GetDirtyRect());
}

bool UILayer::CanBeSeen() const {
    bool moved = false;
    for (const UILayer* layer = this; layer != nullptr; layer = layer->parent_) {
        if (!layer->IsVisible() || (layer->parent_ == nullptr && !layer->HasOutput())) {
            return false;
        }
        moved |= layer->geometry_.changed;
    }
    // If the layer or one above it has moved, the covered rectangle is out of date.
    return moved || !GetCoveredRect().IsEmpty();
}

void UILayer::Process(CanvasHolder& holder, const PicturePlace& parent) {
    if (renderTask_ == nullptr) {
        BeforeAddToScene();  // creates the render task of a layer that is in no scene
    }
    // A layer that begins or ends a clip does so even if it is hidden.
    const bool changesClip = GetOpenedClips() != 0;
    if (!IsVisible() && !changesClip) {
        return;
    }
    if (renderTask_ == nullptr || !renderTask_->NeedRenderToBitmap()) {
        return;  // there is nothing to draw, or it is a shadow, which pictures leave out
    }
    const PicturePlace place(*this, parent);
    if (changesClip) {
        // The new clip is for the siblings after this layer. The group restores the canvas after
        // its last child.
        holder.SetMatrix(place.GetMatrix());
        renderTask_->Render(holder);
    } else if (!place.IsUnclippedAndOutOfView()) {
        const int saves = holder.Save();
        place.PrepareCanvas(holder);
        renderTask_->Render(holder);
        holder.RestoreToCount(saves);
    }
}

}  // namespace KIVO::QOR
