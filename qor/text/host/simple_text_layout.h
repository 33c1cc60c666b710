#pragma once

#include <string>

#include "qor/text/host/layout.h"

namespace KIVO::QOR {

/// Lays out a plain text for the host, in one paint. The alignment, the maximum number of lines and
/// the truncation mode of the paint apply.
///
/// If the paint allows several lines, a line feed is added to the text. The end index of the last
/// line is then one more than the length of the text.
class SimpleTextLayout : public Layout {
public:
    /// Lines are broken at `width`, but aligned and truncated to the width of the box.
    SimpleTextLayout(const std::wstring& text, const QORPaint& paint, const Box& box, float width);

    /// Returns the width of the widest line if only line feeds break the text.
    float CalculateTextWidth(const std::wstring& text, const QORPaint& paint) const {
        return MeasureWidestLine(text, paint);
    }

    void DrawText(CanvasHolder* canvas) const override;
    /// Returns whether the text has this line, displayed or not. The line after the last counts
    /// too, and begins at the end of the text: hosts rely on that.
    bool IsValidLineNum(size_t line) const override { return line <= broken_.GetLineCount(); }
    float GetAscent(size_t line) const override;
    float GetDescent(size_t line) const override;
    /// Returns the y at which the baseline is drawn, or -1 if the line is not displayed.
    int GetBaseline(size_t line) const override;
    int GetTop(size_t line) const override;
    int GetBottom(size_t line) const override;
    /// Leaves out the spaces at the end of the line, which GetLimitWidth includes. Both measure the
    /// line as it was before truncation.
    float GetTextWidth(size_t line) const override;
    float GetLimitWidth(size_t line) const override;
    float GetCoordinateForVertical(int offset) const override;

private:
    float GetFontHeight() const { return metrics_.bottom - metrics_.top; }
    float GetExtraSpacing() const;
    /// Returns the extra spacing, or 0 for the last displayed line.
    float GetSpacingAfter(size_t line) const;
    bool HasText(size_t line) const { return lineCount_ > 0 && line < broken_.GetLineCount(); }
    std::wstring GetLineText(size_t line) const;
    /// Stores the displayed lines and their places in the box.
    void PlaceLines(const Box& box);

    QORPaint::FontMetrics metrics_;
};

}  // namespace KIVO::QOR
