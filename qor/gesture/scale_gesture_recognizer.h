#pragma once

#include "qor/gesture/gesture_listeners.h"
#include "qor/gesture/gesture_recognizer.h"
#include "qor/gesture/velocity_detector.h"

namespace KIVO::QOR {

/// One of the two fingers of a pinch. Its positions are whole pixels of the root.
class ScalePoint {
public:
    ScalePoint() = default;
    /// Copies the id and the points, but not the velocity.
    ScalePoint& operator=(const ScalePoint& other);

    /// Returns the pointer id of the finger, or GestureRecognizer::NO_POINTER if there is none.
    int GetId() const { return id_; }
    /// Starts to follow the finger that went down.
    void Begin(const TouchPointerEvent& down);
    void Clear();
    void UpdateLocation(int x, int y, int64_t timeNs);
    /// Sets the present position as the one from which the pinch is measured.
    void MarkInitLocation() { initPoint_ = currentPoint_; }

    const Vector2<double>& GetInitPoint() const { return initPoint_; }
    const Vector2<double>& GetCurrentPoint() const { return currentPoint_; }
    Velocity GetVelocity() const;

private:
    int id_ = GestureRecognizer::NO_POINTER;
    Vector2<double> initPoint_;
    Vector2<double> currentPoint_;
    VelocityDetector velocityDetector_;
};

/// Recognizes a pinch of two fingers. Their distance and angle are compared with those at the
/// moment when the second finger went down. Only moves of the second finger start and update the
/// pinch.
class ScaleGestureRecognizer : public GestureRecognizer {
public:
    ScaleGestureRecognizer(GestureOwner* owner, std::shared_ptr<OnScaleListener> listener);

    GestureType GetGestureType() const override { return GestureType::SCALE; }
    void AddTouchPointer(const TouchPointerEvent& event) override;
    void HandleTouchEvent(const TouchPointerEvent& event) override;
    void AcceptGesture(int pointerId) override;
    bool HasListener() const override;
    void ClearGestureListener() override { *listener_ = {}; }

protected:
    bool IsUnderWay() const override { return state_ == State::SCALING; }
    /// Ends the pinch without a call to the listener.
    void HandleCancel() override;

private:
    enum class State { IDLE, TRACKING, SCALING };

    /// The distance of two points, in total and on each axis, in whole pixels.
    struct Span {
        int length = 0;
        int x = 0;
        int y = 0;
    };

    static Span CalcSpan(const Vector2<double>& a, const Vector2<double>& b);

    bool HasSecondPointer() const { return second_.GetId() != NO_POINTER; }
    void HandlePointMove(const TouchPointerEvent& event);
    void HandleOtherPointUp(const TouchPointerEvent& event);
    bool HasMovedEnough() const;
    void UpdateRotation();
    ScaleInfo MakeInfo() const;
    void ReportStart();
    void ReportUpdate();
    /// If the pinch has started, ends it and tells the listener.
    void EndPinch();

    State state_ = State::IDLE;
    float centreSlop_;  // how far the centre of both fingers can move before the pinch starts
    ScalePoint first_;
    ScalePoint second_;
    Span initialSpan_;
    double rotation_ = 0;  // degrees since the second finger went down
    const std::shared_ptr<OnScaleListener> listener_;
};

}  // namespace KIVO::QOR
