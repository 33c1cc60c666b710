/*
 * Turns a text and its styles into paragraphs of runs and lets minikin measure them. The style
 * walks only move forward, so paragraphs, and the runs within them, are handled from the start of
 * the text to its end. AddRuns marks through `shapedStart` which neighbouring runs belong
 * together, and DescribeRuns hands each such group to minikin as one. Positions in runs and
 * paragraphs count from the start of the whole text, while bidi and minikin count from the start
 * of the paragraph.
 */
#include "qor/text/paragraph/paragraph_measurer.h"

#include <algorithm>
#include <utility>

#include "qor/text/paragraph/indented_line_width.h"
#include "qor/text/util/text_utils.h"
#include "qorcoreui_adapter/text/minikin_utils.h"

namespace KIVO::QOR {
namespace {

using RunType = TextRunInfo::RunType;

constexpr char16_t OBJECT_REPLACEMENT = 0xFFFC;

/// Returns the indent of each line: the sum over all styles. The last one holds for all further
/// lines.
std::vector<uint32_t> SumUpIndents(const Styles& styles) {
    // Starts with one line of indent 0, so the result is never empty and MeasureRuns can take its
    // front.
    std::vector<uint32_t> sums{0};
    styles.ForEach<IndentsCapability>([&](const IndentsCapability& style) {
        const std::vector<uint32_t>& indents = style.GetIndents();
        // Added lines take the old last sum before the style is added: {5} followed by a style
        // with {20, 0} grows to {5, 5} and becomes {25, 5}.
        sums.resize(std::max(sums.size(), indents.size()), sums.back());
        for (size_t line = 0; line < sums.size(); ++line) {
            sums[line] += GetIndentAt(indents, line);
        }
    });
    return sums;
}

minikin::TabStops GetTabStops(const Styles& styles, const QORPaint& paint) {
    const auto* style = styles.FindLast<TabStopCapability>();
    if (style == nullptr) {
        return {/*stops=*/nullptr, /*count=*/0, paint.MeasureText(u"    ", /*rtl=*/false)};
    }
    std::vector<float> stops(style->GetTabStops().begin(), style->GetTabStops().end());
    // Minikin takes the first stop beyond the current width, so the stops have to ascend.
    std::ranges::sort(stops);
    // TabStops copies the stops.
    return {stops.data(), stops.size(), static_cast<float>(style->GetDefaultTabStop())};
}

/// Returns the metrics of the paint's font, extended by the paint's baseline shift.
QORPaint::FontMetrics GetShiftedMetrics(const QORPaint& paint) {
    QORPaint::FontMetrics metrics = paint.GetFontMetrics();
    // Font metrics are negative above the baseline. A shift of -8 turns an ascent of -30 into -38
    // and leaves the descent alone, so the line has room for the raised letters.
    const auto shift = static_cast<float>(paint.GetBaselineShift());
    (shift < 0 ? metrics.top : metrics.bottom) += shift;
    (shift < 0 ? metrics.ascent : metrics.descent) += shift;
    return metrics;
}

/// Returns whether both paints give letters the same shapes and positions. Colours may differ.
bool HaveSameShapes(const QORPaint& a, const QORPaint& b) {
    return a.GetTextSize() == b.GetTextSize() && a.IsSameFontForm(b);
}

bool IsImage(const StyleWalk::Piece& piece) {
    return piece.styles->FindLast<ReplaceMentCapability>() != nullptr;
}

}  // namespace

// The walks are separate because ReadLineStyles asks for a whole paragraph at once. In a shared
// walk, that would take in letter styles which begin further on, before AddRuns gets there.
ParagraphMeasurer::ParagraphMeasurer(const LayoutInput& input, const std::u16string& text,
                                     const RichText* richText)
    : input_(input),
      letterStyles_(richText, RichStyle::UPDATE_PAINT | RichStyle::REPLACEMENT),
      lineStyles_(richText, RichStyle::INDENTS | RichStyle::ALIGNMENT | RichStyle::TAB_STOP |
                                RichStyle::UPDATE_LINE_HEIGHT | RichStyle::LINE_BACKGROUND) {
    // A copy, because DescribeRuns writes into the text.
    result_.text = text;
}

MeasuredParagraphs ParagraphMeasurer::Measure() {
    const std::u16string& text = result_.text;
    for (size_t start = 0, end; start < text.size(); start = end) {
        // Without a further line feed, `find` gives the largest value and the minimum picks the
        // last character. "ab\ncd" gives [0, 3) and [3, 5). A line feed at the very end opens no
        // further paragraph, and an empty text has none.
        end = std::min(text.find(u'\n', start), text.size() - 1) + 1;
        AddParagraph(static_cast<uint32_t>(start), static_cast<uint32_t>(end));
        result_.longestWidth = std::max(result_.longestWidth, result_.paragraphs.back().width);
    }
    return std::move(result_);
}

void ParagraphMeasurer::AddParagraph(uint32_t start, uint32_t end) {
    ParagraphInfo& paragraph = result_.paragraphs.emplace_back();
    std::u16string_view content = std::u16string_view(result_.text).substr(start, end - start);
    if (content.ends_with(u'\n')) {
        content.remove_suffix(content.ends_with(u"\r\n") ? 2 : 1);
    }
    // For "ab\r\n" at 10, the content ends at 12 and the paragraph at 14.
    paragraph.start = start;
    paragraph.contentEnd = start + static_cast<uint32_t>(content.size());
    paragraph.end = end;
    ReadLineStyles(paragraph, content);

    std::vector<BidiAnalyzer::BidiRun> bidiRuns;
    paragraph.isRtl = BidiAnalyzer::GetBidiRuns(input_.strategies.bidi, content, bidiRuns,
                                                /*locale=*/{});
    paragraph.runs.reserve(bidiRuns.size());
    for (const BidiAnalyzer::BidiRun& run : bidiRuns) {
        AddRuns(paragraph, start + run.start, start + run.start + run.length, run.level);
    }
    if (!content.empty()) {
        MeasureRuns(paragraph);
    }
}

void ParagraphMeasurer::ReadLineStyles(ParagraphInfo& paragraph, std::u16string_view content) {
    // The range includes the line break, so an empty line can have styles too.
    paragraph.styles = lineStyles_.GetStyles(paragraph.start, paragraph.end);
    const auto* alignment = paragraph.styles->FindLast<AlignmentCapability>();
    paragraph.alignment = ToHorizontalAlignment(
        alignment != nullptr ? alignment->GetAlignment() : input_.paint.GetTextAlignment());
    paragraph.indents = SumUpIndents(*paragraph.styles);
    if (content.find(u'\t') != content.npos) {
        paragraph.tabStops = GetTabStops(*paragraph.styles, input_.paint);
    }
}

void ParagraphMeasurer::AddRuns(ParagraphInfo& paragraph, uint32_t start, uint32_t end,
                                uint8_t level) {
    StyleWalk::Piece piece;
    for (; start < end; start = piece.end) {
        piece = GetPiece(start, end);
        TextRunInfo run{.start = start,
                        .end = piece.end,
                        .shapedStart = start,
                        .level = level,
                        .metrics = input_.font,
                        .styles = piece.styles};
        TextRunInfo* const last = paragraph.runs.empty() ? nullptr : &paragraph.runs.back();
        if (const auto* image = piece.styles->FindLast<ReplaceMentCapability>()) {
            // An image over [4, 10) with a colour from 7 on arrives as two pieces. Both find the
            // same style object, so they become one run and the width counts once. This also joins
            // an image that is cut by a change of direction.
            if (last != nullptr && last->styles->FindLast<ReplaceMentCapability>() == image) {
                last->end = piece.end;  // one image, even if other styles change within its range
                continue;
            }
            run.type = RunType::REPLACEMENT;
            run.width = static_cast<float>(image->GetWidth());
        } else {
            const bool hasSameShapes = SwitchTextStyles(piece.styles);
            // The remembered paint outlives images and paragraphs, so equal shapes are not enough:
            // the run directly before, in this paragraph, must be text as well.
            if (hasSameShapes && last != nullptr && last->type == RunType::TEXT) {
                run.metrics = last->metrics;  // the same font, size and baseline shift
                // Runs that differ only in colour stay in one shaped group, so kerning and
                // ligatures work across the border. A new level starts a new group, since minikin
                // takes one direction for each run.
                const bool isShapedWithLast = last->level == level;
                run.shapedStart = isShapedWithLast ? last->shapedStart : start;
            } else {
                run.metrics = GetShiftedMetrics(textPaint_);
            }
        }
        paragraph.runs.push_back(std::move(run));
    }
}

StyleWalk::Piece ParagraphMeasurer::GetPiece(uint32_t start, uint32_t limit) {
    StyleWalk::Piece piece = letterStyles_.GetPiece(start, limit);
    if (piece.end == limit || IsImage(piece)) {
        return piece;
    }
    // If the styles change inside a letter, go on to its end or to an image that replaces the rest.
    const uint32_t letterEnd =
        std::min(TextUtils::GetLetterEnd(result_.text, piece.end, input_.paint), limit);
    // The whole letter keeps the styles of its first part. If a letter covers [5, 7) and a colour
    // begins at 6, the piece goes on to 7 in the styles found at 5.
    while (piece.end < letterEnd) {
        const StyleWalk::Piece next = letterStyles_.GetPiece(piece.end, letterEnd);
        if (IsImage(next)) {
            break;
        }
        piece.end = next.end;
    }
    return piece;
}

bool ParagraphMeasurer::SwitchTextStyles(const std::shared_ptr<const Styles>& styles) {
    // StyleWalk returns the same object as long as nothing changes, so comparing the pointers is
    // enough.
    if (styles == textStyles_) {
        return true;
    }
    const bool isFirst = textStyles_ == nullptr;
    textStyles_ = styles;
    // Starts from the input paint, not from the previous one, so that styles which have ended
    // leave no trace.
    const QORPaint previousPaint = std::exchange(textPaint_, styles->Apply(input_.paint));
    return !isFirst && HaveSameShapes(previousPaint, textPaint_);
}

void ParagraphMeasurer::DescribeRuns(ParagraphInfo& paragraph,
                                     minikin::MeasuredTextBuilder& builder) {
    std::shared_ptr<const minikin::MinikinPaint> paint;
    const Styles* paintStyles = nullptr;
    for (auto run = paragraph.runs.begin(), next = run; run != paragraph.runs.end(); run = next) {
        // Runs that are shaped together have the same shaped start.
        next = std::find_if(run, paragraph.runs.end(), [run](const TextRunInfo& other) {
            return other.shapedStart != run->shapedStart;
        });
        const uint32_t end = std::prev(next)->end;
        const auto startInParagraph = static_cast<int>(run->start - paragraph.start);
        const auto endInParagraph = static_cast<int>(end - paragraph.start);
        if (run->type == RunType::TEXT) {
            // The first run's paint serves the whole group, because its runs differ only in what
            // leaves the shapes alone.
            if (run->styles.get() != paintStyles) {
                paintStyles = run->styles.get();
                paint = std::make_shared<minikin::MinikinPaint>(
                    MinikinUtils::PrepareMinikinPaint(run->styles->Apply(input_.paint)));
            }
            builder.addStyleRun(startInParagraph, endInParagraph, paint, run->IsRtl());
        } else {
            builder.addReplacementRun(startInParagraph, endInParagraph, run->width,
                                      input_.paint.GetLocaleListId());
            // The length must stay the same, as later runs already have their positions. This has
            // to happen before MeasureRuns passes the text to minikin.
            ReplaceKeepingLength(result_.text, run->start, end, OBJECT_REPLACEMENT);
        }
        // Runs [0, 2) and [2, 6) with a shaped start of 0 are measured as [0, 6), and both get the
        // shaped end 6.
        std::for_each(run, next, [end](TextRunInfo& each) { each.shapedEnd = end; });
    }
}

void ParagraphMeasurer::MeasureRuns(ParagraphInfo& paragraph) {
    minikin::MeasuredTextBuilder builder;
    DescribeRuns(paragraph, builder);

    // Greedy lines are never hyphenated.
    const LayoutStrategies& strategies = input_.strategies;
    const bool hyphenates = strategies.hyphenation != HyphenationStrategy::NONE &&
                            strategies.lineBreak != LineBreakStrategy::GREEDY;
    const char16_t* const content = result_.text.data() + paragraph.start;
    paragraph.measuredText = builder.build({content, paragraph.contentEnd - paragraph.start},
                                           hyphenates, /*layout=*/false, /*hint=*/nullptr);

    // Minikin leaves the word spacing out of the widths, so add it.
    std::vector<float>& widths = paragraph.measuredText->widths;
    const float wordSpacing = input_.paint.GetWordSpacing();
    // A tab moves the total to the next stop instead of adding its own width: at 30 with a stop at
    // 50, the total becomes 50.
    for (size_t i = 0; i < widths.size(); ++i) {
        widths[i] += content[i] == u' ' ? wordSpacing : 0;
        paragraph.width = content[i] == u'\t' ? paragraph.tabStops.nextStop(paragraph.width)
                                              : paragraph.width + widths[i];
    }
    // The indent comes last, so tab stops count from where the text begins. Only the first one
    // matters, because this is the width on a single line.
    paragraph.width += static_cast<float>(paragraph.indents.front());
}

}  // namespace KIVO::QOR
