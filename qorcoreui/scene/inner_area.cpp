#include "qorcoreui/scene/inner_area.h"

#include <algorithm>

namespace KIVO::QOR {

namespace {

SkIRect WholePixels(const SkRect& rect, const SkMatrix& toPixels) {
    const SkIRect pixels = toPixels.mapRect(rect).roundIn();
    return pixels.isEmpty() ? SkIRect::MakeEmpty() : pixels;
}

SkIRect Common(const SkIRect& a, const SkIRect& b) {
    SkIRect common;
    return common.intersect(a, b) ? common : SkIRect::MakeEmpty();
}

/// Returns the smallest rectangle around what `cover` leaves of `rect`. It is smaller than `rect`
/// only if the cover extends from edge to edge.
SkIRect Cut(const SkIRect& rect, const SkIRect& cover) {
    SkIRect left = rect;
    if (cover.fLeft <= rect.fLeft && rect.fRight <= cover.fRight) {
        if (cover.fTop <= rect.fTop) {
            left.fTop = std::max(rect.fTop, cover.fBottom);
        } else if (rect.fBottom <= cover.fBottom) {
            left.fBottom = std::min(rect.fBottom, cover.fTop);
        }
    }
    if (cover.fTop <= rect.fTop && rect.fBottom <= cover.fBottom) {
        if (cover.fLeft <= rect.fLeft) {
            left.fLeft = std::max(rect.fLeft, cover.fRight);
        } else if (rect.fRight <= cover.fRight) {
            left.fRight = std::min(rect.fRight, cover.fLeft);
        }
    }
    return left.isEmpty() ? SkIRect::MakeEmpty() : left;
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
    SkRect wide = shape.rect();
    wide.fTop += std::max(upperLeft.fY, upperRight.fY);
    wide.fBottom -= std::max(lowerLeft.fY, lowerRight.fY);
    SkRect high = shape.rect();
    high.fLeft += std::max(upperLeft.fX, lowerLeft.fX);
    high.fRight -= std::max(upperRight.fX, lowerRight.fX);
    return {WholePixels(wide, toPixels), WholePixels(high, toPixels)};
}

InnerArea InnerArea::Within(const InnerArea& other) const {
    return {Common(wide, other.wide), Common(high, other.high)};
}

SkIRect InnerArea::SubtractFrom(const SkIRect& rect) const {
    return Cut(Cut(rect, wide), high);
}

}  // namespace KIVO::QOR
