#pragma once

#include "include/core/SkMatrix.h"
#include "include/core/SkRRect.h"
#include "include/core/SkRect.h"

namespace KIVO::QOR {

/// What surely lies inside a rounded rectangle, in whole pixels: one rectangle as wide as it and
/// one as high, each between the corners. Where no corner is rounded they are the same.
struct InnerArea {
    SkIRect wide = SkIRect::MakeEmpty();
    SkIRect high = SkIRect::MakeEmpty();

    /// Empty for a shape that the matrix turns.
    static InnerArea Of(const SkRRect& shape, const SkMatrix& toPixels);

    bool IsEmpty() const { return wide.isEmpty() && high.isEmpty(); }
    /// What lies inside both, as far as that is known.
    InnerArea Within(const InnerArea& other) const;
    /// Returns what is left of `rect` without the area. The result is a rectangle, so it may still
    /// include parts of the area.
    SkIRect SubtractFrom(const SkIRect& rect) const;
};

}  // namespace KIVO::QOR
