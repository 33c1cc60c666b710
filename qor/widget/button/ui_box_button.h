#pragma once

#include "qor/widget/button/ui_abs_button.h"

namespace KIVO::QOR {

/// The base class of checkbox and radio button, where the text leaves room for the box at its
/// start.
class UIBoxButton : public UIAbsButton {
public:
    int GetAdditivePaddingLeft() const override { return IsLayoutRtl() ? 0 : GetBoxSize(); }
    int GetAdditivePaddingRight() const override { return IsLayoutRtl() ? GetBoxSize() : 0; }

protected:
    UIBoxButton() = default;
};

}  // namespace KIVO::QOR
