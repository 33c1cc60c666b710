#pragma once

#include "qor/list/ui_list_component.h"

namespace KIVO::QOR {

/// How far a component shows its children before their frames. A list moves the frames themselves:
/// its scroll position only counts the way.
inline Vector2<int> ContentScrollOf(const UIComponent& component) {
    if (IsInstanceOf<UIListComponent>(&component)) {
        return {};
    }
    return {component.GetScrollX(), component.GetScrollY()};
}

}  // namespace KIVO::QOR
