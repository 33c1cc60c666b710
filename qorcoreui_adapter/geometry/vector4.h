#pragma once

namespace KIVO::QOR {

/// Four values. For the sides of a rectangle, they are left, top, right and bottom.
template <typename T>
struct Vector4 {
    T x = 0;
    T y = 0;
    T z = 0;
    T w = 0;

    Vector4() = default;
    Vector4(T x, T y, T z, T w) : x(x), y(y), z(z), w(w) {}

    bool operator==(const Vector4&) const = default;
};

}  // namespace KIVO::QOR
