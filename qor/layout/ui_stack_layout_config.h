#pragma once

#include <cstdint>
#include <memory>

#include "qor/component/ui_margin_layout_config.h"

namespace KIVO::QOR {

/// Size, margins and alignment of a child in a stack layout.
class UIStackLayoutConfig : public UIMarginLayoutConfig {
    QOR_TYPE(UIStackLayoutConfig, UIMarginLayoutConfig)

public:
    /// No alignment is set. The child is placed like one with START and TOP.
    static constexpr int64_t NO_ALIGNMENT = -1;

    explicit UIStackLayoutConfig(int width = MATCH_CONTENT, int height = MATCH_CONTENT)
        : UIMarginLayoutConfig(width, height) {}

    std::unique_ptr<UILayoutConfig> clone() const override {
        return std::make_unique<UIStackLayoutConfig>(*this);
    }

    /// The gravity that places the child in the stack, or NO_ALIGNMENT.
    int64_t alignment = NO_ALIGNMENT;
};

}  // namespace KIVO::QOR
