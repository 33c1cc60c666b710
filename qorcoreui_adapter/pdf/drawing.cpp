/*
 * Computes the outlines of drawings in page coordinates and paints drawings into bitmaps with
 * Skia. Pixels maps an area of the page to a bitmap, and both of its public drawing methods lead
 * to DrawContent, which picks the Skia call for the kind of content. For a layer, DrawContent
 * calls Draw with the layer's drawings, so nested layers recurse on the same canvas.
 */
#include "qorcoreui_adapter/pdf/drawing.h"

#include <algorithm>
#include <cmath>

#include "include/core/SkPathEffect.h"

namespace KIVO::QOR::Pdf {
namespace {

/// Outlines are exact enough to enlarge the page this many times.
constexpr float ZOOM = 8;
/// The limits of a bitmap.
constexpr double MAX_PIXELS = 16e6;
constexpr double MAX_SIDE = 16384;

// The lowest of three densities wins. An area of 4000 x 3000 points at 2 pixels per point would
// exceed MAX_PIXELS, so the density falls to about 1.155 and the bitmap gets 4619 x 3465 pixels.
SkBitmap MakeBitmap(const SkIRect& area, double pixelsPerPoint) {
    const double width = area.width();
    const double height = area.height();
    pixelsPerPoint = std::min({pixelsPerPoint, std::sqrt(MAX_PIXELS / (width * height)),
                               MAX_SIDE / std::max(width, height)});
    SkBitmap bitmap;
    if (bitmap.tryAllocN32Pixels(static_cast<int>(std::ceil(width * pixelsPerPoint)),
                                 static_cast<int>(std::ceil(height * pixelsPerPoint)))) {
        bitmap.eraseColor(SK_ColorTRANSPARENT);
    }
    return bitmap;
}

}  // namespace

SkPath Drawing::Glyphs::GetPath() const {
    SkPath path;
    for (size_t i = 0; i < ids.size(); ++i) {
        SkPath glyph;
        if (font.getPath(ids[i], &glyph)) {
            path.addPath(glyph, positions[i].fX, positions[i].fY);
        }
    }
    return path;
}

SkRect Drawing::GetLocalBounds() const {
    SkMatrix inverse;
    return matrix.invert(&inverse) ? inverse.mapRect(SkRect::Make(bounds)) : SkRect::MakeEmpty();
}

SkPath Drawing::GetOutline(const SkPath& path) const {
    const SkRect visible = GetLocalBounds();  // Skia makes no dashes outside of it
    SkPath outline;
    // The stroke is computed before the matrix is applied, so that the matrix scales and skews its
    // width too. getFillPath returns false for a hairline, and `outline` is then only the line
    // itself.
    const bool isHairline =
        !paint.getFillPath(path, &outline, &visible, ZOOM * matrix.getMaxScale());
    outline.transform(matrix);
    if (isHairline) {
        // A hairline is 1 point wide on the page, whatever the matrix.
        SkPaint pen = paint;
        // The first call has already applied the path effect.
        pen.setPathEffect(nullptr);
        pen.setStrokeWidth(1);
        pen.getFillPath(SkPath(outline), &outline, /*cullRect=*/nullptr, ZOOM);
    }
    return outline;
}

Pixels::Pixels(const SkIRect& area, float pixelsPerPoint)
    : area_(area),
      bitmap_(MakeBitmap(area, pixelsPerPoint)),
      canvas_(bitmap_),
      pageToPixels_(SkMatrix::RectToRect(SkRect::Make(area), SkRect::Make(bitmap_.bounds()))) {}

void Pixels::Draw(std::span<const Drawing> drawings) {
    for (const Drawing& drawing : drawings) {
        if (!SkIRect::Intersects(drawing.bounds, area_)) {
            continue;
        }
        const SkAutoCanvasRestore restore(&canvas_, /*doSave=*/true);
        // The clips are in page coordinates, so they are set before DrawContent brings in the
        // drawing's own matrix.
        canvas_.setMatrix(pageToPixels_);
        for (const SkPath& clip : drawing.clips) {
            canvas_.clipPath(clip, /*doAntiAlias=*/true);
        }
        DrawContent(drawing, drawing.paint);
    }
}

void Pixels::DrawWithoutClips(const Drawing& drawing) {
    SkPaint paint = drawing.paint;
    paint.setBlendMode(SkBlendMode::kSrcOver);  // the caller blends the pixels with the page
    DrawContent(drawing, paint);
}

void Pixels::DrawContent(const Drawing& drawing, SkPaint paint) {
    if (bitmap_.drawsNothing()) {
        return;
    }
    const SkAutoCanvasRestore restore(&canvas_, /*doSave=*/true);
    // Replaces the matrix instead of adding to it, because Draw may run inside a layer whose
    // matrix is still set.
    canvas_.setMatrix(pageToPixels_ * drawing.matrix);
    // If the matrix scales by 4, the width becomes 0.25, which is 1 point on the page.
    if (paint.getStyle() == SkPaint::kStroke_Style && paint.getStrokeWidth() == 0) {
        // Skia would draw a hairline 1 pixel wide. It has to be 1 point wide.
        paint.setStrokeWidth(1 / drawing.matrix.mapRadius(1));
    }

    if (const auto* path = std::get_if<SkPath>(&drawing.content)) {
        canvas_.drawPath(*path, paint);
    } else if (const auto* glyphs = std::get_if<Drawing::Glyphs>(&drawing.content)) {
        canvas_.drawGlyphs(static_cast<int>(glyphs->ids.size()), glyphs->ids.data(),
                           glyphs->positions.data(), {0, 0}, glyphs->font, paint);
    } else if (const auto* image = std::get_if<Drawing::Image>(&drawing.content)) {
        canvas_.drawImageRect(image->image, image->source, image->destination, image->sampling,
                              &paint, SkCanvas::kStrict_SrcRectConstraint);
    } else if (const auto* layer = std::get_if<Drawing::Layer>(&drawing.content)) {
        // `restore` ends this layer on return. Only then are the paint's alpha and blend mode
        // applied, to all of the layer's drawings together.
        canvas_.saveLayer(layer->bounds ? &*layer->bounds : nullptr, &paint);
        Draw(layer->drawings);
    } else {
        std::get<Drawing::Call>(drawing.content)(canvas_, paint);
    }
}

}  // namespace KIVO::QOR::Pdf
