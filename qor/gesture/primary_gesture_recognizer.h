#pragma once

#include "qor/gesture/gesture_recognizer.h"

namespace KIVO::QOR {

/// The base of taps, double taps and long presses: gestures of one resting finger. The gesture is
/// cancelled when the finger moves too far or leaves the owner, or when a second finger goes down.
class PrimaryGestureRecognizer : public GestureRecognizer {
public:
    using GestureRecognizer::GestureRecognizer;

    /// Returns whether the event is the first down on the owner, and there is a listener.
    bool IsPointerPermitted(const TouchPointerEvent& event) const {
        return event.action == TouchAction::FIRST_DOWN && HasListener();
    }
    void AddTouchPointer(const TouchPointerEvent& event) override;
    void HandleTouchEvent(const TouchPointerEvent& event) override;

protected:
    virtual void HandleDown() {}
    /// Called at each move. Cancels the gesture if the finger has moved too far or left the owner.
    virtual void HandleMotionEvent(const TouchPointerEvent& event);
    /// Called when the finger is lifted. `lastEvent_` is the up event.
    virtual void HandleUp() {}

    /// Despite its name, also adds the distance from the last event to the path. Returns true if
    /// the path is longer than the touch slop, or if the event lies outside the visible part of the
    /// owner.
    bool IsOutOfScope(const TouchPointerEvent& event);

    TouchPointerEvent downEvent_;
    TouchPointerEvent lastEvent_;

private:
    double totalMoved_ = 0;
};

}  // namespace KIVO::QOR
