#include "qorcoreui_adapter/canvas/seams.h"

#include <algorithm>
#include <cmath>

namespace KIVO::QOR {

namespace {

/// Of the background, what may be left below opaque shapes: less than shows.
constexpr float INVISIBLE = 1.0f / 256;

bool IsWhole(const SkRect& rect) {
    return rect == SkRect::Make(rect.round());
}

/// What shares an edge with another ends at whole units, and is neither turned, outlined nor
/// blurred. A canvas without pixels is drawn nobody knows where.
bool HasSeams(const SkRect& rect, const SkCanvas& canvas, const SkPaint& paint,
              const SkMatrix& matrix) {
    SkPixmap pixels;
    return IsWhole(rect) && paint.isAntiAlias() && paint.getStyle() == SkPaint::kFill_Style &&
           paint.getAlpha() > 0 && paint.isSrcOver() && paint.getMaskFilter() == nullptr &&
           paint.getPathEffect() == nullptr && matrix.isScaleTranslate() &&
           const_cast<SkCanvas&>(canvas).peekPixels(&pixels);
}

class Axis {
public:
    explicit Axis(float alpha) : through_(std::max(1 - alpha, INVISIBLE)) {}

    /// Moves the ends, in pixels. What is thinner than one is a line, and keeps its weight.
    void Close(float& start, float& end) const {
        if (end - start < 1) {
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

}  // namespace

SkRect CloseSeams(const SkRect& rect, const SkCanvas& canvas, const SkPaint& paint) {
    const SkMatrix matrix = canvas.getTotalMatrix();
    SkRect pixels = matrix.mapRect(rect);
    SkMatrix inverse;
    if (IsWhole(pixels) || pixels.isEmpty() || !HasSeams(rect, canvas, paint, matrix) ||
        !matrix.invert(&inverse)) {
        return rect;
    }
    const Axis axis(paint.getAlphaf());
    axis.Close(pixels.fLeft, pixels.fRight);
    axis.Close(pixels.fTop, pixels.fBottom);
    return inverse.mapRect(pixels);
}

SkRRect CloseSeams(const SkRRect& rounded, const SkCanvas& canvas, const SkPaint& paint) {
    const SkRect bounds = CloseSeams(rounded.rect(), canvas, paint);
    if (bounds == rounded.rect()) {
        return rounded;
    }
    const SkVector radii[] = {
        rounded.radii(SkRRect::kUpperLeft_Corner), rounded.radii(SkRRect::kUpperRight_Corner),
        rounded.radii(SkRRect::kLowerRight_Corner), rounded.radii(SkRRect::kLowerLeft_Corner)};
    SkRRect closed;
    closed.setRectRadii(bounds, radii);
    return closed;
}

}  // namespace KIVO::QOR
