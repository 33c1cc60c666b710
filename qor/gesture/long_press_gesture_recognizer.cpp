#include "qor/gesture/long_press_gesture_recognizer.h"

#include <algorithm>
#include <utility>

#include "base/clock.h"
#include "base/fire.h"
#include "base/logger.h"
#include "qor/gesture/gesture_stage_manager.h"
#include "qorcoreui/timer/timer.h"

namespace KIVO::QOR {

int LongPressGestureRecognizer::intervalDiffCount_ = 0;

LongPressGestureRecognizer::LongPressGestureRecognizer(
    GestureOwner* owner, std::shared_ptr<OnLongPressListener> listener)
    : PrimaryGestureRecognizer(owner), listener_(OrEmpty(std::move(listener))) {
    InitTimer();
}

LongPressGestureRecognizer::~LongPressGestureRecognizer() = default;

void LongPressGestureRecognizer::InitTimer() {
    timer_ = std::make_unique<Timer>(interval_, nullptr, 1);
    timer_->SetCurrentThreadCallback([this] { OnTick(); });
}

void LongPressGestureRecognizer::StopTimer() {
    LogDebug("Stop tick timer %s", GetDescription());
    timer_->StopRequest();  // also when it has run out: its tick may still wait in the loop
}

void LongPressGestureRecognizer::SetEventTimeInterval(int microseconds) {
    interval_ = microseconds < 0 ? LONG_PRESS_TIME : std::chrono::microseconds(microseconds);
}

bool LongPressGestureRecognizer::IsPointerPermitted(const TouchPointerEvent& event) const {
    return event.action == TouchAction::FIRST_DOWN &&
           (listener_->onLongPress || listener_->onStart || listener_->onMotion ||
            listener_->onEnd || listener_->onUp) &&
           (!listener_->onPreAccept || listener_->onPreAccept(event.localPosition));
}

void LongPressGestureRecognizer::AddTouchPointer(const TouchPointerEvent& event) {
    if (event.action == TouchAction::FIRST_DOWN) {
        HandlePrimaryPointDown(event);
    } else if (event.action == TouchAction::OTHER_DOWN) {
        HandleOtherPointDown(event);
    }
}

void LongPressGestureRecognizer::HandlePrimaryPointDown(const TouchPointerEvent& event) {
    if (!IsPointerPermitted(event)) {
        Resolve(GestureIntention::REJECT);
        return;
    }
    PrimaryGestureRecognizer::AddTouchPointer(event);
    primaryPointerId_ = event.pointerId;
    isRejectedByOther_ = false;
    const auto interval = interval_ + std::chrono::milliseconds(intervalDiffCount_++);
    dueNs_ = SteadyClock::NowNs() + std::chrono::nanoseconds(interval).count();
    timer_->SetInterval(interval);
    timer_->Start();
    LogDebug("Start tick timer %s", GetDescription());
}

void LongPressGestureRecognizer::HandleOtherPointDown(const TouchPointerEvent& event) {
    LogDebug(
        "LongPressGestureRecognizer::HandleOtherPointDown reject before initially accepting %s",
        GetDescription());
    if (!accepted_) {
        Resolve(GestureIntention::REJECT);
        StopHandlePointer(event.pointerId);
    }
}

void LongPressGestureRecognizer::HandleMotionEvent(const TouchPointerEvent& event) {
    if (!accepted_) {
        PrimaryGestureRecognizer::HandleMotionEvent(event);
        return;
    }
    LongPressInfo info = MakeInfo(event);
    info.offset = lastEvent_.position - event.position;
    lastEvent_ = event;
    Fire(listener_->onMotion, info);
}

void LongPressGestureRecognizer::HandlePrimaryPointer(const TouchPointerEvent& event) {
    lastEvent_ = event;
    if (!IsUp(event.action) && event.action != TouchAction::CANCEL) {
        LogWarn("LongPressGestureRecognizer::HandleTouchEvent discard unexpected type %d",
                static_cast<int>(event.action));
        return;
    }
    if (!accepted_) {
        primaryPointerId_ = NO_POINTER;
        Resolve(GestureIntention::REJECT);
        Reset();
    }
    CheckUp();
    StopHandleAllPointers(event.pointerId);
}

/// Each timer posts from a thread of its own, so on a busy machine a tick can overtake those that
/// were due before it. They have their turn first.
void LongPressGestureRecognizer::OnTick() {
    for (const auto& rival : GetRivalsDueBefore()) {
        if (rival->IsHandlingPrimaryPointer()) {
            rival->StopTimer();
            rival->OnExceedTime();
        }
    }
    if (IsHandlingPrimaryPointer()) {
        OnExceedTime();
    }
}

std::vector<std::shared_ptr<LongPressGestureRecognizer>>
LongPressGestureRecognizer::GetRivalsDueBefore() const {
    std::vector<std::shared_ptr<LongPressGestureRecognizer>> rivals;
    for (const auto& member : GestureStageManager::Instance().GetMembers(primaryPointerId_)) {
        auto rival = std::dynamic_pointer_cast<LongPressGestureRecognizer>(member);
        if (rival != nullptr && rival->dueNs_ < dueNs_) {
            rivals.push_back(std::move(rival));
        }
    }
    std::ranges::stable_sort(rivals, {}, &LongPressGestureRecognizer::dueNs_);
    return rivals;
}

void LongPressGestureRecognizer::OnExceedTime() {
    const bool outOfScope = IsOutOfScope(lastEvent_);
    if (!outOfScope && !isRejectedByOther_) {
        LogDebug("OnExceedTime %s", GetDescription());
        Resolve(GestureIntention::ACCEPT);
        return;
    }
    LogDebug("OnExceedTime %s is out of scope : %d, and isRejectedByOther : %d", GetDescription(),
             outOfScope, isRejectedByOther_);
    Resolve(GestureIntention::REJECT);
    Reset();
    StopHandlePointer(primaryPointerId_);
}

void LongPressGestureRecognizer::AcceptGesture(int) {
    accepted_ = true;
    Fire(listener_->onLongPress);
    CheckStart();
}

void LongPressGestureRecognizer::RejectGesture(int pointerId) {
    PrimaryGestureRecognizer::RejectGesture(pointerId);
    if (pointerId == primaryPointerId_) {
        StopTimer();
        Reset();
    }
}

void LongPressGestureRecognizer::Resolve(GestureIntention intention) {
    if (intention == GestureIntention::REJECT && accepted_) {
        LogDebug("%s Resolve rejected!", GetDescription());
        Reset();
    }
    PrimaryGestureRecognizer::Resolve(intention);
}

void LongPressGestureRecognizer::StopHandleFinalPointer(int pointerId) {
    StopTimer();
    PrimaryGestureRecognizer::StopHandleFinalPointer(pointerId);
}

void LongPressGestureRecognizer::Dispose() {
    CheckUp();
    PrimaryGestureRecognizer::Dispose();
}

void LongPressGestureRecognizer::ClearGestureListener() {
    ForgetOwner();
    *listener_ = {};
}

void LongPressGestureRecognizer::Reset() {
    started_ = false;
    accepted_ = false;
    isRejectedByOther_ = true;
    downEvent_ = {};
    lastEvent_ = {};
    startLocalPoint_ = {};
    intervalDiffCount_ = 0;
}

LongPressInfo LongPressGestureRecognizer::MakeInfo(const TouchPointerEvent& event) const {
    LongPressInfo info;
    info.globalPoint = event.position;
    info.localPoint = event.localPosition;
    info.startX = startLocalPoint_.x;
    info.startY = startLocalPoint_.y;
    info.component = GetComponent();
    return info;
}

void LongPressGestureRecognizer::CheckStart() {
    // `onLongPress` may have ended the press.
    if (!accepted_ || std::exchange(started_, true) || !listener_->onStart) {
        return;
    }
    const LongPressInfo info = MakeInfo(downEvent_);
    startLocalPoint_ = downEvent_.localPosition;
    Fire(listener_->onStart, info);
}

void LongPressGestureRecognizer::CheckUp() {
    if (!accepted_) {
        return;
    }
    const LongPressInfo info = MakeInfo(lastEvent_);
    Reset();
    Fire(listener_->onEnd, info);
    Fire(listener_->onUp);
}

}  // namespace KIVO::QOR
