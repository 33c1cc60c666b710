#pragma once

#include <memory>

#include "qor/element/ui_gravity.h"
#include "qor/layout/ui_stack_layout_config.h"

namespace KIVO::QOR {

/// The configuration for the children of an adaptive box layout. Its alignment tells where the
/// child is placed in its box: by default in the centre.
class UIAdaptiveBoxLayoutConfig : public UIStackLayoutConfig {
    QOR_TYPE(UIAdaptiveBoxLayoutConfig, UIStackLayoutConfig)

public:
    explicit UIAdaptiveBoxLayoutConfig(int width = MATCH_CONTENT, int height = MATCH_CONTENT)
        : UIStackLayoutConfig(width, height) {
        alignment = GRAVITY_CENTER;
    }

    std::unique_ptr<UILayoutConfig> clone() const override {
        return std::make_unique<UIAdaptiveBoxLayoutConfig>(*this);
    }
};

}  // namespace KIVO::QOR
