/*
 * Turns the down, the accepted up and the cancel of a finger into listener calls. They share
 * downNotified_, so that a cancel is reported only after a down that is still open.
 */
#include "qor/gesture/tap_gesture_recognizer.h"

#include <utility>

#include "base/logger.h"

namespace KIVO::QOR {

bool TapGestureRecognizer::HasListener() const {
    return listener_->onCancel || listener_->onDown || listener_->onUp || listener_->onTap;
}

TapUpDownInfo TapGestureRecognizer::MakeInfo(const TouchPointerEvent& event) const {
    return {.globalPoint = {event.position.x, event.position.y},
            .localPoint = {event.localPosition.x, event.localPosition.y},
            .component = GetComponent()};
}

void TapGestureRecognizer::HandleDown() {
    downNotified_ = true;
    CallListener(listener_->onDown, MakeInfo(downEvent_));
}

void TapGestureRecognizer::AcceptGesture(int) {
    // Cleared before the listeners run, so a cancel that arrives from within them reports nothing.
    downNotified_ = false;
    CallListener(listener_->onUp, MakeInfo(lastEvent_));
    CallListener(listener_->onTap);
}

void TapGestureRecognizer::HandleCancel() {
    // Reads and clears the flag in one step, so a second cancel stays silent.
    if (std::exchange(downNotified_, false)) {
        LogDebug("TapGestureRecognizer::CheckCancel %s", "Cancel Gesture");
        CallListener(listener_->onCancel);
    }
}

}  // namespace KIVO::QOR
