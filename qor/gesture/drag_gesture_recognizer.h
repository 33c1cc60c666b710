#pragma once

#include <array>
#include <functional>
#include <optional>
#include <utility>

#include "qor/gesture/gesture_listeners.h"
#include "qor/gesture/gesture_recognizer.h"
#include "qor/gesture/velocity_detector.h"

namespace KIVO::QOR {

/// A finger that moves. The first drag to pass its threshold fixes the type of the gesture; of the
/// drags of that type under the pointer, the one with the highest priority gets it. A second finger
/// ends a drag that has not started; one that has follows the newest.
class BaseDragGestureRecognizer : public GestureRecognizer {
public:
    static constexpr float DEFAULT_ACCEPT_ANGLE = 26.57f;

    /// Without a listener it joins nothing.
    BaseDragGestureRecognizer(GestureOwner* owner, std::shared_ptr<OnDragListener> listener);

    /// How far from its axis a drag may head and still start at its slop.
    void SetDragAcceptAngle(float degrees) { acceptAngle_ = degrees; }
    /// Where it sees a local point, in place of asking the owner.
    void SetPointMapping(std::function<Vector2<float>(const Vector2<float>&)> mapping) {
        mapPoint_ = std::move(mapping);
    }
    /// A pointer with a valid id, while somebody listens.
    bool IsPointerPermitted(const TouchPointerEvent& event) const;

    GestureType GetTypeOnScreen() const override;
    void AddTouchPointer(const TouchPointerEvent& event) override;
    void HandleTouchEvent(const TouchPointerEvent& event) override;
    void AcceptGesture(int pointerId) override;
    void RejectGesture(int pointerId) override;
    bool HasListener() const override;
    bool IsUnderWay() const override { return state_ == State::DRAGGING; }
    /// Leaves `onPreAccept`.
    void ClearGestureListener() override;

protected:
    using Point = Vector2<double>;

    /// The way from the last point, as far as this kind of drag counts it.
    virtual Point GetOffsetOfPoint(const Point& point) const = 0;
    /// The way from the start point across the drag's axis.
    virtual double GetOrthogonalTotalMoved(const Point& point) const = 0;
    /// The part along the drag's axis.
    virtual double GetPrimaryValueFromOffset(const Point& offset) const = 0;
    /// Asked at each move until the drag starts.
    virtual bool ShouldAcceptCurrentGesture() = 0;
    virtual void HandlePointMoveEvent(const TouchPointerEvent& event);
    void HandleCancel() override;

    /// `a - b` on both axes, or on one.
    static Point GetOffsetXY(const Point& a, const Point& b) { return {a.x - b.x, a.y - b.y}; }
    static Point GetOffsetX(const Point& a, const Point& b) { return {a.x - b.x, 0}; }
    static Point GetOffsetY(const Point& a, const Point& b) { return {0, a.y - b.y}; }

    /// The test of a drag along one axis: the slop close to the axis, or three times the slop in
    /// any direction; then the listener's consent.
    bool ShouldAcceptAlongAxis(DragDirection backwards, DragDirection forwards);
    bool AskListener(DragDirection direction) const;

    // The measurement before the start:
    double primaryTotal_ = 0;  ///< The sum of the steps, each signed by its direction on the axis.
    Point totalOffset_;
    Point startPoint_;
    Point lastPoint_;
    /// The way was long enough at the last test. If the drag did not start, it measures anew.
    bool thresholdPassed_ = false;

private:
    enum class State { IDLE, MEASURING, DRAGGING };

    TouchPointerEvent ProcessRotation(const TouchPointerEvent& event) const;
    /// A local point, so that it moves along the owner's own axes.
    Vector2<float> TurnBack(const Vector2<float>& point) const;
    void HandlePrimaryPointDown(const TouchPointerEvent& event);
    void HandleOtherPointDown(const TouchPointerEvent& event);
    /// Another finger drives the drag from now on. False when there is none.
    bool LetGoOf(int pointerId);
    /// Goes on with that finger from where the drag is. `previous` is where the last one was.
    void FollowInstead(int pointerId, const Vector2<float>& previous);
    void Measure(const Point& point);
    void MeasureFromStart(const Point& point);
    void Follow(const TouchPointerEvent& event, const Point& point);
    Point Compensate(const Point& point, Point& offset);
    /// The last finger is up.
    void HandleEnd();
    /// It has not started, or has lost its last finger to another drag.
    void GiveUp();
    State Reset();
    Velocity GetFlingVelocity() const;

    float dragSlop_ = 0;
    float acceptAngle_ = DEFAULT_ACCEPT_ANGLE;
    double orthogonalTotal_ = 0;
    Point catchUp_;       // the way made before the start that updates have yet to deliver
    Point pointerShift_;  // from the dragged point to the finger that drives it
    const std::shared_ptr<OnDragListener> listener_;
    std::function<Vector2<float>(const Vector2<float>&)> mapPoint_;
    State state_ = State::IDLE;
    int currentPointerId_ = NO_POINTER;
    VelocityDetector velocityDetector_;
    /// The fingers, by id, on the screen: local points of two moments may count from two places.
    std::array<std::optional<Vector2<float>>, TouchEvent::MAX_POINTERS> pointerSlots_;
};

/// In any direction. Its steps all count as negative, so `primaryTotal_` is minus the path.
class HorzVertDragGestureRecognizer : public BaseDragGestureRecognizer {
public:
    using BaseDragGestureRecognizer::BaseDragGestureRecognizer;

    GestureType GetGestureType() const override { return GestureType::HORZ_VERT_DRAG; }

protected:
    Point GetOffsetOfPoint(const Point& point) const override {
        return GetOffsetXY(point, lastPoint_);
    }
    double GetOrthogonalTotalMoved(const Point&) const override { return 0; }
    double GetPrimaryValueFromOffset(const Point&) const override { return 0; }
    bool ShouldAcceptCurrentGesture() override;
};

class HorizontalDragGestureRecognizer : public BaseDragGestureRecognizer {
public:
    using BaseDragGestureRecognizer::BaseDragGestureRecognizer;

    GestureType GetGestureType() const override { return GestureType::HORIZONTAL_DRAG; }

protected:
    Point GetOffsetOfPoint(const Point& point) const override {
        return GetOffsetX(point, lastPoint_);
    }
    double GetOrthogonalTotalMoved(const Point& point) const override {
        return point.y - startPoint_.y;
    }
    double GetPrimaryValueFromOffset(const Point& offset) const override { return offset.x; }
    bool ShouldAcceptCurrentGesture() override {
        return ShouldAcceptAlongAxis(DragDirection::LEFT, DragDirection::RIGHT);
    }
};

class VerticalDragGestureRecognizer : public BaseDragGestureRecognizer {
public:
    using BaseDragGestureRecognizer::BaseDragGestureRecognizer;

    GestureType GetGestureType() const override { return GestureType::VERTICAL_DRAG; }

protected:
    Point GetOffsetOfPoint(const Point& point) const override {
        return GetOffsetY(point, lastPoint_);
    }
    double GetOrthogonalTotalMoved(const Point& point) const override {
        return point.x - startPoint_.x;
    }
    double GetPrimaryValueFromOffset(const Point& offset) const override { return offset.y; }
    bool ShouldAcceptCurrentGesture() override {
        return ShouldAcceptAlongAxis(DragDirection::UP, DragDirection::DOWN);
    }
};

}  // namespace KIVO::QOR
