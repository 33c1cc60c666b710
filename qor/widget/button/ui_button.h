#pragma once

#include <string>

#include "qor/label/ui_text.h"

namespace KIVO::QOR {

/// A text that is centred and clickable by default.
class UIButton : public UIText {
    QOR_TYPE(UIButton, UIText)

public:
    UIButton();

    std::string GetClassName() const override { return "UIButton"; }
    /// A tap is reported to the accessibility service even without a click callback.
    bool IsNeedCallback() const override { return false; }
};

}  // namespace KIVO::QOR
