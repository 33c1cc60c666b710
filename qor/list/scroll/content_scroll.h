#pragma once

#include "qor/list/ui_list_component.h"
#include "qor/widget/data/ui_base_data_component.h"
#include "qor/widget/scroll/ui_scroll_view.h"

namespace KIVO::QOR {

/// Returns how far the scroll position of a component shifts its children away from their
/// rectangles. The shift is 0 for lists and scroll views, which move the rectangles themselves.
inline Vector2<int> ContentScrollOf(const UIComponent& component) {
    if (IsInstanceOf<UIListComponent>(&component) || IsInstanceOf<UIScrollView>(&component) ||
        IsInstanceOf<UIBaseDataComponent>(&component)) {
        return {};
    }
    return {component.GetScrollX(), component.GetScrollY()};
}

}  // namespace KIVO::QOR
