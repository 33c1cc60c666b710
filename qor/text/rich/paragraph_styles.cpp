#include "qor/text/rich/paragraph_styles.h"

#include "base/numbers.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"

namespace KIVO::QOR {

void LineHeightRichStyle::UpdateLineHeight(QORPaint::FontMetrics& metrics) const {
    const float height = metrics.bottom - metrics.top + metrics.leading;
    if (height <= 0 || NearlyEqual(lineHeight_, 0)) {
        return;
    }
    if (!scale_) {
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
    Brush brush = paint;
    brush.SetColor(color_);
    canvas.DrawRect(line, brush);
}

void BulletRichStyle::CustomDraw(CanvasHolder& canvas, QORPaint& paint, bool firstLine,
                                 const QORPaint::FontMetrics& metrics,
                                 const QORPoint& point) const {
    if (!firstLine) {
        return;
    }
    Brush brush = paint;
    if (hasColor_) {
        brush.SetColor(color_);
    }
    brush.SetStyle(SkPaint::kFill_Style);
    const auto radius = static_cast<float>(radius_);
    const float middle = (metrics.top + metrics.bottom - paint.GetLineHeightOffset()) / 2;
    canvas.DrawCircle(point.x + radius, point.y + middle, radius, brush);
}

}  // namespace KIVO::QOR
