// The part of UIItemTouchExpand that begins swipes, decides whether they succeed, and brings
// released items to rest.

#include <algorithm>
#include <cmath>

#include "base/clock.h"
#include "base/logger.h"
#include "base/numbers.h"
#include "qor/list/data/ui_provider.h"
#include "qor/list/recycle/ui_child_manager.h"
#include "qor/list/recycle/ui_component_owner.h"
#include "qor/list/touch/item_touch_axis.h"
#include "qor/list/touch/ui_item_touch_expand.h"
#include "qor/list/touch/ui_recover_animation.h"
#include "qor/list/ui_list_component.h"

namespace KIVO::QOR {

using namespace ItemTouch;

namespace {

/// After this time a swipe is reported even if the list is still animating.
constexpr int64_t LONGEST_WAIT_MS = 500;

}  // namespace

// Beginning a swipe. ------------------------------------------------------------------------------

bool UIItemTouchExpand::CanMoveItem(DragDirection direction) const {
    // Once an item is held, the answer is true for any direction, without a look at its swipe
    // flags.
    if (selected_) {
        return true;
    }
    // If no item is selected, the drag can only begin a swipe, which goes across the scroll axis.
    const bool vertical = direction == DragDirection::UP || direction == DragDirection::DOWN;
    const bool back = direction == DragDirection::UP || direction == DragDirection::LEFT;
    const LayoutAxis axis(vertical);
    const UIListLayoutManager* manager =
        listComponent_ ? listComponent_->GetListLayoutManager() : nullptr;
    // A missing list also gives a null manager, so this check must stay ahead of the uses of
    // listComponent_ below. A drag along an axis on which the list scrolls is refused here, before
    // an item is looked up.
    if (manager == nullptr || Scrolls(*manager, axis) || !callback_ ||
        !callback_->GetItemViewSwipeEnabled()) {
        return false;
    }
    // The lookup uses the point where the finger went down, not where it is now, so the answer
    // concerns the item that was first touched.
    UIComponentOwner* item =
        listComponent_->GetChildComponentOwner(QueryChildView({initialTouch_.x, initialTouch_.y}));
    // The offset of -1 or 1 matters only for its sign. For LEFT, the axis is horizontal and the
    // sign negative, so the item needs the LEFT flag.
    return item != nullptr &&
           (GetSwipeFlags(*item) & DirectionOf(axis, /*offset=*/back ? -1 : 1)) != 0;
}

// Needs a callback and a list, which the callers have to check first. The flags hold one byte per
// state: 0x030C0F allows drags UP and DOWN (0x03) and swipes LEFT and RIGHT (0x0C), so the result
// is 0x0C. START and END are already resolved to LEFT and RIGHT here, so the result can be
// compared with the sign of an offset.
unsigned UIItemTouchExpand::GetSwipeFlags(UIComponentOwner& item) const {
    return Callback::GetDirections(ITME_TOUCH_SWIPE_STATE,
                                   callback_->GetAbsoluteMovementFlags(*listComponent_, item));
}

// Selects the item under the finger for a swipe if it passes a chain of checks, each of which
// returns without changing the selection. Calls that come while an item is selected therefore
// leave that item in place.
void UIItemTouchExpand::CheckSelectForSwipe(const Point& point) {
    if (selected_) {
        if (!IsDragging()) {
            LogInfo("UIItemTouchExpand::CheckSelectForSwipe selected_ != nullptr");
        }
        return;
    }
    if (!callback_ || !callback_->GetItemViewSwipeEnabled()) {
        return;
    }
    // A finger that already scrolls the list keeps doing so, even if it later turns across the
    // scroll axis.
    if (listComponent_->GetListScrollState() == UIComponent::ScrollState::DRAGGING) {
        LogInfo("UIItemTouchExpand::CheckSelectForSwipe GetListScrollState == 1");
        return;
    }
    UIComponentOwner* item = QuerySwipedView(point);
    if (item == nullptr) {
        LogInfo("UIItemTouchExpand::CheckSelectForSwipe owner == nullptr");
        return;
    }
    const unsigned swipeFlags = GetSwipeFlags(*item);
    LogInfo("UIItemTouchExpand::CheckSelectForSwipe swipeFlags =%d", swipeFlags);
    if (swipeFlags == 0) {
        return;
    }
    const Offset offset = GetDistanceTo(point);
    LogInfo("UIItemTouchExpand::CheckSelectForSwipe dx:%f dy:%f absDx:%f absDy:%f ", offset.x,
            offset.y, std::fabs(offset.x), std::fabs(offset.y));
    // The longer axis alone decides the direction. An offset of (-30, 5) counts as a move to the
    // left, and its 5 pixels downwards are ignored.
    const LayoutAxis axis = LongerAxis(offset);
    // A finger that is back where it went down has no direction, and selects the item too.
    if (axis.Of(offset) == 0 || (swipeFlags & DirectionOf(axis, axis.Of(offset))) != 0) {
        SelectAtRest(*item, ITME_TOUCH_SWIPE_STATE);
    }
}

// Returns null if the finger moves along the scroll axis. In a vertical list, an offset of (10,
// -25) is longer on the y axis and gives null, while (25, -10) goes on to the lookup.
UIComponentOwner* UIItemTouchExpand::QuerySwipedView(const Point& point) const {
    const UIListLayoutManager* manager = listComponent_->GetListLayoutManager();
    const Offset offset = GetDistanceTo(point);
    // A drag along the scroll axis scrolls the list. An exactly diagonal one can begin a swipe.
    if (manager == nullptr ||
        (std::fabs(offset.x) != std::fabs(offset.y) && Scrolls(*manager, LongerAxis(offset)))) {
        return nullptr;
    }
    return listComponent_->GetChildComponentOwner(QueryChildView(point));
}

// Releasing a swiped item. ------------------------------------------------------------------------

unsigned UIItemTouchExpand::SwipeIfNeed(UIComponentOwner& item) const {
    if (!callback_) {
        return 0;
    }
    const int layoutDirection = listComponent_->GetLayoutDirection();
    // The callback may have declared START and END, or LEFT and RIGHT. It gets the direction back
    // in the form that it has declared.
    const unsigned declared = callback_->GetMovementFlags(*listComponent_, item);
    // Both forms are kept: the absolute one is compared with the drag offset, which knows only
    // left and right, and the declared one decides how the result is reported.
    const unsigned absolute = Callback::ConvertToAbsoluteDirection(declared, layoutDirection);
    LogInfo("UIItemTouchExpand::SwipeIfNeed initMovementFlags:%X adsMovementFlags:%X", declared,
            absolute);
    const unsigned swipeFlags = Callback::GetDirections(ITME_TOUCH_SWIPE_STATE, absolute);
    if (swipeFlags == 0) {
        return 0;
    }
    const unsigned declaredFlags = Callback::GetDirections(ITME_TOUCH_SWIPE_STATE, declared);
    LogInfo("UIItemTouchExpand::SwipeIfNeed initFlags:%x flags:%x", declaredFlags, swipeFlags);
    // The longer axis has precedence, but a swipe can still succeed along the other one if the
    // longer one is not allowed, or is neither far nor fast enough.
    for (const LayoutAxis axis : {LongerAxis(dragOffset_), LongerAxis(dragOffset_).Cross()}) {
        if (const unsigned direction = GetSwipeDirectionAlong(axis, item, swipeFlags)) {
            // If the callback declared START and the layout runs from right to left, an item
            // dragged 60 pixels to the right yields RIGHT. START does not contain that bit, so the
            // direction is converted back to START.
            return (declaredFlags & direction) != 0
                       ? direction
                       : Callback::ConvertToRelativeDirection(direction, layoutDirection);
        }
    }
    return 0;
}

// Returns the absolute direction of a successful swipe along this axis, or 0. Distance and speed
// are alternatives: either one is enough.
unsigned UIItemTouchExpand::GetSwipeDirectionAlong(LayoutAxis axis, UIComponentOwner& item,
                                                   unsigned swipeFlags) const {
    const float offset = axis.Of(dragOffset_);
    const unsigned direction = DirectionOf(axis, offset);
    if (offset == 0 || (swipeFlags & direction) == 0) {
        return 0;
    }
    // A fling must point the same way as the offset, be faster along this axis than across it, and
    // reach the escape speed. An item pulled 20 pixels to the right and flung back to the left
    // therefore does not leave by its speed.
    const Vector2<int> velocity = velocityDetector_.GetFlingVelocity();
    const double speed = std::fabs(axis.Of(velocity));
    const bool flung = DirectionOf(axis, axis.Of(velocity)) == direction &&
                       speed > std::fabs(axis.Cross().Of(velocity)) && speed >= swipeEscapeSpeed_;
    // The threshold is a share of the list's size, not of the item's. With a width of 100 and a
    // share of 0.5, an offset of 50 is still too short and 51 succeeds, because the comparison is
    // strict.
    const float threshold = SizeOf(*listComponent_, axis) * callback_->GetSwipeThreshold(item);
    return flung || std::fabs(offset) > threshold ? direction : 0;
}

UIItemTouchExpand::Offset UIItemTouchExpand::GetTranslate(unsigned swipeDirection) const {
    const LayoutAxis axis(/*vertical=*/(swipeDirection & BothDirections(Y_AXIS)) != 0);
    // The side comes from the sign of the drag, since START and END alone do not tell it. A drag
    // of 60 to the right in a list 100 wide gives the target (100, 0), and a direction of 0 gives
    // (0, 0), the item's own place.
    const float offset = swipeDirection != 0 ? axis.Of(dragOffset_) : 0;
    const int sign = (offset > 0) - (offset < 0);
    const Offset target = axis.Join<float>(SizeOf(*listComponent_, axis) * sign, /*across=*/0);
    LogInfo("UIItemTouchExpand::Select targetTranslateX:%f targetTranslateY:%f", target.x,
            target.y);
    return target;
}

// Recoveries. -------------------------------------------------------------------------------------

void UIItemTouchExpand::StartRecoverAnimation(int heldState, bool mayLeave) {
    // Needs a selected item. A dragged item goes back to its place in the layout, and so does a
    // swiped one if mayLeave is false, however far it was pulled.
    const bool dragged = heldState == ITME_TOUCH_DRAG_STATE;
    // SwipeIfNeed only returns the direction in which the item leaves the list, or 0 if it stays.
    const unsigned direction = !dragged && mayLeave ? SwipeIfNeed(*selected_) : 0;
    LogInfo("UIItemTouchExpand::Select swipeDirection:%d diffX_:%f diffY_:%f width:%f", direction,
            dragOffset_.x, dragOffset_.y, static_cast<double>(listComponent_->GetWidth()));
    const int type = dragged          ? RECOVER_TYPE_DRAG
                     : direction != 0 ? RECOVER_TYPE_SWIPED
                                      : RECOVER_TYPE_SWIPE_BACK;
    const Offset to = GetTranslate(direction);
    const Offset from = GetSelectedDxAndDy();
    LogInfo("UIItemTouchExpand::Select currentTranslateX:%f currentTranslateY:%f", from.x, from.y);
    const long duration = callback_ ? Callback::GetAnimationDuration(*listComponent_, type,
                                                                     to.x - from.x, to.y - from.y)
                                    : 0;
    LogInfo("UIItemTouchExpand::Select duration:%d", SaturatedInt(duration));

    const auto recovery = std::make_shared<UIRecoverAnimation>(*selected_, type, heldState, from.x,
                                                               from.y, to.x, to.y);
    // The direction is captured by value, because selected_ and dragOffset_ may describe another
    // item by the time this recovery ends.
    recovery->SetAnimationEndCallback(
        [this, direction](const Recovery&, UIComponentOwner& item, bool& pendingClear) {
            OnAnimationEnd(item, direction, pendingClear);
        });
    recovery->SetDuration(duration);
    recovery->Update();  // a finger that catches the item before the next frame needs its offset
    // Stored before it starts, so that the end callback finds the recovery in the vector however
    // early it comes.
    recoverAnimations_.push_back(recovery);
    recovery->Start();
}

// Counts recoveries that have ended too, so a swiped item that still lies off the list is reported
// as handled.
bool UIItemTouchExpand::IsHandlingItem(const UIComponentOwner& item) const {
    return selected_ == &item || std::ranges::count(recoverAnimations_, &item,
                                                    &UIRecoverAnimation::GetComponentOwner) > 0;
}

// Asks the recoveries themselves instead of testing for an empty vector, because those of swiped
// items stay in it after their end. An empty vector gives false.
bool UIItemTouchExpand::HasRecoverAnimation() const {
    return !std::ranges::all_of(recoverAnimations_, &UIRecoverAnimation::IsEnd);
}

// Returns whether the item had a recovery. It does not reset the item's view: PutBack does that
// with ClearView when the result is true.
bool UIItemTouchExpand::StopRecoverAnimation(const UIComponentOwner& item) {
    const auto found =
        std::ranges::find(recoverAnimations_, &item, &UIRecoverAnimation::GetComponentOwner);
    if (found == recoverAnimations_.end()) {
        LogInfo("UIItemTouchExpand::StopRecoverAnimation End");
        return false;
    }
    (*found)->Cancel();
    recoverAnimations_.erase(found);
    // Without this, an item that was caught or put back would still be reported as swiped.
    std::erase_if(waitingSwipes_, [&item](const Swipe& swipe) { return swipe.item == &item; });
    return true;
}

void UIItemTouchExpand::PutBack(UIComponentOwner* item) {
    if (item != nullptr && StopRecoverAnimation(*item)) {
        Callback::ClearView(*listComponent_, *item);
    }
}

void UIItemTouchExpand::OnAnimationEnd(UIComponentOwner& item, unsigned swipeDirection,
                                       bool& pendingClear) {
    LogInfo("UIItemTouchExpand::OnAnimationEnd Start swipeDirection_ =%d", swipeDirection);
    // A direction of 0 means that the item has reached its place, so it is cleared at once.
    // Otherwise the report is queued, and the time noted with it starts the limit of
    // LONGEST_WAIT_MS.
    if (swipeDirection == 0) {
        Callback::ClearView(*listComponent_, item);
    } else {
        pendingClear = true;  // the item stays off the list until ClearView is called
        waitingSwipes_.push_back({&item, swipeDirection, TimeUtils::CurrentTimeMillis()});
        swipeVsyncCallback_.Post(/*force=*/false);
    }
    DropIfLeftHidden(*listComponent_, item);
}

void UIItemTouchExpand::OnItemBound(UIComponentOwner& item) {
    const auto isOfItem = [&item](const Recovery& recovery) {
        return recovery->GetComponentOwner() == &item && recovery->IsPendingClear();
    };
    // A binding that comes before the report is a mere refresh and must not bring the item back.
    // Once the swipe has left the queue, a new binding means that the item was kept.
    const bool isWaiting = std::ranges::any_of(
        waitingSwipes_, [&item](const Swipe& swipe) { return swipe.item == &item; });
    // The swipe was reported, but the application has kept the item. So it returns to its place.
    if (!isWaiting && std::erase_if(recoverAnimations_, isOfItem) > 0) {
        Callback::ClearView(*listComponent_, item);
    }
}

// Takes a view that is still hidden in the list out of it, as after a removal during the gesture.
// An item that something else still keeps from being recycled is left alone.
void UIItemTouchExpand::DropIfLeftHidden(UIListComponent& list, UIComponentOwner& item) {
    UIComponent* view = item.GetItemView();
    if (view != nullptr && item.IsRecyclable() && list.GetChildManager()->IsHidden(*view)) {
        list.RemoveAnimatingView(view);
    }
}

// Waits for item animations and for the recoveries of other items, but not without end: a swipe
// that ended at 1000 ms no longer waits at 1500. A list without a window does not wait either.
bool UIItemTouchExpand::HasToWait(const Swipe& swipe) const {
    return listComponent_->IsAttachedToWindow() &&
           (listComponent_->IsListAnimating() || HasRecoverAnimation()) &&
           TimeUtils::CurrentTimeMillis() - swipe.endTime < LONGEST_WAIT_MS;
}

void UIItemTouchExpand::ForwardAnimationSwipes() {
    // Each report calls the application, which may change the list and waitingSwipes_.
    while (!waitingSwipes_.empty()) {
        // Looking at the first swipe is enough. The queue is in order of end times, so the later
        // ones have waited for less time and depend on the same list state.
        if (HasToWait(waitingSwipes_.front())) {
            swipeVsyncCallback_.Post(/*force=*/false);
            return;
        }
        // After NotifyDataChanged the item has no position. If the items have ids, a layout finds
        // it again.
        const UIProvider* provider = listComponent_->GetProvider();
        if (listComponent_->IsProviderChangedEntirely() && provider != nullptr &&
            provider->HasUniqueIdentifier()) {
            listComponent_->ConsumePendingUpdateOperations();
            // The layout can run application code that releases the list or empties the queue, so
            // both are checked again before front() is read.
            if (!listComponent_ || waitingSwipes_.empty()) {
                return;
            }
        }
        // The swipe is copied and removed before the report. OnSwiped may change the queue, which
        // would invalidate a reference, and a swipe left in it could be reported twice.
        const Swipe swipe = waitingSwipes_.front();
        waitingSwipes_.erase(waitingSwipes_.begin());
        if (!listComponent_->IsAttachedToWindow()) {
            PutBack(swipe.item.Get());  // a list that leaves its window gives up its swipes
        } else if (callback_ && swipe.item &&
                   swipe.item->GetAbsoluteProviderPosition() != UIComponentOwner::NO_POSITION) {
            LogInfo("UIItemTouchExpand::ForwardAnimationSwipe Callback Start");
            callback_->OnSwiped(*swipe.item, static_cast<int>(swipe.direction));
            LogInfo("UIItemTouchExpand::ForwardAnimationSwipe Callback End");
        }
    }
}

}  // namespace KIVO::QOR
