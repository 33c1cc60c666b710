#pragma once

#include <cstdint>
#include <vector>

#include "qor/text/host/layout.h"
#include "qor/text/host/rich_line_metrics.h"
#include "qor/text/rich/text_form.h"
#include "qorcoreui_adapter/text/text.h"

namespace KIVO::QOR {

class RichText;

/// Lays out a rich text for the host. Of its styles, only the last indent and the text forms count.
/// A text form has the font, the size, the colours and so on of a part of the text. The text is
/// never shortened, and the maximum number of lines does not apply. A text that never had a text
/// form displays no lines.
///
/// The text is cut in four ways:
///
/// - Segment: a part of the text with one text form.
/// - Style run: neighbouring segments in which letters have the same shapes and positions. They are
///   measured together.
/// - Run: a part of a line with one direction.
/// - Piece: the part of a run that lies in one segment. The text info lists the pieces.
class RichTextLayoutEx : public Layout {
public:
    /// The paint gives the alignment, the line spacing and the direction. If it allows several
    /// lines, they are broken at `width`. A null text counts as empty.
    RichTextLayoutEx(const RichText* richText, const QORPaint& paint, const Box& box, float width);

    /// Returns the sum of the widths of all segments, or -1 for null. A segment with line feeds
    /// counts with its widest line.
    float CalculateTextWidth(const RichText* richText) const;

    void DrawText(CanvasHolder* canvas) const override;
    /// Logs an error if the line is not valid.
    bool IsValidLineNum(size_t line) const override;
    float GetAscent(size_t line) const override;
    float GetDescent(size_t line) const override;
    /// Distance from the top of the text.
    int GetBaseline(size_t line) const override;
    int GetTop(size_t line) const override;
    int GetBottom(size_t line) const override;
    /// Includes the indent of the line, like GetLimitWidth.
    float GetTextWidth(size_t line) const override { return MeasureLine(line, /*trimmed=*/true); }
    float GetLimitWidth(size_t line) const override { return MeasureLine(line, /*trimmed=*/false); }
    /// -1 below the text.
    int GetLineIndexByCoordinate(int y) const override;
    /// The y of a character's baseline, with the shift of a subscript or superscript.
    float GetCoordinateForVertical(int offset) const override;

private:
    /// Starts where the previous segment ends.
    struct Segment {
        size_t end;
        QORPaint paint;
        TextForm form;
        QORPaint::FontMetrics font;

        /// Returns whether letters have the same shapes and positions in both segments. Colours may
        /// differ.
        bool LooksLike(const Segment& other) const;
    };
    struct Line {
        RichLineMetrics metrics;
        float above = 0;  // height of the lines before it, with their spacing
        float top = 0;    // y at which it is drawn
    };

    // The steps of the constructor, in their order.

    /// Reads the segments and the indents.
    void ReadSegments(const RichText& richText);
    void BreakLines(float width);
    /// Computes the metrics of the lines and the height of the text.
    void UpdateMeasureResult();
    /// Places the lines in the box and fills the text info.
    void PlaceLines(const Box& box);

    /// Returns the x of the line's left edge, where the first letter or a space stands.
    float GetLeft(size_t line, const Run& leftmost, float boxWidth) const;
    /// Adds a piece to the text info for each segment that the run touches. `left` is the left edge
    /// of the run.
    void AddPieces(const Line& line, const Run& run, float left);
    /// Returns the part [start, end) of a run, with the letters around it that are shaped with it.
    TextPart GetPart(const Run& run, size_t start, size_t end) const;

    /// Calls `visit(segment, from, to)` for the part of [start, end) in each segment.
    template <typename Visit>
    void ForEachPiece(size_t start, size_t end, Visit visit) const;
    float MeasureLine(size_t line, bool trimmed) const;
    float GetIndent(size_t line) const { return line == 0 ? firstIndent_ : otherIndent_; }
    /// Returns a line without height if this one is not displayed.
    Line GetLine(size_t line) const { return line < lines_.size() ? lines_[line] : Line(); }
    float GetDisplayLineSpacing(size_t line) const;
    /// Like GetDisplayLineSpacing, but 0 for the last line.
    float GetSpacingAfter(size_t line) const;

    std::vector<Segment> segments_;
    std::vector<BrokenText::StyleRun> styleRuns_;
    std::u16string shownText_;     // `text_` with spaces instead of tabs
    std::vector<TextPart> parts_;  // one for each piece of the text info
    std::vector<Line> lines_;
    float firstIndent_ = 0;  // of the first line of the text
    float otherIndent_ = 0;  // of all other lines
};

}  // namespace KIVO::QOR
