#pragma once

#include <memory>

#include "qoranimation/interpolator.h"

namespace KIVO::QOR {

/// Creates interpolators by type. The host passes these types as numbers.
class InterpolatorFactory {
public:
    enum Type : int {
        ACCELERATE = 0,
        ACCELERATE_DECELERATE = 1,
        ANTICIPATE = 2,
        ANTICIPATE_OVERSHOOT = 3,
        BOUNCE = 4,
        CUBIC_HERMITE = 5,
        CYCLE = 6,
        DECELERATE = 7,
        LINEAR = 8,
        OVERSHOOT = 9,
        SMOOTH_STEP = 10,
        SPRING = 11,
        PHYSICAL_SPRING = 12,
        PHYSICAL_FLING = 13,
        FIRST_BEZIER = 14,  // 14 to 21 are Bezier curves with fixed control points
        LAST_BEZIER = 21,
    };

    /// Returns a new interpolator, or null for an unknown type.
    static std::shared_ptr<Interpolator> CreateInterpolate(int type);
    /// Like CreateInterpolate, but returns null unless the type is one of the Bezier curves.
    static std::shared_ptr<Interpolator> CreateBizerCurve(int type);
};

}  // namespace KIVO::QOR
