#pragma once

namespace KIVO::QOR {

/// Computes how much of a finger's movement the content follows while it is pulled beyond its
/// border.
class DynamicCurveRate {
public:
    explicit DynamicCurveRate(float maxDeltaX) : maxDeltaX_(maxDeltaX) {}
    virtual ~DynamicCurveRate() = default;

    /// Returns a factor for the movement. `pulled` is the distance beyond the border. While that
    /// grows from 0 to `maxDeltaX`, the factor falls from 1 to a quarter, where it stays. Logs an
    /// error and returns 0 unless both distances are above 0.
    virtual float getRate(float pulled) const;

private:
    float maxDeltaX_;
};

}  // namespace KIVO::QOR
