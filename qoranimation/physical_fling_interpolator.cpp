/*
 * Models a throw whose speed decays exponentially. The constructor derives duration and distance
 * once, and keeps the ratio of end speed to start speed. Interpolate works from that ratio alone,
 * without seconds or pixels.
 */
#include "qoranimation/physical_fling_interpolator.h"

#include <cmath>

#include "base/logger.h"

namespace KIVO::QOR {
namespace {

constexpr float NEAR_ZERO = 1e-6f;
constexpr float END_SPEED = 46.875f;  // pixels per second
constexpr double DECAY_RATE_PER_FRICTION = -4.2;

float ReplaceNearZero(float value, float replacement) {
    return std::fabs(value) <= NEAR_ZERO ? replacement : value;
}

}  // namespace

PhysicalFlingInterpolator::PhysicalFlingInterpolator(float velocity, float endScale, float friction,
                                                     float gain)
    : velocity_(velocity) {
    if (std::fabs(velocity) <= NEAR_ZERO) {
        return;
    }
    if (gain <= NEAR_ZERO) {
        LogError("velocity_gain cannot be less or equal to zero! It is now reset to 1.0f");
        gain = 1;
    }
    direction_ = velocity > 0 ? 1 : -1;
    speed_ = std::fabs(velocity) * gain;
    decayRate_ = static_cast<float>(DECAY_RATE_PER_FRICTION *
                                    ReplaceNearZero(friction, /*replacement=*/0.5f));
    const float endSpeed = ReplaceNearZero(endScale, /*replacement=*/1) * END_SPEED;
    if (speed_ <= endSpeed) {
        // speedRatio_ stays 0 here, so Interpolate returns 1 for every fraction above NEAR_ZERO.
        return;
    }
    // After t seconds, the speed is speed_ * e^(decayRate_ * t). The fling ends at `endSpeed`.
    speedRatio_ = endSpeed / speed_;
    duration_ = std::log(speedRatio_) / decayRate_;
    distance_ = (endSpeed - speed_) / decayRate_;
}

float PhysicalFlingInterpolator::Interpolate(float fraction) const {
    if (fraction <= NEAR_ZERO) {
        return 0;
    }
    if (fraction >= 1) {
        return 1;
    }
    // The speed decays to speedRatio_^fraction of its start value. With a ratio of 0.25, half the
    // time covers (0.5 - 1) / (0.25 - 1), about 0.67 of the distance.
    return (std::pow(speedRatio_, fraction) - 1) / (speedRatio_ - 1);
}

}  // namespace KIVO::QOR
