/*
 * Turns measured paragraphs into lines from top to bottom, until the text ends or a line is
 * truncated. All steps share `laidOut_`: its count of lines tells which line is the last allowed,
 * its height is the y of the next line, and its text and advances change in place while a line is
 * made. So lines must be made one at a time and in order, and each must be complete when AddLine
 * takes it.
 */
#include "qor/text/paragraph/line_maker.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "base/numbers.h"
#include "qor/text/paragraph/indented_line_width.h"

namespace KIVO::QOR {
namespace {

using FontMetrics = QORPaint::FontMetrics;
using minikin::LineBreakResult;

// Values above the baseline are negative, so the smaller top or ascent is the higher one: -12 wins
// over -10.
void Widen(FontMetrics& metrics, const FontMetrics& other) {
    metrics.top = std::min(metrics.top, other.top);
    metrics.ascent = std::min(metrics.ascent, other.ascent);
    metrics.bottom = std::max(metrics.bottom, other.bottom);
    metrics.descent = std::max(metrics.descent, other.descent);
    metrics.leading = std::max(metrics.leading, other.leading);
}

/// Returns the metrics of an image in a line that has `metrics` without it.
FontMetrics GetImageMetrics(const ReplaceMentCapability& image, FontMetrics metrics) {
    const auto height = static_cast<float>(image.GetHeight());
    switch (image.GetImageAlign()) {
        case ReplaceMentCapability::ALIGN_CENTER:
            // The image shares its middle with the line. With top -12, bottom 4 and height 20, the
            // bottom is 10 - 12 + 8 = 6 and the top -14: both middles are at -4.
            metrics.bottom =
                std::trunc(height / 2) + metrics.top + (metrics.bottom - metrics.top) / 2;
            metrics.top = metrics.bottom - height;
            break;
        case ReplaceMentCapability::ALIGN_BASELINE:
            metrics.top = -height;
            break;
        case ReplaceMentCapability::ALIGN_BOTTOM:
            metrics.top = metrics.bottom - height;
            break;
        default:
            metrics.bottom = metrics.top + height;
            break;
    }
    // An image has no font padding of its own. As its ascent is its top, ApplyFontPadding can cut
    // the line down to the ascent without cutting into the image.
    metrics.ascent = metrics.top;
    metrics.descent = metrics.bottom;
    return metrics;
}

}  // namespace

// The input is copied, but `measured` is kept by reference and must outlive this object.
LineMaker::LineMaker(const LayoutInput& input, const MeasuredParagraphs& measured)
    : input_(input),
      measured_(measured),
      textEnd_(measured.paragraphs.empty() ? 0 : measured.paragraphs.back().contentEnd),
      maxLines_(input.paint.IsMultipleLine() ? static_cast<uint32_t>(input.paint.GetMaxLines())
                                             : 1) {}

LaidOutLines LineMaker::Make() {
    // This is a copy because Hide writes the ellipsis into it, while IsWordEdge goes on reading
    // the unchanged text in `measured_`.
    laidOut_.text = measured_.text;
    laidOut_.advances.resize(laidOut_.text.size());
    // Only truncation ends this loop early. If the paint does not truncate, lines beyond
    // `maxLines_` are made too.
    for (uint32_t index = 0; index < measured_.paragraphs.size() && !laidOut_.truncated; ++index) {
        if (measured_.paragraphs[index].measuredText == nullptr) {
            AddBlankLine(index);
        } else {
            AddBrokenLines(index);
        }
    }
    if (!laidOut_.truncated && (laidOut_.text.empty() || laidOut_.text.back() == u'\n')) {
        AddFinalBlankLine();
    }
    // This moves the result out of the member, so Make works only once per object.
    return std::move(laidOut_);
}

void LineMaker::AddBlankLine(uint32_t paragraphIndex) {
    const uint32_t start = measured_.paragraphs[paragraphIndex].start;
    LineInfo line = BeginLine(paragraphIndex, start, start, /*indexInParagraph=*/0);
    if (MayBeShortened() && line.end < textEnd_) {
        // The rest of the text is hidden, but an empty line does not show an ellipsis.
        laidOut_.truncated = true;
        laidOut_.ellipsisStart = line.start;
    }
    // `truncated` must be set by now, since AddLine reads it to decide whether this is the last
    // line.
    FitMetricsToRuns(line);
    AddLine(std::move(line));
}

void LineMaker::AddFinalBlankLine() {
    const auto length = static_cast<uint32_t>(laidOut_.text.size());
    // This index is one past the last paragraph. BeginLine and GetAlignedWidth check for it, but
    // FitMetricsToRuns does not, so it must not be called for this line.
    const auto noParagraph = static_cast<uint32_t>(measured_.paragraphs.size());
    LineInfo line = BeginLine(noParagraph, length, length, /*indexInParagraph=*/0);
    if (laidOut_.lines.empty()) {
        line.isRtl = BidiAnalyzer::IsRtl(input_.strategies.bidi, /*text=*/{}, /*locale=*/{});
        line.alignment = ToHorizontalAlignment(input_.paint.GetTextAlignment());
    } else {
        line.isRtl = laidOut_.lines.back().isRtl;
        line.alignment = laidOut_.lines.back().alignment;
    }
    // BeginLine did not yet know the direction and the alignment, so the start x is computed
    // again.
    line.startX = GetStartX(line, /*filled=*/false);
    AddLine(std::move(line));
}

void LineMaker::AddBrokenLines(uint32_t paragraphIndex) {
    const ParagraphInfo& paragraph = measured_.paragraphs[paragraphIndex];
    const LineBreakResult breaks = Break(paragraph);
    uint32_t start = paragraph.start;
    for (size_t k = 0; k < breaks.breakPoints.size() && !laidOut_.truncated; ++k) {
        // Break points count from the start of the paragraph: with a start of 20, the points 5 and
        // 9 give the lines [20, 25) and [25, 29).
        const uint32_t end = paragraph.start + static_cast<uint32_t>(breaks.breakPoints[k]);
        const int flags = breaks.flags[k];
        LineInfo line = BeginLine(paragraphIndex, start, end, k);
        start = end;
        // The tab flag and both hyphen edits must be set before AppendRuns, which cuts runs at
        // tabs only if the flag is set and measures letters again where a hyphen changes them.
        line.containsTab = (flags & LineBreakResult::TAB_BIT) != 0;
        line.startHyphenEdit =
            (flags & LineBreakResult::START_HYPHEN_MASK) >> LineBreakResult::START_HYPHEN_SHIFT;
        // A word can't go on below the last line that the paint allows, so it gets no hyphen there.
        line.endHyphenEdit = IsLastAllowedLine() ? 0 : flags & LineBreakResult::END_HYPHEN_MASK;
        AppendRuns(line, line.start, line.end);
        FinishRuns(line);

        const bool endsParagraph = k + 1 == breaks.breakPoints.size();
        const bool isFilled = MustFillWidth(line, endsParagraph);
        // A line is never both justified and shortened, because MustFillWidth refuses lines that
        // may be shortened. Shortening makes the runs again with the measured advances, which
        // would undo the justified spaces.
        if (isFilled) {
            Justify(line);
        }
        if (MayBeShortened()) {
            Shorten(line);
        }
        line.startX = GetStartX(line, isFilled);
        // This follows Shorten, which resets the metrics and replaces the runs. An image that the
        // ellipsis hides therefore does not raise the line.
        FitMetricsToRuns(line);
        AddLine(std::move(line));
    }
}

bool LineMaker::MustFillWidth(const LineInfo& line, bool endsParagraph) const {
    const bool isJustified = input_.strategies.justify != JustifyStrategy::NONE;
    if (!isJustified || endsParagraph) {
        return false;
    }
    if (!IsLastAllowedLine()) {
        return true;
    }
    // The last line that the paint allows is not stretched. It only shrinks, if the line breaker
    // has made it too wide and no ellipsis can shorten it instead.
    const bool isTooWide = line.visibleWidth + static_cast<float>(line.indent) > input_.width;
    // With width 100, indent 10 and visible width 95, the line is 5 too wide, and Justify narrows
    // each of 5 spaces by 1.
    return isTooWide && !MayBeShortened();
}

LineBreakResult LineMaker::Break(const ParagraphInfo& paragraph) const {
    const LayoutStrategies& strategies = input_.strategies;
    // The last line that the paint allows takes the rest of the paragraph, so that Shorten can cut
    // it. If lines are balanced, Shorten itself fetches the rest.
    const bool lastTakesRest =
        CheckIfNeedTruncation() && strategies.lineBreak != LineBreakStrategy::BALANCED;
    // Lines of earlier paragraphs count too: if 3 are allowed and 2 are made, this paragraph gets
    // 1.
    const int maxLines = lastTakesRest ? SaturatingSubtract(maxLines_, std::ssize(laidOut_.lines))
                                       : IndentedLineWidth::ANY_NUMBER;
    // The casts rely on equal enumerator values in our strategies and minikin's.
    return minikin::breakIntoLines(
        {laidOut_.text.data() + paragraph.start, paragraph.contentEnd - paragraph.start},
        static_cast<minikin::BreakStrategy>(strategies.lineBreak),
        static_cast<minikin::HyphenationFrequency>(strategies.hyphenation),
        strategies.justify != JustifyStrategy::NONE, *paragraph.measuredText,
        IndentedLineWidth(input_.width, paragraph.indents, maxLines), paragraph.tabStops);
}

LineInfo LineMaker::BeginLine(uint32_t paragraphIndex, uint32_t start, uint32_t end,
                              size_t indexInParagraph) const {
    LineInfo line;
    line.start = start;
    line.end = line.visibleEnd = end;
    line.paragraphIndex = paragraphIndex;
    line.metrics = input_.font;
    if (paragraphIndex < measured_.paragraphs.size()) {
        const ParagraphInfo& paragraph = measured_.paragraphs[paragraphIndex];
        line.isRtl = paragraph.isRtl;
        line.alignment = paragraph.alignment;
        line.indent = GetIndentAt(paragraph.indents, indexInParagraph);
    }
    // This is final for the line of an empty paragraph. Lines with runs get their start x again
    // once their widths are known.
    line.startX = GetStartX(line, /*filled=*/false);
    return line;
}

float LineMaker::GetStartX(const LineInfo& line, bool filled) const {
    const auto indent = static_cast<float>(line.indent);
    const float availableWidth = input_.width - indent;
    // The limit keeps a line that is too wide at its start edge, so that it runs over only at its
    // end. A filled line starts at the same x with every alignment.
    const float contentWidth =
        filled ? availableWidth : std::min(GetAlignedWidth(line), availableWidth);
    // The start x of a right-to-left line is its right edge.
    const HorizontalAlignment endSide =
        line.isRtl ? HorizontalAlignment::LEFT : HorizontalAlignment::RIGHT;
    if (line.alignment == HorizontalAlignment::END || line.alignment == endSide) {
        return line.isRtl ? contentWidth : input_.width - contentWidth;
    }
    if (line.alignment == HorizontalAlignment::CENTER) {
        // With width 100, indent 10 and content 40, a left-to-right line starts at 10 + 25 = 35. A
        // right-to-left one has its indent on the right and starts at 40 + 25 = 65.
        return (line.isRtl ? contentWidth : indent) + (availableWidth - contentWidth) / 2;
    }
    return line.isRtl ? availableWidth : indent;
}

float LineMaker::GetAlignedWidth(const LineInfo& line) const {
    const bool wraps = line.paragraphIndex < measured_.paragraphs.size() &&
                       line.end < measured_.paragraphs[line.paragraphIndex].contentEnd;
    return wraps ? line.visibleWidth : line.fullWidth;
}

void LineMaker::FitMetricsToRuns(LineInfo& line) const {
    for (const TextRunInfo& run : line.runs) {
        Widen(line.metrics, run.metrics);
    }
    // Images come last, because they are aligned to the letters.
    for (TextRunInfo& run : line.runs) {
        if (run.type != TextRunInfo::RunType::REPLACEMENT) {
            continue;
        }
        if (const auto* image = run.styles->FindLast<ReplaceMentCapability>()) {
            // Each image is aligned to the line as the images before it have left it, so the order
            // of the runs matters.
            run.metrics = GetImageMetrics(*image, line.metrics);
            Widen(line.metrics, run.metrics);
        }
    }
    measured_.paragraphs[line.paragraphIndex].styles->ForEach<UpdateLineHeightCapability>(
        [&](const auto& style) { style.UpdateLineHeight(line.metrics); });
}

void LineMaker::AddLine(LineInfo&& line) {
    // A blank line behind the final line feed does not count as the last: the line before it does.
    const bool isLast = laidOut_.truncated || line.end == textEnd_;
    ApplyFontPadding(line, isLast);

    // Add the line spacing, which lies below all lines but the last.
    FontMetrics& metrics = line.metrics;
    const float multiplier = input_.paint.GetLineHeightCoefficient();
    const float extra = input_.paint.GetLineHeightOffset();
    if (isLast) {
        metrics.leading = 0;
    } else if (!NearlyEqual(multiplier, 1) || !NearlyEqual(extra, 0)) {
        // With multiplier 1.5, extra 2, ascent -10 and descent 4, this adds 2 + 0.5 * 14 = 9. Font
        // padding does not count.
        metrics.leading += extra + (multiplier - 1) * (metrics.descent - metrics.ascent);
    }

    // Place the line below the others.
    line.y = laidOut_.height;
    // The height depends on the metrics, so padding and spacing must be settled before this.
    laidOut_.height += line.GetHeight();
    laidOut_.visibleWidth = std::max(laidOut_.visibleWidth, line.visibleWidth);
    laidOut_.fullWidth = std::max(laidOut_.fullWidth, line.fullWidth);
    laidOut_.lines.push_back(std::move(line));
}

void LineMaker::ApplyFontPadding(LineInfo& line, bool isLast) {
    FontMetrics& metrics = line.metrics;
    const FontPaddingStrategy strategy = input_.strategies.fontPadding;
    if (strategy == FontPaddingStrategy::NONE) {
        metrics.top = metrics.ascent;
        metrics.bottom = metrics.descent;
    }
    if (strategy != FontPaddingStrategy::OUTER_LINES) {
        line.heightAsLast = metrics.bottom - metrics.top;
        return;
    }

    // Only the first line keeps its top padding, and only the last its bottom padding.
    if (laidOut_.lines.empty()) {
        // This is zero or negative if the top is not below the ascent: top -12 and ascent -10 give
        // -2. The bottom padding has the opposite sign.
        laidOut_.topPadding = metrics.top - metrics.ascent;
    } else {
        metrics.top = metrics.ascent;
    }
    // This is taken while the bottom padding is still there. With top -10, descent 4 and bottom 5,
    // the line is 15 high as the last one, but 14 between others, without spacing.
    line.heightAsLast = metrics.bottom - metrics.top;
    if (isLast) {
        laidOut_.bottomPadding = metrics.bottom - metrics.descent;
    } else {
        metrics.bottom = metrics.descent;
    }
}

}  // namespace KIVO::QOR
