// The settings of the linear manager, its two sides, and the fill of a layout pass.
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

int UIListLinearLayoutManager::GetSpaceTo(int side, int coordinate) const {
    return SaturatedInt(side * (int64_t{PaddedEdge(side)} - coordinate));
}

bool UIListLinearLayoutManager::IsOutOfBounds(const UIComponent* child, int side) const {
    return GetSpaceTo(side, ChildEdge(child, -side)) <= 0 &&
           GetSpaceTo(side, ChildEdge(child, side)) < 0;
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
    if (HasPendingScroll() && state->GetListItemCount() == 0) {
        RemoveAndCacheAllViews(cachePolicy);
        return;
    }

    // 1. While the children still stand: the anchor, and how far to fill beyond the paddings.
    const KeptItem kept = FindItemToKeep(*state);
    layoutState_.recycle_ = false;
    ResolveShouldLayoutReverse();
    ResolveAnchorInfo(cachePolicy, state);
    layoutState_.layoutDirection_ = layoutState_.lastScrollDelta_ >= 0 ? END : START;
    const PerSide extra = ResolveExtraLayoutSpace(*state);
    OnAnchorReady(cachePolicy, state, &anchorInfo_, ItemDirectionTo(FirstFillSide()));

    // 2. The children go to the drip, where the fill finds those that it still needs.
    UnboundAndDripBoundViews(cachePolicy);
    layoutState_.infinite_ = CheckInfinite();
    layoutState_.isPreLayout_ = state->IsInPreLayout();
    PerSide edges = FillChildMainProcess(cachePolicy, state, extra);

    // 3. No room stays empty while there are items to fill it; those pushed out go behind the
    // edges.
    FixLayoutGaps(cachePolicy, state, edges);
    ShowPendingTarget(cachePolicy, state, edges);
    if (JumpToItemIfLost(kept)) {
        return OnLayoutChildren(cachePolicy, state);
    }
    LayoutForPredictiveAnimations(cachePolicy, state, edges);

    if (state->IsInPreLayout()) {
        anchorInfo_.Reset();
    } else {
        orientationHelper_->OnListLayoutComplete();
    }
    lastLoadFromEnd_ = loadFromEnd_;
    lastReversed_ = shouldReverseLayout_;
    lastRtl_ = IsLayoutRTL();
    lastLoadingEdge_ = PaddedEdge(LoadingSide());
    UpdateLayout();
}

void UIListLinearLayoutManager::OnLayoutFinished(const std::shared_ptr<UIState>& state) {
    UIListLayoutManager::OnLayoutFinished(state);
    FinishPendingScroll();
    anchorInfo_.Reset();
}

int UIListLinearLayoutManager::CalculateExtraLayoutSpace(const UIState& state) const {
    return state.IsTargetScrollPosition() ? std::max(0, orientationHelper_->GetTotalSpace()) : 0;
}

UIListLinearLayoutManager::PerSide UIListLinearLayoutManager::ResolveExtraLayoutSpace(
    const UIState& state) const {
    PerSide extra{GetRemainingMove(GetChildClosestTo(START), START),
                  GetRemainingMove(GetChildClosestTo(END), END)};
    int& ahead = extra[layoutState_.layoutDirection_];
    ahead = SaturatingAdd(ahead, CalculateExtraLayoutSpace(state));
    int& behind = extra[FirstFillSide()];
    behind = SaturatingAdd(behind, GetSpaceLeftByMoves(state));
    if (!state.IsInPreLayout() || !HasPendingScroll() || pendingScrollOffset_ == INVALID_OFFSET) {
        return extra;
    }
    // A child that is about to jump draws others in behind it: they need a place to come from.
    if (const UIComponent* child = FindChildViewByPosition(pendingScrollPosition_)) {
        const int64_t upcoming =
            int64_t{PendingCoordinate(HeadSide())} - ChildEdge(child, HeadSide());
        int& space = extra[upcoming > 0 ? START : END];
        space = SaturatedInt(space + std::abs(upcoming));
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

    // The anchor and what follows it, then the other side. The room that one of them has no items
    // for is filled at the other.
    int64_t leftover = fill(side, anchor, anchorInfo_.coordinate_, extra[side]);
    const int next = layoutState_.currentPosition_;
    leftover = fill(-side, SaturatingAdd(anchor, ItemDirectionTo(-side)), anchorInfo_.coordinate_,
                    leftover + extra[-side]);
    if (leftover > 0) {
        fill(side, next, edges[side], leftover);
    }
    return edges;
}

void UIListLinearLayoutManager::FixLayoutGaps(const std::shared_ptr<UICachePolicy>& cachePolicy,
                                              const std::shared_ptr<UIState>& state,
                                              PerSide& edges) {
    if (GetShownChildCount() == 0) {
        return;
    }
    // Too few items to fill the list gather at one side, wherever a jump has put the anchor.
    for (const int side : {LoadingSide(), -LoadingSide()}) {
        const int64_t moved =
            FixLayoutGap(side, edges[side], cachePolicy, state, side == LoadingSide());
        edges = {SaturatedInt(edges.start + moved), SaturatedInt(edges.end + moved)};
    }
}

void UIListLinearLayoutManager::ShowPendingTarget(const std::shared_ptr<UICachePolicy>& cachePolicy,
                                                  const std::shared_ptr<UIState>& state,
                                                  PerSide& edges) {
    if (state->IsInPreLayout() || !HasPendingScroll() || pendingScrollOffset_ != INVALID_OFFSET) {
        return;
    }
    // It may be longer by new data, or in a line of a grid by a new neighbour.
    UIComponent* target = FindChildViewByPosition(pendingScrollPosition_);
    if (const int offset = target != nullptr ? OffsetToShow(target) : 0; offset != 0) {
        const int64_t moved = -ScrollBy(-offset, cachePolicy, state);
        edges = {SaturatedInt(edges.start + moved), SaturatedInt(edges.end + moved)};
    }
}

int UIListLinearLayoutManager::FixLayoutGap(int side, int edge,
                                            const std::shared_ptr<UICachePolicy>& cachePolicy,
                                            const std::shared_ptr<UIState>& state,
                                            bool canOffsetChildren) {
    const int gap = GetSpaceTo(side, edge);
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
    // What is left in the drip and was not removed has been pushed out, to one side or the other.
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
    layoutState_.availableSpace_ = GetSpaceTo(side, offset);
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
    const int start = cursor.availableSpace_;
    AdvanceScrollingOffset(0, cachePolicy);

    int64_t remaining = int64_t{start} + cursor.extraFillSpace_;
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
        // In pre-layout an item that is to leave takes no room, so that its successor gets a place.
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
    const int filled = SaturatingSubtract(start, cursor.availableSpace_);
    LogInfo("UIListLinearLayoutManager:%s END,out:%d,start:%d,availableSpace_:%d", __func__, filled,
            start, cursor.availableSpace_);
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
    // The application's callbacks may have replaced the configuration.
    if (const UIListLayoutConfig* config = GetLayoutConfig(child)) {
        result->ignoreConsumed_ = config->IsListItemRemoved() || config->IsListItemChanged();
        result->focusable_ = child->IsFocusable();
    }
}

}  // namespace KIVO::QOR
