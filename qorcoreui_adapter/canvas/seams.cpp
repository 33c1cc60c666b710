#include "qorcoreui_adapter/canvas/seams.h"

#include <algorithm>
#include <cmath>

#include "include/core/SkShader.h"

// A seam is a line of background that shows where two shapes touch inside a row or column of
// pixels. See seams.h.

namespace KIVO::QOR {

namespace {

/// The share of the background that still shows through opaque shapes. It is too little to be seen.
constexpr float INVISIBLE = 1.0f / 256;
/// The thickness in pixels below which a shape counts as a separator line. Such a line stays as it
/// is, or its thickness would seem to change as it moves.
constexpr float THICKEST_LINE = 3;

/// Returns whether both edges lie on whole units. Components lie on whole units, so other edges
/// touch no neighbour.
bool IsWhole(float start, float end) {
    return start == std::round(start) && end == std::round(end);
}

/// Returns whether the seams of the shape can be closed: it has to be filled, with soft edges,
/// neither rotated nor blurred, and only the paint's alpha may make it translucent. Returns false
/// for a canvas without pixels, such as that of a picture: where the pixels will lie is not known
/// yet.
bool CanCloseSeams(const SkCanvas& canvas, const SkPaint& paint) {
    SkPixmap pixels;
    return paint.isAntiAlias() && paint.getStyle() == SkPaint::kFill_Style &&
           paint.getAlpha() > 0 && paint.isSrcOver() && paint.getMaskFilter() == nullptr &&
           paint.getPathEffect() == nullptr &&
           (paint.getShader() == nullptr || paint.getShader()->isOpaque()) &&
           canvas.getTotalMatrix().isScaleTranslate() &&
           const_cast<SkCanvas&>(canvas).peekPixels(&pixels);
}

/// Moves the left and right edge of a shape, or its top and bottom edge.
class EdgeMover {
public:
    /// `alpha` is that of the shape.
    explicit EdgeMover(float alpha) : transparency_(std::max(1 - alpha, INVISIBLE)) {}

    /// Moves both edges outwards, in pixels. An edge that lies between two pixels stays, and so do
    /// both edges of a thin line.
    void MoveOutwards(float& start, float& end) const {
        if (end - start < THICKEST_LINE) {
            return;
        }
        // The whole pixels between the first and the last pixel that the shape touches.
        const float innerStart = std::floor(start) + 1;
        const float innerEnd = std::ceil(end) - 1;
        start = innerStart - Cover(innerStart - start);
        end = innerEnd + Cover(end - innerEnd);
    }

private:
    /// Returns how much of a pixel to cover if the shape reaches over `part` of it: so much that
    /// transparency_ ^ part of the background shows through. For shapes that fill a pixel together,
    /// these powers multiply to transparency_, which is what a single shape lets through.
    float Cover(float part) const {
        return (1 - std::pow(transparency_, part)) / (1 - transparency_);
    }

    float transparency_;  // the share of the background that shows through the shape
};

/// Returns whether a side has a straight part between the radii at its ends.
bool IsStraight(float length, float radius, float otherRadius) {
    return length - radius - otherRadius > 0.5f;
}

/// Does the work of CloseSeams, but moves only the given pairs of edges.
SkRect Close(const SkRect& rect, bool closeLeftRight, bool closeTopBottom, const SkCanvas& canvas,
             const SkPaint& paint) {
    const SkMatrix matrix = canvas.getTotalMatrix();
    SkRect pixels = matrix.mapRect(rect);
    SkMatrix inverse;
    // Edges that lie between two pixels have no seams.
    const bool hasSeams = pixels != SkRect::Make(pixels.round());
    if (!hasSeams || !CanCloseSeams(canvas, paint) || !matrix.invert(&inverse)) {
        return rect;
    }
    const EdgeMover mover(paint.getAlphaf());
    if (closeLeftRight && IsWhole(rect.fLeft, rect.fRight)) {
        mover.MoveOutwards(pixels.fLeft, pixels.fRight);
    }
    if (closeTopBottom && IsWhole(rect.fTop, rect.fBottom)) {
        mover.MoveOutwards(pixels.fTop, pixels.fBottom);
    }
    return inverse.mapRect(pixels);
}

}  // namespace

SkRect CloseSeams(const SkRect& rect, const SkCanvas& canvas, const SkPaint& paint) {
    return Close(rect, /*closeLeftRight=*/true, /*closeTopBottom=*/true, canvas, paint);
}

SkRRect CloseSeams(const SkRRect& rounded, const SkCanvas& canvas, const SkPaint& paint) {
    const SkVector radii[] = {
        rounded.radii(SkRRect::kUpperLeft_Corner), rounded.radii(SkRRect::kUpperRight_Corner),
        rounded.radii(SkRRect::kLowerRight_Corner), rounded.radii(SkRRect::kLowerLeft_Corner)};
    const auto& [upperLeft, upperRight, lowerRight, lowerLeft] = radii;
    const bool closeLeftRight = IsStraight(rounded.height(), upperLeft.fY, lowerLeft.fY) ||
                                IsStraight(rounded.height(), upperRight.fY, lowerRight.fY);
    const bool closeTopBottom = IsStraight(rounded.width(), upperLeft.fX, upperRight.fX) ||
                                IsStraight(rounded.width(), lowerLeft.fX, lowerRight.fX);
    SkRRect closed;
    closed.setRectRadii(Close(rounded.rect(), closeLeftRight, closeTopBottom, canvas, paint),
                        radii);
    return closed;
}

SkPath CloseSeams(const SkPath& path, const SkCanvas& canvas, const SkPaint& paint) {
    SkRect rect;
    SkRRect rounded;
    if (path.isInverseFillType() || !(path.isRRect(&rounded) || path.isRect(&rect))) {
        return path;
    }
    if (rounded.isEmpty()) {  // the path is a rectangle without rounded corners
        rounded.setRect(rect);
    }
    const SkRRect closed = CloseSeams(rounded, canvas, paint);
    return closed == rounded ? path : SkPath::RRect(closed);
}

}  // namespace KIVO::QOR
