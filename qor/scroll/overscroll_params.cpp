/*
 * Checks the settings of an overscroll as one set, and scales a finger's movement down in two
 * stages: first by a constant rate, then by an easing factor that falls to 0.
 */
#include "qor/scroll/overscroll_params.h"

#include <cmath>

#include "base/logger.h"
#include "base/numbers.h"

namespace KIVO::QOR {
namespace {

/// Over this last part of its way, in percent of the view, the content slows down to 0.
constexpr int EASING_PERCENT = 10;

bool IsPercent(int value) {
    return value >= 0 && value <= 100;
}

}  // namespace

OverscrollParams::OverscrollParams(int percent, float rate, int remainVisible) {
    if (!IsPercent(percent)) {
        LogWarn("%s Invalid overscroll percent: [%d].", __func__, percent);
    } else if (!(rate > 0)) {
        // The negated comparison sends a NaN rate here too.
        LogWarn("%s Invalid overscroll rate: [%f].", __func__, rate);
    } else if (!IsPercent(remainVisible)) {
        LogWarn("%s Invalid remain visible percent: [%d].", __func__, remainVisible);
    } else {
        overscrollPercent = percent;
        overscrollRate = rate;
        remainVisiblePercent = remainVisible;
    }
}

int OverscrollParams::Damp(int size, int overscroll, int delta) const {
    // Measures the pull as it would be after this move. The sum is 64 bits wide so that it cannot
    // overflow.
    const float pulledPercent =
        std::fabs(static_cast<float>(int64_t{overscroll} + delta)) / size * 100;
    if (TruncToInt(pulledPercent) > overscrollPercent) {
        delta = TruncToInt(delta * overscrollRate);
    }
    // With the defaults, easing starts at 70 percent. For size 1000, overscroll 650 and delta 100,
    // the pull is 75 percent: delta becomes 60, the factor is 0.75, and the result 45.
    const int easingStart = 100 - remainVisiblePercent - EASING_PERCENT;
    if (TruncToInt(pulledPercent) <= easingStart) {
        return delta;
    }
    const float easedPercent = pulledPercent - easingStart;
    // The factor falls from 1 to 0 like a parabola.
    constexpr double STEEPNESS = 1.0 / (EASING_PERCENT * EASING_PERCENT);
    return easedPercent <= EASING_PERCENT
               ? TruncToInt((1 - STEEPNESS * easedPercent * easedPercent) * delta)
               : 0;
}

}  // namespace KIVO::QOR
