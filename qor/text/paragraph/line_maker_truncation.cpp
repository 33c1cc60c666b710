// Shortening the last line that the paint allows.
#include <algorithm>

#include "qor/text/paragraph/line_maker.h"
#include "qor/text/util/text_utils.h"

namespace KIVO::QOR {
namespace {

float GetEllipsisWidth(const QORPaint& paint) {
    return paint.MeasureText(ELLIPSIS_NORMAL, false);
}

}  // namespace

bool LineMaker::CheckIfNeedTruncation() const {
    const uint32_t mode = input_.paint.GetTruncationMode();
    if (mode == QORPaint::TRUNCATE_NONE || mode == QORPaint::MARQUEE) {
        return false;
    }
    return mode == QORPaint::TRUNCATE_END || maxLines_ == 1;
}

bool LineMaker::MayBeShortened() const {
    return IsLastAllowedLine() && CheckIfNeedTruncation() &&
           input_.paint.GetTruncationMode() <= QORPaint::TRUNCATE_END;
}

void LineMaker::Shorten(LineInfo& line) {
    const float room = input_.width - static_cast<float>(line.indent);
    const bool hasMore = line.end < textEnd_;
    if (line.runs.empty() || (line.fullWidth <= room && !hasMore)) {
        return;
    }
    if (input_.strategies.lineBreak == LineBreakStrategy::BALANCED) {
        line.end = measured_.paragraphs[line.paragraphIndex].contentEnd;
        line.containsTab = GetText(line.start, line.end).find(u'\t') != std::u16string::npos;
        ClearRuns(line);
        AppendRuns(line, line.start, line.end);
        FinishRuns(line);
    }

    // 1. The ellipsis looks like the letter beside it, and gets the room that it needs so.
    HiddenRange hidden = ChooseHiddenRange(line, GetEllipsisWidth(input_.paint));
    const Styles& styles = *GetRunBeside(line, hidden).styles;
    hidden = ChooseHiddenRange(line, GetEllipsisWidth(styles.Apply(input_.paint)));

    // 2. A line that fits still has to tell that more follows, but only at its end: there its last
    // letter gives way.
    if (input_.paint.GetTruncationMode() != QORPaint::TRUNCATE_END) {
        hidden.end = line.fullWidth <= room ? hidden.start : hidden.end;
    } else if (hidden.start == hidden.end && hasMore) {
        hidden = {made_.GetClusterStart(line, line.end - 1), line.end};
    }
    made_.truncated = true;
    made_.ellipsisStart = hidden.start;
    if (hidden.start == hidden.end) {
        return;
    }

    // 3. The letter beside it ends a word now, which can make it wider: then it gives way too.
    Hide(line, hidden);
    while (line.fullWidth > room + LARGEST_UNSEEN_GAP &&
           hidden.end - hidden.start < line.end - line.start) {
        if (hidden.start > line.start) {
            hidden.start = made_.GetClusterStart(line, hidden.start - 1);
        } else {
            do {
                ++hidden.end;
            } while (!made_.IsClusterEdge(line, hidden.end));
        }
        Hide(line, hidden);
    }
}

const TextRunInfo& LineMaker::GetRunBeside(const LineInfo& line, HiddenRange hidden) const {
    const uint32_t beside = hidden.start > line.start ? hidden.start - 1 : hidden.end;
    return *std::ranges::upper_bound(line.runs, std::min(beside, line.end - 1), {},
                                     &TextRunInfo::end);
}

void LineMaker::Hide(LineInfo& line, HiddenRange hidden) {
    TextRunInfo ellipsis = GetRunBeside(line, hidden);
    ellipsis.type = TextRunInfo::RunType::TEXT;
    ellipsis.start = ellipsis.shapedStart = hidden.start;
    ellipsis.end = hidden.end;
    ellipsis.shapedEnd = hidden.start + 1;
    made_.ellipsisStart = hidden.start;
    made_.ellipsisCount = hidden.end - hidden.start;
    ReplaceKeepingLength(made_.text, hidden.start, hidden.end,
                         static_cast<char16_t>(ELLIPSIS_NORMAL[0]));
    std::fill_n(made_.advances.begin() + hidden.start, made_.ellipsisCount, 0.0f);
    made_.advances[hidden.start] = GetEllipsisWidth(ellipsis.styles->Apply(input_.paint));

    ClearRuns(line);
    AppendRuns(line, line.start, hidden.start);
    const uint8_t levelBefore = line.runs.empty() ? line.GetLevel() : line.runs.back().level;
    const size_t index = line.runs.size();
    line.runs.push_back(ellipsis);
    AppendRuns(line, hidden.end, line.end);
    // Within a phrase it stands as that runs.
    const uint8_t levelAfter =
        index + 1 < line.runs.size() ? line.runs[index + 1].level : line.GetLevel();
    line.runs[index].level = std::min(levelBefore, levelAfter);
    if (line.runs[index].level == line.GetLevel()) {
        while (hidden.start > line.start && made_.text[hidden.start - 1] == u' ') {
            --hidden.start;
        }
        while (hidden.end < line.end && made_.text[hidden.end] == u' ') {
            ++hidden.end;
        }
        ApplyLineDirection(line, hidden.start, hidden.end);
    }
    FinishRuns(line);
}

LineMaker::HiddenRange LineMaker::ChooseHiddenRange(const LineInfo& line,
                                                    float ellipsisWidth) const {
    const std::vector<float>& advances = made_.advances;
    const uint32_t mode = input_.paint.GetTruncationMode();
    const float room = input_.width - static_cast<float>(line.indent) - ellipsisWidth;

    // 1. The tail that stays. What has no width at its front belongs to the letter before.
    const float tailRoom = mode == QORPaint::TRUNCATE_START    ? room
                           : mode == QORPaint::TRUNCATE_MIDDLE ? room / 2
                                                               : 0;
    uint32_t tailStart = line.end;
    float tailWidth = 0;
    while (tailStart > line.start && tailWidth + advances[tailStart - 1] <= tailRoom) {
        tailWidth += advances[--tailStart];
    }
    while (tailStart > line.start && tailStart < line.end && advances[tailStart] == 0) {
        ++tailStart;
    }

    // 2. The head that stays.
    const float headRoom = mode == QORPaint::TRUNCATE_START ? 0 : room - tailWidth;
    uint32_t headEnd = line.start;
    float headWidth = 0;
    while (headEnd < tailStart && headWidth + advances[headEnd] <= headRoom) {
        headWidth += advances[headEnd++];
    }
    return {headEnd, tailStart};
}

}  // namespace KIVO::QOR
