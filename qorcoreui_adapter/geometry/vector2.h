#pragma once

namespace KIVO::QOR {

/// A point or a vector.
template <typename T>
struct Vector2 {
    T x = 0;
    T y = 0;

    Vector2() = default;
    Vector2(T x, T y) : x(x), y(y) {}

    Vector2 operator+(const Vector2& other) const { return {x + other.x, y + other.y}; }
    Vector2 operator-(const Vector2& other) const { return {x - other.x, y - other.y}; }
    Vector2& operator+=(const Vector2& other) { return *this = *this + other; }
    Vector2& operator-=(const Vector2& other) { return *this = *this - other; }

    bool operator==(const Vector2&) const = default;
};

}  // namespace KIVO::QOR
