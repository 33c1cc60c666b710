#pragma once

#include "include/core/SkCanvas.h"
#include "qorcoreui_adapter/paint/qor_paint.h"

namespace KIVO::QOR {

/// What Skia blurs: the outline of shapes and text, but only the finished picture of images and
/// vertices.
enum class ShadowOf { SHAPE, PICTURE };

/// What draws the paint's shadow: blurred, and all in the shadow's colour.
SkPaint MakeShadowPaint(const Brush& paint, ShadowOf kind);

/// Calls `draw(const SkPaint&)` for the paint's shadow, if it casts one, and then for the thing
/// itself. Every drawing with a paint goes through here.
template <typename Draw>
void DrawWithShadow(SkCanvas& canvas, const Brush& paint, const Draw& draw,
                    ShadowOf kind = ShadowOf::SHAPE) {
    const QORBlurDrawLooper& shadow = paint.GetShadow();
    if (shadow.radius > 0) {
        const SkAutoCanvasRestore restore(&canvas, /*doSave=*/true);
        canvas.translate(shadow.dx, shadow.dy);
        draw(MakeShadowPaint(paint, kind));
    }
    draw(paint.GetSkPaint());
}

}  // namespace KIVO::QOR
