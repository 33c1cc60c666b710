#include "qor/widget/button/ui_on_off_button.h"

#include <utility>

namespace KIVO::QOR {

UIOnOffButton::UIOnOffButton(std::u16string textOn, std::u16string textOff)
    : textOn_(std::move(textOn)), textOff_(std::move(textOff)) {
    SetText(textOff_);
}

void UIOnOffButton::SetTextOn(const std::u16string& text) {
    textOn_ = text;
    OnTextsChanged();
}

void UIOnOffButton::SetTextOff(const std::u16string& text) {
    textOff_ = text;
    OnTextsChanged();
}

void UIOnOffButton::OnTextsChanged() {
    Update(IsChecked());
    RequestLayout();  // the width of a switch also depends on the text that is not shown
}

void UIOnOffButton::Update(bool checked) {
    SetText(checked ? textOn_ : textOff_);
    UIAbsButton::Update(checked);
}

}  // namespace KIVO::QOR
