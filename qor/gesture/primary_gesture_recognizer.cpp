#include "qor/gesture/primary_gesture_recognizer.h"

#include <cmath>

#include "base/numbers.h"

namespace KIVO::QOR {

void PrimaryGestureRecognizer::AddTouchPointer(const TouchPointerEvent& event) {
    if (!IsPointerPermitted(event)) {
        Cancel();
        return;
    }
    Begin(event.pointerId);
    downEvent_ = lastEvent_ = event;
    totalMoved_ = 0;
    HandleDown();
}

void PrimaryGestureRecognizer::HandleTouchEvent(const TouchPointerEvent& event) {
    if (event.action == TouchAction::MOVE) {
        HandleMotionEvent(event);
    } else if (IsUp(event.action)) {
        lastEvent_ = event;
        HandleUp();
    } else {
        Cancel();  // the host has sent another action, such as IGNORED
    }
}

void PrimaryGestureRecognizer::HandleMotionEvent(const TouchPointerEvent& event) {
    if (IsOutOfScope(event)) {  // also adds this move to `totalMoved_`
        Cancel();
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

}  // namespace KIVO::QOR
