#include "qor/widget/progress/caption_layer.h"

#include "base/numbers.h"

namespace KIVO::QOR {

namespace {

/// Most captions stay empty, and a text layer without any line warns each time it is recorded.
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

void CaptionLayer::LayOut(const RectT<int>& rect, bool rtl) {
    SetRect(rect);
    const std::wstring text(GetText().begin(), GetText().end());
    const auto width = static_cast<float>(rect.width);
    const bool fontPadding = GetFontPaddingStrategy() != FontPaddingStrategy::NONE;
    if (textLayout_) {
        textLayout_->Build(text, *GetPaint(), width, rtl, fontPadding);
    } else {
        textLayout_.emplace(text, *GetPaint(), width, rtl, fontPadding);
    }
    if (!text.empty()) {
        textLayout_->PrepareToDraw(this);
    } else if (GetTextInfo().GetLineCount() != 1 || !GetTextInfo().GetLine(0).text.empty()) {
        SetTextInfo(BlankLine());
    }
}

SizeT<int> CaptionLayer::GetLaidOutSize() const {
    if (!textLayout_) {
        return {};
    }
    return {TruncToInt(textLayout_->GetWidth()), TruncToInt(textLayout_->GetHeight())};
}

}  // namespace KIVO::QOR
