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

int UIListLinearLayoutManager::GetSpaceToPadding(int side, int coordinate) const {
    return SaturatedInt(side * (int64_t{GetPaddingEdge(side)} - coordinate));
}

bool UIListLinearLayoutManager::IsOutOfBounds(const UIComponent* child, int side) const {
    return GetSpaceToPadding(side, GetChildEdge(child, -side)) <= 0 &&
           GetSpaceToPadding(side, GetChildEdge(child, side)) < 0;
}

int UIListLinearLayoutManager::IndexClosestTo(int side) const {
    return IsFirstChildAt(side) ? 0 : GetShownChildCount() - 1;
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
        RemoveAndCacheAllViews(cachePolicy);
        return;
    }

    // 1. Choose the anchor, and how far to fill beyond the paddings. Both depend on where the
    // children are now.
    const KeptItem kept = FindItemToKeep(*state);
    layoutState_.recycle_ = false;
    ResolveShouldLayoutReverse();
    ResolveAnchorInfo(cachePolicy, state);
    layoutState_.layoutDirection_ = layoutState_.lastScrollDelta_ >= 0 ? END : START;
    const PerSide extra = ResolveExtraLayoutSpace(*state);
    OnAnchorReady(cachePolicy, state, &anchorInfo_, ItemDirectionTo(FirstFillSide()));

    // 2. Drip all children, and fill the list. The fill takes the children that it still needs from
    // the drip list.
    UnboundAndDripBoundViews(cachePolicy);
    layoutState_.infinite_ = CheckInfinite();
    layoutState_.isPreLayout_ = state->IsInPreLayout();
    PerSide edges = FillChildMainProcess(cachePolicy, state, extra);

    // 3. Close gaps at the ends, and show the target of a jump. If an item that has to stay in view
    // has left it, run the pass again with a jump to that item.
    FixLayoutGaps(cachePolicy, state, edges);
    ScrollToJumpTarget(cachePolicy, state, edges);
    if (JumpToItemIfLost(kept)) {
        return OnLayoutChildren(cachePolicy, state);
    }

    // 4. Place the items that were pushed out of view.
    LayoutForPredictiveAnimations(cachePolicy, state, edges);

    if (state->IsInPreLayout()) {
        anchorInfo_.Reset();
    } else {
        orientationHelper_->OnListLayoutComplete();
    }
    lastLoadFromEnd_ = loadFromEnd_;
    lastReversed_ = shouldReverseLayout_;
    lastRtl_ = IsLayoutRTL();
    lastLoadingEdge_ = GetPaddingEdge(GetLoadingSide());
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
    PerSide extra{GetRemainingMove(GetChildClosestTo(START), START),
                  GetRemainingMove(GetChildClosestTo(END), END)};
    int& scrollSpace = extra[layoutState_.layoutDirection_];
    scrollSpace = SaturatingAdd(scrollSpace, CalculateExtraLayoutSpace(state));
    int& fillSpace = extra[FirstFillSide()];
    fillSpace = SaturatingAdd(fillSpace, GetSpaceLeftByMoves(state));
    if (!state.IsInPreLayout() || !HasPendingJump() || pendingScrollOffset_ == INVALID_OFFSET) {
        return extra;
    }
    // In a pre-layout before a jump, also lay out the items that the jump will bring into view.
    // Their animations need a place to start from.
    if (const UIComponent* child = FindChildViewByPosition(pendingScrollPosition_)) {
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
    PerSide edges;
    const auto fill = [&](int side, int position, int offset, int64_t extraSpace) {
        SetLayoutStateTo(side, position, offset);
        layoutState_.extraFillSpace_ = SaturatedInt(extraSpace);
        FillChildToAvailableSpace(cachePolicy, state);
        edges[side] = layoutState_.offset_;
        return int64_t{std::max(0, layoutState_.availableSpace_)};
    };
    const int side = FirstFillSide();
    const int anchor = anchorInfo_.position_;

    // Fill from the anchor to one side, and then to the other. If there are too few items on one
    // side, fill the space that is left there on the other side.
    int64_t leftover = fill(side, anchor, anchorInfo_.coordinate_, extra[side]);
    const int nextPosition = layoutState_.currentPosition_;
    leftover = fill(-side, SaturatingAdd(anchor, ItemDirectionTo(-side)), anchorInfo_.coordinate_,
                    leftover + extra[-side]);
    if (leftover > 0) {
        fill(side, nextPosition, edges[side], leftover);
    }
    return edges;
}

void UIListLinearLayoutManager::FixLayoutGaps(const std::shared_ptr<UICachePolicy>& cachePolicy,
                                              const std::shared_ptr<UIState>& state,
                                              PerSide& edges) {
    if (GetShownChildCount() == 0) {
        return;
    }
    // If there are too few items to fill the list, they all move to the loading side, even after a
    // jump to another place.
    for (const int side : {GetLoadingSide(), -GetLoadingSide()}) {
        const int64_t moved =
            FixLayoutGap(side, edges[side], cachePolicy, state, side == GetLoadingSide());
        edges = {SaturatedInt(edges.start + moved), SaturatedInt(edges.end + moved)};
    }
}

void UIListLinearLayoutManager::ScrollToJumpTarget(
    const std::shared_ptr<UICachePolicy>& cachePolicy, const std::shared_ptr<UIState>& state,
    PerSide& edges) {
    if (state->IsInPreLayout() || !HasPendingJump() || pendingScrollOffset_ != INVALID_OFFSET) {
        return;
    }
    // New data may have made the target longer. In a grid, so may a new neighbour in its line.
    UIComponent* target = FindChildViewByPosition(pendingScrollPosition_);
    if (const int offset = target != nullptr ? PrepareToShow(target) : 0; offset != 0) {
        const int64_t moved = -ScrollBy(-offset, cachePolicy, state);
        edges = {SaturatedInt(edges.start + moved), SaturatedInt(edges.end + moved)};
    }
}

int UIListLinearLayoutManager::FixLayoutGap(int side, int edge,
                                            const std::shared_ptr<UICachePolicy>& cachePolicy,
                                            const std::shared_ptr<UIState>& state,
                                            bool canOffsetChildren) {
    const int gap = GetSpaceToPadding(side, edge);
    if (gap <= 0) {
        return 0;
    }
    const int moved = -ScrollBy(-side * gap, cachePolicy, state);
    if (!canOffsetChildren || moved == side * gap) {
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
    layoutState_.dripList_ = cachePolicy->GetDripList();
    const int firstPosition = GetLayoutPosition(GetShownChildOfIndex(0));
    PerSide extra;
    for (const auto& owner : layoutState_.dripList_) {
        if (owner && !owner->IsRemoved()) {
            int& space = extra[SideOfPosition(owner->GetLayoutPosition(), firstPosition)];
            space = SaturatingAdd(space,
                                  orientationHelper_->GetAdornedMeasurement(owner->GetItemView()));
        }
    }
    for (const int side : {START, END}) {
        if (extra[side] > 0) {
            SetLayoutStateTo(side, GetLayoutPosition(GetChildClosestTo(side)), edges[side]);
            layoutState_.extraFillSpace_ = extra[side];
            layoutState_.availableSpace_ = 0;
            layoutState_.UpdateCurrentPositionForNext();
            FillChildToAvailableSpace(cachePolicy, state);
        }
    }
    layoutState_.dripList_.clear();
}

// The fill. ---------------------------------------------------------------------------------------

void UIListLinearLayoutManager::SetLayoutStateTo(int side, int position, int offset) {
    layoutState_.availableSpace_ = GetSpaceToPadding(side, offset);
    layoutState_.currentPosition_ = position;
    layoutState_.itemDirection_ = ItemDirectionTo(side);
    layoutState_.layoutDirection_ = side;
    layoutState_.offset_ = offset;
    layoutState_.scrollingOffset_ = LayoutState::NOT_SCROLLING;
}

bool UIListLinearLayoutManager::IsNextEmpty(const UICachePolicy& cachePolicy) const {
    return std::ranges::any_of(cachePolicy.GetDripList(), [this](const auto& owner) {
        return owner && owner->GetLayoutPosition() == layoutState_.currentPosition_ &&
               !owner->IsRemoved() &&
               orientationHelper_->GetAdornedMeasurement(owner->GetItemView()) == 0;
    });
}

int UIListLinearLayoutManager::FillChildToAvailableSpace(
    const std::shared_ptr<UICachePolicy>& cachePolicy, const std::shared_ptr<UIState>& state,
    bool stopOnFocusable) {
    LayoutState& cursor = layoutState_;
    const int initialSpace = cursor.availableSpace_;
    AdvanceScrollingOffset(0, cachePolicy);

    int64_t remaining = int64_t{initialSpace} + cursor.extraFillSpace_;
    const auto hasSpace = [&] {
        return cursor.infinite_ || remaining > 0 || (remaining == 0 && IsNextEmpty(*cachePolicy));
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
        if (!result.ignoreConsumed_ || !cursor.dripList_.empty() || !state->IsInPreLayout()) {
            cursor.availableSpace_ = SaturatedInt(cursor.availableSpace_ - consumed);
            remaining -= consumed;
        }
        AdvanceScrollingOffset(result.consumed_, cachePolicy);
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
                                               LayoutState* layoutState, LayoutResult* result) {
    UIComponent* const child = layoutState->GetNextChildView(cachePolicy);
    if (child == nullptr) {
        result->finished_ = true;
        return;
    }
    if (GetLayoutConfig(child) == nullptr) {
        return;
    }
    const int side = layoutState->layoutDirection_;
    const int index = IsFirstChildAt(side) ? 0 : -1;
    if (layoutState->dripList_.empty()) {
        AddComponent(child, index);
    } else {
        AddDisappearingComponent(child, index);
    }

    MeasureChildWithMargins(child, 0, 0);
    const int length = orientationHelper_->GetAdornedMeasurement(child);
    const int breadth = orientationHelper_->GetAnotherAdornedMeasurement(child);
    const int along = SaturatingSubtract(layoutState->offset_, side == START ? length : 0);
    const int across = AreLanesMirrored()
                           ? SaturatingSubtract(GetWidth(), GetPaddingRight(), breadth)
                           : GetAxis().Of(GetPaddingTop(), GetPaddingLeft());
    const Vector2<int> origin = GetAxis().Join(along, across);
    const Vector2<int> size = GetAxis().Join(length, breadth);
    LayoutAdornedWithMargins(child, {origin.x, origin.y, size.x, size.y});

    result->consumed_ = length;
    // A callback of the application may have replaced the configuration.
    if (const UIListLayoutConfig* config = GetLayoutConfig(child)) {
        result->ignoreConsumed_ = config->IsListItemRemoved() || config->IsListItemChanged();
        result->focusable_ = child->IsFocusable();
    }
}

}  // namespace KIVO::QOR
