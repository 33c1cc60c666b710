#pragma once

#include <string>

#include "qor/widget/button/ui_box_button.h"

namespace KIVO::QOR {

/// One of the choices in a UIRadioContainer. A tap checks the button, but never unchecks it.
class UIRadioButton : public UIBoxButton {
    QOR_TYPE(UIRadioButton, UIBoxButton)

public:
    UIRadioButton() { SetClassName("UIRadioButton"); }

    std::string GetClassName() const override { return "UIRadioButton"; }
    void ApplyStyle(std::shared_ptr<UIStyles::UIStyle> style) override;
    void Toggle() override { SetChecked(true); }
};

}  // namespace KIVO::QOR
