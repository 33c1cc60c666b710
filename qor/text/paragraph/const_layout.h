#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "base/shared_data_pointer.h"
#include "qor/text/layout_strategies.h"
#include "qor/text/paragraph/layout_records.h"
#include "qorcoreui_adapter/geometry/rect.h"
#include "qorcoreui_adapter/geometry/vector2.h"
#include "qorcoreui_adapter/paint/qor_paint.h"

namespace KIVO::QOR {

class ILayoutRenderPlugin;
class RichText;
class UITextLayer;

/// LEFT and RIGHT go by the direction of the line; BEFORE and AFTER by the order of the text.
enum class CursorMoveDirection : uint8_t {
    LEFT = 0,
    RIGHT = 1,
    UP = 2,
    DOWN = 3,
    BEFORE = 4,
    AFTER = 5,
};

/// The text of a label or a text field, laid out in lines: its inputs, what a ParagraphMeasurer and
/// a LineMaker have made of them, and the answers to questions about that. The result is never
/// edited, only made anew.
///
/// Offsets count UTF-16 units. Queries never fail: they tell what the last DoLayout has made, and
/// return 0 or false for a line that does not exist.
class ConstLayout {
public:
    /// No paint, no text and a width of 0.
    ConstLayout() = default;
    explicit ConstLayout(UITextLayer* layer);
    ConstLayout(const QORPaint* paint, float widthLimit, const std::u16string* text);
    ConstLayout(const QORPaint* paint, float widthLimit, const RichText* richText);

    const SelfReference<ConstLayout>& GetSelfReference() const { return self_; }

    // The inputs. Setters only store; text and paint stay with the caller, and may be null. -------

    /// Takes over all inputs of the layer, whose height then places the text. Null keeps them.
    void SetTextLayer(UITextLayer* layer);
    void SetText(const std::u16string* text) { text_ = text; }
    /// Wins over the plain text.
    void SetRichText(const RichText* richText);
    /// The text of the rich text when there is one.
    const std::u16string* GetText() const;
    const RichText* GetRichText() const { return richText_.Get(); }
    void SetPaint(const QORPaint* paint) { paint_ = paint; }
    const QORPaint* GetPaint() const { return paint_; }
    /// Lines are broken, aligned and shortened to this width.
    void SetWidthLimit(float width) { widthLimit_ = width; }
    float GetWidthLimit() const { return widthLimit_; }

    void SetBidiStrategy(BidiAnalyzer::BidiStrategy strategy) { strategies_.bidi = strategy; }
    BidiAnalyzer::BidiStrategy GetBidiStrategy() const { return strategies_.bidi; }
    void SetFontPaddingStrategy(FontPaddingStrategy strategy) {
        strategies_.fontPadding = strategy;
    }
    FontPaddingStrategy GetFontPaddingStrategy() const { return strategies_.fontPadding; }
    void SetLineBreakStrategy(LineBreakStrategy strategy) { strategies_.lineBreak = strategy; }
    LineBreakStrategy GetLineBreakStrategy() const { return strategies_.lineBreak; }
    void SetHyphenationStrategy(HyphenationStrategy strategy) {
        strategies_.hyphenation = strategy;
    }
    HyphenationStrategy GetHyphenationStrategy() const { return strategies_.hyphenation; }
    void SetJustifyStrategy(JustifyStrategy strategy) { strategies_.justify = strategy; }
    JustifyStrategy GetJustifyStrategy() const { return strategies_.justify; }
    void SetFallbackFontMetricsEnabled(bool enabled) { strategies_.fallbackFontMetrics = enabled; }
    bool IsFallbackFontMetricsEnabled() const { return strategies_.fallbackFontMetrics; }

    /// Whether there are a paint and a text, and the width is not between 0 and 1.
    bool CheckValidityOfInputData() const;

    // Laying out. --------------------------------------------------------------------------------

    /// `paragraphs` measures the text anew, which is also done when it never was; `lines` breaks it
    /// into lines. Invalid inputs are logged, and leave no lines and the height of a default one.
    void DoLayout(bool paragraphs, bool lines);
    /// Drops the results and keeps the inputs.
    void ClearLayout();
    /// Always the same one. It stays blank when the layout had no paint at the first call, and
    /// draws nothing once the layout is gone.
    std::shared_ptr<ILayoutRenderPlugin> CreateLayoutRenderPlugin();

    // The whole. `trailing` counts the spaces at the end of a line. -------------------------------

    /// The width of the widest line.
    float GetWidth(bool trailing) const;
    float GetHeight() const { return made_.height; }
    /// If the text ended with that line.
    float GetHeightUpTo(uint32_t line) const;
    /// Unbroken, with its first indent. Known without lines.
    float GetWidthOfLongestParagraph() const { return measured_.longestWidth; }
    uint32_t GetLineCount() const { return static_cast<uint32_t>(made_.lines.size()); }
    /// The paint's at the last measuring; null before the first.
    std::shared_ptr<QORPaint::FontMetrics> GetDefaultHeightMetrics() const {
        return defaultMetrics_;
    }
    /// From ascent to descent of the paint's font, with the paint's line spacing.
    uint32_t GetDefaultTextLineHeight() const;
    /// Known with FontPaddingStrategy::OUTER_LINES, else 0. The top one is not above 0.
    float GetTopPadding() const { return made_.topPadding; }
    float GetBottomPadding() const { return made_.bottomPadding; }
    /// The range that gave way to the ellipsis; the count is 0 when none did.
    void GetTruncationResult(uint32_t& start, uint32_t& count) const;

    // For those who draw it. ----------------------------------------------------------------------

    const std::vector<LineInfo>& GetLineInfos() const { return made_.lines; }
    const ParagraphInfo& GetParagraphOf(const LineInfo& line) const {
        return measured_.paragraphs[line.paragraphIndex];
    }
    /// As long as the text. An image is U+FFFC, what was cut off U+2026, each filled up with
    /// U+FEFF.
    const std::u16string& GetDisplayText() const { return made_.text; }
    /// Where the paint, which is not null, puts the first line in an area of that height.
    float GetTopIn(float areaHeight) const;
    /// How far a line is moved in a view of that width: a right-to-left one that stands alone and
    /// is too wide shows its start. The places below do not count it.
    float GetShiftIn(float viewWidth) const;

    // One line. -----------------------------------------------------------------------------------

    float GetLineWidth(uint32_t line, bool indent, bool trailing) const;
    uint32_t GetLineIndent(uint32_t line) const;
    /// With its leading.
    float GetLineHeight(uint32_t line) const;
    /// For a line that does not exist, the default ones.
    QORPaint::FontMetrics GetLineHeightMetrics(uint32_t line) const;
    uint32_t GetLineFirstCharIndex(uint32_t line) const;
    /// One below the line's end, which is before its line feed: for an empty line one below its
    /// first index, even when that is 0.
    uint32_t GetLineLastCharIndex(uint32_t line, bool trailing) const;
    bool IsLineMainDirectionRTL(uint32_t line) const;
    bool IsLineContainsTab(uint32_t line) const;
    /// A right-to-left line starts at its right edge.
    float GetLineStartX(uint32_t line, bool indent) const;
    float GetLineEndX(uint32_t line, bool trailing) const;
    /// `extras` are the indent where the edge is the line's start, else its trailing spaces.
    float GetLineLeftX(uint32_t line, bool extras) const;
    float GetLineRightX(uint32_t line, bool extras) const;
    /// The top, after the paint's vertical alignment in the text layer.
    float GetLineStartY(uint32_t line) const;
    float GetLineBaseLine(uint32_t line) const;
    Rect GetLineBounds(uint32_t line) const;

    // Offsets, points and the cursor. What lies outside counts as the nearest line. ---------------

    uint32_t GetLineIndexByCharIndex(uint32_t offset) const;
    uint32_t GetLineIndexByYPos(float y) const;
    bool IsRtlChar(uint32_t offset) const;
    float GetCursorXPosByOffset(uint32_t offset) const;
    /// The cursor's x and the top of its line.
    Vector2<float> GetCursorCoordsByOffset(uint32_t offset) const;
    /// The nearest place for a cursor, the later one of two.
    uint32_t GetCursorOffsetByXPos(uint32_t line, float x) const;
    uint32_t GetCursorOffsetByCoords(float x, float y) const;
    /// Where one step leads, never into a cluster; 0 for an unknown direction.
    uint32_t GetOffsetByMoveDirection(uint32_t offset, CursorMoveDirection direction) const;

private:
    // const_layout_cursor.cpp
    /// From the line's start x. An offset outside the line counts as its nearer end.
    float GetCursorPosition(const LineInfo& line, uint32_t offset) const;
    void ComputeCursorInfos(const LineInfo& line) const;
    bool IsSamePlace(const LineInfo& line, uint32_t a, uint32_t b) const;
    /// The end of a line that breaks a paragraph is where the next one starts: its own last place
    /// is the one before.
    uint32_t GetLastPlace(uint32_t line) const;
    uint32_t Move(uint32_t offset, CursorMoveDirection direction) const;
    uint32_t MoveVertically(uint32_t offset, bool up) const;
    uint32_t StepAfter(uint32_t offset) const;
    uint32_t StepBefore(uint32_t offset) const;
    uint32_t StepBeforeInLine(const LineInfo& line, uint32_t offset) const;

    /// An empty one when there is none.
    const LineInfo& GetLine(uint32_t line) const;
    uint32_t GetLength() const { return static_cast<uint32_t>(measured_.text.size()); }

    SharedDataPointer<UITextLayer> textLayer_;
    const QORPaint* paint_ = nullptr;
    const std::u16string* text_ = nullptr;
    SharedDataPointer<const RichText> richText_;
    float widthLimit_ = 0;
    LayoutStrategies strategies_;
    std::shared_ptr<QORPaint::FontMetrics> defaultMetrics_;
    MeasuredParagraphs measured_;
    LaidOutLines made_;
    std::shared_ptr<ILayoutRenderPlugin> renderer_;
    SelfReference<ConstLayout> self_{this};
};

}  // namespace KIVO::QOR
