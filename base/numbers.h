#pragma once

#include <cmath>
#include <cstdint>
#include <limits>

namespace KIVO::QOR {

/// The tolerance for comparing lengths, scales and colour components.
inline constexpr float EPSILON = std::numeric_limits<float>::epsilon();

/// Returns whether two values differ by at most EPSILON. False if one of them is NaN.
inline bool NearlyEqual(float a, float b) {
    return std::fabs(a - b) <= EPSILON;
}

// Conversion to int. ------------------------------------------------------------------------------
// Values outside the range of int become its smallest or largest value.

/// Returns the value without its fraction, or 0 for NaN.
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

inline int32_t CeilToInt(float value) {
    return TruncToInt(std::ceil(value));
}

inline int32_t SaturatedInt(int64_t value) {
    if (value > std::numeric_limits<int32_t>::max()) {
        return std::numeric_limits<int32_t>::max();
    }
    if (value < std::numeric_limits<int32_t>::min()) {
        return std::numeric_limits<int32_t>::min();
    }
    return static_cast<int32_t>(value);
}

/// Adds in 64 bits: only the result is limited to the range of int.
template <typename... Integers>
int32_t SaturatingAdd(Integers... values) {
    return SaturatedInt((int64_t{values} + ...));
}

/// Subtracts all `parts` from `whole`, in 64 bits like SaturatingAdd.
template <typename Integer, typename... Integers>
int32_t SaturatingSubtract(Integer whole, Integers... parts) {
    return SaturatedInt((int64_t{whole} - ... - int64_t{parts}));
}

}  // namespace KIVO::QOR
