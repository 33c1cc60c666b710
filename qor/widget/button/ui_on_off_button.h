#pragma once

#include <string>

#include "qor/widget/button/ui_abs_button.h"

namespace KIVO::QOR {

/// The base class of toggle button and switch, which show a text of their own for each state.
class UIOnOffButton : public UIAbsButton {
public:
    void SetTextOn(const std::u16string& text);
    void SetTextOff(const std::u16string& text);
    const std::u16string& GetTextOn() const { return textOn_; }
    const std::u16string& GetTextOff() const { return textOff_; }

    /// Ignores the button element: a toggle button shows it below the text, and a switch measures
    /// it separately.
    int GetCompoundElementStartHeight() const override { return GetAroundElementStartHeight(); }
    /// Shows the text and the text colour of the state.
    void Update(bool checked) override;

protected:
    UIOnOffButton(std::u16string textOn, std::u16string textOff);

private:
    void OnTextsChanged();

    std::u16string textOn_;
    std::u16string textOff_;
};

}  // namespace KIVO::QOR
