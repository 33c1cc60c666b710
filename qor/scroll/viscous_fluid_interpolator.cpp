#include "qor/scroll/viscous_fluid_interpolator.h"

#include <cmath>

namespace KIVO::QOR {

float ViscousFluidInterpolator::Interpolate(float fraction) const {
    static constexpr float SCALE = 6;
    static constexpr double JOINT = 0.36787944117144233;     // 1 / e: both parts meet at x = 1
    static constexpr float NORMALISE = 1.0042773485183716f;  // makes the curve end at 1

    const double x = SCALE * fraction;
    const double y = x < 1 ? x - (1 - std::exp(-x)) : JOINT + (1 - std::exp(1 - x)) * (1 - JOINT);
    return NORMALISE * static_cast<float>(y);
}

}  // namespace KIVO::QOR
