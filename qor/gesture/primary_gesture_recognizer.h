#pragma once

#include "qor/gesture/gesture_recognizer.h"

namespace KIVO::QOR {

/// The base of gestures of one resting finger, the primary pointer. It gives up when that finger
/// strays or leaves the owner.
class PrimaryGestureRecognizer : public GestureRecognizer {
public:
    using GestureRecognizer::GestureRecognizer;

    void AddTouchPointer(const TouchPointerEvent& event) override;
    void HandleTouchEvent(const TouchPointerEvent& event) override;
    void RejectGesture(int pointerId) override;
    void StopHandleFinalPointer(int pointerId) override;

protected:
    /// Every event of the primary pointer but its moves.
    virtual void HandlePrimaryPointer(const TouchPointerEvent& event) = 0;
    /// Its moves.
    virtual void HandleMotionEvent(const TouchPointerEvent& event);

    /// Adds the way from the last event to the path. True when the path is longer than the touch
    /// slop, or the event lies outside what can be seen of the owner.
    bool IsOutOfScope(const TouchPointerEvent& event);
    /// Stops handling the pointer that went up, and gives up all others.
    void StopHandleAllPointers(int liftedPointerId);

    TouchPointerEvent lastEvent_;
    TouchPointerEvent downEvent_;
    int primaryPointerId_ = NO_POINTER;

private:
    enum class State { READY, TRACKING, REJECTED };

    double totalMoved_ = 0;
    State state_ = State::READY;
};

}  // namespace KIVO::QOR
