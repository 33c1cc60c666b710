#pragma once

#include <cstddef>
#include <memory>

#include "base/type_id.h"
#include "qor/component/ui_layout_config.h"
#include "qorcoreui_adapter/geometry/vector2.h"

namespace KIVO::QOR {

class UIComponent;
class UIComponentContainer;

/// For what floats over the children of a root, as handles and dragged things do: no layout manager
/// measures it, places it or makes room for it. It is as large as it asks, and stays where it is
/// put. A root lists such children behind all others.
class UIFloatingLayoutConfig : public UILayoutConfig {
    QOR_TYPE(UIFloatingLayoutConfig, UILayoutConfig)

public:
    using UILayoutConfig::UILayoutConfig;
    std::unique_ptr<UILayoutConfig> clone() const override {
        return std::make_unique<UIFloatingLayoutConfig>(*this);
    }
};

bool IsFloating(const UIComponent& child);
size_t CountFloatingChildren(const UIComponentContainer& container);

/// Removes the child's layers from the layer group that shows them. It may be that of another
/// component than the parent.
void TakeLayersOut(const UIComponent& child);

/// Converts a point of the screen to the coordinates in which the child's position counts.
Vector2<int> FromScreen(const UIComponent& child, const Vector2<int>& point);

}  // namespace KIVO::QOR
