#pragma once

#include "qoranimation/interpolator.h"

namespace KIVO::QOR {

/// A movement whose speed decays exponentially, down to a fixed end speed of about 47 pixels per
/// second. It starts at 50 or more.
class WatchDecelerateInterpolator : public Interpolator {
public:
    /// With a fixed friction; the distance follows, and has the sign of the speed.
    void StartFling(float speed);
    /// With the friction that makes it end after exactly this distance; 0 counts as 1.
    void StartLanding(float speed, int distance);

    /// In milliseconds, and in pixels; both 0 at first.
    int GetDuration() const { return duration_; }
    int GetDistance() const { return distance_; }

    /// The share of the distance.
    float Interpolate(float fraction) const override;

private:
    /// `friction` is the rate of decay in 1/s, below 0.
    void Decay(float initialSpeed, float friction);

    int duration_ = 0;
    int distance_ = 0;
    float decayRatio_ = 0;  // of the end speed to the initial one
};

}  // namespace KIVO::QOR
