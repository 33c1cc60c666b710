#pragma once

#include <cstdint>

#include "qoranimation/physical_spring_interpolator.h"

namespace KIVO::QOR {

/// Pulls content that was flung beyond its border back to it. Its time starts when it is made.
class OverFlingSpring : public PhysicalSpringInterpolator {
public:
    OverFlingSpring(float start, float end, float velocity);

    /// Position and velocity at this moment.
    float GetX() const;
    float GetVelocity() const;
    bool IsAtRest() const;
    float GetEnd() const { return end_; }
    /// Moves both ends of the spring, after its content was moved by `offset`.
    void Shift(int offset) {
        start_ += static_cast<float>(offset);
        end_ += static_cast<float>(offset);
    }

private:
    float GetElapsedMs() const;

    int64_t startTime_;
    float start_;
    float end_;
};

}  // namespace KIVO::QOR
