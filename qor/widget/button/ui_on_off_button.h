#pragma once

#include <string>

#include "qor/widget/button/ui_abs_button.h"

namespace KIVO::QOR {

/// What toggle button and switch share: a text for each state. It has no type id of its own.
class UIOnOffButton : public UIAbsButton {
public:
    void SetTextOn(const std::u16string& text);
    void SetTextOff(const std::u16string& text);
    const std::u16string& GetTextOn() const { return textOn_; }
    const std::u16string& GetTextOff() const { return textOff_; }

    /// The button element stands beneath the text, or is measured apart from it.
    int GetCompoundElementStartHeight() const override { return GetAroundElementStartHeight(); }
    /// Shows text and colour of the state.
    void Update(bool checked) override;

protected:
    UIOnOffButton(std::u16string textOn, std::u16string textOff);

private:
    void OnTextsChanged();

    std::u16string textOn_;
    std::u16string textOff_;
};

}  // namespace KIVO::QOR
