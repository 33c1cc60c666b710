#pragma once

#include "qor/component/layout_axis.h"
#include "qor/list/recycle/ui_list_layout_config.h"

namespace KIVO::QOR {

/// Gives the child a `Config`, a list configuration of a manager with lanes, unless it has one. All
/// is kept of a list configuration, and size and margins of a margin configuration. Any other child
/// fills its lane, and is as long along `axis` as its content.
template <typename Config>
void VerifyLaneLayoutConfig(UIComponent& child, LayoutAxis axis) {
    const UILayoutConfig* old = child.GetLayoutConfig();
    if (IsInstanceOf<Config>(old)) {
        return;
    }
    const auto* item = QorDynamicCast<UIListLayoutConfig>(old);
    const auto* margins = QorDynamicCast<UIMarginLayoutConfig>(old);
    const Vector2<int> size = axis.Join<int>(MATCH_CONTENT, MATCH_PARENT);
    const Config config = item != nullptr      ? Config(*item)
                          : margins != nullptr ? Config(*margins)
                                               : Config(size.x, size.y);
    child.SetLayoutConfig(&config);
}

}  // namespace KIVO::QOR
