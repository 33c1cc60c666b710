#pragma once

#include <cstddef>
#include <span>
#include <string>

#include "qor/text/lines/line_breaker.h"
#include "qor/text/lines/measured_text.h"

namespace KIVO::QOR {

class QORPaint;

/// A text that is measured and broken into lines, one paragraph after the other. TextLayout and the
/// host's layouts are built on it.
///
/// Call Break for a text in one paint, or Append for each part of a text in several. Wide strings
/// consist of UTF-16 units, and offsets count these. Tabs are measured as spaces.
class BrokenText {
public:
    /// A part of the text with one paint. It starts where the previous one ends.
    struct StyleRun {
        size_t end;
        const QORPaint* paint;
    };

    /// Converts a wide string of code points to UTF-16 units; units stay as they are. Replaces a
    /// carriage return before a line feed with a character that has no width.
    static std::wstring ToUnits(const std::wstring& text);
    /// Returns the part of [start, end) that lies inside the text.
    static std::wstring Cut(const std::wstring& text, size_t start, size_t end);

    /// Replaces all lines by those of a text in one paint. An empty text counts as a space.
    ///
    /// If the paint allows several lines, a line feed is added to the text, so that a line feed at
    /// its end opens an empty line. The last line then ends one unit after the text.
    void Break(std::wstring text, const QORPaint& paint, float width);
    /// Adds the lines of [start, end) of a text. The ends of the style runs count from the start of
    /// the text. If `multipleLine` is false, adds a single line, whatever its width and its line
    /// feeds.
    void Append(const std::wstring& text, size_t start, size_t end,
                std::span<const StyleRun> styleRuns, bool multipleLine, float width);

    const LineBreaker::ResultUnion& GetLines() const { return lines_; }
    size_t GetLineCount() const { return lines_.GetLineCount(); }
    /// Returns how many lines the paint allows to show. A maximum below 1 stands for no limit.
    size_t CountVisibleLines(const QORPaint& paint) const;
    size_t GetLineStart(size_t line) const { return line == 0 ? 0 : GetLineEnd(line - 1); }
    size_t GetLineEnd(size_t line) const { return lines_.GetLineBreakOffset(line); }

    const MeasuredTextUnion& GetMeasuredText() const { return measured_; }
    /// Returns the sum of the advances of [start, end).
    float Measure(size_t start, size_t end) const;

    /// Shortens `text` to `width` with an ellipsis, where the paint's truncation mode says. `text`
    /// is the part of the broken text that starts at `offset`. Call this only if `text` is too wide
    /// or more text follows it: even a text that fits is shortened to make room for the ellipsis.
    ///
    /// Returns the text unchanged if the mode wants no ellipsis, or if only the ellipsis would be
    /// left. If the paint allows several lines, an ellipsis always replaces what follows a line
    /// feed.
    std::wstring Ellipsize(std::wstring text, size_t offset, const QORPaint& paint, float width,
                           bool rtl) const;
    /// Returns what a visible line of `text` shows. If lines are hidden and the truncation mode is
    /// TRUNCATE_END, the last visible line goes on with as much of the next one as fits, and ends
    /// with an ellipsis.
    std::wstring GetShownText(const std::wstring& text, size_t line, const QORPaint& paint,
                              float width, bool rtl) const;

private:
    // As in Ellipsize, `text` is the part of the broken text that starts at `offset`.

    /// Returns how many of the first `length` units of `text` fit into `room`. Does not count
    /// spaces at the end of these.
    size_t FitHead(const std::wstring& text, size_t length, size_t offset, float room) const;
    /// Returns how many units at the end of `text` fit into `room`. Does not count spaces at the
    /// start of these.
    size_t FitTail(const std::wstring& text, size_t offset, float room) const;

    LineBreaker::ResultUnion lines_;
    MeasuredTextUnion measured_;
};

}  // namespace KIVO::QOR
