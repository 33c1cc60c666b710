#include "qorcoreui/scene/inner_area.h"

#include <algorithm>

namespace KIVO::QOR {

namespace {

/// Returns the pixels that lie wholly inside `rect`.
SkIRect WholePixels(const SkRect& rect, const SkMatrix& toPixels) {
    const SkIRect pixels = toPixels.mapRect(rect).roundIn();
    return pixels.isEmpty() ? SkIRect::MakeEmpty() : pixels;
}

SkIRect Intersect(const SkIRect& a, const SkIRect& b) {
    SkIRect intersection;
    return intersection.intersect(a, b) ? intersection : SkIRect::MakeEmpty();
}

/// Cuts off the end of the range that the cover reaches.
void CutRange(int32_t& start, int32_t& end, int32_t coverStart, int32_t coverEnd) {
    if (coverStart <= start) {
        start = std::max(start, coverEnd);
    } else if (end <= coverEnd) {
        end = std::min(end, coverStart);
    }
}

/// Returns the smallest rectangle around what `cover` leaves of `rect`.
SkIRect Cut(const SkIRect& rect, const SkIRect& cover) {
    const bool coversWidth = cover.fLeft <= rect.fLeft && rect.fRight <= cover.fRight;
    const bool coversHeight = cover.fTop <= rect.fTop && rect.fBottom <= cover.fBottom;
    SkIRect remaining = rect;
    if (coversWidth) {
        CutRange(remaining.fTop, remaining.fBottom, cover.fTop, cover.fBottom);
    }
    if (coversHeight) {
        CutRange(remaining.fLeft, remaining.fRight, cover.fLeft, cover.fRight);
    }
    return remaining.isEmpty() ? SkIRect::MakeEmpty() : remaining;
}

}  // namespace

InnerArea InnerArea::Of(const SkRRect& shape, const SkMatrix& toPixels) {
    if (shape.isEmpty() || !toPixels.isScaleTranslate()) {
        return InnerArea();
    }
    const SkVector upperLeft = shape.radii(SkRRect::kUpperLeft_Corner);
    const SkVector upperRight = shape.radii(SkRRect::kUpperRight_Corner);
    const SkVector lowerRight = shape.radii(SkRRect::kLowerRight_Corner);
    const SkVector lowerLeft = shape.radii(SkRRect::kLowerLeft_Corner);
    // `wide` lies between the upper and the lower corners, `high` between the left and the right.
    SkRect wide = shape.rect();
    wide.fTop += std::max(upperLeft.fY, upperRight.fY);
    wide.fBottom -= std::max(lowerLeft.fY, lowerRight.fY);
    SkRect high = shape.rect();
    high.fLeft += std::max(upperLeft.fX, lowerLeft.fX);
    high.fRight -= std::max(upperRight.fX, lowerRight.fX);
    return {WholePixels(wide, toPixels), WholePixels(high, toPixels)};
}

InnerArea InnerArea::Within(const InnerArea& other) const {
    return {Intersect(wide, other.wide), Intersect(high, other.high)};
}

SkIRect InnerArea::SubtractFrom(const SkIRect& rect) const {
    return Cut(Cut(rect, wide), high);
}

}  // namespace KIVO::QOR
