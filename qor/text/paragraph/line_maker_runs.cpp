// The part of LineMaker that makes the runs of a line, and places them.
#include <unicode/ubidi.h>

#include <algorithm>
#include <numeric>

#include "platform/minikin/Layout.h"
#include "qor/text/paragraph/line_maker.h"
#include "qor/text/util/text_utils.h"
#include "qorcoreui_adapter/text/minikin_utils.h"

namespace KIVO::QOR {
namespace {

using RunType = TextRunInfo::RunType;

/// Makes a line high enough for letters that reach from the ascent to the descent of `extent`.
void MakeRoomForFallbackFonts(QORPaint::FontMetrics& metrics,
                              const minikin::MinikinExtent& extent) {
    if (extent.ascent < metrics.ascent) {
        metrics.ascent = extent.ascent;
        metrics.top = std::min(metrics.top, extent.ascent);
    }
    if (extent.descent > metrics.descent) {
        metrics.descent = extent.descent;
        metrics.bottom = std::max(metrics.bottom, extent.descent);
    }
}

}  // namespace

void LineMaker::ClearRuns(LineInfo& line) const {
    line.runs.clear();
    line.metrics = input_.font;
}

void LineMaker::AppendRuns(LineInfo& line, uint32_t start, uint32_t end) {
    const ParagraphInfo& paragraph = measured_.paragraphs[line.paragraphIndex];
    const minikin::Range range(start - paragraph.start, end - paragraph.start);

    // 1. Take the advances that were measured with the paragraph.
    std::copy_n(paragraph.measuredText->widths.begin() + range.getStart(), range.getLength(),
                laidOut_.advances.begin() + start);

    // 2. Adapt the height of the line.
    if (input_.strategies.fallbackFontMetrics) {
        MakeRoomForFallbackFonts(line.metrics, paragraph.measuredText->getExtent(range));
    }

    // 3. Append the runs. A paragraph run with tabs becomes several runs of the line.
    auto paragraphRun = std::ranges::upper_bound(paragraph.runs, start, {}, &TextRunInfo::end);
    for (uint32_t runStart = start; runStart < end && paragraphRun != paragraph.runs.end();) {
        TextRunInfo run = *paragraphRun;
        run.start = runStart;
        run.end = std::min(run.end, end);
        if (run.type == RunType::TEXT && line.containsTab) {
            CutAtTab(run);
        }
        if (run.type == RunType::TEXT) {
            SetShapedRange(run, start, end);
            // A word that the line cuts, or that gets a hyphen, can have letters of other widths.
            if (MayHaveOtherShapes(line, run, start, end)) {
                MeasureLetters(line, run);
            }
        }
        runStart = run.end;
        if (runStart == paragraphRun->end) {
            ++paragraphRun;
        }
        line.runs.push_back(std::move(run));
    }
}

void LineMaker::CutAtTab(TextRunInfo& run) const {
    const size_t tab = GetText(run.start, run.end).find(u'\t');
    if (tab == 0) {
        run.type = RunType::TAB;
        run.end = run.start + 1;
    } else if (tab != std::u16string::npos) {
        run.end = run.start + static_cast<uint32_t>(tab);
    }
}

bool LineMaker::IsWordEdge(uint32_t offset) const {
    const std::u16string& text = measured_.text;
    return minikin::isWordEdge({text.data(), static_cast<uint32_t>(text.size())}, offset);
}

void LineMaker::SetShapedRange(TextRunInfo& run, uint32_t start, uint32_t end) const {
    // Letters change each other's shapes only within a word: take in the rest of the words at both
    // ends of the run.
    const uint32_t earliestStart = std::max(run.shapedStart, start);
    const uint32_t latestEnd = std::min(run.shapedEnd, end);
    run.shapedStart = run.start;
    run.shapedEnd = run.end;
    while (run.shapedStart > earliestStart && !IsWordEdge(run.shapedStart)) {
        --run.shapedStart;
    }
    while (run.shapedEnd < latestEnd && !IsWordEdge(run.shapedEnd)) {
        ++run.shapedEnd;
    }
}

bool LineMaker::MayHaveOtherShapes(const LineInfo& line, const TextRunInfo& run, uint32_t start,
                                   uint32_t end) const {
    const bool cutsWord = (run.shapedStart == start && !IsWordEdge(start)) ||
                          (run.shapedEnd == end && !IsWordEdge(end));
    return cutsWord || line.GetStartHyphenEdit(run) != 0 || line.GetEndHyphenEdit(run) != 0;
}

void LineMaker::MeasureLetters(const LineInfo& line, const TextRunInfo& run) {
    std::vector<float> advances(run.shapedEnd - run.shapedStart);
    minikin::Layout::measureText(
        {laidOut_.text.data() + line.start, line.end - line.start},
        {run.shapedStart - line.start, run.shapedEnd - line.start},
        run.IsRtl() ? minikin::Bidi::FORCE_RTL : minikin::Bidi::FORCE_LTR,
        MinikinUtils::PrepareMinikinPaint(run.styles->Apply(input_.paint)),
        static_cast<minikin::StartHyphenEdit>(line.GetStartHyphenEdit(run)),
        static_cast<minikin::EndHyphenEdit>(line.GetEndHyphenEdit(run)), advances.data());
    std::copy_n(advances.begin() + (run.start - run.shapedStart), run.end - run.start,
                laidOut_.advances.begin() + run.start);
}

void LineMaker::ApplyLineDirection(LineInfo& line, uint32_t start, uint32_t end) {
    const auto cutRun = [&line](size_t i, uint32_t offset) {
        const TextRunInfo run = line.runs[i];
        line.runs[i].end = offset;
        line.runs.insert(line.runs.begin() + static_cast<ptrdiff_t>(i) + 1, run)->start = offset;
    };
    for (size_t i = 0; i < line.runs.size(); ++i) {
        const TextRunInfo run = line.runs[i];
        if (run.level == line.GetLevel() || run.end <= start || run.start >= end) {
            continue;
        }
        if (run.start < start) {
            cutRun(i, start);  // the next round looks at the part in the range
            continue;
        }
        if (run.end > end) {
            cutRun(i, end);
        }
        line.runs[i].level = line.GetLevel();
    }
}

void LineMaker::FinishRuns(LineInfo& line) {
    line.visibleEnd = line.end;
    while (line.visibleEnd > line.start &&
           TextUtils::IsLineEndSpace(laidOut_.text[line.visibleEnd - 1])) {
        --line.visibleEnd;
    }
    ApplyLineDirection(line, line.visibleEnd, line.end);

    if (line.containsTab) {
        const minikin::TabStops& tabStops = measured_.paragraphs[line.paragraphIndex].tabStops;
        float x = 0;
        for (const TextRunInfo& run : line.runs) {
            if (run.type == RunType::TAB) {
                laidOut_.advances[run.start] = tabStops.nextStop(x) - x;
            }
            x += SumOfAdvances(run.start, run.end);
        }
    }
    PlaceRuns(line);
}

void LineMaker::PlaceRuns(LineInfo& line) const {
    std::vector<UBiDiLevel> levels;
    for (TextRunInfo& run : line.runs) {
        run.width = SumOfAdvances(run.start, run.end);
        levels.push_back(run.level);
    }
    std::vector<int32_t> order(levels.size());  // from left to right
    ubidi_reorderVisual(levels.data(), static_cast<int32_t>(levels.size()), order.data());
    if (line.isRtl) {
        // A right-to-left line starts at its right edge: place the runs from there to the left.
        std::ranges::reverse(order);
    }
    float x = 0;
    for (const int32_t index : order) {
        TextRunInfo& run = line.runs[index];
        run.left = line.isRtl ? -x - run.width : x;
        x += run.width;
    }
    line.visibleWidth = SumOfAdvances(line.start, line.visibleEnd);
    line.fullWidth = line.visibleWidth + SumOfAdvances(line.visibleEnd, line.end);
}

float LineMaker::SumOfAdvances(uint32_t start, uint32_t end) const {
    return std::accumulate(laidOut_.advances.begin() + start, laidOut_.advances.begin() + end,
                           0.0f);
}

void LineMaker::Justify(LineInfo& line) {
    const auto spaces = std::ranges::count(GetText(line.start, line.visibleEnd), u' ');
    if (spaces == 0) {
        return;
    }
    const float spare = input_.width - line.visibleWidth - static_cast<float>(line.indent);
    line.justifySpacing = spare / static_cast<float>(spaces);
    // Trailing spaces change too, as they do when the line is drawn. They hang over the edge.
    for (uint32_t offset = line.start; offset < line.end; ++offset) {
        laidOut_.advances[offset] += laidOut_.text[offset] == u' ' ? line.justifySpacing : 0;
    }
    PlaceRuns(line);
}

}  // namespace KIVO::QOR
