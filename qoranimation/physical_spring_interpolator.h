#pragma once

#include <memory>

#include "qoranimation/interpolator.h"

namespace KIVO::QOR {

/// How a damped spring moves, by the time in seconds since it was let go. It rests at 0.
class SpringModel {
public:
    virtual ~SpringModel() = default;

    virtual float Position(float seconds) const = 0;
    virtual float Velocity(float seconds) const = 0;
};

/// A damped spring that is let go `distance` before its rest.
class PhysicalSpringInterpolator : public Interpolator {
public:
    // The spring has settled once it is this near to its rest and this slow.
    static constexpr float VALUE_THRESHOLD = 0.001f;
    static constexpr float VELOCITY_THRESHOLD = 0.06f;

    /// A damping or distance near 0 becomes 1.
    PhysicalSpringInterpolator(float mass, float stiffness, float damping, float velocity,
                               float distance);

    /// The share of the distance to the rest, which a spring may pass for a while.
    float Interpolate(float fraction) const override;

    /// Until the spring settles, in seconds.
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
