/*
 * Translates the layout manager's indices, which skip hidden children, into the offsets of the
 * container, and back. Nothing caches this mapping: each lookup derives it anew from the hidden
 * list and the container's current children, so it stays right when children change elsewhere.
 * Methods that add go through PrepareToAdd, which settles the hidden state and the offset before
 * the container is called. The container is also told when a child enters or leaves the hidden
 * list.
 */
#include "qor/list/recycle/ui_child_manager.h"

#include <algorithm>

#include "base/call_if_set.h"
#include "base/logger.h"
#include "qor/component/ui_component.h"
#include "qor/list/recycle/ui_component_owner.h"

namespace KIVO::QOR {

namespace {

using Link = SharedDataPointer<UIComponent>;

void TraceEntry(const char* operation, const void* child) {
    LogInfo("UIChildManager:%s IN:%p", operation, child);
}

}  // namespace

// Finding children. -------------------------------------------------------------------------------
//
// An index counts only the shown children, an offset all of them.

std::vector<int> UIChildManager::GetHiddenOffsets() const {
    // The list is in the order of hiding, so the offsets must be sorted for the walk in
    // GetOffsetOfIndex and the binary search in IndexOfChild. Entries that are null or not in the
    // container are skipped; counting them would make GetShownChildCount too low.
    std::vector<int> offsets;
    offsets.reserve(hiddenChildren_.size());
    for (const Link& child : hiddenChildren_) {
        if (const int offset = child ? container_->IndexOfChild(child.Get()) : -1; offset >= 0) {
            offsets.push_back(offset);
        }
    }
    std::ranges::sort(offsets);
    return offsets;
}

int UIChildManager::GetShownChildCount() const {
    return GetAllChildCount() - static_cast<int>(GetHiddenOffsets().size());
}

UIComponent* UIChildManager::GetShownChildOfIndex(int index) const {
    // An index without a shown child becomes -1, for which the container returns null.
    return container_->GetChildAt(GetOffsetOfIndex(index));
}

int UIChildManager::GetOffsetOfIndex(int index) const {
    const int count = GetAllChildCount();
    if (index < 0 || index >= count) {
        return -1;
    }
    // Each hidden child that lies before the shown one moves it one offset further.
    int offset = index;
    // With hidden offsets 1 and 2, index 1 starts at offset 1, moves to 2 and then to 3. In
    // descending order, 2 would be passed over first and the walk would end on the hidden child at
    // 2.
    for (const int hidden : GetHiddenOffsets()) {
        offset += hidden <= offset ? 1 : 0;
    }
    // With three children, the last two hidden, index 1 passes the first check but ends at offset
    // 3, so there is no such shown child.
    return offset < count ? offset : -1;
}

int UIChildManager::IndexOfChild(const UIComponent& child) const {
    const int offset = container_->IndexOfChild(&child);
    if (offset < 0 || IsInHiddenList(child)) {
        return -1;
    }
    // The inverse of GetOffsetOfIndex: with hidden offsets 1 and 2, offset 3 has two hidden
    // children before it and yields index 1.
    const std::vector<int> hidden = GetHiddenOffsets();
    const auto hiddenBefore = std::ranges::lower_bound(hidden, offset) - hidden.begin();
    return offset - static_cast<int>(hiddenBefore);
}

int UIChildManager::GetFirtShowPosition() const {
    const UIComponentOwner* const owner =
        container_->GetChildComponentOwner(GetShownChildOfIndex(0));
    return owner != nullptr ? owner->GetLayoutPosition() : UIComponentOwner::NO_POSITION;
}

// Adding and removing. ----------------------------------------------------------------------------

void UIChildManager::CallAll(const ViewCallbacks& callbacks, UIComponent& child) {
    for (auto next = callbacks.begin(); next != callbacks.end();) {
        // The key is copied because the entry may be gone after the call. An observer registered
        // during the call is still reached in this pass if its key is greater.
        void* const key = next->first;
        CallIfSet(next->second, child);
        next = callbacks.upper_bound(key);  // the callback may have removed its own entry
    }
}

int UIChildManager::PrepareToAdd(UIComponent& child, int index, bool hidden) {
    const int offset = GetOffsetOfIndex(index);
    if (!hidden) {
        // A hidden child that was removed without this manager is still in the hidden list.
        RemoveFromHiddenList(child);
    } else if (!IsInHiddenList(child)) {
        AddToHiddenList(child);
    }
    // An index of -1 ends up here too. The count can leave out children that float over the list,
    // so an appended child goes before them.
    return offset >= 0 ? offset : GetAllChildCount();
}

void UIChildManager::AddComponent(UIComponent& child, int index, bool hidden) {
    TraceEntry(__func__, &child);
    // Observers run before the offset is computed, so it takes in any change they make to the
    // children.
    CallAll(addViewCallbacks_, child);
    container_->AddComponent(&child, PrepareToAdd(child, index, hidden));
}

void UIChildManager::BoundViewToParent(UIComponent& child, int index, UILayoutConfig& config,
                                       bool hidden) {
    TraceEntry(__func__, &child);
    container_->BoundViewToParent(&child, PrepareToAdd(child, index, hidden), &config);
}

void UIChildManager::RemoveView(UIComponent& child) {
    TraceEntry(__func__, &child);
    CallAll(removeViewCallbacks_, child);
    // The offset is looked up after the observers have run, since they may have moved or removed
    // the child. The child leaves the hidden state while it is still in the container.
    if (const int offset = container_->IndexOfChild(&child); offset >= 0) {
        RemoveFromHiddenList(child);
        container_->RemoveViewAt(offset);
    }
}

void UIChildManager::RemoveViewOfIndex(int index) {
    if (UIComponent* child = GetShownChildOfIndex(index)) {
        RemoveView(*child);
    }
}

void UIChildManager::RemoveAllViews() {
    while (!hiddenChildren_.empty()) {
        // Each entry is taken off the list before the container is notified, so no iterator is
        // held across that call.
        const Link child = hiddenChildren_.front();
        hiddenChildren_.erase(hiddenChildren_.begin());
        if (child) {
            container_->OnLeftHiddenState(child.Get());
        }
    }
    container_->RemoveAllViews();
}

void UIChildManager::UnboundViewFromParent(int index) {
    if (const int offset = GetOffsetOfIndex(index); offset >= 0) {
        container_->UnboundViewFromParent(offset);
    }
}

void UIChildManager::RemoveUnboundedComponent(UIComponent* child, bool animate) {
    TraceEntry(__func__, child);
    if (child != nullptr) {
        CallAll(removeViewCallbacks_, *child);
        container_->RemoveUnboundedComponent(child, animate);
    }
}

// Hidden children. --------------------------------------------------------------------------------

void UIChildManager::Hide(UIComponent& child) {
    TraceEntry(__func__, &child);
    if (container_->IndexOfChild(&child) < 0) {
        LogError("UIChildManager:%s view is not a child, cannot hide.", __func__);
    } else if (IsInHiddenList(child)) {
        // Hiding twice would make the owner save its accessibility value again, over the one from
        // before it was hidden.
        LogError("UIChildManager:%s can not hide same view twice.", __func__);
    } else {
        AddToHiddenList(child);
    }
}

void UIChildManager::Unhide(UIComponent& child) {
    TraceEntry(__func__, &child);
    if (container_->IndexOfChild(&child) < 0) {
        LogError("UIChildManager:%s view is not a child, cannot hide.", __func__);
    } else if (!RemoveFromHiddenList(child)) {
        LogError("UIChildManager:%s can not unhide same view twice.", __func__);
    }
}

bool UIChildManager::IsHidden(const UIComponent& child) const {
    return IsInHiddenList(child) && container_->IndexOfChild(&child) >= 0;
}

UIComponent* UIChildManager::GetHiddenViews(int position) const {
    for (const Link& child : hiddenChildren_) {
        const UIComponentOwner* const owner = container_->GetChildComponentOwner(child.Get());
        if (owner != nullptr && owner->GetLayoutPosition() == position && !owner->IsInvalid() &&
            !owner->IsRemoved() && container_->IndexOfChild(child.Get()) >= 0) {
            return child.Get();
        }
    }
    return nullptr;
}

bool UIChildManager::RemoveViewIfHidden(UIComponent& child) {
    TraceEntry(__func__, &child);
    const bool isChild = container_->IndexOfChild(&child) >= 0;
    // This also drops a leftover entry of a child that is no longer in the container. RemoveView
    // then finds no entry, so the container is notified only once.
    const bool wasInHiddenList = RemoveFromHiddenList(child);
    if (!wasInHiddenList) {
        return !isChild;  // true if the component has been removed before
    }
    if (!isChild) {
        LogError("UIChildManager:%s view is in hidden list but not in view group.", __func__);
        return false;
    }
    RemoveView(child);
    return true;
}

bool UIChildManager::IsInHiddenList(const UIComponent& child) const {
    return std::ranges::find(hiddenChildren_, &child, &Link::Get) != hiddenChildren_.end();
}

void UIChildManager::AddToHiddenList(UIComponent& child) {
    // Entries of destroyed children are dropped here so that they don't pile up. Duplicates are
    // not checked: callers first make sure that the child is not in the list.
    std::erase_if(hiddenChildren_, [](const Link& link) { return !link; });
    hiddenChildren_.emplace_back(&child);
    container_->OnEnteredHiddenState(&child);
}

bool UIChildManager::RemoveFromHiddenList(UIComponent& child) {
    if (std::erase(hiddenChildren_, &child) == 0) {
        // Without an entry there is no notification. PrepareToAdd relies on this for children that
        // were never hidden, whose accessibility would otherwise be overwritten with a value that
        // was not saved for them.
        return false;
    }
    container_->OnLeftHiddenState(&child);
    return true;
}

}  // namespace KIVO::QOR
