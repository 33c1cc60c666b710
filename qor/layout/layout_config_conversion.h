// Functions for a layout manager whose children need configurations of a class `Config`. This class
// derives from UIMarginLayoutConfig, and has a constructor that takes a width and a height.
#pragma once

#include "qor/component/ui_component.h"
#include "qor/component/ui_margin_layout_config.h"

namespace KIVO::QOR {

/// Returns a copy of `config` as a `Config`. If it is of another class, only the size and the
/// margins are copied.
template <typename Config>
Config ConvertLayoutConfig(const UILayoutConfig& config) {
    if (const auto* sameClass = QorDynamicCast<Config>(&config)) {
        return *sameClass;
    }
    Config converted(config.width, config.height);
    if (const auto* withMargins = QorDynamicCast<UIMarginLayoutConfig>(&config)) {
        // The temporary copy drops the layout direction.
        static_cast<UIMarginLayoutConfig&>(converted) = UIMarginLayoutConfig(*withMargins);
    }
    return converted;
}

/// Implements VerifyLayoutConfig: sets `config` on the child, and converts it to `Config` first if
/// it is neither of that class nor of a derived one.
template <typename Config>
void VerifyLayoutConfigAs(UIComponent& child, const UILayoutConfig& config) {
    if (IsInstanceOf<Config>(&config)) {
        child.SetLayoutConfig(&config);
        return;
    }
    const Config converted = ConvertLayoutConfig<Config>(config);
    child.SetLayoutConfig(&converted);
}

/// Returns the child's configuration. If the child has got one of another class since
/// VerifyLayoutConfig, returns defaults. These do not have its size and margins: ask LayoutAxis for
/// them.
///
/// The reference is valid until a function of the child is called: callbacks of the child may
/// replace the configuration.
template <typename Config>
const Config& GetConfigOrDefaults(const UIComponent& child) {
    static const Config defaults(MATCH_CONTENT, MATCH_CONTENT);
    const Config* config = QorDynamicCast<Config>(child.GetLayoutConfig());
    return config != nullptr ? *config : defaults;
}

}  // namespace KIVO::QOR
