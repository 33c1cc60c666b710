#pragma once

#include <memory>

#include "qoranimation/interpolator.h"

namespace KIVO::QOR {

/// Makes interpolators by the numbers that the host knows them by.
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
        FIRST_BEZIER = 14,  // eight fixed curves
        LAST_BEZIER = 21,
    };

    /// Null for a type that is not among the above.
    static std::shared_ptr<Interpolator> CreateInterpolate(int type);
    /// One of the fixed Bezier curves, null for every other type.
    static std::shared_ptr<Interpolator> CreateBizerCurve(int type);
};

}  // namespace KIVO::QOR
