// Distances on both axes that stay in the range instead of wrapping.
#pragma once

#include <cstdint>

#include "base/numbers.h"
#include "qorcoreui_adapter/geometry/vector2.h"

namespace KIVO::QOR {

inline Vector2<int> SaturatedDifference(Vector2<int> a, Vector2<int> b) {
    return {SaturatedInt(int64_t{a.x} - b.x), SaturatedInt(int64_t{a.y} - b.y)};
}

inline Vector2<int> Reversed(Vector2<int> distance) {
    return SaturatedDifference({}, distance);
}

}  // namespace KIVO::QOR
