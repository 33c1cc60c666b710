#pragma once

#include "qoranimation/interpolator.h"

namespace KIVO::QOR {

/// Something thrown that slows down by itself. With a velocity near 0 it stays where it is; one
/// that is slower than its last speed is over at once, without duration and distance.
class PhysicalFlingInterpolator : public Interpolator {
public:
    /// `endScale` scales the last speed and `gain` the first. An `endScale` near 0 becomes 1, a
    /// `friction` near 0 becomes 0.5, and a `gain` that is not above 0 becomes 1.
    PhysicalFlingInterpolator(float velocity, float endScale, float friction, float gain);

    /// The share of the distance that is covered.
    float Interpolate(float fraction) const override;

    /// As given, without the gain.
    float GetInitialVelocity() const { return velocity_; }
    /// 1 or -1, and 0 without a velocity.
    float GetDirection() const { return direction_; }
    /// With the gain, never negative.
    float GetSpeed() const { return speed_; }
    /// The speed is GetSpeed() x e^(rate x seconds).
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
    float speedRatio_ = 0;  // of the last speed to the first
    float duration_ = 0;
    float distance_ = 0;
};

}  // namespace KIVO::QOR
