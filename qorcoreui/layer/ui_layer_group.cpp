/*
 * Keeps an ordered list of child layers and passes scene changes, marks, the per-frame update and
 * drawing into a picture down to them. Inserting and removing a child also shift the index of a
 * running Update, so that callbacks may change the list in the middle of a pass. Drawing works on
 * a copy of the list, sorted on request.
 */
#include "qorcoreui/layer/ui_layer_group.h"

#include <algorithm>
#include <utility>

#include "base/find_from_ends.h"
#include "base/logger.h"
#include "qorcoreui/layer/picture_place.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"
#include "qorcoreui_adapter/canvas/i_element.h"

namespace KIVO::QOR {

UILayerGroup::~UILayerGroup() {
    for (UILayer* child : std::exchange(children_, {})) {
        // The destructor of a child calls LeaveParent. Without a parent that does nothing, so it
        // does not call back into this group during its destruction.
        child->SetParent(nullptr);
        if (child->deletedWithParent) {
            delete child;
        }
    }
}

void UILayerGroup::InsertChild(UILayer& layer, int index) {
    if (UILayerGroup* other = layer.GetParent()) {
        LogError("UILayerGroup %lu: inserting UILayer that is into other UILayerGroup %lu", GetId(),
                 other->GetId());
        other->DeleteChild(layer);
    }
    // Counted after the removal above, since the layer may come from this same group: moving A to
    // index 2 in A, B, C first leaves B, C, so A goes to the end.
    const size_t end = children_.size();
    const size_t position = index < 0 ? end : std::min(static_cast<size_t>(index), end);
    if (position < nextToUpdate_) {
        ++nextToUpdate_;  // a running Update goes on with the same child
    }
    children_.insert(children_.begin() + position, &layer);
    // SetDirtyAdded marks the ancestors through the parent, so the parent is set first.
    layer.SetParent(this);
    layer.SetDirtyAdded();
}

void UILayerGroup::DeleteChild(UILayer& layer) {
    const auto found = FindFromEnds(children_, &layer);
    if (found == children_.end()) {
        return;
    }
    // The child being updated counts as visited: if child 2 removes itself, the index drops from 3
    // to 2, where its successor then stands.
    if (static_cast<size_t>(found - children_.begin()) < nextToUpdate_) {
        --nextToUpdate_;  // a running Update goes on with the same child
    }
    children_.erase(found);
    layer.SetDirtyRemoved();  // marks the ancestors, so the parent must still be set
    layer.SetParent(nullptr);
}

int UILayerGroup::GetChildIndex(const UILayer& layer) const {
    const auto found = FindFromEnds(children_, &layer);
    return found != children_.end() ? static_cast<int>(found - children_.begin()) : -1;
}

UILayer* UILayerGroup::GetChildByIndex(size_t index) const {
    return index < children_.size() ? children_[index] : nullptr;
}

UILayer* UILayerGroup::GetLastChild() {
    return !children_.empty() ? children_.back() : nullptr;
}

void UILayerGroup::SetChildrenDirty() {
    SetDirty();
    for (UILayer* child : children_) {
        child->SetChildrenDirty();
    }
}

void UILayerGroup::SetRenderDirtyRecursive() {
    for (UILayer* child : children_) {
        child->SetRenderDirtyRecursive();
    }
}

void UILayerGroup::RemoveFromSceneGraph() {
    for (UILayer* child : children_) {
        child->RemoveFromSceneGraph();
    }
    UILayer::RemoveFromSceneGraph();
}

void UILayerGroup::AfterAddToScene() {
    for (UILayer* child : children_) {
        child->AddToScene();
    }
}

void UILayerGroup::ForEachElement(const std::function<void(IElement&)>& action) {
    // Goes by index, because an insertion by `action` may move the storage of the vector.
    for (size_t i = 0; i < children_.size(); ++i) {
        if (IElement* element = children_[i]->GetElement()) {
            action(*element);
        }
    }
}

void UILayerGroup::UpdateElementState(uint32_t state) {
    // A state with the highest bit set is invalid.
    const uint32_t validState = static_cast<int32_t>(state) < 0 ? 0 : state;
    ForEachElement([validState](IElement& element) { element.UpdateState(validState); });
}

void UILayerGroup::SetElementLayoutDirection(int direction) {
    ForEachElement([direction](IElement& element) { element.SetLayoutDirection(direction); });
}

bool UILayerGroup::Update(bool force, const RectT<int>* clip) {
    const bool moved = UILayer::Update(force, clip);
    // Cleared before the loop, so that a request made by a callback during the loop stays for the
    // next Update.
    if (!std::exchange(updateChildren_, false)) {
        return moved;
    }
    // The group's clip rectangle already lies within `clip`: a group at 50..150 in a clip of
    // 0..100 passes on 50..100.
    const RectT<int>* childClip = NeedClip() ? &GetClipRect() : clip;
    // The position callback of a layer may insert and remove children.
    for (nextToUpdate_ = 0; nextToUpdate_ < children_.size();) {
        children_[nextToUpdate_++]->Update(moved, childClip);
    }
    return moved;
}

void UILayerGroup::RenderToCanvas(CanvasHolder* holder) {
    if (holder == nullptr) {
        LogError("CanvasHolder object is nullptr!");
        return;
    }
    ProcessChildren(*holder, PicturePlace(*this));
}

void UILayerGroup::Process(CanvasHolder& holder, const PicturePlace& parent) {
    if (IsVisible()) {
        ProcessChildren(holder, PicturePlace(*this, parent));
    }
}

void UILayerGroup::ProcessChildren(CanvasHolder& holder, const PicturePlace& place) const {
    std::vector<UILayer*> children = children_;
    if (sortChildren) {
        // Equal values keep the group's order: with 1, 0, 1 the second child is drawn first, then
        // the first, then the third.
        std::ranges::stable_sort(children, {}, &UILayer::zOrder);
    }
    const int saves = holder.Save();
    for (UILayer* child : children) {
        child->Process(holder, place);
    }
    // Also ends a clip that a child began and no sibling ended.
    holder.RestoreToCount(saves);
}

}  // namespace KIVO::QOR
