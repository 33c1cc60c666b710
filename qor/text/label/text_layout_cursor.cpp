#include <algorithm>
#include <cmath>

#include "base/logger.h"
#include "base/numbers.h"
#include "platform/minikin/GraphemeBreak.h"
#include "platform/minikin/Measurement.h"
#include "qor/text/label/text_layout.h"
#include "qor/text/lines/text_placement.h"
#include "qor/text/ui_text_layer.h"
#include "qor/text/util/text_utils.h"

namespace KIVO::QOR {
namespace {

/// Returns the scroll offset that brings the cursor into view, along one axis. The text lies
/// between `textStart` and `textEnd`, and is at least as long as the view.
int ScrollToCursor(float textStart, float textEnd, int cursorStart, int cursorSize, int viewSize) {
    // 1. Start at the offset nearest to 0 at which the text fills the view.
    const float startAtTextEnd = textEnd - static_cast<float>(viewSize);
    const int viewStart =
        TruncToInt(startAtTextEnd < 0 ? startAtTextEnd : std::max(textStart, 0.0f));
    // 2. Move the view only as far as the cursor needs.
    const int64_t cursorEnd = int64_t{cursorStart} + cursorSize;
    return cursorEnd - viewStart <= viewSize ? std::min(cursorStart, viewStart)
                                             : SaturatedInt(cursorEnd - viewSize);
}

}  // namespace

void TextLayout::SetSelectText(uint32_t start, uint32_t end, Colors::RgbColor color,
                               UITextLayer* layer) {
    if (layer == nullptr) {
        return;
    }
    CalculateDecorationInfo(start, end, color);
    layer->SetTextInfo(textInfo_);
}

void TextLayout::CalculateDecorationInfo(size_t start, size_t end, Colors::RgbColor color) {
    // Returns the width of [from, to). The sum is cut to whole pixels after each UTF-16 unit, since
    // hosts rely on the rectangles that this gives.
    const auto wholePixels = [this](size_t from, size_t to) {
        float sum = 0;
        for (size_t i = from; i < to; ++i) {
            sum = std::trunc(sum + GetCharWidthAt(i));
        }
        return sum;
    };
    size_t lineEnd = 0;
    for (size_t i = 0; i < textInfo_.GetLineCount(); ++i) {
        TextLine line = textInfo_.GetLine(i);
        const size_t lineStart = lineEnd;
        lineEnd += line.text.size();
        // A line that ends before `start` keeps the decoration that it has.
        if (lineStart >= end) {
            line.decoration = nullptr;
        } else if (lineEnd > start) {
            const size_t from = std::max(start, lineStart);
            const size_t to = std::min(end, lineEnd);
            const float widthAtLeft =
                rtl_ ? wholePixels(to, lineEnd) : wholePixels(lineStart, from);
            line.decoration = std::make_shared<Decoration>(
                Decoration{std::trunc(line.x) + widthAtLeft, line.top, wholePixels(from, to),
                           GetDisplayLineHeight(), color});
        }
        textInfo_.ReplaceLine(static_cast<int>(i), line);
    }
}

uint32_t TextLayout::FindCursorPosition(const QORPaint& paint, float x, float y) const {
    const std::vector<TextLine>& lines = textInfo_.GetLines();
    if (lines.empty()) {
        LogDebug("TextLayout::FindCursorPosition: text is empty or has not prepared to draw.");
        return 0;
    }

    // 1. Find the line, and the offsets between which its text lies.
    size_t index = 0;
    while (index + 1 < lines.size() && lines[index].top + GetDisplayLineHeight() <= y) {
        ++index;
    }
    const TextLine& line = lines[index];
    const auto start = static_cast<uint32_t>(broken_.GetLineStart(index));
    if (line.text.empty()) {
        return start;
    }
    auto end = static_cast<uint32_t>(broken_.GetLineEnd(index));
    // The last line can end with a line feed that BrokenText has added and that is not drawn.
    if (index + 1 == lines.size() && start + line.text.size() < end) {
        --end;
    }

    // 2. Find the offset in that line.
    const std::u16string units = TextUtils::WstringToChar16(line.text);
    const auto count = static_cast<unsigned>(units.size());
    const float advance = rtl_ ? line.x + line.width - x : x - line.x;
    const uint32_t offset = start + paint.MeasureOffsetForAdvance(units, /*start=*/0, count, rtl_,
                                                                  std::max(0.0f, advance));
    if (offset < end) {
        return offset;
    }

    // 3. If another line follows, a cursor at the end of this one would appear there. So the cursor
    // stays before the last letter.
    const bool hasNextLine = index + 1 < lines.size() || units.back() == u'\n';
    if (!hasNextLine) {
        return end;
    }
    return start + paint.MeasureOffsetForCursor(units, /*start=*/0, count, rtl_, end - start,
                                                minikin::GraphemeBreak::BEFORE);
}

Vector2<float> TextLayout::GetCursorCoordsByPosition(uint32_t position, const QORPaint& paint,
                                                     float width, float height) const {
    const std::vector<TextLine>& lines = textInfo_.GetLines();
    if (lines.empty()) {
        return {ComputeStartLeft(paint, width, /*textWidth=*/0),
                GetStartTop(paint, height, GetCursorHeight())};
    }
    size_t index = 0;
    while (index + 1 < lines.size() && broken_.GetLineEnd(index) <= position) {
        ++index;
    }
    const TextLine& line = lines[index];
    const size_t start = broken_.GetLineStart(index);
    const size_t end = std::min(start + line.text.size(), broken_.GetLineEnd(index));
    if (rtl_ && position <= end) {
        // The letters behind the cursor stand to its left.
        return {line.x + Measure(position, end), line.top};
    }
    if (position >= end) {
        return {line.x + line.width, line.top};
    }
    const std::u16string units = TextUtils::WstringToChar16(line.text);
    const float advance = minikin::getRunAdvance(broken_.GetMeasuredText().GetAdvances(start),
                                                 reinterpret_cast<const uint16_t*>(units.data()), 0,
                                                 end - start, position - start);
    return {line.x + advance, line.top};
}

int TextLayout::CalculateHorizontalScrollForCursor(int cursorX, int cursorWidth,
                                                   int viewWidth) const {
    if (textInfo_.GetLineCount() != 1) {
        LogError("TextLayout: only single line text supports horizontal scrolling.");
        return 0;
    }
    const TextLine& line = textInfo_.GetLines().front();
    if (static_cast<float>(viewWidth) > line.width) {
        return 0;
    }
    return ScrollToCursor(line.x, line.x + line.width, cursorX, cursorWidth, viewWidth);
}

int TextLayout::CalculateVerticalScrollForCursor(int cursorY, int cursorHeight,
                                                 int viewHeight) const {
    const std::vector<TextLine>& lines = textInfo_.GetLines();
    if (lines.empty() || static_cast<float>(viewHeight) > height_) {
        return 0;
    }
    return ScrollToCursor(lines.front().top, lines.back().top + GetDisplayLineHeight(), cursorY,
                          cursorHeight, viewHeight);
}

}  // namespace KIVO::QOR
