/*
 * Fills a text's background rectangle with either of two paint types: CanvasHolder takes a
 * QORPaint and SkCanvas an SkPaint, and both get the same ARGB color.
 */
#include "qorcoreui_adapter/text/decoration.h"

#include "qorcoreui_adapter/canvas/canvas_holder.h"

namespace KIVO::QOR {

void Decoration::DrawDecorBefore(SkCanvas* canvas, CanvasHolder* holder) const {
    const Rect rect(x, y, width, height);
    if (holder) {
        QORPaint paint;
        paint.SetColor(color.AsArgbInt());
        holder->DrawRect(rect, paint);
    } else if (canvas) {
        SkPaint paint;
        paint.setColor(color.AsArgbInt());
        canvas->drawRect(rect.ToSkRect(), paint);
    }
}

}  // namespace KIVO::QOR
