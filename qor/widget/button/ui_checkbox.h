#pragma once

#include <string>

#include "qor/widget/button/ui_box_button.h"

namespace KIVO::QOR {

/// A box beside a text, which each tap checks or unchecks.
class UICheckbox : public UIBoxButton {
    QOR_TYPE(UICheckbox, UIAbsButton)

public:
    UICheckbox() { SetClassName("UICheckbox"); }

    std::string GetClassName() const override { return "UICheckbox"; }
    void ApplyStyle(std::shared_ptr<UIStyles::UIStyle> style) override;

    using UIText::SetTextColor;
    /// Takes the colours on and off from the list, as far as it has them, and does not keep it.
    void SetTextColor(UIStateColor* colors) override;

    /// An entry that is there already stays.
    void OnSaveState(SaveStateMap& state) override;
    void OnRestoreState(const SaveStateMap& state) override;
};

}  // namespace KIVO::QOR
