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
    /// The smallest rectangle that holds what the area leaves free of `rect`.
    SkIRect CutFrom(const SkIRect& rect) const;
};

}  // namespace KIVO::QOR
