// The style properties that every component has.
//
// A row that is OnlyWithoutHost is skipped for a component with a host object: that object takes
// the property itself.
#include <algorithm>

#include "qor/component/ui_relief.h"
#include "qor/layout/ui_dependent_layout_config.h"
#include "qor/layout/ui_directional_layout_config.h"
#include "qor/style/ui_style_properties.h"

namespace KIVO::QOR {

using Colors::RgbColor;
using std::u16string;
using UIStyles::UIStyle;
using UIStyles::UIStyleProperties;

namespace {

using Properties = UIStyleProperties<UIComponent>;
using enum UIDependentLayoutConfig::Property;

/// Calls `edit` with the component's layout configuration, and sets it again, which requests a
/// layout. If the configuration is not a `Config`, first replaces it by one.
template <typename Config, typename Edit>
void EditConfig(UIComponent& component, const Edit& edit) {
    if (Config* config = UIStyles::GetOrConvertLayoutConfig<Config>(&component)) {
        edit(*config);
        component.SetLayoutConfig(config);
    }
}

void SetMargins(UIComponent& component, int margin) {
    EditConfig<UIMarginLayoutConfig>(component, [&](UIMarginLayoutConfig& config) {
        config.SetMargins(margin, margin, margin, margin);
    });
}

template <int Sides::*SIDE>
void SetMargin(UIComponent& component, int margin) {
    EditConfig<UIMarginLayoutConfig>(component, [&](UIMarginLayoutConfig& config) {
        const RelativeSides& margins = config.GetMargins();
        Sides sides{margins.left, margins.top, margins.right, margins.bottom};
        sides.*SIDE = margin;
        config.SetMargins(sides.left, sides.top, sides.right, sides.bottom);
    });
}

enum RelativeSide { START, END };

template <RelativeSide SIDE>
void SetRelativeMargin(UIComponent& component, int margin) {
    EditConfig<UIMarginLayoutConfig>(component, [&](UIMarginLayoutConfig& config) {
        config.SetMarginsRelative(
            SIDE == START ? margin : config.GetMarginStart(), config.GetMargins().top,
            SIDE == END ? margin : config.GetMarginEnd(), config.GetMargins().bottom);
    });
}

void SetAlignment(UIComponent& component, int alignment) {
    EditConfig<UIDirectionalLayoutConfig>(component, [&](UIDirectionalLayoutConfig& config) {
        config.alignment = static_cast<uint64_t>(alignment);
    });
}

void SetWeight(UIComponent& component, float weight) {
    EditConfig<UIDirectionalLayoutConfig>(
        component, [&](UIDirectionalLayoutConfig& config) { config.weight = weight; });
}

void SetPaddings(UIComponent& component, int padding) {
    component.SetPadding(padding, padding, padding, padding);
}

template <int Sides::*SIDE>
void SetPaddingAt(UIComponent& component, int padding) {
    Sides sides{component.GetPaddingLeft(), component.GetPaddingTop(), component.GetPaddingRight(),
                component.GetPaddingBottom()};
    sides.*SIDE = padding;
    component.SetPadding(sides.left, sides.top, sides.right, sides.bottom);
}

template <RelativeSide SIDE>
void SetRelativePadding(UIComponent& component, int padding) {
    component.SetPaddingRelative(
        SIDE == START ? padding : component.GetPaddingStart(), component.GetPaddingTop(),
        SIDE == END ? padding : component.GetPaddingEnd(), component.GetPaddingBottom());
}

/// Returns a function that calls the setter `set` of the component's relief.
template <typename Value>
auto ReliefSetter(void (UIRelief::*set)(Value)) {
    return [set](UIComponent& component, Value value) { (component.GetRelief().*set)(value); };
}

/// Makes the row for a rule of the dependent layout. If the rule refers to a sibling, the row reads
/// the id of that sibling, otherwise a flag.
Properties::Property Rule(const char* name, UIDependentLayoutConfig::Property rule) {
    using Config = UIDependentLayoutConfig;
    const auto setRule = [rule](UIComponent& component, int value) {
        EditConfig<Config>(component, [&](Config& config) { config.AddRule(rule, value); });
    };
    const auto setFlag = [setRule](UIComponent& component, bool on) {
        setRule(component, on ? Config::RULE_TRUE : 0);
    };
    // These two lists contain exactly the rules that refer to a sibling.
    const bool refersToSibling = std::ranges::count(Config::RULES_HORIZONTAL, rule) != 0 ||
                                 std::ranges::count(Config::RULES_VERTICAL, rule) != 0;
    return Properties::OnlyWithoutHost(refersToSibling ? Properties::Row<int>(name, setRule)
                                                       : Properties::Row<bool>(name, setFlag));
}

}  // namespace

template <>
const UIStyleProperties<UIComponent>::Table UIStyleProperties<UIComponent>::attrMethodMap_ = {
    Row<int>("id", &UIComponent::SetId),
    Row<int>("position_x", &UIComponent::SetPositionX),
    Row<int>("position_y", &UIComponent::SetPositionY),
    OnlyWithoutHost(Row<int>("width", &UIComponent::SetWidth)),
    OnlyWithoutHost(Row<int>("height", &UIComponent::SetHeight)),
    OnlyWithoutHost(Row<int>("margin", SetMargins)),
    OnlyWithoutHost(Row<int>("left_margin", SetMargin<&Sides::left>)),
    OnlyWithoutHost(Row<int>("top_margin", SetMargin<&Sides::top>)),
    OnlyWithoutHost(Row<int>("right_margin", SetMargin<&Sides::right>)),
    OnlyWithoutHost(Row<int>("bottom_margin", SetMargin<&Sides::bottom>)),
    OnlyWithoutHost(Row<int>("start_margin", SetRelativeMargin<START>)),
    OnlyWithoutHost(Row<int>("end_margin", SetRelativeMargin<END>)),
    OnlyWithoutHost(Row<int>("layout_alignment", SetAlignment)),
    OnlyWithoutHost(Row<double>("weight", SetWeight)),
    OnlyWithoutHost(Row<Element*>("background_element", &UIComponent::SetBackground)),
    OnlyWithoutHost(Row<Element*>("foreground_element", &UIComponent::SetForeground)),
    Row<int>("min_width", &UIComponent::SetMinWidth),
    Row<int>("min_height", &UIComponent::SetMinHeight),
    OnlyWithoutHost(Row<int>("padding", SetPaddings)),
    OnlyWithoutHost(Row<int>("left_padding", SetPaddingAt<&Sides::left>)),
    OnlyWithoutHost(Row<int>("top_padding", SetPaddingAt<&Sides::top>)),
    OnlyWithoutHost(Row<int>("right_padding", SetPaddingAt<&Sides::right>)),
    OnlyWithoutHost(Row<int>("bottom_padding", SetPaddingAt<&Sides::bottom>)),
    OnlyWithoutHost(Row<int>("start_padding", SetRelativePadding<START>)),
    OnlyWithoutHost(Row<int>("end_padding", SetRelativePadding<END>)),
    Row<int>("focus_border_width", &UIComponent::SetFocusBorderWidth),
    Row<int>("focus_border_padding", &UIComponent::SetFocusBorderPadding),
    Row<bool>("enabled", &UIComponent::SetEnabled),
    Row<int>("visibility", &UIComponent::SetVisibility),
    Row<bool>("clickable", &UIComponent::SetClickable),
    Row<bool>("long_click_enabled", &UIComponent::SetLongClickable),
    Row<bool>("focusable_in_touch", &UIComponent::SetFocusableInTouchMode),
    Row<bool>("focus_border_enable", &UIComponent::SetFocusBorderEnable),
    Row<int>("focusable", &UIComponent::SetFocusable),
    Row<u16string>("component_description", &UIComponent::SetContentDescription),
    Row<int>("foreground_alignment", &UIComponent::SetForegroundGravity),
    Row<double>("alpha", &UIComponent::SetAlpha),
    Row<int>("pivot_x", &UIComponent::SetPivotX),
    Row<int>("pivot_y", &UIComponent::SetPivotY),
    Row<double>("rotate", &UIComponent::SetRotation),
    Row<bool>("sound_enable", &UIComponent::SetSoundEnable),
    Row<double>("scale_x", &UIComponent::SetScaleX),
    Row<double>("scale_y", &UIComponent::SetScaleY),
    Row<int>("translation_x", &UIComponent::SetTranslationX),
    Row<int>("translation_y", &UIComponent::SetTranslationY),
    Row<int>("translation_z", ReliefSetter(&UIRelief::SetTranslationZ)),
    Row<int>("altitude", ReliefSetter(&UIRelief::SetAltitude)),
    Row<int>("focus_border_radius", &UIComponent::SetFocusBorderRadius),
    Row<bool>("scrollbar_fading_enabled", &UIComponent::SetScrollbarFadingEnabled),
    Row<int>("scrollbar_fading_delay", &UIComponent::SetScrollbarFadingDelay),
    Row<int>("scrollbar_fading_duration", &UIComponent::SetScrollbarFadingDuration),
    Row<int>("scrollbar_thickness", &UIComponent::SetScrollbarThickness),
    Row<double>("scrollbar_start_angle", &UIComponent::SetScrollbarStartAngle),
    Row<double>("scrollbar_sweep_angle", &UIComponent::SetScrollbarSweepAngle),
    Row<RgbColor>("scrollbar_background_color", &UIComponent::SetScrollbarBackgroundColor),
    Row<RgbColor>("scrollbar_color", &UIComponent::SetScrollbarColor),
    Row<RgbColor>("shadow_color", ReliefSetter(&UIRelief::SetShadowColor)),
    Row<bool>("scrollbar_overlap_enabled", &UIComponent::SetScrollbarOverlapEnabled),
    Row<int>("layout_direction", &UIComponent::SetLayoutDirection),
    Rule("align_parent_left", ALIGN_PARENT_LEFT),
    Rule("align_parent_top", ALIGN_PARENT_TOP),
    Rule("align_parent_right", ALIGN_PARENT_RIGHT),
    Rule("align_parent_bottom", ALIGN_PARENT_BOTTOM),
    Rule("center_in_parent", CENTER_IN_PARENT),
    Rule("horizontal_center", HORIZONTAL_CENTER),
    Rule("vertical_center", VERTICAL_CENTER),
    Rule("align_parent_start", ALIGN_PARENT_START),
    Rule("align_parent_end", ALIGN_PARENT_END),
    Rule("left_of", LEFT_OF),
    Rule("right_of", RIGHT_OF),
    Rule("above", ABOVE),
    Rule("below", BELOW),
    Rule("align_baseline", ALIGN_BASELINE),
    Rule("align_left", ALIGN_LEFT),
    Rule("align_top", ALIGN_TOP),
    Rule("align_right", ALIGN_RIGHT),
    Rule("align_bottom", ALIGN_BOTTOM),
    Rule("start_of", START_OF),
    Rule("end_of", END_OF),
    Rule("align_start", ALIGN_START),
    Rule("align_end", ALIGN_END),
};

void UIComponent::ApplyStyle(std::shared_ptr<UIStyle> style) {
    UIStyleProperties<UIComponent>::ApplyTo(this, std::move(style));
}

}  // namespace KIVO::QOR
