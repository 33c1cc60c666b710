#include "qoranimation/physical_spring_interpolator.h"

#include <cmath>

#include "base/logger.h"

namespace KIVO::QOR {
namespace {

constexpr float NEAR_ZERO = 1e-6f;

float OneIfNearZero(float value) {
    return std::fabs(value) <= NEAR_ZERO ? 1.0f : value;
}

// At time 0, each of the three springs is at -distance and moves with `velocity`. Their constants
// c1 and c2 follow from that.

/// Comes to rest as fast as possible without swinging.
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

/// Swings around its rest position.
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

/// Comes to rest slowly, without swinging.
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
    // Truncated, so that a value near 0 counts as critical. In the formulas of the other two
    // springs it would lead to a division by nearly 0.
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
    LogFalseError("PhysicalSpringInterpolator: duration %f", duration_);
}

bool PhysicalSpringInterpolator::IsSettled(float seconds) const {
    return std::fabs(model_->Velocity(seconds)) < VELOCITY_THRESHOLD &&
           std::fabs(model_->Position(seconds)) < VALUE_THRESHOLD;
}

float PhysicalSpringInterpolator::FindDuration() const {
    static constexpr float STEP = 0.2f;  // in seconds, like PRECISION
    static constexpr int MAX_STEPS = 100'000;
    static constexpr float PRECISION = 0.005f;

    // 1. Go on in large steps until the spring has settled. If it never does, the search ends
    // after MAX_STEPS, or when the position or velocity is not finite any more.
    float settledTime = STEP;
    for (int steps = 1; !IsSettled(settledTime); steps++) {
        if (steps == MAX_STEPS || !std::isfinite(model_->Position(settledTime)) ||
            !std::isfinite(model_->Velocity(settledTime))) {
            return settledTime;
        }
        settledTime += STEP;
    }
    // 2. Search the last step for the moment at which the spring settles. The result is a time just
    // before it.
    float movingTime = settledTime - STEP;
    while (settledTime - movingTime >= PRECISION) {
        const float middleTime = (movingTime + settledTime) / 2;
        if (IsSettled(middleTime)) {
            settledTime = middleTime;
        } else {
            movingTime = middleTime;
        }
    }
    return movingTime;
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
