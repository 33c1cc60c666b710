// The staggered grid's visible children, scroll bar, focus and accessibility.
#include <algorithm>
#include <functional>

#include "base/logger.h"
#include "qor/device/barrierfree_records.h"
#include "qor/list/layout/focus_direction.h"
#include "qor/list/layout/staggered/ui_list_staggered_grid_layout_manager.h"

namespace KIVO::QOR {

// Visible children. -------------------------------------------------------------------------------

bool UIListStaggeredGridLayoutManager::IsInView(const UIComponent* child) const {
    return GetChildEdge(child, END) > GetPaddingEdge(START) &&
           GetChildEdge(child, START) < GetPaddingEdge(END);
}

// Stores the answer of lane 0 in `positions[0]`, and so on. The vector keeps its size: surplus
// lanes are skipped, and entries beyond the last lane keep their old values. With two lanes, {99,
// 99, 99} can become {3, 2, 99}. Without a list, no lane is asked and its entry becomes -1.
void UIListStaggeredGridLayoutManager::FindInEachLane(std::vector<int>& positions,
                                                      int (UILaneInfo::*find)() const) const {
    for (size_t index = 0; index < std::min(positions.size(), lanes_.size()); ++index) {
        positions[index] = GetListComponent() != nullptr ? std::invoke(find, lanes_[index]) : -1;
    }
}

// First and last follow the item positions, not the screen, so a reversed list gives the same
// answers. Items that the padding cuts count here.
void UIListStaggeredGridLayoutManager::FindFirstShowItemPositions(
    std::vector<int>& positions) const {
    FindInEachLane(positions, &UILaneInfo::FindFirstVisibleItemPosition);
}

void UIListStaggeredGridLayoutManager::FindFirstFullyShowItemPositions(
    std::vector<int>& positions) const {
    FindInEachLane(positions, &UILaneInfo::FindFirstCompletelyVisibleItemPosition);
}

void UIListStaggeredGridLayoutManager::FindLastShowItemPositions(
    std::vector<int>& positions) const {
    FindInEachLane(positions, &UILaneInfo::FindLastVisibleItemPosition);
}

void UIListStaggeredGridLayoutManager::FindLastFullyShowItemPositions(
    std::vector<int>& positions) const {
    FindInEachLane(positions, &UILaneInfo::FindLastCompletelyVisibleItemPosition);
}

// Walks inwards from `side`, so the first match is the outermost. Suppose that item 2 lies from
// -15 to 5, item 3 from -5 to 35, and item 4 begins at 5, in a list without padding. From START
// this returns item 2, or item 4 if `fullyVisible` is set. Returns null only if no child is in
// view.
UIComponent* UIListStaggeredGridLayoutManager::FindFirstShowedChildClosestTo(
    int side, bool fullyVisible) const {
    UIComponent* partlyVisible = nullptr;
    for (int depth = 0; depth < GetShownChildCount(); ++depth) {
        UIComponent* child = GetChildClosestTo(side, depth);
        if (!IsInView(child)) {
            continue;
        }
        // Tests only the edge at `side`. A child that reaches beyond the opposite padding is still
        // accepted, which lets an oversized item qualify.
        if (!fullyVisible || GetDistanceBeyondPadding(side, GetChildEdge(child, side)) <= 0) {
            return child;
        }
        // Keeps the outermost cut child as the fallback for when no child passes the stricter
        // test.
        if (partlyVisible == nullptr) {
            partlyVisible = child;
        }
    }
    return partlyVisible;
}

UIComponent* UIListStaggeredGridLayoutManager::FindFirstShowedChildClosestToStart(
    bool fullyVisible) const {
    return FindFirstShowedChildClosestTo(START, fullyVisible);
}

UIComponent* UIListStaggeredGridLayoutManager::FindFirstShowedChildClosestToEnd(
    bool fullyVisible) const {
    return FindFirstShowedChildClosestTo(END, fullyVisible);
}

// Accepts cut children, because an item longer than the list may be the only one in view. Both
// children are null if none is in view.
UIListStaggeredGridLayoutManager::ScrollBarBasis
UIListStaggeredGridLayoutManager::GetScrollBarBasis() const {
    return {FindFirstShowedChildClosestToStart(/*fullyVisible=*/false),
            FindFirstShowedChildClosestToEnd(/*fullyVisible=*/false),
            /*smooth=*/true};
}

// Focus. ------------------------------------------------------------------------------------------

UIComponent* UIListStaggeredGridLayoutManager::OnFindFocusFailed(
    UIComponent* focused, int direction, const std::shared_ptr<UICachePolicy>& cachePolicy,
    const std::shared_ptr<UIState>& state) {
    if (GetShownChildCount() == 0 || !RequirePolicyAndState(cachePolicy, state, __func__)) {
        return nullptr;
    }
    const UIComponent* from = FindContainingChildView(focused);
    if (from == nullptr) {
        return nullptr;
    }
    ResolveShouldLayoutReverse();
    // A direction across the lanes gives no side, so the search ends before it lays out anything.
    const int side = GetOrientationFromFocusDirection(*this, direction);
    if (side == NO_SIDE) {
        return nullptr;
    }
    if (GetLayoutConfig(from) == nullptr) {
        LogError("UIListStaggeredGridLayoutManager:%s prevFocusLayoutConfig is nullptr", __func__);
        return nullptr;
    }
    // Must be read before the fill, which adds children at this side. If items 0 to 5 are shown,
    // this is 5. The fill then adds 6 and 7, and from item 5 the search returns 7, which shares
    // its lane.
    const int referencePosition = GetChildPositionAt(side);
    // The focused child may reach beyond the padding. Fill that much further, so that its lane gets
    // new children too.
    const int64_t overhang = std::max(0, GetDistanceBeyondPadding(side, GetChildEdge(from, side)));
    // For an item of 250 pixels at the start of a list of 100, the overhang is 150, and the search
    // reach is added to that. The sum has 64 bits and is then limited, so that it cannot overflow
    // an int.
    PrepareFillFrom(side, SaturatedInt(overhang + GetFocusSearchReach()), *state);
    cursor_.stopInFocusable_ = true;
    // The list has not scrolled, so the children at the other side are still needed.
    cursor_.recycle_ = false;
    FillChildToAvailableSpace(cachePolicy, state);
    lastLayout_.reversed = shouldReverseLayout_;  // the fill has used the present order
    return FindFocusCandidate(from, referencePosition, side);
}

UIComponent* UIListStaggeredGridLayoutManager::FindFocusCandidate(const UIComponent* from,
                                                                  int referencePosition, int side) {
    const std::vector<const UILaneInfo*> lanes = GetLanesForFocusSearch(from, side);
    for (const UILaneInfo* lane : lanes) {
        UIComponent* view = lane->GetFocusableViewAfter(referencePosition, side);
        // A lane may answer with the focused child itself. The focus would not move then, so the
        // next lane is tried.
        if (view != nullptr && view != from) {
            return view;
        }
    }
    // No new child can take the focus. Return another one, so that the list can at least scroll to
    // it.
    return FindChildReachingFurther(from, lanes, side);
}

// Puts the lane of the focused item first, so that the focus prefers to stay in it. That lane
// appears again in the fill order, which only repeats a search without result. An empty vector
// makes the whole focus search return null.
std::vector<const UILaneInfo*> UIListStaggeredGridLayoutManager::GetLanesForFocusSearch(
    const UIComponent* from, int side) {
    std::vector<const UILaneInfo*> lanes;
    if (!IsFullLane(from)) {  // a full-lane item has no lane of its own
        const UIListStaggeredGridLayoutConfig* config = GetLayoutConfig(from);
        if (config == nullptr || config->GetLaneInfo() == nullptr) {
            LogError("UIListStaggeredGridLayoutManager:%s prevFocusLane is nullptr",
                     "OnFindFocusFailed");
            return {};
        }
        lanes.push_back(config->GetLaneInfo());
    }
    for (int rank = 0; rank < GetLaneCount(); ++rank) {
        lanes.push_back(&GetLaneInFillOrder(side, rank));
    }
    return lanes;
}

UIComponent* UIListStaggeredGridLayoutManager::FindChildReachingFurther(
    const UIComponent* from, const std::vector<const UILaneInfo*>& lanes, int side) const {
    // Negative while the focused child ends inside the padding. In a list of 100, a child that
    // ends at 35 has -65 at END, and one that ends at 115 has 15 and so reaches further.
    const int focusedOverhang = GetDistanceBeyondPadding(side, GetChildEdge(from, side));
    const auto reachesFurther = [&](const UIComponent* view) {
        return GetDistanceBeyondPadding(side, GetChildEdge(view, side)) > focusedOverhang;
    };
    // The first item of a lane lies at its start, or with the reverse flag at its end.
    const bool isFirstAtSide = GetReverseLayoutChild() != (side == START);
    for (const UILaneInfo* lane : lanes) {
        // Prefer the child that the padding cuts. The outermost child may lie far outside.
        UIComponent* view =
            FindChildViewByPosition(isFirstAtSide ? lane->FindFirstPartiallyVisibleItemPosition()
                                                  : lane->FindLastPartiallyVisibleItemPosition());
        // The cut child can be the focused one, which does not reach further than itself. If items
        // 11 and 7 of one lane begin at -5 and -45, a search from 11 towards START falls through
        // to item 7.
        if (view == nullptr || !reachesFurther(view)) {
            view = lane->GetViewFrom(side);
        }
        if (view != nullptr && reachesFurther(view)) {
            return view;
        }
    }
    return nullptr;
}

// Accessibility. ----------------------------------------------------------------------------------

void UIListStaggeredGridLayoutManager::InitBarrierfreeNodeInfoItem(
    const std::shared_ptr<UICachePolicy>& cachePolicy, const std::shared_ptr<UIState>& state,
    UIComponent& item, BarrierfreeNodeInfo& info) {
    UIListLayoutManager::InitBarrierfreeNodeInfoItem(cachePolicy, state, item, info);
    const UIListStaggeredGridLayoutConfig* config = GetLayoutConfig(&item);
    if (config == nullptr) {
        LogError("%s Invalid lp", __func__);
        return;
    }
    // These two only stay false if the item has a special accessibility delegate. The usual one is
    // called after this function, and sets them from the item.
    info.clickable = false;
    info.longClickable = false;
    // The items of different lanes form no lines, so only the lane has a number.
    const Vector2<int> cell = GetAxis().Join(-1, config->GetLaneIndex());
    // Item 5 in the second lane of a vertical list gets row -1 and column 1. In a horizontal list
    // it gets row 1 and column -1.
    info.collectionItem = {.row = cell.y, .column = cell.x};
}

void UIListStaggeredGridLayoutManager::InitBarrierfreeEvent(BarrierfreeEvent& event) {
    UIListLayoutManager::InitBarrierfreeEvent(event);
    const UIComponent* start = FindFirstShowedChildClosestToStart(/*fullyVisible=*/false);
    const UIComponent* end = FindFirstShowedChildClosestToEnd(/*fullyVisible=*/false);
    if (start != nullptr && end != nullptr) {
        // In a reversed list the child closest to START has the higher position, hence the minimum
        // and maximum. If no child is in view, the indices stay as the base class left them.
        event.fromIndex = std::min(GetLayoutPosition(start), GetLayoutPosition(end));
        event.toIndex = std::max(GetLayoutPosition(start), GetLayoutPosition(end));
    }
}

// With 40 items in two lanes, a vertical list reports 40 rows and 2 columns, and a horizontal one
// 2 rows and 40 columns. The lane count must stay on the axis where InitBarrierfreeNodeInfoItem
// reports the lane index.
int UIListStaggeredGridLayoutManager::GetRowCountForBarrierfree(
    const std::shared_ptr<UICachePolicy>& cachePolicy,
    const std::shared_ptr<UIState>& state) const {
    return IsVertical() ? UIListLayoutManager::GetRowCountForBarrierfree(cachePolicy, state)
                        : GetLaneCount();
}

int UIListStaggeredGridLayoutManager::GetColumnCountForBarrierfree(
    const std::shared_ptr<UICachePolicy>& cachePolicy,
    const std::shared_ptr<UIState>& state) const {
    return IsVertical() ? GetLaneCount()
                        : UIListLayoutManager::GetColumnCountForBarrierfree(cachePolicy, state);
}

}  // namespace KIVO::QOR
