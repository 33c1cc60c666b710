/*
 * Lays out a rich text in its constructor; after that, the other functions answer queries or draw
 * the result. The text is divided into segments, each with one paint and form, and into style runs
 * that join neighbouring segments whose letters have the same shape. Style runs serve line
 * breaking and shaping, while segments give each line its metrics and each drawn piece its paint,
 * background and shift. Each displayed line has two vertical positions: `above`, summed up while
 * measuring, answers the queries for top, bottom and baseline, while `top`, set while placing, is
 * where the line is drawn.
 */
#include "qor/text/host/rich_text_layout_ex.h"

#include <algorithm>

#include "base/logger.h"
#include "platform/minikin/Layout.h"
#include "qor/text/lines/text_placement.h"
#include "qor/text/rich/rich_text.h"
#include "qor/text/util/text_utils.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"

namespace KIVO::QOR {
namespace {

/// Returns the background of a piece, or null if its form has none.
std::shared_ptr<Decoration> CreateDecorate(const TextForm& form, const QORPaint::FontMetrics& font,
                                           const TextLine& piece) {
    if (!form.IsMarkBackgroundColor()) {
        return nullptr;
    }
    // The background begins at the ascent, but is as high as the font with its padding. Hosts rely
    // on that.
    return std::make_shared<Decoration>(
        Decoration{piece.x, piece.y + font.ascent, piece.width, font.bottom - font.top,
                   Colors::RgbColor::FromArgbInt(form.GetBackgroundColor())});
}

}  // namespace

// The steps depend on each other. Breaking needs the style runs, measuring needs the broken lines,
// and placing needs the metrics of all lines, because the start position depends on the total
// height.
RichTextLayoutEx::RichTextLayoutEx(const RichText* richText, const QORPaint& paint, const Box& box,
                                   float width)
    : Layout("RichTextLayoutEx",
             richText != nullptr ? BrokenText::ToUnits(richText->GetTotalText()) : L"", paint) {
    // A null `richText` also ends here, as its text is empty. So the code below can dereference
    // the pointer.
    if (text_.empty()) {
        // Line 0 of an empty text is valid, but not displayed.
        broken_.Append(L" ", 0, 1, /*styleRuns=*/{}, /*multipleLine=*/false, width);
        return;
    }
    ReadSegments(*richText);
    BreakLines(width);
    if (segments_.empty()) {  // the text has never had a text form, so no line is displayed
        return;
    }
    width_ = box.Width();
    UpdateMeasureResult();
    PlaceLines(box);
    GenerateAllLineDirections();
}

// Cuts the units from `start` to `end` at the segment borders and visits the parts in the order of
// the text. With segments ending at 3, 7 and 10, the range 2 to 8 gives 2-3, 3-7 and 7-8. The
// binary search needs segments sorted by their end. An empty range visits nothing.
template <typename Visit>
void RichTextLayoutEx::ForEachPiece(size_t start, size_t end, Visit visit) const {
    auto segment = std::ranges::upper_bound(segments_, start, {}, &Segment::end);
    for (; segment != segments_.end() && start < end; ++segment) {
        visit(*segment, start, std::min(segment->end, end));
        start = segment->end;
    }
}

void RichTextLayoutEx::ReadSegments(const RichText& richText) {
    const std::vector<std::wstring> texts = richText.GetTextList();
    const std::vector<QORPaint> paints = richText.GetPaintList();
    const std::vector<TextForm> forms = richText.GetStyleList();
    segments_.reserve(texts.size());  // `styleRuns_` points to their paints, so they must not move
    size_t textEnd = 0;
    size_t segmentEnd = 0;
    for (size_t i = 0; i < texts.size(); ++i) {
        textEnd += texts[i].size();
        // Example: the texts have 2, 1 and 2 units, and one letter covers units 1 and 2. The first
        // segment then ends at 3, the second text also ends at 3 and is skipped, and the third
        // gives the segment 3-5. Empty texts are skipped in the same way, so the ends of the
        // segments strictly increase.
        if (textEnd <= segmentEnd) {
            continue;  // the last letter of the previous segment covers all of it
        }
        // A letter is never cut: the form at its start applies to all of it.
        segmentEnd = TextUtils::GetLetterEnd(richText.GetText(), textEnd, paints[i]);
        segments_.push_back({segmentEnd, paints[i], forms[i], paints[i].GetFontMetrics()});
        // A style run exists only if an earlier segment does, so there are at least two segments
        // here and stepping back by two is valid. A run that grows keeps the paint of its first
        // segment.
        if (!styleRuns_.empty() && segments_.back().LooksLike(*std::prev(segments_.end(), 2))) {
            styleRuns_.back().end = segmentEnd;
        } else {
            styleRuns_.push_back({segmentEnd, &segments_.back().paint});
        }
    }
    firstIndent_ = static_cast<float>(richText.GetLeadingMargin(/*first=*/true));
    otherIndent_ = static_cast<float>(richText.GetLeadingMargin(/*first=*/false));
}

// Compares only what decides the style runs. Segments that differ just in background or in the
// line height of their form still share a run, so their letters are broken and shaped together.
bool RichTextLayoutEx::Segment::LooksLike(const Segment& other) const {
    return paint.GetTextSize() == other.paint.GetTextSize() && paint.IsSameFontForm(other.paint) &&
           form.GetSuperscript() == other.form.GetSuperscript() &&
           form.GetSubscript() == other.form.GetSubscript();
}

void RichTextLayoutEx::BreakLines(float width) {
    const auto append = [&](BrokenText& lines, size_t start, size_t end, float indent) {
        lines.Append(text_, start, end, styleRuns_, paint_.IsMultipleLine(), width - indent);
    };

    // The first line has its own indent. Break the first paragraph with it to see where the line
    // ends.
    size_t firstLineEnd = 0;
    // A line feed ends the first line at the latest, so the first paragraph is enough for the
    // trial. With a width of 100 and a first indent of 20, it is broken at 80. Without a positive
    // first indent, `firstLineEnd` stays 0 and the whole text is broken with the other indent.
    if (firstIndent_ > 0) {
        const size_t lineFeed = text_.find(L'\n');
        const size_t paragraphEnd = lineFeed != text_.npos ? lineFeed + 1 : text_.size();
        BrokenText firstParagraph;
        append(firstParagraph, 0, paragraphEnd, firstIndent_);
        firstLineEnd = firstParagraph.GetLineEnd(0);
    }
    append(broken_, 0, firstLineEnd, firstIndent_);
    append(broken_, firstLineEnd, text_.size(), otherIndent_);
}

void RichTextLayoutEx::UpdateMeasureResult() {
    // Set the count and the size of `lines_` before the loop: GetSpacingAfter recognizes the last
    // line by the count, and GetDisplayLineSpacing rejects lines beyond the size.
    lineCount_ = broken_.GetLineCount();
    lines_.resize(lineCount_);
    for (size_t i = 0; i < lineCount_; ++i) {
        Line& line = lines_[i];
        ForEachPiece(broken_.GetLineStart(i), broken_.GetLineEnd(i),
                     [&](const Segment& segment, size_t, size_t) {
                         line.metrics.AddPiece(segment.form, segment.font);
                     });
        // Needs all pieces of the line, since its height is final only then. With heights of 20,
        // 30 and 25, a coefficient of 1.5 and no offset, `above` becomes 0, 30 and 75, and
        // `height_` 100.
        line.above = height_;
        height_ += line.metrics.GetHeight() + GetSpacingAfter(i);
    }
}

void RichTextLayoutEx::PlaceLines(const Box& box) {
    textInfo_.SetAsRichText(true);
    shownText_.assign(text_.begin(), text_.end());
    // Replaces unit by unit, so offsets into `text_` fit this copy too. GetPart reads it, so it
    // must be ready before the first piece is added.
    std::ranges::replace(shownText_, u'\t', u' ');
    float top = ComputeStartTop(paint_, box.Height(), height_);
    // With heights of 20, 30 and 25, a coefficient of 1.5, no offset and a start at 0, the lines
    // are drawn at 0, 35 and 77.5.
    for (size_t i = 0; i < lineCount_; ++i) {
        Line& line = lines_[i];
        // The gap before a line is its own spacing, although `above` counts the spacing of the line
        // before it. Hosts rely on both.
        line.top = i > 0 ? top + GetDisplayLineSpacing(i) : top;
        const std::vector<Run> runs = GetDrawnRuns(i);
        const float left = GetLeft(i, runs.front(), box.Width());
        float x = left;
        for (const Run& run : runs) {
            AddPieces(line, run, x);
            x += broken_.Measure(run.start, run.end);
        }
        edges_.push_back({left, x});
        top = line.top + line.metrics.GetHeight();
    }
}

float RichTextLayoutEx::GetLeft(size_t line, const Run& leftmost, float boxWidth) const {
    const float indent = GetIndent(line);
    const float width = broken_.GetLines().GetLineWidth(line);
    // The indent is aligned as part of the line. If a line with a width of 100 and an indent of 20
    // is aligned to 40, left-to-right text begins at 60. In a right-to-left paragraph the text
    // stays at 40, and the indent is the gap at its right, from 140 to 160.
    const float left = ComputeStartLeft(paint_, boxWidth, width + indent) +
                       (GetParagraphDirection() == LEFT_TO_RIGHT ? indent : 0);
    // The alignment ignores the spaces at the end of the line. In right-to-left text they stand to
    // the left of the letters.
    const size_t end = broken_.GetLineEnd(line);
    const bool endsAtLeft = leftmost.IsRtl() && static_cast<size_t>(leftmost.end) == end;
    if (!endsAtLeft) {
        return left;
    }
    const float widthWithSpaces = broken_.Measure(broken_.GetLineStart(line), end);
    // If the letters take 100 and the spaces 10 more, the line begins 10 further left, and the
    // letters stay where the alignment put them.
    return left + width - widthWithSpaces;
}

void RichTextLayoutEx::AddPieces(const Line& line, const Run& run, float left) {
    const float right = left + broken_.Measure(run.start, run.end);
    float widthBefore = 0;
    ForEachPiece(run.start, run.end, [&](const Segment& segment, size_t start, size_t end) {
        TextLine piece;
        piece.text = BrokenText::Cut(text_, start, end);
        piece.width = broken_.Measure(start, end);
        // Pieces come in the order of the text, so in a right-to-left run the first one stands at
        // the right. For a run from 10 to 60 with pieces of 30 and 20, x is 30 and then 10; from
        // left to right it would be 10 and 40.
        piece.x = run.IsRtl() ? right - widthBefore - piece.width : left + widthBefore;
        piece.top = line.top + line.metrics.GetShift(segment.form, segment.font);
        piece.y = piece.top + line.metrics.GetBaseline();
        // Reads the position and width of the piece, so these must be set before.
        piece.decoration = CreateDecorate(segment.form, segment.font, piece);
        widthBefore += piece.width;
        textInfo_.AddLine(piece);

        // The direction of the run is already decided. Forcing it on a copy of the paint keeps the
        // letters of a single piece from deciding it anew.
        QORPaint paint = segment.paint;
        paint.SetBidiFlags(static_cast<uint8_t>(run.IsRtl() ? minikin::Bidi::FORCE_RTL
                                                            : minikin::Bidi::FORCE_LTR));
        textInfo_.AddPaintForRichText(paint);
        // DrawText uses one index for pieces, paints and parts, so each piece must add exactly one
        // of each.
        parts_.push_back(GetPart(run, start, end));
    });
}

TextPart RichTextLayoutEx::GetPart(const Run& run, size_t start, size_t end) const {
    const auto styleRun =
        std::ranges::upper_bound(styleRuns_, start, {}, &BrokenText::StyleRun::end);
    const size_t styleStart = styleRun == styleRuns_.begin() ? 0 : std::prev(styleRun)->end;
    TextPart part{.text = shownText_,
                  .shapedStart = static_cast<uint32_t>(start),
                  .shapedEnd = static_cast<uint32_t>(end),
                  .start = static_cast<uint32_t>(start),
                  .end = static_cast<uint32_t>(end)};
    const auto isWordEdge = [this](uint32_t offset) {
        return minikin::isWordEdge({shownText_.data(), static_cast<uint32_t>(shownText_.size())},
                                   offset);
    };
    // Whole words are shaped together, as far as style and direction stay the same.
    while (part.shapedStart > std::max<size_t>(styleStart, run.start) &&
           !isWordEdge(part.shapedStart)) {
        --part.shapedStart;
    }
    while (part.shapedEnd < std::min<size_t>(styleRun->end, run.end) &&
           !isWordEdge(part.shapedEnd)) {
        ++part.shapedEnd;
    }
    return part;
}

float RichTextLayoutEx::CalculateTextWidth(const RichText* richText) const {
    if (richText == nullptr) {
        return -1;
    }
    const std::vector<std::wstring> texts = richText->GetTextList();
    const std::vector<QORPaint> paints = richText->GetPaintList();
    float width = 0;
    for (size_t i = 0; i < texts.size(); ++i) {
        // Each text is measured on its own and the widths are added, even if a text contains line
        // feeds. Indents do not count.
        width += MeasureWidestLine(texts[i], paints[i]);
    }
    return width;
}

void RichTextLayoutEx::DrawText(CanvasHolder* canvas) const {
    if (canvas == nullptr) {
        return;
    }
    const std::vector<TextLine>& pieces = textInfo_.GetLines();
    // All backgrounds come first: a later one could cover the letters of its neighbour.
    for (const TextLine& piece : pieces) {
        if (piece.decoration != nullptr) {
            piece.decoration->DrawDecorBefore(/*canvas=*/nullptr, /*holder=*/canvas);
        }
    }
    for (size_t i = 0; i < pieces.size(); ++i) {
        canvas->DrawText(textInfo_.GetPaint(i), parts_[i], pieces[i].x, pieces[i].y);
    }
}

// Queries. ----------------------------------------------------------------------------------------

bool RichTextLayoutEx::IsValidLineNum(size_t line) const {
    // Asks `broken_`, not `lineCount_`. A valid line can therefore have no entry in `lines_`, so
    // this check alone does not permit indexing it.
    if (line >= broken_.GetLineCount()) {
        LogError("IsValidLineNum():invalid lineNum ");
        return false;
    }
    return true;
}

float RichTextLayoutEx::GetDisplayLineSpacing(size_t line) const {
    if (line >= lines_.size()) {
        LogError("GetDisplayLineSpacing():invalid index number");
        return 0;
    }
    // A height of 20 with a coefficient of 1.5 and an offset of 2 gives 12. A coefficient below 1
    // can make the spacing negative, which moves lines closer together.
    return (paint_.GetLineHeightCoefficient() - 1) * lines_[line].metrics.GetHeight() +
           paint_.GetLineHeightOffset();
}

float RichTextLayoutEx::GetSpacingAfter(size_t line) const {
    return line + 1 == lineCount_ ? 0 : GetDisplayLineSpacing(line);
}

float RichTextLayoutEx::GetAscent(size_t line) const {
    return IsValidLineNum(line) ? GetLine(line).metrics.GetAscent() : 0;
}

float RichTextLayoutEx::GetDescent(size_t line) const {
    return IsValidLineNum(line) ? GetLine(line).metrics.GetDescent() + GetSpacingAfter(line) : 0;
}

int RichTextLayoutEx::GetBaseline(size_t line) const {
    if (!IsValidLineNum(line)) {
        return -1;
    }
    const Line found = GetLine(line);
    return TruncToInt(found.above + found.metrics.GetBaseline());
}

int RichTextLayoutEx::GetTop(size_t line) const {
    return IsValidLineNum(line) ? TruncToInt(GetLine(line).above) : -1;
}

int RichTextLayoutEx::GetBottom(size_t line) const {
    if (!IsValidLineNum(line)) {
        return -1;
    }
    // GetTop has already dropped its fraction. With 30.6 above the line, a height of 20.6 and no
    // spacing, the result is 50, not 51.
    return TruncToInt(static_cast<float>(GetTop(line)) + GetLine(line).metrics.GetHeight() +
                      GetSpacingAfter(line));
}

int RichTextLayoutEx::GetLineIndexByCoordinate(int y) const {
    return static_cast<float>(y) > height_ ? -1 : Layout::GetLineIndexByCoordinate(y);
}

float RichTextLayoutEx::GetCoordinateForVertical(int offset) const {
    const int index = GetLineIndexByCharIndex(offset);
    if (index < 0) {
        return -1;
    }
    const Line line = GetLine(index);
    float y = line.top + line.metrics.GetBaseline();
    // The range has one unit, so at most one segment adds its shift. The sum matches the y that
    // AddPieces gives to the piece.
    ForEachPiece(offset, offset + 1, [&](const Segment& segment, size_t, size_t) {
        y += line.metrics.GetShift(segment.form, segment.font);
    });
    return y;
}

float RichTextLayoutEx::MeasureLine(size_t line, bool trimmed) const {
    if (!IsValidLineNum(line)) {
        return -1;
    }
    // The line of an empty text ends at 1 in `broken_`, behind the end of `text_`. The limit makes
    // that 0.
    size_t end = std::min(broken_.GetLineEnd(line), text_.size());
    if (trimmed) {
        // The line feed stands behind the spaces, so it must go first: for "ab  \n", the end moves
        // from 5 to 4 and then to 2. Tabs are kept.
        if (end > 0 && text_[end - 1] == L'\n') {
            --end;
        }
        while (end > 0 && text_[end - 1] == L' ') {
            --end;
        }
    }
    return GetIndent(line) + broken_.Measure(broken_.GetLineStart(line), end);
}

}  // namespace KIVO::QOR
