// The layout pass of the staggered grid: its anchor, the fills around it, and wrapping the content.
#include <algorithm>
#include <cmath>

#include "base/logger.h"
#include "qor/list/layout/staggered/ui_list_staggered_grid_layout_manager.h"
#include "qor/list/ui_list_component.h"
#include "qor/list/ui_state.h"

namespace KIVO::QOR {
namespace {

/// The position that is due where the child at the head stands. When the children have only
/// changed places among themselves, as in a drag, the layout does not go after that child.
int PositionDueAtHead(const UIListLayoutManager& manager, int headPosition) {
    int lowest = headPosition;
    int highest = headPosition;
    for (int index = 0; index < manager.GetShownChildCount(); ++index) {
        const int position = manager.GetLayoutPosition(manager.GetShownChildOfIndex(index));
        lowest = std::min(lowest, position);
        highest = std::max(highest, position);
    }
    return lowest >= 0 && highest - lowest == manager.GetShownChildCount() - 1 ? lowest
                                                                               : headPosition;
}

}  // namespace

void UIListStaggeredGridLayoutManager::OnLayoutChildren(
    const std::shared_ptr<UICachePolicy>& cachePolicy, const std::shared_ptr<UIState>& state) {
    if (!RequirePolicyAndState(cachePolicy, state, __func__) || lanes_.empty()) {
        return;
    }
    if (HasPendingScroll() && state->GetListItemCount() == 0) {
        RemoveAndCacheAllViews(cachePolicy);
        ClearLanes();
        anchorInfo_ = {};
        return;
    }
    // A pre-layout ends at the new item count. It would lose the children beyond that, and with
    // them the place of the list: they stay as they are.
    if (state->IsInPreLayout() && GetChildPositionAt(-HeadSide()) >= state->GetListItemCount()) {
        return;
    }
    const bool jumpsToChild =
        HasPendingScroll() && FindChildViewByPosition(pendingScrollPosition_) != nullptr;
    const bool hasGaps = LayoutChildrenOnce(cachePolicy, state, true);
    if (hasGaps) {
        LayoutChildrenOnce(cachePolicy, state, false);
    }
    // These two go by the place that the target had. New data or new lanes may have changed it.
    if ((jumpsToChild || hasGaps) && AcceptPendingScroll(*state) && HasMissedPendingScroll()) {
        LayoutChildrenOnce(cachePolicy, state, false);
    }
}

bool UIListStaggeredGridLayoutManager::LayoutChildrenOnce(
    const std::shared_ptr<UICachePolicy>& cachePolicy, const std::shared_ptr<UIState>& state,
    bool shouldCheckForGaps) {
    // 1. While the children still stand: the anchor, and the line at which each lane begins.
    ResolveAnchorInfo(*state);
    PrepareLanes();

    // 2. The children go to the drip, where the fills find those that they still need.
    UnboundAndDripBoundViews(cachePolicy);
    laidOutInvalidFullLane_ = false;
    UpdateMeasureSpecs(secondaryOrientationHelper_->GetTotalSpace());
    FillAroundAnchor(cachePolicy, state);
    RepositionToWrapContentIfNecessary();

    // 3. No room stays empty while there are items to fill it. Too few gather at the first.
    if (GetShownChildCount() > 0) {
        FixGap(HeadSide(), cachePolicy, state, true);
        FixGap(-HeadSide(), cachePolicy, state, false);
    }

    // 4. Nor do gaps between the items.
    bool hasGaps = false;
    if (shouldCheckForGaps && !state->IsInPreLayout() && gapStrategy_ != GAP_HANDLING_NONE &&
        GetShownChildCount() > 0 && (laidOutInvalidFullLane_ || HasGapsToFix())) {
        LogInfo("UIListStaggeredGridLayoutManager:%s need to check for gaps", __func__);
        hasGaps = CheckForGaps();
    }

    if (hasGaps || state->IsInPreLayout()) {
        anchorInfo_ = {};
    }
    lastLayoutFromEnd_ = shouldReverseLayout_;
    lastLayoutRtl_ = IsLayoutRTL();
    return hasGaps;
}

void UIListStaggeredGridLayoutManager::OnLayoutFinished(const std::shared_ptr<UIState>& state) {
    UIListLayoutManager::OnLayoutFinished(state);
    ClearPendingScroll();
    anchorInfo_ = {};
}

// The anchor. -------------------------------------------------------------------------------------

void UIListStaggeredGridLayoutManager::ResolveAnchorInfo(const UIState& state) {
    if (!anchorInfo_.valid_ || HasPendingScroll()) {
        ResolveShouldLayoutReverse();
        anchorInfo_ = {};
        anchorInfo_.layoutFromEnd_ = shouldReverseLayout_;
        anchorInfo_.valid_ = true;
        if (!SetAnchorFromPendingData(state)) {
            SetAnchorFromChildren(state);
        }
    }
    // What the lanes know is of no use for a layout that runs the other way.
    if (!HasPendingScroll() &&
        (anchorInfo_.layoutFromEnd_ != lastLayoutFromEnd_ || IsLayoutRTL() != lastLayoutRtl_)) {
        laneIndexHelper_.Clear();
        anchorInfo_.invalidateOffsets_ = true;
    }
}

bool UIListStaggeredGridLayoutManager::SetAnchorFromPendingData(const UIState& state) {
    if (!AcceptPendingScroll(state)) {
        return false;
    }
    // For a child the lanes only move. Its place tells nothing once they are new or turned round.
    const UIComponent* child = FindChildViewByPosition(pendingScrollPosition_);
    const UIListStaggeredGridLayoutConfig* config = GetLayoutConfig(child);
    if (config != nullptr && config->GetLaneInfo() != nullptr &&
        lastLayoutFromEnd_ == shouldReverseLayout_) {
        anchorInfo_.position_ = PositionDueAtHead(*this, GetChildPositionAt(HeadSide()));
        anchorInfo_.offset_ = OffsetToShow(child);
        return true;
    }

    // Any other item is put at the edge where it would come in, or by its offset.
    const int side = pendingScrollOffset_ == INVALID_OFFSET && GetShownChildCount() > 0
                         ? SideOfPosition(pendingScrollPosition_, GetChildPositionAt(START))
                         : HeadSide();
    anchorInfo_.position_ = pendingScrollPosition_;
    anchorInfo_.offset_ = PendingCoordinate(side);
    anchorInfo_.layoutFromEnd_ = side == END;
    anchorInfo_.invalidateOffsets_ = true;
    return true;
}

int UIListStaggeredGridLayoutManager::OffsetToShow(const UIComponent* child) const {
    if (pendingScrollOffset_ != INVALID_OFFSET ||
        orientationHelper_->GetAdornedMeasurement(child) > orientationHelper_->GetTotalSpace()) {
        return Beyond(END, PendingCoordinate(HeadSide()), ChildEdge(child, HeadSide()));
    }
    for (const int side : {START, END}) {
        if (const int overhang = Overhang(side, ChildEdge(child, side)); overhang > 0) {
            return -side * overhang;
        }
    }
    return INVALID_OFFSET;
}

bool UIListStaggeredGridLayoutManager::HasMissedPendingScroll() const {
    const UIComponent* child = FindChildViewByPosition(pendingScrollPosition_);
    if (child == nullptr) {
        return true;
    }
    return pendingScrollOffset_ != INVALID_OFFSET ? OffsetToShow(child) != 0 : !Shows(child);
}

void UIListStaggeredGridLayoutManager::SetAnchorFromChildren(const UIState& state) {
    anchorInfo_.position_ = 0;
    for (int depth = 0; depth < GetShownChildCount(); ++depth) {
        const int position =
            GetLayoutPosition(GetChildFrom(lastLayoutFromEnd_ ? END : START, depth));
        if (position >= 0 && position < state.GetListItemCount()) {
            anchorInfo_.position_ = PositionDueAtHead(*this, position);
            return;
        }
    }
}

// Filling around it. ------------------------------------------------------------------------------

void UIListStaggeredGridLayoutManager::PrepareLanes() {
    if (GetShownChildCount() == 0) {
        ClearLanes();
        return;
    }
    std::vector<int>& saved = anchorInfo_.laneReferenceLines_;
    if (!anchorInfo_.invalidateOffsets_ && saved.size() != lanes_.size()) {
        saved.clear();
        for (UILaneInfo& lane : lanes_) {
            lane.CacheReferenceLineAndClear(shouldReverseLayout_, anchorInfo_.offset_);
            // One that begins anew at the padding still moves with the others.
            if (lane.GetLine(START) == UILaneInfo::INVALID_LINE &&
                anchorInfo_.offset_ != INVALID_OFFSET) {
                lane.SetLine(PaddedEdge(HeadSide()));
                lane.OnOffset(anchorInfo_.offset_);
            }
            saved.push_back(lane.GetLine(START));
        }
        return;
    }
    for (UILaneInfo& lane : lanes_) {
        lane.Clear();
        lane.SetLine(anchorInfo_.invalidateOffsets_ ? anchorInfo_.offset_ : saved[lane.GetIndex()]);
    }
}

void UIListStaggeredGridLayoutManager::ClearLanes() {
    for (UILaneInfo& lane : lanes_) {
        lane.Clear();
    }
}

void UIListStaggeredGridLayoutManager::FillAroundAnchor(
    const std::shared_ptr<UICachePolicy>& cachePolicy, const std::shared_ptr<UIState>& state) {
    const int anchored = anchorInfo_.layoutFromEnd_ ? END : START;
    SetLayoutState(anchorInfo_.position_, *state);
    SetLayoutStateDirection(-anchored);
    FillChildToAvailableSpace(cachePolicy, state);

    // That fill may have recycled the anchor already: the other side goes on from what is left.
    const int outermost =
        GetShownChildCount() > 0 ? GetChildPositionAt(anchored) : anchorInfo_.position_;
    SetLayoutStateDirection(anchored);
    layoutState_.currentPosition_ = SaturatedInt(int64_t{outermost} + layoutState_.itemDirection_);
    FillChildToAvailableSpace(cachePolicy, state);
}

void UIListStaggeredGridLayoutManager::FixGap(int side,
                                              const std::shared_ptr<UICachePolicy>& cachePolicy,
                                              const std::shared_ptr<UIState>& state,
                                              bool canOffsetChildren) {
    const int none = side == END ? INT_MIN : INT_MAX;
    const int line = GetOuterLine(side, none);
    const int gap = Beyond(side, PaddedEdge(side), line);
    if (line == none || gap <= 0) {
        return;
    }
    const int remaining = gap + side * ScrollBy(-side * gap, cachePolicy, state);
    if (canOffsetChildren && remaining > 0) {
        orientationHelper_->OffsetChildrenView(side * remaining);
    }
}

// The breadth of the lanes. -----------------------------------------------------------------------

void UIListStaggeredGridLayoutManager::UpdateMeasureSpecs(int totalSpace) {
    sizePerLane_ = totalSpace / GetLaneCount();
    fullSizeSpec_ =
        MeasureSpec::Make(std::max(totalSpace, 0), secondaryOrientationHelper_->GetCurrentMode());
}

void UIListStaggeredGridLayoutManager::RepositionToWrapContentIfNecessary() {
    const UIOrientationHelper& across = *secondaryOrientationHelper_;
    if (across.GetCurrentMode() == MeasureSpec::EXACTLY) {
        LogInfo("UIListStaggeredGridLayoutManager:%s secondary mode is EXACTLY", __func__);
        return;
    }
    const auto laneCount = static_cast<float>(GetLaneCount());
    float broadest = 0;
    for (int index = 0; index < GetShownChildCount(); ++index) {
        const UIComponent* child = GetShownChildOfIndex(index);
        if (const UIListStaggeredGridLayoutConfig* config = GetLayoutConfig(child)) {
            const auto size = static_cast<float>(across.GetAdornedMeasurement(child));
            broadest = std::max(broadest, config->IsFullLane() ? size / laneCount : size);
        }
    }
    const int previous = sizePerLane_;
    const int desired = TruncToInt(std::round(laneCount * broadest));
    UpdateMeasureSpecs(across.GetCurrentMode() == MeasureSpec::AT_MOST
                           ? std::min(desired, across.GetTotalSpace())
                           : desired);
    if (sizePerLane_ == previous) {
        LogInfo("UIListStaggeredGridLayoutManager:%s sizePerLane_ is not changed", __func__);
        return;
    }
    for (int index = 0; index < GetShownChildCount(); ++index) {
        UIComponent* child = GetShownChildOfIndex(index);
        const UIListStaggeredGridLayoutConfig* config = GetLayoutConfig(child);
        if (config != nullptr && !config->IsFullLane()) {
            // Mirrored lanes are counted from the last, which stays at the right.
            const int lanes =
                config->GetLaneIndex() - (AreLanesMirrored() ? GetLaneCount() - 1 : 0);
            across.OffsetChildView(child, SaturatedInt(lanes * (int64_t{sizePerLane_} - previous)));
        }
    }
}

void UIListStaggeredGridLayoutManager::SetMeasuredDimension(RectT<int> childrenBounds,
                                                            uint32_t widthSpec,
                                                            uint32_t heightSpec) {
    LogInfo("UIListStaggeredGridLayoutManager:%s width:%#x, %d, height:%#x, %d", __func__,
            MeasureSpec::GetMode(widthSpec), MeasureSpec::GetSize(widthSpec),
            MeasureSpec::GetMode(heightSpec), MeasureSpec::GetSize(heightSpec));
    (IsVertical() ? childrenBounds.width : childrenBounds.height) = sizePerLane_ * GetLaneCount();
    UIListLayoutManager::SetMeasuredDimension(childrenBounds, widthSpec, heightSpec);
    if (const UIComponent* list = GetListComponent()) {
        LogInfo("UIListStaggeredGridLayoutManager:%s result:%d, %d", __func__,
                list->GetMeasuredWidth(), list->GetMeasuredHeight());
    }
}

}  // namespace KIVO::QOR
