#include "qoranimation/physical_spring_interpolator.h"

#include <cmath>

#include "base/logger.h"

namespace KIVO::QOR {
namespace {

constexpr float NEAR_ZERO = 1e-6f;

float OneIfNearZero(float value) {
    return std::fabs(value) <= NEAR_ZERO ? 1.0f : value;
}

/// Comes to rest as fast as it can without passing it.
class CriticalSpring : public SpringModel {
public:
    CriticalSpring(float mass, float damping, float velocity, float distance)
        : rate_(damping / (-2 * mass)), c1_(-distance), c2_(velocity - c1_ * rate_) {}

    float Position(float seconds) const override {
        return std::exp(rate_ * seconds) * (c1_ + c2_ * seconds);
    }
    float Velocity(float seconds) const override {
        return std::exp(rate_ * seconds) * (rate_ * (c1_ + c2_ * seconds) + c2_);
    }

private:
    float rate_;
    float c1_;
    float c2_;
};

/// Swings about its rest.
class UnderDampedSpring : public SpringModel {
public:
    UnderDampedSpring(float mass, float stiffness, float damping, float velocity, float distance)
        : frequency_(std::sqrt(4 * mass * stiffness - damping * damping) / (2 * mass)),
          rate_(-damping / (2 * mass)),
          c1_(-distance),
          c2_((velocity - rate_ * c1_) / frequency_) {}

    float Position(float seconds) const override {
        const float angle = frequency_ * seconds;
        return std::exp(rate_ * seconds) * (c1_ * std::cos(angle) + c2_ * std::sin(angle));
    }
    float Velocity(float seconds) const override {
        const float angle = frequency_ * seconds;
        return std::exp(rate_ * seconds) * ((rate_ * c1_ + frequency_ * c2_) * std::cos(angle) +
                                            (rate_ * c2_ - frequency_ * c1_) * std::sin(angle));
    }

private:
    float frequency_;
    float rate_;
    float c1_;
    float c2_;
};

/// Creeps to its rest.
class OverDampedSpring : public SpringModel {
public:
    OverDampedSpring(float mass, float damping, float velocity, float distance,
                     float discriminant) {
        const double root = std::sqrt(static_cast<double>(discriminant));
        rate1_ = static_cast<float>((-damping - root) / (2 * mass));
        rate2_ = static_cast<float>((-damping + root) / (2 * mass));
        c2_ = (velocity + rate1_ * distance) / (rate2_ - rate1_);
        c1_ = -distance - c2_;
    }

    float Position(float seconds) const override {
        return c1_ * std::exp(rate1_ * seconds) + c2_ * std::exp(rate2_ * seconds);
    }
    float Velocity(float seconds) const override {
        return c1_ * rate1_ * std::exp(rate1_ * seconds) +
               c2_ * rate2_ * std::exp(rate2_ * seconds);
    }

private:
    float rate1_;
    float rate2_;
    float c1_;
    float c2_;
};

std::unique_ptr<SpringModel> MakeModel(float mass, float stiffness, float damping, float velocity,
                                       float distance) {
    const float discriminant = std::trunc(damping * damping - 4 * mass * stiffness);
    if (discriminant == 0) {
        return std::make_unique<CriticalSpring>(mass, damping, velocity, distance);
    }
    if (discriminant < 0) {
        return std::make_unique<UnderDampedSpring>(mass, stiffness, damping, velocity, distance);
    }
    return std::make_unique<OverDampedSpring>(mass, damping, velocity, distance, discriminant);
}

}  // namespace

PhysicalSpringInterpolator::PhysicalSpringInterpolator(float mass, float stiffness, float damping,
                                                       float velocity, float distance)
    : distance_(OneIfNearZero(distance)),
      model_(MakeModel(mass, stiffness, OneIfNearZero(damping), velocity, distance_)),
      duration_(FindDuration()) {
    LogError("PhysicalSpringInterpolator: duration %f", duration_);
}

bool PhysicalSpringInterpolator::IsSettled(float seconds) const {
    return std::fabs(model_->Velocity(seconds)) < VELOCITY_THRESHOLD &&
           std::fabs(model_->Position(seconds)) < VALUE_THRESHOLD;
}

float PhysicalSpringInterpolator::FindDuration() const {
    static constexpr float STEP = 0.001f * 200;
    static constexpr int MAX_STEPS = 100'000;
    static constexpr float PRECISION = 0.005f;

    // 1. Large steps until the spring has settled. Some never do.
    float settled = STEP;
    for (int steps = 1; !IsSettled(settled); steps++) {
        if (steps == MAX_STEPS || !std::isfinite(model_->Position(settled)) ||
            !std::isfinite(model_->Velocity(settled))) {
            return settled;
        }
        settled += STEP;
    }
    // 2. The moment within the last step.
    float moving = settled - STEP;
    while (settled - moving >= PRECISION) {
        const float middle = (moving + settled) / 2;
        (IsSettled(middle) ? settled : moving) = middle;
    }
    return moving;
}

float PhysicalSpringInterpolator::Interpolate(float fraction) const {
    if (fraction >= 1) {
        return 1;
    }
    if (fraction <= NEAR_ZERO) {
        return 0;
    }
    return (model_->Position(fraction * duration_) + distance_) / distance_;
}

}  // namespace KIVO::QOR
