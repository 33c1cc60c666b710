#pragma once

#include <cstdint>
#include <memory>

#include "qor/component/ui_margin_layout_config.h"

namespace KIVO::QOR {

/// What a child asks of a stack.
class UIStackLayoutConfig : public UIMarginLayoutConfig {
    QOR_TYPE(UIStackLayoutConfig, UIMarginLayoutConfig)

public:
    /// Counts as START and TOP.
    static constexpr int64_t NO_ALIGNMENT = -1;

    explicit UIStackLayoutConfig(int width = MATCH_CONTENT, int height = MATCH_CONTENT)
        : UIMarginLayoutConfig(width, height) {}

    std::unique_ptr<UILayoutConfig> clone() const override {
        return std::make_unique<UIStackLayoutConfig>(*this);
    }

    /// The child's gravity in the stack.
    int64_t alignment = NO_ALIGNMENT;
};

}  // namespace KIVO::QOR
