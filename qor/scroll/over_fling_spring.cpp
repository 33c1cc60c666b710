/*
 * Computes the position and velocity of a spring motion from the time since its construction,
 * whenever it is asked.
 */
#include "qor/scroll/over_fling_spring.h"

#include <cmath>

#include "base/clock.h"
#include "qor/scroll/physical_scroller.h"

namespace KIVO::QOR {

OverFlingSpring::OverFlingSpring(float start, float end, float velocity)
    : PhysicalSpringInterpolator(PhysicalScroller::DEFAULT_MASS,
                                 PhysicalScroller::DEFAULT_STIFFNESS,
                                 PhysicalScroller::DEFAULT_DAMPING, velocity, end - start),
      startTime_(TimeUtils::CurrentTimeMillis()),
      start_(start),
      end_(end) {}

float OverFlingSpring::GetX() const {
    // The duration is in seconds: if it is 0.5, then after 250 ms Interpolate gets 250 / 500 =
    // 0.5.
    return start_ + (end_ - start_) * Interpolate(GetElapsedMs() / (GetDuration() * 1000));
}

float OverFlingSpring::GetVelocity() const {
    return GetModel().Velocity(GetElapsedMs() / 1000);
}

bool OverFlingSpring::IsAtRest() const {
    // A spring can pass its end at speed, or stand still at a turning point away from it.
    return std::fabs(GetVelocity()) < VELOCITY_THRESHOLD &&
           std::fabs(GetX() - end_) < VALUE_THRESHOLD;
}

float OverFlingSpring::GetElapsedMs() const {
    return static_cast<float>(TimeUtils::CurrentTimeMillis() - startTime_);
}

}  // namespace KIVO::QOR
