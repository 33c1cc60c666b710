/*
 * Breaks a text into lines once, in the constructor, and keeps for each displayed line the string
 * to draw, its place and its edges. Drawing only replays these stored lines. Widths are measured
 * anew from the text before shortening, while heights come from one set of font metrics, so the
 * lines are evenly spaced. The steps of the constructor depend on their order: placing the lines
 * needs the line count and the height, and width queries give -1 while no line is displayed.
 */
#include "qor/text/host/simple_text_layout.h"

#include "qor/text/lines/text_placement.h"
#include "qor/text/util/text_utils.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"

namespace KIVO::QOR {

SimpleTextLayout::SimpleTextLayout(const std::wstring& text, const QORPaint& paint, const Box& box,
                                   float width)
    : Layout("SimpleTextLayout", BrokenText::ToUnits(text), paint),
      metrics_(paint.GetFontMetrics()) {
    // Comes before the check for empty text, because IsValidLineNum asks `broken_` even then.
    broken_.Break(text_, paint_, width);
    if (text_.empty()) {
        return;
    }
    lineCount_ = broken_.CountVisibleLines(paint_);
    // No spacing follows the last line: 3 lines of height 20 with a spacing of 4 give 20 + 2 * 24
    // = 68.
    height_ = GetFontHeight() +
              static_cast<float>(lineCount_ - 1) * (GetFontHeight() + GetExtraSpacing());
    // Hidden lines count here, so a text of which only one line is displayed can still take the
    // full `width`.
    width_ = broken_.GetLineCount() > 1 ? width : broken_.GetLines().GetLineWidth(0);
    PlaceLines(box);
    GenerateAllLineDirections();
}

void SimpleTextLayout::PlaceLines(const Box& box) {
    const uint32_t mode = paint_.GetTruncationMode();
    const bool allowsEllipsis = mode != QORPaint::TRUNCATE_NONE && mode != QORPaint::MARQUEE;
    const bool shortensSingleLine =
        !paint_.IsMultipleLine() && allowsEllipsis && GetLimitWidth(0) > box.Width();
    float top = ComputeStartTop(paint_, box.Height(), height_);
    for (size_t i = 0; i < lineCount_; ++i) {
        TextLine line;
        line.text = shortensSingleLine
                        ? broken_.Ellipsize(text_, 0, paint_, box.Width(), IsLayoutRtl())
                        : broken_.GetShownText(text_, i, paint_, box.Width(), IsLayoutRtl());
        line.width = paint_.MeasureText(line.text, IsLayoutRtl());
        line.x = ComputeStartLeft(paint_, box.Width(), line.width);
        // `metrics_.top` is negative, since y grows downwards from the baseline: a top of 40 and a
        // metric of -15 put the baseline at 55.
        line.y = top - metrics_.top;
        line.top = top;
        textInfo_.AddLine(line);
        // A line counts as wide as its own text, without the spaces at its end. Hosts expect that
        // even if an ellipsis has shortened the last of several lines. Only a shortened single line
        // counts as wide as it is drawn.
        const float width = shortensSingleLine ? line.width : GetTextWidth(i);
        edges_.push_back({line.x, line.x + width});
        top += GetFontHeight() + GetExtraSpacing();
    }
}

void SimpleTextLayout::DrawText(CanvasHolder* canvas) const {
    if (canvas == nullptr) {
        return;
    }
    QORPaint paint = paint_;
    for (size_t i = 0; i < lineCount_; ++i) {
        const TextLine& line = textInfo_.GetLines()[i];
        // The direction is set for each line, so that a wrapped line keeps that of its paragraph.
        paint.SetBidiFlags(GetBidiFlags(i));
        canvas->DrawText(paint, line.text, line.x, line.y, /*decoration=*/nullptr);
    }
}

float SimpleTextLayout::GetExtraSpacing() const {
    // A font height of 20, a coefficient of 1.5 and an offset of 4 give 14. A coefficient below 1
    // can make this negative.
    return GetFontHeight() * (paint_.GetLineHeightCoefficient() - 1) + paint_.GetLineHeightOffset();
}

float SimpleTextLayout::GetSpacingAfter(size_t line) const {
    return line + 1 == lineCount_ ? 0 : GetExtraSpacing();
}

float SimpleTextLayout::GetAscent(size_t line) const {
    return IsValidLineNum(line) ? metrics_.ascent : 0;
}

float SimpleTextLayout::GetDescent(size_t line) const {
    return IsValidLineNum(line) ? metrics_.descent + GetSpacingAfter(line) : 0;
}

int SimpleTextLayout::GetBaseline(size_t line) const {
    // Checks against the displayed lines, as `textInfo_` has no entry for others that
    // IsValidLineNum accepts.
    return line < lineCount_ ? TruncToInt(textInfo_.GetLines()[line].y) : -1;
}

int SimpleTextLayout::GetTop(size_t line) const {
    if (!IsValidLineNum(line)) {
        return -1;
    }
    // Counts from the top of the text, whereas GetBaseline includes the vertical alignment in the
    // box.
    return TruncToInt(static_cast<float>(line) * (GetFontHeight() + GetExtraSpacing()));
}

int SimpleTextLayout::GetBottom(size_t line) const {
    if (!IsValidLineNum(line)) {
        return -1;
    }
    return TruncToInt(static_cast<float>(GetTop(line)) + GetFontHeight() + GetSpacingAfter(line));
}

std::wstring SimpleTextLayout::GetLineText(size_t line) const {
    return BrokenText::Cut(text_, broken_.GetLineStart(line), broken_.GetLineEnd(line));
}

float SimpleTextLayout::GetTextWidth(size_t line) const {
    if (!HasText(line)) {
        return -1;
    }
    std::wstring text = GetLineText(line);
    // The line feed has to go first, or it would shield the spaces before it: "bb \n" becomes "bb
    // ", then "bb".
    if (text.ends_with(L'\n')) {
        text.pop_back();
    }
    return paint_.MeasureText(TextUtils::TrimRight(text, L" "), IsLayoutRtl());
}

float SimpleTextLayout::GetLimitWidth(size_t line) const {
    return HasText(line) ? paint_.MeasureText(GetLineText(line), IsLayoutRtl()) : -1;
}

float SimpleTextLayout::GetCoordinateForVertical(int offset) const {
    const int line = GetLineIndexByCharIndex(offset);
    return line < 0 ? -1 : textInfo_.GetLines()[line].y;
}

}  // namespace KIVO::QOR
