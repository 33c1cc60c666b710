// The runs of one line, and their widths.
#include <algorithm>
#include <numeric>

#include "platform/minikin/Layout.h"
#include "qor/text/paragraph/line_maker.h"
#include "qor/text/util/text_utils.h"
#include "qorcoreui_adapter/text/minikin_utils.h"

namespace KIVO::QOR {
namespace {

using RunType = TextRunInfo::RunType;

/// Gives them the line's direction. In a run of the other they would stand before its letters, and
/// push those past the edge.
void TurnTrailingSpaces(LineInfo& line) {
    for (size_t i = line.runs.size(); i-- > 0 && line.runs[i].end > line.visibleEnd;) {
        TextRunInfo letters = line.runs[i];
        line.runs[i].isRtl = line.isRtl;
        if (letters.isRtl != line.isRtl && letters.start < line.visibleEnd) {
            line.runs[i].start = letters.end = line.visibleEnd;
            line.runs.insert(line.runs.begin() + static_cast<ptrdiff_t>(i), letters);
        }
    }
}

}  // namespace

void LineMaker::AppendRuns(LineInfo& line, uint32_t start, uint32_t end) {
    const ParagraphInfo& paragraph = measured_.paragraphs[line.paragraphIndex];
    std::copy_n(paragraph.measuredText->widths.begin() + (start - paragraph.start), end - start,
                made_.advances.begin() + start);
    auto source = std::ranges::upper_bound(paragraph.runs, start, {}, &TextRunInfo::end);
    for (uint32_t from = start; from < end && source != paragraph.runs.end();) {
        TextRunInfo run = *source;
        run.start = from;
        run.end = std::min(run.end, end);
        if (run.type == RunType::TEXT && line.containsTab) {
            CutAtTab(run);
        }
        if (run.type == RunType::TEXT) {
            FitLetters(line, run, start, end);
        }
        from = run.end;
        source += from == source->end ? 1 : 0;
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
    return minikin::isWordStart({text.data(), static_cast<uint32_t>(text.size())}, offset);
}

void LineMaker::FitLetters(const LineInfo& line, TextRunInfo& run, uint32_t start, uint32_t end) {
    const uint32_t first = std::max(run.shapedStart, start);
    const uint32_t last = std::min(run.shapedEnd, end);
    run.shapedStart = run.start;
    run.shapedEnd = run.end;
    while (run.shapedStart > first && !IsWordEdge(run.shapedStart)) {
        --run.shapedStart;
    }
    while (run.shapedEnd < last && !IsWordEdge(run.shapedEnd)) {
        ++run.shapedEnd;
    }
    const bool partsWord = (run.shapedStart == start && !IsWordEdge(start)) ||
                           (run.shapedEnd == end && !IsWordEdge(end));
    if (partsWord || line.GetStartHyphenEdit(run) != 0 || line.GetEndHyphenEdit(run) != 0) {
        MeasureLetters(line, run);
    }
}

void LineMaker::MeasureLetters(const LineInfo& line, const TextRunInfo& run) {
    std::vector<float> advances(run.shapedEnd - run.shapedStart);
    minikin::Layout::measureText(
        {made_.text.data() + line.start, line.end - line.start},
        {run.shapedStart - line.start, run.shapedEnd - line.start},
        run.isRtl ? minikin::Bidi::FORCE_RTL : minikin::Bidi::FORCE_LTR,
        MinikinUtils::PrepareMinikinPaint(run.styles->Apply(input_.paint)),
        static_cast<minikin::StartHyphenEdit>(line.GetStartHyphenEdit(run)),
        static_cast<minikin::EndHyphenEdit>(line.GetEndHyphenEdit(run)), advances.data());
    std::copy_n(advances.begin() + (run.start - run.shapedStart), run.end - run.start,
                made_.advances.begin() + run.start);
}

void LineMaker::FinishRuns(LineInfo& line) {
    line.visibleEnd = line.end;
    while (line.visibleEnd > line.start &&
           TextUtils::IsLineEndSpace(made_.text[line.visibleEnd - 1])) {
        --line.visibleEnd;
    }
    TurnTrailingSpaces(line);

    if (line.containsTab) {
        const minikin::TabStops& tabStops = measured_.paragraphs[line.paragraphIndex].tabStops;
        float x = 0;
        for (const TextRunInfo& run : line.runs) {
            if (run.type == RunType::TAB) {
                made_.advances[run.start] = tabStops.nextStop(x) - x;
            }
            x += SumOfAdvances(run.start, run.end);
        }
    }
    PlaceRuns(line);
}

void LineMaker::PlaceRuns(LineInfo& line) const {
    for (TextRunInfo& run : line.runs) {
        run.width = SumOfAdvances(run.start, run.end);
    }
    float x = 0;
    for (auto run = line.runs.begin(), next = run; run != line.runs.end();) {
        next = std::find_if(run, line.runs.end(), [rtl = run->isRtl](const TextRunInfo& other) {
            return other.isRtl != rtl;
        });
        const float width = std::accumulate(
            run, next, 0.0f, [](float sum, const TextRunInfo& each) { return sum + each.width; });
        const float left = line.isRtl ? -x - width : x;
        x += width;
        // Neighbours that run one way stand in that order, whichever way the line runs.
        for (float read = 0; run != next; ++run) {
            run->left = run->isRtl ? left + width - read - run->width : left + read;
            read += run->width;
        }
    }
    line.visibleWidth = SumOfAdvances(line.start, line.visibleEnd);
    line.fullWidth = line.visibleWidth + SumOfAdvances(line.visibleEnd, line.end);
}

float LineMaker::SumOfAdvances(uint32_t start, uint32_t end) const {
    return std::accumulate(made_.advances.begin() + start, made_.advances.begin() + end, 0.0f);
}

void LineMaker::Justify(LineInfo& line) {
    const auto spaces = std::ranges::count(GetText(line.start, line.visibleEnd), u' ');
    if (spaces == 0) {
        return;
    }
    const float spare = input_.width - line.visibleWidth - static_cast<float>(line.indent);
    line.justifySpacing = spare / static_cast<float>(spaces);
    for (uint32_t offset = line.start; offset < line.end; ++offset) {
        made_.advances[offset] += made_.text[offset] == u' ' ? line.justifySpacing : 0;
    }
    PlaceRuns(line);
}

}  // namespace KIVO::QOR
