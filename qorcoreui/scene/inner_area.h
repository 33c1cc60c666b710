#pragma once

#include "include/core/SkMatrix.h"
#include "include/core/SkRRect.h"
#include "include/core/SkRect.h"

namespace KIVO::QOR {

/// An area that an opaque layer surely fills, or that a clip surely lets through. PlayList uses it
/// to leave out what is hidden.
///
/// It consists of two rectangles of whole pixels inside a rounded rectangle. `wide` has the full
/// width and lies between the upper and the lower corners. `high` has the full height and lies
/// between the left and the right corners. If no corner is rounded, both are equal.
struct InnerArea {
    SkIRect wide = SkIRect::MakeEmpty();
    SkIRect high = SkIRect::MakeEmpty();

    /// Returns the inner area of `shape`. It is empty if the matrix does more than scale and move.
    static InnerArea Of(const SkRRect& shape, const SkMatrix& toPixels);

    bool IsEmpty() const { return wide.isEmpty() && high.isEmpty(); }
    /// Returns an area that lies inside both areas. It need not include all that they have in
    /// common.
    InnerArea Within(const InnerArea& other) const;
    /// Returns what is left of `rect` without the area. The result is a rectangle, so it may still
    /// include parts of the area.
    SkIRect SubtractFrom(const SkIRect& rect) const;
};

}  // namespace KIVO::QOR
