// How high a line is.
#include <algorithm>
#include <cmath>

#include "base/numbers.h"
#include "qor/text/paragraph/const_layout.h"
#include "qor/text/paragraph/style_lookup.h"

namespace KIVO::QOR {
namespace {

using FontMetrics = QORPaint::FontMetrics;

// Settles the vertical metrics of a line in steps that build on each other. The line is first
// widened to hold its text runs, then its images, which are placed relative to the text; line
// height styles may then change the result, and padding and spacing come last, when AddLine is
// about to store the line. Values above the baseline are negative, so widening takes the minimum
// of top and ascent and the maximum of the others.
void Widen(FontMetrics& metrics, const FontMetrics& other) {
    metrics.top = std::min(metrics.top, other.top);
    metrics.ascent = std::min(metrics.ascent, other.ascent);
    metrics.bottom = std::max(metrics.bottom, other.bottom);
    metrics.descent = std::max(metrics.descent, other.descent);
    metrics.leading = std::max(metrics.leading, other.leading);
}

/// What an image takes, in a line that has those metrics without it.
FontMetrics PlaceImage(const ReplaceMentCapability& image, FontMetrics metrics) {
    const auto height = static_cast<float>(image.GetHeight());
    switch (image.GetImageAlign()) {
        case ReplaceMentCapability::ALIGN_CENTER:
            // Centres the image on the middle of the line. From -20 to 4 the middle is -8, so an
            // image 40 high reaches from -28 to 12.
            metrics.bottom =
                std::trunc(height / 2) + metrics.top + (metrics.bottom - metrics.top) / 2;
            metrics.top = metrics.bottom - height;
            break;
        case ReplaceMentCapability::ALIGN_BASELINE:
            // The bottom stays that of the line, so the space below the baseline is kept under the
            // image.
            metrics.top = -height;
            break;
        case ReplaceMentCapability::ALIGN_BOTTOM:
            metrics.top = metrics.bottom - height;
            break;
        default:
            metrics.bottom = metrics.top + height;
            break;
    }
    // Without this, an image could be cut where ApplyPaddingAndSpacing replaces top by ascent and
    // bottom by descent.
    metrics.ascent = metrics.top;
    metrics.descent = metrics.bottom;
    return metrics;
}

}  // namespace

void ConstLayout::FitMetricsToRuns(LineInfo& line, float ascent, float descent) const {
    for (const TextRunInfo& run : line.runs) {
        Widen(line.metrics, run.metrics);
    }
    if (strategies_.fallbackFontMetrics) {
        line.metrics.ascent = std::min(line.metrics.ascent, ascent);
        line.metrics.descent = std::max(line.metrics.descent, descent);
    }
    // Images wait until all runs have been counted, because their place depends on the line's
    // metrics. Each one widens the line for the images after it.
    for (TextRunInfo& run : line.runs) {
        if (run.type != TextRunInfo::RunType::REPLACEMENT) {
            continue;
        }
        if (const auto* image = StyleLookup::FindReplacement(GetRichText(), run.start, run.end)) {
            run.metrics = PlaceImage(*image, line.metrics);
            Widen(line.metrics, run.metrics);
        }
    }
}

// The styles are looked up over the whole paragraph, not just this line's range. The line's
// paragraphIndex must be valid.
void ConstLayout::ApplyLineHeightStyles(LineInfo& line) const {
    const ParagraphInfo& paragraph = paragraphs_[line.paragraphIndex];
    StyleLookup::ForEach(
        GetRichText(), paragraph.start, paragraph.end, RichStyle::UPDATE_LINE_HEIGHT,
        &RichStyleUtils::CastToUpdateLineHeight,
        [&](const auto& style, const auto&) { style.UpdateLineHeight(line.metrics); });
}

// For "a\n", the line of "a" ends at 1, where the content ends, and is the last; the blank one
// ends at 2. For empty text both values are 0, so its single line is the last.
bool ConstLayout::IsLastLine(const LineInfo& line) const {
    // The blank line behind a final line feed is never the last.
    const uint32_t length = paragraphs_.empty() ? 0 : paragraphs_.back().GetContentEnd();
    return totals_.truncated || line.end == length;
}

void ConstLayout::ApplyPaddingAndSpacing(LineInfo& line) {
    FontMetrics& metrics = line.metrics;
    const bool isLast = IsLastLine(line);
    const bool padsOuter = strategies_.fontPadding == FontPaddingStrategy::OUTER_LINES;
    // NONE trims every line to ascent and descent. OUTER_LINES spares the top of the first line
    // and the bottom of the last, and records what was kept: a top of -22 over an ascent of -18
    // gives a topPadding of -4.
    if (padsOuter || strategies_.fontPadding == FontPaddingStrategy::NONE) {
        if (padsOuter && lines_.empty()) {
            totals_.topPadding = metrics.top - metrics.ascent;
        } else {
            metrics.top = metrics.ascent;
        }
        if (padsOuter && isLast) {
            totals_.bottomPadding = metrics.bottom - metrics.descent;
        } else {
            metrics.bottom = metrics.descent;
        }
    }

    const float multiplier = paint_->GetLineHeightCoefficient();
    const float extra = paint_->GetLineHeightOffset();
    if (isLast) {
        metrics.leading = 0;
    } else if (!NearlyEqual(multiplier, 1) || !NearlyEqual(extra, 0)) {
        // With a multiplier of 1.5, an offset of 2, an ascent of -18 and a descent of 6, this adds
        // 2 + 0.5 * 24 = 14.
        metrics.leading += extra + (multiplier - 1) * (metrics.descent - metrics.ascent);
    }
}

}  // namespace KIVO::QOR
