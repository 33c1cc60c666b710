#pragma once

#include "qor/widget/button/ui_on_off_button.h"

namespace KIVO::QOR {

/// A button with a text for each state, by default "ON" and "OFF", and an indicator below it.
///
/// Log messages call it "UIToggleButton". GetClassName, which accessibility services get, returns
/// the name of the base class: callers rely on it.
class UIToggleButton : public UIOnOffButton {
    QOR_TYPE(UIToggleButton, UIOnOffButton)

public:
    UIToggleButton();

    void ApplyStyle(std::shared_ptr<UIStyles::UIStyle> style) override;

    /// Places the indicator in the middle of the lower edge of the content.
    void UpdateSublayerAttribute() override;
};

}  // namespace KIVO::QOR
