// The style properties of the layouts. Applications use their names, which may differ from those of
// the setters: "alignment", for example, calls SetGravity.
#include "qor/layout/table/ui_table_layout.h"
#include "qor/layout/tresk/ui_tresk_layout.h"
#include "qor/layout/ui_dependent_layout.h"
#include "qor/layout/ui_directional_layout.h"
#include "qor/layout/ui_stack_layout.h"
#include "qor/style/ui_style_properties.h"

namespace KIVO::QOR {

using UIStyles::UIStyle;
using UIStyles::UIStyleProperties;

// Gives five layouts their style properties, with one constant table for each class. A row ties a
// property name to a setter and to the type in which the value is read. ApplyStyle of a layout
// passes the layout and the style to UIStyleProperties, which applies the rows in the order of the
// table, whatever the order in the style. The place of a row is therefore part of its behaviour
// where one setter depends on another. A name that no table of the class knows changes nothing.
template <>
const UIStyleProperties<UIDirectionalLayout>::Table
    UIStyleProperties<UIDirectionalLayout>::attrMethodMap_ = {
        Row<bool>("measure_with_largest_child",
                  &UIDirectionalLayout::SetMeasureWithLargestChildEnabled),
        Row<double>("total_weight", &UIDirectionalLayout::SetWeightSum),
        Row<int>("orientation", &UIDirectionalLayout::SetOrientation),
        Row<int>("alignment", &UIDirectionalLayout::SetGravity),
        Row<bool>("layout_baselined", &UIDirectionalLayout::SetLayoutBaselined),
};

// The template argument names the class whose properties are taken along and come first. Here
// these are the ones of every component, such as "width" or "margin", so the table above needs no
// rows for them.
void UIDirectionalLayout::ApplyStyle(std::shared_ptr<UIStyle> style) {
    UIStyleProperties<UIDirectionalLayout>::ApplyAfter<UIComponent>(this, style);
}

// This table holds what concerns the layout itself. The rules that place a child, such as
// "left_of" or "center_in_parent", are styled on the child and end up in its layout configuration.
template <>
const UIStyleProperties<UIDependentLayout>::Table
    UIStyleProperties<UIDependentLayout>::attrMethodMap_ = {
        Row<int>("alignment", &UIDependentLayout::SetGravity),
};

void UIDependentLayout::ApplyStyle(std::shared_ptr<UIStyle> style) {
    UIStyleProperties<UIDependentLayout>::ApplyAfter<UIComponent>(this, style);
}

// UIDatePicker and UITimePicker name this class in their own ApplyAfter, so a row added here takes
// effect on them too.
template <>
const UIStyleProperties<UIStackLayout>::Table UIStyleProperties<UIStackLayout>::attrMethodMap_ = {
    Row<bool>("measure_all_children", &UIStackLayout::SetMeasureAllChildren),
};

void UIStackLayout::ApplyStyle(std::shared_ptr<UIStyle> style) {
    UIStyleProperties<UIStackLayout>::ApplyAfter<UIComponent>(this, style);
}

template <>
const UIStyleProperties<UITableLayout>::Table UIStyleProperties<UITableLayout>::attrMethodMap_ = {
    Row<int>("alignment_type", &UITableLayout::SetAlignmentMode),
    Row<int>("column_count", &UITableLayout::SetColumnCount),
    Row<int>("row_count", &UITableLayout::SetRowCount),
    Row<int>("orientation", &UITableLayout::SetOrientation),
    Row<bool>("use_default_margins", &UITableLayout::SetUseDefaultMargins),
};

void UITableLayout::ApplyStyle(std::shared_ptr<UIStyle> style) {
    UIStyleProperties<UITableLayout>::ApplyAfter<UIComponent>(this, style);
}

// "max_equalize_margin" has to stay before "min_equalize_margin". If a style raises the range from
// 1..2 to 10..20, the maximum becomes 20 first, and the new minimum of 10 then fits. In the
// opposite order, 10 would meet the old maximum of 2.
template <>
const UIStyleProperties<UITreskLayout>::Table UIStyleProperties<UITreskLayout>::attrMethodMap_ = {
    Row<int>("orientation", &UITreskLayout::SetOrientation),
    Row<int>("alignment", &UITreskLayout::SetAlignment),
    Row<bool>("fold_enabled", &UITreskLayout::SetLayoutFoldEnabled),
    Row<int>("fold_direction", &UITreskLayout::SetFoldDirection),
    Row<int>("fold_alignment", &UITreskLayout::SetFoldAlignment),
    Row<bool>("horizontal_stretch_enabled", &UITreskLayout::SetLayoutHorizontalStretchEnabled),
    Row<bool>("vertical_stretch_enabled", &UITreskLayout::SetLayoutVerticalStretchEnabled),
    Row<bool>("scale_enabled", &UITreskLayout::SetLayoutScaleEnabled),
    Row<int>("max_width", &UITreskLayout::SetMaxWidth),
    Row<int>("max_height", &UITreskLayout::SetMaxHeight),
    Row<bool>("extend_enabled", &UITreskLayout::SetLayoutExtendEnabled),
    Row<bool>("extend_reveal_enabled", &UITreskLayout::SetLayoutExtendRevealEnabled),
    Row<int>("extend_min_margin", &UITreskLayout::SetLayoutMinExtendMargin),
    Row<int>("extend_default_margin", &UITreskLayout::SetLayoutDefaultExtendMargin),
    Row<int>("extend_reveal_length", &UITreskLayout::SetLayoutExtendRevealLength),
    Row<bool>("weight_enabled", &UITreskLayout::SetLayoutWeightEnabled),
    Row<bool>("hide_enabled", &UITreskLayout::SetLayoutHideEnabled),
    Row<bool>("equalize_enabled", &UITreskLayout::SetLayoutEqualizeEnabled),
    Row<int>("equalize_type", &UITreskLayout::SetEqualizeType),
    Row<int>("max_equalize_margin", &UITreskLayout::SetMaxEqualizeMargin),
    Row<int>("min_equalize_margin", &UITreskLayout::SetMinEqualizeMargin),
};

void UITreskLayout::ApplyStyle(std::shared_ptr<UIStyle> style) {
    UIStyleProperties<UITreskLayout>::ApplyAfter<UIComponent>(this, style);
}

}  // namespace KIVO::QOR
