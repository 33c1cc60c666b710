#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <vector>

#include "base/numbers.h"
#include "qor/text/host/directions.h"
#include "qor/text/lines/broken_text.h"
#include "qorcoreui/task/text_info.h"
#include "qorcoreui_adapter/paint/qor_paint.h"

namespace KIVO::QOR {

class CanvasHolder;
class QORPath;

/// The base class of SimpleTextLayout and RichTextLayoutEx: a text that the host lays out in a box,
/// asks for its measures and draws. The constructor of the subclass lays out the text and fills the
/// protected members. Nothing changes after that. A layout copies its text and paint.
///
/// Offsets count UTF-16 units. Unless a comment says otherwise, functions return -1 for a line that
/// is not valid.
class Layout {
public:
    using HandleType = Layout;  // the host's handle points to this base class

    /// The box in which the text is aligned. Only its size counts: its top left corner lies at the
    /// position of the paint.
    struct Box {
        int left = 0;
        int top = 0;
        int right = 0;
        int bottom = 0;

        float Width() const { return static_cast<float>(int64_t{right} - left); }
        float Height() const { return static_cast<float>(int64_t{bottom} - top); }
    };
    enum ParagraphDirection : int { LEFT_TO_RIGHT = 1, RIGHT_TO_LEFT = -1 };

    virtual ~Layout() = default;
    Layout(const Layout&) = delete;
    Layout& operator=(const Layout&) = delete;

    /// Does nothing if `canvas` is null.
    virtual void DrawText(CanvasHolder* canvas) const = 0;
    /// Draws the path, moved down by `dy`. If the path is null, only writes to the log.
    void DrawHighlight(CanvasHolder* canvas, const QORPath* path, const QORPaint& paint,
                       int dy) const;
    /// The drawn lines, or the drawn runs of a rich text.
    const TextInfo& GetTextInfo() const { return textInfo_; }

    int GetWidth() const { return TruncToInt(width_); }
    int GetHeight() const { return TruncToInt(height_); }
    /// Counts only the displayed lines: the paint may limit their number.
    size_t GetLineCount() const { return lineCount_; }
    /// Despite its name, returns the line-height coefficient of the paint.
    float GetNumOfFontHeight() const { return paint_.GetLineHeightCoefficient(); }

    // Lines. -------------------------------------------------------------------------------------

    virtual bool IsValidLineNum(size_t line) const = 0;
    /// Negative, or 0 for a line that is not valid.
    virtual float GetAscent(size_t line) const = 0;
    /// Includes the spacing to the next line. 0 for a line that is not valid.
    virtual float GetDescent(size_t line) const = 0;
    /// SimpleTextLayout returns the y at which it draws the baseline, RichTextLayoutEx the distance
    /// from the top of the text.
    virtual int GetBaseline(size_t line) const = 0;
    /// Measured from the top of the text, like GetBottom.
    virtual int GetTop(size_t line) const = 0;
    virtual int GetBottom(size_t line) const = 0;
    /// Without the spaces at the end of the line.
    virtual float GetTextWidth(size_t line) const = 0;
    /// Despite its name, returns the width with the spaces at the end of the line.
    virtual float GetLimitWidth(size_t line) const = 0;
    /// The x of the line's left edge, in any direction of text. -1 if the line is not displayed.
    float GetLineStart(size_t line) const;
    /// The x of the line's right edge. -1 if the line is not displayed.
    float GetLineEnd(size_t line) const;
    int GetBeginCharIndex(size_t line) const;
    int GetEndCharIndex(size_t line) const;

    // Offsets and coordinates. -------------------------------------------------------------------

    /// Returns the line of a character, or -1 for an offset outside the text. Characters of hidden
    /// lines count to the last displayed one.
    int GetLineIndexByCharIndex(int offset) const;
    /// `y` is measured from the top of the text.
    virtual int GetLineIndexByCoordinate(int y) const;
    /// Returns the offset of the character at `x`. The first character of the next line counts as
    /// if it stood at the end of this one. Behind that character, returns its offset plus 1.
    int GetCharIndexByCoordinate(size_t line, float x) const;
    /// Returns the y of a character's baseline, or -1 for an offset outside the text.
    virtual float GetCoordinateForVertical(int offset) const = 0;
    /// Returns the distance from the left edge of the line to the cursor at `offset`, or 0 for an
    /// offset outside the text. Where the text changes to a higher bidi level, hosts can expect the
    /// cursor at `offset - 1` instead: see GetHorizontalCoordinate.
    float GetCoordinateInMainDir(int offset) const {
        return GetHorizontalCoordinate(offset, /*mainDirection=*/true);
    }
    /// Returns the distance from the left edge of the line to the cursor at `offset`, or 0 for an
    /// offset outside the text. For the last character of a line, hosts expect the cursor at
    /// `offset - 1` instead.
    float GetCoordinateInSecondDir(int offset) const {
        return GetHorizontalCoordinate(offset, /*mainDirection=*/false);
    }
    /// Returns the distance from the left edge of the line to the cursor before a character. 0 if
    /// the character is not in this line.
    float CalcCoordinateH(size_t line, int offset) const;

    // Directions. --------------------------------------------------------------------------------

    /// Despite its name, returns whether the text has more than one direction. Layouts also pass
    /// this to MeasureText, as the direction of text without letters.
    bool IsLayoutRtl() const { return mixed_; }
    /// Follows the bidi flags of the paint, not the letters.
    ParagraphDirection GetParagraphDirection() const;
    /// If the line is not displayed, logs an error and returns no runs.
    Directions GetLineDirections(size_t line) const;

protected:
    /// The x of both edges of a line.
    struct LineEdges {
        float left;
        float right;
    };
    /// A part of a line with one direction. Offsets count from the start of the text.
    struct Run {
        int start;
        int end;
        int level;

        bool IsRtl() const { return (level & 1) != 0; }
    };

    /// `name` is the name of the subclass, for log messages. `units` is the text as returned by
    /// BrokenText::ToUnits.
    Layout(const char* name, std::wstring units, const QORPaint& paint);

    /// Returns the bidi flags to draw a line with. These are the paint's, unless those leave the
    /// direction to the letters. Then all lines of a paragraph get the direction of the paragraph.
    uint8_t GetBidiFlags(size_t line) const;
    /// Returns the runs of a line as they are drawn, from left to right. They can differ from the
    /// runs of GetLineDirections, whose levels come from the letters alone.
    std::vector<Run> GetDrawnRuns(size_t line) const;
    /// Returns the width of the widest line if only line feeds break the text.
    float MeasureWidestLine(std::wstring text, const QORPaint& paint) const;
    /// Computes what GetLineDirections returns. Subclasses call it as soon as the lines are known.
    void GenerateAllLineDirections();

    std::wstring text_;
    QORPaint paint_;
    BrokenText broken_;
    TextInfo textInfo_;
    std::vector<LineEdges> edges_;  // one entry for each displayed line
    size_t lineCount_ = 0;
    float width_ = 0;
    float height_ = 0;

private:
    struct Paragraph {
        size_t start;
        uint8_t bidiFlags;
    };

    /// Returns only the paragraphs at which the bidi flags change.
    static std::vector<Paragraph> FindParagraphs(const std::wstring& text, uint8_t bidiFlags);
    uint8_t GetBaseLevel() const { return GetParagraphDirection() == LEFT_TO_RIGHT ? 0 : 1; }
    Directions GenerateLineDirections(size_t start, size_t end) const;
    /// Returns the runs of GetLineDirections, in the order of the text. Only the rule for the
    /// cursor uses them: see GetCoordinateInMainDir.
    std::vector<Run> GetRuns(size_t line) const;
    /// Returns whether a run begins at `offset` whose bidi level is higher than that of the run
    /// before. At the start of a line, the level of the paragraph stands for the missing run.
    bool IsStartOfHigherLevel(int offset) const;
    float GetHorizontalCoordinate(int offset, bool mainDirection) const;

    const char* name_;
    std::vector<uint8_t> levels_;        // bidi level of each UTF-16 unit
    std::vector<Paragraph> paragraphs_;  // only those with other flags than the one before
    std::vector<Directions> lineDirections_;
    bool mixed_ = false;  // set if the text has more than one direction
};

}  // namespace KIVO::QOR
