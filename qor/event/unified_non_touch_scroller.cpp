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

}  // namespace

UnifiedNonTouchScroller::UnifiedNonTouchScroller(UIComponent& owner) : owner_(owner) {}

bool UnifiedNonTouchScroller::OnProcessMultimodalScrollEvent(const MultimodalEventImpl& event) {
    if (listener_ != nullptr && !owner_.IsEnabled()) {
        return true;
    }
    const float pixelsPerStep = owner_.GetRotationSensitivity() * VP_PER_STEP * owner_.GetDensity();
    Vector2<float> step;
    if (event.sourceDevice == SourceDevice::ROTATION) {
        step.x = step.y = pixelsPerStep * event.rotationValue;
        if (StaysInDeadZone(step.x)) {
            return true;
        }
    } else if (event.sourceDevice == SourceDevice::MOUSE) {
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
