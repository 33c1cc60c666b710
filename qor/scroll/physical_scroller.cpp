#include "qor/scroll/physical_scroller.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "base/clock.h"
#include "base/logger.h"
#include "base/numbers.h"

namespace KIVO::QOR {
namespace {

// The arguments of a PhysicalFlingInterpolator. The last two are for the mode FIXED_GAIN.
constexpr float END_SPEED_SCALE = 1;
constexpr float FRICTION = 0.5f;
constexpr float FIXED_GAIN_FRICTION = 0.9f;
constexpr float FIXED_GAIN_FACTOR = 0.8f;

// In the mode DEFAULT, the velocity of a fling is multiplied by a gain, which grows in a series of
// quick vertical flings.
constexpr float BASE_GAIN = 1.5f;
constexpr int64_t GAIN_WINDOW_MS = 900;   // the longest pause between flings that gain
constexpr int FLINGS_WITH_BASE_GAIN = 4;  // after so many in a series, the gain grows
constexpr float MAX_GAIN = 16;

}  // namespace

PhysicalScroller::PhysicalScroller(Mode mode) : mode_(mode) {
    LogInfo("Physical Scroll: mode: %d", mode);
}

bool PhysicalScroller::ValidAxisKey(int axis) {
    if (axis != SCROLL_AXIS_X && axis != SCROLL_AXIS_Y) {
        LogError("Physical Scroll: Invalid axis key: %d", axis);
        return false;
    }
    return true;
}

template <typename Model>
const Model* PhysicalScroller::AvailableAxis(int axis, const ByAxis<Model>& models) {
    if (!ValidAxisKey(axis)) {
        return nullptr;
    }
    if (!models[axis]) {
        LogError("Physical Scroll: Inavailable axis: %d, should use start functions first", axis);
        return nullptr;
    }
    return &*models[axis];
}

void PhysicalScroller::NoteFlingDistance(int axis, int distance) {
    if (!ValidAxisKey(axis)) {
        return;
    }
    sameSign_[axis] = (distance < 0) == (lastFlingDistance_[axis] < 0);
    lastFlingDistance_[axis] = distance;
}

float PhysicalScroller::StartFling(int axis, int velocity) {
    if (!ValidAxisKey(axis) || velocity == 0) {
        return 0;
    }
    float friction = FRICTION;
    float gain = 1;
    if (mode_ == DEFAULT) {
        gain = GetGain();  // also counts the fling
    } else if (mode_ == FIXED_GAIN || mode_ == FIXED_GAIN_ALTERNATE) {
        friction = FIXED_GAIN_FRICTION;
        gain = FIXED_GAIN_FACTOR;
    } else {
        LogError("Physical Scroll: Invalid mode: %d", mode_);
    }
    return flings_[axis].emplace(velocity, END_SPEED_SCALE, friction, gain).GetDuration() * 1000;
}

float PhysicalScroller::GetFlingValue(int axis, float fraction) const {
    const PhysicalFlingInterpolator* fling = AvailableAxis(axis, flings_);
    if (fling == nullptr) {
        return 0;
    }
    return fling->Interpolate(fraction) * fling->GetDirection() * fling->GetDistance();
}

float PhysicalScroller::GetFlingVelocity(int axis, float fraction) const {
    const PhysicalFlingInterpolator* fling = AvailableAxis(axis, flings_);
    if (fling == nullptr) {
        return 0;
    }
    if (fraction <= std::numeric_limits<float>::min()) {
        return fling->GetInitialVelocity();  // without the gain, which all later velocities have
    }
    // The decay rate is negative, so the speed falls.
    return fling->GetSpeed() * std::exp(fraction * fling->GetDecayRate() * fling->GetDuration()) *
           fling->GetDirection();
}

float PhysicalScroller::GetGain() {
    const int64_t now = TimeUtils::CurrentTimeMillis();
    if (lastFlingTime_ == 0) {  // the first fling of a series
        ResetGain();
        lastFlingTime_ = now;
        return BASE_GAIN;
    }
    const bool sameDirection = sameSign_[SCROLL_AXIS_X] && sameSign_[SCROLL_AXIS_Y];
    if (!sameDirection || std::abs(now - lastFlingTime_) > GAIN_WINDOW_MS) {
        // This fling does not count. The next one begins a new series.
        ResetGain();
        return BASE_GAIN;
    }
    consecutiveFlings_++;
    lastFlingTime_ = now;
    return ComputeMultiGain() * BASE_GAIN;
}

void PhysicalScroller::ResetGain() {
    consecutiveFlings_ = 1;
    multiGain_ = 1;
    lastFlingTime_ = 0;
}

float PhysicalScroller::ComputeMultiGain() {
    const int count = consecutiveFlings_;
    if (count <= FLINGS_WITH_BASE_GAIN) {
        return multiGain_ = 1;
    }
    // Each further vertical fling adds more than the one before.
    const bool isVertical = lastFlingDistance_[SCROLL_AXIS_Y] != 0;
    const float growth = isVertical ? (count - 1) * 150.0f / 2499 : 0;
    return multiGain_ = std::min(multiGain_ + growth, MAX_GAIN);
}

float PhysicalScroller::StartSpringBack(int axis, int displacement, float velocity) {
    if (!ValidAxisKey(axis)) {
        return 0;
    }
    springs_[axis].emplace(DEFAULT_MASS, DEFAULT_STIFFNESS, DEFAULT_DAMPING, velocity,
                           displacement);
    return springs_[axis]->GetDuration() * 1000;
}

float PhysicalScroller::GetSpringBackValue(int axis, float fraction) const {
    const PhysicalSpringInterpolator* spring = AvailableAxis(axis, springs_);
    return spring != nullptr ? spring->Interpolate(fraction) : 0;
}

void PhysicalScroller::StartOverFling(int axis, float start, float end, float velocity) {
    if (ValidAxisKey(axis)) {
        overFlings_[axis].emplace(start, end, velocity);
    }
}

bool PhysicalScroller::UpdateOverFling(int axis) const {
    const OverFlingSpring* spring = AvailableAxis(axis, overFlings_);
    return spring == nullptr || spring->IsAtRest();
}

float PhysicalScroller::GetOverFlingValue(int axis) const {
    const OverFlingSpring* spring = AvailableAxis(axis, overFlings_);
    if (spring == nullptr) {
        return 0;
    }
    // A spring at rest may be a little short of its end. The caller truncates the position to whole
    // pixels, so the content would stop one pixel too early.
    return spring->IsAtRest() ? spring->GetEnd() : spring->GetX();
}

float PhysicalScroller::GetOverFlingVelocity(int axis) const {
    const OverFlingSpring* spring = AvailableAxis(axis, overFlings_);
    return spring != nullptr ? spring->GetVelocity() : 0;
}

void PhysicalScroller::ShiftOverFling(int axis, int offset) {
    if (ValidAxisKey(axis) && overFlings_[axis]) {
        overFlings_[axis]->Shift(offset);
    }
}

int PhysicalScroller::GetFollowHandValue(int range, int delta, int overscroll) {
    if (!followHand_ || followHandRange_ != range) {
        InitFollowHand(range);
    }
    return TruncToInt(followHand_->getRate(std::fabs(static_cast<float>(overscroll))) * delta);
}

void PhysicalScroller::InitFollowHand(int range) {
    followHand_.emplace(range * 0.5f);
    followHandRange_ = range;
}

}  // namespace KIVO::QOR
