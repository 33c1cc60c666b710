#pragma once

#include <cmath>

#include "qor/gesture/gesture_listeners.h"
#include "qor/gesture/long_press_gesture_recognizer.h"
#include "qor/gesture/primary_gesture_recognizer.h"

namespace KIVO::QOR {

/// Recognizes a tap and, soon after it, a second down nearby. While this recognizer competes for a
/// finger, a single tap is reported only once no second down can follow it.
class DoubleTapGestureRecognizer : public PrimaryGestureRecognizer {
public:
    DoubleTapGestureRecognizer(GestureOwner* owner, std::shared_ptr<OnDoubleTapListener> listener)
        : PrimaryGestureRecognizer(owner), listener_(OrEmpty(std::move(listener))) {}

    const std::shared_ptr<OnDoubleTapListener>& GetListener() const { return listener_; }

    GestureType GetGestureType() const override { return GestureType::DOUBLE_TAP; }
    /// A finger that rests as long as for a long press begins no double tap, even if the component
    /// has no recognizer for long presses.
    std::chrono::nanoseconds GetHoldTime() const override {
        return LongPressGestureRecognizer::LONG_PRESS_TIME;
    }
    void HandleHold() override { Cancel(); }
    /// Called at the second down.
    void AcceptGesture(int /*pointerId*/) override { CallListener(listener_->onDoubleTap); }
    bool HasListener() const override { return listener_->onDoubleTap != nullptr; }
    void ClearGestureListener() override { *listener_ = {}; }

protected:
    /// Cancels the double tap when the finger is too far from where it went down. Unlike for a
    /// single tap, the length of its path does not count. So a trembling finger can double-tap.
    void HandleMotionEvent(const TouchPointerEvent& event) override {
        const Vector2<float> offset = event.position - downEvent_.position;
        if (std::hypot(offset.x, offset.y) > GetTouchSlop()) {
            Cancel();
        }
    }
    void HandleCancel() override {}

private:
    const std::shared_ptr<OnDoubleTapListener> listener_;
};

}  // namespace KIVO::QOR
