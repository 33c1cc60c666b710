// The shadow, links, selection colour and filters of a text component.
#include <algorithm>

#include "qor/editing/input_filter.h"
#include "qor/label/ui_text.h"
#include "qor/text/rich/interactive_styles.h"
#include "qor/text/rich/rich_text.h"
#include "qor/text/selection.h"
#include "qor/text/ui_text_layer.h"

namespace KIVO::QOR {

// The shadow. -------------------------------------------------------------------------------------

void UIText::SetTextShadow(float dx, float dy, float radius, uint32_t color) {
    hasTextShadow_ = radius > 0;
    textLayer_->GetPaintRef().SetBlurDrawLooper({dx, dy, radius, color});
    textLayer_->UpdatePaint(/*relayout=*/false);
}

// A style sets one property of its shadow at a time. `textShadow_` collects these properties, and
// replaces the shadow that SetTextShadow has set.
void UIText::ApplyTextShadowFields() {
    SetTextShadow(textShadow_->dx, textShadow_->dy, textShadow_->radius,
                  textShadow_->color.AsArgbInt());
}

void UIText::SetTextShadowColor(const Colors::RgbColor& color) {
    textShadow_.Edit().color = color;
    ApplyTextShadowFields();
}

void UIText::SetTextShadowOffsetX(float dx) {
    textShadow_.Edit().dx = dx;
    ApplyTextShadowFields();
}

void UIText::SetTextShadowOffsetY(float dy) {
    textShadow_.Edit().dy = dy;
    ApplyTextShadowFields();
}

void UIText::SetTextShadowRadius(float radius) {
    textShadow_.Edit().radius = radius;
    ApplyTextShadowFields();
}

uint32_t UIText::GetTextShadowColor() const {
    return GetPaint()->GetBlurDrawLooper().color;
}

float UIText::GetTextShadowOffsetX() const {
    return GetPaint()->GetBlurDrawLooper().dx;
}

float UIText::GetTextShadowOffsetY() const {
    return GetPaint()->GetBlurDrawLooper().dy;
}

float UIText::GetTextShadowRadius() const {
    return GetPaint()->GetBlurDrawLooper().radius;
}

// Overlaps. ---------------------------------------------------------------------------------------

bool UIText::HasOverlaps() const {
    return GetBackground() != nullptr || isRichText_ || IsTextSelected() ||
           IsBoundaryFadeEffectEnabled() || hasTextShadow_;
}

// Links. ------------------------------------------------------------------------------------------

void UIText::SetHyperLinkColor(UIStateColor* colors) {
    ReplaceStateColor(hyperLinkStateColor_, colors);
}

void UIText::SetHyperLinkColor(uint32_t color) {
    // Unlike a list of colours, a single colour is ignored for a plain text: hosts may rely on it.
    if (isRichText_) {
        ReplaceStateColor(hyperLinkStateColor_, color);
    }
}

std::vector<UrlRichStyle*> UIText::GetUrls() const {
    RichText::RangedStyles links;
    if (richText_) {
        richText_->GetRangedRichStylesByTypeID(0, Length(), RichStyle::TypeID::URL, links);
    }
    std::vector<UrlRichStyle*> urls;
    for (const auto& link : links) {
        urls.push_back(static_cast<UrlRichStyle*>(link->style.Get()));
    }
    return urls;
}

// The selection's colour. -------------------------------------------------------------------------

void UIText::SetSelectionColor(Colors::RgbColor color) {
    GetSelection()->SetColor(color);
    if (IsTextSelected()) {
        GetSelection()->SetSelection(GetSelectionStart(), GetSelectionEnd());  // redraws it
    }
}

Colors::RgbColor UIText::GetSelectionColor() {
    return GetSelection()->GetColor();
}

// Filters. ----------------------------------------------------------------------------------------

void UIText::AddInputFilter(InputFilter* filter) {
    if (filter == nullptr) {
        return;
    }
    inputFilters_.Edit().emplace_back(filter);
    const std::u16string oldText = GetText();
    OnTextUpdateInternal();  // shows what the filters leave of the text
    if (GetText() == oldText) {
        return;
    }

    // First the editor, then the observers: an observer may change the text again.
    const auto oldLength = static_cast<uint32_t>(oldText.size());
    const auto length = static_cast<int>(Length());
    NotifyEditorOfTextChange(/*start=*/0, static_cast<int>(oldLength), length);
    if (IsTextSelectable()) {
        // The cursor stays behind what the filters have left of the text before it.
        const uint32_t cursor =
            std::min(GetFilteredLength(oldText.substr(0, GetCursorPosition())), Length());
        SetSelectText(cursor, cursor);
    }
    NotifyTextObservers(/*start=*/0, oldLength, length);
    SendBarrierfreeEventOnTextChange(oldText, length);
}

void UIText::ClearInputFilters() {
    inputFilters_.Reset();
    maxCharacters_ = NO_CHARACTER_LIMIT;
}

}  // namespace KIVO::QOR
