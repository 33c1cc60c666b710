/*
 * Passes samples and queries on to one strategy object. VelocityDetectorState adds a scaled and
 * limited velocity, which changes only on compute and on clear, so later samples do not show until
 * the next compute.
 */
#include "qor/gesture/velocity_detector.h"

#include <algorithm>

#include "base/clock.h"
#include "qor/gesture/velocity_detector_strategy.h"

namespace KIVO::QOR {

VelocityDetector::VelocityDetector(const std::string& /*strategy*/)
    : strategy_(std::make_unique<SimpleVelocityDetectorStrategy>()) {}

// Defined here because the header only declares the strategy class, and the unique_ptr needs the
// complete type to delete it.
VelocityDetector::~VelocityDetector() = default;

void VelocityDetector::Clear() {
    strategy_->Clear();
}

void VelocityDetector::Add(int x, int y) {
    Add(x, y, SteadyClock::NowNs());
}

void VelocityDetector::Add(int x, int y, int64_t timeNs) {
    strategy_->Add(x, y, timeNs);
}

Vector2<int> VelocityDetector::Get() const {
    return strategy_->Get();
}

Vector2<int> VelocityDetector::GetFlingVelocity() const {
    return strategy_->GetFlingVelocity();
}

void VelocityDetectorState::Clear() {
    velocity_ = {};
    detector_.Clear();
}

void VelocityDetectorState::ComputeCurrentVelocity(int units, float maxX, float maxY) {
    // Converts to pixels per `units` milliseconds, and limits the speed to `max`.
    const auto convert = [units](int perSecond, float max) {
        // For -2000 pixels per second and a `max` of 500, 1000 units give -500 after the limit,
        // and 10 units give -20.
        const float value = static_cast<float>(perSecond) * static_cast<float>(units) / 1000.0f;
        return value < 0 ? std::max(value, -max) : std::min(value, max);
    };
    const Vector2<int> perSecond = detector_.Get();
    velocity_ = {convert(perSecond.x, maxX), convert(perSecond.y, maxY)};
}

void VelocityDetectorState::GetVelocity(float& x, float& y) const {
    x = velocity_.x;
    y = velocity_.y;
}

}  // namespace KIVO::QOR
