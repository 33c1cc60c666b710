// The layout pass of the staggered grid.
//
// - The anchor is the item from which a pass fills the list.
// - A fill adds items at one side, until all lanes reach the edge of the list.
// - A line is a coordinate along the list, at which a lane begins or ends.
// - Lanes are level if they all begin at the same line.
// - A jump shows an item without scrolling to it.
// - A side is START (-1) or END (1), so `-side` is the opposite side.
// - The head is the side of the first item.
#include <algorithm>
#include <cmath>

#include "base/logger.h"
#include "qor/list/layout/staggered/ui_list_staggered_grid_layout_manager.h"
#include "qor/list/recycle/ui_list_layout_config.h"
#include "qor/list/ui_list_component.h"
#include "qor/list/ui_state.h"

namespace KIVO::QOR {
namespace {

/// Returns `headPosition`, the position of the child at the head. But if the children have only
/// changed places among themselves, as in a drag, returns the lowest of their positions: the list
/// must not follow a child that was moved.
int GetLowestIfOnlyReordered(const UIListLayoutManager& manager, int headPosition,
                             const UIState& state) {
    int lowest = headPosition;
    int highest = headPosition;
    int count = 0;
    for (int index = 0; index < manager.GetShownChildCount(); ++index) {
        const UIComponent* child = manager.GetShownChildOfIndex(index);
        const UIListLayoutConfig* config = UIListLayoutManager::GetLayoutConfig(child);
        if (config != nullptr && config->IsListItemRemoved() && !state.IsInPreLayout()) {
            continue;
        }
        const int position = UIListLayoutManager::GetLayoutPosition(child);
        lowest = std::min(lowest, position);
        highest = std::max(highest, position);
        ++count;
    }
    // Children that have only changed places have consecutive positions.
    const bool areConsecutive = highest - lowest == count - 1;
    return lowest >= 0 && areConsecutive ? lowest : headPosition;
}

}  // namespace

void UIListStaggeredGridLayoutManager::OnLayoutChildren(
    const std::shared_ptr<UICachePolicy>& cachePolicy, const std::shared_ptr<UIState>& state) {
    if (!RequirePolicyAndState(cachePolicy, state, __func__) || lanes_.empty()) {
        return;
    }
    if (HasPendingJump() && state->GetListItemCount() == 0) {
        // There is no item to jump to. The jump ends with this layout.
        RemoveAndCacheAllViews(cachePolicy);
        ClearLanes();
        anchorInfo_ = {};
        return;
    }
    const ItemToKeepInView kept = FindItemToKeep(*state);
    // If the first layout leaves gaps between the items, a second one closes them.
    if (LayoutChildrenOnce(cachePolicy, state, /*shouldCheckForGaps=*/true)) {
        LayoutChildrenOnce(cachePolicy, state, /*shouldCheckForGaps=*/false);
    }
    // If the item to keep is out of view now, the next layout jumps to it.
    if (JumpToItemIfLost(kept)) {
        LayoutChildrenOnce(cachePolicy, state, /*shouldCheckForGaps=*/false);
    }
}

bool UIListStaggeredGridLayoutManager::LayoutChildrenOnce(
    const std::shared_ptr<UICachePolicy>& cachePolicy, const std::shared_ptr<UIState>& state,
    bool shouldCheckForGaps) {
    // 1. Before the children are removed, choose the anchor and the line at which each lane begins,
    // and find out how far to fill.
    ResolveAnchorInfo(*state);
    PrepareLanes();
    const int extraAtStart = GetExtraSpaceAt(START, *state);
    const int extraAtEnd = GetExtraSpaceAt(END, *state);

    // 2. Move the children to the drip list, where the fills find those that they need again. Fill
    // the lanes on both sides of the anchor.
    UnboundAndDripBoundViews(cachePolicy);
    mayHaveGapBehindFullLane_ = false;
    UpdateMeasureSpecs(secondaryOrientationHelper_->GetTotalSpace());
    SetLayoutState(anchorInfo_.position_, *state);
    cursor_.startLine_ = SaturatingSubtract(cursor_.startLine_, extraAtStart);
    cursor_.endLine_ = SaturatingAdd(cursor_.endLine_, extraAtEnd);
    FillAroundAnchor(cachePolicy, state);
    RepositionToWrapContentIfNecessary();

    // 3. Close empty space at both ends of the list. If there are too few items to fill the list,
    // they lie at the side of the first item. Then complete a jump.
    if (GetShownChildCount() > 0) {
        FixGap(GetHeadSide(), cachePolicy, state, /*closeWholeGap=*/true);
        FixGap(-GetHeadSide(), cachePolicy, state, /*closeWholeGap=*/false);
    }
    if (ResolvePendingJump(*state)) {
        ScrollToJumpTarget(cachePolicy, state);
    }
    if (KeepsAllForAnimations(*state) && !state->IsInPreLayout()) {
        // The fills have kept the children outside the list. Recycle them now.
        CacheFrom(START, cursor_.startLine_, cachePolicy);
        CacheFrom(END, cursor_.endLine_, cachePolicy);
    }

    // 4. Look for gaps between the items. CheckForGaps also forgets the lanes around them, so that
    // the next layout closes the gaps.
    bool hasGaps = false;
    if (shouldCheckForGaps && !state->IsInPreLayout() && gapStrategy_ != GAP_HANDLING_NONE &&
        GetShownChildCount() > 0 && (mayHaveGapBehindFullLane_ || HasGapsToFix())) {
        LogInfo("UIListStaggeredGridLayoutManager:%s need to check for gaps", __func__);
        hasGaps = CheckForGaps();
    }

    if (hasGaps || state->IsInPreLayout()) {
        anchorInfo_ = {};  // the next pass chooses its own
    }
    if (!state->IsInPreLayout()) {
        orientationHelper_->OnListLayoutComplete();
    }
    RecordLayout(GetHeadSide());
    return hasGaps;
}

void UIListStaggeredGridLayoutManager::OnLayoutFinished(const std::shared_ptr<UIState>& state) {
    UIListLayoutManager::OnLayoutFinished(state);
    FinishPendingJump();
    anchorInfo_ = {};
}

// The anchor. -------------------------------------------------------------------------------------

void UIListStaggeredGridLayoutManager::ResolveAnchorInfo(const UIState& state) {
    if (anchorInfo_.valid_ && !HasPendingJump()) {
        return;  // an earlier pass, which has measured the list, has chosen the anchor
    }
    ResolveShouldLayoutReverse();
    anchorInfo_ = {};
    anchorInfo_.layoutFromEnd_ = shouldReverseLayout_;
    anchorInfo_.valid_ = true;
    SetAnchorFromChildren(state);
    SetAnchorFromPendingData(state);  // the target of a jump replaces that anchor
    // If the lanes are level, the items may need other lanes than before.
    if (anchorInfo_.HasLevelLanes()) {
        laneIndexHelper_.Clear();
    }
}

void UIListStaggeredGridLayoutManager::SetAnchorFromChildren(const UIState& state) {
    anchorInfo_.position_ = 0;
    const int side = lastLayout_.reversed ? END : START;  // the head of the last layout
    const UIComponent* child = FindReferenceChild(side, state);
    if (child == nullptr) {
        // No lane has children from which it could continue.
        anchorInfo_.levelLine_ = GetPaddingEdge(GetHeadSide());
        return;
    }
    const int position = GetPositionToLayOutAt(child, state);
    anchorInfo_.position_ = GetLowestIfOnlyReordered(*this, position, state);
    // Usually `levelLine_` stays unset, and each lane begins where it began in the last layout.
    if (position == 0 && ShouldFollowPadding(*child, side)) {
        anchorInfo_.levelLine_ = GetPaddingEdge(GetHeadSide());
    } else if (!CanReuseLaneStarts()) {
        // All lanes begin where the child begins. If the head has changed sides, they begin as far
        // from the new padding as the child was from the old one.
        const int childEdge = GetLastChildEdge(child, side);
        const int64_t overhang = GetDistanceBeyond(side, childEdge, lastLayout_.paddingEdge);
        anchorInfo_.levelLine_ =
            side == GetHeadSide()
                ? childEdge
                : SaturatedInt(GetPaddingEdge(GetHeadSide()) + GetHeadSide() * overhang);
    }
}

bool UIListStaggeredGridLayoutManager::ShouldFollowPadding(const UIComponent& first,
                                                           int side) const {
    const int paddingMove = SaturatingSubtract(GetPaddingEdge(side), lastLayout_.paddingEdge);
    if (paddingMove == 0 || GetLastChildEdge(&first, side) != lastLayout_.paddingEdge) {
        return false;
    }
    const UIComponent* focused = GetFocusedChild();
    if (focused == nullptr) {
        return true;
    }
    // The focused child moves with the first item, and must not be cut at the other side.
    const int newEdge = SaturatingAdd(GetChildEdge(focused, -side), paddingMove);
    return GetDistanceBeyondPadding(-side, newEdge) <= 0;
}

const UIComponent* UIListStaggeredGridLayoutManager::FindReferenceChild(
    int side, const UIState& state) const {
    const UIComponent* firstMovedOrRemoved = nullptr;
    for (int depth = 0; depth < GetShownChildCount(); ++depth) {
        const UIComponent* child = GetChildClosestTo(side, depth);
        const int position = GetLayoutPosition(child);
        if (position < 0 || position >= state.GetListItemCount()) {
            continue;
        }
        if (state.IsInPreLayout() || !WasMovedOrRemoved(child)) {
            return child;
        }
        if (firstMovedOrRemoved == nullptr) {
            firstMovedOrRemoved = child;
        }
    }
    return firstMovedOrRemoved;
}

bool UIListStaggeredGridLayoutManager::CanReuseLaneStarts() const {
    const bool hasOtherDirection =
        shouldReverseLayout_ != lastLayout_.reversed || IsLayoutRTL() != lastLayout_.rtl;
    const bool areLanesEmpty = std::ranges::all_of(
        lanes_, [](const UILaneInfo& lane) { return lane.GetViewsSize() == 0; });
    // If the first item has no lane yet, the lanes begin anew with it, all at the same line.
    const bool beginsAnew =
        anchorInfo_.position_ == 0 &&
        laneIndexHelper_.GetLane(0) == UIListStaggeredGridLayoutConfig::INVALID_LANE_ID;
    return !hasOtherDirection && !areLanesEmpty && !beginsAnew;
}

void UIListStaggeredGridLayoutManager::SetAnchorFromPendingData(const UIState& state) {
    if (!ResolvePendingJump(state)) {
        return;
    }
    // If the target is a child already, the fills will lay it out again, unless many new items have
    // been added before it.
    const int anchor = anchorInfo_.position_;
    if (FindChildViewByPosition(jump_.position) != nullptr &&
        jump_.position - anchor < 2 * GetShownChildCount()) {
        return;
    }
    // Any other target becomes the anchor. It is placed by the offset of the jump, or else at the
    // edge at which it would scroll into view.
    const int side = !jump_.HasOffset() && GetShownChildCount() > 0
                         ? SideOfPosition(jump_.position, anchor)
                         : GetHeadSide();
    anchorInfo_.position_ = jump_.position;
    anchorInfo_.levelLine_ = GetJumpCoordinate(side);
    anchorInfo_.layoutFromEnd_ = side == END;
}

// After the fills. --------------------------------------------------------------------------------

UIComponent* UIListStaggeredGridLayoutManager::ScrollUntilJumpTargetIsLaidOut(
    const std::shared_ptr<UICachePolicy>& cachePolicy, const std::shared_ptr<UIState>& state) {
    UIComponent* target = FindChildViewByPosition(jump_.position);
    int step = std::max(1, orientationHelper_->GetTotalSpace());
    int lastSide = 0;
    while (target == nullptr && GetShownChildCount() > 0) {
        const int side = SideOfPosition(jump_.position, GetChildPositionAt(START));
        // An item without length gets no component while it lies at an edge, so the scroll may have
        // passed it. Then go back with half the step.
        if (side == -lastSide) {
            step /= 2;
        }
        lastSide = side;
        if (ScrollBy(side * step, cachePolicy, state) == 0) {
            return nullptr;
        }
        target = FindChildViewByPosition(jump_.position);
    }
    return target;
}

void UIListStaggeredGridLayoutManager::ScrollToJumpTarget(
    const std::shared_ptr<UICachePolicy>& cachePolicy, const std::shared_ptr<UIState>& state) {
    UIComponent* target = ScrollUntilJumpTargetIsLaidOut(cachePolicy, state);
    if (target == nullptr) {
        return;
    }
    // Move the target to the offset of the jump. Without an offset, make it visible with the
    // shortest move. If it is longer than the list, it begins at the padding instead, unless a
    // stick helper aligns it.
    const bool fitsOrSticks =
        GetStickHelper() != nullptr ||
        orientationHelper_->GetAdornedMeasurement(target) <= orientationHelper_->GetTotalSpace();
    const int move = fitsOrSticks && !jump_.HasOffset()
                         ? PrepareToShow(target)
                         : SaturatingSubtract(GetJumpCoordinate(GetHeadSide()),
                                              GetChildEdge(target, GetHeadSide()));
    ScrollBy(SaturatedInt(-int64_t{move}), cachePolicy, state);  // the list scrolls the other way
}

// The fills. --------------------------------------------------------------------------------------

int UIListStaggeredGridLayoutManager::GetExtraSpaceAt(int side, const UIState& state) const {
    return SaturatingAdd(GetRemainingMove(GetChildClosestTo(side), side), GetSpaceToFocus(side),
                         side != GetHeadSide() ? GetSpaceLeftByMoves(state) : 0);
}

void UIListStaggeredGridLayoutManager::PrepareLanes() {
    if (GetShownChildCount() == 0) {
        ClearLanes();  // empty lanes without a line begin at the padding
        return;
    }
    // 1. Find the line at which each lane begins.
    std::vector<int>& startLines = anchorInfo_.laneStartLines_;
    if (anchorInfo_.HasLevelLanes()) {
        startLines.assign(lanes_.size(), anchorInfo_.levelLine_);
    } else if (startLines.size() != lanes_.size()) {  // not set by an earlier pass
        startLines = TakeLaneStartsOfLastLayout();
    }
    // 2. If the list has become shorter, move all items so that the focused child stays visible.
    const UIComponent* focused = GetFocusedChild();
    const bool lanesContinue =
        !anchorInfo_.HasLevelLanes() && !HasPendingJump() && !CheckInfinite();
    const int move =
        lanesContinue && focused != nullptr ? orientationHelper_->GetMoveToStayVisible(focused) : 0;
    // 3. Empty the lanes, and let each begin at its line, moved like the items.
    for (UILaneInfo& lane : lanes_) {
        int& line = startLines[lane.GetIndex()];
        line = SaturatingAdd(line, move);
        lane.Clear();
        lane.SetLine(line);
    }
}

std::vector<int> UIListStaggeredGridLayoutManager::TakeLaneStartsOfLastLayout() {
    std::vector<int> startLines;
    for (UILaneInfo& lane : lanes_) {
        // At the first item, a lane that begins behind the padding has a gap, which the fill
        // closes. Elsewhere, all lanes may begin there: for the layout, the list moves its children
        // back from an overscroll at the other end. The fill then adds the items before them.
        if (anchorInfo_.position_ == 0) {
            lane.CacheReferenceLineAndClear(shouldReverseLayout_,
                                            /*offset=*/UILaneInfo::INVALID_LINE);
        }
        startLines.push_back(lane.GetLine(GetHeadSide(), /*def=*/lastLayout_.paddingEdge));
    }
    return startLines;
}

void UIListStaggeredGridLayoutManager::ClearLanes() {
    for (UILaneInfo& lane : lanes_) {
        lane.Clear();
    }
}

void UIListStaggeredGridLayoutManager::FillAroundAnchor(
    const std::shared_ptr<UICachePolicy>& cachePolicy, const std::shared_ptr<UIState>& state) {
    const int anchorSide = anchorInfo_.layoutFromEnd_ ? END : START;
    SetLayoutStateDirection(-anchorSide);
    FillChildToAvailableSpace(cachePolicy, state);

    // That fill may have recycled the anchor, so continue from the outermost child that is left.
    const int outermost =
        GetShownChildCount() > 0 ? GetChildPositionAt(anchorSide) : anchorInfo_.position_;
    SetLayoutStateDirection(anchorSide);
    cursor_.currentPosition_ = SaturatingAdd(outermost, cursor_.itemDirection_);
    FillChildToAvailableSpace(cachePolicy, state);
}

void UIListStaggeredGridLayoutManager::FixGap(int side,
                                              const std::shared_ptr<UICachePolicy>& cachePolicy,
                                              const std::shared_ptr<UIState>& state,
                                              bool closeWholeGap) {
    const int none = side == END ? INT_MIN : INT_MAX;  // lies before any line
    const int line = GetOuterLine(side, none);
    const int gap = GetDistanceBeyond(side, GetPaddingEdge(side), line);
    if (line == none || gap <= 0) {
        return;
    }
    const int scrolled = ScrollBy(-side * gap, cachePolicy, state);
    const int remaining = gap + side * scrolled;
    if (closeWholeGap && remaining > 0) {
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
            // From right to left, the last lane stays at the right edge, and the others move.
            const int steps =
                config->GetLaneIndex() - (AreLanesMirrored() ? GetLaneCount() - 1 : 0);
            across.OffsetChildView(child, SaturatedInt(steps * (int64_t{sizePerLane_} - previous)));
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
