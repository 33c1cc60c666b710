// The linear layout manager: finding its children, for applications, the scroll bar, the focus
// search and accessibility.
#include "qor/device/barrierfree_records.h"
#include "qor/list/layout/focus_direction.h"
#include "qor/list/layout/ui_list_linear_layout_manager.h"

namespace KIVO::QOR {

// Finding children. -------------------------------------------------------------------------------

UIComponent* UIListLinearLayoutManager::FindChildViewByPosition(int position) const {
    const int count = GetShownChildCount();
    if (count == 0) {
        return nullptr;
    }
    // First try the index that the child has if the positions are consecutive. They are not always
    // in a pre-layout, and when items leave the list.
    const int64_t index = int64_t{position} - GetLayoutPosition(GetShownChildOfIndex(0));
    if (index >= 0 && index < count) {
        UIComponent* child = GetShownChildOfIndex(static_cast<int>(index));
        if (GetLayoutPosition(child) == position) {
            return child;
        }
    }
    return UIListLayoutManager::FindChildViewByPosition(position);
}

UIComponent* UIListLinearLayoutManager::FindFirstChildViewSatisfyBoundFlags(
    bool fromFirst, uint32_t preferred, uint32_t acceptable) const {
    const int count = GetShownChildCount();
    return GetBoundsCheck(GetAxis()).FindFirstChildViewSatisfyBoundFlags(
        fromFirst ? 0 : count - 1, fromFirst ? count : -1, preferred, acceptable);
}

UIComponent* UIListLinearLayoutManager::FindFirstShowedChild(bool fromFirst, bool completelyVisible,
                                                             bool acceptPartiallyVisible) const {
    return FindFirstChildViewSatisfyBoundFlags(
        fromFirst, completelyVisible ? UIBoundFlags::COMPLETELY_INSIDE : UIBoundFlags::OVERLAPPING,
        acceptPartiallyVisible ? uint32_t{UIBoundFlags::OVERLAPPING} : 0);
}

UIComponent* UIListLinearLayoutManager::FindFirstShowedChildClosestToStart(
    bool completelyVisible, bool acceptPartiallyVisible) const {
    return FindFirstShowedChild(GetHeadSide() == START, completelyVisible, acceptPartiallyVisible);
}

UIComponent* UIListLinearLayoutManager::FindFirstShowedChildClosestToEnd(
    bool completelyVisible, bool acceptPartiallyVisible) const {
    return FindFirstShowedChild(GetHeadSide() == END, completelyVisible, acceptPartiallyVisible);
}

int UIListLinearLayoutManager::FindFirstVisibleChildViewPosition() const {
    return GetLayoutPosition(FindFirstShowedChild(/*fromFirst=*/true, /*completelyVisible=*/false,
                                                  /*acceptPartiallyVisible=*/true));
}

int UIListLinearLayoutManager::FindLastVisibleChildViewPosition() const {
    return GetLayoutPosition(FindFirstShowedChild(/*fromFirst=*/false, /*completelyVisible=*/false,
                                                  /*acceptPartiallyVisible=*/true));
}

int UIListLinearLayoutManager::FindFirstCompletelyVisibleChildViewPosition() const {
    return GetLayoutPosition(FindFirstShowedChild(/*fromFirst=*/true, /*completelyVisible=*/true,
                                                  /*acceptPartiallyVisible=*/false));
}

int UIListLinearLayoutManager::FindLastCompletelyVisibleChildViewPosition() const {
    return GetLayoutPosition(FindFirstShowedChild(/*fromFirst=*/false, /*completelyVisible=*/true,
                                                  /*acceptPartiallyVisible=*/false));
}

bool UIListLinearLayoutManager::HasChildOutOfView(int side) const {
    using enum UIBoundFlags::Relation;
    const bool checkStart = GetChildEdge(GetChildClosestTo(side), START) < GetPaddingEdge(START);
    // Both relations have to hold, so a child that fills the whole view does not count.
    const uint32_t outOfView = checkStart ? START_BEFORE_PARENT_START | END_BEFORE_PARENT_END
                                          : START_AFTER_PARENT_START | END_AFTER_PARENT_END;
    return FindFirstChildViewSatisfyBoundFlags(side == GetHeadSide(), outOfView,
                                               /*acceptable=*/0) != nullptr;
}

UIListLinearLayoutManager::ScrollBarBasis UIListLinearLayoutManager::GetScrollBarBasis() const {
    // A smooth scroll bar is based on pixels, and needs the partly visible children at the edges.
    // Any other counts items, preferably those that are completely visible.
    return {
        FindFirstShowedChildClosestToStart(!smoothScrollbarEnabled_,
                                           /*acceptPartiallyVisible=*/true),
        FindFirstShowedChildClosestToEnd(!smoothScrollbarEnabled_, /*acceptPartiallyVisible=*/true),
        smoothScrollbarEnabled_};
}

// Focus and accessibility. ------------------------------------------------------------------------

UIComponent* UIListLinearLayoutManager::OnFindFocusFailed(
    UIComponent* /*focused*/, int direction, const std::shared_ptr<UICachePolicy>& cachePolicy,
    const std::shared_ptr<UIState>& state) {
    if (!RequirePolicyAndState(cachePolicy, state, __func__)) {
        return nullptr;
    }
    ResolveShouldLayoutReverse();
    const int side = GetOrientationFromFocusDirection(*this, direction);
    if (GetShownChildCount() == 0 || side == NO_SIDE) {
        return nullptr;
    }
    LayoutState cursor = SetLayoutStateByRequiredSpace(side, GetFocusSearchReach(),
                                                       FillReason::FOCUS_SEARCH, *state);
    FillChildToAvailableSpace(cachePolicy, cursor, state, /*stopOnFocusable=*/true);
    // If the list ends at this side, HasChildOutOfView may have found a child beyond the other end.
    // UIListFocusSearch then ignores the result, because it does not lie in the direction.
    return HasChildOutOfView(side) ? GetChildClosestTo(side) : nullptr;
}

void UIListLinearLayoutManager::InitBarrierfreeEvent(BarrierfreeEvent& event) {
    UIListLayoutManager::InitBarrierfreeEvent(event);
    if (GetShownChildCount() > 0) {
        event.fromIndex = FindFirstVisibleChildViewPosition();
        event.toIndex = FindLastVisibleChildViewPosition();
    }
}

}  // namespace KIVO::QOR
