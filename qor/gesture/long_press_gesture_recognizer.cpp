#include "qor/gesture/long_press_gesture_recognizer.h"

#include <utility>

#include "base/logger.h"

namespace KIVO::QOR {

void LongPressGestureRecognizer::SetEventTimeInterval(int microseconds) {
    holdTime_ = microseconds < 0 ? LONG_PRESS_TIME : std::chrono::microseconds(microseconds);
}

bool LongPressGestureRecognizer::HasListener() const {
    return listener_->onLongPress || listener_->onStart || listener_->onMotion ||
           listener_->onEnd || listener_->onUp;
}

void LongPressGestureRecognizer::AddTouchPointer(const TouchPointerEvent& event) {
    if (accepted_) {
        return;  // further fingers do not end a press that has started
    }
    if (event.action == TouchAction::OTHER_DOWN) {  // the base class then cancels the press
        LogDebug(
            "LongPressGestureRecognizer::HandleOtherPointDown reject before initially accepting %s",
            GetDescription());
    }
    if (event.action == TouchAction::FIRST_DOWN && listener_->onPreAccept &&
        !CallIfSet(listener_->onPreAccept, event.localPosition)) {
        return;
    }
    PrimaryGestureRecognizer::AddTouchPointer(event);
}

void LongPressGestureRecognizer::HandleHold() {
    // The owner may have moved away from under the finger since the last event.
    if (IsOutOfScope(lastEvent_)) {
        // The second value is always false: a recognizer that has lost the finger gets no call.
        LogDebug("OnExceedTime %s is out of scope : %d, and isRejectedByOther : %d",
                 GetDescription(), true, false);
        Cancel();
        return;
    }
    LogDebug("OnExceedTime %s", GetDescription());
    Claim();
}

void LongPressGestureRecognizer::AcceptGesture(int) {
    accepted_ = true;
    CallListener(listener_->onLongPress);
    LongPressInfo info = MakeInfo(downEvent_);
    info.startX = info.startY = 0;  // hosts get the start only with later events
    CallListener(listener_->onStart, info);
}

void LongPressGestureRecognizer::HandleMotionEvent(const TouchPointerEvent& event) {
    if (!accepted_) {
        PrimaryGestureRecognizer::HandleMotionEvent(event);
        return;
    }
    LongPressInfo info = MakeInfo(event);
    info.offset = lastEvent_.position - event.position;
    lastEvent_ = event;
    CallListener(listener_->onMotion, info);
}

void LongPressGestureRecognizer::HandleUp() {
    End(/*wasCancelled=*/false);
    Cancel();  // or a press that has not started could win, as the last recognizer that competes
}

void LongPressGestureRecognizer::End(bool wasCancelled) {
    if (!std::exchange(accepted_, false)) {
        return;
    }
    LongPressInfo info = MakeInfo(lastEvent_);
    info.wasCancelled = wasCancelled;
    CallListener(listener_->onEnd, info);
    CallListener(listener_->onUp);
}

LongPressInfo LongPressGestureRecognizer::MakeInfo(const TouchPointerEvent& event) const {
    LongPressInfo info;
    info.globalPoint = event.position;
    info.localPoint = event.localPosition;
    info.startX = downEvent_.localPosition.x;
    info.startY = downEvent_.localPosition.y;
    info.component = GetComponent();
    return info;
}

}  // namespace KIVO::QOR
