/*
 * Implements the paragraph styles that do more than store values: one rewrites the font metrics of
 * a line, and two draw on a canvas. The drawing styles change colour and style on a copy of the
 * caller's paint, so that the paint can be used for the next line or text as it was.
 */
#include "qor/text/rich/paragraph_styles.h"

#include "base/numbers.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"

namespace KIVO::QOR {
namespace {

/// Returns the brush in this colour. Removes its shader, which would replace the colour.
Brush WithColor(Brush brush, uint32_t color) {
    brush.SetShader(sk_sp<SkShader>());
    brush.SetColor(color);
    return brush;
}

}  // namespace

void LineHeightRichStyle::UpdateLineHeight(QORPaint::FontMetrics& metrics) const {
    const float height = metrics.bottom - metrics.top + metrics.leading;
    if (height <= 0 || NearlyEqual(lineHeight_, 0)) {
        return;
    }
    if (!scale_) {
        // Solves bottom - top + leading = lineHeight_ for the leading. It becomes negative if the
        // line is to be lower than its letters: for a top of -30, a bottom of 8 and a height of
        // 20, it is -18.
        metrics.leading = lineHeight_ + metrics.top - metrics.bottom;
        return;
    }
    const float factor = lineHeight_ / height;
    for (float* value :
         {&metrics.top, &metrics.bottom, &metrics.ascent, &metrics.descent, &metrics.leading}) {
        *value *= factor;
    }
}

void LineBackgroundRichStyle::CustomDrawLineBG(CanvasHolder& canvas, QORPaint& paint,
                                               const Rect& line) const {
    canvas.DrawRect(line, WithColor(paint, color_));
}

void BulletRichStyle::CustomDraw(CanvasHolder& canvas, QORPaint& paint, bool firstLine,
                                 const QORPaint::FontMetrics& metrics,
                                 const QORPoint& point) const {
    if (!firstLine) {
        return;
    }
    Brush brush = hasColor_ ? WithColor(paint, color_) : paint;
    // A paint that strokes would give a ring.
    brush.SetStyle(SkPaint::kFill_Style);
    const auto radius = static_cast<float>(radius_);
    // `metrics.bottom` is expected to include the extra line spacing below the letters.
    const float middle = (metrics.top + metrics.bottom - paint.GetLineHeightOffset()) / 2;
    canvas.DrawCircle(point.x + radius, point.y + middle, radius, brush);
}

}  // namespace KIVO::QOR
