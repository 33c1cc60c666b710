#pragma once

#include <string>

#include "qor/text/host/layout.h"

namespace KIVO::QOR {

/// A plain text in one paint, whose alignment, maximum of lines and truncation mode it follows.
///
/// With several lines allowed the text is laid out with a line feed after it, so that the end index
/// of the last line lies one beyond the text.
class SimpleTextLayout : public Layout {
public:
    /// Lines are broken at `width`, and aligned and shortened in the box.
    SimpleTextLayout(const std::wstring& text, const QORPaint& paint, const Box& box, float width);

    /// The width of the widest line, when only line feeds break the text.
    float CalculateTextWidth(const std::wstring& text, const QORPaint& paint) const {
        return MeasureWidestLine(text, paint);
    }

    void DrawText(CanvasHolder* canvas) const override;
    /// Hidden lines are valid, and so is the one after the last: it begins at the end of the text.
    bool IsValidLineNum(size_t line) const override { return line <= broken_.GetLineCount(); }
    float GetAscent(size_t line) const override;
    float GetDescent(size_t line) const override;
    /// Where it is drawn; -1 for a line that is not.
    int GetBaseline(size_t line) const override;
    int GetTop(size_t line) const override;
    int GetBottom(size_t line) const override;
    /// The width of the line as it was broken, not as it was shortened.
    float GetTextWidth(size_t line) const override;
    float GetLimitWidth(size_t line) const override;
    float GetCoordinateForVertical(int offset) const override;

private:
    float GetFontHeight() const { return metrics_.bottom - metrics_.top; }
    float GetExtraSpacing() const;
    float GetSpacingAfter(size_t line) const;
    bool HasText(size_t line) const { return lineCount_ > 0 && line < broken_.GetLineCount(); }
    std::wstring GetLineText(size_t line) const;
    void CollectParaInfo(const Box& box);

    QORPaint::FontMetrics metrics_;
};

}  // namespace KIVO::QOR
