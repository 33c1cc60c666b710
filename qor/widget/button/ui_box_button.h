#pragma once

#include "qor/widget/button/ui_abs_button.h"

namespace KIVO::QOR {

/// What check box and radio button share: the text makes room for the box at its start. It has no
/// type id of its own.
class UIBoxButton : public UIAbsButton {
public:
    int GetAdditivePaddingLeft() const override { return IsLayoutRtl() ? 0 : GetBoxSize(); }
    int GetAdditivePaddingRight() const override { return IsLayoutRtl() ? GetBoxSize() : 0; }

protected:
    UIBoxButton() = default;
};

}  // namespace KIVO::QOR
