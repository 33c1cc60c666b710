#pragma once

#include "qoranimation/interpolator.h"

namespace KIVO::QOR {

/// Interpolates a movement whose speed decays exponentially. It ends when the speed is down to
/// about 47 pixels per second. So it starts with at least 50, or there would be no movement.
class WatchDecelerateInterpolator : public Interpolator {
public:
    /// Computes the distance and the duration of a movement with a fixed friction. The distance has
    /// the sign of the speed.
    void StartFling(float speed);
    /// Computes the duration of a movement that ends after exactly this distance; 0 counts as 1.
    void StartLanding(float speed, int distance);

    /// Returns milliseconds; 0 before the first start.
    int GetDuration() const { return duration_; }
    /// Returns pixels; 0 before the first start.
    int GetDistance() const { return distance_; }

    /// Returns the share of the distance that is covered after this share of the duration.
    float Interpolate(float fraction) const override;

private:
    /// Sets the ratio and the duration for a movement that slows down from `initialSpeed`.
    /// `friction` is the rate of decay per second, below 0.
    void SetDecay(float initialSpeed, float friction);

    int duration_ = 0;
    int distance_ = 0;
    float decayRatio_ = 0;  // the end speed divided by the initial speed
};

}  // namespace KIVO::QOR
