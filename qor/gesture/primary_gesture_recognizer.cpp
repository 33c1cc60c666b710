#include "qor/gesture/primary_gesture_recognizer.h"

#include <cmath>

#include "base/numbers.h"

namespace KIVO::QOR {

void PrimaryGestureRecognizer::AddTouchPointer(const TouchPointerEvent& event) {
    StartHandlePointer(event.pointerId);
    if (state_ == State::TRACKING) {
        return;
    }
    state_ = State::TRACKING;
    primaryPointerId_ = event.pointerId;
    downEvent_ = event;
    lastEvent_ = event;
    totalMoved_ = 0;
}

void PrimaryGestureRecognizer::HandleTouchEvent(const TouchPointerEvent& event) {
    if (state_ != State::TRACKING) {
        return;
    }
    if (event.pointerId == primaryPointerId_) {
        if (event.action == TouchAction::MOVE) {
            HandleMotionEvent(event);
            return;
        }
        HandlePrimaryPointer(event);
    }
    if (IsUp(event.action) || event.action == TouchAction::CANCEL) {
        StopHandlePointer(event.pointerId);
    }
}

void PrimaryGestureRecognizer::HandleMotionEvent(const TouchPointerEvent& event) {
    if (IsOutOfScope(event)) {
        Resolve(GestureIntention::REJECT);
        StopHandlePointer(primaryPointerId_);
    }
    lastEvent_ = event;
}

bool PrimaryGestureRecognizer::IsOutOfScope(const TouchPointerEvent& event) {
    const Vector2<float> step = event.position - lastEvent_.position;
    totalMoved_ += std::hypot(static_cast<double>(step.x), static_cast<double>(step.y));
    if (totalMoved_ > GetTouchSlop() || GetOwner() == nullptr) {
        return true;
    }
    const RectT<int> pixel(TruncToInt(event.position.x), TruncToInt(event.position.y), 1, 1);
    return !GetOwner()->GetClipRect().Contains(pixel);
}

void PrimaryGestureRecognizer::StopHandleAllPointers(int liftedPointerId) {
    StopHandlePointer(liftedPointerId);
    Dispose();
}

void PrimaryGestureRecognizer::RejectGesture(int pointerId) {
    if (pointerId == primaryPointerId_ && state_ == State::TRACKING) {
        state_ = State::REJECTED;
        StopHandlePointer(pointerId);
    }
}

void PrimaryGestureRecognizer::StopHandleFinalPointer(int) {
    state_ = State::READY;
}

}  // namespace KIVO::QOR
