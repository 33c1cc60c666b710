// The style properties of the two lists.
#include "qor/style/ui_style_properties.h"
#include "qor/widget/data/ui_list_container.h"

namespace KIVO::QOR {

using Colors::RgbColor;
using UIStyles::UIStyle;
using UIStyles::UIStyleProperties;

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

}  // namespace KIVO::QOR
