// What the staggered grid tells of its children: which show, the scroll bar, focus and
// accessibility.
#include <algorithm>
#include <functional>

#include "base/logger.h"
#include "qor/device/barrierfree_records.h"
#include "qor/list/layout/focus_direction.h"
#include "qor/list/layout/staggered/ui_list_staggered_grid_layout_manager.h"

namespace KIVO::QOR {

// What shows. -------------------------------------------------------------------------------------

bool UIListStaggeredGridLayoutManager::Shows(const UIComponent* child) const {
    return ChildEdge(child, END) > PaddedEdge(START) && ChildEdge(child, START) < PaddedEdge(END);
}

void UIListStaggeredGridLayoutManager::FindInEachLane(std::vector<int>& positions,
                                                      int (UILaneInfo::*find)() const) const {
    for (size_t index = 0; index < std::min(positions.size(), lanes_.size()); ++index) {
        positions[index] = GetListComponent() != nullptr ? std::invoke(find, lanes_[index]) : -1;
    }
}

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

UIComponent* UIListStaggeredGridLayoutManager::FindFirstShowedChildClosestTo(
    int side, bool fullyVisible) const {
    UIComponent* partlyVisible = nullptr;
    for (int depth = 0; depth < GetShownChildCount(); ++depth) {
        UIComponent* child = GetChildFrom(side, depth);
        if (!Shows(child)) {
            continue;
        }
        if (!fullyVisible || Overhang(side, ChildEdge(child, side)) <= 0) {
            return child;
        }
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

UIListStaggeredGridLayoutManager::ScrollBarBasis
UIListStaggeredGridLayoutManager::GetScrollBarBasis() const {
    return {FindFirstShowedChildClosestToStart(false), FindFirstShowedChildClosestToEnd(false),
            true};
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
    const int side = GetOrientationFromFocusDirection(*this, direction);
    if (side == NO_LAYOUT_DIRECTION) {
        return nullptr;
    }
    if (GetLayoutConfig(from) == nullptr) {
        LogError("UIListStaggeredGridLayoutManager:%s prevFocusLayoutConfig is nullptr", __func__);
        return nullptr;
    }
    const int reference = GetChildPositionAt(side);
    // From where the child ends, so that its lane goes on too.
    const int64_t overhang = std::max(0, Overhang(side, ChildEdge(from, side)));
    PrepareLayoutStateFor(side, SaturatedInt(overhang + GetFocusSearchReach()), *state);
    layoutState_.stopInFocusable_ = true;
    layoutState_.recycle_ = false;
    FillChildToAvailableSpace(cachePolicy, state);
    lastReversed_ = shouldReverseLayout_;
    return FindFocusCandidate(from, reference, side);
}

UIComponent* UIListStaggeredGridLayoutManager::FindFocusCandidate(const UIComponent* from,
                                                                  int reference, int side) {
    // The lanes in the order in which they are asked. A full-lane item has none of its own.
    std::vector<const UILaneInfo*> lanes;
    if (!IsFullLane(from)) {
        const UIListStaggeredGridLayoutConfig* config = GetLayoutConfig(from);
        if (config == nullptr || config->GetLaneInfo() == nullptr) {
            LogError("UIListStaggeredGridLayoutManager:%s prevFocusLane is nullptr",
                     "OnFindFocusFailed");
            return nullptr;
        }
        lanes.push_back(config->GetLaneInfo());
    }
    for (int rank = 0; rank < GetLaneCount(); ++rank) {
        lanes.push_back(&GetLaneByRank(side, rank));
    }

    for (const UILaneInfo* lane : lanes) {
        UIComponent* view = lane->GetFocusableViewAfter(reference, side);
        if (view != nullptr && view != from) {
            return view;
        }
    }
    // Nothing takes the focus: a child that sticks out can at least be scrolled into view.
    const int reached = Overhang(side, ChildEdge(from, side));
    const auto leadsOn = [&](const UIComponent* view) {
        return Overhang(side, ChildEdge(view, side)) > reached;
    };
    const bool first = GetReverseLayoutChild() != (side == START);
    for (const UILaneInfo* lane : lanes) {
        UIComponent* view =
            FindChildViewByPosition(first ? lane->FindFirstPartiallyVisibleItemPosition()
                                          : lane->FindLastPartiallyVisibleItemPosition());
        if (view == nullptr || !leadsOn(view)) {
            view = lane->GetViewFrom(side);
        }
        if (view != nullptr && leadsOn(view)) {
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
    info.clickable = false;
    info.longClickable = false;
    const Vector2<int> cell = GetAxis().Join(-1, config->GetLaneIndex());
    info.collectionItem = {.row = cell.y, .column = cell.x};
}

void UIListStaggeredGridLayoutManager::InitBarrierfreeEvent(BarrierfreeEvent& event) {
    UIListLayoutManager::InitBarrierfreeEvent(event);
    const UIComponent* start = FindFirstShowedChildClosestToStart(false);
    const UIComponent* end = FindFirstShowedChildClosestToEnd(false);
    if (start != nullptr && end != nullptr) {
        event.fromIndex = std::min(GetLayoutPosition(start), GetLayoutPosition(end));
        event.toIndex = std::max(GetLayoutPosition(start), GetLayoutPosition(end));
    }
}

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
