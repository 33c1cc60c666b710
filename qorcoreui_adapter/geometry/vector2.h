#pragma once

namespace KIVO::QOR {

/// A point or a vector.
template <typename T>
struct Vector2 {
    T x = 0;
    T y = 0;

    Vector2() = default;
    Vector2(T x, T y) : x(x), y(y) {}

    bool operator==(const Vector2&) const = default;
};

}  // namespace KIVO::QOR
