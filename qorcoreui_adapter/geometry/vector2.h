#pragma once

#include <type_traits>

#include "base/numbers.h"

namespace KIVO::QOR {

/// A point or a vector. Sums and differences of a Vector2<int> are clamped to the range of int.
template <typename T>
struct Vector2 {
    T x = 0;
    T y = 0;

    Vector2() = default;
    Vector2(T x, T y) : x(x), y(y) {}

    Vector2 operator+(const Vector2& other) const {
        if constexpr (std::is_same_v<T, int>) {
            return {SaturatingAdd(x, other.x), SaturatingAdd(y, other.y)};
        } else {
            return {x + other.x, y + other.y};
        }
    }
    Vector2 operator-(const Vector2& other) const {
        if constexpr (std::is_same_v<T, int>) {
            return {SaturatingSubtract(x, other.x), SaturatingSubtract(y, other.y)};
        } else {
            return {x - other.x, y - other.y};
        }
    }
    Vector2 operator-() const { return Vector2() - *this; }
    Vector2& operator+=(const Vector2& other) { return *this = *this + other; }
    Vector2& operator-=(const Vector2& other) { return *this = *this - other; }

    bool operator==(const Vector2&) const = default;
};

}  // namespace KIVO::QOR
