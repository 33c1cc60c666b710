/*
 * Turns the distance pulled beyond a border into a factor that falls exponentially up to a limit.
 */
#include "qor/scroll/dynamic_curve_rate.h"

#include <algorithm>
#include <cmath>

#include "base/logger.h"

namespace KIVO::QOR {

float DynamicCurveRate::getRate(float pulled) const {
    static constexpr float NEAR_ZERO = 0.000001f;
    // From `maxDeltaX_` on, the result is exp(-0.75 * 1.848), a quarter.
    static constexpr float SCALE = 0.75f;
    static constexpr float EXPONENT_FACTOR = 1.848f;

    if (pulled < NEAR_ZERO) {
        LogError("DynamicCurveRate::getRate input can not less than zero!!");
        return 0;
    }
    if (maxDeltaX_ < NEAR_ZERO) {
        LogError("maxDeltaX_ can not less than or equal to zero!!");
        return 0;
    }
    // With maxDeltaX_ 100 and pulled 50, this is exp(-0.5 * 0.75 * 1.848) = exp(-0.693), about
    // 0.5.
    return std::exp(-(std::min(pulled / maxDeltaX_, 1.0f) * SCALE * EXPONENT_FACTOR));
}

}  // namespace KIVO::QOR
