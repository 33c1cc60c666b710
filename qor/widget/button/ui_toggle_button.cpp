#include "qor/widget/button/ui_toggle_button.h"

namespace KIVO::QOR {

namespace {

// The indicator has a fifth of the width and a tenth of the height of the content.
constexpr int WIDTH_DIVISOR = 5;
constexpr int HEIGHT_DIVISOR = 10;

}  // namespace

UIToggleButton::UIToggleButton() : UIOnOffButton(u"ON", u"OFF") {
    SetClassName("UIToggleButton");
}

void UIToggleButton::UpdateSublayerAttribute() {
    const int width = GetContentWidth() / WIDTH_DIVISOR;
    const int height = GetContentHeight() / HEIGHT_DIVISOR;
    UIElementLayer& indicator = *GetBoxLayer();
    PlaceLayer(indicator,
               {(GetContentWidth() - width) / 2, GetContentHeight() - height, width, height});
}

}  // namespace KIVO::QOR
