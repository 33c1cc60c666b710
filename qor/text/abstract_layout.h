#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "base/shared_data_pointer.h"
#include "qor/text/layout_strategies.h"
#include "qorcoreui_adapter/geometry/rect.h"
#include "qorcoreui_adapter/geometry/vector2.h"
#include "qorcoreui_adapter/paint/qor_paint.h"

namespace KIVO::QOR {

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

/// A text that is laid out in lines: what it is made from, and where everything stands.
///
/// Offsets count UTF-16 units. Queries never fail: they answer from the last DoLayout, and for a
/// line that does not exist with 0 or false.
class AbstractLayout {
public:
    virtual ~AbstractLayout() = default;
    AbstractLayout(const AbstractLayout&) = delete;
    AbstractLayout& operator=(const AbstractLayout&) = delete;

    // The inputs. Setters only store; text and paint stay with the caller, and may be null. -------

    /// Takes over all inputs of the layer, whose height then places the text. Null keeps them.
    void SetTextLayer(UITextLayer* layer);
    void SetText(const std::u16string* text) { text_ = text; }
    /// Wins over the plain text.
    void SetRichText(const RichText* richText);
    /// That of the rich text when there is one.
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
    virtual void DoLayout(bool paragraphs, bool lines) = 0;
    /// Drops the results and keeps the inputs.
    virtual void ClearLayout() = 0;

    // The whole. `trailing` counts the spaces at the end of a line. -------------------------------

    /// That of the widest line.
    virtual float GetWidth(bool trailing) const = 0;
    virtual float GetHeight() const = 0;
    /// Unbroken, with its first indent. Known without lines.
    virtual float GetWidthOfLongestParagraph() const = 0;
    virtual uint32_t GetLineCount() const = 0;
    /// The paint's at the last measuring; null before the first.
    std::shared_ptr<QORPaint::FontMetrics> GetDefaultHeightMetrics() const {
        return defaultMetrics_;
    }
    /// From ascent to descent of the paint's font, with the paint's line spacing.
    virtual uint32_t GetDefaultTextLineHeight() const = 0;
    /// Known with FontPaddingStrategy::OUTER_LINES, else 0. The top one is not above 0.
    virtual float GetTopPadding() const = 0;
    virtual float GetBottomPadding() const = 0;
    /// The range that gave way to the ellipsis; the count is 0 when none did.
    virtual void GetTruncationResult(uint32_t& start, uint32_t& count) const = 0;

    // One line. -----------------------------------------------------------------------------------

    virtual float GetLineWidth(uint32_t line, bool indent, bool trailing) const = 0;
    virtual uint32_t GetLineIndent(uint32_t line) const = 0;
    /// With its leading.
    virtual float GetLineHeight(uint32_t line) const = 0;
    /// For a line that does not exist, the default ones.
    virtual QORPaint::FontMetrics GetLineHeightMetrics(uint32_t line) const = 0;
    virtual uint32_t GetLineFirstCharIndex(uint32_t line) const = 0;
    /// One below the line's end, which is before its line feed: for an empty line one below its
    /// first index, even when that is 0.
    virtual uint32_t GetLineLastCharIndex(uint32_t line, bool trailing) const = 0;
    virtual bool IsLineMainDirectionRTL(uint32_t line) const = 0;
    virtual bool IsLineContainsTab(uint32_t line) const = 0;
    /// A right-to-left line starts at its right edge.
    virtual float GetLineStartX(uint32_t line, bool indent) const = 0;
    virtual float GetLineEndX(uint32_t line, bool trailing) const = 0;
    /// `extras` are the indent where the edge is the line's start, else its trailing spaces.
    virtual float GetLineLeftX(uint32_t line, bool extras) const = 0;
    virtual float GetLineRightX(uint32_t line, bool extras) const = 0;
    /// The top, after the paint's vertical alignment in the text layer.
    virtual float GetLineStartY(uint32_t line) const = 0;
    virtual float GetLineBaseLine(uint32_t line) const = 0;
    virtual Rect GetLineBounds(uint32_t line) const = 0;

    // Offsets, points and the cursor. What lies outside counts as the nearest line. ---------------

    virtual uint32_t GetLineIndexByCharIndex(uint32_t offset) const = 0;
    virtual uint32_t GetLineIndexByYPos(float y) const = 0;
    virtual bool IsRtlChar(uint32_t offset) const = 0;
    virtual float GetCursorXPosByOffset(uint32_t offset) const = 0;
    /// The cursor's x and the top of its line.
    virtual Vector2<float> GetCursorCoordsByOffset(uint32_t offset) const = 0;
    /// The nearest place for a cursor, the later one of two.
    virtual uint32_t GetCursorOffsetByXPos(uint32_t line, float x) const = 0;
    virtual uint32_t GetCursorOffsetByCoords(float x, float y) const = 0;
    /// Where one step leads, never into a cluster; 0 for an unknown direction.
    virtual uint32_t GetOffsetByMoveDirection(uint32_t offset,
                                              CursorMoveDirection direction) const = 0;

protected:
    AbstractLayout() = default;

    SharedDataPointer<UITextLayer> textLayer_;
    const QORPaint* paint_ = nullptr;
    const std::u16string* text_ = nullptr;
    SharedDataPointer<const RichText> richText_;
    std::shared_ptr<QORPaint::FontMetrics> defaultMetrics_;
    float widthLimit_ = 0;
    LayoutStrategies strategies_;
};

}  // namespace KIVO::QOR
