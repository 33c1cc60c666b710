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

/// A text that the host has laid out in a box, to ask it and to draw it. All is worked out when it
/// is made; it keeps copies of what it was given.
///
/// Offsets count UTF-16 units. Unless said otherwise, a line that is not valid returns -1.
class Layout {
public:
    using HandleType = Layout;

    /// Only its size counts: the text is placed at the paint's position.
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

    /// Null draws nothing.
    virtual void DrawText(CanvasHolder* canvas) const = 0;
    /// Draws the path, moved down by `dy`. A null path is logged.
    void DrawHighlight(CanvasHolder* canvas, const QORPath* path, const QORPaint& paint,
                       int dy) const;
    /// What is drawn, piece by piece.
    const TextInfo& GetTextInfo() const { return textInfo_; }

    int GetWidth() const { return TruncToInt(width_); }
    int GetHeight() const { return TruncToInt(height_); }
    /// The displayed lines.
    size_t GetLineCount() const { return lineCount_; }
    /// Despite its name, returns the line-height coefficient of the paint.
    float GetNumOfFontHeight() const { return paint_.GetLineHeightCoefficient(); }

    // Lines. -------------------------------------------------------------------------------------

    virtual bool IsValidLineNum(size_t line) const = 0;
    /// Negative; 0 for a line that is not valid.
    virtual float GetAscent(size_t line) const = 0;
    /// With the spacing to the next line; 0 for a line that is not valid.
    virtual float GetDescent(size_t line) const = 0;
    virtual int GetBaseline(size_t line) const = 0;
    /// From the top of the text.
    virtual int GetTop(size_t line) const = 0;
    virtual int GetBottom(size_t line) const = 0;
    /// Without the spaces at the line's end, and with them.
    virtual float GetTextWidth(size_t line) const = 0;
    virtual float GetLimitWidth(size_t line) const = 0;
    /// The x of a displayed line's two ends.
    float GetLineStart(size_t line) const;
    float GetLineEnd(size_t line) const;
    int GetBeginCharIndex(size_t line) const;
    int GetEndCharIndex(size_t line) const;

    // From offsets to places, and back. ----------------------------------------------------------

    /// -1 outside the text; the last displayed line for what is hidden.
    int GetLineIndexByCharIndex(int offset) const;
    virtual int GetLineIndexByCoordinate(int y) const;
    /// The character at `x`; one more than the line's end index when `x` lies behind them all.
    int GetCharIndexByCoordinate(size_t line, float x) const;
    /// The baseline of a character; -1 outside the text.
    virtual float GetCoordinateForVertical(int offset) const = 0;
    /// How far a cursor stands from the start of its line. Where the direction changes there are
    /// two such places. 0 for an offset that no character has.
    float GetCoordinateInMainDir(int offset) const { return GetHorizontalCoordinate(offset, true); }
    float GetCoordinateInSecondDir(int offset) const {
        return GetHorizontalCoordinate(offset, false);
    }
    /// Where a character of the given line stands; 0 for any other.
    float CalcCoordinateH(size_t line, int offset) const;

    // Directions. --------------------------------------------------------------------------------

    /// Despite its name, returns whether the text has more than one direction.
    bool IsLayoutRtl() const { return mixed_; }
    /// By the paint's bidi flags.
    ParagraphDirection GetParagraphDirection() const;
    /// No runs, and a log line, for a line that is not displayed.
    Directions GetLineDirections(size_t line) const;

protected:
    struct LineEdges {
        float start;
        float end;
    };
    /// A run of a line, in offsets of the text.
    struct Run {
        int start;
        int end;
        int level;

        bool IsRtl() const { return (level & 1) != 0; }
    };

    /// `name` is that of the class, for log lines.
    Layout(const char* name, std::wstring units, const QORPaint& paint);

    /// The paint's bidi flags. Where these leave it to the letters which way a text runs, those of
    /// the whole paragraph decide for each of its lines.
    uint8_t GetBidiFlags(size_t line) const;
    /// The runs of a line from left to right, which is how any text of these letters is drawn.
    std::vector<Run> GetDrawnRuns(size_t line) const;
    /// The width of the widest part between line feeds.
    float MeasureWidestLine(std::wstring text, const QORPaint& paint) const;
    /// The last step of every constructor.
    void GenerateTotalDirections();

    std::wstring text_;
    QORPaint paint_;
    BrokenText broken_;
    TextInfo textInfo_;
    std::vector<LineEdges> edges_;  // of the displayed lines
    size_t lineCount_ = 0;
    float width_ = 0;
    float height_ = 0;

private:
    struct Paragraph {
        size_t start;
        uint8_t bidiFlags;
    };

    static std::vector<Paragraph> FindParagraphs(const std::wstring& text, uint8_t bidiFlags);
    uint8_t GetBaseLevel() const { return GetParagraphDirection() == LEFT_TO_RIGHT ? 0 : 1; }
    Directions GenerateLineDirections(size_t start, size_t end) const;
    std::vector<Run> GetRuns(size_t line) const;
    /// Whether a cursor at `offset` keeps to the run before it.
    bool IsTailPrevious(int offset) const;
    float GetHorizontalCoordinate(int offset, bool mainDirection) const;

    const char* name_;
    std::vector<uint8_t> levels_;        // one for each unit
    std::vector<Paragraph> paragraphs_;  // without those that run as the one before
    std::vector<Directions> lineDirections_;
    bool mixed_ = false;
};

}  // namespace KIVO::QOR
