#pragma once

#include <algorithm>
#include <cstdint>
#include <type_traits>

#include "base/numbers.h"
#include "include/core/SkRect.h"

namespace KIVO::QOR {

/// A rectangle of floats.
struct Rect {
    float x = 0;
    float y = 0;
    float width = 0;
    float height = 0;

    Rect() = default;
    Rect(float x, float y, float width, float height) : x(x), y(y), width(width), height(height) {}

    static Rect FromSkRect(const SkRect& rect) {
        return Rect(rect.fLeft, rect.fTop, rect.fRight - rect.fLeft, rect.fBottom - rect.fTop);
    }
    SkRect ToSkRect() const { return SkRect::MakeLTRB(x, y, x + width, y + height); }

    float Right() const { return x + width; }
    float Bottom() const { return y + height; }

    void Move(float dx, float dy) {
        x += dx;
        y += dy;
    }

    /// Despite its name, returns whether the point lies inside or on an edge.
    bool Intersect(float px, float py) const {
        return x <= px && px <= x + width && y <= py && py <= y + height;
    }

    bool operator==(const Rect&) const = default;
};

template <typename T>
struct SizeT {
    T width = 0;
    T height = 0;

    bool operator==(const SizeT&) const = default;
};

/// A rectangle of integers. Edges and sizes that would leave the range of int are clamped to it.
template <typename T>
struct RectT {
    static_assert(std::is_integral_v<T>, "Rect is the rectangle of floats");

    T x = 0;
    T y = 0;
    T width = 0;
    T height = 0;

    RectT() = default;
    RectT(T x, T y, T width, T height) : x(x), y(y), width(width), height(height) {}

    T Right() const { return SaturatedInt(WideRight()); }
    T Bottom() const { return SaturatedInt(WideBottom()); }

    bool IsEmpty() const { return width <= 0 || height <= 0; }

    /// Returns whether no part of `other` lies outside this rectangle.
    bool Contains(const RectT& other) const {
        return x <= other.x && y <= other.y && other.WideRight() <= WideRight() &&
               other.WideBottom() <= WideBottom();
    }

    /// Returns whether the intersection has an area.
    bool Overlaps(const RectT& other) const {
        return std::max(x, other.x) < std::min(WideRight(), other.WideRight()) &&
               std::max(y, other.y) < std::min(WideBottom(), other.WideBottom());
    }

    /// Returns the smallest rectangle that contains both, even if one of them is empty. Returns
    /// (0, 0, 0, 0) if the result has no area.
    RectT JoinRect(const RectT& other) const {
        return FromEdges(std::min(x, other.x), std::min(y, other.y),
                         std::max(WideRight(), other.WideRight()),
                         std::max(WideBottom(), other.WideBottom()));
    }

    /// Returns the intersection, or (0, 0, 0, 0) if that has no area.
    RectT IntersectRect(const RectT& other) const {
        return FromEdges(std::max(x, other.x), std::max(y, other.y),
                         std::min(WideRight(), other.WideRight()),
                         std::min(WideBottom(), other.WideBottom()));
    }

    Rect ToRect() const {
        return Rect(static_cast<float>(x), static_cast<float>(y), static_cast<float>(width),
                    static_cast<float>(height));
    }

    bool operator==(const RectT&) const = default;

private:
    int64_t WideRight() const { return static_cast<int64_t>(x) + width; }
    int64_t WideBottom() const { return static_cast<int64_t>(y) + height; }

    static RectT FromEdges(int64_t left, int64_t top, int64_t right, int64_t bottom) {
        if (right <= left || bottom <= top) {
            return RectT();
        }
        return RectT(static_cast<T>(left), static_cast<T>(top), SaturatedInt(right - left),
                     SaturatedInt(bottom - top));
    }
};

}  // namespace KIVO::QOR
