#include "qor/widget/progress/caption_layer.h"

#include "base/numbers.h"

namespace KIVO::QOR {

CaptionLayer::CaptionLayer(uint32_t textSize) {
    SetTextSize(textSize);
    SetTextAlignment(HORIZONTAL_CENTER | VERTICAL_CENTER);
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
    // Most captions stay empty, and each new recording of an empty one logs a warning.
    if (!text.empty() || GetTextInfo().GetLineCount() != 0) {
        textLayout_->PrepareToDraw(this);
    }
}

SizeT<int> CaptionLayer::GetLaidOutSize() const {
    if (!textLayout_) {
        return {};
    }
    return {TruncToInt(textLayout_->GetWidth()), TruncToInt(textLayout_->GetHeight())};
}

}  // namespace KIVO::QOR
