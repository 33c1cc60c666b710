/*
 * Keeps the inputs of a text layout, has them measured and broken into lines, and answers
 * questions about the result. Setters leave the results alone, so until DoLayout runs again the
 * queries describe older inputs. Queries about one line build on GetLine, whose empty record
 * stands in for a line that does not exist. Horizontal positions are derived from the line's
 * startX and its direction. Vertical positions are stored relative to the top of the text, and
 * GetLineStartY adds the alignment in the layer at each call.
 */
#include "qor/text/paragraph/const_layout.h"

#include <algorithm>

#include "base/logger.h"
#include "base/numbers.h"
#include "qor/text/paragraph/const_layout_renderer.h"
#include "qor/text/paragraph/line_maker.h"
#include "qor/text/paragraph/paragraph_measurer.h"
#include "qor/text/rich/rich_text.h"
#include "qor/text/ui_text_layer.h"

namespace KIVO::QOR {

ConstLayout::ConstLayout(UITextLayer* layer) {
    SetTextLayer(layer);
}

ConstLayout::ConstLayout(const QORPaint* paint, float widthLimit, const std::u16string* text) {
    SetPaint(paint);
    SetWidthLimit(widthLimit);
    SetText(text);
}

ConstLayout::ConstLayout(const QORPaint* paint, float widthLimit, const RichText* richText) {
    SetPaint(paint);
    SetWidthLimit(widthLimit);
    SetRichText(richText);
}

// The width limit and the strategies are copied here, so later changes in the layer need another
// call. The layer's height is not copied: GetLineStartY reads it each time.
void ConstLayout::SetTextLayer(UITextLayer* layer) {
    textLayer_ = layer;
    if (layer == nullptr) {
        return;
    }
    richText_ = layer->GetRichText();
    text_ = &layer->GetPlainText();
    paint_ = layer->GetPaint();
    widthLimit_ = layer->GetWidthLimit();
    strategies_ = layer->GetStrategies();
}

void ConstLayout::SetRichText(const RichText* richText) {
    richText_ = richText;
}

const std::u16string* ConstLayout::GetText() const {
    return richText_ ? &richText_->GetText() : text_;
}

bool ConstLayout::CheckValidityOfInputData() const {
    return paint_ != nullptr && GetText() != nullptr && !(widthLimit_ > 0 && widthLimit_ < 1);
}

void ConstLayout::DoLayout(bool measureParagraphs, bool makeLines) {
    if (!CheckValidityOfInputData()) {
        ClearLayout();
        if (paint_ != nullptr) {
            const QORPaint::FontMetrics font = paint_->GetFontMetrics();
            defaultMetrics_ = std::make_shared<QORPaint::FontMetrics>(font);
            // With top -11, ascent -9, descent 3 and bottom 4, the height is 15 with padding and
            // 12 without.
            const bool padded = strategies_.fontPadding != FontPaddingStrategy::NONE;
            laidOut_.height = padded ? font.bottom - font.top : font.descent - font.ascent;
        }
        LogWarn("[ConstLayout] Unable to do text layout for input data invalid.");
        return;
    }
    // LineMaker gets its paragraphs from `measured_`, so they must exist first. If they are kept,
    // a text set since the last measuring is not used.
    if (measureParagraphs || measured_.paragraphs.empty()) {
        ClearLayout();
        // This has to come before GetInput, which dereferences `defaultMetrics_`.
        defaultMetrics_ = std::make_shared<QORPaint::FontMetrics>(paint_->GetFontMetrics());
        measured_ = ParagraphMeasurer(GetInput(), *GetText(), GetRichText()).Measure();
    }
    if (makeLines) {
        // Replacing the lines also drops the cursor positions cached in them.
        laidOut_ = LineMaker(GetInput(), measured_).Make();
    }
}

LayoutInput ConstLayout::GetInput() const {
    return {*paint_, *defaultMetrics_, strategies_, widthLimit_};
}

// `defaultMetrics_` stays, so the default line height is still known afterwards.
void ConstLayout::ClearLayout() {
    measured_ = {};
    laidOut_ = {};
}

std::shared_ptr<ILayoutRenderPlugin> ConstLayout::CreateLayoutRenderPlugin() {
    if (renderer_ == nullptr) {
        renderer_ = std::make_shared<ConstLayoutRenderer>(this);
    }
    return renderer_;
}

// The whole. -------------------------------------------------------------------------------------

float ConstLayout::GetWidth(bool trailing) const {
    return trailing ? laidOut_.fullWidth : laidOut_.visibleWidth;
}

float ConstLayout::GetHeightUpTo(uint32_t line) const {
    return GetLine(line).y + GetLine(line).heightAsLast;
}

// Combines the metrics of the last DoLayout with the paint's current line spacing. Ascent -9,
// descent 3, coefficient 1.5 and offset 2 give 12 * 1.5 + 2 = 20. A negative height becomes 0
// before the cast, which would turn it into a huge number.
uint32_t ConstLayout::GetDefaultTextLineHeight() const {
    float height = defaultMetrics_ ? defaultMetrics_->descent - defaultMetrics_->ascent : 0;
    if (paint_ != nullptr) {
        height = height * paint_->GetLineHeightCoefficient() + paint_->GetLineHeightOffset();
    }
    return static_cast<uint32_t>(std::max(TruncToInt(height), 0));
}

void ConstLayout::GetTruncationResult(uint32_t& start, uint32_t& count) const {
    start = laidOut_.ellipsisStart;
    count = laidOut_.ellipsisCount;
}

// Lines. -----------------------------------------------------------------------------------------

const LineInfo& ConstLayout::GetLine(uint32_t line) const {
    // Being static, the empty record can be returned by reference. A reference to a real line is
    // valid only until the lines are replaced or cleared.
    static const LineInfo none;
    return line < laidOut_.lines.size() ? laidOut_.lines[line] : none;
}

float ConstLayout::GetLineWidth(uint32_t line, bool indent, bool trailing) const {
    const LineInfo& info = GetLine(line);
    return (trailing ? info.fullWidth : info.visibleWidth) +
           (indent ? static_cast<float>(info.indent) : 0);
}

uint32_t ConstLayout::GetLineIndent(uint32_t line) const {
    return GetLine(line).indent;
}

float ConstLayout::GetLineHeight(uint32_t line) const {
    return GetLine(line).GetHeight();
}

QORPaint::FontMetrics ConstLayout::GetLineHeightMetrics(uint32_t line) const {
    return line >= laidOut_.lines.size() && defaultMetrics_ ? *defaultMetrics_
                                                            : GetLine(line).metrics;
}

uint32_t ConstLayout::GetLineFirstCharIndex(uint32_t line) const {
    return GetLine(line).start;
}

// Both ends are exclusive: with visibleEnd 7 and end 9, the result is 6 or, with trailing spaces,
// 8.
uint32_t ConstLayout::GetLineLastCharIndex(uint32_t line, bool trailing) const {
    if (line >= laidOut_.lines.size()) {
        return 0;
    }
    return (trailing ? laidOut_.lines[line].end : laidOut_.lines[line].visibleEnd) - 1;
}

bool ConstLayout::IsLineMainDirectionRTL(uint32_t line) const {
    return GetLine(line).isRtl;
}

bool ConstLayout::IsLineContainsTab(uint32_t line) const {
    return GetLine(line).containsTab;
}

// startX lies behind the indent, so including the indent means going back against the line's
// direction. With an indent of 20, a startX of 20 becomes 0 from left to right, and 280 becomes
// 300 from right to left.
float ConstLayout::GetLineStartX(uint32_t line, bool indent) const {
    const LineInfo& info = GetLine(line);
    return info.startX - (indent ? info.GetSign() * static_cast<float>(info.indent) : 0);
}

// The indent is left out of the width because startX is already past it. A right-to-left line with
// startX 280 and width 100 ends at 180.
float ConstLayout::GetLineEndX(uint32_t line, bool trailing) const {
    const LineInfo& info = GetLine(line);
    return info.startX + info.GetSign() * GetLineWidth(line, /*indent=*/false, trailing);
}

float ConstLayout::GetLineLeftX(uint32_t line, bool extras) const {
    return GetLine(line).isRtl ? GetLineEndX(line, /*trailing=*/extras)
                               : GetLineStartX(line, /*indent=*/extras);
}

float ConstLayout::GetLineRightX(uint32_t line, bool extras) const {
    return GetLine(line).isRtl ? GetLineStartX(line, /*indent=*/extras)
                               : GetLineEndX(line, /*trailing=*/extras);
}

// A text of height 40 in an area of 100 passes -60, so its top is at 0, 30 or 60.
float ConstLayout::GetTopIn(float areaHeight) const {
    // MoveByVerticalAlign subtracts none, half or all of a height. Here that is the free height, as
    // a negative number.
    return paint_->MoveByVerticalAlign(laidOut_.height - areaHeight, /*y=*/0);
}

float ConstLayout::GetShiftIn(float viewWidth) const {
    const bool startIsHidden = laidOut_.lines.size() == 1 && laidOut_.lines.front().isRtl &&
                               GetLineWidth(0, /*indent=*/true, /*trailing=*/true) > viewWidth;
    // If the line starts at 300 and the view is 200 wide, the shift is -100. The minimum keeps a
    // line that starts inside the view from moving right.
    return startIsHidden ? std::min(viewWidth - GetLineStartX(0, /*indent=*/true), 0.0f) : 0;
}

float ConstLayout::GetLineStartY(uint32_t line) const {
    if (line >= laidOut_.lines.size()) {
        return 0;
    }
    // GetTopIn dereferences the paint, so without one the text stays unaligned.
    const bool aligned = textLayer_ && paint_ != nullptr;
    return (aligned ? GetTopIn(static_cast<float>(textLayer_->GetHeight())) : 0) +
           laidOut_.lines[line].y;
}

float ConstLayout::GetLineBaseLine(uint32_t line) const {
    // `top` is negative above the baseline: a line at 40 with top -11 has its baseline at 51.
    return GetLineStartY(line) - GetLineHeightMetrics(line).top;
}

Rect ConstLayout::GetLineBounds(uint32_t line) const {
    return Rect(GetLineLeftX(line, /*extras=*/false), GetLineStartY(line),
                GetLineWidth(line, /*indent=*/false, /*trailing=*/true), GetLineHeight(line));
}

// Finding lines and runs. ------------------------------------------------------------------------

uint32_t ConstLayout::GetLineIndexByCharIndex(uint32_t offset) const {
    const auto next = std::ranges::upper_bound(laidOut_.lines, offset, {}, &LineInfo::start);
    return next == laidOut_.lines.begin()
               ? 0
               : static_cast<uint32_t>(next - laidOut_.lines.begin() - 1);
}

uint32_t ConstLayout::GetLineIndexByYPos(float y) const {
    const float depth = y - GetLineStartY(0);
    if (laidOut_.lines.empty() || depth <= 0) {
        return 0;
    }
    // The last line is left out of the search and is the result when no earlier one fits, which
    // covers points below the text. This needs at least one line, as checked above. A point
    // exactly on a border belongs to the upper line.
    const auto found =
        std::find_if(laidOut_.lines.begin(), laidOut_.lines.end() - 1,
                     [depth](const LineInfo& line) { return depth <= line.y + line.GetHeight(); });
    return static_cast<uint32_t>(found - laidOut_.lines.begin());
}

bool ConstLayout::IsRtlChar(uint32_t offset) const {
    // A line feed has no run. It has the direction of the next run.
    auto paragraph =
        std::ranges::upper_bound(measured_.paragraphs, offset, {}, &ParagraphInfo::end);
    // If a paragraph's runs end at 5 and its line feed is at 5, no run ends after the offset, and
    // the search goes on to the next paragraph. Paragraphs without runs are passed over likewise.
    // After the last run, the result is false.
    for (; paragraph != measured_.paragraphs.end(); ++paragraph) {
        const auto run = std::ranges::upper_bound(paragraph->runs, offset, {}, &TextRunInfo::end);
        if (run != paragraph->runs.end()) {
            return run->IsRtl();
        }
    }
    return false;
}

}  // namespace KIVO::QOR
