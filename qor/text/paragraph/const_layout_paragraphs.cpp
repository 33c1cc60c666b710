// The first pass: from the text to measured paragraphs.
#include <algorithm>

#include "qor/text/paragraph/const_layout.h"
#include "qor/text/paragraph/indented_line_width.h"
#include "qor/text/paragraph/style_lookup.h"
#include "qorcoreui_adapter/text/minikin_utils.h"

namespace KIVO::QOR {
namespace {

// Splits the text behind each line feed and measures every paragraph once, so that lines can later
// be broken from the stored results. A paragraph gets its directions first, then its runs, each an
// image or text of one style and direction, and last the widths that minikin measures for them.
// Runs go to the paragraph and to minikin's builder side by side and must cover the content
// without gaps. Images also replace their text in displayText_, which is saved at the end as the
// starting point for the line pass.
constexpr char16_t OBJECT_REPLACEMENT = 0xFFFC;

std::vector<uint32_t> SumUpIndents(const RichText* text, uint32_t start, uint32_t end) {
    std::vector<uint32_t> sums{0};
    StyleLookup::ForEach(text, start, end, RichStyle::INDENTS, &RichStyleUtils::CastToIndents,
                         [&](const IndentsCapability& style, const auto&) {
                             const std::vector<uint32_t>& indents = style.GetIndents();
                             // The new places repeat the last sum, as that indent also holds for
                             // later lines. If {5} is followed by {20, 10}, the sums grow to {5,
                             // 5} and end as {25, 15}. Starting from one zero means that the list
                             // is never empty.
                             sums.resize(std::max(sums.size(), indents.size()), sums.back());
                             for (size_t line = 0; line < sums.size(); ++line) {
                                 sums[line] += GetIndentAt(indents, line);
                             }
                         });
    return sums;
}

/// Where the next style begins or ends that changes how text is measured.
uint32_t FindPieceEnd(const RichText* text, uint32_t start, uint32_t end) {
    return text != nullptr
               ? text->FindNextTransitionPointByCapability(start, end, RichStyle::AFFECT_METRICS)
               : end;
}

/// With room for the paint's baseline shift.
QORPaint::FontMetrics GetShiftedMetrics(const QORPaint& paint) {
    QORPaint::FontMetrics metrics = paint.GetFontMetrics();
    // A negative shift raises the text and extends only top and ascent; a positive one extends
    // only bottom and descent. A shift of -5 turns -20 to 4 into -25 to 4.
    const auto shift = static_cast<float>(paint.GetBaselineShift());
    (shift < 0 ? metrics.top : metrics.bottom) += shift;
    (shift < 0 ? metrics.ascent : metrics.descent) += shift;
    return metrics;
}

}  // namespace

void ConstLayout::ComputeParagraphs() {
    displayText_ = *GetText();
    advances_.resize(displayText_.size());
    // The line feed belongs to the paragraph that it ends, so "a\nb" gives 0 to 2 and 2 to 3. No
    // paragraph is empty, which keeps the loop moving and lets MeasureParagraph read the unit at
    // end - 1.
    for (uint32_t start = 0; start < GetLength(); start = paragraphs_.back().end) {
        const size_t lineFeed = displayText_.find(u'\n', start);
        const bool isLast = lineFeed == std::u16string::npos;
        paragraphs_.push_back(
            MeasureParagraph(start, isLast ? GetLength() : static_cast<uint32_t>(lineFeed) + 1));
        longestParagraphWidth_ = std::max(longestParagraphWidth_, paragraphs_.back().width);
    }
    // Saved after the images have been written into the text, so ComputeLines restores it with
    // them in place.
    unshortenedText_ = displayText_;
}

ParagraphInfo ConstLayout::MeasureParagraph(uint32_t start, uint32_t end) {
    const RichText* const richText = GetRichText();
    ParagraphInfo paragraph;
    paragraph.start = start;
    paragraph.end = end;
    paragraph.endsWithLineFeed = displayText_[end - 1] == u'\n';
    paragraph.alignment = ToHorizontalAlignment(paint_->GetTextAlignment());
    paragraph.indents = SumUpIndents(richText, start, end);

    // 1. Directions.
    const uint32_t contentEnd = paragraph.GetContentEnd();
    // This view stays valid while images are added, because Overwrite changes units in place and
    // keeps the length. The directions come from the text before that, the measuring below from
    // the text after it.
    const std::u16string_view content = GetDisplayText(start, contentEnd);
    std::vector<BidiAnalyzer::BidiRun> bidiRuns;
    paragraph.isRtl = BidiAnalyzer::GetBidiRuns(strategies_.bidi, content, bidiRuns, {});
    if (content.empty()) {
        return paragraph;
    }
    if (const auto* style = StyleLookup::FindLast(richText, start, end, RichStyle::ALIGNMENT,
                                                  &RichStyleUtils::CastToAlignment)) {
        paragraph.alignment = ToHorizontalAlignment(style->GetAlignment());
    }

    // 2. Runs: of an image, or of text in one style and direction.
    minikin::MeasuredTextBuilder builder;
    // AddReplacementRun returns its start when there is no image there. Only then is the piece up
    // to the next style change added as text.
    for (uint32_t from = start, to; from < contentEnd; from = to) {
        to = AddReplacementRun(paragraph, from, contentEnd, builder);
        if (to == from) {
            to = FindPieceEnd(richText, from, contentEnd);
            AddTextRuns(paragraph, from, to, bidiRuns, builder);
        }
    }

    // 3. Widths. minikin leaves the word spacing out of them, but draws it.
    const bool hyphenates = strategies_.hyphenation != HyphenationStrategy::NONE &&
                            strategies_.lineBreak != LineBreakStrategy::GREEDY;
    paragraph.measuredText =
        builder.build({content.data(), contentEnd - start}, hyphenates, false, nullptr);
    std::vector<float>& widths = paragraph.measuredText->widths;
    // The spacing must be in the stored widths before lines are broken, or lines with many spaces
    // would come out wider than the breaker assumed. For "a b" with letters and space 10 wide and
    // a spacing of 4, the widths become 10, 14 and 10.
    const float wordSpacing = paint_->GetWordSpacing();
    for (size_t i = 0; i < widths.size(); ++i) {
        widths[i] += content[i] == u' ' ? wordSpacing : 0;
        paragraph.width += widths[i];
    }
    // The width is that of the paragraph on a single line, so only the first indent counts.
    paragraph.width += static_cast<float>(paragraph.indents.front());
    return paragraph;
}

// Cuts a piece of one style where the direction changes. All the resulting runs share one paint
// and its metrics.
void ConstLayout::AddTextRuns(ParagraphInfo& paragraph, uint32_t start, uint32_t end,
                              const std::vector<BidiAnalyzer::BidiRun>& bidiRuns,
                              minikin::MeasuredTextBuilder& builder) const {
    const QORPaint paint = GetStyledPaint(start, end);
    const QORPaint::FontMetrics metrics = GetShiftedMetrics(paint);
    for (const BidiAnalyzer::BidiRun& bidiRun : bidiRuns) {
        // Directions count from the paragraph's start, runs from the start of the text. In a
        // paragraph at 10, a direction run at 2 of length 5 covers 12 to 17, and the piece 14 to
        // 20 keeps 14 to 17 of it.
        const uint32_t from = std::max(start, paragraph.start + bidiRun.start);
        const uint32_t to = std::min(end, paragraph.start + bidiRun.start + bidiRun.length);
        if (from < to) {
            paragraph.runs.push_back(
                {from, to, 0, TextRunInfo::RunType::TEXT, bidiRun.isRtl, metrics});
            builder.addStyleRun(static_cast<int>(from - paragraph.start),
                                static_cast<int>(to - paragraph.start),
                                MinikinUtils::PrepareMinikinPaint(paint), bidiRun.isRtl);
        }
    }
}

// Returns the end of the image that begins at start, or start itself if there is none.
uint32_t ConstLayout::AddReplacementRun(ParagraphInfo& paragraph, uint32_t start, uint32_t end,
                                        minikin::MeasuredTextBuilder& builder) {
    const RichText* const richText = GetRichText();
    // Another style may begin or end within the image's range: it is one image all the same.
    const ReplaceMentCapability* image = nullptr;
    uint32_t imageEnd = start;
    while (imageEnd < end) {
        const uint32_t pieceEnd = FindPieceEnd(richText, imageEnd, end);
        const auto* found = StyleLookup::FindReplacement(richText, imageEnd, pieceEnd);
        // Pieces are joined as long as they find the same style object, so a different image right
        // behind this one gets a run of its own. If another style begins at 5 within an image from
        // 2 to 8, the pieces 2 to 5 and 5 to 8 still make one run.
        if (found == nullptr || (image != nullptr && found != image)) {
            break;
        }
        image = found;
        imageEnd = pieceEnd;
    }
    if (image == nullptr) {
        return start;
    }
    const auto width = static_cast<float>(image->GetWidth());
    // The metrics are placeholders: FitMetricsToRuns sets the real ones once the line around the
    // image is known.
    paragraph.runs.push_back(
        {start, imageEnd, width, TextRunInfo::RunType::REPLACEMENT, false, *defaultMetrics_});
    builder.addReplacementRun(static_cast<int>(start - paragraph.start),
                              static_cast<int>(imageEnd - paragraph.start), width,
                              paint_->GetLocaleListId());
    // This has to happen before the builder measures the text, which is then that of the
    // placeholder, not of the units behind the image.
    Overwrite(start, imageEnd, OBJECT_REPLACEMENT);
    return imageEnd;
}

// Keeps the length of the text, so offsets of styles and runs stay valid. The range must not be
// empty, as its first unit is always written. A range of three units becomes the shown one and two
// without width.
void ConstLayout::Overwrite(uint32_t start, uint32_t end, char16_t shown) {
    constexpr char16_t ZERO_WIDTH_NO_BREAK_SPACE = 0xFEFF;
    std::fill(displayText_.begin() + start, displayText_.begin() + end, ZERO_WIDTH_NO_BREAK_SPACE);
    displayText_[start] = shown;
}

QORPaint ConstLayout::GetStyledPaint(uint32_t start, uint32_t end) const {
    // Styles are applied to a copy, so the paint shared by the whole layout stays unchanged.
    QORPaint paint = *paint_;
    StyleLookup::UpdatePaint(GetRichText(), start, end, RichStyle::UPDATE_PAINT, paint);
    return paint;
}

}  // namespace KIVO::QOR
