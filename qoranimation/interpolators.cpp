#include "qoranimation/interpolators.h"

#include <cmath>
#include <numbers>

namespace KIVO::QOR {

using std::numbers::pi;

float AccelerateInterpolator::Interpolate(float fraction) const {
    return std::pow(fraction, 2 * factor_);
}

float DecelerateInterpolator::Interpolate(float fraction) const {
    // Unlike the other curves here, this one is clamped: beyond 1, std::pow would get a negative
    // number, and could return NaN.
    if (fraction < 0) {
        return 0;
    }
    if (fraction > 1) {
        return 1;
    }
    return 1 - std::pow(1 - fraction, 2 * factor_);
}

float AccelerateDecelerateInterpolator::Interpolate(float fraction) const {
    return static_cast<float>(std::cos((fraction + 1.0) * pi) * 0.5 + 0.5);
}

float AnticipateInterpolator::Interpolate(float fraction) const {
    return fraction * fraction * ((tension_ + 1) * fraction - tension_);
}

float OvershootInterpolator::Interpolate(float fraction) const {
    const float fromEnd = fraction - 1;
    return fromEnd * fromEnd * ((tension_ + 1) * fromEnd + tension_) + 1;
}

float AnticipateOvershootInterpolator::Interpolate(float fraction) const {
    if (fraction < 0.5f) {
        const float fromStart = 2 * fraction;
        return 0.5f * ((tension_ + 1) * fromStart - tension_) * fromStart * fromStart;
    }
    const float fromEnd = 2 * fraction - 2;
    return 0.5f * (((tension_ + 1) * fromEnd + tension_) * fromEnd * fromEnd + 2);
}

float BounceInterpolator::Interpolate(float fraction) const {
    // The ball drops to the value 1 and bounces three times. The factor has the last bounce end at
    // the fraction 1.
    const float time = 1.1226f * fraction;
    // The drop and each bounce are arcs of a parabola, with the lowest value at the time `center`.
    const auto arc = [time](float center, float lowest) {
        const float fromCenter = time - center;
        return 8 * fromCenter * fromCenter + lowest;
    };
    if (time < 0.3535f) {
        return arc(/*center=*/0.0f, /*lowest=*/0.0f);
    }
    if (time < 0.7408f) {
        return arc(0.54719f, 0.7f);
    }
    if (time < 0.9644f) {
        return arc(0.8526f, 0.9f);
    }
    return arc(1.0435f, 0.95f);
}

float CubicHermiteInterpolator::Interpolate(float fraction) const {
    const float square = fraction * fraction;
    const float cube = square * fraction;
    return (3 * square - 2 * cube) + (cube - 2 * square + fraction) * startTangent_ +
           (cube - square) * endTangent_;
}

float CycleInterpolator::Interpolate(float fraction) const {
    return static_cast<float>(std::sin(2 * cycles_ * pi * fraction));
}

float SmoothStepInterpolator::Interpolate(float fraction) const {
    return fraction * fraction * (3 - 2 * fraction);
}

float SpringInterpolator::Interpolate(float fraction) const {
    const double swing = std::sin((fraction - factor_ / 4) * 2 * pi / factor_);
    return static_cast<float>(std::exp2(-10.0 * fraction) * swing + 1);
}

float CubicBezierInterpolator::Interpolate(float fraction) const {
    static constexpr int STEPS = 4000;
    static constexpr float STEP = 0.00025f;  // 1 / STEPS
    // Returns x or y of the point at `s`, which runs from 0 to 1 along the curve. `first` and
    // `second` are that coordinate of the two control points.
    const auto coordinateAt = [](float s, float first, float second) {
        const float rest = 1 - s;
        return 3 * rest * rest * s * first + 3 * rest * s * s * second + s * s * s;
    };
    // A binary search for the first step whose x is not below `fraction`.
    int low = 0;
    int high = STEPS;
    while (high >= low) {
        const int middle = (low + high) / 2;
        const float x = coordinateAt(middle * STEP, x1_, x2_);
        if (x < fraction) {
            low = middle + 1;
        } else if (x > fraction) {
            high = middle - 1;
        } else {
            low = middle;
            break;
        }
    }
    return coordinateAt(low * STEP, y1_, y2_);
}

}  // namespace KIVO::QOR
