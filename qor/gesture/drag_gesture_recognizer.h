#pragma once

#include <array>
#include <functional>
#include <optional>
#include <utility>

#include "qor/gesture/gesture_listeners.h"
#include "qor/gesture/gesture_recognizer.h"
#include "qor/gesture/velocity_detector.h"

namespace KIVO::QOR {

/// Recognizes a finger that moves along an axis, or in any direction.
///
/// 1. The finger goes down, and Measure checks each move: has the finger passed the slop, the
///    distance after which a drag starts, and does the listener allow the drag?
/// 2. The first drag for which both are true decides which type of drag gets the finger. Among the
///    drags of that type, the one with the highest priority wins.
/// 3. AcceptGesture starts the winner, and Follow reports its moves until HandleEnd.
///
/// A second finger cancels a drag that has not started. A drag that has started follows the newest
/// finger: the dragged point does not jump to that finger, but moves along with it.
class BaseDragGestureRecognizer : public GestureRecognizer {
public:
    static constexpr float DEFAULT_ACCEPT_ANGLE = 26.57f;  // degrees: 1 pixel across for 2 along

    /// `listener` may be null. Then the recognizer ignores all fingers.
    BaseDragGestureRecognizer(GestureOwner* owner, std::shared_ptr<OnDragListener> listener);

    /// Sets the greatest angle between the finger's path and the drag's axis at which the drag
    /// starts after the slop. At a greater angle it takes three times the slop.
    void SetDragAcceptAngle(float degrees) { acceptAngle_ = degrees; }
    /// Sets a function that maps a local point to the axes along which the drag is measured. By
    /// default, these are the owner's own axes, which turn with it when it is rotated.
    void SetPointMapping(std::function<Vector2<float>(const Vector2<float>&)> mapping) {
        mapPoint_ = std::move(mapping);
    }
    /// Returns whether the pointer's id is valid and there is a listener.
    bool IsPointerPermitted(const TouchPointerEvent& event) const;

    GestureType GetTypeOnScreen() const override;
    void AddTouchPointer(const TouchPointerEvent& event) override;
    void HandleTouchEvent(const TouchPointerEvent& event) override;
    void AcceptGesture(int pointerId) override;
    void RejectGesture(int pointerId) override;
    bool HasListener() const override;
    bool IsUnderWay() const override { return state_ == State::DRAGGING; }
    /// Empties the listener, except for `onPreAccept`.
    void ClearGestureListener() override;

protected:
    using Point = Vector2<double>;

    /// Returns the offset from the last point. A drag along one axis has 0 on the other axis.
    virtual Point GetOffsetOfPoint(const Point& point) const = 0;
    /// Returns the distance from the start point across the drag's axis.
    virtual double GetOrthogonalTotalMoved(const Point& point) const = 0;
    /// Returns the coordinate of `offset` along the drag's axis, or 0 for a drag in any direction.
    virtual double GetPrimaryValueFromOffset(const Point& offset) const = 0;
    /// Called at each move until the drag starts. Returns whether it may start now, and sets
    /// `thresholdPassed_`.
    virtual bool ShouldAcceptCurrentGesture() = 0;
    virtual void HandlePointMoveEvent(const TouchPointerEvent& event);
    void HandleCancel() override;

    // The difference `a - b`, on both axes or only on one.
    static Point GetOffsetXY(const Point& a, const Point& b) { return {a.x - b.x, a.y - b.y}; }
    static Point GetOffsetX(const Point& a, const Point& b) { return {a.x - b.x, 0}; }
    static Point GetOffsetY(const Point& a, const Point& b) { return {0, a.y - b.y}; }

    /// Returns whether a drag along one axis may start: the finger has passed the slop close to the
    /// axis, or three times the slop in any direction, and the listener allows the drag.
    bool ShouldAcceptAlongAxis(DragDirection backwards, DragDirection forwards);
    bool IsAllowedByListener(DragDirection direction) const;

    // The measurement before the start:
    /// The path along the axis: the sum of the steps, each signed by its direction.
    double primaryTotal_ = 0;
    Point totalOffset_;  ///< From the start point to the finger.
    Point startPoint_;
    Point lastPoint_;
    /// Whether the finger had moved far enough at the last move. If the drag did not start then,
    /// the listener refused it, and the measurement begins anew.
    bool thresholdPassed_ = false;

private:
    enum class State { IDLE, MEASURING, DRAGGING };

    /// Returns the event with its local point mapped by UndoRotation.
    TouchPointerEvent ProcessRotation(const TouchPointerEvent& event) const;
    /// Maps a point to the owner's own axes, which may be rotated on the screen.
    Vector2<float> UndoRotation(const Vector2<float>& point) const;
    void HandlePrimaryPointDown(const TouchPointerEvent& event);
    void HandleOtherPointDown(const TouchPointerEvent& event);
    /// Forgets a finger. If the drag followed it, the drag follows another one. Returns false if
    /// none is left.
    bool RemovePointer(int pointerId);
    /// Makes the drag follow this finger, without a jump. `previous` is the last position of the
    /// finger that the drag has followed until now.
    void SwitchToPointer(int pointerId, const Vector2<float>& previous);
    void Measure(const Point& point);
    /// Sets `totalOffset_` and `orthogonalTotal_`.
    void MeasureFromStart(const Point& point);
    void Follow(const TouchPointerEvent& event, const Point& point);
    /// Makes up for the moves before the start, step by step, so that the content does not jump.
    /// Takes at most one pixel on each axis from `catchUp_` and adds it to `offset`. Returns
    /// `point` minus what is left in `catchUp_`.
    Point Compensate(const Point& point, Point& offset);
    /// Called when the last finger of the drag is lifted.
    void HandleEnd();
    /// Ends the gesture without a fling: it has not become a drag, or has lost its last finger to
    /// another gesture.
    void CancelDrag();
    /// Forgets all fingers. Returns the state in which the drag was.
    State Reset();
    Velocity GetFlingVelocity() const;

    float dragSlop_ = 0;
    float acceptAngle_ = DEFAULT_ACCEPT_ANGLE;
    double orthogonalTotal_ = 0;
    Point catchUp_;       // moves from before the start that the updates still have to make up for
    Point pointerShift_;  // distance from the dragged point to the followed finger
    const std::shared_ptr<OnDragListener> listener_;
    std::function<Vector2<float>(const Vector2<float>&)> mapPoint_;
    State state_ = State::IDLE;
    int currentPointerId_ = NO_POINTER;
    VelocityDetector velocityDetector_;
    /// Where each finger is on the screen, by its id. Local points would not do: the owner may move
    /// between two events.
    std::array<std::optional<Vector2<float>>, TouchEvent::MAX_POINTERS> pointerSlots_;
};

/// A drag in any direction. Each step counts as one backwards: `primaryTotal_` is minus the length
/// of the finger's path.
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
