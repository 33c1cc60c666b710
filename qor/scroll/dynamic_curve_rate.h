#pragma once

namespace KIVO::QOR {

/// Computes how much of a finger's movement the content follows while it is pulled beyond its
/// border.
class DynamicCurveRate {
public:
    explicit DynamicCurveRate(float maxDeltaX) : maxDeltaX_(maxDeltaX) {}
    virtual ~DynamicCurveRate() = default;

    /// Returns a factor for the movement. `pulled` is the distance beyond the border: just behind
    /// it the factor is nearly 1, and from `maxDeltaX` on a quarter. Logs an error and returns 0
    /// unless both distances are above 0.
    virtual float getRate(float pulled) const;

private:
    float maxDeltaX_;
};

}  // namespace KIVO::QOR
