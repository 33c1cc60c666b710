#pragma once

#include <memory>

#include "qor/element/ui_gravity.h"
#include "qor/layout/ui_stack_layout_config.h"

namespace KIVO::QOR {

/// Where a child stands in its box: at first in the centre.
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
