/*
 * Sets up a button as centred text that can be clicked.
 */
#include "qor/widget/button/ui_button.h"

namespace KIVO::QOR {

UIButton::UIButton() {
    UIText::SetTextAlignment(ALIGN_HORIZONTAL_CENTER | ALIGN_VERTICAL_CENTER);
    SetClassName("UIButton");
    SetClickable(true);
}

}  // namespace KIVO::QOR
