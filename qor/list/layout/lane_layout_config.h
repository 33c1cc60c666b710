#pragma once

#include "qor/component/layout_axis.h"
#include "qor/list/recycle/ui_list_layout_config.h"

namespace KIVO::QOR {

/// Makes sure that the child has a layout configuration of the class `Config`, which belongs to a
/// layout manager with lanes. If the child has another one, replaces it:
///
/// - of a UIListLayoutConfig, everything is kept;
/// - of a UIMarginLayoutConfig, the size and the margins are kept;
/// - of any other one, nothing is kept. The child then fills its lane, and its length along `axis`
///   is that of its content.
template <typename Config>
void VerifyLaneLayoutConfig(UIComponent& child, LayoutAxis axis) {
    const UILayoutConfig* previous = child.GetLayoutConfig();
    if (IsInstanceOf<Config>(previous)) {
        return;
    }
    const auto* item = QorDynamicCast<UIListLayoutConfig>(previous);
    const auto* margins = QorDynamicCast<UIMarginLayoutConfig>(previous);
    const Vector2<int> size = axis.Join<int>(MATCH_CONTENT, MATCH_PARENT);
    const Config config = item != nullptr      ? Config(*item)
                          : margins != nullptr ? Config(*margins)
                                               : Config(size.x, size.y);
    child.SetLayoutConfig(&config);
}

}  // namespace KIVO::QOR
