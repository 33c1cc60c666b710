#include "qor/gesture/drag_gesture_recognizer.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

#include "base/logger.h"
#include "base/numbers.h"
#include "qor/gesture/gesture_pointer.h"

namespace KIVO::QOR {

namespace {

constexpr float DRAG_SLOP_VP = 8;
constexpr float SHORT_DRAG_SLOP_VP = 4;
constexpr float SLOPS_IN_ANY_DIRECTION = 3;  // for a path that is not close to the drag's axis
constexpr float MAX_FLING_VP_PER_SECOND = 8000;
/// When a drag starts, the content has not followed the moves before. It catches up by at most this
/// many pixels on each axis, at each further move.
constexpr double MAX_CATCH_UP_STEP = 1;
/// Nested components measure the same path, each with its own transform. The results may differ by
/// this many pixels, which must not decide which component is dragged.
constexpr double ROUNDING_TOLERANCE = 0.01;

constexpr float RADIANS_PER_DEGREE = std::numbers::pi_v<float> / 180;

Vector2<double> GetLocalPoint(const TouchPointerEvent& event) {
    return {event.localPosition.x, event.localPosition.y};
}

}  // namespace

BaseDragGestureRecognizer::BaseDragGestureRecognizer(GestureOwner* owner,
                                                     std::shared_ptr<OnDragListener> listener)
    : GestureRecognizer(owner), listener_(OrEmpty(std::move(listener))) {}

bool BaseDragGestureRecognizer::HasListener() const {
    return listener_->onDown || listener_->onStart || listener_->onUpdate || listener_->onEnd ||
           listener_->onCancel;
}

bool BaseDragGestureRecognizer::IsPointerPermitted(const TouchPointerEvent& event) const {
    if (!HasListener()) {
        return false;
    }
    if (!TouchEvent::IsValidPointerId(event.pointerId)) {
        LogWarn("BaseDragGestureRecognizer::IsPointerPermitted unexpected point %d",
                event.pointerId);
        return false;
    }
    return true;
}

GestureType BaseDragGestureRecognizer::GetTypeOnScreen() const {
    const GestureType type = GetGestureType();
    // The direction of the screen's horizontal axis, measured along the owner's own axes.
    const Vector2<float> screenAxis = UndoRotation({1, 0}) - UndoRotation({0, 0});
    if (type == GestureType::HORZ_VERT_DRAG || std::fabs(screenAxis.x) >= std::fabs(screenAxis.y)) {
        return type;
    }
    // The owner lies on its side.
    return type == GestureType::VERTICAL_DRAG ? GestureType::HORIZONTAL_DRAG
                                              : GestureType::VERTICAL_DRAG;
}

void BaseDragGestureRecognizer::ClearGestureListener() {
    OnDragListener cleared;
    cleared.onPreAccept = listener_->onPreAccept;
    *listener_ = std::move(cleared);
}

// Fingers. ----------------------------------------------------------------------------------------

void BaseDragGestureRecognizer::AddTouchPointer(const TouchPointerEvent& event) {
    if (!IsPointerPermitted(event)) {
        return;
    }
    if (state_ != State::IDLE) {
        HandleOtherPointDown(ProcessRotation(event));
    } else if (event.action == TouchAction::FIRST_DOWN) {
        HandlePrimaryPointDown(ProcessRotation(event));
    }
}

void BaseDragGestureRecognizer::HandleTouchEvent(const TouchPointerEvent& event) {
    switch (event.action) {
        case TouchAction::MOVE:
            HandlePointMoveEvent(ProcessRotation(event));
            break;
        case TouchAction::OTHER_UP:
            pointerSlots_[event.pointerId] = event.position;  // RemovePointer reads it
            if (!RemovePointer(event.pointerId)) {
                HandleEnd();  // the fingers that are still down do not take part in this drag
            }
            break;
        case TouchAction::LAST_UP:
            HandlePointMoveEvent(ProcessRotation(event));
            HandleEnd();
            break;
        default:
            LogWarn("HandleTouchEvent discard unexpected type %d", static_cast<int>(event.action));
    }
}

TouchPointerEvent BaseDragGestureRecognizer::ProcessRotation(const TouchPointerEvent& event) const {
    TouchPointerEvent unrotated = event;
    unrotated.localPosition = UndoRotation(event.localPosition);
    return unrotated;
}

Vector2<float> BaseDragGestureRecognizer::UndoRotation(const Vector2<float>& point) const {
    if (mapPoint_) {
        return mapPoint_(point);
    }
    return GetOwner() != nullptr ? GetOwner()->UndoRotation(point) : point;
}

void BaseDragGestureRecognizer::HandlePrimaryPointDown(const TouchPointerEvent& event) {
    const bool shortSlop = GetOwner() != nullptr && GetOwner()->HasShortDragSlop();
    dragSlop_ = vp2px(shortSlop ? SHORT_DRAG_SLOP_VP : DRAG_SLOP_VP);
    const Point point = GetLocalPoint(event);
    LogDebug("%s HandlePrimaryPointDown (%f,%f) %d", GetDescription(), point.x, point.y,
             static_cast<int>(state_));
    Begin(event.pointerId);
    state_ = State::MEASURING;
    currentPointerId_ = event.pointerId;
    pointerSlots_[event.pointerId] = event.position;
    startPoint_ = lastPoint_ = point;
    primaryTotal_ = orthogonalTotal_ = 0;
    totalOffset_ = catchUp_ = pointerShift_ = {};
    velocityDetector_.Clear();
    velocityDetector_.Add(TruncToInt(point.x), TruncToInt(point.y), event.time);

    DragInfo info;
    info.downPoint = point;
    CallListener(listener_->onDown, info);
}

void BaseDragGestureRecognizer::HandleOtherPointDown(const TouchPointerEvent& event) {
    if (state_ == State::MEASURING) {
        LogDebug("HandleOtherPointDown reject before initially accepting %s", GetDescription());
        CancelDrag();
        return;
    }
    Join(event.pointerId);
    pointerSlots_[event.pointerId] = event.position;
    SwitchToPointer(event.pointerId, *pointerSlots_[currentPointerId_]);
}

bool BaseDragGestureRecognizer::RemovePointer(int pointerId) {
    const auto lastPosition = std::exchange(pointerSlots_[pointerId], std::nullopt);
    const auto remaining =
        std::ranges::find_if(pointerSlots_, [](const auto& slot) { return slot.has_value(); });
    if (remaining == pointerSlots_.end()) {
        return false;
    }
    if (pointerId == currentPointerId_ && lastPosition) {
        SwitchToPointer(static_cast<int>(remaining - pointerSlots_.begin()), *lastPosition);
    }
    return true;
}

void BaseDragGestureRecognizer::SwitchToPointer(int pointerId, const Vector2<float>& previous) {
    const Vector2<float> offset = UndoRotation(*pointerSlots_[pointerId]) - UndoRotation(previous);
    pointerShift_ += Point(offset.x, offset.y);
    currentPointerId_ = pointerId;
}

// Moves. ------------------------------------------------------------------------------------------

void BaseDragGestureRecognizer::HandlePointMoveEvent(const TouchPointerEvent& event) {
    pointerSlots_[event.pointerId] = event.position;
    if (event.pointerId != currentPointerId_) {
        return;
    }
    const Point point = GetLocalPoint(event) - pointerShift_;
    velocityDetector_.Add(TruncToInt(point.x), TruncToInt(point.y), event.time);
    if (state_ == State::MEASURING) {
        Measure(point);
    } else if (state_ == State::DRAGGING) {
        Follow(event, point);
    }
}

void BaseDragGestureRecognizer::Measure(const Point& point) {
    const Point offset = GetOffsetOfPoint(point);
    const double length = std::hypot(offset.x, offset.y);
    const bool leadsForwards = GetPrimaryValueFromOffset(offset) > 0;  // false without an axis
    const double step = leadsForwards ? length : -length;
    primaryTotal_ += step;
    MeasureFromStart(point);

    const bool accept = ShouldAcceptCurrentGesture();
    if (!accept && thresholdPassed_) {
        // The listener has refused the drag. The measurement begins anew with this move.
        startPoint_ = lastPoint_;
        primaryTotal_ = step;
        MeasureFromStart(point);
    }
    lastPoint_ = point;

    // The listener may have cancelled the drag when it was asked.
    if (accept && state_ == State::MEASURING) {
        catchUp_ = totalOffset_ - offset;  // the moves before this one
        // Another drag under the finger may have a higher priority. That drag then claims the
        // finger itself.
        const auto pointer = FindPointer(currentPointerId_);
        if (pointer != nullptr && pointer->ChooseDrag(*this).get() == this) {
            Claim();
        }
    }
}

void BaseDragGestureRecognizer::MeasureFromStart(const Point& point) {
    totalOffset_ = point - startPoint_;
    orthogonalTotal_ = GetOrthogonalTotalMoved(point);
}

bool BaseDragGestureRecognizer::ShouldAcceptAlongAxis(DragDirection backwards,
                                                      DragDirection forwards) {
    const auto along = static_cast<float>(std::fabs(primaryTotal_));
    const auto across = static_cast<float>(std::fabs(orthogonalTotal_));
    // The path is near the axis if the angle between them is at most `acceptAngle_`.
    const bool nearAxis = along >= std::tan((90 - acceptAngle_) * RADIANS_PER_DEGREE) * across;
    thresholdPassed_ =
        along + ROUNDING_TOLERANCE >= (nearAxis ? 1 : SLOPS_IN_ANY_DIRECTION) * dragSlop_;
    return thresholdPassed_ && IsAllowedByListener(primaryTotal_ < 0 ? backwards : forwards);
}

bool HorzVertDragGestureRecognizer::ShouldAcceptCurrentGesture() {
    // Unlike a drag along an axis, this one has no shorter slop on a watch: callers may rely on it.
    thresholdPassed_ = std::fabs(primaryTotal_) + ROUNDING_TOLERANCE >= GetTouchSlop();
    return thresholdPassed_ &&
           IsAllowedByListener(GetDragDirection(totalOffset_.x, totalOffset_.y));
}

bool BaseDragGestureRecognizer::IsAllowedByListener(DragDirection direction) const {
    return !listener_->onPreAccept || CallIfSet(listener_->onPreAccept, direction);
}

void BaseDragGestureRecognizer::Follow(const TouchPointerEvent& event, const Point& point) {
    const auto pointer = FindPointer(event.pointerId);
    // Another drag takes over if its priority has become higher, but not when the finger is lifted.
    if (pointer != nullptr && event.action == TouchAction::MOVE) {
        const std::shared_ptr<GestureRecognizer> winner = pointer->ChooseDrag(*this);
        if (winner != nullptr && winner.get() != this) {
            pointer->HandOver(event, *this, *winner);
            return;
        }
    }
    Point offset = GetOffsetOfPoint(point);
    DragInfo info;
    info.updatePoint = Compensate(point, offset);  // also adds to `offset`
    info.deltaX = offset.x;
    info.deltaY = offset.y;
    lastPoint_ = point;
    CallListener(listener_->onUpdate, info);
}

Vector2<double> BaseDragGestureRecognizer::Compensate(const Point& point, Point& offset) {
    const Point step(std::clamp(catchUp_.x, -MAX_CATCH_UP_STEP, MAX_CATCH_UP_STEP),
                     std::clamp(catchUp_.y, -MAX_CATCH_UP_STEP, MAX_CATCH_UP_STEP));
    catchUp_ -= step;
    offset += step;
    return point - catchUp_;
}

// Start and end. ----------------------------------------------------------------------------------

void BaseDragGestureRecognizer::AcceptGesture(int) {
    if (state_ != State::MEASURING) {
        return;
    }
    state_ = State::DRAGGING;
    DragInfo info;
    info.startPoint = startPoint_;
    CallListener(listener_->onStart, info);
}

/// Cancels the drag, unless it goes on with another finger.
void BaseDragGestureRecognizer::RejectGesture(int pointerId) {
    // An idle recognizer, such as a muted one, leaves all fingers.
    if (state_ == State::IDLE || !RemovePointer(pointerId)) {
        CancelDrag();
    }
}

BaseDragGestureRecognizer::State BaseDragGestureRecognizer::Reset() {
    pointerSlots_ = {};
    return std::exchange(state_, State::IDLE);
}

void BaseDragGestureRecognizer::HandleEnd() {
    if (state_ != State::DRAGGING) {
        CancelDrag();
        return;
    }
    Reset();
    DragInfo info;
    info.updatePoint = lastPoint_;
    info.velocity = GetFlingVelocity();
    CallListener(listener_->onEnd, info);
}

void BaseDragGestureRecognizer::CancelDrag() {
    if (state_ == State::MEASURING) {
        Reset();
        // `wasCancelled` stays false: the gesture has ended without becoming a drag.
        CallListener(listener_->onCancel, DragInfo());
    }
    Cancel();  // calls HandleCancel, which ends a running drag
}

void BaseDragGestureRecognizer::HandleCancel() {
    const State state = Reset();
    DragInfo info;
    info.wasCancelled = true;
    if (state == State::DRAGGING) {
        info.updatePoint = lastPoint_;
        CallListener(listener_->onEnd, info);
    } else if (state == State::MEASURING) {
        CallListener(listener_->onCancel, info);
    }
}

Velocity BaseDragGestureRecognizer::GetFlingVelocity() const {
    // A limit for std::clamp must not be negative, whatever density the owner reports.
    const double limit = std::fabs(std::trunc(vp2px(MAX_FLING_VP_PER_SECOND)));
    const Vector2<int> velocity = velocityDetector_.GetFlingVelocity();
    return {std::clamp<double>(velocity.x, -limit, limit),
            std::clamp<double>(velocity.y, -limit, limit)};
}

}  // namespace KIVO::QOR
