#pragma once

#include <memory>

#include "qoranimation/interpolator.h"

namespace KIVO::QOR {

/// The motion of a damped spring: its position and velocity some seconds after its release. The
/// spring comes to rest at position 0.
class SpringModel {
public:
    virtual ~SpringModel() = default;

    virtual float Position(float seconds) const = 0;
    virtual float Velocity(float seconds) const = 0;
};

/// Moves like a damped spring that is released at position -`distance` and comes to rest at 0.
class PhysicalSpringInterpolator : public Interpolator {
public:
    // The spring has settled when its distance from 0 and its speed are below these thresholds.
    static constexpr float VALUE_THRESHOLD = 0.001f;
    static constexpr float VELOCITY_THRESHOLD = 0.06f;

    /// `velocity` is that at the release. A `damping` near 0 becomes 1, because the spring would
    /// never settle. So does a `distance` near 0, because Interpolate divides by it.
    PhysicalSpringInterpolator(float mass, float stiffness, float damping, float velocity,
                               float distance);

    /// Returns the part of the distance that is covered. It is above 1 while the spring is beyond
    /// its rest position.
    float Interpolate(float fraction) const override;

    /// Returns the time until the spring settles, in seconds. With a negative damping it never
    /// does, but the duration is finite.
    float GetDuration() const { return duration_; }
    const SpringModel& GetModel() const { return *model_; }

private:
    bool IsSettled(float seconds) const;
    float FindDuration() const;

    float distance_;
    std::unique_ptr<SpringModel> model_;
    float duration_;
};

}  // namespace KIVO::QOR
