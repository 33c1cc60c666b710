#pragma once

#include <cstdint>

namespace KIVO::QOR {

/// One axis of a ScrollHelper: a fling along a spline, or a scroll of a given duration. Positions
/// are pixels, velocities pixels per second, times milliseconds.
class SplineScrollHelper {
public:
    virtual ~SplineScrollHelper() = default;

    // Distance and duration of a fling do not depend on its direction. Both are 0 if it is too slow
    // to move.

    double GetFlingDistance(int velocity) const;
    int GetFlingDurationInMs(int velocity) const;
    /// Returns the speed of a fling that goes this far.
    double GetFlingVelocity(double distance) const;

    /// Starts a fling. `min` and `max` limit only the final position. The duration and the
    /// positions on the way are those of the unlimited fling, so the current position may lie
    /// outside. Some owners rely on that: they only use the distance from frame to frame. An owner
    /// that shows the position itself has to clamp it.
    void Fling(int start, int velocity, int min, int max);
    /// Updates a fling to the present time. Returns false once its time is up: the caller then has
    /// to call Finish.
    bool Update();

    void StartScroll(int start, int distance, int duration);
    /// Moves to `fraction` of the distance. When the time is up, finishes instead.
    void UpdateScroll(float fraction);

    /// Jumps to the final position.
    void Finish();
    /// Moves all positions. Call it when the content has been moved by `offset`.
    void Shift(int offset);

    // For the physical models, friction and springs, which compute the positions in place of the
    // spline.

    /// Sets duration and final position of the fling that has just been started.
    void FlingPhysical(int duration, float finalPosition);
    void UpdatePhysical(float position, float velocity);
    void FinishAt(float position);

    bool IsFinished() const { return finished_; }
    int GetStart() const { return start_; }
    int GetCurrent() const { return current_; }
    int GetFinal() const { return final_; }
    int GetDistance() const;
    /// Returns the signed distance that a fling would go without its limits.
    int GetSplineDistance() const { return splineDistance_; }
    int GetCurrentVelocity() const { return currentVelocity_; }
    int GetInitialVelocity() const { return initialVelocity_; }
    int GetDuration() const { return duration_; }
    int64_t GetElapsed() const;
    /// Returns the part of the duration that has passed; above 1 when the time is up. The duration
    /// must not be 0.
    float GetElapsedShare() const;

    float GetFriction() const { return friction_; }
    /// Applies to the next flings.
    void SetFriction(float friction) { friction_ = friction; }

private:
    float friction_ = 0.05f;
    int64_t startTime_ = 0;
    int current_ = 0;
    int start_ = 0;
    int final_ = 0;
    int duration_ = 0;
    int splineDuration_ = 0;  // of a fling without the physical models
    int splineDistance_ = 0;
    int currentVelocity_ = 0;
    int initialVelocity_ = 0;
    bool finished_ = true;
};

}  // namespace KIVO::QOR
