#pragma once

#include "qor/gesture/gesture_recognizer.h"

namespace KIVO::QOR {

/// The base of gestures of one resting finger. It gives up when that finger strays, leaves the
/// owner or gets company.
class PrimaryGestureRecognizer : public GestureRecognizer {
public:
    using GestureRecognizer::GestureRecognizer;

    /// A first down, while somebody listens.
    bool IsPointerPermitted(const TouchPointerEvent& event) const {
        return event.action == TouchAction::FIRST_DOWN && HasListener();
    }
    void AddTouchPointer(const TouchPointerEvent& event) override;
    void HandleTouchEvent(const TouchPointerEvent& event) override;

protected:
    virtual void HandleDown() {}
    virtual void HandleMotionEvent(const TouchPointerEvent& event);
    /// `lastEvent_` is the up.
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
