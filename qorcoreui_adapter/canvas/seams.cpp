#include "qorcoreui_adapter/canvas/seams.h"

#include <algorithm>
#include <cmath>

#include "include/core/SkShader.h"

namespace KIVO::QOR {

namespace {

/// How much of the background may shine through opaque shapes: less than can be seen.
constexpr float INVISIBLE = 1.0f / 256;
/// Pixels. Thinner shapes are separator lines: widened, they would change weight as they move.
constexpr float THICKEST_LINE = 3;

/// Only edges on whole units can touch a neighbour.
bool IsWhole(float start, float end) {
    return start == std::round(start) && end == std::round(end);
}

/// Neither turned, outlined nor blurred, and as opaque as the paint's alpha says. A canvas without
/// pixels is drawn nobody knows where.
bool HasSeams(const SkCanvas& canvas, const SkPaint& paint) {
    SkPixmap pixels;
    return paint.isAntiAlias() && paint.getStyle() == SkPaint::kFill_Style &&
           paint.getAlpha() > 0 && paint.isSrcOver() && paint.getMaskFilter() == nullptr &&
           paint.getPathEffect() == nullptr &&
           (paint.getShader() == nullptr || paint.getShader()->isOpaque()) &&
           canvas.getTotalMatrix().isScaleTranslate() &&
           const_cast<SkCanvas&>(canvas).peekPixels(&pixels);
}

class Axis {
public:
    explicit Axis(float alpha) : through_(std::max(1 - alpha, INVISIBLE)) {}

    /// Moves the ends, in pixels.
    void Close(float& start, float& end) const {
        if (end - start < THICKEST_LINE) {
            return;
        }
        const float first = std::floor(start) + 1;
        const float last = std::ceil(end) - 1;
        start = first - Cover(first - start);
        end = last + Cover(end - last);
    }

private:
    /// How much of a pixel to cover for a part of it: n shapes with an nth each then let as much
    /// through as one that fills the pixel.
    float Cover(float part) const { return (1 - std::pow(through_, part)) / (1 - through_); }

    float through_;
};

/// Whether the radii at the ends of a side leave some of it straight.
bool IsStraight(float length, float radius, float otherRadius) {
    return length - radius - otherRadius > 0.5f;
}

SkRect Close(const SkRect& rect, bool closeLeftRight, bool closeTopBottom, const SkCanvas& canvas,
             const SkPaint& paint) {
    const SkMatrix matrix = canvas.getTotalMatrix();
    SkRect pixels = matrix.mapRect(rect);
    SkMatrix inverse;
    if (pixels == SkRect::Make(pixels.round()) || !HasSeams(canvas, paint) ||
        !matrix.invert(&inverse)) {
        return rect;
    }
    const Axis axis(paint.getAlphaf());
    if (closeLeftRight && IsWhole(rect.fLeft, rect.fRight)) {
        axis.Close(pixels.fLeft, pixels.fRight);
    }
    if (closeTopBottom && IsWhole(rect.fTop, rect.fBottom)) {
        axis.Close(pixels.fTop, pixels.fBottom);
    }
    return inverse.mapRect(pixels);
}

}  // namespace

SkRect CloseSeams(const SkRect& rect, const SkCanvas& canvas, const SkPaint& paint) {
    return Close(rect, true, true, canvas, paint);
}

SkRRect CloseSeams(const SkRRect& rounded, const SkCanvas& canvas, const SkPaint& paint) {
    const SkVector radii[] = {
        rounded.radii(SkRRect::kUpperLeft_Corner), rounded.radii(SkRRect::kUpperRight_Corner),
        rounded.radii(SkRRect::kLowerRight_Corner), rounded.radii(SkRRect::kLowerLeft_Corner)};
    const auto& [upperLeft, upperRight, lowerRight, lowerLeft] = radii;
    const bool hasSides = IsStraight(rounded.height(), upperLeft.fY, lowerLeft.fY) ||
                          IsStraight(rounded.height(), upperRight.fY, lowerRight.fY);
    const bool hasEnds = IsStraight(rounded.width(), upperLeft.fX, upperRight.fX) ||
                         IsStraight(rounded.width(), lowerLeft.fX, lowerRight.fX);
    SkRRect closed;
    closed.setRectRadii(Close(rounded.rect(), hasSides, hasEnds, canvas, paint), radii);
    return closed;
}

SkPath CloseSeams(const SkPath& path, const SkCanvas& canvas, const SkPaint& paint) {
    SkRect rect;
    SkRRect rounded;
    if (path.isInverseFillType() || !(path.isRRect(&rounded) || path.isRect(&rect))) {
        return path;
    }
    if (rounded.isEmpty()) {
        rounded.setRect(rect);
    }
    const SkRRect closed = CloseSeams(rounded, canvas, paint);
    return closed == rounded ? path : SkPath::RRect(closed);
}

}  // namespace KIVO::QOR
