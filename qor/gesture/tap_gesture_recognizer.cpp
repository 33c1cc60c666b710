#include "qor/gesture/tap_gesture_recognizer.h"

#include <utility>

#include "base/fire.h"
#include "base/logger.h"

namespace KIVO::QOR {

TapGestureRecognizer::TapGestureRecognizer(GestureOwner* owner,
                                           std::shared_ptr<OnTapListener> listener)
    : PrimaryGestureRecognizer(owner), listener_(OrEmpty(std::move(listener))) {}

TapGestureRecognizer::TapGestureRecognizer(GestureOwner* owner,
                                           std::function<void(const TapUpDownInfo&)> onDown,
                                           std::function<void(const TapUpDownInfo&)> onUp,
                                           std::function<void()> onCancel,
                                           std::function<void()> onTap)
    : TapGestureRecognizer(
          owner, std::make_shared<OnTapListener>(OnTapListener{
                     std::move(onCancel), std::move(onDown), std::move(onUp), std::move(onTap)})) {}

bool TapGestureRecognizer::IsPointerPermitted(const TouchPointerEvent& event) const {
    return event.action == TouchAction::FIRST_DOWN &&
           (listener_->onCancel || listener_->onDown || listener_->onUp || listener_->onTap);
}

void TapGestureRecognizer::AddTouchPointer(const TouchPointerEvent& event) {
    if (!IsPointerPermitted(event)) {
        Resolve(GestureIntention::REJECT);
        return;
    }
    PrimaryGestureRecognizer::AddTouchPointer(event);
    CheckDown();
}

void TapGestureRecognizer::HandlePrimaryPointer(const TouchPointerEvent& event) {
    if (IsUp(event.action)) {
        lastEvent_ = event;
        StopHandleAllPointers(event.pointerId);
        return;
    }
    Resolve(GestureIntention::REJECT);
    if (event.action == TouchAction::CANCEL && downNotified_) {
        CheckCancel("Cancel Gesture");
    }
    Reset();
    StopHandlePointer(event.pointerId);
}

void TapGestureRecognizer::AcceptGesture(int pointerId) {
    if (pointerId != primaryPointerId_) {
        return;
    }
    CheckDown();
    accepted_ = true;
    CheckUp();
}

void TapGestureRecognizer::RejectGesture(int pointerId) {
    PrimaryGestureRecognizer::RejectGesture(pointerId);
    if (pointerId != primaryPointerId_) {
        return;
    }
    if (downNotified_) {
        CheckCancel("Reject after down");
    }
    Reset();
}

void TapGestureRecognizer::Resolve(GestureIntention intention) {
    if (intention == GestureIntention::REJECT && accepted_) {
        CheckCancel("Reject after win");
    }
    PrimaryGestureRecognizer::Resolve(intention);
}

void TapGestureRecognizer::ClearGestureListener() {
    *listener_ = {};
}

void TapGestureRecognizer::Reset() {
    downNotified_ = false;
    accepted_ = false;
    downEvent_ = {};
    lastEvent_ = {};
}

TapUpDownInfo TapGestureRecognizer::MakeInfo(const TouchPointerEvent& event) const {
    return {.globalPoint = {event.position.x, event.position.y},
            .localPoint = {event.localPosition.x, event.localPosition.y},
            .component = GetComponent()};
}

void TapGestureRecognizer::CheckDown() {
    if (!std::exchange(downNotified_, true)) {
        Fire(listener_->onDown, MakeInfo(downEvent_));
    }
}

void TapGestureRecognizer::CheckUp() {
    Fire(listener_->onUp, MakeInfo(lastEvent_));
    if (downNotified_) {
        Fire(listener_->onTap);
    }
    Reset();
}

void TapGestureRecognizer::CheckCancel(const char* reason) {
    LogDebug("TapGestureRecognizer::CheckCancel %s", reason);
    Reset();
    Fire(listener_->onCancel);
}

}  // namespace KIVO::QOR
