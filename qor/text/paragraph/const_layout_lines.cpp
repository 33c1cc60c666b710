// The second pass: from measured paragraphs to placed lines.
#include <algorithm>

#include "base/numbers.h"
#include "platform/minikin/LineBreaker.h"
#include "qor/text/paragraph/const_layout.h"
#include "qor/text/paragraph/indented_line_width.h"
#include "qor/text/paragraph/style_lookup.h"

namespace KIVO::QOR {

using minikin::LineBreakResult;

// Turns the measured paragraphs into placed lines, in text order, until the text ends or
// totals_.truncated is set. Content goes through minikin's line breaker, and each line it yields
// gets its runs, widths, justification, truncation, start x and metrics, in that order, before
// AddLine stacks it below the previous ones. Blank paragraphs and the empty line behind a final
// line feed take shorter ways to AddLine. Lines, totals and display text are reset first, so the
// pass can be repeated on the same paragraphs.
void ConstLayout::ComputeLines() {
    lines_.clear();
    totals_ = {};
    displayText_ = unshortenedText_;
    for (uint32_t index = 0; index < paragraphs_.size() && !totals_.truncated; ++index) {
        const std::u16string_view text =
            GetDisplayText(paragraphs_[index].start, paragraphs_[index].end);
        // MeasureParagraph leaves measuredText unset when there is no content, and AddBrokenLines
        // dereferences it, so a lone line feed must be handled apart.
        if (text == u"\n" || text == u"\r\n") {
            AddBlankLine(index);
        } else {
            AddBrokenLines(index);
        }
    }
    // "a\n" gives two lines, the second one empty. Empty text gets its one line here as well, and
    // testing for it first keeps back() off an empty string.
    if (!totals_.truncated && (displayText_.empty() || displayText_.back() == u'\n')) {
        AddFinalBlankLine();
    }
}

LineInfo ConstLayout::BeginLine(uint32_t paragraphIndex, uint32_t start, uint32_t end,
                                size_t number) const {
    LineInfo line;
    line.start = start;
    line.end = line.visibleEnd = end;
    line.paragraphIndex = paragraphIndex;
    line.isLastOfParagraph = true;
    // Runs and images only widen these metrics, so a line without runs still has the height of the
    // default ones.
    line.metrics = *defaultMetrics_;
    if (paragraphIndex < paragraphs_.size()) {
        const ParagraphInfo& paragraph = paragraphs_[paragraphIndex];
        line.isRtl = paragraph.isRtl;
        line.alignment = paragraph.alignment;
        line.indent = GetIndentAt(paragraph.indents, number);
    }
    return line;
}

void ConstLayout::AddLine(LineInfo&& line) {
    // This comes first because it changes the height added below, and because it takes an empty
    // lines_ to mean that this is the first line.
    ApplyPaddingAndSpacing(line);
    line.y = totals_.height;
    totals_.height += line.GetHeight();
    totals_.visibleWidth = std::max(totals_.visibleWidth, line.visibleWidth);
    totals_.fullWidth = std::max(totals_.fullWidth, line.fullWidth);
    lines_.push_back(std::move(line));
}

void ConstLayout::AddBlankLine(uint32_t paragraphIndex) {
    const uint32_t start = paragraphs_[paragraphIndex].start;
    LineInfo line = BeginLine(paragraphIndex, start, start, 0);
    line.startX = GetStartX(line, false);
    TruncateBlankLine(line);
    ApplyLineHeightStyles(line);
    AddLine(std::move(line));
}

// The paragraph index is one past the end, so BeginLine sets no direction, alignment or indent,
// and ApplyLineHeightStyles, which indexes paragraphs_, must not be called for this line.
void ConstLayout::AddFinalBlankLine() {
    LineInfo line =
        BeginLine(static_cast<uint32_t>(paragraphs_.size()), GetLength(), GetLength(), 0);
    if (lines_.empty()) {
        line.isRtl = BidiAnalyzer::IsRtl(strategies_.bidi, {}, {});
        line.alignment = ToHorizontalAlignment(paint_->GetTextAlignment());
    } else {
        line.isRtl = lines_.back().isRtl;
        line.alignment = lines_.back().alignment;
    }
    line.startX = GetStartX(line, false);
    AddLine(std::move(line));
}

void ConstLayout::AddBrokenLines(uint32_t paragraphIndex) {
    const ParagraphInfo& paragraph = paragraphs_[paragraphIndex];
    const minikin::TabStops tabStops = GetTabStops(paragraph);
    const bool justified = strategies_.justify != JustifyStrategy::NONE;
    const bool limited =
        CheckIfNeedTruncation() && strategies_.lineBreak != LineBreakStrategy::BALANCED;
    // The breaker gets what earlier paragraphs left over: with a maximum of 3 lines and 1 already
    // placed, the limit is 2. The subtraction is done in 64 bits before it is brought into an int.
    const int lineLimit = limited ? SaturatedInt(int64_t{GetMaxLineCount()} - GetLineCount())
                                  : IndentedLineWidth::NO_LIMIT;
    // The casts carry the numeric values over, so the strategy enums must keep the same numbering
    // as minikin's.
    const LineBreakResult breaks = minikin::breakIntoLines(
        {GetUnits() + paragraph.start, paragraph.GetContentEnd() - paragraph.start},
        static_cast<minikin::BreakStrategy>(strategies_.lineBreak),
        static_cast<minikin::HyphenationFrequency>(strategies_.hyphenation), justified,
        *paragraph.measuredText, IndentedLineWidth(widthLimit_, paragraph.indents, lineLimit),
        tabStops);

    uint32_t start = paragraph.start;
    for (size_t k = 0; k < breaks.breakPoints.size() && !totals_.truncated; ++k) {
        const uint32_t end = paragraph.start + static_cast<uint32_t>(breaks.breakPoints[k]);
        const int flags = breaks.flags[k];
        LineInfo line = BeginLine(paragraphIndex, start, end, k);
        start = end;
        // The last allowed line counts as the end of its paragraph even if more breaks follow,
        // which keeps it from being stretched below.
        line.isLastOfParagraph = k + 1 == breaks.breakPoints.size() || IsLastAllowedLine();
        line.containsTab = (flags & LineBreakResult::TAB_BIT) != 0;
        line.startHyphenEdit =
            (flags & LineBreakResult::START_HYPHEN_MASK) >> LineBreakResult::START_HYPHEN_SHIFT;
        line.endHyphenEdit = IsLastAllowedLine() ? 0 : flags & LineBreakResult::END_HYPHEN_MASK;

        AppendRuns(line, line.start, line.end);
        MeasureLine(line, tabStops);
        // The breaker counts on squeezing the last allowed line too, unless that is shortened.
        const bool squeezed = k + 1 < breaks.breakPoints.size() && !MayBeShortened() &&
                              line.visibleWidth + static_cast<float>(line.indent) > widthLimit_;
        // With a limit of 100, an indent of 10 and a visible width of 95, the line needs 105. If
        // more breaks follow and it may not be shortened, it is justified to fit although it is
        // the last one.
        const bool filled = justified && (!line.isLastOfParagraph || squeezed);
        if (filled) {
            Justify(line);
        }
        // Truncation must precede the next two steps, which read the line's widths and runs as it
        // leaves them.
        Truncate(line, tabStops);
        line.startX = GetStartX(line, filled);
        FitMetricsToRuns(line, breaks.ascents[k], breaks.descents[k]);
        ApplyLineHeightStyles(line);
        AddLine(std::move(line));
    }
}

minikin::TabStops ConstLayout::GetTabStops(const ParagraphInfo& paragraph) const {
    if (GetDisplayText(paragraph.start, paragraph.end).find(u'\t') == std::u16string::npos) {
        return {nullptr, 0, 0};
    }
    const TabStopCapability* style =
        StyleLookup::FindLast(GetRichText(), paragraph.start, paragraph.end, RichStyle::TAB_STOP,
                              &RichStyleUtils::CastToTabStop);
    if (style == nullptr) {
        return {nullptr, 0, paint_->MeasureText(u"    ", false)};
    }
    std::vector<float> stops(style->GetTabStops().begin(), style->GetTabStops().end());
    // minikin takes the first stop beyond the current position, so the stops must ascend. Sorting
    // a copy leaves the style as it is.
    std::ranges::sort(stops);
    return {stops.data(), stops.size(), static_cast<float>(style->GetDefaultTabStop())};
}

// Gives the left edge of a left-to-right line but the right edge of a right-to-left one, with the
// indent on the side where the line starts. For a limit of 100, an indent of 10 and content 30
// wide, that is 10 or 90 at the start, 40 or 60 in the centre, and 70 or 30 at the end.
float ConstLayout::GetStartX(const LineInfo& line, bool filled) const {
    const auto indent = static_cast<float>(line.indent);
    const float room = widthLimit_ - indent;
    // Capping the content makes an overlong line begin at its indent under every alignment,
    // instead of sticking out at its start.
    const float content = filled ? room : std::min(line.fullWidth, room);
    const HorizontalAlignment endSide =
        line.isRtl ? HorizontalAlignment::LEFT : HorizontalAlignment::RIGHT;
    if (line.alignment == HorizontalAlignment::END || line.alignment == endSide) {
        return line.isRtl ? content : widthLimit_ - content;
    }
    if (line.alignment == HorizontalAlignment::CENTER) {
        return (line.isRtl ? content : indent) + (room - content) / 2;
    }
    return line.isRtl ? room : indent;
}

}  // namespace KIVO::QOR
