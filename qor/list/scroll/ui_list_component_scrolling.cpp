// The scroll states of a list, the ways to start a scroll, and the step that they all end in.

#include <algorithm>
#include <cstdint>
#include <cstdlib>
#include <utility>

#include "base/logger.h"
#include "base/numbers.h"
#include "qor/component/layout_axis.h"
#include "qor/device/barrierfree_records.h"
#include "qor/list/layout/ui_list_layout_manager.h"
#include "qor/list/recycle/ui_child_manager.h"
#include "qor/list/recycle/ui_component_owner.h"
#include "qor/list/scroll/saturated_vector.h"
#include "qor/list/scroll/ui_list_flinger.h"
#include "qor/list/ui_list_component.h"

namespace KIVO::QOR {
namespace {

/// What is left of an over-scroll when the layout manager has scrolled by `consumed`.
int OverscrollAfter(int over, int consumed) {
    // Equal signs mean that the list has scrolled on past the same edge. The product is computed
    // in 64 bits because two large ints would overflow.
    if (int64_t{over} * consumed > 0) {
        return 0;  // new items have filled the gap
    }
    // A scroll back shrinks the over-scroll but does not turn its sign: 30 with -10 consumed
    // leaves 20, and with -50 consumed leaves 0.
    return std::abs(int64_t{consumed}) < std::abs(int64_t{over}) ? over + consumed : 0;
}

}  // namespace

// The state. --------------------------------------------------------------------------------------

void UIListComponent::SetListScrollState(ScrollState state) {
    LogInfo("UIListComponent:%s state=%d", __func__, static_cast<int>(state));
    // The new state is stored before the scrollers stop and the hooks run, so nested calls already
    // see it. Setting the same state again ends here, without calling the hooks.
    if (std::exchange(scroll_.state, state) == state) {
        return;
    }
    // SETTLING must leave the scrollers alone: JumpToPositionForSmoothScroller sets it in the
    // middle of a smooth scroll.
    if (state != ScrollState::SETTLING) {
        StopScrollersInternal();
    }
    if (uiListLayout_) {
        uiListLayout_->OnScrollStateChanged(static_cast<int>(state));
    }
    SetScrollState(scroll_.state);  // a hook may have changed it again
}

// Leaves the scroll state as it is. A caller that ends a scroll this way has to take care of the
// state itself.
void UIListComponent::StopScrollersInternal() {
    flinger_->Stop();
    if (uiListLayout_) {
        uiListLayout_->StopSmoothScroller();
    }
}

void UIListComponent::ShowScrollBars() {
    scrollBarsShown_ = true;
    UpdateLayerAttributes();
}

// Does not ask whether the layout manager can scroll along an axis; AlongScrollingAxes and
// ScrollBy do that.
bool UIListComponent::MayScroll() const {
    return uiListLayout_ && !IsLayoutSuppressed();
}

// In a list that scrolls only vertically, (5, 12) becomes (0, 12). Without a layout manager the
// result is (0, 0), which callers treat as nothing to scroll.
Vector2<int> UIListComponent::AlongScrollingAxes(Vector2<int> value) const {
    if (!uiListLayout_) {
        return {};
    }
    return {uiListLayout_->CanScrollHorizontally() ? value.x : 0,
            uiListLayout_->CanScrollVertically() ? value.y : 0};
}

// Scrolling at once. ------------------------------------------------------------------------------

void UIListComponent::ScrollBy(int dx, int dy) {
    LogInfo("UIListComponent:%s x=%d,y=%d", __func__, dx, dy);
    if (MayScroll() &&
        (uiListLayout_->CanScrollHorizontally() || uiListLayout_->CanScrollVertically())) {
        ScrollByInternal(dx, dy);
    }
}

bool UIListComponent::ScrollByInternal(int dx, int dy) {
    LogInfo("UIListComponent:%s x=%d,y=%d, scrollX_:%d, scrollY_:%d", __func__, dx, dy, scrollX_,
            scrollY_);
    // This goes before the step, so that the layout manager scrolls with the pending changes
    // already applied.
    ConsumePendingUpdateOperations();
    const Vector2<int> consumed = provider_ ? ScrollStep(dx, dy) : Vector2<int>();
    // In an elastic list a pull beyond the edge counts as movement too, because ScrollAlong then
    // returns the whole distance.
    const bool moved = consumed != Vector2<int>();
    Invalidate();
    if (moved) {
        ForwardListOnScrolled(consumed.x, consumed.y);
    }
    CheckCanvasLayer();
    return moved;
}

void UIListComponent::ScrollToPosition(int position) {
    LogInfo("UIListComponent:%s position=%d", __func__, position);
    if (MayScroll()) {
        // A scroll that is still running would carry the list away from the position after the
        // jump.
        StopScroll();
        JumpTo(position);
    }
}

void UIListComponent::JumpToPositionForSmoothScroller(int position) {
    LogInfo("UIListComponent:%s position=%d", __func__, position);
    if (uiListLayout_) {
        // Unlike StopScroll in ScrollToPosition, this state change does not stop the smooth
        // scroller on whose behalf the list jumps.
        SetListScrollState(ScrollState::SETTLING);
        JumpTo(position);
    }
}

void UIListComponent::JumpTo(int position) {
    // SetListScrollState runs hooks before a caller gets here, so the caller's own check may be
    // out of date.
    if (!uiListLayout_) {
        return;
    }
    uiListLayout_->ScrollToPosition(position);
    ShowScrollBars();
    // The shift reads overscroll_, so it has to come before the reset. The reset comes before the
    // report, so the listeners for the end of the bounce receive (0, 0).
    ShiftByOverscroll(true);
    const Vector2<int> over = std::exchange(overscroll_, {});
    ForwardBounceBack(over.x != 0 ? over.x : over.y, 0);
}

// Scrolling over time. ----------------------------------------------------------------------------

void UIListComponent::SmoothScrollToPosition(int position) {
    LogInfo("UIListComponent:%s position=%d", __func__, position);
    if (MayScroll()) {
        uiListLayout_->SmoothScrollToPosition(this, uiState_, position);
    }
}

void UIListComponent::SmoothScrollBy(int dx, int dy, std::shared_ptr<Interpolator> interpolator,
                                     int duration) {
    LogInfo("UIListComponent:%s dx=%d,dy=%d", __func__, dx, dy);
    const Vector2<int> way = AlongScrollingAxes({dx, dy});
    if (!MayScroll() || way == Vector2<int>()) {
        return;
    }
    // A positive duration or UNDEFINED_DURATION starts an animation. With any other, such as 0,
    // the list scrolls at once and the interpolator is not used.
    if (duration > 0 || duration == UNDEFINED_DURATION) {
        flinger_->SmoothScrollIndexOf(way.x, way.y, duration, std::move(interpolator), scrollX_,
                                      scrollY_);
    } else {
        ScrollBy(way.x, way.y);
    }
}

// Returns false if there is nothing to fling, which tells HandleScrollEnd to bring back an
// over-scroll or set the state. True may also mean that a listener has taken over the fling.
bool UIListComponent::Fling(int velocityX, int velocityY) {
    LogInfo("UIListComponent:%s speedX=%d,speedY=%d, %d, %d", __func__, velocityX, velocityY,
            scrollX_, scrollY_);
    // Each axis is judged alone: with a minimum of 50, (30, -400) becomes (0, -400). The 64 bits
    // are needed because the absolute value of the smallest int does not fit into an int.
    const auto ifFastEnough = [this](int velocity) {
        return std::abs(int64_t{velocity}) >= scroll_.minFlingSpeed ? velocity : 0;
    };
    const Vector2<int> velocity =
        AlongScrollingAxes({ifFastEnough(velocityX), ifFastEnough(velocityY)});
    if (!MayScroll() || velocity == Vector2<int>()) {
        return false;
    }
    // Listeners get the velocity before it is limited to the maximum.
    if (listeners_.fling.CallUntilTrue(velocity.x, velocity.y)) {
        return true;
    }
    // The limit keeps the direction: with a maximum of 8000, -12000 becomes -8000.
    const auto limited = [max = int64_t{scroll_.maxFlingSpeed}](int64_t speed) {
        return speed != 0 ? SaturatedInt(std::max(-max, std::min(speed, max))) : 0;
    };
    flinger_->Fling(limited(velocity.x), limited(velocity.y), scrollX_, scrollY_);
    return true;
}

void UIListComponent::AddOnFlingCallback(const std::shared_ptr<OnFlingCallbacks>& callbacks) {
    if (callbacks != nullptr) {
        listeners_.fling.AddCallBack(callbacks->onFling, callbacks->id);
    }
}

void UIListComponent::RemoveOnFlingCallback(const std::shared_ptr<OnFlingCallbacks>& callbacks) {
    if (callbacks != nullptr) {
        listeners_.fling.RemoveCallBack(callbacks->id);
    }
}

// The step. ---------------------------------------------------------------------------------------

Vector2<int> UIListComponent::ScrollStep(int dx, int dy) {
    LogInfo("UIListComponent:%s dx=%d,dy=%d", __func__, dx, dy);
    if (!uiListLayout_) {
        return {};
    }
    // MoveItems changes overscroll_, so the old value has to be kept for the comparison in
    // ForwardBounceBack.
    const Vector2<int> oldOverscroll = overscroll_;
    const bool horizontal = uiListLayout_->CanScrollHorizontally();
    const Vector2<int> consumed = MoveItems(AlongScrollingAxes({dx, dy}));
    ShowScrollBars();
    ForwardBounceBack(horizontal ? oldOverscroll.x : oldOverscroll.y,
                      horizontal ? overscroll_.x : overscroll_.y);
    return consumed;
}

Vector2<int> UIListComponent::MoveItems(Vector2<int> way) {
    // Lives until the method returns, so it covers the scroll along both axes and the
    // repositioning of views.
    const LayoutOrScrollScope scope(*this);
    FillSurplusListScrollValues(uiState_);
    // If there is a stick helper, it decides alone, and reboundEffect has no influence.
    const bool elastic = stickHelper_ ? DoesStickHelperAllowOverscroll() : scroll_.reboundEffect;
    // Only a drag in a list that is already over-scrolled goes through FollowHand. Flings, and the
    // step that first passes the edge, keep their full distance.
    if (elastic && scroll_.state == ScrollState::DRAGGING && overscroll_ != Vector2<int>()) {
        way = FollowHand(way);
        LogInfo("UIListComponent:%s GetFollowHandValue dx=%d,dy=%d, %d, %d", "ScrollStep", way.x,
                way.y, GetWidth(), GetHeight());
    }
    const int x = ScrollAlong(X_AXIS, way.x, elastic);
    const int y = ScrollAlong(Y_AXIS, way.y, elastic);
    SendBarrierfreeEvent(BarrierfreeEvent::SCROLL_STARTED, false);
    // This has to follow the scroll along both axes, because it copies the final positions of the
    // children.
    RepositionShadowingViews();
    return {x, y};
}

// The helper expects the over-scroll with the opposite sign; negating in 64 bits keeps the
// smallest int from overflowing. Content shorter than the list counts with its own length.
Vector2<int> UIListComponent::FollowHand(Vector2<int> way) const {
    const auto follow = [this](int size, int delta, int over) {
        return TruncToInt(flinger_->GetScrollHelper()->GetFollowHandValue(
            size, delta, SaturatedInt(-int64_t{over}), scroll_.overscrollParams));
    };
    return {follow(std::min(GetWidth(), GetScrollContentWidth()), way.x, overscroll_.x),
            follow(std::min(GetHeight(), GetScrollContentHeight()), way.y, overscroll_.y)};
}

// Returns how far the items have moved. Suppose an elastic list gets a delta of 50 and the layout
// manager can consume only 30: the rest of 20 becomes over-scroll, the children shift by another
// -20, and the result is 50. A list that is not elastic drops the rest and returns 30.
int UIListComponent::ScrollAlong(LayoutAxis axis, int delta, bool elastic) {
    if (delta == 0 || !uiListLayout_) {
        return 0;
    }
    const int consumed = axis.IsVertical()
                             ? uiListLayout_->ScrollVerticallyBy(delta, cachePolicy_, uiState_)
                             : uiListLayout_->ScrollHorizontallyBy(delta, cachePolicy_, uiState_);
    int& over = axis.IsVertical() ? overscroll_.y : overscroll_.x;
    // The consumed part has to be settled first, since the rest is added to what remains. If the
    // over-scroll is 20 and nothing of a delta of -30 is consumed, it ends at -10, past the other
    // edge.
    over = OverscrollAfter(over, consumed);
    if (!elastic) {
        return consumed;
    }
    if (const int64_t rest = int64_t{delta} - consumed; rest != 0) {
        over = SaturatedInt(over + rest);
        const Vector2<int> shift = axis.Join(SaturatedInt(-rest), 0);
        OffsetChildren(shift.x, shift.y);
    }
    return delta;
}

// A positive over-scroll means that the items lie that far to the left of or above their place at
// the edge. So adding it brings them back, and subtracting it pushes them out again. overscroll_
// itself does not change.
void UIListComponent::ShiftByOverscroll(bool toEdge) {
    if (overscroll_ != Vector2<int>()) {
        const Vector2<int> shift = toEdge ? overscroll_ : Reversed(overscroll_);
        OffsetChildren(shift.x, shift.y);
    }
}

// Keeps the view of a shadowing owner at the same place as the shown child it belongs to.
// Scrolling would otherwise pull the two apart.
void UIListComponent::RepositionShadowingViews() {
    for (int i = 0; i < childManager_->GetShownChildCount(); ++i) {
        const UIComponent* child = childManager_->GetShownChildOfIndex(i);
        const UIComponentOwner* owner = GetChildComponentOwner(child);
        const UIComponentOwner* shadowing = owner != nullptr ? owner->GetShadowingOwner() : nullptr;
        UIComponent* view = shadowing != nullptr ? shadowing->GetItemView() : nullptr;
        // One whose half of the animation has ended may show another item by now.
        if (view != nullptr && childManager_->IsHidden(*view) &&
            (view->GetLeft() != child->GetLeft() || view->GetTop() != child->GetTop())) {
            // Only the position is taken from the child; the view keeps its own size.
            view->Layout({child->GetLeft(), child->GetTop(), view->GetWidth(), view->GetHeight()});
        }
    }
}

// Telling of the over-scroll. ---------------------------------------------------------------------

void UIListComponent::ForwardBounceBack(int oldOver, int over) {
    if (over == oldOver) {
        return;
    }
    // These are copies, so the hook and the listeners get the same values even if one of them
    // scrolls the list.
    const auto [x, y] = overscroll_;
    LogInfo("UIListComponent:%s xOverscrolled=%d, yOverscrolled=%d", __func__, x, y);
    // Going from 0 to 20 is a start, from 20 to 35 a change, and from 35 to 0 an end. A jump from
    // 20 to -10 past the other edge is a change too.
    if (oldOver == 0) {
        OnBounceBackStart(this, x, y);
        listeners_.bounceStart.Call(this, x, y);
    } else if (over != 0) {
        OnBounceBackChange(this, x, y);
        listeners_.bounceChange.Call(this, x, y);
    } else {
        OnBounceBackEnd(this, x, y);
        listeners_.bounceEnd.Call(this, x, y);
    }
}

void UIListComponent::AddOnBounceBackStartCallback(
    const std::shared_ptr<OnBounceBackStartCallbacks>& callbacks) {
    // The three callbacks share one id, so RemoveOnBounceBackStartCallback can remove them
    // together.
    if (callbacks != nullptr) {
        listeners_.bounceStart.AddCallBack(callbacks->onStart, callbacks->id);
        listeners_.bounceChange.AddCallBack(callbacks->onChange, callbacks->id);
        listeners_.bounceEnd.AddCallBack(callbacks->onEnd, callbacks->id);
    }
}

void UIListComponent::RemoveOnBounceBackStartCallback(
    const std::shared_ptr<OnBounceBackStartCallbacks>& callbacks) {
    if (callbacks != nullptr) {
        const uint64_t id = callbacks->id;
        listeners_.bounceStart.RemoveCallBack(id);
        listeners_.bounceChange.RemoveCallBack(id);
        listeners_.bounceEnd.RemoveCallBack(id);
    }
}

// Drops the callbacks of everyone who has added some, whatever their id.
void UIListComponent::ClearOnBounceBackStartCallback() {
    listeners_.bounceStart.Clear();
    listeners_.bounceChange.Clear();
    listeners_.bounceEnd.Clear();
}

}  // namespace KIVO::QOR
