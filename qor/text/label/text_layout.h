#pragma once

#include <cstddef>
#include <cstdint>
#include <string>

#include "qor/text/lines/broken_text.h"
#include "qorcoreui/task/text_info.h"
#include "qorcoreui_adapter/color/colors.h"
#include "qorcoreui_adapter/geometry/vector2.h"
#include "qorcoreui_adapter/paint/qor_paint.h"

namespace KIVO::QOR {

class UITextLayer;

/// The small layout of a widget's own label: a text in one paint.
///
/// Build breaks it into lines and returns sizes. PrepareToDraw then places and shortens the lines
/// for a text layer; the cursor and the selection work on these drawn lines. A wide string may hold
/// code points or UTF-16 units; offsets always count units.
class TextLayout {
public:
    /// Without `includeFontPadding` a single line reaches from ascent to descent, not from the
    /// font's top to its bottom.
    TextLayout(const std::wstring& text, const QORPaint& paint, float maxWidth, bool rtl,
               bool includeFontPadding);

    /// Does nothing unless NeedUpdate says so.
    void Build(const std::wstring& text, const QORPaint& paint, float maxWidth, bool rtl,
               bool includeFontPadding);
    /// Whether these would give other lines.
    bool NeedUpdate(const std::wstring& text, const QORPaint& paint, float maxWidth,
                    bool rtl) const;

    // Sizes. -------------------------------------------------------------------------------------

    /// The text's width for one line, the maximum for more.
    float GetWidth() const { return width_; }
    /// The height of the visible lines; that of one line for an empty text.
    float GetHeight() const { return height_; }
    /// The height of all lines, also those beyond the paint's maximum.
    float GetMaxHeight() const { return maxHeight_; }
    float GetCursorHeight() const { return GetDisplayLineHeight(); }
    /// The visible lines; none for an empty text.
    size_t GetLineCount() const { return visibleLines_; }
    size_t GetMaxLineCount() const { return visibleLines_ == 0 ? 0 : broken_.GetLineCount(); }
    bool IsLayoutRtl() const { return rtl_; }
    float GetDisplayLineHeight() const;
    /// From the top of a line.
    float GetDisplayBaseLine() const;
    /// Between two lines.
    float GetDisplayLineSpacing() const;

    /// Where a line ends, visible or not; 0 beyond them. With several lines allowed, the last one
    /// ends one beyond the text.
    int GetLineBreakOffset(size_t line) const { return Lines().GetLineBreakOffset(line); }
    float GetLineAscent(size_t line) const { return Lines().GetLineAscent(line); }
    float GetLineDescent(size_t line) const { return Lines().GetLineDescent(line); }
    float GetLineHeight(size_t line) const { return GetLineDescent(line) - GetLineAscent(line); }
    float GetLineWidth(size_t line) const { return Lines().GetLineWidth(line); }
    /// 0 beyond the text.
    float GetCharWidthAt(size_t index) const { return Measure(index, index + 1); }
    float Measure(size_t start, size_t end) const;

    // Drawing. -----------------------------------------------------------------------------------

    /// A scrollable text of several lines starts at the top, whatever its alignment.
    void SetScrollable(bool scrollable) { scrollable_ = scrollable; }
    bool GetScrollable() const { return scrollable_; }
    /// Places the layer's text, which is the one that was built, with the layer's paint in its
    /// size, and gives it the lines. Null does nothing.
    void PrepareToDraw(UITextLayer* layer);
    /// Lays out for a box of this size, without a layer.
    void CollectParaInfo(const std::wstring& text, const QORPaint& paint, float width,
                         float height);
    const TextInfo& GetTextInfo() const { return textInfo_; }
    /// The width of the first drawn line; 0, with a log line, without one.
    float GetDisplayWidth() const;
    /// -1 for a line that is not drawn.
    int GetLineBaseline(size_t line) const;
    /// Puts the colour behind [start, end) and gives the layer the lines again.
    void SetSelectText(uint32_t start, uint32_t end, Colors::RgbColor color, UITextLayer* layer);

    // The cursor. --------------------------------------------------------------------------------

    /// The offset nearest to a point.
    uint32_t FindCursorPosition(const QORPaint& paint, float x, float y) const;
    /// The top of the cursor. The size of the box counts only while no line is drawn.
    Vector2<float> GetCursorCoordsByPosition(uint32_t position, const QORPaint& paint, float width,
                                             float height) const;
    /// The scroll offset at which a cursor of that place and size is in view. Horizontally only for
    /// a single drawn line.
    int CalculateHorizontalScrollForCursor(int position, int size, int viewWidth) const;
    int CalculateVerticalScrollForCursor(int position, int size, int viewHeight) const;

private:
    const LineBreaker::ResultUnion& Lines() const { return broken_.GetLines(); }
    void Rebuild(std::wstring units, const QORPaint& paint, float maxWidth, bool rtl,
                 bool includeFontPadding);
    void UpdateHeights();
    bool IsTight() const;

    float GetStartTop(const QORPaint& paint, float available, float textHeight) const;
    void CollectSingleLine(const std::wstring& text, const QORPaint& paint, float width, float top);
    void CollectLines(const std::wstring& text, const QORPaint& paint, float width, float top);
    void CalculateDecorationInfo(size_t start, size_t end, Colors::RgbColor color);

    bool includeFontPadding_ = true;
    std::wstring text_;  // UTF-16 units
    QORPaint paint_;
    float maxWidth_ = 0;
    bool rtl_ = false;
    float width_ = 0;
    float height_ = 0;
    float maxHeight_ = 0;
    size_t visibleLines_ = 0;
    BrokenText broken_;
    TextInfo textInfo_;
    bool scrollable_ = false;
    QORPaint::FontMetrics metrics_;
};

}  // namespace KIVO::QOR
