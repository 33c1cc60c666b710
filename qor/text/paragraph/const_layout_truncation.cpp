// Shortening the last line that the paint allows.
#include "qor/text/paragraph/const_layout.h"
#include "qor/text/util/text_utils.h"

namespace KIVO::QOR {

// A missing paint counts as no truncation, and the early return keeps GetMaxLineCount from reading
// a null paint. TRUNCATE_END works with any number of lines, the other remaining modes only where
// a single line is allowed.
bool ConstLayout::CheckIfNeedTruncation() const {
    const uint32_t mode = paint_ != nullptr ? paint_->GetTruncationMode() : QORPaint::TRUNCATE_NONE;
    if (mode == QORPaint::TRUNCATE_NONE || mode == QORPaint::MARQUEE) {
        return false;
    }
    return mode == QORPaint::TRUNCATE_END || GetMaxLineCount() == 1;
}

uint32_t ConstLayout::GetMaxLineCount() const {
    return paint_->IsMultipleLine() ? static_cast<uint32_t>(paint_->GetMaxLines()) : 1;
}

// Holds while the line in question is not yet counted: with three lines allowed, it is true when
// GetLineCount returns 2.
bool ConstLayout::IsLastAllowedLine() const {
    return GetLineCount() + 1 == GetMaxLineCount();
}

bool ConstLayout::MayBeShortened() const {
    return IsLastAllowedLine() && CheckIfNeedTruncation() &&
           paint_->GetTruncationMode() <= QORPaint::TRUNCATE_END;
}

// Compares with the content end, so a line feed that closes the last paragraph doesn't count as
// text. There must be at least one paragraph.
bool ConstLayout::HasTextAfter(uint32_t offset) const {
    return offset < paragraphs_.back().GetContentEnd();
}

void ConstLayout::TruncateBlankLine(const LineInfo& line) {
    if (MayBeShortened() && HasTextAfter(paragraphs_[line.paragraphIndex].GetContentEnd())) {
        // A blank line has no letters to give way, so ellipsisCount is left alone and no ellipsis
        // is drawn.
        totals_.truncated = true;
        totals_.ellipsisStart = line.start;
    }
}

void ConstLayout::Truncate(LineInfo& line, const minikin::TabStops& tabStops) {
    if (!MayBeShortened()) {
        return;
    }
    const bool hasMore = HasTextAfter(line.end);
    if (!hasMore && line.fullWidth <= widthLimit_ - static_cast<float>(line.indent)) {
        return;
    }
    // A balanced line may end well before the limit, so it first takes in the rest of its
    // paragraph. Otherwise the hidden range would be chosen from too little text.
    if (strategies_.lineBreak == LineBreakStrategy::BALANCED) {
        ExtendToParagraphEnd(line, tabStops);
    }
    totals_.truncated = true;
    ChooseHiddenRange(line);

    // A line that fits still has to tell that more follows: its last letter gives way.
    if (totals_.ellipsisCount == 0 && hasMore &&
        paint_->GetTruncationMode() == QORPaint::TRUNCATE_END) {
        // Starting at the cluster hides a letter of several units whole: if the line ends at 10
        // and its last cluster starts at 8, the count is 2.
        totals_.ellipsisStart = GetClusterStart(line, line.end - 1);
        totals_.ellipsisCount = line.end - totals_.ellipsisStart;
    }
    if (totals_.ellipsisCount > 0) {
        ShowEllipsis(line, tabStops);
    }
}

void ConstLayout::ExtendToParagraphEnd(LineInfo& line, const minikin::TabStops& tabStops) {
    line.end = paragraphs_[line.paragraphIndex].GetContentEnd();
    line.containsTab = GetDisplayText(line.start, line.end).find(u'\t') != std::u16string::npos;
    line.runs.clear();
    // AppendRuns adds to the list, hence the clearing before it; measuring comes last because it
    // needs the new runs.
    AppendRuns(line, line.start, line.end);
    MeasureLine(line, tabStops);
}

void ConstLayout::ChooseHiddenRange(const LineInfo& line) {
    const uint32_t mode = paint_->GetTruncationMode();
    // The ellipsis gets its width first. With 15 letters of 10 pixels, a limit of 100, no indent
    // and an ellipsis of 10, the room is 90. TRUNCATE_MIDDLE then keeps 4 letters in the tail (45
    // allowed) and 5 in the head (50 left), hiding 6 from offset 5.
    const float room =
        widthLimit_ - static_cast<float>(line.indent) - paint_->MeasureText(ELLIPSIS_NORMAL, false);

    // 1. The tail that stays. What has no width at its front belongs to the letter before.
    const float tailRoom = mode == QORPaint::TRUNCATE_START    ? room
                           : mode == QORPaint::TRUNCATE_MIDDLE ? room / 2
                                                               : 0;
    uint32_t tailStart = line.end;
    float tailWidth = 0;
    while (tailStart > line.start && tailWidth + advances_[tailStart - 1] <= tailRoom) {
        tailWidth += advances_[--tailStart];
    }
    // With a tail room of 0, the loop above still takes units without width; this gives them back,
    // up to the line end.
    while (tailStart > line.start && tailStart < line.end && advances_[tailStart] == 0) {
        ++tailStart;
    }

    // 2. The head that stays.
    const float headRoom = mode == QORPaint::TRUNCATE_START ? 0 : room - tailWidth;
    uint32_t headEnd = line.start;
    float headWidth = 0;
    // Stopping at tailStart keeps the head and tail from overlapping, so the unsigned count below
    // can't wrap. A negative room keeps nothing.
    while (headEnd < tailStart && headWidth + advances_[headEnd] <= headRoom) {
        headWidth += advances_[headEnd++];
    }
    totals_.ellipsisStart = headEnd;
    totals_.ellipsisCount = tailStart - headEnd;
}

void ConstLayout::ShowEllipsis(LineInfo& line, const minikin::TabStops& tabStops) {
    const uint32_t start = totals_.ellipsisStart;
    const uint32_t end = start + totals_.ellipsisCount;
    Overwrite(start, end, static_cast<char16_t>(ELLIPSIS_NORMAL[0]));
    line.runs.clear();
    AppendRuns(line, line.start, start);
    // The ellipsis run spans the whole hidden range, so the runs still cover the line without a
    // gap.
    line.runs.push_back({start, end, 0, TextRunInfo::RunType::TEXT, false, *defaultMetrics_});
    AppendRuns(line, end, line.end);
    MeasureLine(line, tabStops);
}

}  // namespace KIVO::QOR
