/*
 * Holds what a list layout along one axis needs apart from placing the children: edges by side,
 * pending jumps, the item to keep in view, and scroll bar values. A jump request is stored in
 * jump_ and asks for a layout. ResolvePendingJump then validates it or puts the resting child of
 * the stick helper in its place, GetJumpCoordinate tells where the target's edge belongs, and
 * FinishPendingJump hands any missing scroll to the stick helper and clears the jump.
 * FindItemToKeep and JumpToItemIfLost work as a pair, where the second turns the result of the
 * first into a new jump if the item is no longer shown enough.
 */
#include "qor/list/layout/ui_list_axis_layout_manager.h"

#include <algorithm>

#include "base/logger.h"
#include "qor/component/cursor_in_view.h"
#include "qor/list/data/ui_provider.h"
#include "qor/list/layout/ui_scroll_bar_assistant.h"
#include "qor/list/recycle/ui_cache_policy.h"
#include "qor/list/recycle/ui_component_owner.h"
#include "qor/list/recycle/ui_list_layout_config.h"
#include "qor/list/scroll/ui_linear_smooth_scroller.h"
#include "qor/list/stick/ui_stick_helper.h"
#include "qor/list/touch/ui_item_touch_expand.h"
#include "qor/list/ui_list_component.h"
#include "qor/list/ui_state.h"

namespace KIVO::QOR {

namespace {

/// Returns the position of the item in this pass. After a change of all the data, searches for it.
int FindPositionInPass(const UIListComponent& list, const UIComponentOwner& owner) {
    return owner.IsInvalid()
               ? list.GetCachePolicy()->FindPositionAgain(owner.GetItemId(), owner.GetPosition())
               : owner.GetLayoutPosition();
}

}  // namespace

UIListAxisLayoutManager::UIListAxisLayoutManager(const char* logName)
    : orientationHelper_(std::make_shared<UIOrientationHelper>(this, Y_AXIS)), logName_(logName) {
    // Has to agree with the Y axis that the orientation helper was just created with.
    orientation_ = VERTICAL;
}

bool UIListAxisLayoutManager::RequirePolicyAndState(
    const std::shared_ptr<UICachePolicy>& cachePolicy, const std::shared_ptr<UIState>& state,
    const char* operation) const {
    if (cachePolicy == nullptr || state == nullptr) {
        LogError("%s:%s cachePolicy or state is nullptr", logName_, operation);
        return false;
    }
    return true;
}

// The axis and its sides. -------------------------------------------------------------------------

void UIListAxisLayoutManager::SetReverseLayoutChild(bool reverse) {
    if (reverse == reverseLayout_) {
        return;
    }
    reverseLayout_ = reverse;
    RequestLayout();
}

void UIListAxisLayoutManager::ResolveShouldLayoutReverse() {
    // Right-to-left matters only on the horizontal axis, where it cancels a requested reversal:
    // with both true, true != true gives false.
    shouldReverseLayout_ = reverseLayout_ != (!IsVertical() && IsLayoutRTL());
}

bool UIListAxisLayoutManager::CheckInfinite() const {
    // The UNSPECIFIED mode alone is not enough. The end must also be 0, so a list that has a
    // length on this axis does not count as infinite.
    return orientationHelper_->GetCurrentMode() == MeasureSpec::UNSPECIFIED &&
           orientationHelper_->GetEnd() == 0;
}

int UIListAxisLayoutManager::SideOfPosition(int position, int reference) const {
    // A position equal to the reference counts as lying on the side away from the head.
    return position < reference ? GetHeadSide() : -GetHeadSide();
}

int UIListAxisLayoutManager::GetPaddingEdge(int side) const {
    return side == START ? orientationHelper_->GetStartAfterPadding()
                         : orientationHelper_->GetEndAfterPadding();
}

int UIListAxisLayoutManager::GetChildEdge(const UIComponent* child, int side) const {
    return side == START ? orientationHelper_->GetAdornedStart(child)
                         : orientationHelper_->GetAdornedEnd(child);
}

// Returns the edge as it would be with the margins of the last layout's direction. This differs
// from the present edge only if the list is horizontal and its direction has changed since
// RecordLayout. For example, with a start edge of 90, a left margin of 10 now and of 4 before, the
// result is 90 + 10 - 4 = 96.
int UIListAxisLayoutManager::GetLastChildEdge(const UIComponent* child, int side) const {
    const int edge = GetChildEdge(child, side);
    const UIListLayoutConfig* config = GetLayoutConfig(child);
    if (IsVertical() || IsLayoutRTL() == lastLayout_.rtl || config == nullptr) {
        return edge;
    }
    const Sides& now = config->GetMargins();
    // This has to be a copy, because Resolve would otherwise change the margins of the child
    // itself.
    RelativeSides last = config->GetMargins();
    last.Resolve(lastLayout_.rtl);
    return SaturatingAdd(edge, side == START ? SaturatingSubtract(now.left, last.left)
                                             : SaturatingSubtract(last.right, now.right));
}

bool UIListAxisLayoutManager::WasMovedOrRemoved(const UIComponent* child) {
    const UIComponentOwner* owner = UIListComponent::GetChildComponentOwnerIn(child);
    // The successor of a moved item is the item that followed it before the move.
    return owner != nullptr &&
           (owner->IsRemoved() || owner->GetSuccessorPosition() != owner->GetPosition() + 1);
}

int UIListAxisLayoutManager::GetSpaceLeftByMoves(const UIState& state) const {
    if (!state.IsInPreLayout()) {
        return 0;
    }
    int length = 0;
    for (int index = 0; index < GetShownChildCount(); ++index) {
        const UIComponent* child = GetShownChildOfIndex(index);
        const UIComponentOwner* owner = UIListComponent::GetChildComponentOwnerIn(child);
        // WasMovedOrRemoved is false without an owner, so it must come first: it guards the use of
        // `owner` here and below.
        const bool wasMoved = WasMovedOrRemoved(child) && !owner->IsRemoved();
        // Without a child at its new position, the item leaves the view.
        if (wasMoved && FindChildViewByPosition(owner->GetPosition()) == nullptr) {
            length = SaturatingAdd(length, orientationHelper_->GetAdornedMeasurement(child));
        }
    }
    return length;
}

// Outside the pre-layout, a moved or removed child is represented by its successor, so that the
// list stays where it was and does not follow the item. The limit covers a successor past the end:
// with 10 items, 10 becomes 9. In an empty list the result is -1.
int UIListAxisLayoutManager::GetPositionToLayOutAt(const UIComponent* child, const UIState& state) {
    if (state.IsInPreLayout() || !WasMovedOrRemoved(child)) {
        return GetLayoutPosition(child);
    }
    return std::min(UIListComponent::GetChildComponentOwnerIn(child)->GetSuccessorPosition(),
                    state.GetListItemCount() - 1);
}

int UIListAxisLayoutManager::GetRemainingMove(const UIComponent* child, int side) const {
    // From the place that the layout has given the child to where the child is shown now.
    const Vector2<int> offset =
        child != nullptr ? child->GetContentPosition() - Vector2(child->GetLeft(), child->GetTop())
                         : Vector2<int>();
    // Counts only a move that still goes towards `side`. A child laid out at 100 but shown at 60
    // has the offset -40, which gives 40 for a side of 1 and 0 for a side of -1. The inner max
    // keeps the upper limit from falling below 0, which std::clamp does not permit.
    return std::clamp(-side * GetAxis().Of(offset), 0,
                      std::max(0, orientationHelper_->GetTotalSpace()));
}

int UIListAxisLayoutManager::GetSpaceToFocus(int side) const {
    const UIComponent* focused = GetFocusedChild();
    if (focused == nullptr || !IsScrollingTo(*focused)) {
        return 0;
    }
    // Positive only while the focused child still reaches past the padding on this side. With a
    // side of 1, an edge at 130 and the padding at 100, 30 is left. A child within the padding
    // gives 0.
    return std::max(0,
                    side * SaturatingSubtract(GetChildEdge(focused, side), GetPaddingEdge(side)));
}

int UIListAxisLayoutManager::GetFocusSearchReach() const {
    constexpr float SHARE = 1.0f / 3;
    // The fraction is dropped, so a space of 100 gives 33.
    return TruncToInt(orientationHelper_->GetTotalSpace() * SHARE);
}

// Jumps. ------------------------------------------------------------------------------------------

void UIListAxisLayoutManager::ScrollToPosition(int position) {
    SetPendingJump(position, INVALID_OFFSET);
}

void UIListAxisLayoutManager::ScrollToPositionWithOffset(int position, int offset) {
    if (UIListComponent* list = GetListComponent()) {
        // The jump replaces a smooth scroll, the scroll to a text cursor, and an overscroll. For a
        // jump without an offset, UIListScrolling ends these.
        list->GetScrolling().GetDestination().Forget();
        CursorInView::Suspend(*list);
        list->GetScrolling().EndOverscroll();
    }
    SetPendingJump(position, offset);
}

void UIListAxisLayoutManager::ShiftPendingJump(Vector2<int> offset) {
    if (GetAxis().Of(offset) == 0) {
        return;  // a jump without an offset must not get the offset 0
    }
    ResolveShouldLayoutReverse();
    // A positive shift lowers the result of GetJumpCoordinate by the same amount, whichever side
    // is the head: the head side is multiplied in here and again there. With an offset of 20 and a
    // shift of 5, a head side of 1 stores 25 and one of -1 stores 15. The sum is made in 64 bits
    // so that it cannot overflow before it is limited.
    const int64_t present = jump_.HasOffset() ? jump_.offset : 0;
    jump_.offset = static_cast<int>(std::clamp<int64_t>(
        present + int64_t{GetHeadSide()} * GetAxis().Of(offset), -MAX_OFFSET, MAX_OFFSET));
}

void UIListAxisLayoutManager::SetPendingJump(int position, int offset) {
    jump_.position = position;
    jump_.offset = offset;
    const UIListComponent* list = GetListComponent();
    UIProvider* provider = list != nullptr ? list->GetProvider() : nullptr;
    // Recorded at the time of the request, because items may be removed before the layout runs.
    // ResolvePendingJump uses it to tell such a jump from one to a position that never had an
    // item. Without a list or provider it is false.
    jump_.hadItem = provider != nullptr && position < provider->GetItemCount();
    RequestLayout();
}

bool UIListAxisLayoutManager::ResolvePendingJump(const UIState& state) {
    // The jump stays pending through the pre-layout, and the resting child is not taken from the
    // helper yet.
    if (state.IsInPreLayout()) {
        return false;
    }
    const int count = state.GetListItemCount();
    // A position beyond the item count is valid if it had an item when the jump was requested. The
    // jump then shows the last item that is left.
    if (jump_.position < 0 || (jump_.position > count && !jump_.hadItem)) {
        ClearPendingJump();
    }
    // Without a jump, the resting child stays aligned. With one, the stick helper only forgets it.
    const int restingPosition = TakeRestingPosition(state);
    if (!HasPendingJump()) {
        jump_.position = restingPosition;
    }
    // A jump to 12, requested with 15 items, goes to 7 if 8 are left. In an empty list this gives
    // -1, which is the value of a cleared jump.
    jump_.position = std::min(jump_.position, count - 1);
    return HasPendingJump();
}

UIStickHelper* UIListAxisLayoutManager::GetStickHelper() const {
    const UIListComponent* list = GetListComponent();
    return list != nullptr ? list->GetStickHelper() : nullptr;
}

// Returns -1 if there is nothing to align. The returns before TakeRestingChild leave the resting
// child with the helper, while those after it have already taken it, so a second call in the same
// pass may give another result.
int UIListAxisLayoutManager::TakeRestingPosition(const UIState& state) const {
    UIStickHelper* helper = GetStickHelper();
    if (helper == nullptr) {
        return -1;
    }
    if (helper->IsStoppedByListEnd() && !HasPendingJump() &&
        orientationHelper_->GetTotalSpaceChange() == 0) {
        return -1;  // the list stays at its end; the helper needs the child after the layout
    }
    const UIComponent* child = helper->TakeRestingChild();
    // In a shorter list, the focused child may no longer fit beside this one, and would lose the
    // focus. So the list aligns the focused child instead.
    const UIComponent* focused = GetFocusedChild();
    if (child != nullptr && focused != nullptr && orientationHelper_->GetTotalSpaceChange() < 0) {
        child = focused;
    }
    // The child may still have a position from before items were removed, which can lie past the
    // present end.
    if (child == nullptr || GetLayoutPosition(child) >= state.GetListItemCount()) {
        return -1;
    }
    return GetPositionToLayOutAt(child, state);
}

int UIListAxisLayoutManager::GetJumpCoordinate(int side) const {
    // A positive offset moves the target inwards from the padding: with a side of -1 and the
    // padding at 10, an offset of 30 gives 40, and with a side of 1 and the padding at 500 it
    // gives 470. The limit is needed here too, since ScrollToPositionWithOffset stores the offset
    // as it comes.
    const int64_t offset =
        jump_.HasOffset() ? std::clamp(jump_.offset, -MAX_OFFSET, MAX_OFFSET) : 0;
    return SaturatedInt(GetPaddingEdge(side) - side * offset);
}

// Returns how far the children have to move to show this one. With a stick helper, this also makes
// the child the resting child, so the call is more than a query.
int UIListAxisLayoutManager::PrepareToShow(UIComponent* child) const {
    if (UIStickHelper* helper = GetStickHelper()) {
        const Vector2<int> scroll = helper->SetRestingChild(child);
        return SaturatingSubtract(0, GetAxis().Of(scroll));  // the children move the other way
    }
    // A child longer than the space cannot be shown whole, so moving it would only exchange one
    // hidden end for the other.
    if (orientationHelper_->GetAdornedMeasurement(child) > orientationHelper_->GetTotalSpace()) {
        return 0;
    }
    const int beforeStart = SaturatingSubtract(GetPaddingEdge(START), GetChildEdge(child, START));
    const int afterEnd = SaturatingSubtract(GetChildEdge(child, END), GetPaddingEdge(END));
    // In a space from 0 to 100, a child from -20 to 20 gives 20 and one from 90 to 130 gives -30.
    // A child that already fits gives 0.
    return beforeStart > 0 ? beforeStart : -std::max(0, afterEnd);
}

void UIListAxisLayoutManager::FinishPendingJump() {
    UIStickHelper* helper = GetStickHelper();
    const UIComponent* target =
        helper != nullptr && jump_.HasOffset() ? FindChildViewByPosition(jump_.position) : nullptr;
    if (target != nullptr) {
        // The end of the list may have stopped the jump. The helper completes it after the layout,
        // if the resting child is the one that the missing scroll would align.
        const int missingScroll = SaturatingSubtract(GetChildEdge(target, GetHeadSide()),
                                                     GetJumpCoordinate(GetHeadSide()));
        for (int i = 0; i < GetShownChildCount(); ++i) {
            Vector2<int> distance;
            helper->CalculateDistanceToFinalStick(this, GetShownChildOfIndex(i), &distance);
            if (GetAxis().Of(distance) == missingScroll) {
                helper->SetRestingChild(GetShownChildOfIndex(i));
                break;
            }
        }
    }
    // Has to come last, because the search for the target and GetJumpCoordinate still read jump_.
    ClearPendingJump();
}

void UIListAxisLayoutManager::ClearPendingJump() {
    jump_.position = -1;
    jump_.offset = INVALID_OFFSET;
}

void UIListAxisLayoutManager::SmoothScrollToPosition(UIListComponent* list,
                                                     const std::shared_ptr<UIState>& /*state*/,
                                                     int position) {
    if (list == nullptr) {
        LogError("%s:%s listContainer is nullptr", logName_, __func__);
        return;
    }
    const auto scroller = std::make_shared<UILinearSmoothScroller>(list);
    scroller->SetTargetPosition(position);
    StartSmoothScroll(scroller);
}

// The last layout. --------------------------------------------------------------------------------

void UIListAxisLayoutManager::RecordLayout(int loadingSide) {
    // Replaces the values that GetLastChildEdge compares with, so it must wait until nothing in
    // the present layout needs the previous direction any more.
    lastLayout_ = {GetPaddingEdge(loadingSide), IsLayoutRTL(), shouldReverseLayout_};
}

// Keeping an item in view. ------------------------------------------------------------------------

const UIComponentOwner* UIListAxisLayoutManager::GetDraggedItem() const {
    // Requires that the manager is attached to a list, as do the scroll checks below.
    // GetStickHelper can be called without one.
    const UIItemTouchExpand* expand = GetListComponent()->GetItemTouchExpand();
    return expand != nullptr ? expand->GetSelected() : nullptr;
}

bool UIListAxisLayoutManager::IsShownEnough(UIComponent& child, int spaceChange) const {
    if (GetStickHelper() != nullptr) {
        // With a stick helper, a child counts only if no part of it is hidden. Without one, any
        // visible part is enough.
        return orientationHelper_->GetHiddenLength(&child) == 0;
    }
    return GetChildEdge(&child, END) > GetPaddingEdge(START) &&
           GetChildEdge(&child, START) < SaturatingSubtract(GetPaddingEdge(END), spaceChange);
}

bool UIListAxisLayoutManager::IsScrollingTo(const UIComponent& focused) const {
    return GetListComponent()->GetScrolling().GetDestination().IsFocusIn(focused);
}

bool UIListAxisLayoutManager::IsScrollingElsewhere(const UIComponent* focused) const {
    // If the list is moving and nothing has the focus, the scroll counts as going elsewhere.
    return GetListComponent()->GetListScrollState() != UIComponent::ScrollState::IDLE &&
           (focused == nullptr || !IsScrollingTo(*focused));
}

UIListAxisLayoutManager::ItemToKeepInView UIListAxisLayoutManager::FindItemToKeep(
    const UIState& state) const {
    UIComponent* focused = GetFocusedChild();
    if (state.IsInPreLayout() || HasPendingJump() || IsScrollingElsewhere(focused)) {
        return {};
    }
    const UIListComponent& list = *GetListComponent();
    const UIComponentOwner* dragged = GetDraggedItem();
    // A dragged item takes precedence over the focused one.
    const UIComponentOwner* owner =
        dragged != nullptr ? dragged : UIListComponent::GetChildComponentOwnerIn(focused);
    if (owner == nullptr || owner->IsRemoved()) {
        return {};
    }
    // Returns before the checks below, because a dragged item need not be in view, and `focused`
    // may be null during a drag.
    if (dragged != nullptr) {
        return {.position = FindPositionInPass(list, *dragged)};
    }
    const int spaceChange = orientationHelper_->GetTotalSpaceChange();
    const bool isShown = IsShownEnough(*focused, spaceChange);
    if (!isShown && !IsScrollingTo(*focused)) {
        return {};
    }
    ItemToKeepInView kept{.position = FindPositionInPass(list, *owner)};
    const bool isPartlyHidden = GetChildEdge(focused, START) < GetPaddingEdge(START) ||
                                GetChildEdge(focused, END) > GetPaddingEdge(END);
    // A partly hidden child gets an offset so that a jump puts it back where it was and does not
    // align it with the padding. With a head side of -1, the padding at 0 and the child's edge at
    // -30, the offset is -30, and GetJumpCoordinate turns this into -30 again. After a change of
    // the space, or with a stick helper, the old place no longer applies.
    if (isShown && isPartlyHidden && spaceChange == 0 && GetStickHelper() == nullptr) {
        kept.offset = GetHeadSide() * SaturatingSubtract(GetPaddingEdge(GetHeadSide()),
                                                         GetChildEdge(focused, GetHeadSide()));
    }
    return kept;
}

bool UIListAxisLayoutManager::JumpToItemIfLost(const ItemToKeepInView& kept) {
    UIComponent* child = FindChildViewByPosition(kept.position);
    // A dragged item may be out of view, and so may one to which the list still scrolls.
    const bool isKept = child != nullptr && (GetDraggedItem() != nullptr || IsScrollingTo(*child) ||
                                             IsShownEnough(*child));
    // Without this check, an item that stays out of view even after the jump would cause the same
    // jump again and again.
    const bool hasJumpedThere = kept.position == jump_.position;
    if (kept.position < 0 || hasJumpedThere || isKept) {
        return false;
    }
    // Sets the jump directly and not through SetPendingJump, so no layout is requested. The caller
    // learns of the jump from the return value.
    jump_.position = kept.position;
    jump_.offset = kept.offset;
    return true;
}

// The scroll bar. ---------------------------------------------------------------------------------

template <typename Compute>
int UIListAxisLayoutManager::ComputeScrollValue(const std::shared_ptr<UIState>& state,
                                                Compute compute) const {
    // Without shown children there is nothing to measure from, so the scroll bar gets 0 for each
    // of its values.
    if (state == nullptr || GetShownChildCount() == 0) {
        return 0;
    }
    const ScrollBarBasis basis = GetScrollBarBasis();
    return compute(state, orientationHelper_, basis.startChild, basis.endChild, this, basis.smooth,
                   shouldReverseLayout_);
}

// The horizontal and vertical versions make the same calls, because orientationHelper_ already
// measures along the axis of the list.
int UIListAxisLayoutManager::ComputeHorizontalScrollExtent(
    const std::shared_ptr<UIState>& state) const {
    return ComputeScrollValue(state, UIScrollBarAssistant::ComputeScrollShowContent);
}

int UIListAxisLayoutManager::ComputeHorizontalScrollOffset(
    const std::shared_ptr<UIState>& state) const {
    return ComputeScrollValue(state, UIScrollBarAssistant::ComputeScrollOffset);
}

int UIListAxisLayoutManager::ComputeHorizontalScrollRange(
    const std::shared_ptr<UIState>& state) const {
    return ComputeScrollValue(state, UIScrollBarAssistant::ComputeScrollTotalContent);
}

int UIListAxisLayoutManager::ComputeVerticalScrollExtent(
    const std::shared_ptr<UIState>& state) const {
    return ComputeScrollValue(state, UIScrollBarAssistant::ComputeScrollShowContent);
}

int UIListAxisLayoutManager::ComputeVerticalScrollOffset(
    const std::shared_ptr<UIState>& state) const {
    return ComputeScrollValue(state, UIScrollBarAssistant::ComputeScrollOffset);
}

int UIListAxisLayoutManager::ComputeVerticalScrollRange(
    const std::shared_ptr<UIState>& state) const {
    return ComputeScrollValue(state, UIScrollBarAssistant::ComputeScrollTotalContent);
}

}  // namespace KIVO::QOR
