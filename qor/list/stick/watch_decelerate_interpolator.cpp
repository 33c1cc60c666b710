#include "qor/list/stick/watch_decelerate_interpolator.h"

#include <algorithm>
#include <cmath>

#include "base/numbers.h"

namespace KIVO::QOR {
namespace {

// Pixels per second.
constexpr float MIN_INITIAL_SPEED = 50;
constexpr float END_SPEED = 46.875f;

constexpr float FLING_FRICTION = -5.04f;  // the rate of decay per second
constexpr float MILLISECONDS_PER_SECOND = 1000;

float InitialSpeed(float speed) {
    return std::fmax(MIN_INITIAL_SPEED, std::fabs(speed));
}

}  // namespace

// After t seconds, the speed is initialSpeed * exp(friction * t). So until the speed is down to
// END_SPEED, the distance is (END_SPEED - initialSpeed) / friction, and the duration is
// ln(END_SPEED / initialSpeed) / friction seconds. StartFling computes the distance from the
// friction, and StartLanding the friction from the distance.

void WatchDecelerateInterpolator::StartFling(float speed) {
    const float initialSpeed = InitialSpeed(speed);
    SetDecay(initialSpeed, FLING_FRICTION);
    const int length = TruncToInt(END_SPEED / FLING_FRICTION - initialSpeed / FLING_FRICTION);
    distance_ = speed > 0 ? length : -length;
}

void WatchDecelerateInterpolator::StartLanding(float speed, int distance) {
    const float initialSpeed = InitialSpeed(speed);
    distance_ = distance != 0 ? distance : 1;
    SetDecay(initialSpeed, (END_SPEED - initialSpeed) / std::fabs(static_cast<float>(distance_)));
}

void WatchDecelerateInterpolator::SetDecay(float initialSpeed, float friction) {
    decayRatio_ = END_SPEED / initialSpeed;
    duration_ = TruncToInt(std::ceil(std::log(decayRatio_) * MILLISECONDS_PER_SECOND / friction));
}

float WatchDecelerateInterpolator::Interpolate(float fraction) const {
    if (fraction <= 0 || fraction >= 1) {
        return std::clamp(fraction, 0.0f, 1.0f);
    }
    return (std::pow(decayRatio_, fraction) - 1) / (decayRatio_ - 1);
}

}  // namespace KIVO::QOR
