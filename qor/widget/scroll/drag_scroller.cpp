/*
 * Connects a component with the scroller that animates it: reports drags, scrolls and flings as
 * scroll states, and turns finger movement into scroll distances and velocities. A drag runs from
 * HandleDown and HandleStart through Advance and Damp to the release, after which the component
 * chooses SpringBack, FlingContent or Rest. The overscroll of the component steers several steps:
 * it shortens damped steps, removes the fling velocity on a pulled axis, and gives the way back.
 * The flags for interruption and stepping are set just around the calls they describe, so that
 * callbacks made during these calls can ask for them.
 */
#include "qor/widget/scroll/drag_scroller.h"

#include <cmath>
#include <utility>

#include "base/util.h"
#include "qor/component/ui_component.h"
#include "qor/device/barrierfree_records.h"
#include "qor/event/multimodal_event_impl.h"
#include "qor/widget/scroll/scroll_points.h"

namespace KIVO::QOR {
namespace {

// In vp per second.
constexpr float MIN_FLING_VELOCITY = 50;
constexpr float MAX_VELOCITY_FOR_CHILD_GESTURES = 30;

}  // namespace

DragScroller::DragScroller(UIComponent& component)
    : Scroller(component),
      nonTouchScroller(component.SetupUnifiedNonTouchScroller()),
      component_(component) {}

// Scrolls and flings. -----------------------------------------------------------------------------

void DragScroller::ScrollSmoothlyBy(const Vector2<int>& position, const Vector2<int>& distance) {
    component_.SetScrollState(UIComponent::ScrollState::SETTLING);
    StartScroll(position.x, position.y, distance.x, distance.y, /*velocityX=*/0, /*velocityY=*/0);
}

bool DragScroller::SpringBack(const Vector2<int>& position) {
    // The way back is the overscroll with its sign turned: content pulled to -30 scrolls by 30.
    const Vector2<int> offset = -component_.GetOverscroll();
    if (offset == Vector2<int>()) {
        return false;
    }
    ScrollSmoothlyBy(position, offset);
    return true;
}

void DragScroller::FlingContent(const Vector2<int>& position, const Vector2<int>& velocity,
                                const Vector2<int>& range) {
    component_.SetScrollState(UIComponent::ScrollState::SETTLING);
    Fling(position.x, position.y, velocity.x, velocity.y, /*minX=*/0, range.x, /*minY=*/0, range.y);
    // Pulled content has to come back. Without the physical models, Fling ends within the range.
    const Vector2<int>& pulled = component_.GetOverscroll();
    for (const auto& [axis, distance] :
         {std::pair(SCROLL_AXIS_X, pulled.x), {SCROLL_AXIS_Y, pulled.y}}) {
        if (distance != 0 && IsPhysical()) {
            StartOverFling(axis, distance);
        }
    }
}

void DragScroller::Interrupt() {
    if (IsActive()) {
        interrupted_ = true;
        AbortAnimation();
        interrupted_ = false;
    }
}

void DragScroller::OnUpdate() {
    stepping_ = true;
    Scroller::OnUpdate();
    stepping_ = false;
}

bool DragScroller::IsChildGestureAllowed(LayoutAxis mainAxis) const {
    const bool isMoving = IsActive() && !IsFinished();
    return !isMoving || std::fabs(mainAxis.Of(GetFlingVelocityX(), GetFlingVelocityY())) <
                            Util::vp2px(MAX_VELOCITY_FOR_CHILD_GESTURES, component_.GetDensity());
}

// Drags. ------------------------------------------------------------------------------------------

void DragScroller::HandleDown() {
    if (IsActive()) {
        // Set before Interrupt, or the end of the running scroll would set IDLE.
        component_.SetScrollState(UIComponent::ScrollState::DRAGGING);
        Interrupt();
    }
}

void DragScroller::HandleStart(const DragInfo& info, bool physical) {
    InitPhysical(physical);
    crownTicks.EndRotation();
    dragging_ = true;
    dragPoint_ = TruncToInt(info.startPoint);
    // Comes before Interrupt for the same reason as in HandleDown.
    component_.SetScrollState(UIComponent::ScrollState::DRAGGING);
    Interrupt();
    component_.SendBarrierfreeEvent(BarrierfreeEvent::SCROLL_STARTED, /*force=*/false);
}

Vector2<int> DragScroller::Advance(const Vector2<int>& point) {
    ResetScrollBarFadeTimer();
    // The old point less the new one, because the scroll position moves against the finger: from y
    // 100 to 90 gives 10. The new point is stored for the next call.
    return std::exchange(dragPoint_, point) - point;
}

Vector2<int> DragScroller::Damp(const Vector2<int>& step) {
    const Vector2<int>& overscroll = component_.GetOverscroll();
    // Each axis is judged by its own overscroll, so a pull along y leaves a step along x whole.
    const auto damped = [this](int viewSize, int delta, int pulled) {
        return pulled == 0 ? delta
                           : TruncToInt(GetFollowHandValue(viewSize, delta, pulled,
                                                           settings.overscrollParams));
    };
    return {damped(component_.GetWidth(), step.x, overscroll.x),
            damped(component_.GetHeight(), step.y, overscroll.y)};
}

std::optional<Vector2<int>> DragScroller::GetFlingVelocity(
    const Vector2<int>& releaseVelocity) const {
    const float minVelocity = Util::vp2px(MIN_FLING_VELOCITY, component_.GetDensity());
    const Vector2<int>& pulled = component_.GetOverscroll();
    const Vector2<int> velocity(pulled.x == 0 ? -releaseVelocity.x : 0,
                                pulled.y == 0 ? -releaseVelocity.y : 0);
    // One axis above the minimum is enough, and the other one then keeps its slower velocity. At a
    // density of 3 the minimum is 150 pixels per second, and exactly 150 is still too slow.
    if (std::fabs(velocity.x) <= minVelocity && std::fabs(velocity.y) <= minVelocity) {
        return std::nullopt;
    }
    return velocity;
}

void DragScroller::Rest() {
    UpdateFadeCounts();
    component_.SetScrollState(UIComponent::ScrollState::IDLE);
}

void DragScroller::StartNonTouchDrag(const MultimodalEventImpl& event) {
    nonTouchScroller.StartDrag(event);
    if (event.sourceDevice == SourceDevice::ROTATION) {
        crownTicks.StartRotation();
    }
}

}  // namespace KIVO::QOR
