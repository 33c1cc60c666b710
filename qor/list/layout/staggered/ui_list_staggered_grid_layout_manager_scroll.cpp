// How the staggered grid scrolls, prefetches items, and looks for gaps.
//
// - A fill lays out more items at one side of the list, as `cursor_` says.
// - A line is a coordinate along the orientation, such as that at which a lane ends.
// - A gap is empty space in a lane before an item.
// - A side is START, which is -1, or END, which is 1. So `-side` is the opposite side.
#include <algorithm>
#include <cstdlib>

#include "base/logger.h"
#include "qor/list/layout/staggered/ui_list_staggered_grid_layout_manager.h"
#include "qor/list/recycle/ui_layout_prefetch_registry.h"
#include "qor/list/ui_state.h"

namespace KIVO::QOR {

// Scrolling. --------------------------------------------------------------------------------------

int UIListStaggeredGridLayoutManager::ScrollHorizontallyBy(
    int dx, const std::shared_ptr<UICachePolicy>& cachePolicy,
    const std::shared_ptr<UIState>& state) {
    return ScrollBy(dx, cachePolicy, state);
}

int UIListStaggeredGridLayoutManager::ScrollVerticallyBy(
    int dy, const std::shared_ptr<UICachePolicy>& cachePolicy,
    const std::shared_ptr<UIState>& state) {
    return ScrollBy(dy, cachePolicy, state);
}

int UIListStaggeredGridLayoutManager::ScrollBy(int delta,
                                               const std::shared_ptr<UICachePolicy>& cachePolicy,
                                               const std::shared_ptr<UIState>& state) {
    if (!RequirePolicyAndState(cachePolicy, state, __func__) || delta == 0 ||
        GetShownChildCount() == 0) {
        return 0;
    }
    const int side = delta > 0 ? END : START;
    PrepareFillFrom(side, std::abs(std::clamp(delta, -MAX_SCROLL, MAX_SCROLL)), *state);
    const int scrolled = side * FillChildToAvailableSpace(cachePolicy, state);
    orientationHelper_->OffsetChildrenView(-scrolled);
    lastLayout_.reversed = shouldReverseLayout_;  // the fill has used the present order
    // CacheChildren also recycles the children that a coming scroll by up to `availableSpace_` will
    // move out of the list. Here that scroll is over.
    cursor_.availableSpace_ = 0;
    CacheChildren(cachePolicy);
    return scrolled;
}

void UIListStaggeredGridLayoutManager::OffsetChildrenHorizontal(int dx) {
    UIListLayoutManager::OffsetChildrenHorizontal(dx);
    for (UILaneInfo& lane : lanes_) {
        lane.OnOffset(dx);
    }
}

void UIListStaggeredGridLayoutManager::OffsetChildrenVertical(int dy) {
    UIListLayoutManager::OffsetChildrenVertical(dy);
    for (UILaneInfo& lane : lanes_) {
        lane.OnOffset(dy);
    }
}

void UIListStaggeredGridLayoutManager::OnScrollStateChanged(int state) {
    if (state == static_cast<int>(UIComponent::ScrollState::IDLE)) {
        CheckForGaps();  // also closes them
    }
}

// The direction of a smooth scroll. ---------------------------------------------------------------

Vector2<float> UIListStaggeredGridLayoutManager::ComputeSmoothScrollForPosition(int position) {
    const int side = SideOfPosition(position, GetLayoutPosition(GetChildClosestTo(START)));
    return GetAxis().Join(static_cast<float>(side), 0.0f);
}

// Prefetching. ------------------------------------------------------------------------------------

void UIListStaggeredGridLayoutManager::GatherAdjacentPrefetchPositions(
    int dx, int dy, const std::shared_ptr<UIState>& state, UILayoutPrefetchRegistry* registry) {
    const int delta = GetAxis().Of(dx, dy);
    if (delta == 0 || GetShownChildCount() == 0) {
        return;
    }
    if (registry == nullptr || state == nullptr) {
        LogError("UIListStaggeredGridLayoutManager:%s registry is nullptr: %p", __func__,
                 static_cast<void*>(registry));
        return;
    }
    const int side = delta > 0 ? END : START;
    PrepareFillFrom(side, /*distance=*/0, *state);
    // The next item of a lane is as far from view as the lane reaches beyond the edge of the list.
    const int lineToReach = cursor_.Line(side);
    prefetchDistances_.clear();
    for (UILaneInfo& lane : lanes_) {
        const int laneEnd = lane.GetLine(side, /*def=*/lineToReach);
        if (const int distance = GetDistanceBeyond(side, laneEnd, lineToReach); distance >= 0) {
            prefetchDistances_.push_back(distance);
        }
    }
    // The next item goes to the shortest lane, the one with the smallest distance.
    std::ranges::sort(prefetchDistances_);
    for (const int distance : prefetchDistances_) {
        if (!cursor_.HasMoreItemInProvider(state)) {
            return;
        }
        registry->AddPosition(cursor_.currentPosition_, distance);
        cursor_.currentPosition_ += cursor_.itemDirection_;
    }
}

// Gaps. -------------------------------------------------------------------------------------------

// Despite its name, also closes the gaps: forgets the lanes of the items around them, and requests
// a layout that chooses new ones.
bool UIListStaggeredGridLayoutManager::CheckForGaps() {
    LogInfo("UIListStaggeredGridLayoutManager:%s IN:%d, %d, %d", __func__, GetShownChildCount(),
            gapStrategy_, IsBoundToWindow());
    if (GetShownChildCount() == 0 || gapStrategy_ == GAP_HANDLING_NONE || !IsBoundToWindow()) {
        return false;
    }
    const int minPosition = GetChildPositionAt(GetHeadSide());
    // HasGapsToFix expects that all lanes begin at the same line, as they do at item 0.
    if (minPosition == 0 && HasGapsToFix()) {
        laneIndexHelper_.Clear();
    } else if (!mayHaveGapBehindFullLane_ ||
               !InvalidateLanesAtFullLaneGap(minPosition, GetChildPositionAt(-GetHeadSide()))) {
        return false;
    }
    RequestSimpleAnimationsInNextLayout();
    RequestLayout();
    return true;
}

bool UIListStaggeredGridLayoutManager::InvalidateLanesAtFullLaneGap(int minPosition,
                                                                    int maxPosition) {
    const int sideBehind = -GetHeadSide();
    const FullLaneItem* itemWithGapBehind = laneIndexHelper_.GetFirstFullLaneItemInRange(
        minPosition, maxPosition + 1, sideBehind, /*acceptUnwantedGap=*/true);
    if (itemWithGapBehind == nullptr) {
        // The items behind the children choose new lanes when they come into view.
        mayHaveGapBehindFullLane_ = false;
        laneIndexHelper_.ForceInvalidateAfter(maxPosition + 1);
        return false;
    }
    // Forget the lanes from that item on. If there are other full-lane items before it, begin right
    // behind the first of them: all lanes have the same length there.
    const FullLaneItem* earlierItem =
        laneIndexHelper_.GetFirstFullLaneItemInRange(minPosition, itemWithGapBehind->position_);
    laneIndexHelper_.ForceInvalidateAfter(earlierItem != nullptr ? earlierItem->position_ + 1
                                                                 : itemWithGapBehind->position_);
    return true;
}

bool UIListStaggeredGridLayoutManager::HasGapsToFix() {
    // From the first child on, check whether a new fill would put each child where it is now.
    // `laneEnds` tells where each lane would end before the fill adds the next child.
    const int head = GetHeadSide();
    std::vector<int> laneEnds;
    std::vector<bool> isLaneChecked(lanes_.size(), false);  // for a gap before its first child
    for (int depth = 0; depth < GetShownChildCount(); ++depth) {
        const UIComponent* child = GetChildClosestTo(head, depth);
        const UIListStaggeredGridLayoutConfig* config = GetLayoutConfig(child);
        UILaneInfo* lane = config != nullptr ? config->GetLaneInfo() : nullptr;
        if (lane == nullptr) {
            LogError("UIListStaggeredGridLayoutManager:%s %s is null", __func__,
                     config == nullptr ? "UIListStaggeredGridLayoutConfig" : "GetLaneInfo");
            continue;
        }
        if (!isLaneChecked[lane->GetIndex()] && CheckLaneForGap(*lane)) {
            return true;
        }
        isLaneChecked[lane->GetIndex()] = true;
        const int childBegin = GetChildEdge(child, head);
        const int childEnd = GetChildEdge(child, -head);
        laneEnds.resize(lanes_.size(), childBegin);  // before the first child, all lanes are level
        if (config->IsFullLane()) {
            laneEnds.assign(lanes_.size(), childEnd);
            continue;
        }
        // A new fill would put the child into a lane that ends before it.
        const auto endsBeforeChild = [&](int laneEnd) {
            return GetDistanceBeyond(-head, childBegin, laneEnd) > 0;
        };
        if (std::ranges::any_of(laneEnds, endsBeforeChild)) {
            return true;
        }
        laneEnds[lane->GetIndex()] = childEnd;
        // A new fill would put the first child into the lane that is filled first.
        const bool isFirstInWrongLane = depth == 0 && lane != &GetLaneInFillOrder(-head, 0);
        if (isFirstInWrongLane || IsOutOfOrder(child, GetChildClosestTo(head, depth + 1))) {
            return true;
        }
    }
    return false;
}

bool UIListStaggeredGridLayoutManager::CheckLaneForGap(UILaneInfo& lane) const {
    const int side = GetHeadSide();
    const UIListStaggeredGridLayoutConfig* config = GetLayoutConfig(lane.GetViewFrom(side));
    return config != nullptr && !config->IsFullLane() &&
           GetDistanceBeyondPadding(side, lane.GetLine(side)) < 0;
}

bool UIListStaggeredGridLayoutManager::IsOutOfOrder(const UIComponent* child,
                                                    const UIComponent* next) const {
    if (next == nullptr) {
        return false;
    }
    const int head = GetHeadSide();
    // How far `next` begins before `child`.
    const int lead = GetDistanceBeyond(head, GetChildEdge(next, head), GetChildEdge(child, head));
    if (lead != 0) {
        return lead > 0;
    }
    const UIListStaggeredGridLayoutConfig* nextConfig = GetLayoutConfig(next);
    if (nextConfig == nullptr) {
        return false;
    }
    // If `child` has no length, both may be in the same lane. That counts as out of order, unless
    // the lanes are mirrored. Callers may rely on the layout that this requests, although it moves
    // no item.
    const int lane = GetLayoutConfig(child)->GetLaneIndex();
    const int nextLane = nextConfig->GetLaneIndex();
    return AreLanesMirrored() ? lane < nextLane : lane >= nextLane;
}

}  // namespace KIVO::QOR
