// The style properties of progress bars, sliders and the rating.
#include "qor/style/ui_style_properties.h"
#include "qor/widget/progress/ui_rating.h"
#include "qor/widget/progress/ui_round_progress_bar.h"

namespace KIVO::QOR {

using Colors::RgbColor;
using std::u16string;
using UIStyles::UIStyle;
using UIStyles::UIStyleProperties;

// Maps style names to the setters of progress bars, sliders and the rating. The tables build on
// each other: a round bar and a slider first take the rows of the progress bar, and then add their
// own few. Order matters in the first table. With a maximum of 100 and a style of "min" 120, "max"
// 200 and "progress" 150, the maximum grows first, then the minimum fits below it, and 150 falls
// between them. "divider_lines_enabled" precedes "divider_lines_number", because the bar creates
// its lines only while they are enabled.
template <>
const UIStyleProperties<UIProgressBar>::Table UIStyleProperties<UIProgressBar>::attrMethodMap_ = {
    Row<bool>("infinite", &UIProgressBar::SetIndeterminate),
    Row<int>("max", &UIProgressBar::SetMax),
    Row<int>("min", &UIProgressBar::SetMin),
    Row<int>("max_width", &UIProgressBar::SetMaxWidth),
    Row<int>("max_height", &UIProgressBar::SetMaxHeight),
    Row<int>("progress", &UIProgressBar::SetProgress),
    Row<int>("step", &UIProgressBar::SetStep),
    Row<int>("vice_progress", &UIProgressBar::SetSecondaryProgress),
    Row<Element*>("infinite_element", &UIProgressBar::SetIndeterminateElement),
    Row<Element*>("background_instruct_element", &UIProgressBar::SetBackElement),
    Row<Element*>("progress_element", &UIProgressBar::SetProgressElement),
    Row<Element*>("vice_progress_element", &UIProgressBar::SetSecondaryProgressElement),
    Row<u16string>("progress_hint_text", &UIProgressBar::SetHintText),
    Row<int>("progress_hint_text_size", &UIProgressBar::SetHintTextSize),
    Row<RgbColor>("progress_hint_text_color", &UIProgressBar::SetHintTextColor),
    Row<int>("progress_hint_text_alignment", &UIProgressBar::SetHintTextAlignment),
    Row<int>("orientation", &UIProgressBar::SetOrientation),
    Row<int>("progress_width", &UIProgressBar::SetProgressWidth),
    Row<RgbColor>("progress_color", &UIProgressBar::SetProgressColor),
    Row<bool>("divider_lines_enabled", &UIProgressBar::EnableDividerLines),
    Row<int>("divider_lines_number", &UIProgressBar::SetDividerLinesNumber),
};

void UIProgressBar::ApplyStyle(std::shared_ptr<UIStyle> style) {
    UIStyleProperties<UIProgressBar>::ApplyAfter<UIComponent>(this, style);
}

template <>
const UIStyleProperties<UIRoundProgressBar>::Table
    UIStyleProperties<UIRoundProgressBar>::attrMethodMap_ = {
        Row<double>("start_angle", &UIRoundProgressBar::SetStartAngle),
        Row<double>("max_angle", &UIRoundProgressBar::SetMaxAngle),
};

// Goes through UIProgressBar, which in turn goes through UIComponent. A round bar thus accepts the
// names of three tables.
void UIRoundProgressBar::ApplyStyle(std::shared_ptr<UIStyle> style) {
    UIStyleProperties<UIRoundProgressBar>::ApplyAfter<UIProgressBar>(this, style);
}

template <>
const UIStyleProperties<UIAbsSlider>::Table UIStyleProperties<UIAbsSlider>::attrMethodMap_ = {
    Row<Element*>("thumb_element", &UIAbsSlider::SetThumbElement),
};

// Sliders get "min", "max" and "progress" from the table of the progress bar, including its order.
// A change to that order therefore also affects sliders.
void UIAbsSlider::ApplyStyle(std::shared_ptr<UIStyle> style) {
    UIStyleProperties<UIAbsSlider>::ApplyAfter<UIProgressBar>(this, style);
}

// The number of items is set before the score. With "rating_items" 300 the count becomes 300 - 256
// = 44, and a "score" of 20 then lies within it.
template <>
const UIStyleProperties<UIRating>::Table UIStyleProperties<UIRating>::attrMethodMap_ = {
    // The setter takes a uint8_t, so only the low byte of the number counts.
    Row<int>("rating_items", &UIRating::SetStarsNum),
    // Despite its name, true makes the rating an indicator, which users can't change.
    Row<bool>("operable", &UIRating::SetIsIndicator),
    Row<double>("grain_size", &UIRating::SetStepSize),
    Row<double>("score", &UIRating::SetRating),
};

void UIRating::ApplyStyle(std::shared_ptr<UIStyle> style) {
    // A rating is a slider, but takes none of the properties of sliders and progress bars.
    UIStyleProperties<UIRating>::ApplyAfter<UIComponent>(this, style);
}

}  // namespace KIVO::QOR
