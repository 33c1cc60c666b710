#pragma once

#include "qor/component/ui_component.h"
#include "qor/element/element.h"

namespace KIVO::QOR {

/// Updates the padding, the outline and the default focus border of a component when its background
/// has changed.
class UIComponent::BackgroundChangedCallback : public Element::AttributesChangedCallback {
public:
    explicit BackgroundChangedCallback(UIComponent& owner) : owner_(owner) {}

    void OnAttributeChanged() override {
        owner_.SetElementBounds();
        owner_.SwitchDefaultFocusBorder();
    }

private:
    UIComponent& owner_;
};

}  // namespace KIVO::QOR
