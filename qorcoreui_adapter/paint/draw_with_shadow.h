#pragma once

#include "include/core/SkCanvas.h"
#include "include/core/SkColorFilter.h"
#include "include/core/SkMaskFilter.h"
#include "include/effects/SkImageFilters.h"
#include "qorcoreui_adapter/paint/qor_paint.h"

namespace KIVO::QOR {

/// Of shapes and text Skia blurs the outline, of images and vertices only the finished picture.
enum class ShadowOf { SHAPE, PICTURE };

/// Calls `draw(const SkPaint&)` for the paint's shadow, if it casts one, and then for the thing
/// itself. Every drawing with a QORPaint goes through here.
template <typename Draw>
void DrawWithShadow(SkCanvas& canvas, const QORPaint& paint, const Draw& draw,
                    ShadowOf kind = ShadowOf::SHAPE) {
    const QORBlurDrawLooper& shadow = paint.GetShadow();
    if (shadow.radius > 0) {
        SkPaint blurred = paint.GetSkPaint();
        const float sigma = BlurRadiusToSigma(shadow.radius);
        if (kind == ShadowOf::SHAPE) {
            blurred.setMaskFilter(SkMaskFilter::MakeBlur(kNormal_SkBlurStyle, sigma));
        } else {
            blurred.setImageFilter(SkImageFilters::Blur(sigma, sigma, blurred.refImageFilter()));
        }
        // In the shadow's colour, and no more opaque than what casts it.
        blurred.setColorFilter(SkColorFilters::Blend(shadow.color, SkBlendMode::kSrcIn));
        const SkMatrix matrix = canvas.getTotalMatrix();
        canvas.translate(shadow.dx, shadow.dy);
        draw(blurred);
        canvas.setMatrix(matrix);
    }
    draw(paint.GetSkPaint());
}

}  // namespace KIVO::QOR
