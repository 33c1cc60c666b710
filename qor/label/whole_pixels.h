#pragma once

#include <cmath>
#include <cstdint>

#include "base/numbers.h"

// The arithmetic of text components: it stops at the ends of int instead of wrapping.

namespace KIVO::QOR {

inline int CeilToInt(float length) {
    return TruncToInt(std::ceil(length));
}

template <typename... Lengths>
int SumOf(Lengths... lengths) {
    return SaturatedInt((int64_t{lengths} + ...));
}

/// What is left of `whole` when the parts are taken; may be negative.
template <typename... Lengths>
int RestOf(int whole, Lengths... parts) {
    return SaturatedInt(whole - (int64_t{parts} + ...));
}

}  // namespace KIVO::QOR
