// Between the kinds of layout configuration. A `Config` derives from UIMarginLayoutConfig and is
// made from a width and a height.
#pragma once

#include "qor/component/ui_component.h"
#include "qor/component/ui_margin_layout_config.h"

namespace KIVO::QOR {

/// A copy of a `Config`. Of any other kind the size and the margins are kept.
template <typename Config>
Config ConvertLayoutConfig(const UILayoutConfig& config) {
    if (const auto* own = QorDynamicCast<Config>(&config)) {
        return *own;
    }
    Config converted(config.width, config.height);
    if (const auto* withMargins = QorDynamicCast<UIMarginLayoutConfig>(&config)) {
        static_cast<UIMarginLayoutConfig&>(converted) = UIMarginLayoutConfig(*withMargins);
    }
    return converted;
}

/// The body of a VerifyLayoutConfig. A configuration of a class below `Config` keeps its class.
template <typename Config>
void VerifyLayoutConfigAs(UIComponent& child, const UILayoutConfig& config) {
    if (IsInstanceOf<Config>(&config)) {
        child.SetLayoutConfig(&config);
        return;
    }
    const Config converted = ConvertLayoutConfig<Config>(config);
    child.SetLayoutConfig(&converted);
}

/// For reading the fields that `Config` adds. A child may have been given another kind since it was
/// verified: then they have their defaults. Size and margins are read through LayoutAxis.
///
/// Good until the child is next called: its callbacks may replace the configuration.
template <typename Config>
const Config& OwnFieldsOf(const UIComponent& child) {
    static const Config defaults(MATCH_CONTENT, MATCH_CONTENT);
    const Config* config = QorDynamicCast<Config>(child.GetLayoutConfig());
    return config != nullptr ? *config : defaults;
}

}  // namespace KIVO::QOR
