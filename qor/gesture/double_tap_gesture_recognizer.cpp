#include "qor/gesture/double_tap_gesture_recognizer.h"

#include "base/fire.h"
#include "qor/gesture/gesture_stage_manager.h"
#include "qorcoreui/timer/timer.h"

namespace KIVO::QOR {

DoubleTapGestureRecognizer::DoubleTapGestureRecognizer(
    GestureOwner* owner, std::shared_ptr<OnDoubleTapListener> listener)
    : GestureRecognizer(owner), listener_(OrEmpty(std::move(listener))) {
    InitTimer();
}

DoubleTapGestureRecognizer::DoubleTapGestureRecognizer(GestureOwner* owner,
                                                       std::function<void()> onDoubleTap)
    : DoubleTapGestureRecognizer(owner, std::make_shared<OnDoubleTapListener>(
                                            OnDoubleTapListener{std::move(onDoubleTap)})) {}

DoubleTapGestureRecognizer::~DoubleTapGestureRecognizer() = default;

void DoubleTapGestureRecognizer::InitTimer() {
    timer_ = std::make_unique<Timer>(DOUBLE_TAP_TIME, nullptr, 1);
    timer_->SetCurrentThreadCallback([this] { OnExceedTime(); });
}

void DoubleTapGestureRecognizer::StopTimer() {
    timer_->StopRequest();  // also when it has run out: its tick may still wait in the loop
}

bool DoubleTapGestureRecognizer::IsPointerPermitted(const TouchPointerEvent& event) const {
    return event.action == TouchAction::FIRST_DOWN && listener_->onDoubleTap;
}

bool DoubleTapGestureRecognizer::IsWaitingFor(const TouchPointerEvent& down) const {
    return !awaitingFirstTap_ && down.pointerId == firstTapPointerId_ && IsPointerPermitted(down);
}

void DoubleTapGestureRecognizer::AddTouchPointer(const TouchPointerEvent& event) {
    if (IsWaitingFor(event)) {
        // It is the first in the arena that it holds, and wins by letting go.
        StopHandlePointer(event.pointerId);
        GestureStageManager::Instance().Release(event.pointerId, this);
    } else if (IsPointerPermitted(event)) {
        TrackingFirstTap(event);
    } else {
        Resolve(GestureIntention::REJECT);
    }
}

void DoubleTapGestureRecognizer::TrackingFirstTap(const TouchPointerEvent& event) {
    StartHandlePointer(event.pointerId);
    firstTapPointerId_ = event.pointerId;
}

void DoubleTapGestureRecognizer::HandleTouchEvent(const TouchPointerEvent& event) {
    if (IsUp(event.action) && awaitingFirstTap_) {
        RegisterFirstTap(event);
    } else if (event.action != TouchAction::MOVE) {
        Dispose();
    }
}

void DoubleTapGestureRecognizer::RegisterFirstTap(const TouchPointerEvent& event) {
    if (!GestureStageManager::Instance().Acquire(event.pointerId, this)) {
        Dispose();  // this down was the second one of somebody else's double tap
        return;
    }
    awaitingFirstTap_ = false;
    timer_->Start();
}

void DoubleTapGestureRecognizer::OnExceedTime() {
    Dispose();
}

void DoubleTapGestureRecognizer::AcceptGesture(int pointerId) {
    Fire(listener_->onDoubleTap);
    StopHandlePointer(pointerId);
}

void DoubleTapGestureRecognizer::RejectGesture(int pointerId) {
    StopHandlePointer(pointerId);
    StopTimer();
    Reset();
}

void DoubleTapGestureRecognizer::StopHandleFinalPointer(int) {
    StopTimer();
    Reset();
}

void DoubleTapGestureRecognizer::ClearGestureListener() {
    *listener_ = {};
}

}  // namespace KIVO::QOR
