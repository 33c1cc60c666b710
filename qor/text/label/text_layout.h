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

/// Lays out the few words that a widget draws by itself, such as the captions of a switch. The text
/// has one paint.
///
/// The constructor or Build breaks the text into lines, which gives it its sizes. PrepareToDraw
/// then places the lines, shortens them and passes them to a text layer. The functions for the
/// cursor and the selection use these drawn lines.
///
/// The texts that callers pass may consist of code points or of UTF-16 units. Offsets always count
/// UTF-16 units.
class TextLayout {
public:
    /// A line reaches from the top of the font to its bottom. If `includeFontPadding` is false, a
    /// single line reaches only from the ascent to the descent.
    TextLayout(const std::wstring& text, const QORPaint& paint, float maxWidth, bool rtl,
               bool includeFontPadding);

    /// Does nothing if NeedUpdate returns false, even if `includeFontPadding` has changed.
    void Build(const std::wstring& text, const QORPaint& paint, float maxWidth, bool rtl,
               bool includeFontPadding);
    /// Returns whether the lines may change with these arguments.
    bool NeedUpdate(const std::wstring& text, const QORPaint& paint, float maxWidth,
                    bool rtl) const;

    // Sizes. -------------------------------------------------------------------------------------

    /// The width of the text if it has one line, otherwise the maximum width.
    float GetWidth() const { return width_; }
    /// The height of the visible lines. An empty text is one line high.
    float GetHeight() const { return height_; }
    /// The height of all lines, with those beyond the paint's maximum number.
    float GetMaxHeight() const { return maxHeight_; }
    float GetCursorHeight() const { return GetDisplayLineHeight(); }
    /// Counts only the visible lines. 0 for an empty text.
    size_t GetLineCount() const { return visibleLines_; }
    /// Counts all lines. 0 for an empty text.
    size_t GetMaxLineCount() const { return visibleLines_ == 0 ? 0 : broken_.GetLineCount(); }
    bool IsLayoutRtl() const { return rtl_; }
    float GetDisplayLineHeight() const;
    /// Distance from the top of a line.
    float GetDisplayBaseLine() const;
    /// Space between two lines.
    float GetDisplayLineSpacing() const;

    // These functions count hidden lines too, and return 0 for a line that does not exist.

    /// Returns the offset at which a line ends. If the paint allows several lines, the last one
    /// ends one unit after the text.
    int GetLineBreakOffset(size_t line) const { return Lines().GetLineBreakOffset(line); }
    float GetLineAscent(size_t line) const { return Lines().GetLineAscent(line); }
    float GetLineDescent(size_t line) const { return Lines().GetLineDescent(line); }
    float GetLineHeight(size_t line) const { return GetLineDescent(line) - GetLineAscent(line); }
    float GetLineWidth(size_t line) const { return Lines().GetLineWidth(line); }

    /// Returns 0 for an index beyond the text.
    float GetCharWidthAt(size_t index) const { return Measure(index, index + 1); }
    /// Returns the width of [start, end).
    float Measure(size_t start, size_t end) const;

    // Drawing. -----------------------------------------------------------------------------------

    /// A scrollable text of several lines starts at the top, whatever its alignment.
    void SetScrollable(bool scrollable) { scrollable_ = scrollable; }
    bool GetScrollable() const { return scrollable_; }
    /// Places the lines in the layer and passes them to it. The layer must have the text that was
    /// built. Uses the paint of the layer. Does nothing if `layer` is null.
    void PrepareToDraw(UITextLayer* layer);
    /// Like PrepareToDraw, but places the lines in a box of this size instead of a layer. `text` is
    /// the one that was built.
    void CollectParaInfo(const std::wstring& text, const QORPaint& paint, float width,
                         float height);
    const TextInfo& GetTextInfo() const { return textInfo_; }
    /// Returns the width of the first drawn line. If there is none, writes to the log and returns
    /// 0.
    float GetDisplayWidth() const;
    /// Returns the y of the baseline, or -1 if the line is not drawn.
    int GetLineBaseline(size_t line) const;
    /// Draws the colour behind [start, end), and passes the lines to the layer again. Lines that
    /// end before `start` keep the colour of an earlier call: callers may rely on it.
    void SetSelectText(uint32_t start, uint32_t end, Colors::RgbColor color, UITextLayer* layer);

    // The cursor. --------------------------------------------------------------------------------

    /// Returns the offset of the cursor that is nearest to the point.
    uint32_t FindCursorPosition(const QORPaint& paint, float x, float y) const;
    /// Returns the point at the top of the cursor. `width` and `height` are the size of the box,
    /// and are used only if no line is drawn.
    Vector2<float> GetCursorCoordsByPosition(uint32_t position, const QORPaint& paint, float width,
                                             float height) const;
    /// Returns the horizontal scroll offset that brings the cursor into view. The cursor begins at
    /// `cursorX`, in pixels. Logs an error and returns 0 unless exactly one line is drawn.
    int CalculateHorizontalScrollForCursor(int cursorX, int cursorWidth, int viewWidth) const;
    /// Returns the vertical scroll offset that brings the cursor into view. The cursor begins at
    /// `cursorY`, in pixels.
    int CalculateVerticalScrollForCursor(int cursorY, int cursorHeight, int viewHeight) const;

private:
    const LineBreaker::ResultUnion& Lines() const { return broken_.GetLines(); }
    void Rebuild(std::wstring units, const QORPaint& paint, float maxWidth, bool rtl,
                 bool includeFontPadding);
    /// Also counts the visible lines.
    void UpdateSize();
    /// Returns whether the line reaches only from the ascent to the descent.
    bool IsTight() const;

    /// Returns the top of a text of this height in a box that is `available` high.
    float GetStartTop(const QORPaint& paint, float available, float textHeight) const;
    /// Adds the line of a text that has only one, and is wider than the box.
    void CollectSingleLine(const std::wstring& text, const QORPaint& paint, float width, float top);
    void CollectLines(const std::wstring& text, const QORPaint& paint, float width, float top);
    /// Gives the drawn lines their coloured rectangles, see SetSelectText.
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
