#include "qor/gesture/scale_gesture_recognizer.h"

#include <cmath>
#include <numbers>
#include <utility>

#include "base/numbers.h"

namespace KIVO::QOR {

namespace {

constexpr float CENTRE_SLOP_VP = 8;

double GetLength(const Vector2<double>& vector) {
    return std::sqrt(vector.x * vector.x + vector.y * vector.y);
}

double GetAngle(const Vector2<double>& vector) {
    return std::atan2(vector.y, vector.x);
}

/// Returns 1 if the initial distance was 0.
double GetRatio(int current, int initial) {
    return initial < 1 ? 1.0 : static_cast<double>(current) / initial;
}

void MoveTo(ScalePoint& point, const TouchPointerEvent& event) {
    point.UpdateLocation(TruncToInt(event.position.x), TruncToInt(event.position.y), event.time);
}

}  // namespace

ScalePoint& ScalePoint::operator=(const ScalePoint& other) {
    id_ = other.id_;
    initPoint_ = other.initPoint_;
    currentPoint_ = other.currentPoint_;
    velocityDetector_.Clear();
    return *this;
}

void ScalePoint::Begin(const TouchPointerEvent& down) {
    Clear();
    id_ = down.pointerId;
    MoveTo(*this, down);
}

void ScalePoint::Clear() {
    id_ = GestureRecognizer::NO_POINTER;
    initPoint_ = {};
    currentPoint_ = {};
    velocityDetector_.Clear();
}

void ScalePoint::UpdateLocation(int x, int y, int64_t timeNs) {
    currentPoint_ = Vector2<double>(x, y);
    velocityDetector_.Add(x, y, timeNs);
}

Velocity ScalePoint::GetVelocity() const {
    const Vector2<int> velocity = velocityDetector_.Get();
    return Velocity(velocity.x, velocity.y);
}

ScaleGestureRecognizer::ScaleGestureRecognizer(GestureOwner* owner,
                                               std::shared_ptr<OnScaleListener> listener)
    : GestureRecognizer(owner),
      centreSlop_(vp2px(CENTRE_SLOP_VP)),
      listener_(OrEmpty(std::move(listener))) {}

ScaleGestureRecognizer::Span ScaleGestureRecognizer::CalcSpan(const Vector2<double>& a,
                                                              const Vector2<double>& b) {
    const Vector2<double> line = a - b;
    return {TruncToInt(GetLength(line)), TruncToInt(std::fabs(line.x)),
            TruncToInt(std::fabs(line.y))};
}

bool ScaleGestureRecognizer::HasListener() const {
    return listener_->onStart || listener_->onUpdate || listener_->onEnd;
}

void ScaleGestureRecognizer::AddTouchPointer(const TouchPointerEvent& event) {
    if (!HasListener()) {
        return;
    }
    if (event.action == TouchAction::FIRST_DOWN && state_ == State::IDLE) {
        centreSlop_ = vp2px(CENTRE_SLOP_VP);  // the density may have changed
        Begin(event.pointerId);
        state_ = State::TRACKING;
        first_.Begin(event);
    } else if (event.action == TouchAction::OTHER_DOWN && state_ == State::TRACKING &&
               !HasSecondPointer()) {
        Join(event.pointerId);
        second_.Begin(event);
        first_.MarkInitLocation();
        second_.MarkInitLocation();
        initialSpan_ = CalcSpan(first_.GetInitPoint(), second_.GetInitPoint());
    }
}

void ScaleGestureRecognizer::HandleTouchEvent(const TouchPointerEvent& event) {
    if (event.action == TouchAction::MOVE) {
        HandlePointMove(event);
    } else if (event.action == TouchAction::OTHER_UP && HasSecondPointer()) {
        HandleOtherPointUp(event);
    } else {
        Cancel();  // the last finger of the recognizer went up
    }
}

void ScaleGestureRecognizer::HandlePointMove(const TouchPointerEvent& event) {
    // Each move of the touch brings an event for both fingers. So only the event of the second one
    // updates the pinch.
    if (event.pointerId == first_.GetId()) {
        MoveTo(first_, event);
        return;
    }
    if (event.pointerId != second_.GetId()) {
        return;
    }
    MoveTo(second_, event);
    if (state_ == State::SCALING) {
        ReportUpdate();
    } else if (HasMovedEnough()) {
        rotation_ = 0;
        Claim();
    }
}

bool ScaleGestureRecognizer::HasMovedEnough() const {
    const Vector2<double> firstOffset = first_.GetCurrentPoint() - first_.GetInitPoint();
    const Vector2<double> secondOffset = second_.GetCurrentPoint() - second_.GetInitPoint();
    const double centreDistance = GetLength(firstOffset + secondOffset) / 2;
    // Both slops are 8 vp. They differ if the density has changed since the recognizer was created:
    // GetTouchSlop() keeps the old one.
    return centreDistance > centreSlop_ || GetLength(firstOffset) > GetTouchSlop() ||
           GetLength(secondOffset) > GetTouchSlop();
}

/// The finger that stays down may begin another pinch.
void ScaleGestureRecognizer::HandleOtherPointUp(const TouchPointerEvent& event) {
    EndPinch();
    if (event.pointerId == first_.GetId()) {
        first_ = second_;  // without the velocity
    }
    second_.Clear();
    Leave(event.pointerId);
}

void ScaleGestureRecognizer::AcceptGesture(int) {
    if (state_ == State::TRACKING && HasSecondPointer()) {
        state_ = State::SCALING;
        ReportStart();
    }
}

void ScaleGestureRecognizer::HandleCancel() {
    first_.Clear();
    second_.Clear();
    state_ = State::IDLE;
}

ScaleInfo ScaleGestureRecognizer::MakeInfo() const {
    ScaleInfo info;
    info.firstPoint = first_.GetCurrentPoint();
    info.secondPoint = second_.GetCurrentPoint();
    return info;
}

void ScaleGestureRecognizer::ReportStart() {
    CallListener(listener_->onStart, MakeInfo());
}

void ScaleGestureRecognizer::ReportUpdate() {
    UpdateRotation();
    const Span span = CalcSpan(first_.GetCurrentPoint(), second_.GetCurrentPoint());
    ScaleInfo info = MakeInfo();
    info.scale = GetRatio(span.length, initialSpan_.length);
    info.scaleX = GetRatio(span.x, initialSpan_.x);
    info.scaleY = GetRatio(span.y, initialSpan_.y);
    info.rotation = rotation_;
    CallListener(listener_->onUpdate, info);
}

void ScaleGestureRecognizer::UpdateRotation() {
    const double radians = GetAngle(first_.GetCurrentPoint() - second_.GetCurrentPoint()) -
                           GetAngle(first_.GetInitPoint() - second_.GetInitPoint());
    double degrees = radians * 180 / std::numbers::pi_v<float>;
    if (std::fabs(degrees - rotation_) > 180) {  // the angle has jumped between -180 and 180
        degrees += degrees > rotation_ ? -360 : 360;
    }
    rotation_ = degrees;
}

void ScaleGestureRecognizer::EndPinch() {
    if (state_ != State::SCALING) {
        return;
    }
    state_ = State::TRACKING;
    ScaleInfo info;
    info.firstVelocity = first_.GetVelocity();
    info.secondVelocity = second_.GetVelocity();
    CallListener(listener_->onEnd, info);
}

}  // namespace KIVO::QOR
