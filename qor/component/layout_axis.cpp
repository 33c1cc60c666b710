/*
 * Reads the sizes, margins and padding of a component along one axis. The vertical flag picks one
 * value of each horizontal and vertical pair. An axis holds nothing else, so each call asks the
 * component afresh.
 */
#include "qor/component/layout_axis.h"

#include "qor/component/ui_component.h"
#include "qor/component/ui_margin_layout_config.h"

namespace KIVO::QOR {

namespace {

AxisSides Pick(LayoutAxis axis, const Sides& sides) {
    return axis.Of(AxisSides{sides.left, sides.right}, AxisSides{sides.top, sides.bottom});
}

}  // namespace

// The component must have a layout configuration. The reference points into it, so a write changes
// the configuration itself.
int& LayoutAxis::ConfiguredSize(const UIComponent& component) const {
    UILayoutConfig& config = *component.GetLayoutConfig();
    return vertical_ ? config.height : config.width;
}

AxisSides LayoutAxis::Margins(const UIComponent& component) const {
    const auto* config = QorDynamicCast<UIMarginLayoutConfig>(component.GetLayoutConfig());
    return config != nullptr ? Pick(*this, config->GetMargins()) : AxisSides();
}

AxisSides LayoutAxis::Padding(const UIComponent& component) const {
    return Pick(*this, component.GetEffectivePadding());
}

int LayoutAxis::MeasuredSize(const UIComponent& component) const {
    return Of(component.GetMeasuredWidth(), component.GetMeasuredHeight());
}

int LayoutAxis::MeasuredSizeWithMargins(const UIComponent& component) const {
    // Both this addition and Sum saturate, so huge margins stop at the limit of int instead of
    // wrapping to a negative size.
    return SaturatingAdd(MeasuredSize(component), Margins(component).Sum());
}

int LayoutAxis::ContentSize(const UIComponent& component) const {
    // Calls only the getter of this axis, whereas `Of` would evaluate both.
    return vertical_ ? component.GetContentHeight() : component.GetContentWidth();
}

int LayoutAxis::SuggestedMinimum(const UIComponent& component) const {
    return vertical_ ? component.GetSuggestedMinimumHeight() : component.GetSuggestedMinimumWidth();
}

uint32_t LayoutAxis::ResolveSizeAndState(int size, uint32_t spec, uint32_t childState) const {
    // In `childState`, the state of the height lies MEASURED_HEIGHT_STATE_SHIFT bits below that of
    // the width. UIComponent::ResolveSizeAndState reads the upper bits.
    return UIComponent::ResolveSizeAndState(
        size, spec, Of(childState, childState << MEASURED_HEIGHT_STATE_SHIFT));
}

}  // namespace KIVO::QOR
