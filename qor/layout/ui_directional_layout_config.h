#pragma once

#include <cstdint>
#include <memory>

#include "qor/component/ui_margin_layout_config.h"

namespace KIVO::QOR {

/// The configuration for the children of a directional layout.
class UIDirectionalLayoutConfig : public UIMarginLayoutConfig {
    QOR_TYPE(UIDirectionalLayoutConfig, UIMarginLayoutConfig)

public:
    /// Stands for the gravity of the layout.
    static constexpr uint64_t NO_ALIGNMENT = UINT64_MAX;

    explicit UIDirectionalLayoutConfig(int width = MATCH_CONTENT, int height = MATCH_CONTENT)
        : UIMarginLayoutConfig(width, height) {}

    std::unique_ptr<UILayoutConfig> clone() const override {
        return std::make_unique<UIDirectionalLayoutConfig>(*this);
    }

    /// The gravity of the child across the layout: horizontal in a column, vertical in a row.
    uint64_t alignment = NO_ALIGNMENT;
    /// The share of the child in the free space along the axis of the layout. Only a value above 0
    /// counts.
    float weight = 0;
};

}  // namespace KIVO::QOR
