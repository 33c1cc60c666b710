#pragma once

#include <cmath>

#include "qorcoreui_adapter/geometry/vector2.h"

// Vector arithmetic for the plane shapes, in single precision.

namespace KIVO::QOR {

inline float Dot(const Vector2<float>& a, const Vector2<float>& b) {
    return a.x * b.x + a.y * b.y;
}

inline float Cross(const Vector2<float>& a, const Vector2<float>& b) {
    return a.x * b.y - a.y * b.x;
}

inline float Length(const Vector2<float>& v) {
    return std::sqrt(Dot(v, v));
}

}  // namespace KIVO::QOR
