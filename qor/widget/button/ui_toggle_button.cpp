#include "qor/widget/button/ui_toggle_button.h"

namespace KIVO::QOR {

namespace {

// The indicator has a fifth of the width and a tenth of the height of the content.
constexpr int INDICATORS_ACROSS = 5;
constexpr int INDICATORS_DOWN = 10;

}  // namespace

UIToggleButton::UIToggleButton() : UIOnOffButton(u"ON", u"OFF") {
    SetClassName("UIToggleButton");
}

void UIToggleButton::UpdateSublayerAttribute() {
    const int width = GetContentWidth() / INDICATORS_ACROSS;
    const int height = GetContentHeight() / INDICATORS_DOWN;
    PlaceLayer(*GetBoxLayer(),
               {(GetContentWidth() - width) / 2, GetContentHeight() - height, width, height});
}

}  // namespace KIVO::QOR
