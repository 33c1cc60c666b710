// The style properties of clock, tick timer and the pickers.
//
// A row that is OnlyWithoutHost is skipped for a component with a host object: that object takes
// the property itself.
#include "qor/style/ui_style_properties.h"
#include "qor/widget/clock/ui_clock.h"
#include "qor/widget/clock/ui_tick_timer.h"
#include "qor/widget/picker/ui_date_picker.h"
#include "qor/widget/picker/ui_time_picker.h"

namespace KIVO::QOR {

using Colors::RgbColor;
using std::u16string;
using UIStyles::UIStyle;
using UIStyles::UIStyleProperties;

namespace {

// Connects style names to the setters of a clock, a tick timer and three pickers. Most rows call a
// setter directly. Where a setter needs more than the one value of a property, a row calls one of
// the helper functions below, which reads the remaining argument from the picker at that moment.
// Such a row therefore depends on the rows before it, and the order of a table must be kept. LINE
// selects at compile time which of the two arguments a helper replaces.
enum Line { TOP, BOTTOM };

/// Sets the line above or below the selected item, and keeps the other one.
template <Line LINE>
void SetWheelLine(UIPicker& picker, Element* line) {
    // The setter takes both lines at once. For TOP the call becomes (line, current bottom line),
    // so a style that names just "top_line_element" leaves the bottom as it was. A null line
    // clears its own side and not the other.
    picker.SetDisplayedLinesElements(LINE == TOP ? line : picker.GetDisplayedTopElement(),
                                     LINE == BOTTOM ? line : picker.GetDisplayedBottomElement());
}

/// Like SetWheelLine, for a date or time picker.
template <Line LINE>
void SetLine(UIMultiPicker& picker, Element* line) {
    // The getters have other names here than in UIPicker, which is why a second template is
    // needed. Its parameter is UIMultiPicker, so the tables of the date picker and the time picker
    // can share it.
    picker.SetDisplayedLinesElements(LINE == TOP ? line : picker.GetTopLineElement(),
                                     LINE == BOTTOM ? line : picker.GetBottomLineElement());
}

/// Fixes or frees a wheel. `POSITION` returns where it is in the current date order.
template <int (UIDatePicker::*POSITION)() const>
void SetFixed(UIDatePicker& picker, bool fixed) {
    // The position is looked up when the row is applied, not when the table is built. For
    // "year_fixed" it is 0 in the order YMD and 2 in DMY. If the date order changed after this
    // call, the wheel at the old position would stay fixed, whatever it shows by then.
    picker.SetPickerFixed(fixed, std::invoke(POSITION, picker));
}

// The style holds a plain int, which does not convert to the enumeration by itself. The cast is
// the reason why the row "am_pm_order" calls a function and not the setter.
void SetAmPmOrder(UITimePicker& picker, int order) {
    picker.SetAmPmOrder(static_cast<UITimePicker::AmPmOrder>(order));
}

}  // namespace

template <>
const UIStyleProperties<UIClock>::Table UIStyleProperties<UIClock>::attrMethodMap_ = {
    Row<u16string>("mode_12_hour", &UIClock::SetFormat12Hour),
    Row<u16string>("mode_24_hour", &UIClock::SetFormat24Hour),
    Row<long long>("time", &UIClock::SetTime),
    Row<u16string>("time_zone", &UIClock::SetTimeZone),
};

// A clock is styled as a text first, so properties such as "text_font" work on it without rows in
// the table above. The tick timer below does the same.
void UIClock::ApplyStyle(std::shared_ptr<UIStyle> style) {
    UIStyleProperties<UIClock>::ApplyAfter<UIText>(this, style);
}

template <>
const UIStyleProperties<UITickTimer>::Table UIStyleProperties<UITickTimer>::attrMethodMap_ = {
    Row<u16string>("format", &UITickTimer::SetFormat),
    Row<bool>("count_down", &UITickTimer::SetCountDown),
};

void UITickTimer::ApplyStyle(std::shared_ptr<UIStyle> style) {
    UIStyleProperties<UITickTimer>::ApplyAfter<UIText>(this, style);
}

// The limits come before "value", so a value is set within the new range and not the old one.
// "wheel_mode_enabled" comes before "selector_item_num", and is thus judged by the number of rows
// that the picker had before the style. Moving one of these rows changes what the same style does.
template <>
const UIStyleProperties<UIPicker>::Table UIStyleProperties<UIPicker>::attrMethodMap_ = {
    Row<int>("element_padding", &UIPicker::SetCompoundElementsPadding),
    Row<int>("max_value", &UIPicker::SetMaxValue),
    Row<int>("min_value", &UIPicker::SetMinValue),
    Row<int>("value", &UIPicker::SetValue),
    Row<bool>("wheel_mode_enabled", &UIPicker::SetWrapSelectorWheel),
    Row<int>("selector_item_num", &UIPicker::SetSelectorWheelItemNum),
    Row<int>("normal_text_size", &UIPicker::SetNormalTextSize),
    Row<int>("selected_text_size", &UIPicker::SetSelectedTextSize),
    Row<RgbColor>("normal_text_color", &UIPicker::SetNormalTextColor),
    Row<RgbColor>("selected_text_color", &UIPicker::SetSelectedTextColor),
    Row<Element*>("selected_text_background", &UIPicker::SetSelectedTextBackground),
    Row<double>("selected_normal_text_margin_ratio", &UIPicker::SetSelectedNormalTextMarginRatio),
    Row<RgbColor>("shader_color", &UIPicker::SetShaderColor),
    OnlyWithoutHost(Row<Element*>("top_line_element", SetWheelLine<TOP>)),
    OnlyWithoutHost(Row<Element*>("bottom_line_element", SetWheelLine<BOTTOM>)),
};

void UIPicker::ApplyStyle(std::shared_ptr<UIStyle> style) {
    UIStyleProperties<UIPicker>::ApplyAfter<UIComponent>(this, style);
}

// "date_order" must stay ahead of the three rows that fix a wheel, because SetFixed asks for the
// position in the order that is valid at that moment.
template <>
const UIStyleProperties<UIDatePicker>::Table UIStyleProperties<UIDatePicker>::attrMethodMap_ = {
    Row<int>("date_order", &UIDatePicker::SetDateOrder),
    Row<bool>("day_fixed", SetFixed<&UIDatePicker::GetDayPosition>),
    Row<bool>("month_fixed", SetFixed<&UIDatePicker::GetMonthPosition>),
    Row<bool>("year_fixed", SetFixed<&UIDatePicker::GetYearPosition>),
    Row<long long>("max_date", &UIDatePicker::SetMaxDate),
    Row<long long>("min_date", &UIDatePicker::SetMinDate),
    Row<int>("text_size", &UIDatePicker::SetTextSize),
    Row<int>("normal_text_size", &UIDatePicker::SetNormalTextSize),
    Row<int>("selected_text_size", &UIDatePicker::SetSelectedTextSize),
    Row<RgbColor>("normal_text_color", &UIDatePicker::SetNormalTextColor),
    Row<RgbColor>("selected_text_color", &UIDatePicker::SetSelectedTextColor),
    Row<RgbColor>("operated_text_color", &UIDatePicker::SetOperatedTextColor),
    Row<Element*>("selected_text_background", &UIDatePicker::SetSelectedTextBackground),
    Row<Element*>("operated_text_background", &UIDatePicker::SetOperatedTextBackground),
    Row<double>("selected_normal_text_margin_ratio",
                &UIDatePicker::SetSelectedNormalTextMarginRatio),
    Row<RgbColor>("shader_color", &UIDatePicker::SetShaderColor),
    // These two rows also apply to a picker with a host object. Unlike the host classes of the
    // other two pickers, DatePicker does not take these properties from the style itself.
    Row<Element*>("top_line_element", SetLine<TOP>),
    Row<Element*>("bottom_line_element", SetLine<BOTTOM>),
    Row<bool>("wheel_mode_enabled", &UIDatePicker::SetWrapSelectorWheel),
    Row<int>("selector_item_num", &UIDatePicker::SetSelectorWheelItemNum),
};

// The class taken along is UIStackLayout, not UIMultiPicker. Properties that date and time pickers
// have in common are therefore listed in both tables, and a new one needs a row in each.
void UIDatePicker::ApplyStyle(std::shared_ptr<UIStyle> style) {
    UIStyleProperties<UIDatePicker>::ApplyAfter<UIStackLayout>(this, style);
}

// "mode_24_hour" is a bool here, but a format string for UIClock. One style can't serve both with
// this name: a value of the wrong type sets the default value of the type that the row reads.
template <>
const UIStyleProperties<UITimePicker>::Table UIStyleProperties<UITimePicker>::attrMethodMap_ = {
    Row<bool>("mode_24_hour", &UITimePicker::Set24Hour),
    Row<int>("hour", &UITimePicker::SetHour),
    Row<int>("minute", &UITimePicker::SetMinute),
    Row<int>("second", &UITimePicker::SetSecond),
    Row<u16string>("text_am", &UITimePicker::SetAmString),
    Row<u16string>("text_pm", &UITimePicker::SetPmString),
    Row<bool>("wheel_mode_enabled", &UITimePicker::SetWrapSelectorWheel),
    Row<int>("selector_item_num", &UITimePicker::SetSelectorWheelItemNum),
    Row<int>("normal_text_size", &UITimePicker::SetNormalTextSize),
    Row<int>("selected_text_size", &UITimePicker::SetSelectedTextSize),
    Row<RgbColor>("normal_text_color", &UITimePicker::SetNormalTextColor),
    Row<RgbColor>("selected_text_color", &UITimePicker::SetSelectedTextColor),
    Row<RgbColor>("operated_text_color", &UITimePicker::SetOperatedTextColor),
    Row<Element*>("selected_text_background", &UITimePicker::SetSelectedTextBackground),
    Row<Element*>("operated_text_background", &UITimePicker::SetOperatedTextBackground),
    Row<double>("selected_normal_text_margin_ratio",
                &UITimePicker::SetSelectedNormalTextMarginRatio),
    Row<RgbColor>("shader_color", &UITimePicker::SetShaderColor),
    OnlyWithoutHost(Row<Element*>("top_line_element", SetLine<TOP>)),
    OnlyWithoutHost(Row<Element*>("bottom_line_element", SetLine<BOTTOM>)),
    Row<int>("am_pm_order", SetAmPmOrder),
};

void UITimePicker::ApplyStyle(std::shared_ptr<UIStyle> style) {
    UIStyleProperties<UITimePicker>::ApplyAfter<UIStackLayout>(this, style);
}

}  // namespace KIVO::QOR
