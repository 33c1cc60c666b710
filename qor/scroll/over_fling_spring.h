#pragma once

#include <cstdint>

#include "qoranimation/physical_spring_interpolator.h"

namespace KIVO::QOR {

/// Brings content back that was flung beyond its border. The motion starts when the object is
/// created. Positions are in pixels, and velocities in pixels per second.
class OverFlingSpring : public PhysicalSpringInterpolator {
public:
    OverFlingSpring(float start, float end, float velocity);

    /// Returns the position at this moment.
    float GetX() const;
    /// Returns the velocity at this moment.
    float GetVelocity() const;
    bool IsAtRest() const;
    float GetEnd() const { return end_; }
    /// Moves both ends of the motion. Call it when the content has been moved by `offset`.
    void Shift(int offset) {
        start_ += static_cast<float>(offset);
        end_ += static_cast<float>(offset);
    }

private:
    float GetElapsedMs() const;

    int64_t startTime_;  // in milliseconds
    float start_;
    float end_;
};

}  // namespace KIVO::QOR
