/*
 * Converts between characters, lines and coordinates of a text that is broken into lines. The
 * constructor finds the bidi levels and the paragraph directions once for the whole text; the line
 * queries then combine them with broken_, lineCount_ and edges_. Directions are kept in two forms:
 * GetRuns reports runs from the stored levels, in text order, while GetDrawnRuns asks minikin for
 * the runs of one line in visual order, and the coordinates are built on those.
 * GenerateAllLineDirections has to run after the lines are known and before GetLineDirections or
 * GetRuns is used.
 */
#include "qor/text/host/layout.h"

#include <algorithm>
#include <limits>
#include <ranges>

#include "base/logger.h"
#include "platform/minikin/Words.h"
#include "qor/text/bidi/bidi_analyzer.h"
#include "qor/text/bidi/bidi_res_guard.h"
#include "qor/text/util/text_utils.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"

namespace KIVO::QOR {
namespace {

/// Returns the bidi level of each unit, or zeros if the analysis fails.
std::vector<uint8_t> GenerateLevels(const std::wstring& text) {
    // Starts with zeros, so after a failure the whole text counts as left to right.
    std::vector<uint8_t> levels(text.size());
    const std::u16string units = TextUtils::WstringToChar16(text);
    const BidiResGuard bidi;
    if (bidi.Get() == nullptr) {
        LogError("GetHorizaontalCoordinate::GenerateLevels: '*pBidi' is NUll! Please debug!");
        return levels;
    }
    UErrorCode status = U_ZERO_ERROR;
    ubidi_setPara(bidi.Get(), units.data(), static_cast<int32_t>(units.size()), UBIDI_DEFAULT_LTR,
                  /*embeddingLevels=*/nullptr, &status);
    if (U_FAILURE(status)) {
        LogError("GetHorizaontalCoordinate::GenerateLevels: call ubidi_setPara function error!");
        return levels;
    }
    // The copy takes its length from the levels found, so `text` must hold one UTF-16 unit in each
    // wide character. Otherwise there could be more levels than places.
    std::ranges::copy(bidi.GetLevels(), levels.begin());
    return levels;
}

/// Returns the last of `count` lines that starts at or before `position`, or the first line if
/// there is none.
template <typename GetStart>
int FindLine(size_t count, int position, GetStart getStart) {
    const auto lines = std::views::iota(0, static_cast<int>(count));
    const auto after = std::ranges::upper_bound(lines, position, {}, getStart);
    return std::max(static_cast<int>(after - lines.begin()) - 1, 0);
}

}  // namespace

Layout::Layout(const char* name, std::wstring units, const QORPaint& paint)
    : text_(std::move(units)),
      paint_(paint),
      name_(name),
      levels_(GenerateLevels(text_)),
      paragraphs_(FindParagraphs(text_, paint.GetBidiFlags())) {
    // Treats the whole text as one line. Latin letters followed by Hebrew ones give two runs, so
    // mixed_ becomes true.
    mixed_ = GenerateLineDirections(0, text_.size()).GetRunCount() > 1;
}

void Layout::DrawHighlight(CanvasHolder* canvas, const QORPath* path, const QORPaint& paint,
                           int dy) const {
    if (path == nullptr) {
        LogDebug("%s:DrawHighlight highlightPath is NULL", name_);
        return;
    }
    if (canvas == nullptr) {
        return;
    }
    if (dy == 0) {
        canvas->DrawPath(path, paint);
        return;
    }
    canvas->Translate(0, static_cast<float>(dy));
    canvas->DrawPath(path, paint);
    // The caller goes on using this canvas. Without the move back, everything drawn later would be
    // shifted by `dy` too.
    canvas->Translate(0, -static_cast<float>(dy));
}

float Layout::MeasureWidestLine(std::wstring text, const QORPaint& paint) const {
    text = BrokenText::ToUnits(text);
    std::ranges::replace(text, L'\t', L' ');
    float widest = 0;
    for (size_t start = 0; start < text.size();) {
        // For "ab\ncd" the lines are 0 to 2 and 3 to 5. The last line has no line feed, so its end
        // is the size of the text, and `end + 1` then stops the loop.
        const size_t end = std::min(text.find(L'\n', start), text.size());
        const std::wstring line = text.substr(start, end - start);
        widest = std::max(widest, paint.MeasureText(line, IsLayoutRtl()));
        start = end + 1;
    }
    return std::min(widest, std::numeric_limits<float>::max());  // never infinite
}

// Lines. ------------------------------------------------------------------------------------------

float Layout::GetLineStart(size_t line) const {
    return line < edges_.size() ? edges_[line].left : -1;
}

float Layout::GetLineEnd(size_t line) const {
    return line < edges_.size() ? edges_[line].right : -1;
}

int Layout::GetBeginCharIndex(size_t line) const {
    if (!IsValidLineNum(line)) {
        return -1;
    }
    // A SimpleTextLayout also has a line after the last. It begins at the end of the text.
    return static_cast<int>(line == broken_.GetLineCount() ? text_.size()
                                                           : broken_.GetLineStart(line));
}

int Layout::GetEndCharIndex(size_t line) const {
    return IsValidLineNum(line) ? static_cast<int>(broken_.GetLineEnd(line)) : -1;
}

// The end of the text belongs to no line here. GetHorizontalCoordinate relies on this: for the
// last character, the line of the next offset is -1 and thus differs.
int Layout::GetLineIndexByCharIndex(int offset) const {
    if (offset < 0 || static_cast<size_t>(offset) >= text_.size()) {
        return -1;
    }
    return FindLine(lineCount_, offset, [this](int line) { return GetBeginCharIndex(line); });
}

int Layout::GetLineIndexByCoordinate(int y) const {
    return FindLine(lineCount_, y, [this](int line) { return GetTop(line); });
}

int Layout::GetCharIndexByCoordinate(size_t line, float x) const {
    if (!IsValidLineNum(line)) {
        return -1;
    }
    const bool rtl = GetParagraphDirection() == RIGHT_TO_LEFT;
    const int end = GetEndCharIndex(line);

    // 1. List the characters in the order in which they stand, from the start of the line.
    std::vector<Run> runs = GetDrawnRuns(line);
    // The drawn runs go from left to right, but a right-to-left line starts at its right edge.
    if (rtl) {
        std::ranges::reverse(runs);
    }
    std::vector<int> offsets;
    for (const Run& run : runs) {
        // In a left-to-right paragraph, a run 0 to 3 with the same direction and a run 3 to 6
        // against it give the offsets 0, 1, 2, 5, 4, 3.
        for (int i = 0; i < run.end - run.start; ++i) {
            // The last character of a run comes first if the run has the other direction.
            offsets.push_back(run.IsRtl() == rtl ? run.start + i : run.end - 1 - i);
        }
    }
    // The first character of the next line counts as if it stood at the end of this one.
    offsets.push_back(end);

    // 2. Subtract their widths from the distance between the start of the line and `x`.
    const float left = line < edges_.size() ? edges_[line].left : 0;
    // From right to left, the distance counts from the right edge: with left 10, width 100 and x
    // 90 it is 20. If each character is 8 wide, it falls to 12, 4 and -4, so the third one is hit.
    // A point exactly between two characters belongs to the later one, because 0 is not yet
    // negative.
    float distance = rtl ? left + broken_.Measure(GetBeginCharIndex(line), end) - x : x - left;
    for (const int offset : offsets) {
        distance -= broken_.GetMeasuredText().GetCharWidthAt(offset);
        if (distance < 0) {
            return offset;
        }
    }
    // The point lies beyond even the extra character, so the result can be greater than the length
    // of the text.
    return end + 1;
}

// Directions and the cursor. ----------------------------------------------------------------------

Layout::ParagraphDirection Layout::GetParagraphDirection() const {
    // Only the flags of the paint decide. With DEFAULT_LTR, a text of Hebrew letters still counts
    // as left to right here, although FindParagraphs gives its lines the other direction.
    switch (static_cast<minikin::Bidi>(paint_.GetBidiFlags())) {
        case minikin::Bidi::LTR:
        case minikin::Bidi::DEFAULT_LTR:
        case minikin::Bidi::FORCE_LTR:
            return LEFT_TO_RIGHT;
        default:
            return RIGHT_TO_LEFT;
    }
}

Directions Layout::GenerateLineDirections(size_t start, size_t end) const {
    // The end of the last line may lie behind the text.
    const size_t count = std::min(end, text_.size()) - start;
    // `start` must not lie behind the text, or the unsigned `count` would wrap around. With 5
    // characters, a line from 3 to 6 gets a count of 2.
    return Directions::FromLevels(GetBaseLevel(), std::span(levels_).subspan(start, count),
                                  std::wstring_view(text_).substr(start, count));
}

void Layout::GenerateAllLineDirections() {
    // Appends without clearing, so this must run only once: after a second call, GetLineDirections
    // would still find the old entries first.
    for (size_t line = 0; line < lineCount_; ++line) {
        lineDirections_.push_back(
            GenerateLineDirections(broken_.GetLineStart(line), broken_.GetLineEnd(line)));
    }
}

Directions Layout::GetLineDirections(size_t line) const {
    if (line >= lineDirections_.size()) {
        LogError(
            "RichTextLayoutEx::GetLineDirections Error: Out of range, please check the input "
            "parameter");
        return {};
    }
    return lineDirections_[line];
}

std::vector<Layout::Run> Layout::GetRuns(size_t line) const {
    const Directions directions = GetLineDirections(line);
    const int begin = GetBeginCharIndex(line);
    const int end = std::min(GetEndCharIndex(line), static_cast<int>(text_.size()));
    std::vector<Run> runs;
    for (size_t i = 0; i < directions.GetRunCount(); ++i) {
        const int start = begin + directions.GetRunStart(i);
        // A run with the length WHOLE_LINE ends with the line.
        runs.push_back(
            {start, std::min(start + directions.GetRunLength(i), end), directions.GetRunLevel(i)});
    }
    return runs;
}

bool Layout::IsStartOfHigherLevel(int offset) const {
    offset = std::max(offset, 0);
    // For an offset outside the text, the line -1 becomes a huge size_t. GetLineDirections logs
    // that and returns no runs, so both levels are the base level and the result is false.
    const std::vector<Run> runs = GetRuns(GetLineIndexByCharIndex(offset));
    const auto levelAt = [&](int position) {
        const auto run = std::ranges::find_if(runs, [position](const Run& each) {
            return each.start <= position && position < each.end;
        });
        return run != runs.end() ? run->level : int{GetBaseLevel()};  // not in this line
    };
    // With the levels 0, 0, 1, 1, this is true at offset 2 and false at 3. At the start of a line,
    // the character before counts with the base level, whatever its own level is.
    return levelAt(offset - 1) < levelAt(offset);
}

float Layout::GetHorizontalCoordinate(int offset, bool mainDirection) const {
    const int line = GetLineIndexByCharIndex(offset);
    if (line < 0) {
        return 0;
    }
    const bool isLastOfLine = GetLineIndexByCharIndex(offset + 1) != line;
    bool isOneEarlier = isLastOfLine;
    if (mainDirection) {
        // Where a run of a higher level begins, hosts expect the cursor one character earlier,
        // unless such a run begins there too.
        isOneEarlier =
            !isLastOfLine && IsStartOfHigherLevel(offset) && !IsStartOfHigherLevel(offset - 1);
    }
    // With the levels 0, 0, 1, 1, 1 in one line and `mainDirection`, offset 2 is measured at 1.
    // Without `mainDirection`, only the last character of a line is measured one earlier. If the
    // earlier character is in the previous line, CalcCoordinateH finds no run for it and returns
    // 0.
    const int measured = isOneEarlier ? offset - 1 : offset;
    return measured < 0 ? 0 : CalcCoordinateH(line, measured);
}

std::vector<Layout::Paragraph> Layout::FindParagraphs(const std::wstring& text, uint8_t bidiFlags) {
    // Only DEFAULT_LTR and DEFAULT_RTL let the letters of each paragraph choose its direction.
    std::vector<Paragraph> paragraphs{{0, bidiFlags}};
    const auto bidi = static_cast<minikin::Bidi>(bidiFlags);
    if (bidi != minikin::Bidi::DEFAULT_LTR && bidi != minikin::Bidi::DEFAULT_RTL) {
        return paragraphs;
    }
    const std::u16string units = TextUtils::WstringToChar16(text);
    for (size_t start = 0, end; start < units.size(); start = end) {
        // The line feed belongs to the paragraph that it ends: "ab\ncd" is split into 0 to 3 and 3
        // to 5.
        end = std::min(units.find(u'\n', start), units.size() - 1) + 1;
        const bool rtl =
            BidiAnalyzer::IsRtlByFirstStrong(std::u16string_view(units).substr(start, end - start),
                                             bidi == minikin::Bidi::DEFAULT_RTL);
        const minikin::Bidi direction = rtl ? minikin::Bidi::RTL : minikin::Bidi::LTR;
        // Neighbours with the same direction share an entry. The entry made at the top has a
        // DEFAULT flag, which equals neither direction, so the first paragraph adds a second entry
        // with start 0. Paragraphs at 0, 3 and 7 that run LTR, LTR and RTL leave entries at 0, 0
        // and 7.
        if (paragraphs.back().bidiFlags != static_cast<uint8_t>(direction)) {
            paragraphs.push_back({start, static_cast<uint8_t>(direction)});
        }
    }
    return paragraphs;
}

uint8_t Layout::GetBidiFlags(size_t line) const {
    const size_t start = broken_.GetLineStart(line);
    // Takes the last entry that starts at or before the line, so a line in the middle of a
    // paragraph keeps that paragraph's direction. There is always one, as the first entry starts
    // at 0.
    return std::prev(std::ranges::upper_bound(paragraphs_, start, {}, &Paragraph::start))
        ->bidiFlags;
}

std::vector<Layout::Run> Layout::GetDrawnRuns(size_t line) const {
    const size_t start = broken_.GetLineStart(line);
    const std::wstring characters = BrokenText::Cut(text_, start, broken_.GetLineEnd(line));
    // Each wide character is narrowed, not converted, so it must already be a single UTF-16 unit.
    // Positions then stay the same, and adding `start` to a run turns them into offsets in text_.
    const std::u16string units(characters.begin(), characters.end());
    const auto length = static_cast<uint32_t>(units.size());
    std::vector<Run> runs;
    for (const minikin::BidiRun& run : minikin::findBidiRuns(
             {units.data(), length}, {0, length}, static_cast<minikin::Bidi>(GetBidiFlags(line)))) {
        runs.push_back({static_cast<int>(start + run.range.getStart()),
                        static_cast<int>(start + run.range.getEnd()), run.rtl ? 1 : 0});
    }
    return runs;
}

float Layout::CalcCoordinateH(size_t line, int offset) const {
    if (!IsValidLineNum(line)) {
        return 0;
    }
    float x = 0;
    for (const Run& run : GetDrawnRuns(line)) {
        const float width = broken_.Measure(run.start, run.end);
        if (run.start <= offset && offset < run.end) {
            // In a right-to-left run, a character begins at its right side. If a run 0 to 3 and a
            // right-to-left run 3 to 6 are each 30 wide, with 10 for each character, offset 4
            // gives 30 + 30 - 10 = 50. The result counts from the left end of the line and leaves
            // out its edge in edges_.
            const float before = broken_.Measure(run.start, offset);
            return x + (run.IsRtl() ? width - before : before);
        }
        x += width;
    }
    return 0;
}

}  // namespace KIVO::QOR
