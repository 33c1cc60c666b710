#pragma once

#include <string>

#include "qor/widget/button/ui_box_button.h"

namespace KIVO::QOR {

/// A box beside a text. Each tap checks or unchecks it.
class UICheckbox : public UIBoxButton {
    QOR_TYPE(UICheckbox, UIBoxButton)

public:
    UICheckbox() { SetClassName("UICheckbox"); }

    std::string GetClassName() const override { return "UICheckbox"; }
    void ApplyStyle(std::shared_ptr<UIStyles::UIStyle> style) override;

    using UIText::SetTextColor;
    /// Copies the text colours for the checked and for the unchecked state. Where `colors` has
    /// none, the present colour stays. Null is ignored.
    void SetTextColor(UIStateColor* colors) override;

    /// Saves whether the checkbox is checked, unless `state` has an entry for that already.
    void OnSaveState(SaveStateMap& state) override;
    void OnRestoreState(const SaveStateMap& state) override;
};

}  // namespace KIVO::QOR
