// How a list changes its scroll state, starts a scroll, and moves its items by one step.
#include "qor/list/scroll/ui_list_scrolling.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

#include "base/logger.h"
#include "base/numbers.h"
#include "qor/component/cursor_in_view.h"
#include "qor/device/barrierfree_records.h"
#include "qor/event/wheel_lock.h"
#include "qor/list/layout/ui_list_layout_manager.h"
#include "qor/list/recycle/ui_cache_policy.h"
#include "qor/list/recycle/ui_child_manager.h"
#include "qor/list/recycle/ui_component_owner.h"
#include "qor/list/scroll/ui_list_flinger.h"
#include "qor/list/stick/ui_stick_helper.h"
#include "qor/list/ui_list_component.h"
#include "qor/list/ui_state.h"

namespace KIVO::QOR {
namespace {

/// While a change animation runs, a changed item has two components: the shown child, and the
/// hidden child that it replaces. Moves the hidden one to the place of the shown one.
void RepositionShadowingViews(const UIListComponent& list) {
    const UIChildManager& children = *list.GetChildManager();
    for (int i = 0; i < children.GetShownChildCount(); ++i) {
        const UIComponent* child = children.GetShownChildOfIndex(i);
        const UIComponentOwner* owner = list.GetChildComponentOwner(child);
        const UIComponentOwner* shadowing = owner != nullptr ? owner->GetShadowingOwner() : nullptr;
        UIComponent* view = shadowing != nullptr ? shadowing->GetItemView() : nullptr;
        // If the animation of the replaced component has ended, it may show another item by now.
        if (view != nullptr && children.IsHidden(*view) &&
            (view->GetLeft() != child->GetLeft() || view->GetTop() != child->GetTop())) {
            view->Layout({child->GetLeft(), child->GetTop(), view->GetWidth(), view->GetHeight()});
        }
    }
}

/// Called when the list is told to scroll. The next step of the wheel then goes on from the new
/// place, and the list stops following the text cursor. But if the call comes during a frame of the
/// flinger, it only restarts the running scroll, and the list may go on following the cursor.
void OnScrollRequested(UIListComponent& list) {
    WheelLock::ForgetPlace(list);
    if (!list.GetListFlinger()->IsStepping()) {
        CursorInView::Suspend(list);
    }
}

}  // namespace

UIListScrolling::UIListScrolling(UIListComponent& list, Vector2<int>& overscroll)
    : list_(list),
      overscroll_(list, overscroll),
      destination_(list),
      flinger_(std::make_shared<UIListFlinger>(&list)) {}

UIListScrolling::~UIListScrolling() = default;

// The state. --------------------------------------------------------------------------------------

void UIListScrolling::SetState(ScrollState state) {
    LogInfo("UIListComponent:%s state=%d", "SetListScrollState", static_cast<int>(state));
    if (std::exchange(state_, state) == state) {
        return;
    }
    if (state != ScrollState::SETTLING) {
        StopScrollers();
    }
    if (state == ScrollState::IDLE) {
        overscroll_.ReduceBy(flinger_->GetOverScrollToUndo());
    }
    if (UIListLayoutManager* layout = list_.GetListLayoutManager()) {
        layout->OnScrollStateChanged(static_cast<int>(state));
    }
    list_.SetScrollState(state_);  // not `state`: the callbacks above may have changed it again
}

void UIListScrolling::StopScrollers() {
    destination_.OnScrollEnded();
    flinger_->Stop();
    if (UIListLayoutManager* layout = list_.GetListLayoutManager()) {
        layout->StopSmoothScroller();
    }
}

void UIListScrolling::StopScroll() {
    SetState(ScrollState::IDLE);
    StopScrollers();
    // When the list became idle, its stick helper may have started a scroll to align an item. That
    // has been stopped too, but the list is still settling.
    SetState(ScrollState::IDLE);
}

void UIListScrolling::ResetScroll() {
    velocityDetector_.Clear();
}

void UIListScrolling::CancelScroll() {
    ResetScroll();
    SetState(ScrollState::IDLE);
}

void UIListScrolling::HandleScrollEndImpl() {
    destination_.OnScrollEnded();
    const Vector2<int> back = AlongScrollingAxes(-flinger_->GetOverScrollToUndo());
    if (CanScrollNow() && back != Vector2<int>()) {
        list_.SmoothScrollBy(back.x, back.y);
    } else {
        SetState(ScrollState::IDLE);
    }
}

bool UIListScrolling::CanScrollNow() const {
    return list_.GetListLayoutManager() != nullptr && !list_.IsLayoutSuppressed();
}

Vector2<int> UIListScrolling::AlongScrollingAxes(Vector2<int> value) const {
    const UIListLayoutManager* layout = list_.GetListLayoutManager();
    if (layout == nullptr) {
        return {};
    }
    return {layout->CanScrollHorizontally() ? value.x : 0,
            layout->CanScrollVertically() ? value.y : 0};
}

void UIListScrolling::FillSurplusListScrollValues(UIState& state) const {
    Vector2<int> surplus;
    if (list_.GetScrollState() == ScrollState::SETTLING) {
        const std::shared_ptr<FlingScroller> scroller = flinger_->GetScrollHelper();
        surplus = scroller->GetFinal() - scroller->GetCurrent();
    }
    state.SetSurplusScrollHorizontal(surplus.x);
    state.SetSurplusScrollVertical(surplus.y);
}

// Scrolling at once. ------------------------------------------------------------------------------

void UIListScrolling::ScrollBy(int dx, int dy) {
    LogInfo("UIListComponent:%s x=%d,y=%d", __func__, dx, dy);
    const UIListLayoutManager* layout = list_.GetListLayoutManager();
    if (CanScrollNow() && (layout->CanScrollHorizontally() || layout->CanScrollVertically())) {
        destination_.Forget();
        OnScrollRequested(list_);
        ScrollByInternal(dx, dy);
    }
}

void UIListScrolling::ScrollByInternal(int dx, int dy) {
    LogInfo("UIListComponent:%s x=%d,y=%d, scrollX_:%d, scrollY_:%d", __func__, dx, dy,
            list_.GetScrollX(), list_.GetScrollY());
    list_.ConsumePendingUpdateOperations();
    // A list without a size has no items to move. If it will jump to an item later, shift the jump.
    if (UIListLayoutManager* layout = list_.GetListLayoutManager();
        !list_.HasSize() && layout != nullptr && layout->HasPendingJump()) {
        layout->ShiftPendingJump({dx, dy});
        return;
    }
    const Vector2<int> consumed =
        list_.GetProvider() != nullptr ? ScrollStep(dx, dy) : Vector2<int>();
    list_.Invalidate();
    if (consumed != Vector2<int>()) {
        ForwardListOnScrolled(consumed.x, consumed.y);
    }
    list_.CheckCanvasLayer();  // lets the adornments draw again
    // An idle list rests again after this step. Tell the layout manager here: SetState tells it
    // only if the state changes.
    if (UIListLayoutManager* layout = list_.GetListLayoutManager();
        layout != nullptr && state_ == ScrollState::IDLE) {
        layout->OnScrollStateChanged(static_cast<int>(state_));
    }
}

void UIListScrolling::ScrollToPosition(int position) {
    LogInfo("UIListComponent:%s position=%d", __func__, position);
    if (CanScrollNow()) {
        StopScroll();
        destination_.Forget();
        OnScrollRequested(list_);
        JumpTo(position);
    }
}

void UIListScrolling::JumpToPositionForSmoothScroller(int position) {
    LogInfo("UIListComponent:%s position=%d", __func__, position);
    if (list_.GetListLayoutManager() != nullptr) {
        SetState(ScrollState::SETTLING);
        JumpTo(position);
    }
}

void UIListScrolling::EndOverscroll() {
    if (list_.GetOverscroll() != Vector2<int>() && state_ == ScrollState::SETTLING) {
        StopScroll();  // the scroll that leads back would go on into the list
    }
    overscroll_.ReduceBy(list_.GetOverscroll());
}

void UIListScrolling::JumpTo(int position) {
    if (UIListLayoutManager* layout = list_.GetListLayoutManager()) {
        layout->ScrollToPosition(position);
        list_.ShowScrollBars();
        overscroll_.ReduceBy(list_.GetOverscroll());  // to 0
    }
}

// Scrolling over time. ----------------------------------------------------------------------------

void UIListScrolling::SmoothScrollToPosition(int position) {
    LogInfo("UIListComponent:%s position=%d", __func__, position);
    if (!CanScrollNow()) {
        return;
    }
    OnScrollRequested(list_);
    UIListLayoutManager& layout = *list_.GetListLayoutManager();
    layout.SmoothScrollToPosition(&list_, list_.GetState(), position);
    if (layout.IsSmoothScrolling()) {
        destination_.Set(position);
    }
}

void UIListScrolling::SmoothScrollBy(int dx, int dy, std::shared_ptr<Interpolator> interpolator,
                                     int duration) {
    LogInfo("UIListComponent:%s dx=%d,dy=%d", __func__, dx, dy);
    const Vector2<int> offset = AlongScrollingAxes({dx, dy});
    if (!CanScrollNow() || offset == Vector2<int>()) {
        return;
    }
    destination_.Forget();
    OnScrollRequested(list_);
    if (duration > 0 || duration == UIListFlinger::UNDEFINED_DURATION) {
        flinger_->SmoothScrollIndexOf(offset.x, offset.y, duration, std::move(interpolator),
                                      list_.GetScrollX(), list_.GetScrollY());
    } else {
        list_.ScrollBy(offset.x, offset.y);
    }
}

bool UIListScrolling::Fling(int velocityX, int velocityY) {
    LogInfo("UIListComponent:%s speedX=%d,speedY=%d, %d, %d", __func__, velocityX, velocityY,
            list_.GetScrollX(), list_.GetScrollY());
    const auto zeroIfTooSlow = [this](int velocity) {
        return std::abs(int64_t{velocity}) >= settings.minFlingSpeed ? velocity : 0;
    };
    const Vector2<int> velocity =
        AlongScrollingAxes({zeroIfTooSlow(velocityX), zeroIfTooSlow(velocityY)});
    if (!CanScrollNow() || velocity == Vector2<int>()) {
        return false;
    }
    destination_.Forget();
    CursorInView::Suspend(list_);
    list_.ConsumePendingUpdateOperations();  // the listeners may ask for the present items
    if (flingListeners_.CallUntilTrue(velocity.x, velocity.y)) {
        return true;
    }
    if (SpringBackFromFling(velocity)) {
        return true;
    }
    // The application may have set a negative maximum. std::clamp is undefined for that, and an
    // axis that does not scroll must keep its speed of 0.
    const auto clampSpeed = [max = int64_t{settings.maxFlingSpeed}](int64_t speed) {
        return speed != 0 ? SaturatedInt(std::max(-max, std::min(speed, max))) : 0;
    };
    flinger_->Fling(clampSpeed(velocity.x), clampSpeed(velocity.y), list_.GetScrollX(),
                    list_.GetScrollY());
    return true;
}

bool UIListScrolling::SpringBackFromFling(Vector2<int> velocity) {
    const Vector2<int> over = flinger_->GetOverScrollToUndo();
    const bool leadsFurtherOut =
        int64_t{velocity.x} * over.x > 0 || int64_t{velocity.y} * over.y > 0;
    if (leadsFurtherOut) {
        HandleScrollEndImpl();
    }
    return leadsFurtherOut;
}

void UIListScrolling::AddOnFlingCallback(const OnFlingCallbacks& callbacks) {
    flingListeners_.AddCallBack(callbacks.onFling, callbacks.id);
}

void UIListScrolling::RemoveOnFlingCallback(uint64_t id) {
    flingListeners_.RemoveCallBack(id);
}

// The step. ---------------------------------------------------------------------------------------

Vector2<int> UIListScrolling::ScrollStep(int dx, int dy) {
    LogInfo("UIListComponent:%s dx=%d,dy=%d", __func__, dx, dy);
    if (list_.GetListLayoutManager() == nullptr) {
        return {};
    }
    const Vector2<int> consumed = MoveItems(AlongScrollingAxes({dx, dy}));
    UIStickHelper* helper = list_.GetStickHelper();
    if (helper != nullptr && consumed != Vector2<int>()) {
        helper->ForgetRestingChild();
    }
    list_.ShowScrollBars();
    return consumed;
}

void UIListScrolling::ForwardListOnScrolled(int dx, int dy) {
    list_.UIComponent::ScrollBy(dx, dy);
}

void UIListScrolling::RestoreScrollAfterLayout() {
    const Vector2<int> overscroll = overscroll_.Reset();
    UIStickHelper* helper = list_.GetStickHelper();
    UIComponent* child = helper != nullptr ? helper->TakeRestingChildAfterLayout() : nullptr;
    if (child == nullptr) {
        if (overscroll != Vector2<int>()) {
            MoveItems(overscroll);
        }
        return;
    }
    // The layout has moved the child to its place only as far as the ends of the list allow.
    const Vector2<int> remaining = helper->SetRestingChild(child);
    if (remaining != Vector2<int>()) {
        MoveItems(remaining);
        helper->SetRestingChildAfterScroll(child);
    }
}

Vector2<int> UIListScrolling::MoveItems(Vector2<int> offset) {
    const bool hadFocus = list_.GetFocusedChild() != nullptr;
    Vector2<int> consumed;
    {
        const UIListComponent::LayoutOrScrollScope scope(list_);
        FillSurplusListScrollValues(*list_.GetState());
        if (IsElastic() && state_ == ScrollState::DRAGGING &&
            list_.GetOverscroll() != Vector2<int>()) {
            offset = GetResistedDragStep(offset);
            LogInfo("UIListComponent:%s GetFollowHandValue dx=%d,dy=%d, %d, %d", "ScrollStep",
                    offset.x, offset.y, list_.GetWidth(), list_.GetHeight());
        }
        consumed = {ScrollAlong(X_AXIS, offset.x), ScrollAlong(Y_AXIS, offset.y)};
        list_.SendBarrierfreeEvent(BarrierfreeEvent::SCROLL_STARTED, /*force=*/false);
        RepositionShadowingViews(list_);
        list_.GetCachePolicy()->UpdateEditedItem();  // keeps a hidden text field out of view
    }
    if (hadFocus && !list_.HasFocus()) {
        list_.TakeLostFocus();
    }
    if (state_ == ScrollState::IDLE) {  // a callback may have stopped the scroll during this step
        overscroll_.ReduceBy(flinger_->GetOverScrollToUndo());
    }
    overscroll_.NotifyListeners();
    return consumed;
}

int UIListScrolling::ScrollAlong(LayoutAxis axis, int delta) {
    UIListLayoutManager* const layout = list_.GetListLayoutManager();
    if (delta == 0 || layout == nullptr) {
        return 0;
    }
    const int consumed =
        axis.IsVertical()
            ? layout->ScrollVerticallyBy(delta, list_.GetCachePolicy(), list_.GetState())
            : layout->ScrollHorizontallyBy(delta, list_.GetCachePolicy(), list_.GetState());
    list_.OffsetHiddenChildren(axis.Join(-consumed, 0));
    return overscroll_.Pull(axis, delta, consumed, GetPullLimit(axis));
}

bool UIListScrolling::IsElastic() const {
    const UIStickHelper* helper = list_.GetStickHelper();
    return helper != nullptr ? helper->AllowsOverscroll() : settings.reboundEffect;
}

int64_t UIListScrolling::GetPullLimit(LayoutAxis axis) const {
    // A list that springs back stays elastic until it is there, even if it has got another stick
    // helper or lost the rebound effect meanwhile. The flinger only knows distances: if the items
    // did not follow one of its steps, it would bring them back too far.
    const bool springsBack =
        state_ == ScrollState::SETTLING && axis.Of(overscroll_.GetNotifiedDistance()) != 0;
    if (!IsElastic() && !springsBack) {
        return 0;
    }
    const UIStickHelper* helper = list_.GetStickHelper();
    const bool isAligning = helper != nullptr && helper->IsAligning();
    if (state_ == ScrollState::IDLE || isDraggedByWheel_ || (isAligning && !springsBack)) {
        // The extra space is how far the list may stay overscrolled when it rests. An alignment
        // that went further would only spring back.
        return axis.Of(flinger_->GetOverScrollExtraSpace());
    }
    // GetResistedDragStep slows a drag down, and the flinger brings the items back after a fling.
    return UIListOverscroll::NO_LIMIT;
}

Vector2<int> UIListScrolling::GetResistedDragStep(Vector2<int> offset) const {
    // FlingScroller counts the overscroll with the opposite sign.
    const auto getStep = [this](int size, int delta, int overscroll) {
        return TruncToInt(flinger_->GetScrollHelper()->GetFollowHandValue(
            size, delta, SaturatedInt(-int64_t{overscroll}), settings.overscrollParams));
    };
    const Vector2<int> overscroll = list_.GetOverscroll();
    // Items that do not fill the list resist as if the list were only as long as they are.
    return {
        getStep(std::min(list_.GetWidth(), list_.GetScrollContentWidth()), offset.x, overscroll.x),
        getStep(std::min(list_.GetHeight(), list_.GetScrollContentHeight()), offset.y,
                overscroll.y)};
}

}  // namespace KIVO::QOR
