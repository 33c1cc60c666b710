#pragma once

#include <cstddef>
#include <memory>

#include "base/type_id.h"
#include "qor/component/ui_layout_config.h"

namespace KIVO::QOR {

class UIComponent;
class UIComponentContainer;

/// The configuration of a child that floats over the other children of a root, such as a bubble of
/// a text or the shadow of a drag. No layout manager measures it, places it or leaves space for it:
/// it has the size that it asks for, and stays at its position. A root lists its floating children
/// after all others.
class UIFloatingLayoutConfig : public UILayoutConfig {
    QOR_TYPE(UIFloatingLayoutConfig, UILayoutConfig)

public:
    using UILayoutConfig::UILayoutConfig;
    std::unique_ptr<UILayoutConfig> clone() const override {
        return std::make_unique<UIFloatingLayoutConfig>(*this);
    }
};

/// Returns whether the child has a UIFloatingLayoutConfig.
bool IsFloating(const UIComponent& child);
/// Returns 0 for a container with a parent, as children float only over a root.
size_t CountFloatingChildren(const UIComponentContainer& container);

}  // namespace KIVO::QOR
