#include "qor/widget/progress/caption_layer.h"

#include "base/numbers.h"

namespace KIVO::QOR {

namespace {

/// Returns an empty text that has a line. A text layer without any line logs a warning each time it
/// is recorded, and most captions are empty.
TextInfo BlankLine() {
    TextInfo info;
    info.AddLine({});
    return info;
}

}  // namespace

CaptionLayer::CaptionLayer(uint32_t textSize) {
    SetTextSize(textSize);
    SetTextAlignment(HORIZONTAL_CENTER | VERTICAL_CENTER);
    SetTextInfo(BlankLine());
}

TextLayout& CaptionLayer::Build(bool rtl) {
    const std::wstring text(GetText().begin(), GetText().end());
    const auto width = static_cast<float>(GetWidth());
    const bool fontPadding = GetFontPaddingStrategy() != FontPaddingStrategy::NONE;
    if (textLayout_) {
        textLayout_->Build(text, *GetPaint(), width, rtl, fontPadding);
    } else {
        textLayout_.emplace(text, *GetPaint(), width, rtl, fontPadding);
    }
    return *textLayout_;
}

void CaptionLayer::LayOut(const RectT<int>& rect, bool rtl) {
    SetRect(rect);
    TextLayout& layout = Build(rtl);
    if (!GetText().empty()) {
        layout.PrepareToDraw(this);
        return;
    }
    const bool isBlank = GetTextInfo().GetLineCount() == 1 && GetTextInfo().GetLine(0).text.empty();
    if (!isBlank) {  // each call of SetTextInfo causes a redraw
        SetTextInfo(BlankLine());
    }
}

SizeT<int> CaptionLayer::MeasureText(bool rtl) {
    const TextLayout& layout = Build(rtl);
    return {TruncToInt(layout.GetWidth()), TruncToInt(layout.GetHeight())};
}

}  // namespace KIVO::QOR
