#pragma once

#include "include/core/SkCanvas.h"
#include "qorcoreui_adapter/paint/qor_paint.h"

namespace KIVO::QOR {

/// What casts the shadow. SHAPE stands for shapes and text, of which Skia blurs the outline.
/// PICTURE stands for images and vertices, which Skia can only blur as a finished picture.
enum class ShadowOf { SHAPE, PICTURE };

/// Returns a paint that draws the shadow of `paint`: blurred, and all in the colour of the shadow.
SkPaint MakeShadowPaint(const Brush& paint, ShadowOf kind);

/// Calls `draw(const SkPaint&)` for the shadow, if the paint has one, and then for the drawing
/// itself. Everything that is drawn with a Brush goes through this function, or it has no shadow.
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
