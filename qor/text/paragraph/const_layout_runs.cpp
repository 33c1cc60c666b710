// The runs of one line, and their widths.
#include <algorithm>
#include <numeric>

#include "platform/minikin/Layout.h"
#include "platform/minikin/LineBreaker.h"
#include "qor/text/paragraph/const_layout.h"
#include "qor/text/util/text_utils.h"
#include "qorcoreui_adapter/text/minikin_utils.h"

namespace KIVO::QOR {

using RunType = TextRunInfo::RunType;

namespace {

/// Gives them the line's direction. In a run of the other they would stand before its letters, and
/// push those past the edge.
void TurnTrailingSpaces(LineInfo& line) {
    // Runs are in text order, so the walk goes backwards and stops at the first run that ends
    // within the visible text.
    for (size_t i = line.runs.size(); i-- > 0 && line.runs[i].end > line.visibleEnd;) {
        TextRunInfo letters = line.runs[i];
        line.runs[i].isRtl = line.isRtl;
        if (letters.isRtl != line.isRtl && letters.start < line.visibleEnd) {
            // Only a run with letters as well as spaces is split. With visibleEnd 6 in a
            // left-to-right line, a right-to-left run 3..8 becomes 3..6, still right-to-left, and
            // 6..8, turned. The letters go in before the spaces, which keeps the text order.
            line.runs[i].start = letters.end = line.visibleEnd;
            line.runs.insert(line.runs.begin() + static_cast<ptrdiff_t>(i), letters);
        }
    }
}

}  // namespace

void ConstLayout::AppendRuns(LineInfo& line, uint32_t start, uint32_t end) const {
    const std::vector<TextRunInfo>& runs = paragraphs_[line.paragraphIndex].runs;
    // The first run that ends behind `start` is the one that contains it, as the ends ascend.
    auto source = std::ranges::upper_bound(runs, start, {}, &TextRunInfo::end);
    for (; source != runs.end() && source->start < end; ++source) {
        const uint32_t stop = std::min(source->end, end);
        for (uint32_t from = std::max(source->start, start); from < stop;) {
            TextRunInfo& run = line.runs.emplace_back(*source);
            run.start = from;
            run.end = stop;
            // The position found is relative to `from`, not to the text.
            const size_t tab =
                line.containsTab ? GetDisplayText(from, stop).find(u'\t') : std::u16string::npos;
            // Each tab gets a run of its own, because its width depends on where it begins. "a\tb"
            // becomes three runs: 0..1, the tab 1..2, and 2..3.
            if (tab == 0) {
                run.type = RunType::TAB;
                run.end = from + 1;
            } else if (tab != std::u16string::npos) {
                run.end = from + static_cast<uint32_t>(tab);
            }
            from = run.end;
        }
    }
}

void ConstLayout::MeasureLine(LineInfo& line, const minikin::TabStops& tabStops) {
    line.visibleEnd = line.end;
    while (line.visibleEnd > line.start &&
           TextUtils::IsLineEndSpace(displayText_[line.visibleEnd - 1])) {
        --line.visibleEnd;
    }
    // This can split runs, so it has to come before their widths are summed.
    TurnTrailingSpaces(line);

    const ParagraphInfo& paragraph = paragraphs_[line.paragraphIndex];
    // Starting from the measured widths again drops what an earlier pass stretched or reshaped.
    // They are indexed from the start of the paragraph, the advances from the start of the text.
    std::copy_n(paragraph.measuredText->widths.begin() + (line.start - paragraph.start),
                line.end - line.start, advances_.begin() + line.start);
    float x = 0;
    for (TextRunInfo& run : line.runs) {
        if (run.type == RunType::TAB) {
            // With `x` at 10 and the next stop at 40, the tab is 30 wide. `x` must therefore
            // include all earlier runs of the line.
            advances_[run.start] = tabStops.nextStop(x) - x;
        } else if (run.type == RunType::TEXT && NeedsReshaping(line, run)) {
            Reshape(line, run);
        }
        run.width = SumOfAdvances(run.start, run.end);
        x += run.width;
    }
    SumUpWidths(line);
}

bool ConstLayout::NeedsReshaping(const LineInfo& line, const TextRunInfo& run) const {
    // The widths at an ellipsis were measured for the text that it replaces.
    const bool isEllipsis = totals_.ellipsisCount > 0 && run.start == totals_.ellipsisStart;
    if (isEllipsis || line.GetStartHyphenEdit(run) != 0 || line.GetEndHyphenEdit(run) != 0) {
        return true;
    }
    // Nothing is joined or kerned across a space, so that most lines stay as they were measured.
    const auto isWordEdge = [this](uint32_t offset) {
        return offset == 0 || offset == GetLength() ||
               TextUtils::IsSpaceChar(unshortenedText_[offset - 1]) ||
               TextUtils::IsSpaceChar(unshortenedText_[offset]);
    };
    if (isWordEdge(run.start) && isWordEdge(run.end)) {
        return false;
    }
    const TextRunInfo& source = *std::ranges::upper_bound(paragraphs_[line.paragraphIndex].runs,
                                                          run.start, {}, &TextRunInfo::end);
    // A run with the same bounds as its source lost no neighbour when the line was made.
    return run.start != source.start || run.end != source.end;
}

void ConstLayout::Reshape(const LineInfo& line, const TextRunInfo& run) {
    // Alone and in its own direction, as it will be drawn.
    const uint32_t length = run.end - run.start;
    minikin::Layout::measureText(
        {GetUnits() + run.start, length}, {0, length},
        run.isRtl ? minikin::Bidi::RTL : minikin::Bidi::LTR,
        MinikinUtils::PrepareMinikinPaint(GetStyledPaint(run.start, run.end)),
        static_cast<minikin::StartHyphenEdit>(line.GetStartHyphenEdit(run)),
        static_cast<minikin::EndHyphenEdit>(line.GetEndHyphenEdit(run)), &advances_[run.start]);
}

float ConstLayout::SumOfAdvances(uint32_t start, uint32_t end) const {
    return std::accumulate(advances_.begin() + start, advances_.begin() + end, 0.0f);
}

void ConstLayout::SumUpWidths(LineInfo& line) const {
    // Needs the final advances, so it is called again whenever they change.
    line.visibleWidth = SumOfAdvances(line.start, line.visibleEnd);
    line.fullWidth = line.visibleWidth + SumOfAdvances(line.visibleEnd, line.end);
}

void ConstLayout::Justify(LineInfo& line) {
    const auto spaces = std::ranges::count(GetDisplayText(line.start, line.visibleEnd), u' ');
    if (spaces == 0) {
        return;
    }
    const float spare = widthLimit_ - line.visibleWidth - static_cast<float>(line.indent);
    // A line of 50 with two inner spaces and a limit of 70 gets 10 more for each. The result is
    // negative if the line is too wide: 70 in 66 with three spaces takes 4/3 from each.
    line.justifySpacing = spare / static_cast<float>(spaces);
    // Trailing spaces grow too, but were not counted, so the visible part alone fills the limit.
    for (uint32_t offset = line.start; offset < line.end; ++offset) {
        advances_[offset] += displayText_[offset] == u' ' ? line.justifySpacing : 0;
    }
    for (TextRunInfo& run : line.runs) {
        run.width = SumOfAdvances(run.start, run.end);
    }
    SumUpWidths(line);
}

}  // namespace KIVO::QOR
