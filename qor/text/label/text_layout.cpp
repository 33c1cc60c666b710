#include "qor/text/label/text_layout.h"

#include <algorithm>

#include "base/logger.h"
#include "base/numbers.h"
#include "qor/text/bidi/bidi_utils.h"
#include "qor/text/lines/text_placement.h"
#include "qor/text/ui_text_layer.h"

namespace KIVO::QOR {

// The host's texts may consist of code points. ToUnits converts them to UTF-16 units, which all
// offsets count.

TextLayout::TextLayout(const std::wstring& text, const QORPaint& paint, float maxWidth, bool rtl,
                       bool includeFontPadding) {
    Rebuild(BrokenText::ToUnits(text), paint, maxWidth, rtl, includeFontPadding);
}

void TextLayout::Build(const std::wstring& text, const QORPaint& paint, float maxWidth, bool rtl,
                       bool includeFontPadding) {
    if (NeedUpdate(text, paint, maxWidth, rtl)) {
        Rebuild(BrokenText::ToUnits(text), paint, maxWidth, rtl, includeFontPadding);
    }
}

bool TextLayout::NeedUpdate(const std::wstring& text, const QORPaint& paint, float maxWidth,
                            bool rtl) const {
    const bool isSameText = text == text_ || BrokenText::ToUnits(text) == text_;
    if (!isSameText || rtl != rtl_ || !paint_.IsSameTextSpec(paint)) {
        return true;
    }
    // Only the width can differ now. It does not matter to a paint that never wraps lines.
    if (NearlyEqual(maxWidth, maxWidth_) || !paint_.IsMultipleLine()) {
        return false;
    }
    // A single line stays the same as long as it fits. Several lines may break elsewhere.
    const bool fits = maxWidth > width_ || NearlyEqual(maxWidth, width_);
    return visibleLines_ != 1 || !fits;
}

void TextLayout::Rebuild(std::wstring units, const QORPaint& paint, float maxWidth, bool rtl,
                         bool includeFontPadding) {
    text_ = std::move(units);
    paint_ = paint;
    maxWidth_ = maxWidth;
    rtl_ = rtl;
    includeFontPadding_ = includeFontPadding;
    metrics_ = paint_.GetFontMetrics();
    broken_.Break(text_, paint_, maxWidth);
    UpdateSize();
}

void TextLayout::UpdateSize() {
    if (text_.empty()) {
        visibleLines_ = 0;
        width_ = 0;
        height_ = maxHeight_ = GetDisplayLineHeight();
        return;
    }
    const auto heightOf = [this](size_t lines) {
        return GetDisplayLineHeight() +
               static_cast<float>(lines - 1) * (GetDisplayLineHeight() + GetDisplayLineSpacing());
    };
    visibleLines_ = broken_.CountVisibleLines(paint_);
    height_ = heightOf(visibleLines_);
    maxHeight_ = heightOf(broken_.GetLineCount());
    width_ = broken_.GetLineCount() < 2 ? paint_.MeasureText(text_, rtl_) : maxWidth_;
}

bool TextLayout::IsTight() const {
    return !includeFontPadding_ && (!paint_.IsMultipleLine() || broken_.GetLineCount() == 1);
}

float TextLayout::GetDisplayLineHeight() const {
    return IsTight() ? metrics_.descent - metrics_.ascent : metrics_.bottom - metrics_.top;
}

float TextLayout::GetDisplayBaseLine() const {
    return IsTight() ? -metrics_.ascent : -metrics_.top;
}

float TextLayout::GetDisplayLineSpacing() const {
    return GetDisplayLineHeight() * (paint_.GetLineHeightCoefficient() - 1) +
           paint_.GetLineHeightOffset();
}

float TextLayout::Measure(size_t start, size_t end) const {
    return broken_.Measure(start, std::min(end, text_.size()));
}

void TextLayout::PrepareToDraw(UITextLayer* layer) {
    if (layer == nullptr) {
        return;
    }
    const std::u16string& text = layer->GetText();
    CollectParaInfo({text.begin(), text.end()}, *layer->GetPaint(),
                    static_cast<float>(layer->GetWidth()), static_cast<float>(layer->GetHeight()));
    layer->SetTextInfo(textInfo_);
}

float TextLayout::GetStartTop(const QORPaint& paint, float available, float textHeight) const {
    // A text that scrolls starts at the top, whatever its alignment: its box counts as no higher
    // than the text.
    const bool scrolls = scrollable_ && paint.IsMultipleLine();
    return ComputeStartTop(paint, scrolls ? textHeight : available, textHeight);
}

void TextLayout::CollectParaInfo(const std::wstring& text, const QORPaint& paint, float width,
                                 float height) {
    textInfo_.Clear();
    const std::wstring units = BrokenText::ToUnits(text);
    const float top = GetStartTop(paint, height, height_);
    if (!paint.IsMultipleLine() && paint.GetTruncationMode() != QORPaint::MARQUEE &&
        GetLineWidth(0) > width) {
        CollectSingleLine(units, paint, width, top);
    } else {
        CollectLines(units, paint, width, top);
    }
}

void TextLayout::CollectSingleLine(const std::wstring& text, const QORPaint& paint, float width,
                                   float top) {
    TextLine line;
    line.text = broken_.Ellipsize(text, /*offset=*/0, paint, width, rtl_);
    line.width = paint.MeasureText(line.text, rtl_);
    line.x = ComputeStartLeft(paint, width, line.width);
    line.top = top;
    line.y = top + GetDisplayBaseLine();
    textInfo_.AddLine(line);
}

void TextLayout::CollectLines(const std::wstring& text, const QORPaint& paint, float width,
                              float top) {
    for (size_t i = 0; i < visibleLines_; ++i) {
        TextLine line;
        line.text = broken_.GetShownText(text, i, paint, width, rtl_);
        const size_t lengthWithoutLineFeed =
            line.text.size() - (line.text.ends_with(L'\n') ? 1 : 0);
        line.width = paint.MeasureText(line.text.substr(0, lengthWithoutLineFeed), rtl_);
        line.x = ComputeStartLeft(paint, width, line.width);
        // A left-to-right line that is too wide shows its start, whatever its alignment. A
        // right-to-left line starts at its right end, so its left end may lie outside the box.
        if (line.x < 0 && !BidiUtils(line.text).IsTextDirectionRTL()) {
            line.x = 0;
        }
        line.top = top;
        line.y = top + GetDisplayBaseLine();
        // The text fades out where it is cut off: at the left of the first line, and at the right
        // of the last. Hosts expect a `leftOverflow` also for a text that begins above the box.
        if (i == 0 && (line.x < 0 || top < 0)) {
            line.leftOverflow = -line.x;
        }
        if (i + 1 == visibleLines_ && line.width > width) {
            line.rightOverflow = line.width - width + line.x;
        }
        textInfo_.AddLine(line);
        top += GetDisplayLineHeight() + GetDisplayLineSpacing();
    }
}

float TextLayout::GetDisplayWidth() const {
    if (textInfo_.GetLineCount() == 0) {
        LogDebug("TextLayout::GetDisplayWidth: text is empty or has not prepared to draw.");
        return 0;
    }
    return textInfo_.GetLines().front().width;
}

int TextLayout::GetLineBaseline(size_t line) const {
    return line < textInfo_.GetLineCount() ? TruncToInt(textInfo_.GetLines()[line].y) : -1;
}

}  // namespace KIVO::QOR
