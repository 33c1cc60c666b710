// The part of LineMaker that shortens the last line that the paint allows.
#include <algorithm>

#include "qor/text/paragraph/line_maker.h"
#include "qor/text/util/text_utils.h"

namespace KIVO::QOR {
namespace {

float GetEllipsisWidth(const QORPaint& paint) {
    return paint.MeasureText(ELLIPSIS_NORMAL, /*rtl=*/false);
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
    // CheckIfNeedTruncation also accepts an unknown mode, so that Break leaves a single line in one
    // piece. Such a line gets no ellipsis.
    const bool isKnownMode = input_.paint.GetTruncationMode() <= QORPaint::TRUNCATE_END;
    return IsLastAllowedLine() && CheckIfNeedTruncation() && isKnownMode;
}

void LineMaker::Shorten(LineInfo& line) {
    const float availableWidth = input_.width - static_cast<float>(line.indent);
    const bool hasMore = line.end < textEnd_;
    if (line.runs.empty() || (line.fullWidth <= availableWidth && !hasMore)) {
        return;
    }
    if (input_.strategies.lineBreak == LineBreakStrategy::BALANCED) {
        // With other strategies, the line has the rest of its paragraph already, see Break. A
        // balanced line gets it here, so that the ellipsis comes at the edge.
        TakeRestOfParagraph(line);
    }

    // 1. Choose what to hide. The ellipsis has the style of the letter beside it, so its width is
    // known only when that letter is: choose once for the plain style, then for the right one.
    HiddenRange hidden = ChooseHiddenRange(line, GetEllipsisWidth(input_.paint));
    const Styles& styles = *GetRunBeside(line, hidden).styles;
    hidden = ChooseHiddenRange(line, GetEllipsisWidth(styles.Apply(input_.paint)));

    // 2. An ellipsis at the end also shows that more text follows: for that, it hides at least the
    // last letter. In the other modes, a line that fits needs no ellipsis.
    const bool truncatesEnd = input_.paint.GetTruncationMode() == QORPaint::TRUNCATE_END;
    if (truncatesEnd && hasMore && hidden.start == hidden.end) {
        hidden = {laidOut_.GetLastEdgeUpTo(line, line.end - 1), line.end};
    } else if (!truncatesEnd && line.fullWidth <= availableWidth) {
        hidden.end = hidden.start;
    }
    laidOut_.truncated = true;  // even if only the text behind this line is hidden
    laidOut_.ellipsisStart = hidden.start;
    if (hidden.start == hidden.end) {
        return;
    }

    // 3. The letter beside the ellipsis now begins or ends a word, which can make it wider. Hide
    // more letters until the line fits.
    Hide(line, hidden);
    while (line.fullWidth > availableWidth + LARGEST_UNSEEN_GAP &&
           hidden.end - hidden.start < line.end - line.start) {
        hidden = WithOneMoreLetter(line, hidden);
        Hide(line, hidden);
    }
}

void LineMaker::TakeRestOfParagraph(LineInfo& line) {
    line.end = measured_.paragraphs[line.paragraphIndex].contentEnd;
    line.containsTab = GetText(line.start, line.end).find(u'\t') != std::u16string::npos;
    ClearRuns(line);
    AppendRuns(line, line.start, line.end);
    FinishRuns(line);
}

LineMaker::HiddenRange LineMaker::WithOneMoreLetter(const LineInfo& line,
                                                    HiddenRange hidden) const {
    if (hidden.start > line.start) {
        return {laidOut_.GetLastEdgeUpTo(line, hidden.start - 1), hidden.end};
    }
    do {
        ++hidden.end;
    } while (!laidOut_.IsClusterEdge(line, hidden.end));
    return hidden;
}

const TextRunInfo& LineMaker::GetRunBeside(const LineInfo& line, HiddenRange hidden) const {
    // Usually the letter before the range counts. If the range begins the line, the letter behind
    // it does. If the whole line is hidden, its last letter does.
    const uint32_t beside = hidden.start > line.start ? hidden.start - 1 : hidden.end;
    return *std::ranges::upper_bound(line.runs, std::min(beside, line.end - 1), {},
                                     &TextRunInfo::end);
}

void LineMaker::Hide(LineInfo& line, HiddenRange hidden) {
    // 1. Replace the text. The run of the ellipsis covers the whole range, but only the first
    // character is visible and has a width.
    TextRunInfo ellipsis = GetRunBeside(line, hidden);
    ellipsis.type = TextRunInfo::RunType::TEXT;
    ellipsis.start = ellipsis.shapedStart = hidden.start;
    ellipsis.end = hidden.end;
    ellipsis.shapedEnd = hidden.start + 1;
    laidOut_.ellipsisStart = hidden.start;
    laidOut_.ellipsisCount = hidden.end - hidden.start;
    ReplaceKeepingLength(laidOut_.text, hidden.start, hidden.end,
                         static_cast<char16_t>(ELLIPSIS_NORMAL[0]));
    std::fill_n(laidOut_.advances.begin() + hidden.start, laidOut_.ellipsisCount, 0.0f);
    laidOut_.advances[hidden.start] = GetEllipsisWidth(ellipsis.styles->Apply(input_.paint));

    // 2. Make the runs of the line again, with that of the ellipsis between them.
    ClearRuns(line);
    AppendRuns(line, line.start, hidden.start);
    const size_t ellipsisIndex = line.runs.size();
    line.runs.push_back(ellipsis);
    AppendRuns(line, hidden.end, line.end);
    SetEllipsisDirection(line, ellipsisIndex);
    FinishRuns(line);
}

void LineMaker::SetEllipsisDirection(LineInfo& line, size_t ellipsisIndex) const {
    TextRunInfo& ellipsis = line.runs[ellipsisIndex];
    const bool isFirst = ellipsisIndex == 0;
    const bool isLast = ellipsisIndex + 1 == line.runs.size();
    const uint8_t levelBefore = isFirst ? line.GetLevel() : line.runs[ellipsisIndex - 1].level;
    const uint8_t levelAfter = isLast ? line.GetLevel() : line.runs[ellipsisIndex + 1].level;
    ellipsis.level = std::min(levelBefore, levelAfter);
    if (ellipsis.level != line.GetLevel()) {
        return;  // it is between letters of the other direction
    }
    uint32_t spacesStart = ellipsis.start;
    while (spacesStart > line.start && laidOut_.text[spacesStart - 1] == u' ') {
        --spacesStart;
    }
    uint32_t spacesEnd = ellipsis.end;
    while (spacesEnd < line.end && laidOut_.text[spacesEnd] == u' ') {
        ++spacesEnd;
    }
    ApplyLineDirection(line, spacesStart, spacesEnd);
}

LineMaker::HiddenRange LineMaker::ChooseHiddenRange(const LineInfo& line,
                                                    float ellipsisWidth) const {
    const std::vector<float>& advances = laidOut_.advances;
    const uint32_t mode = input_.paint.GetTruncationMode();
    const float availableWidth = input_.width - static_cast<float>(line.indent) - ellipsisWidth;

    // 1. Find the tail that stays visible. Characters without a width at its front belong to the
    // letter before, which is hidden.
    const float maxTailWidth = mode == QORPaint::TRUNCATE_START    ? availableWidth
                               : mode == QORPaint::TRUNCATE_MIDDLE ? availableWidth / 2
                                                                   : 0;
    uint32_t tailStart = line.end;
    float tailWidth = 0;
    while (tailStart > line.start && tailWidth + advances[tailStart - 1] <= maxTailWidth) {
        tailWidth += advances[--tailStart];
    }
    while (tailStart > line.start && tailStart < line.end && advances[tailStart] == 0) {
        ++tailStart;
    }

    // 2. Find the head that stays visible.
    const float maxHeadWidth = mode == QORPaint::TRUNCATE_START ? 0 : availableWidth - tailWidth;
    uint32_t headEnd = line.start;
    float headWidth = 0;
    while (headEnd < tailStart && headWidth + advances[headEnd] <= maxHeadWidth) {
        headWidth += advances[headEnd++];
    }
    return {headEnd, tailStart};
}

}  // namespace KIVO::QOR
