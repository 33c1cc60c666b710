#pragma once

#include <cstddef>
#include <span>
#include <string>

#include "qor/text/lines/line_breaker.h"
#include "qor/text/lines/measured_text.h"

namespace KIVO::QOR {

class QORPaint;

/// A text measured and broken into lines, paragraph by paragraph: what the labels and the host's
/// layouts stand on. Its wide strings hold UTF-16 units. Tabs count as spaces.
class BrokenText {
public:
    /// A stretch in one paint, which begins where the one before it ends.
    struct Run {
        size_t end;
        const QORPaint* paint;
    };

    /// A wide string of code points, or of units already, as units. A carriage return before a line
    /// feed becomes a character without width.
    static std::wstring ToUnits(const std::wstring& text);
    /// The part of [start, end) that lies inside the text.
    static std::wstring Cut(const std::wstring& text, size_t start, size_t end);

    /// Starts anew with a text in one paint. For several lines a line feed is added to it, so that
    /// one at its end opens an empty line; the last line then ends one beyond the text. An
    /// empty text is broken as a space.
    void Break(std::wstring text, const QORPaint& paint, float width);
    /// Adds the lines of [start, end) of a text; the runs count from the text's beginning. Without
    /// `multipleLine` it is one line, whatever its width.
    void Append(const std::wstring& text, size_t start, size_t end, std::span<const Run> runs,
                bool multipleLine, float width);

    const LineBreaker::ResultUnion& GetLines() const { return lines_; }
    size_t GetLineCount() const { return lines_.GetLineCount(); }
    /// As many as the paint lets show. A maximum below 1 is none.
    size_t CountVisibleLines(const QORPaint& paint) const;
    size_t GetLineStart(size_t line) const { return line == 0 ? 0 : GetLineEnd(line - 1); }
    size_t GetLineEnd(size_t line) const { return lines_.GetLineBreakOffset(line); }

    const MeasuredTextUnion& GetMeasuredText() const { return measured_; }
    /// The sum of the advances of [start, end).
    float Measure(size_t start, size_t end) const;

    /// `text`, which stands at `offset` of what was broken, shortened to `width` by an ellipsis
    /// where the paint's truncation mode wants it. Unchanged when nothing or everything would go.
    /// A text of several lines never shows what follows a line feed.
    std::wstring Ellipsize(std::wstring text, size_t offset, const QORPaint& paint, float width,
                           bool rtl) const;
    /// What a visible line of `text` shows. Under TRUNCATE_END the last one takes in what fits of
    /// the first hidden one, and an ellipsis.
    std::wstring GetShownText(const std::wstring& text, size_t line, const QORPaint& paint,
                              float width, bool rtl) const;

private:
    /// How many of the first `length` units fit, from their start or their end. Spaces at the cut
    /// are not counted.
    size_t FitHead(const std::wstring& text, size_t length, size_t offset, float room) const;
    size_t FitTail(const std::wstring& text, size_t offset, float room) const;

    LineBreaker::ResultUnion lines_;
    MeasuredTextUnion measured_;
};

}  // namespace KIVO::QOR
