#pragma once

#include "qoranimation/interpolator.h"

namespace KIVO::QOR {

/// Moves like something that is thrown and slows down by friction, until it reaches an end speed.
/// If the speed at the start is not above the end speed, duration and distance are 0. Distances are
/// in pixels, and velocities in pixels per second.
class PhysicalFlingInterpolator : public Interpolator {
public:
    /// `endScale` is a factor for the end speed, and `gain` one for the velocity at the start. An
    /// `endScale` near 0 becomes 1, a `friction` near 0 becomes 0.5, and a `gain` that is negative
    /// or near 0 becomes 1.
    PhysicalFlingInterpolator(float velocity, float endScale, float friction, float gain);

    /// Returns the part of the distance that is covered: 0 at the start, 1 at the end.
    float Interpolate(float fraction) const override;

    /// Returns the velocity that was passed to the constructor, without the gain.
    float GetInitialVelocity() const { return velocity_; }
    /// Returns the sign of the velocity: 1, -1, or 0 for a velocity near 0.
    float GetDirection() const { return direction_; }
    /// Returns the speed at the start, with the gain. Never negative.
    float GetSpeed() const { return speed_; }
    /// The speed after some seconds is GetSpeed() * e^(GetDecayRate() * seconds).
    float GetDecayRate() const { return decayRate_; }
    /// In seconds.
    float GetDuration() const { return duration_; }
    /// Never negative.
    float GetDistance() const { return distance_; }

private:
    float velocity_;
    float direction_ = 0;
    float speed_ = 0;
    float decayRate_ = 0;
    float speedRatio_ = 0;  // the end speed divided by that at the start
    float duration_ = 0;
    float distance_ = 0;
};

}  // namespace KIVO::QOR
