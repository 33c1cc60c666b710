#pragma once

#include "qor/component/ui_component.h"
#include "qor/element/element.h"

namespace KIVO::QOR {

/// Updates a component when an attribute of its background has changed.
class UIComponent::BackgroundChangedCallback : public Element::AttributesChangedCallback {
public:
    explicit BackgroundChangedCallback(UIComponent& owner) : owner_(owner) {}

    void OnAttributeChanged() override {
        owner_.SetElementBounds();  // updates the padding and the outline
        // The default border is needed only while the background does not show the focus itself.
        owner_.SwitchDefaultFocusBorder();
    }

private:
    UIComponent& owner_;
};

}  // namespace KIVO::QOR
