// The linear layout manager: its settings, its two sides, and its layout pass.
#include "qor/list/layout/ui_list_linear_layout_manager.h"

#include <algorithm>

#include "base/logger.h"
#include "qor/list/recycle/ui_cache_policy.h"
#include "qor/list/recycle/ui_component_owner.h"
#include "qor/list/recycle/ui_list_layout_config.h"
#include "qor/list/ui_list_component.h"
#include "qor/list/ui_state.h"

namespace KIVO::QOR {

UIListLinearLayoutManager::UIListLinearLayoutManager()
    : UIListAxisLayoutManager("UIListLinearLayoutManager") {
    anchorInfo_.orientationHelper_ = orientationHelper_;
}

// Settings. ---------------------------------------------------------------------------------------

void UIListLinearLayoutManager::SetListComponent(UIListComponent* list) {
    UIListLayoutManager::SetListComponent(list);
    if (GetListComponent() == nullptr) {
        return;
    }
    Properties properties;
    GetProperties(properties);
    SetLayoutOrientation(properties.orientation);
    SetReverseLayoutChild(properties.reverseLayout);
    SetLoadFromEnd(properties.loadFromEnd);
}

void UIListLinearLayoutManager::SetLayoutOrientation(int orientation) {
    if (orientation != HORIZONTAL && orientation != VERTICAL) {
        orientation = GetLayoutOrientation();
    }
    const LayoutAxis axis(orientation == VERTICAL);
    AllowDragsAlong(axis);
    if (axis == GetAxis()) {
        return;
    }
    orientationHelper_ = std::make_shared<UIOrientationHelper>(this, axis);
    anchorInfo_.orientationHelper_ = orientationHelper_;
    orientation_ = axis.Of(HORIZONTAL, VERTICAL);
    RequestLayout();
}

bool UIListLinearLayoutManager::SupportsPredictiveItemAnimations() const {
    const bool supported = lastLoadFromEnd_ == loadFromEnd_;
    LogInfo("UIListLinearLayoutManager:%s IN:flag:%d", __func__, supported);
    return supported;
}

bool UIListLinearLayoutManager::ShouldMeasureTwice() {
    return GetWidthMode() != MeasureSpec::EXACTLY && GetHeightMode() != MeasureSpec::EXACTLY &&
           HasFlexibleChildInBothOrientations();
}

// Sides. ------------------------------------------------------------------------------------------

// START is -1 and END is 1. So `-side` is the opposite side, and a coordinate times `side` grows
// towards that side.

int UIListLinearLayoutManager::GetSpaceToPadding(int side, int coordinate) const {
    return SaturatedInt(side * (int64_t{GetPaddingEdge(side)} - coordinate));
}

bool UIListLinearLayoutManager::IsOutOfBounds(const UIComponent* child, int side) const {
    // An empty child at the edge of the padding is not out of bounds, so the outer edge has to lie
    // beyond it.
    return GetSpaceToPadding(side, GetNewChildEdge(child, -side)) <= 0 &&
           GetSpaceToPadding(side, GetNewChildEdge(child, side)) < 0;
}

int UIListLinearLayoutManager::GetNewChildEdge(const UIComponent* child, int side) const {
    const int move = anchorInfo_.GetSide() == END ? orientationHelper_->GetTotalSpaceChange() : 0;
    return SaturatingAdd(GetChildEdge(child, side), move);
}

int UIListLinearLayoutManager::IndexClosestTo(int side) const {
    return side == GetHeadSide() ? 0 : GetShownChildCount() - 1;
}

UIComponent* UIListLinearLayoutManager::GetChildClosestTo(int side) const {
    return GetShownChildOfIndex(IndexClosestTo(side));
}

// The pass. ---------------------------------------------------------------------------------------

void UIListLinearLayoutManager::OnLayoutChildren(const std::shared_ptr<UICachePolicy>& cachePolicy,
                                                 const std::shared_ptr<UIState>& state) {
    if (!RequirePolicyAndState(cachePolicy, state, __func__)) {
        return;
    }
    if (HasPendingJump() && state->GetListItemCount() == 0) {
        // There is no item to jump to. The jump ends with this layout.
        RemoveAndCacheAllViews(cachePolicy);
        return;
    }

    // 1. Find the item that has to stay in view. Choose the anchor, which is the item from which
    // the list is filled, and how far to fill beyond the paddings. All this depends on where the
    // children are now.
    const ItemToKeepInView kept = FindItemToKeep(*state);
    ResolveShouldLayoutReverse();
    ResolveAnchorInfo(cachePolicy, state);
    const PerSide extra = ResolveExtraLayoutSpace(*state);
    OnAnchorReady(cachePolicy, state, &anchorInfo_, ItemDirectionTo(-anchorInfo_.GetSide()));

    // 2. Drip all children, and fill the list. The fill takes the children that it still needs from
    // the drip list.
    UnboundAndDripBoundViews(cachePolicy);
    PerSide edges = FillChildMainProcess(cachePolicy, state, extra);

    // 3. Close gaps at the ends, and show the target of a jump. If an item that has to stay in view
    // has left it, run the pass again with a jump to that item. A pass with a jump is not repeated.
    FixLayoutGaps(cachePolicy, state, edges);
    ScrollToJumpTarget(cachePolicy, state, edges);
    if (JumpToItemIfLost(kept)) {
        return OnLayoutChildren(cachePolicy, state);
    }

    // 4. Place the items that were pushed out of view.
    LayoutForPredictiveAnimations(cachePolicy, state, edges);

    if (state->IsInPreLayout()) {
        anchorInfo_.Reset();  // the next pass chooses its own anchor
    } else {
        orientationHelper_->OnListLayoutComplete();
    }
    lastLoadFromEnd_ = loadFromEnd_;
    RecordLayout(GetLoadingSide());
    centralScaling_.UpdateLayout(*this);
}

void UIListLinearLayoutManager::OnLayoutFinished(const std::shared_ptr<UIState>& state) {
    UIListLayoutManager::OnLayoutFinished(state);
    FinishPendingJump();
    anchorInfo_.Reset();
}

int UIListLinearLayoutManager::CalculateExtraLayoutSpace(const UIState& state) const {
    return state.IsTargetScrollPosition() ? std::max(0, orientationHelper_->GetTotalSpace()) : 0;
}

UIListLinearLayoutManager::PerSide UIListLinearLayoutManager::ResolveExtraLayoutSpace(
    const UIState& state) const {
    // While an animation still moves an outermost child outwards, the items beyond it are in view
    // too. The focused child has to stay if the list still scrolls to it.
    PerSide extra;
    for (const int side : {START, END}) {
        extra[side] =
            SaturatingAdd(GetRemainingMove(GetChildClosestTo(side), side), GetSpaceToFocus(side));
    }
    // A smooth scroll goes on in the direction of its last step.
    int& scrollSpace = extra[lastScrollDelta_ >= 0 ? END : START];
    scrollSpace = SaturatingAdd(scrollSpace, CalculateExtraLayoutSpace(state));
    // In a pre-layout, some children are about to move out of view. Also fill the space that they
    // will leave.
    int& fillSpace = extra[-anchorInfo_.GetSide()];
    fillSpace = SaturatingAdd(fillSpace, GetSpaceLeftByMoves(state));
    if (!state.IsInPreLayout() || !HasPendingJump() || !jump_.HasOffset()) {
        return extra;
    }
    // In a pre-layout before a jump, also lay out the items that the jump will bring into view.
    // Their animations need a place to start from.
    if (const UIComponent* child = FindChildViewByPosition(jump_.position)) {
        const int64_t jumpDistance =
            int64_t{GetJumpCoordinate(GetHeadSide())} - GetChildEdge(child, GetHeadSide());
        int& space = extra[jumpDistance > 0 ? START : END];
        space = SaturatedInt(space + std::abs(jumpDistance));
    }
    return extra;
}

UIListLinearLayoutManager::PerSide UIListLinearLayoutManager::FillChildMainProcess(
    const std::shared_ptr<UICachePolicy>& cachePolicy, const std::shared_ptr<UIState>& state,
    PerSide extra) {
    // Fills one side. Returns the cursor, which is the state of the fill, at its end.
    const auto fill = [&](int side, int position, int offset, int64_t extraSpace) {
        LayoutState cursor = StartFill(side, position, offset, *state);
        cursor.extraFillSpace_ = SaturatedInt(extraSpace);
        FillChildToAvailableSpace(cachePolicy, cursor, state);
        return cursor;
    };
    // Returns how much of the space is left because there are too few items.
    const auto leftover = [](const LayoutState& cursor) {
        return int64_t{std::max(0, cursor.availableSpace_)};
    };
    const int side = -anchorInfo_.GetSide();
    const int anchor = anchorInfo_.position_;

    // 1. Fill from the anchor on, and then from the anchor back.
    const LayoutState ahead = fill(side, anchor, anchorInfo_.coordinate_, extra[side]);
    const int positionBehind = SaturatingAdd(anchor, ItemDirectionTo(-side));
    const LayoutState behind =
        fill(-side, positionBehind, anchorInfo_.coordinate_, leftover(ahead) + extra[-side]);
    PerSide edges;
    edges[side] = ahead.offset_;
    edges[-side] = behind.offset_;

    // 2. If there were too few items on the second side, fill the space that is left there on the
    // first side.
    if (leftover(behind) > 0) {
        edges[side] = fill(side, ahead.currentPosition_, ahead.offset_, leftover(behind)).offset_;
    }
    return edges;
}

void UIListLinearLayoutManager::FixLayoutGaps(const std::shared_ptr<UICachePolicy>& cachePolicy,
                                              const std::shared_ptr<UIState>& state,
                                              PerSide& edges) {
    if (GetShownChildCount() == 0) {
        return;
    }
    // If there are too few items to fill the list, they all move to the loading side, where a new
    // list begins, even after a jump to another place.
    for (const int side : {GetLoadingSide(), -GetLoadingSide()}) {
        edges.MoveBy(FixLayoutGap(side, edges[side], cachePolicy, state,
                                  /*closeWholeGap=*/side == GetLoadingSide()));
    }
}

void UIListLinearLayoutManager::ScrollToJumpTarget(
    const std::shared_ptr<UICachePolicy>& cachePolicy, const std::shared_ptr<UIState>& state,
    PerSide& edges) {
    if (state->IsInPreLayout() || !HasPendingJump() || jump_.HasOffset()) {
        return;
    }
    // New data may have made the target longer. In a grid, so may a new neighbour in its group.
    UIComponent* target = FindChildViewByPosition(jump_.position);
    if (const int offset = target != nullptr ? PrepareToShow(target) : 0; offset != 0) {
        edges.MoveBy(MoveChildrenBy(offset, cachePolicy, state));
    }
}

int UIListLinearLayoutManager::FixLayoutGap(int side, int edge,
                                            const std::shared_ptr<UICachePolicy>& cachePolicy,
                                            const std::shared_ptr<UIState>& state,
                                            bool closeWholeGap) {
    const int gap = GetSpaceToPadding(side, edge);
    if (gap <= 0) {
        return 0;
    }
    const int moved = MoveChildrenBy(side * gap, cachePolicy, state);
    if (!closeWholeGap || moved == side * gap) {
        return moved;
    }
    orientationHelper_->OffsetChildrenView(side * gap - moved);
    return side * gap;
}

void UIListLinearLayoutManager::LayoutForPredictiveAnimations(
    const std::shared_ptr<UICachePolicy>& cachePolicy, const std::shared_ptr<UIState>& state,
    PerSide edges) {
    if (!state->IsOperaPredictiveAnimations() || GetShownChildCount() == 0 ||
        state->IsInPreLayout() || !SupportsPredictiveItemAnimations()) {
        return;
    }
    // The items that are still in the drip list, and were not removed, have been pushed out of
    // view. Add up their lengths for each side.
    const auto leavingItems = cachePolicy->GetDripList();
    const int firstPosition = GetLayoutPosition(GetShownChildOfIndex(0));
    PerSide extra;
    for (const auto& owner : leavingItems) {
        if (owner && !owner->IsRemoved()) {
            int& space = extra[SideOfPosition(owner->GetLayoutPosition(), firstPosition)];
            space = SaturatingAdd(space,
                                  orientationHelper_->GetAdornedMeasurement(owner->GetItemView()));
        }
    }
    // Place these items behind the outermost child of their side. With `dripList_`, the fill uses
    // no others.
    for (const int side : {START, END}) {
        if (extra[side] > 0) {
            LayoutState cursor =
                StartFill(side, GetLayoutPosition(GetChildClosestTo(side)), edges[side], *state);
            cursor.dripList_ = leavingItems;
            cursor.extraFillSpace_ = extra[side];
            cursor.availableSpace_ = 0;
            cursor.UpdateCurrentPositionForNext();  // from that child on to the next leaving item
            FillChildToAvailableSpace(cachePolicy, cursor, state);
        }
    }
}

// The fill. ---------------------------------------------------------------------------------------

UIListLinearLayoutManager::LayoutState UIListLinearLayoutManager::StartFill(
    int side, int position, int offset, const UIState& state) const {
    LayoutState cursor;
    cursor.layoutDirection_ = side;
    cursor.itemDirection_ = ItemDirectionTo(side);
    cursor.currentPosition_ = position;
    cursor.offset_ = offset;
    cursor.availableSpace_ = GetSpaceToPadding(side, offset);
    cursor.scrollingOffset_ = LayoutState::NOT_SCROLLING;
    cursor.recycle_ = false;
    cursor.infinite_ = CheckInfinite();
    cursor.isPreLayout_ = state.IsInPreLayout();
    cursor.lastScrollDelta_ = lastScrollDelta_;
    return cursor;
}

UIListLinearLayoutManager::LayoutState UIListLinearLayoutManager::SetLayoutStateByRequiredSpace(
    int side, int requiredSpace, FillReason reason, const UIState& state) const {
    // 1. Begin at the outer edge of the outermost child.
    const UIComponent* child = GetChildClosestTo(side);
    LayoutState cursor = StartFill(side, GetLayoutPosition(child) + ItemDirectionTo(side),
                                   GetChildEdge(child, side), state);

    // 2. Fill more than the required space: the space ahead of a smooth scroll, or of a child that
    // an animation still moves outwards, and the padding. Children can be seen in the padding too,
    // and are recycled only beyond the edge of the list.
    const int spaceAhead =
        SaturatingAdd(CalculateExtraLayoutSpace(state), GetRemainingMove(child, side));
    LogInfo("UIListLinearLayoutManager:%s extra:%d, %d", __func__, side == START ? spaceAhead : 0,
            side == END ? spaceAhead : 0);
    const int padding = side == END ? orientationHelper_->GetEndPadding()
                                    : orientationHelper_->GetStartAfterPadding();
    cursor.extraFillSpace_ = SaturatingAdd(spaceAhead, padding);

    // 3. Fill the required space. A scroll first uses up what the child has beyond the padding.
    const int64_t beyondPadding = -int64_t{cursor.availableSpace_};
    if (reason == FillReason::SCROLL) {
        cursor.availableSpace_ = SaturatedInt(requiredSpace - beyondPadding);
        cursor.scrollingOffset_ = SaturatedInt(beyondPadding);
        cursor.recycle_ = true;
    } else {
        cursor.availableSpace_ = requiredSpace;
    }
    LogInfo("UIListLinearLayoutManager:%s OUT:available:%d, scrollingOffset_:%d", __func__,
            cursor.availableSpace_, SaturatedInt(beyondPadding));
    return cursor;
}

bool UIListLinearLayoutManager::IsEmptyChild(const UICachePolicy& cachePolicy, int position) const {
    return std::ranges::any_of(cachePolicy.GetDripList(), [&](const auto& owner) {
        return owner && owner->GetLayoutPosition() == position && !owner->IsRemoved() &&
               orientationHelper_->GetAdornedMeasurement(owner->GetItemView()) == 0;
    });
}

int UIListLinearLayoutManager::FillChildToAvailableSpace(
    const std::shared_ptr<UICachePolicy>& cachePolicy, LayoutState& cursor,
    const std::shared_ptr<UIState>& state, bool stopOnFocusable) {
    const int initialSpace = cursor.availableSpace_;
    // A scroll may need no further item. This recycles the children that leave the view even then.
    AdvanceScrollingOffset(cursor, /*consumed=*/0, cachePolicy);

    int64_t remaining = int64_t{initialSpace} + cursor.extraFillSpace_;
    // A list that is collapsed to no length keeps one item, from which it grows again.
    const auto needsFirstItem = [&] {
        return GetShownChildCount() == 0 && orientationHelper_->GetTotalSpace() <= 0;
    };
    const auto hasSpace = [&] {
        return cursor.infinite_ || remaining > 0 || needsFirstItem() ||
               (remaining == 0 && IsEmptyChild(*cachePolicy, cursor.currentPosition_));
    };
    while (cursor.HasMoreItemInProvider(state) && hasSpace() && GetListComponent() != nullptr) {
        LayoutResult result;
        LayoutOneChild(cachePolicy, state, &cursor, &result);
        if (result.finished_) {
            LogInfo("UIListLinearLayoutManager:%s,layoutResult.finished_ == true", __func__);
            break;
        }
        const int64_t consumed = result.consumed_;
        cursor.offset_ = SaturatedInt(cursor.offset_ + consumed * cursor.layoutDirection_);
        // A pre-layout does not count an item that is about to leave, so that it also places the
        // item that comes into view instead.
        const bool isIgnored =
            result.ignoreConsumed_ && state->IsInPreLayout() && !cursor.IsForLeavingItems();
        if (!isIgnored) {
            cursor.availableSpace_ = SaturatedInt(cursor.availableSpace_ - consumed);
            remaining -= consumed;
        }
        AdvanceScrollingOffset(cursor, result.consumed_, cachePolicy);
        if (stopOnFocusable && result.focusable_) {
            LogInfo("UIListLinearLayoutManager:%s,layoutResult.focusable_ == true", __func__);
            break;
        }
    }
    const int filled = SaturatingSubtract(initialSpace, cursor.availableSpace_);
    LogInfo("UIListLinearLayoutManager:%s END,out:%d,start:%d,availableSpace_:%d", __func__, filled,
            initialSpace, cursor.availableSpace_);
    return filled;
}

void UIListLinearLayoutManager::LayoutOneChild(const std::shared_ptr<UICachePolicy>& cachePolicy,
                                               const std::shared_ptr<UIState>& /*state*/,
                                               LayoutState* cursor, LayoutResult* result) {
    // 1. Get the next child, and add it before or behind the others.
    UIComponent* const child = cursor->GetNextChildView(cachePolicy);
    if (child == nullptr) {
        result->finished_ = true;
        return;
    }
    if (GetLayoutConfig(child) == nullptr) {
        return;  // the application has given it another configuration, so it is no item any more
    }
    const int side = cursor->layoutDirection_;
    const int index = side == GetHeadSide() ? 0 : -1;  // -1 is behind the last one
    if (cursor->IsForLeavingItems()) {
        AddDisappearingComponent(child, index);
    } else {
        AddComponent(child, index);
    }

    // 2. Measure and place it.
    MeasureChildWithMargins(child, /*widthUsed=*/0, /*heightUsed=*/0);
    const int length = orientationHelper_->GetAdornedMeasurement(child);
    const int breadth = orientationHelper_->GetAnotherAdornedMeasurement(child);
    const int along = SaturatingSubtract(cursor->offset_, side == START ? length : 0);
    const int across = AreLanesMirrored()
                           ? SaturatingSubtract(GetWidth(), GetPaddingRight(), breadth)
                           : GetAxis().Of(GetPaddingTop(), GetPaddingLeft());
    const Vector2<int> origin = GetAxis().Join(along, across);
    const Vector2<int> size = GetAxis().Join(length, breadth);
    LayoutAdornedWithMargins(child, {origin.x, origin.y, size.x, size.y});

    // 3. Report the result.
    result->consumed_ = length;
    // A callback of the application may have replaced the configuration.
    if (const UIListLayoutConfig* config = GetLayoutConfig(child)) {
        result->ignoreConsumed_ = config->IsListItemRemoved() || config->IsListItemChanged();
        result->focusable_ = child->IsFocusable();
    }
}

}  // namespace KIVO::QOR
