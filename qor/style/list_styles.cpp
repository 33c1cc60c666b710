// The style properties of the two lists.
#include "base/logger.h"
#include "qor/list/ui_list_component.h"
#include "qor/style/ui_style_properties.h"
#include "qor/widget/data/ui_list_container.h"

namespace KIVO::QOR {

using Colors::RgbColor;
using UIStyles::UIStyle;
using UIStyles::UIStyleProperties;

// Ties style names to the setters of two list classes, which share some names but treat them
// differently. A new "orientation" reaches the layout manager that a UIListContainer already has,
// and makes the container start again from its first item. A UIListComponent just keeps such a
// value until a manager is set. Both classes take the common component properties along through
// ApplyAfter.
template <>
const UIStyleProperties<UIListContainer>::Table UIStyleProperties<UIListContainer>::attrMethodMap_ =
    {
        Row<bool>("rebound_effect", &UIListContainer::SetReboundEffect),
        Row<RgbColor>("shader_color", &UIListContainer::SetShaderColor),
        Row<int>("orientation", &UIListContainer::SetOrientation),
        Row<Element*>("boundary", &UIListContainer::SetBoundary),
        Row<bool>("footer_boundary_switch", &UIListContainer::SetFooterBoundarySwitch),
        Row<bool>("header_boundary_switch", &UIListContainer::SetHeaderBoundarySwitch),
        Row<bool>("boundary_switch", &UIListContainer::SetBoundarySwitch),
        Row<RgbColor>("boundary_color", &UIListContainer::SetBoundaryColor),
        Row<int>("boundary_thickness", &UIListContainer::SetBoundaryThickness),
};

void UIListContainer::ApplyStyle(std::shared_ptr<UIStyle> style) {
    UIStyleProperties<UIListContainer>::ApplyAfter<UIComponent>(this, style);
}

/// The first four rows affect only a layout manager that is set later.
template <>
const UIStyleProperties<UIListComponent>::Table UIStyleProperties<UIListComponent>::attrMethodMap_ =
    {
        Row<int>("orientation", &UIListComponent::SetOrientation),
        Row<bool>("reverse_layout", &UIListComponent::SetReverseLayout),
        Row<bool>("load_from_end", &UIListComponent::SetLoadFromEnd),
        Row<int>("lane_count", &UIListComponent::SetLaneCount),
        Row<bool>("rebound_effect", &UIListComponent::SetReboundEffect),
};

// The message is written before any row is applied, and so appears even for an empty style. With
// `__func__` it reads "UIListComponent:ApplyStyle ", which a test looks for.
void UIListComponent::ApplyStyle(std::shared_ptr<UIStyle> style) {
    LogInfo("UIListComponent:%s ", __func__);
    UIStyleProperties<UIListComponent>::ApplyAfter<UIComponent>(this, style);
}

}  // namespace KIVO::QOR
