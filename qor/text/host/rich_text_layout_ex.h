#pragma once

#include <cstdint>
#include <vector>

#include "qor/text/host/layout.h"
#include "qor/text/host/rich_line_metrics.h"
#include "qor/text/rich/text_form.h"
#include "qorcoreui_adapter/text/text.h"

namespace KIVO::QOR {

class RichText;

/// A rich text laid out by its text forms and its last indent style; other styles do not count. It
/// is never shortened and has no maximum of lines. A text that never had a form displays no lines.
class RichTextLayoutEx : public Layout {
public:
    /// Null counts as an empty text. The paint gives alignment, spacing and direction, and tells
    /// whether lines are broken, at `width`.
    RichTextLayoutEx(const RichText* richText, const QORPaint& paint, const Box& box, float width);

    /// The widest lines of the rich text's segments, side by side. -1 for null.
    float CalculateTextWidth(const RichText* richText) const;

    void DrawText(CanvasHolder* canvas) const override;
    /// Logs a line that is not.
    bool IsValidLineNum(size_t line) const override;
    float GetAscent(size_t line) const override;
    float GetDescent(size_t line) const override;
    /// From the top of the text.
    int GetBaseline(size_t line) const override;
    int GetTop(size_t line) const override;
    int GetBottom(size_t line) const override;
    /// With the line's indent.
    float GetTextWidth(size_t line) const override { return MeasureLine(line, true); }
    float GetLimitWidth(size_t line) const override { return MeasureLine(line, false); }
    /// -1 below the text.
    int GetLineIndexByCoordinate(int y) const override;
    /// With the shift of a sub- or superscript.
    float GetCoordinateForVertical(int offset) const override;

private:
    struct Segment {
        size_t end;
        QORPaint paint;
        TextForm form;
        QORPaint::FontMetrics font;

        /// Whether letters have the same shapes and places in both.
        bool LooksLike(const Segment& other) const;
    };
    struct Line {
        RichLineMetrics metrics;
        float above = 0;  // the lines before it, with their spacing
        float top = 0;    // where it is drawn
    };

    void ReadSegments(const RichText& richText);
    void BreakLines(float width);
    void UpdateMeasureResult();
    void CollectParaInfo(const Box& box);
    /// The x of the line's left end, be it a letter or a space.
    float GetLeft(size_t line, const Run& leftmost, float boxWidth) const;
    void AddPieces(const Line& line, const Run& run, float left);
    /// [start, end), which lies in that run of a line, as it is drawn.
    TextPart GetPart(const Run& run, size_t start, size_t end) const;

    /// Calls `visit(segment, from, to)` for the part of [start, end) in each segment.
    template <typename Visit>
    void ForEachPiece(size_t start, size_t end, Visit visit) const;
    float MeasureLine(size_t line, bool trimmed) const;
    float GetMargin(size_t line) const { return line == 0 ? firstMargin_ : otherMargin_; }
    /// One without any height for a line that is not displayed.
    Line GetLine(size_t line) const { return line < lines_.size() ? lines_[line] : Line(); }
    float GetDisplayLineSpacing(size_t line) const;
    float GetSpacingAfter(size_t line) const;

    std::vector<Segment> segments_;
    std::vector<BrokenText::Run> runs_;  // of segments that look alike but for their colours
    std::u16string shownText_;
    std::vector<TextPart> parts_;  // one for each piece of the text info
    std::vector<Line> lines_;
    float firstMargin_ = 0;
    float otherMargin_ = 0;
};

}  // namespace KIVO::QOR
