// The style properties of the checkable buttons, and of the tab.
//
// A row that is OnlyWithoutHost is skipped for a component with a host object: that object takes
// the property itself.
#include "qor/style/ui_style_properties.h"
#include "qor/widget/button/ui_checkbox.h"
#include "qor/widget/button/ui_radio_button.h"
#include "qor/widget/button/ui_switch.h"
#include "qor/widget/button/ui_toggle_button.h"
#include "qor/widget/scroll/ui_tab.h"

namespace KIVO::QOR {

using Colors::RgbColor;
using std::u16string;
using UIStyles::UIStyle;
using UIStyles::UIStyleProperties;

namespace {

/// Sets the element on the left, in both layout directions. Keeps the elements on the other sides.
void SetIcon(UITab& tab, Element* icon) {
    const std::vector<Element*> around = tab.GetAroundElements();  // left, top, right, bottom
    tab.SetAroundElements(icon, around[1], around[2], around[3]);
}

}  // namespace

template <>
const UIStyleProperties<UIAbsButton>::Table UIStyleProperties<UIAbsButton>::attrMethodMap_ = {
    Row<bool>("marked", &UIAbsButton::SetChecked),
    Row<RgbColor>("text_color_on", &UIAbsButton::SetTextColorOn),
    Row<RgbColor>("text_color_off", &UIAbsButton::SetTextColorOff),
};

void UIAbsButton::ApplyStyle(std::shared_ptr<UIStyle> style) {
    UIStyleProperties<UIAbsButton>::ApplyAfter<UIText>(this, style);
}

template <>
const UIStyleProperties<UICheckbox>::Table UIStyleProperties<UICheckbox>::attrMethodMap_ = {
    OnlyWithoutHost(Row<Element*>("check_element", &UICheckbox::SetButtonElement)),
};

void UICheckbox::ApplyStyle(std::shared_ptr<UIStyle> style) {
    UIStyleProperties<UICheckbox>::ApplyAfter<UIAbsButton>(this, style);
}

template <>
const UIStyleProperties<UIRadioButton>::Table UIStyleProperties<UIRadioButton>::attrMethodMap_ = {
    OnlyWithoutHost(Row<Element*>("check_element", &UIRadioButton::SetButtonElement)),
};

void UIRadioButton::ApplyStyle(std::shared_ptr<UIStyle> style) {
    UIStyleProperties<UIRadioButton>::ApplyAfter<UIAbsButton>(this, style);
}

template <>
const UIStyleProperties<UISwitch>::Table UIStyleProperties<UISwitch>::attrMethodMap_ = {
    Row<u16string>("text_state_on", &UISwitch::SetTextOn),
    Row<u16string>("text_state_off", &UISwitch::SetTextOff),
    OnlyWithoutHost(Row<Element*>("track_element", &UISwitch::SetTrackElement)),
    OnlyWithoutHost(Row<Element*>("thumb_element", &UISwitch::SetThumbElement)),
};

void UISwitch::ApplyStyle(std::shared_ptr<UIStyle> style) {
    UIStyleProperties<UISwitch>::ApplyAfter<UIAbsButton>(this, style);
}

template <>
const UIStyleProperties<UIToggleButton>::Table UIStyleProperties<UIToggleButton>::attrMethodMap_ = {
    Row<u16string>("text_state_on", &UIToggleButton::SetTextOn),
    Row<u16string>("text_state_off", &UIToggleButton::SetTextOff),
};

void UIToggleButton::ApplyStyle(std::shared_ptr<UIStyle> style) {
    UIStyleProperties<UIToggleButton>::ApplyAfter<UIAbsButton>(this, style);
}

template <>
const UIStyleProperties<UITab>::Table UIStyleProperties<UITab>::attrMethodMap_ = {
    Row<Element*>("tab_icon_element", SetIcon),
};

void UITab::ApplyStyle(std::shared_ptr<UIStyle> style) {
    UIStyleProperties<UITab>::ApplyAfter<UIText>(this, style);
}

}  // namespace KIVO::QOR
