#pragma once

namespace KIVO::QOR {

/// The share of a finger's movement that content follows while it is pulled beyond its border.
class DynamicCurveRate {
public:
    explicit DynamicCurveRate(float maxDeltaX) : maxDeltaX_(maxDeltaX) {}
    virtual ~DynamicCurveRate() = default;

    /// Nearly 1 just beyond the border, a quarter from the maximum delta on. Logs and returns 0
    /// unless both `pulled` and the maximum delta are above 0.
    virtual float getRate(float pulled) const;

private:
    float maxDeltaX_;
};

}  // namespace KIVO::QOR
