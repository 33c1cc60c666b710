// Requests for a frame, layout, the rectangle in the parent, and the place on the screen.
//
// The parent calls Layout. That calls SetFrame, which stores the new rectangle. If the rectangle
// has changed or is the first in a scene, SizeChange moves and resizes the layers, and calls the
// hooks for position and size. Then Layout calls OnLayout, also if the component was only measured
// again.

#include <algorithm>
#include <optional>

#include "base/call_if_set.h"
#include "base/logger.h"
#include "base/trace.h"
#include "qor/component/ui_column_system.h"
#include "qor/component/ui_component.h"
#include "qor/component/ui_component_container.h"
#include "qorcoreui/geometry2d/qor_shapes.h"
#include "qorcoreui_adapter/thread/qor_ui_director.h"

namespace KIVO::QOR {

namespace {

Sides EdgesOf(const RectT<int>& rect) {
    return {rect.x, rect.y, SaturatingAdd(rect.x, rect.width), SaturatingAdd(rect.y, rect.height)};
}

int FixedOrZero(int configuredSize) {
    return UILayoutConfig::IsFixedSize(configuredSize) ? configuredSize : 0;
}

void ScheduleFrame() {
    if (QORUIDirector* director = QORUIDirector::InstanceForThread()) {
        director->ScheduleDoFrame(/*force=*/false);
    }
}

}  // namespace

// Asking for a frame. -----------------------------------------------------------------------------

void UIComponent::RequestLayout() {
    if (!CheckThread(/*throwException=*/true)) {
        return;
    }
    // The locale of the host may have changed, so its direction is read again.
    isDirtyLayoutDirectionFromContext_.store(true, std::memory_order_relaxed);
    WriteState(STATE_FORCE_LAYOUT, true);
    measureCache_.Clear();
    measureFlags_ |= LAYOUT_REQUESTED;
    // A request that comes while Layout measures is met by that same Layout. It must not go to the
    // ancestors: their layout has begun already, so they would keep it for the next frame. In that
    // frame the component might make the same request, and the frames would never end.
    if ((measureFlags_ & MEASURING_IN_LAYOUT) == 0) {
        if (parent_ != nullptr) {
            parent_->RequestLayout();
        } else if (addedToScene_) {
            ScheduleFrame();
        }
    }
    if (!IsScrollbarFadingEnabled()) {
        UpdateLayerAttributes();  // lays out the scroll bars, which are always visible
    }
}

void UIComponent::Invalidate() {
    if (CheckThread(/*throwException=*/true)) {
        SetDirty();
        RequestInvalidate();
    }
}

void UIComponent::InvalidateRecursive() {
    RequestLayout();
    Invalidate();
}

void UIComponent::SetDirty() {
    if (addedToScene_) {
        layerGroup_.SetDirty();
        contentGroup_.SetDirty();
    }
}

void UIComponent::RequestInvalidate() {
    redrawRequested_ = true;
    if (parent_ != nullptr) {
        parent_->RequestInvalidate();
    } else if (addedToScene_) {
        ScheduleFrame();
    }
}

// Layout. -----------------------------------------------------------------------------------------

void UIComponent::Layout(const RectT<int>& rect, size_t first, size_t last) {
    std::optional<FunctionTrace> trace;
    if (g_isTracing) {
        layerGroup_.traceName.Edit() = GetTraceName();
        trace.emplace(layerGroup_.traceName->c_str());
    }
    BeforeLayout();
    // If the measured size came from the cache, the content still has to be measured for it.
    if ((measureFlags_ & MEASURE_NEEDED_BEFORE_LAYOUT) != 0) {
        measureFlags_ = (measureFlags_ & ~MEASURE_NEEDED_BEFORE_LAYOUT) | MEASURING_IN_LAYOUT;
        OnMeasure(oldSpecs_.width, oldSpecs_.height);
    }
    measureFlags_ &= ~MEASURING_IN_LAYOUT;
    inLayout_ = true;
    layoutRefreshPending_ = true;
    WriteState(STATE_FORCE_LAYOUT, false);

    // Set the rectangle. Lay out the content if the rectangle has changed or Measure has run.
    const bool changed = SetFrame(rect);
    if (changed || HasState(STATE_LAYOUT_REQUIRED)) {
        const RectT<int> content(0, 0, GetContentWidth(), GetContentHeight());
        // The container lays out its children from `first` up to `last`. A 0 stands for all.
        if (first != 0 && last != 0 && IsInstanceOf<UIComponentContainer>(this)) {
            OnLayout(content, first, last);
        } else {
            OnLayout(content);
        }
        SetFadeEdges();
        WriteState(STATE_LAYOUT_REQUIRED, false);
    }
    if (std::exchange(showScrollBarsPending_, false)) {
        ShowScrollBars();
    }
    inLayout_ = false;
    AfterLayout();
}

void UIComponent::OnLayout(const RectT<int>& /*rect*/) {
    contentGroup_.SetRect(GetContentRect());
    if (UILayer* fade = GetSlotLayer(LAYER_SLOT_FADE)) {
        fade->SetRect(GetContentRect());
    }
}

void UIComponent::AfterUpdate() {
    // Store the number of this frame, or 0 if it does not show the component.
    const UIComponent* root = GetSceneRoot();
    lastShownFrame_ =
        root != nullptr && attachedToWindow_ && ShowsInTree() ? root->lastShownFrame_ : 0;
    if (layoutRefreshPending_ && *layoutRefreshCallback_) {
        layoutRefreshPending_ = false;
        CallIfSet(*layoutRefreshCallback_, this);
    }
}

void UIComponent::UpdateChildSize(int limit, int columns, float columnWidth) {
    int width = GetWidth();
    // Scale the width from the previous column grid to this one.
    if (TakeColumnSizePending()) {
        const auto ratio = [](int value, float base) {
            return NearlyEqual(base, 0) ? 0 : static_cast<float>(value) / base;
        };
        const float columnRatio =
            ratio(columns, static_cast<float>(UIColumnSystem::lastColumnCount_));
        const float widthInColumns = ratio(width, UIColumnSystem::lastColumnWidth_);
        const int scaled = TruncToInt(columnRatio * widthInColumns * columnWidth);
        width = std::min(scaled >= 0 ? scaled : width, limit);
    }
    SetWidth(width);
}

// The rectangle in the parent. --------------------------------------------------------------------

// `frame_` holds the size of a component that is attached to a window, and of any component while
// Layout runs. At other times, the size is that in the layout configuration.

int UIComponent::GetWidth() const {
    return attachedToWindow_ || inLayout_ ? SaturatingSubtract(frame_.right, frame_.left)
                                          : FixedOrZero(layoutConfig_->width);
}

int UIComponent::GetHeight() const {
    return attachedToWindow_ || inLayout_ ? SaturatingSubtract(frame_.bottom, frame_.top)
                                          : FixedOrZero(layoutConfig_->height);
}

RectT<int> UIComponent::GetContentRect() const {
    return {GetContentLeft(), GetContentTop(), GetContentWidth(), GetContentHeight()};
}

Vector2<int> UIComponent::Translated(const Vector2<int>& origin) const {
    return {TruncToInt(static_cast<double>(origin.x) + translation_.x),
            TruncToInt(static_cast<double>(origin.y) + translation_.y)};
}

bool UIComponent::SetFrame(const RectT<int>& rect) {
    RectT<int> old = GetRect();
    if (!attachedToWindow_) {
        // GetRect has returned the configured size, which the layers may not have.
        old.width = layerGroup_.GetWidth();
        old.height = layerGroup_.GetHeight();
    }
    if (rect == old && EdgesOf(rect) == frame_ && !firstLayoutPending_) {
        return false;
    }
    frame_ = EdgesOf(rect);
    SizeChange(Translated({rect.x, rect.y}), Translated({old.x, old.y}), rect.width, rect.height,
               old.width, old.height);
    return true;
}

void UIComponent::SetWidth(int width) {
    SetConfiguredSize(X_AXIS, width);
}

void UIComponent::SetHeight(int height) {
    SetConfiguredSize(Y_AXIS, height);
}

void UIComponent::SetConfiguredSize(LayoutAxis axis, int size) {
    const bool horizontal = axis == X_AXIS;
    const int old = std::exchange(horizontal ? layoutConfig_->width : layoutConfig_->height, size);
    if (size == old) {
        return;
    }
    if (UILayoutConfig::IsFixedSize(size)) {
        (horizontal ? frame_.right : frame_.bottom) =
            SaturatingAdd(horizontal ? GetLeft() : GetTop(), size);
    }
    if (attachedToWindow_) {
        if (horizontal) {
            SizeChange(position_, position_, /*newWidth=*/size, GetHeight(), /*oldWidth=*/old,
                       GetHeight());
        } else {
            SizeChange(position_, position_, GetWidth(), /*newHeight=*/size, GetWidth(),
                       /*oldHeight=*/old);
        }
    }
    RequestLayout();
}

void UIComponent::SetLeft(int left) {
    if (left > frame_.right) {
        LogWarn("Warning %s left (%d) is more than right (%d) value", "SetLeft", left,
                frame_.right);
    }
    MoveEdge(&Sides::left, left);
}

void UIComponent::SetTop(int top) {
    if (top > frame_.bottom) {
        LogWarn("Warning %s top (%d) is more than bottom (%d) value", "SetTop", top, frame_.bottom);
    }
    MoveEdge(&Sides::top, top);
}

void UIComponent::SetRight(int right) {
    if (right < frame_.left) {
        LogWarn("Warning %s right (%d) is less than left (%d) value", "SetRight", right,
                frame_.left);
    }
    MoveEdge(&Sides::right, right);
}

void UIComponent::SetBottom(int bottom) {
    if (bottom < frame_.top) {
        LogWarn("Warning %s bottom (%d) is less than top (%d) value", "SetBottom", bottom,
                frame_.top);
    }
    MoveEdge(&Sides::bottom, bottom);
}

void UIComponent::MoveEdge(int Sides::*edge, int value) {
    if (frame_.*edge == value && !firstLayoutPending_) {
        return;
    }
    const Sides old = frame_;
    frame_.*edge = value;
    SizeChange(Translated({frame_.left, frame_.top}), Translated({old.left, old.top}),
               SaturatingSubtract(frame_.right, frame_.left),
               SaturatingSubtract(frame_.bottom, frame_.top),
               SaturatingSubtract(old.right, old.left), SaturatingSubtract(old.bottom, old.top));
}

void UIComponent::SetPosition(const Vector2<int>& origin) {
    if (origin != Vector2(GetLeft(), GetTop())) {
        frame_ = EdgesOf({origin.x, origin.y, GetWidth(), GetHeight()});
    }
    SetUnanimatedPosition(GetTranslatedPosition());
}

// Position of the layers. -------------------------------------------------------------------------

Vector2<int> UIComponent::GetTranslatedPosition() const {
    // While a list draws its dividers, MoveRectToShownPosition has moved the rectangle of an item
    // by `frameShift`, but not its layers.
    return Translated(Vector2(GetLeft(), GetTop()) - effects_->frameShift);
}

void UIComponent::SetContentPosition(int x, int y) {
    const Vector2<int> old = GetContentPosition();
    EndAnimationOffset(x != old.x, y != old.y);
    SetUnanimatedPosition(Vector2(x, y) - GetAnimationOffset());
}

void UIComponent::SetUnanimatedPosition(const Vector2<int>& position) {
    position_ = position;
    ShowPosition();
}

void UIComponent::ShowPosition() {
    if (layerGroup_.GetPosition() == GetContentPosition()) {
        return;
    }
    layerGroup_.SetPosition(GetContentPosition());
    SetDirty();
    if (parent_ != nullptr) {
        parent_->OnChildMoved();
    }
}

void UIComponent::MoveRectToShownPosition(const Vector2<int>& offset,
                                          const Vector2<int>& translation) {
    const Vector2<int> corner = Vector2(GetLeft(), GetTop()) + offset + translation;
    frame_ = EdgesOf({corner.x, corner.y, GetWidth(), GetHeight()});
    translation_ -= Vector2<float>(translation.x, translation.y);
    effects_.Edit().frameShift += offset;
}

// Changes of position and size. -------------------------------------------------------------------

void UIComponent::SizeChange(const Vector2<int>& newPosition, const Vector2<int>& oldPosition,
                             int newWidth, int newHeight, int oldWidth, int oldHeight) {
    const bool isFirstLayout = firstLayoutPending_;

    // 1. Move the layers. The first rectangle in a scene also attaches the component to the window.
    const Sides frameBefore = frame_;
    const bool moved = newPosition != oldPosition;
    if (moved) {
        MoveLayers(newPosition, oldPosition);
    }
    if (attachPending_) {
        AttachToWindow();
    }
    if (frame_ != frameBefore) {  // a listener has set another rectangle
        newWidth = GetWidth();
        newHeight = GetHeight();
    }

    // 2. Resize the layers. The first layout resizes them on both axes, even if a listener has set
    // only the width or the height meanwhile.
    firstLayoutPending_ |= isFirstLayout;
    UpdateRenderFlagForSize(newWidth, newHeight);
    // Despite its name, IsSizeChanged resizes the layers.
    const bool resized = IsSizeChanged(oldWidth, newWidth, oldHeight, newHeight);
    if (moved || resized) {
        UpdatePivot();
        SetDirty();
    }

    // 3. End the first layout, and update what depends on the size.
    // A listener may have added the component to a scene again, where a first layout is pending.
    firstLayoutPending_ = attachPending_;
    if (resized && !isFirstLayout) {
        OnSizeChanged(newWidth, newHeight, oldWidth, oldHeight);
    }
    if (resized) {
        UpdateScrollBarsAndDrawTasks();
    }
    SetElementBounds();
}

void UIComponent::MoveLayers(Vector2<int> newPosition, Vector2<int> oldPosition) {
    position_ = newPosition;
    layerGroup_.SetPosition(GetContentPosition());
    OnPositionChanged(newPosition, oldPosition);
    if (*nextPositionCallback_) {
        CallIfSet(std::exchange(nextPositionCallback_.Edit(), nullptr), this, newPosition.x,
                  newPosition.y);
    }
}

void UIComponent::UpdateRenderFlagForSize(int width, int height) {
    // Only a fixed size of 0 hides the layers, and not one that depends on the parent or the
    // content.
    if (width >= 1 && height >= 1) {
        if (ShowsInTree()) {
            UpdateRenderFlag(true);
        }
    } else if ((width < 1 && UILayoutConfig::IsFixedSize(layoutConfig_->width)) ||
               (height < 1 && UILayoutConfig::IsFixedSize(layoutConfig_->height))) {
        UpdateRenderFlag(false);
    }
}

void UIComponent::UpdateScrollBarsAndDrawTasks() {
    UpdateLayerAttributes();  // lays out the scroll bars
    if (GetSlotLayer(LAYER_SLOT_DRAW_UNDER_CONTENT) != nullptr ||
        GetSlotLayer(LAYER_SLOT_DRAW_OVER_CONTENT) != nullptr) {
        RequestInvalidate();  // the draw tasks have recorded for the old size
    }
}

bool UIComponent::IsSizeChanged(int oldWidth, int newWidth, int oldHeight, int newHeight) {
    const bool widthChanged = UpdateLayerWidth(oldWidth, newWidth);
    return UpdateLayerHeight(oldHeight, newHeight) || widthChanged;
}

bool UIComponent::UpdateLayerWidth(int oldWidth, int newWidth) {
    if (newWidth == oldWidth && !firstLayoutPending_) {
        return false;
    }
    if (newWidth >= 0) {  // neither MATCH_PARENT nor MATCH_CONTENT
        ResizeLayers(X_AXIS, newWidth);
        PlaceCornerMark(newWidth);
    }
    OnWidthChanged(newWidth);
    return true;
}

bool UIComponent::UpdateLayerHeight(int oldHeight, int newHeight) {
    if (newHeight == oldHeight && !firstLayoutPending_) {
        return false;
    }
    if (newHeight >= 0) {  // neither MATCH_PARENT nor MATCH_CONTENT
        ResizeLayers(Y_AXIS, newHeight);
    }
    OnHeightChanged(newHeight);
    return true;
}

void UIComponent::ResizeLayers(LayoutAxis axis, int size) {
    const auto setSize = axis.Of(&UILayer::SetWidth, &UILayer::SetHeight);
    const auto resize = [&](std::initializer_list<LayerSlot> slots, int newSize) {
        for (const LayerSlot slot : slots) {
            if (UILayer* layer = GetSlotLayer(slot)) {
                (layer->*setSize)(newSize);
            }
        }
    };
    (layerGroup_.*setSize)(size);
    resize({LAYER_SLOT_SHADOW, LAYER_SLOT_CLIP_START, LAYER_SLOT_BACKGROUND,
            LAYER_SLOT_DRAW_UNDER_CONTENT, LAYER_SLOT_DRAW_OVER_CONTENT, LAYER_SLOT_FOREGROUND,
            LAYER_SLOT_DEFAULT_FOCUS_BORDER, LAYER_SLOT_CLIP_END},
           size);
    resize({LAYER_SLOT_CONTENT, LAYER_SLOT_FADE}, size - GetPadding(axis));
    if (IsInSmartWindow()) {
        resize({LAYER_SLOT_FOCUS_SHAPE, LAYER_SLOT_FOCUS_BORDER},
               TruncToInt(static_cast<float>(size) - 2 * SMART_FOCUS_INSET * GetDensity()));
    } else {
        resize({LAYER_SLOT_FOCUS_BORDER},
               SaturatedInt(size + 2 * (int64_t{GetFocusBorderWidth()} + GetFocusBorderPadding())));
    }
}

void UIComponent::OnWidthChanged(int /*width*/) {
    if (!inLayout_) {
        RequestLayout();
    }
}

void UIComponent::OnHeightChanged(int /*height*/) {
    if (!inLayout_) {
        RequestLayout();
    }
}

// On the screen. ----------------------------------------------------------------------------------

RectT<int> UIComponent::GetRectOnScreen() const {
    return {layerGroup_.GetAbsX(), layerGroup_.GetAbsY(), GetMeasuredWidth(), GetMeasuredHeight()};
}

bool UIComponent::IsHotZoneHit(const QorVec2& point) const {
    // If an animation keeps the component transparent, the point belongs to what is visible there.
    return effects_->sum.alpha > 0 && layerGroup_.GetGeometory().IsPointInHotZone(point.x, point.y);
}

bool UIComponent::GetLocalVisibleRect(RectT<int>& rect) const {
    if (parent_ == nullptr) {
        rect = {0, 0, GetWidth(), GetHeight()};
        return true;
    }
    RectT<int> parentVisibleRect;
    if (parent_->GetVisibility() != VISIBLE || !parent_->GetLocalVisibleRect(parentVisibleRect)) {
        return false;
    }
    // GetRect is relative to the parent's content layer, and `parentVisibleRect` to the parent's
    // corner. So convert the rectangle layer by layer, and clip it where a layer clips.
    rect = GetRect();
    Vector2<int> unclippedCorner(rect.x, rect.y);
    for (const UILayer* layer = &parent_->contentGroup_; layer != &parent_->layerGroup_;
         layer = layer->GetParent()) {
        if (layer->NeedClip()) {
            rect = rect.IntersectRect({0, 0, layer->GetWidth(), layer->GetHeight()});
        }
        rect.x = SaturatingAdd(rect.x, layer->GetX());
        rect.y = SaturatingAdd(rect.y, layer->GetY());
        unclippedCorner = {SaturatingAdd(unclippedCorner.x, layer->GetX()),
                           SaturatingAdd(unclippedCorner.y, layer->GetY())};
    }
    rect = rect.IntersectRect(parentVisibleRect);
    if (rect.IsEmpty()) {
        return false;
    }
    rect.x -= unclippedCorner.x;
    rect.y -= unclippedCorner.y;
    return true;
}

bool UIComponent::GetGlobalVisibleRect(RectT<int>& rect, Vector2<int>& offset) const {
    const Vector2<int> windowOffset = GetWindowOffset();
    if (parent_ == nullptr) {
        rect = {windowOffset.x, windowOffset.y, GetWidth(), GetHeight()};
        return true;
    }
    RectT<int> parentVisibleRect;
    if (!parent_->GetGlobalVisibleRect(parentVisibleRect, offset)) {
        return false;
    }
    const Vector2<int> contentPosition = parent_->GetContentLayerGroup().GetAbsPosition();
    RectT<int> ownRect = layerGroup_.GetRect();
    ownRect.x = SaturatingAdd(ownRect.x, contentPosition.x, windowOffset.x);
    ownRect.y = SaturatingAdd(ownRect.y, contentPosition.y, windowOffset.y);
    rect = ownRect.IntersectRect(parentVisibleRect);
    if (rect.IsEmpty()) {
        return false;
    }
    offset = {ownRect.x, ownRect.y};
    return true;
}

bool UIComponent::IsVisibleToUser() const {
    for (const UIComponent* component = this; component != nullptr;
         component = component->parent_) {
        if (component->GetVisibility() != VISIBLE || component->GetAlpha() <= 0) {
            return false;
        }
    }
    RectT<int> rect;
    Vector2<int> offset;
    return GetGlobalVisibleRect(rect, offset);
}

}  // namespace KIVO::QOR
