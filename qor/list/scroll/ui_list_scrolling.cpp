// The scroll states of a list, the ways to start a scroll, and the step that they all end in.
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

/// An item that a change replaces follows its successor.
void RepositionShadowingViews(const UIListComponent& list) {
    const UIChildManager& children = *list.GetChildManager();
    for (int i = 0; i < children.GetShownChildCount(); ++i) {
        const UIComponent* child = children.GetShownChildOfIndex(i);
        const UIComponentOwner* owner = list.GetChildComponentOwner(child);
        const UIComponentOwner* shadowing = owner != nullptr ? owner->GetShadowingOwner() : nullptr;
        UIComponent* view = shadowing != nullptr ? shadowing->GetItemView() : nullptr;
        // One whose half of the animation has ended may show another item by now.
        if (view != nullptr && children.IsHidden(*view) &&
            (view->GetLeft() != child->GetLeft() || view->GetTop() != child->GetTop())) {
            view->Layout({child->GetLeft(), child->GetTop(), view->GetWidth(), view->GetHeight()});
        }
    }
}

/// A command sends the list elsewhere. In a step it goes on to where it was sent before.
void OnCommand(UIListComponent& list) {
    WheelLock::Forget(list);
    if (!list.GetListFlinger()->IsStepping()) {
        CursorInView::Forget(list);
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
    list_.SetScrollState(state_);  // a hook may have changed it again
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
    // A stick helper returns the idle state with a scroll, which has just been stopped too.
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
        OnCommand(list_);
        ScrollByInternal(dx, dy);
    }
}

void UIListScrolling::ScrollByInternal(int dx, int dy) {
    LogInfo("UIListComponent:%s x=%d,y=%d, scrollX_:%d, scrollY_:%d", __func__, dx, dy,
            list_.GetScrollX(), list_.GetScrollY());
    list_.ConsumePendingUpdateOperations();
    UIListLayoutManager* const manager = list_.GetListLayoutManager();
    if (!list_.HasSize() && manager != nullptr && manager->HasPendingScroll()) {
        manager->ShiftPendingScroll({dx, dy});
        return;
    }
    const Vector2<int> consumed =
        list_.GetProvider() != nullptr ? ScrollStep(dx, dy) : Vector2<int>();
    list_.Invalidate();
    if (consumed != Vector2<int>()) {
        ForwardListOnScrolled(consumed.x, consumed.y);
    }
    list_.CheckCanvasLayer();
    // No state ends with a scroll at once, after which the list rests too.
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
        OnCommand(list_);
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

void UIListScrolling::JumpTo(int position) {
    if (UIListLayoutManager* layout = list_.GetListLayoutManager()) {
        layout->ScrollToPosition(position);
        list_.ShowScrollBars();
        overscroll_.ReduceBy(list_.GetOverscroll());
    }
}

// Scrolling over time. ----------------------------------------------------------------------------

void UIListScrolling::SmoothScrollToPosition(int position) {
    LogInfo("UIListComponent:%s position=%d", __func__, position);
    if (!CanScrollNow()) {
        return;
    }
    OnCommand(list_);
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
    OnCommand(list_);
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
    const auto ifFastEnough = [this](int velocity) {
        return std::abs(int64_t{velocity}) >= settings.minFlingSpeed ? velocity : 0;
    };
    const Vector2<int> velocity =
        AlongScrollingAxes({ifFastEnough(velocityX), ifFastEnough(velocityY)});
    if (!CanScrollNow() || velocity == Vector2<int>()) {
        return false;
    }
    destination_.Forget();
    CursorInView::Forget(list_);
    list_.ConsumePendingUpdateOperations();  // a listener goes by the items that show
    if (fling_.CallUntilTrue(velocity.x, velocity.y)) {
        return true;
    }
    const auto limited = [max = int64_t{settings.maxFlingSpeed}](int64_t speed) {
        return speed != 0 ? SaturatedInt(std::max(-max, std::min(speed, max))) : 0;
    };
    flinger_->Fling(limited(velocity.x), limited(velocity.y), list_.GetScrollX(),
                    list_.GetScrollY());
    return true;
}

void UIListScrolling::AddOnFlingCallback(const OnFlingCallbacks& callbacks) {
    fling_.AddCallBack(callbacks.onFling, callbacks.id);
}

void UIListScrolling::RemoveOnFlingCallback(uint64_t id) {
    fling_.RemoveCallBack(id);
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
    Vector2<int> offset = overscroll_.Reset();
    // The first and the last item may reach their place only by a pull.
    UIStickHelper* helper = list_.GetStickHelper();
    UIComponent* child = helper != nullptr ? helper->TakeRestingChildAfterLayout() : nullptr;
    if (child != nullptr) {
        offset = helper->SetRestingChild(child);
    }
    if (offset != Vector2<int>()) {
        MoveItems(offset);
        if (child != nullptr) {
            helper->SetFinalRestingChild(child);
        }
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
        list_.SendBarrierfreeEvent(BarrierfreeEvent::SCROLL_STARTED, false);
        RepositionShadowingViews(list_);
        list_.GetCachePolicy()->UpdateEditedItem();
    }
    if (hadFocus && !list_.HasFocus()) {
        list_.TakeLostFocus();
    }
    if (state_ == ScrollState::IDLE) {  // it may have become so on the way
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
    if (!IsElastic()) {
        return 0;
    }
    return state_ == ScrollState::IDLE || isDraggedByWheel_
               ? axis.Of(flinger_->GetOverScrollExtraSpace())
               : UIListOverscroll::NO_LIMIT;
}

Vector2<int> UIListScrolling::GetResistedDragStep(Vector2<int> offset) const {
    const auto follow = [this](int size, int delta, int over) {
        return TruncToInt(flinger_->GetScrollHelper()->GetFollowHandValue(
            size, delta, SaturatedInt(-int64_t{over}), settings.overscrollParams));
    };
    const Vector2<int> over = list_.GetOverscroll();
    return {follow(std::min(list_.GetWidth(), list_.GetScrollContentWidth()), offset.x, over.x),
            follow(std::min(list_.GetHeight(), list_.GetScrollContentHeight()), offset.y, over.y)};
}

}  // namespace KIVO::QOR
