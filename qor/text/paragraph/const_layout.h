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

/// BEFORE and AFTER follow the order of the text. So do LEFT and RIGHT in a left-to-right line; in
/// a right-to-left line, LEFT stands for AFTER and RIGHT for BEFORE.
enum class CursorMoveDirection : uint8_t {
    LEFT = 0,
    RIGHT = 1,
    UP = 2,
    DOWN = 3,
    BEFORE = 4,
    AFTER = 5,
};

/// Lays out the text of a label or a text field in lines. Despite its name, a layout can be changed
/// and laid out again.
///
/// The course of events: the setters store the inputs. DoLayout then lets a ParagraphMeasurer
/// measure the paragraphs and a LineMaker make the lines. It replaces old results as a whole. After
/// that, the queries below can be called, and the ConstLayoutRenderer draws the lines.
///
/// Offsets count UTF-16 units. All queries describe the result of the last DoLayout. Unless a
/// comment says otherwise, they return 0 or false for a line that does not exist.
class ConstLayout {
public:
    /// Creates a layout without paint and text, and with a width limit of 0.
    ConstLayout() = default;
    explicit ConstLayout(UITextLayer* layer);
    ConstLayout(const QORPaint* paint, float widthLimit, const std::u16string* text);
    ConstLayout(const QORPaint* paint, float widthLimit, const RichText* richText);

    const SelfReference<ConstLayout>& GetSelfReference() const { return self_; }

    // Inputs. ------------------------------------------------------------------------------------
    // Setters only store the value. Text and paint are not copied, and can be null.

    /// Takes all inputs from the layer. From then on, the text is aligned vertically in the layer.
    /// If `layer` is null, the inputs stay, but the text is no longer aligned.
    void SetTextLayer(UITextLayer* layer);
    void SetText(const std::u16string* text) { text_ = text; }
    /// As long as the rich text exists, it is used instead of the plain text.
    void SetRichText(const RichText* richText);
    /// Returns the text of the rich text if there is one, otherwise the plain text.
    const std::u16string* GetText() const;
    const RichText* GetRichText() const { return richText_.Get(); }
    void SetPaint(const QORPaint* paint) { paint_ = paint; }
    const QORPaint* GetPaint() const { return paint_; }
    /// Lines are broken, aligned and truncated to this width.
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

    /// Returns whether there are a paint and a text, and the width limit is valid. A limit between
    /// 0 and 1 is not valid, but 0 and negative limits are: callers may rely on it.
    bool CheckValidityOfInputData() const;

    // Laying out. --------------------------------------------------------------------------------

    /// Measures the paragraphs if `measureParagraphs` is true or none are measured yet; measuring
    /// removes the old lines. Then makes new lines if `makeLines` is true. If the inputs are not
    /// valid, only logs a warning: the layout then has no lines, but the height of a single line.
    void DoLayout(bool measureParagraphs, bool makeLines);
    /// Removes the results and keeps the inputs.
    void ClearLayout();
    /// Despite its name, creates a renderer only at the first call, and later returns the same one.
    /// It never draws if the layout had no paint at the first call. It stops drawing when the
    /// layout is destroyed.
    std::shared_ptr<ILayoutRenderPlugin> CreateLayoutRenderPlugin();

    // The whole text. ----------------------------------------------------------------------------
    // `trailing` says whether the spaces at the end of a line count.

    /// Returns the width of the widest line.
    float GetWidth(bool trailing) const;
    float GetHeight() const { return laidOut_.height; }
    /// Returns the height that the text would have if it ended with this line.
    float GetHeightUpTo(uint32_t line) const;
    /// Returns the width of the widest paragraph on a single line, with its first indent. It is
    /// known as soon as the paragraphs are measured.
    float GetWidthOfLongestParagraph() const { return measured_.longestWidth; }
    uint32_t GetLineCount() const { return static_cast<uint32_t>(laidOut_.lines.size()); }
    /// Returns the metrics of the paint's font at the time when the paragraphs were measured, or
    /// null if they never were.
    std::shared_ptr<QORPaint::FontMetrics> GetDefaultHeightMetrics() const {
        return defaultMetrics_;
    }
    /// Returns the distance from the ascent to the descent of the paint's font, with the paint's
    /// line spacing.
    uint32_t GetDefaultTextLineHeight() const;
    /// Returns the font padding above the first line, as a negative number. Like GetBottomPadding,
    /// it is 0 unless the strategy is FontPaddingStrategy::OUTER_LINES.
    float GetTopPadding() const { return laidOut_.topPadding; }
    float GetBottomPadding() const { return laidOut_.bottomPadding; }
    /// Writes the range that the ellipsis replaces. `count` is 0 if it replaces nothing.
    void GetTruncationResult(uint32_t& start, uint32_t& count) const;

    // Drawing. -----------------------------------------------------------------------------------

    const std::vector<LineInfo>& GetLineInfos() const { return laidOut_.lines; }
    const ParagraphInfo& GetParagraphOf(const LineInfo& line) const {
        return measured_.paragraphs[line.paragraphIndex];
    }
    /// Returns the text as it is shown. It is as long as the text itself, so that offsets are the
    /// same: an image starts with U+FFFC and an ellipsis with U+2026, and U+FEFF fills the rest of
    /// the range that they replace.
    const std::u16string& GetDisplayText() const { return laidOut_.text; }
    /// Returns the top of the text if the paint aligns it in an area of this height. The layout
    /// must have a paint.
    float GetTopIn(float areaHeight) const;
    /// Returns by how much the text is moved horizontally when it is drawn in a view of this width.
    /// A single right-to-left line that is too wide moves left, so that its start is visible. The
    /// coordinates below do not include this shift.
    float GetShiftIn(float viewWidth) const;

    // One line. -----------------------------------------------------------------------------------
    // `indent` says whether the indent of the line counts, and `trailing` whether the spaces at its
    // end do.

    float GetLineWidth(uint32_t line, bool indent, bool trailing) const;
    uint32_t GetLineIndent(uint32_t line) const;
    /// Includes the leading.
    float GetLineHeight(uint32_t line) const;
    /// Returns the default metrics for a line that does not exist.
    QORPaint::FontMetrics GetLineHeightMetrics(uint32_t line) const;
    uint32_t GetLineFirstCharIndex(uint32_t line) const;
    /// Returns the index of the last character before the line feed. For an empty line, that is the
    /// first index minus 1, which wraps around if the first index is 0.
    uint32_t GetLineLastCharIndex(uint32_t line, bool trailing) const;
    bool IsLineMainDirectionRTL(uint32_t line) const;
    bool IsLineContainsTab(uint32_t line) const;
    /// A right-to-left line starts at its right edge.
    float GetLineStartX(uint32_t line, bool indent) const;
    float GetLineEndX(uint32_t line, bool trailing) const;
    /// Returns the left edge of the line: its start x or, in a right-to-left line, its end x.
    /// `extras` says whether the line includes its indent at the start, and its spaces at the end.
    float GetLineLeftX(uint32_t line, bool extras) const;
    float GetLineRightX(uint32_t line, bool extras) const;
    /// Returns the top of the line. If there is a text layer, the text is aligned in its height.
    float GetLineStartY(uint32_t line) const;
    float GetLineBaseLine(uint32_t line) const;
    /// The width includes the spaces at the end of the line. In a right-to-left line, they widen
    /// the rectangle at the right, not at the left: hosts rely on that.
    Rect GetLineBounds(uint32_t line) const;

    // Offsets, points and the cursor. ------------------------------------------------------------
    // An offset or a point outside the text belongs to the nearest line.

    uint32_t GetLineIndexByCharIndex(uint32_t offset) const;
    uint32_t GetLineIndexByYPos(float y) const;
    bool IsRtlChar(uint32_t offset) const;
    float GetCursorXPosByOffset(uint32_t offset) const;
    /// Returns the x of the cursor and the top of its line.
    Vector2<float> GetCursorCoordsByOffset(uint32_t offset) const;
    /// Returns the offset of the cursor position nearest to `x`. Of two at the same distance,
    /// returns the later one.
    uint32_t GetCursorOffsetByXPos(uint32_t line, float x) const;
    uint32_t GetCursorOffsetByCoords(float x, float y) const;
    /// Returns where one step of the cursor leads. A step never ends inside a cluster, which
    /// readers see as one letter. Returns 0 for an unknown direction.
    uint32_t GetOffsetByMoveDirection(uint32_t offset, CursorMoveDirection direction) const;

private:
    /// Call this only while the inputs are valid and `defaultMetrics_` is set.
    LayoutInput GetInput() const;

    // Moving the cursor, in const_layout_cursor.cpp.
    /// Returns the x of the cursor, relative to the start x of the line. An offset outside the line
    /// counts as the nearer end of the line.
    float GetCursorPosition(const LineInfo& line, uint32_t offset) const;
    /// Fills `line.cursorPositions`.
    void ComputeCursorInfos(const LineInfo& line) const;
    /// Returns whether the cursor has the same x at both offsets.
    bool HaveSameX(const LineInfo& line, uint32_t a, uint32_t b) const;
    /// Returns the last offset at which the cursor is shown in this line. If the line is wrapped,
    /// its end is the start of the next line, and the cursor is shown there.
    uint32_t GetLastCursorOffset(uint32_t line) const;
    uint32_t Move(uint32_t offset, CursorMoveDirection direction) const;
    uint32_t MoveVertically(uint32_t offset, bool up) const;
    uint32_t StepAfter(uint32_t offset) const;
    /// Returns where a step forwards ends. Several offsets may have the x to which it leads, and
    /// `firstAtX` is the first of them.
    uint32_t FindNextStop(const LineInfo& line, uint32_t firstAtX) const;
    uint32_t StepBefore(uint32_t offset) const;
    uint32_t StepBeforeInLine(const LineInfo& line, uint32_t offset) const;

    /// Returns an empty line if there is no such line.
    const LineInfo& GetLine(uint32_t line) const;
    uint32_t GetLength() const { return static_cast<uint32_t>(measured_.text.size()); }

    SharedDataPointer<UITextLayer> textLayer_;
    const QORPaint* paint_ = nullptr;
    const std::u16string* text_ = nullptr;
    SharedDataPointer<const RichText> richText_;
    float widthLimit_ = 0;
    LayoutStrategies strategies_;
    std::shared_ptr<QORPaint::FontMetrics> defaultMetrics_;
    MeasuredParagraphs measured_;  // made by the ParagraphMeasurer
    LaidOutLines laidOut_;         // made by the LineMaker
    std::shared_ptr<ILayoutRenderPlugin> renderer_;
    SelfReference<ConstLayout> self_{this};
};

}  // namespace KIVO::QOR
