#pragma once

#include <cstdint>
#include <memory>

#include "qor/component/ui_margin_layout_config.h"

namespace KIVO::QOR {

/// What a child asks of a row or a column.
class UIDirectionalLayoutConfig : public UIMarginLayoutConfig {
    QOR_TYPE(UIDirectionalLayoutConfig, UIMarginLayoutConfig)

public:
    /// The gravity of the layout applies.
    static constexpr uint64_t NO_ALIGNMENT = UINT64_MAX;

    explicit UIDirectionalLayoutConfig(int width = MATCH_CONTENT, int height = MATCH_CONTENT)
        : UIMarginLayoutConfig(width, height) {}

    std::unique_ptr<UILayoutConfig> clone() const override {
        return std::make_unique<UIDirectionalLayoutConfig>(*this);
    }

    /// The child's gravity across the axis of the layout.
    uint64_t alignment = NO_ALIGNMENT;
    /// Its share of the free space along the axis. Only one above 0 counts.
    float weight = 0;
};

}  // namespace KIVO::QOR
