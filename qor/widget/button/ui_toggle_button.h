#pragma once

#include "qor/widget/button/ui_on_off_button.h"

namespace KIVO::QOR {

/// A button whose text tells its state, at first "ON" and "OFF", over an indicator. GetClassName
/// returns that of its base.
class UIToggleButton : public UIOnOffButton {
    QOR_TYPE(UIToggleButton, UIAbsButton)

public:
    UIToggleButton();

    void ApplyStyle(std::shared_ptr<UIStyles::UIStyle> style) override;

    /// The indicator lies centred at the bottom of the content.
    void UpdateSublayerAttribute() override;
};

}  // namespace KIVO::QOR
