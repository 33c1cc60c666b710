#include "qor/component/ui_floating_layout_config.h"

#include "qor/component/ui_component_container.h"

namespace KIVO::QOR {

bool IsFloating(const UIComponent& child) {
    return IsInstanceOf<UIFloatingLayoutConfig>(child.GetLayoutConfig());
}

size_t CountFloatingChildren(const UIComponentContainer& container) {
    if (container.GetParent() != nullptr) {
        return 0;  // children float only over a root
    }
    // A root lists its floating children last, so the loop stops at the last of the others.
    const size_t all = container.GetChildCount();
    size_t others = all;
    while (others > 0 && IsFloating(*container.GetChildAt(others - 1))) {
        --others;
    }
    return all - others;
}

}  // namespace KIVO::QOR
