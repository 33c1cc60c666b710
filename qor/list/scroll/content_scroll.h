#pragma once

#include "qor/list/ui_list_component.h"
#include "qor/widget/data/ui_base_data_component.h"
#include "qor/widget/scroll/ui_scroll_view.h"

namespace KIVO::QOR {

/// How far a component shows its children before their frames. These move the frames themselves:
/// their scroll position only counts the way.
inline Vector2<int> ContentScrollOf(const UIComponent& component) {
    if (IsInstanceOf<UIListComponent>(&component) || IsInstanceOf<UIScrollView>(&component) ||
        IsInstanceOf<UIBaseDataComponent>(&component)) {
        return {};
    }
    return {component.GetScrollX(), component.GetScrollY()};
}

}  // namespace KIVO::QOR
