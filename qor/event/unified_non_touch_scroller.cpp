#include "qor/event/unified_non_touch_scroller.h"

#include <utility>

#include "base/fire.h"
#include "base/numbers.h"
#include "qor/component/ui_component.h"
#include "qor/event/multimodal_event_impl.h"
#include "qor/gesture/gesture_listeners.h"

namespace KIVO::QOR {
namespace {

constexpr double DEAD_ZONE_VP = 5;

float GetPixelsPerStep(const UIComponent& component) {
    return component.GetRotationSensitivity() * UnifiedNonTouchScroller::VP_PER_STEP *
           component.GetDensity();
}

}  // namespace

UnifiedNonTouchScroller::UnifiedNonTouchScroller(UIComponent& owner) : owner_(owner) {}

bool UnifiedNonTouchScroller::FollowsWheel(UIComponent& component,
                                           const MultimodalEventImpl& event) {
    using DragMode = UIComponent::DragMode;
    const auto follows = [&](float way, DragMode otherAxis, DragDirection back,
                             DragDirection forth) {
        const DragDirection direction = way < 0 ? back : forth;
        return way != 0 && component.GetDragMode() != otherAxis &&
               component.CanScroll(direction, component.ShouldAcceptCurrentGesture(direction));
    };
    return follows(event.scrollX, DragMode::VERTICAL, DragDirection::LEFT, DragDirection::RIGHT) ||
           follows(event.scrollY, DragMode::HORIZONTAL, DragDirection::UP, DragDirection::DOWN);
}

bool UnifiedNonTouchScroller::ScrollByWheel(UIComponent& component,
                                            const MultimodalEventImpl& event) {
    if (component.GetDragMode() == UIComponent::DragMode::NONE || !FollowsWheel(component, event)) {
        return false;
    }
    const float pixelsPerStep = GetPixelsPerStep(component);
    const Vector2<int> start(component.GetScrollX(), component.GetScrollY());
    component.ScrollBy(TruncToInt(-event.scrollX * pixelsPerStep),
                       TruncToInt(-event.scrollY * pixelsPerStep));
    return start != Vector2<int>(component.GetScrollX(), component.GetScrollY());
}

bool UnifiedNonTouchScroller::OnProcessMultimodalScrollEvent(const MultimodalEventImpl& event) {
    if (listener_ != nullptr && !owner_.IsEnabled()) {
        return true;
    }
    const float pixelsPerStep = GetPixelsPerStep(owner_);
    Vector2<float> step;
    if (event.sourceDevice == SourceDevice::ROTATION) {
        step.x = step.y = pixelsPerStep * event.rotationValue;
        if (StaysInDeadZone(step.x)) {
            return true;
        }
    } else if (event.sourceDevice == SourceDevice::MOUSE) {
        if (!FollowsWheel(owner_, event)) {
            return false;
        }
        step = {event.scrollX * pixelsPerStep, event.scrollY * pixelsPerStep};
    }
    finishTimer_.Start(END_DELAY, [this] { Finish(); });

    if (!std::exchange(scrolling_, true)) {
        accepted_ = ExternalPreAcceptNonTouchScroll(step.x, step.y) ? listener_ : nullptr;
        HandleNonTouchScrollStart(event);
    }
    return HandleNonTouchScrollUpdate(event, step.x, step.y);
}

bool UnifiedNonTouchScroller::StaysInDeadZone(float pixels) {
    accumulatedRotation_ = SumOf(accumulatedRotation_, TruncToInt(pixels));
    deadZonePassed_ =
        deadZonePassed_ || !owner_.IsRotationDeadZoneEnabled() ||
        std::abs(int64_t{accumulatedRotation_}) >= TruncToInt(owner_.GetDensity() * DEAD_ZONE_VP);
    return !deadZonePassed_;
}

bool UnifiedNonTouchScroller::ExternalPreAcceptNonTouchScroll(float dx, float dy) {
    return listener_ != nullptr && Fire(listener_->onPreAccept, GetDragDirection(dx, dy));
}

bool UnifiedNonTouchScroller::HandleNonTouchScrollStart(const MultimodalEventImpl& event) {
    if (accepted_ == nullptr || !accepted_->onStart) {
        return owner_.OnNonTouchScrollStart(event);
    }
    Fire(accepted_->onStart, DragInfo());
    return true;
}

bool UnifiedNonTouchScroller::HandleNonTouchScrollUpdate(const MultimodalEventImpl& event, float dx,
                                                         float dy) {
    if (accepted_ == nullptr) {
        return owner_.OnNonTouchScrollUpdate(event, dx, dy);
    }
    DragInfo info;
    info.deltaX = dx;
    info.deltaY = dy;
    Fire(accepted_->onUpdate, info);
    return true;
}

bool UnifiedNonTouchScroller::HandleNonTouchScrollEnd() {
    scrolling_ = false;
    deadZonePassed_ = false;
    accumulatedRotation_ = 0;
    const std::shared_ptr<OnDragListener> listener = std::move(accepted_);
    if (listener == nullptr || !listener->onEnd) {
        return owner_.OnNonTouchScrollEnd();
    }
    Fire(listener->onEnd, DragInfo());
    return true;
}

void UnifiedNonTouchScroller::GiveDragBack() {
    Finish();
    hasDrag_ = false;
}

void UnifiedNonTouchScroller::Finish() {
    finishTimer_.Stop();
    if (scrolling_) {
        HandleNonTouchScrollEnd();
    }
}

}  // namespace KIVO::QOR
