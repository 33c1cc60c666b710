#include "qor/text/rich/text_form_rich_style.h"

#include "base/numbers.h"

namespace KIVO::QOR {

TextFormRichStyle::TextFormRichStyle(const TextForm& form)
    : PaintRichStyle(TypeID::TEXT_FORM, AFFECT_METRICS | DECORATION), form_(form) {
    if (form_.IsMarkLineHeight()) {
        SetCapability(GetCapability() | UPDATE_LINE_HEIGHT);
    }
}

void TextFormRichStyle::UpdatePaint(QORPaint& paint) const {
    paint.SetColor(form_.GetTextColor());
    paint.SetBackgroundColor(form_.GetBackgroundColor());
    paint.SetFont(form_.GetFont());
    paint.SetScaleX(form_.GetScaleX());
    paint.SetStrikeThrough(form_.GetStrikethrough());
    paint.SetUnderline(form_.GetUnderline());
    paint.SetDecorationColor(form_.GetTextColor());
    if (!form_.GetSuperscript() && !form_.GetSubscript()) {
        paint.SetTextSize(form_.GetScaledTextSize());
        return;
    }
    // Superscripts and subscripts are as large as half the ascent, which is negative. Superscripts
    // are raised by that, and subscripts lowered by the descent.
    const QORPaint::FontMetrics metrics = paint.GetFontMetrics();
    const float halfAscent = metrics.ascent / 2;
    paint.SetBaselineShift(TruncToInt(form_.GetSuperscript() ? halfAscent : metrics.descent));
    paint.SetTextSize(TruncToInt(-halfAscent));
}

void TextFormRichStyle::UpdateLineHeight(QORPaint::FontMetrics& metrics) const {
    if (form_.IsMarkLineHeight() && !NearlyEqual(form_.GetLineHeight(), 0)) {
        // The height of a line is bottom - top + leading.
        metrics.leading = form_.GetLineHeight() + metrics.top - metrics.bottom;
    }
}

}  // namespace KIVO::QOR
