#include "qor/text/lines/broken_text.h"

#include <algorithm>
#include <limits>
#include <string_view>

#include "base/numbers.h"
#include "qor/text/bidi/bidi_analyzer.h"
#include "qor/text/util/text_utils.h"
#include "qorcoreui_adapter/paint/qor_paint.h"

namespace KIVO::QOR {
namespace {

constexpr wchar_t ZERO_WIDTH_NO_BREAK_SPACE = 0xFEFF;

/// Measures a paragraph in parts with one direction and one paint. The paragraph begins at `start`
/// in the text that the style runs belong to.
MeasuredText MeasureParagraph(const std::u16string& paragraph, size_t start,
                              std::span<const BrokenText::StyleRun> styleRuns) {
    // Each direction is measured on its own, so that letters are kerned with those beside which
    // they are drawn.
    std::vector<BidiAnalyzer::BidiRun> directions;
    BidiAnalyzer::GetBidiRuns(BidiAnalyzer::BidiStrategy::FIRST_STRONG_LTR, paragraph, directions,
                              /*locale=*/{});
    MeasuredTextBuilder builder(paragraph.data(), paragraph.size());
    // The style run that has the unit at `start`.
    auto run = std::ranges::upper_bound(styleRuns, start, {}, &BrokenText::StyleRun::end);
    for (const BidiAnalyzer::BidiRun& direction : directions) {
        for (uint32_t unitsLeft = direction.length; unitsLeft > 0 && run != styleRuns.end();) {
            const uint32_t length = std::min(unitsLeft, static_cast<uint32_t>(run->end - start));
            builder.AppendStyleRun(*run->paint, length, direction.IsRtl());
            unitsLeft -= length;
            start += length;
            if (start == run->end) {
                ++run;
            }
        }
    }
    return builder.Build();
}

}  // namespace

std::wstring BrokenText::ToUnits(const std::wstring& text) {
    const std::u16string converted = TextUtils::WstringToU16(text);
    std::wstring units(converted.begin(), converted.end());
    for (size_t at = 0; (at = units.find(L"\r\n", at)) != units.npos;) {
        units[at] = ZERO_WIDTH_NO_BREAK_SPACE;
    }
    return units;
}

std::wstring BrokenText::Cut(const std::wstring& text, size_t start, size_t end) {
    return start < std::min(end, text.size()) ? text.substr(start, end - start) : L"";
}

void BrokenText::Break(std::wstring text, const QORPaint& paint, float width) {
    lines_.Clear();
    measured_.Clear();
    if (text.empty()) {
        text = L" ";
    }
    if (paint.IsMultipleLine()) {
        text += L'\n';  // so that a line feed at the end of the text opens an empty line
    }
    const StyleRun whole[] = {{text.size(), &paint}};
    Append(text, 0, text.size(), whole, paint.IsMultipleLine(), width);
}

void BrokenText::Append(const std::wstring& text, size_t start, size_t end,
                        std::span<const StyleRun> styleRuns, bool multipleLine, float width) {
    const std::wstring_view part(text.data(), end);
    // Each round adds a paragraph, and moves `start` to its end.
    while (start < end) {
        const size_t lineFeed = multipleLine ? part.find(L'\n', start) : part.npos;
        const size_t paragraphEnd = lineFeed == part.npos ? end : lineFeed + 1;
        std::u16string paragraph(part.begin() + start, part.begin() + paragraphEnd);
        std::ranges::replace(paragraph, u'\t', u' ');

        MeasuredText measured = MeasureParagraph(paragraph, start, styleRuns);
        const float lineWidth = multipleLine ? width : std::numeric_limits<float>::max();
        lines_.AddResult(LineBreaker().ComputeLineBreaks(measured, paragraph.data(),
                                                         paragraph.size(), lineWidth));
        measured_.AddMeasuredText(std::move(measured));
        start = paragraphEnd;
    }
}

size_t BrokenText::CountVisibleLines(const QORPaint& paint) const {
    const int limit = paint.IsMultipleLine() ? paint.GetMaxLines() : 1;
    return limit < 1 ? GetLineCount() : std::min<size_t>(limit, GetLineCount());
}

float BrokenText::Measure(size_t start, size_t end) const {
    float width = 0;
    for (size_t i = start; i < end; ++i) {
        width += measured_.GetCharWidthAt(i);
    }
    return width;
}

std::wstring BrokenText::GetShownText(const std::wstring& text, size_t line, const QORPaint& paint,
                                      float width, bool rtl) const {
    const size_t start = GetLineStart(line);
    const size_t nextLine = line + 1;
    if (paint.GetTruncationMode() == QORPaint::TRUNCATE_END &&
        nextLine == CountVisibleLines(paint) && nextLine < GetLineCount()) {
        // The last visible line goes on with as much of the next one as fits.
        return Ellipsize(Cut(text, start, GetLineEnd(nextLine)), start, paint, width, rtl);
    }
    return Cut(text, start, GetLineEnd(line));
}

std::wstring BrokenText::Ellipsize(std::wstring text, size_t offset, const QORPaint& paint,
                                   float width, bool rtl) const {
    const uint32_t mode = paint.GetTruncationMode();
    if (mode == QORPaint::TRUNCATE_NONE || mode == QORPaint::MARQUEE) {
        return text;
    }
    const float room = width - paint.MeasureText(ELLIPSIS_NORMAL, rtl);
    const size_t length = text.size();
    // If the text goes on after a line feed, show none of what follows that.
    const size_t lineFeed = paint.IsMultipleLine() ? text.find(L'\n') : text.npos;
    if (lineFeed != text.npos && lineFeed + 1 < length) {
        return text.replace(FitHead(text, lineFeed, offset, room), length, ELLIPSIS_NORMAL);
    }

    // Otherwise keep a head, a tail or both. An ellipsis in the middle gives half of the room to
    // the tail, and the rest to the head.
    size_t headLength = 0;
    size_t tailLength = 0;
    if (mode != QORPaint::TRUNCATE_END) {
        tailLength = FitTail(text, offset, mode == QORPaint::TRUNCATE_START ? room : room / 2);
    }
    if (mode != QORPaint::TRUNCATE_START) {
        const float tailWidth = Measure(offset + length - tailLength, offset + length);
        headLength = FitHead(text, length - tailLength, offset, room - tailWidth);
    }
    const size_t keptLength = headLength + tailLength;
    if (keptLength > 0 && keptLength < length) {
        text.replace(headLength, length - keptLength, ELLIPSIS_NORMAL);
    }
    return text;
}

size_t BrokenText::FitHead(const std::wstring& text, size_t length, size_t offset,
                           float room) const {
    size_t count = 0;
    while (count < length && (room -= measured_.GetCharWidthAt(offset + count)) >= 0) {
        ++count;
    }
    while (count > 0 && text[count - 1] == L' ') {
        --count;
    }
    return count;
}

size_t BrokenText::FitTail(const std::wstring& text, size_t offset, float room) const {
    size_t start = text.size();
    while (start > 0 && (room -= measured_.GetCharWidthAt(offset + start - 1)) >= 0) {
        --start;
    }
    // Units without width belong to the character before them, which did not fit.
    while (start < text.size() &&
           (text[start] == L' ' || measured_.GetCharWidthAt(offset + start) <= EPSILON)) {
        ++start;
    }
    return text.size() - start;
}

}  // namespace KIVO::QOR
