#pragma once

#include <cmath>
#include <cstdint>
#include <limits>

namespace KIVO::QOR {

/// The tolerance of every comparison of lengths, scales and colour components.
inline constexpr float EPSILON = std::numeric_limits<float>::epsilon();

/// Whether two values differ by at most EPSILON. A NaN equals nothing.
inline bool NearlyEqual(float a, float b) {
    return std::fabs(a - b) <= EPSILON;
}

/// The value without its fraction; the nearest integer there is for one beyond the range, 0 for
/// NaN.
inline int32_t TruncToInt(double value) {
    if (std::isnan(value)) {
        return 0;
    }
    if (value >= 2147483647.0) {
        return std::numeric_limits<int32_t>::max();
    }
    if (value <= -2147483648.0) {
        return std::numeric_limits<int32_t>::min();
    }
    return static_cast<int32_t>(value);
}

/// A sum or difference that stays in the range instead of wrapping.
inline int32_t SaturatedInt(int64_t value) {
    if (value > std::numeric_limits<int32_t>::max()) {
        return std::numeric_limits<int32_t>::max();
    }
    if (value < std::numeric_limits<int32_t>::min()) {
        return std::numeric_limits<int32_t>::min();
    }
    return static_cast<int32_t>(value);
}

}  // namespace KIVO::QOR
