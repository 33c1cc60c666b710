#include "qorcoreui_adapter/canvas/bounds_canvas.h"

#include <algorithm>

#include "include/core/SkImage.h"
#include "include/core/SkPath.h"
#include "include/core/SkPathEffect.h"
#include "include/core/SkPicture.h"
#include "include/core/SkRRect.h"
#include "include/core/SkRegion.h"
#include "include/core/SkTextBlob.h"
#include "include/core/SkVertices.h"

namespace KIVO::QOR {
namespace {

constexpr int FAR = 1 << 20;  // beyond any window
/// The spare pixels for a thin stroke. Skia draws a stroke of less than a pixel as a faint
/// hairline, which also touches the pixels beside it.
constexpr float HAIRLINE = 1;
/// The spare pixels for a shape with slanting edges. A smoothed edge that slants also touches
/// pixels beside those that the shape covers.
constexpr float SLANT = 1;

}  // namespace

BoundsCanvas::BoundsCanvas() : SkNoDrawCanvas(SkIRect::MakeLTRB(-FAR, -FAR, FAR, FAR)) {}

void BoundsCanvas::AddFilled(const SkRect& bounds, const SkPaint* paint, float sparePixels) {
    SkPaint filled = paint != nullptr ? *paint : SkPaint();
    filled.setStyle(SkPaint::kFill_Style);
    filled.setPathEffect(nullptr);
    if (!filled.canComputeFastBounds()) {
        AddClip();
        return;
    }
    SkRect storage;
    SkRect pixels =
        getTotalMatrix().mapRect(filled.computeFastBounds(bounds.makeSorted(), &storage));
    if (!getTotalMatrix().isScaleTranslate()) {
        sparePixels = std::max(sparePixels, SLANT);
    }
    pixels.outset(sparePixels, sparePixels);
    if (pixels.isFinite() && pixels.intersect(SkRect::Make(getDeviceClipBounds()))) {
        drawnBounds_.join(pixels.roundOut());
    }
}

void BoundsCanvas::Add(const SkRect& bounds, const SkPaint& paint) {
    if (!paint.canComputeFastBounds()) {
        AddClip();
        return;
    }
    SkRect storage;
    const bool strokes = paint.getStyle() != SkPaint::kFill_Style;
    AddFilled(paint.computeFastBounds(bounds.makeSorted(), &storage), /*paint=*/nullptr,
              strokes ? HAIRLINE : 0);
}

// Called for each layer that the drawing saves. A layer that is not simply drawn over what is below
// it can also change pixels where it is empty.
SkCanvas::SaveLayerStrategy BoundsCanvas::getSaveLayerStrategy(const SaveLayerRec& layer) {
    const SkPaint* paint = layer.fPaint;
    if (paint != nullptr && (!paint->isSrcOver() || paint->getColorFilter() != nullptr)) {
        if (layer.fBounds != nullptr) {
            AddFilled(*layer.fBounds, /*paint=*/nullptr);
        } else {
            AddClip();
        }
    }
    return SkNoDrawCanvas::getSaveLayerStrategy(layer);
}

void BoundsCanvas::onDrawPaint(const SkPaint&) {
    AddClip();
}

void BoundsCanvas::onDrawPath(const SkPath& path, const SkPaint& paint) {
    if (path.isInverseFillType()) {
        AddClip();
        return;
    }
    // `outline` includes the path effect and the width of the stroke, but a hairline has no width.
    SkPath outline;
    const bool isHairline = !paint.getFillPath(path, &outline);
    const bool isThin = paint.getStyle() != SkPaint::kFill_Style &&
                        paint.getStrokeWidth() * getTotalMatrix().getMinScale() <= 1;
    AddFilled(outline.computeTightBounds(), &paint, isHairline || isThin ? HAIRLINE : 0);
}

void BoundsCanvas::onDrawRect(const SkRect& rect, const SkPaint& paint) {
    onDrawPath(SkPath::Rect(rect), paint);
}

void BoundsCanvas::onDrawOval(const SkRect& oval, const SkPaint& paint) {
    onDrawPath(SkPath::Oval(oval), paint);
}

void BoundsCanvas::onDrawRRect(const SkRRect& rect, const SkPaint& paint) {
    onDrawPath(SkPath::RRect(rect), paint);
}

void BoundsCanvas::onDrawDRRect(const SkRRect& outer, const SkRRect&, const SkPaint& paint) {
    onDrawRRect(outer, paint);
}

void BoundsCanvas::onDrawArc(const SkRect& oval, float, float, bool, const SkPaint& paint) {
    Add(oval, paint);
}

void BoundsCanvas::onDrawRegion(const SkRegion& region, const SkPaint& paint) {
    Add(SkRect::Make(region.getBounds()), paint);
}

void BoundsCanvas::onDrawPoints(PointMode mode, size_t count, const SkPoint points[],
                                const SkPaint& paint) {
    SkPaint pen = paint;
    pen.setStyle(SkPaint::kStroke_Style);
    if (mode == kPoints_PointMode && pen.getStrokeCap() == SkPaint::kButt_Cap) {
        pen.setStrokeCap(SkPaint::kSquare_Cap);  // Skia draws such points as squares
    }
    // A line leads from one point to the next. A single point is a line to itself.
    const size_t endOffset = mode == kPoints_PointMode ? 0 : 1;
    // Separate lines have two points each. The lines of a polygon share their points.
    const size_t pointsPerLine = mode == kLines_PointMode ? 2 : 1;
    for (size_t start = 0; start + endOffset < count; start += pointsPerLine) {
        onDrawPath(SkPath::Line(points[start], points[start + endOffset]), pen);
    }
}

void BoundsCanvas::onDrawTextBlob(const SkTextBlob* blob, float x, float y, const SkPaint& paint) {
    Add(blob->bounds().makeOffset(x, y), paint);
}

void BoundsCanvas::onDrawImage2(const SkImage* image, float x, float y, const SkSamplingOptions&,
                                const SkPaint* paint) {
    AddFilled(SkRect::Make(image->bounds()).makeOffset(x, y), paint);
}

void BoundsCanvas::onDrawImageRect2(const SkImage*, const SkRect&, const SkRect& destination,
                                    const SkSamplingOptions&, const SkPaint* paint,
                                    SrcRectConstraint) {
    AddFilled(destination, paint);
}

void BoundsCanvas::onDrawImageLattice2(const SkImage*, const Lattice&, const SkRect& destination,
                                       SkFilterMode, const SkPaint* paint) {
    AddFilled(destination, paint);
}

void BoundsCanvas::onDrawVerticesObject(const SkVertices* vertices, SkBlendMode,
                                        const SkPaint& paint) {
    AddFilled(vertices->bounds(), &paint);
}

void BoundsCanvas::onDrawPicture(const SkPicture* picture, const SkMatrix* matrix, const SkPaint*) {
    const SkAutoCanvasRestore restore(this, /*doSave=*/true);
    concat(matrix != nullptr ? *matrix : SkMatrix::I());
    picture->playback(this);
}

}  // namespace KIVO::QOR
