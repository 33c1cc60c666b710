#include "qor/event/unified_non_touch_scroller.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "base/call_if_set.h"
#include "base/numbers.h"
#include "qor/component/layout_axis.h"
#include "qor/component/ui_component.h"
#include "qor/event/multimodal_event_impl.h"
#include "qor/gesture/gesture_listeners.h"
#include "qor/gesture/velocity_detector.h"

namespace KIVO::QOR {
namespace {

constexpr double DEAD_ZONE_VP = 5;

float GetPixelsPerStep(const UIComponent& component) {
    return component.GetRotationSensitivity() * UnifiedNonTouchScroller::VP_PER_STEP *
           component.GetDensity();
}

/// Returns whether a wheel turns at least as far along an axis as across it. The wheel may be a
/// touchpad, on which no finger moves quite straight.
bool GoesAlong(float along, float across) {
    return along != 0 && std::fabs(along) >= std::fabs(across);
}

/// Returns whether the component accepts the direction of this turn of the wheel.
bool AcceptsDirection(UIComponent& component, const MultimodalEventImpl& event) {
    using DragMode = UIComponent::DragMode;
    const DragMode mode = component.GetDragMode();
    const float x = event.scrollX;
    const float y = event.scrollY;
    // A component that scrolls along one axis follows only turns that go mostly along it. Any other
    // component follows every turn.
    const bool followsX =
        mode == DragMode::HORIZONTAL ? GoesAlong(x, y) : mode != DragMode::VERTICAL && x != 0;
    const bool followsY =
        mode == DragMode::VERTICAL ? GoesAlong(y, x) : mode != DragMode::HORIZONTAL && y != 0;
    // The application's callback decides, if there is one. Otherwise the component does.
    const auto canScroll = [&component](DragDirection direction) {
        return component.CanScroll(direction, component.CanBeScrolledByWheel(direction));
    };
    return (followsX && canScroll(x < 0 ? DragDirection::LEFT : DragDirection::RIGHT)) ||
           (followsY && canScroll(y < 0 ? DragDirection::UP : DragDirection::DOWN));
}

/// Limits the velocity of a fling, as if the drag had taken at least MIN_SECONDS. Two quick steps
/// of the crown have the same velocity as many, but must not fling as far.
int LimitFlingVelocity(int velocity, double offset) {
    constexpr double MIN_SECONDS = 0.25;
    const double maxVelocity = std::fabs(offset) / MIN_SECONDS;
    return TruncToInt(std::clamp<double>(velocity, -maxVelocity, maxVelocity));
}

}  // namespace

UnifiedNonTouchScroller::UnifiedNonTouchScroller(UIComponent& owner)
    : owner_(owner), velocity_(std::make_unique<VelocityDetector>()) {}

UnifiedNonTouchScroller::~UnifiedNonTouchScroller() = default;

bool UnifiedNonTouchScroller::ScrollByWheel(UIComponent& component,
                                            const MultimodalEventImpl& event) {
    if (component.GetDragMode() == UIComponent::DragMode::NONE || !component.IsEnabled() ||
        !AcceptsDirection(component, event)) {
        return false;
    }
    const float pixelsPerStep = GetPixelsPerStep(component);
    const Vector2<int> start(component.GetScrollX(), component.GetScrollY());
    // A positive step moves the content to the right or down, so the view scrolls back.
    component.ScrollBy(TruncToInt(-event.scrollX * pixelsPerStep),
                       TruncToInt(-event.scrollY * pixelsPerStep));
    return start != Vector2<int>(component.GetScrollX(), component.GetScrollY());
}

bool UnifiedNonTouchScroller::ListenerFollows(const MultimodalEventImpl& event) const {
    return listener_ != nullptr && (event.sourceDevice != SourceDevice::MOUSE ||
                                    (listensAlongX_ && GoesAlong(event.scrollX, event.scrollY)) ||
                                    (listensAlongY_ && GoesAlong(event.scrollY, event.scrollX)));
}

bool UnifiedNonTouchScroller::OnProcessMultimodalScrollEvent(const MultimodalEventImpl& event) {
    if (!owner_.IsEnabled()) {
        return false;  // a container around the component may scroll
    }
    const bool listenerFollows = ListenerFollows(event);

    // 1. Convert the step to pixels, if it scrolls at all.
    const float pixelsPerStep = GetPixelsPerStep(owner_);
    Vector2<float> step;
    if (event.sourceDevice == SourceDevice::ROTATION) {
        const float pixels = pixelsPerStep * event.rotationValue;
        if (AddToDeadZone(pixels)) {
            return true;  // consumed, but the crown has not turned far enough to scroll
        }
        step = {pixels, pixels};  // the component chooses the axis for the crown
    } else if (event.sourceDevice == SourceDevice::MOUSE) {
        const bool onlyListenerScrolls =
            listener_ != nullptr && owner_.GetDragMode() == UIComponent::DragMode::NONE;
        if (!AcceptsDirection(owner_, event) || (onlyListenerScrolls && !listenerFollows)) {
            return false;
        }
        step = {event.scrollX * pixelsPerStep, event.scrollY * pixelsPerStep};
    }
    finishTimer_.Start(END_DELAY, [this] { Finish(); });  // postpones the end of the scroll

    // 2. The first step decides who gets the scroll.
    if (!std::exchange(scrolling_, true)) {
        activeListener_ = listenerFollows && ExternalPreAcceptNonTouchScroll(step.x, step.y)
                              ? listener_
                              : nullptr;
        HandleNonTouchScrollStart(event);
    }
    return HandleNonTouchScrollUpdate(event, step.x, step.y);
}

bool UnifiedNonTouchScroller::AddToDeadZone(float pixels) {
    accumulatedRotation_ = SaturatingAdd(accumulatedRotation_, TruncToInt(pixels));
    deadZonePassed_ =
        deadZonePassed_ || !owner_.IsRotationDeadZoneEnabled() ||
        std::abs(int64_t{accumulatedRotation_}) >= TruncToInt(owner_.GetDensity() * DEAD_ZONE_VP);
    return IsInDeadZone();
}

bool UnifiedNonTouchScroller::ExternalPreAcceptNonTouchScroll(float dx, float dy) {
    return listener_ != nullptr && CallIfSet(listener_->onPreAccept, GetDragDirection(dx, dy));
}

bool UnifiedNonTouchScroller::HandleNonTouchScrollStart(const MultimodalEventImpl& event) {
    if (activeListener_ == nullptr || !activeListener_->onStart) {
        return owner_.OnNonTouchScrollStart(event);
    }
    CallIfSet(activeListener_->onStart, DragInfo());
    return true;
}

bool UnifiedNonTouchScroller::HandleNonTouchScrollUpdate(const MultimodalEventImpl& event, float dx,
                                                         float dy) {
    if (activeListener_ == nullptr) {
        return owner_.OnNonTouchScrollUpdate(event, dx, dy);
    }
    DragInfo info;
    info.deltaX = dx;
    info.deltaY = dy;
    CallIfSet(activeListener_->onUpdate, info);
    return true;
}

bool UnifiedNonTouchScroller::HandleNonTouchScrollEnd() {
    scrolling_ = false;
    deadZonePassed_ = false;
    accumulatedRotation_ = 0;
    const std::shared_ptr<OnDragListener> listener = std::move(activeListener_);
    if (listener == nullptr || !listener->onEnd) {
        return owner_.OnNonTouchScrollEnd();
    }
    CallIfSet(listener->onEnd, DragInfo());
    return true;
}

void UnifiedNonTouchScroller::StartDrag(const MultimodalEventImpl& event) {
    byCrown_ = event.sourceDevice == SourceDevice::ROTATION;
    BeginDrag();
}

void UnifiedNonTouchScroller::BeginDrag() {
    dragging_ = hasDraggedSinceFinger_ = true;
    dragPoint_ = {};
    velocity_->Clear();
    owner_.HandleScrollStart({});
}

void UnifiedNonTouchScroller::MoveDrag(LayoutAxis axis, float dx, float dy) {
    if (!dragging_ || !hasDraggedSinceFinger_) {
        BeginDrag();
    }
    if (byCrown_) {
        const double offset = axis.Of(dx, dy);
        // The crown turns forwards or back, and forwards means in reading direction.
        const bool isMirrored = !axis.IsVertical() && owner_.IsLayoutRtl();
        dragPoint_ += axis.Join<double>(isMirrored ? -offset : offset, 0);
    } else {
        dragPoint_ += Vector2<double>(dx, dy);
    }
    velocity_->Add(TruncToInt(dragPoint_.x), TruncToInt(dragPoint_.y));
    DragInfo info;
    info.updatePoint = dragPoint_;
    owner_.HandleScrollUpdate(info);
}

void UnifiedNonTouchScroller::EndDrag() {
    if (!std::exchange(dragging_, false) || !hasDraggedSinceFinger_) {
        return;
    }
    DragInfo info;
    if (byCrown_) {  // the wheel does not fling
        const Vector2<int> velocity = velocity_->GetFlingVelocity();
        info.velocity = Velocity(LimitFlingVelocity(velocity.x, dragPoint_.x),
                                 LimitFlingVelocity(velocity.y, dragPoint_.y));
    }
    owner_.HandleScrollEnd(info);
}

void UnifiedNonTouchScroller::YieldDragToFinger() {
    Finish();
    hasDraggedSinceFinger_ = false;
}

void UnifiedNonTouchScroller::Finish() {
    finishTimer_.Stop();
    if (scrolling_) {
        HandleNonTouchScrollEnd();
    }
}

}  // namespace KIVO::QOR
