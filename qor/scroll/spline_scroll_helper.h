#pragma once

#include <cstdint>

namespace KIVO::QOR {

/// One axis of a ScrollHelper: a fling along a spline, or a scroll of a given duration. Positions
/// are pixels, velocities pixels per second, times milliseconds.
class SplineScrollHelper {
public:
    virtual ~SplineScrollHelper() = default;

    /// How far and how long a fling goes, in either direction. A slow one does not move at all.
    double GetFlingDistance(int velocity) const;
    int GetFlingDurationInMs(int velocity) const;
    /// The speed of the fling that goes this far.
    double GetFlingVelocity(double distance) const;

    /// The limits hold for the final position alone: way and duration are those of the whole fling,
    /// so the current position may pass them. Owners that move by its steps rely on that; one that
    /// shows the position itself has to clamp it.
    void Fling(int start, int velocity, int min, int max);
    /// Brings a fling up to now. False, and nothing changed, once it is over.
    bool Update();

    void StartScroll(int start, int distance, int duration);
    /// Moves to this share of the distance, or finishes when the time is up.
    void UpdateScroll(float fraction);

    /// Jumps to the final position.
    void Finish();
    /// Moves start, current and final position, after the content was moved by `offset`.
    void Shift(int offset);

    /// For a model that takes the place of the spline.
    void FlingPhysical(int duration, float finalPosition);
    void UpdatePhysical(float position, float velocity);
    void FinishAt(float position);

    bool IsFinished() const { return finished_; }
    int GetStart() const { return start_; }
    int GetCurrent() const { return current_; }
    int GetFinal() const { return final_; }
    int GetDistance() const;
    /// Signed, and not cut by the limits of the fling.
    int GetSplineDistance() const { return splineDistance_; }
    int GetCurrentVelocity() const { return currentVelocity_; }
    int GetInitialVelocity() const { return initialVelocity_; }
    int GetDuration() const { return duration_; }
    int64_t GetElapsed() const;
    /// The duration is not 0. Above 1 when the time is up.
    float GetElapsedShare() const;

    float GetFriction() const { return friction_; }
    /// For the flings to come.
    void SetFriction(float friction) { friction_ = friction; }

private:
    float friction_ = 0.05f;
    int64_t startTime_ = 0;
    int current_ = 0;
    int start_ = 0;
    int final_ = 0;
    int duration_ = 0;
    int splineDuration_ = 0;
    int splineDistance_ = 0;
    int currentVelocity_ = 0;
    int initialVelocity_ = 0;
    bool finished_ = true;
};

}  // namespace KIVO::QOR
