#pragma once

#include <memory>

#include "qor/component/ui_margin_layout_config.h"
#include "qor/layout/table/spec.h"

namespace KIVO::QOR {

/// Size, margins and cells that a child asks for in a table. A margin of Table::UNDEFINED stands
/// for the default margin, which is 0.
class UITableLayoutConfig : public UIMarginLayoutConfig {
    QOR_TYPE(UITableLayoutConfig, UIMarginLayoutConfig)

public:
    explicit UITableLayoutConfig(int width = MATCH_CONTENT, int height = MATCH_CONTENT)
        : UIMarginLayoutConfig(width, height) {}

    std::unique_ptr<UILayoutConfig> clone() const override {
        return std::make_unique<UITableLayoutConfig>(*this);
    }

    Table::Spec rowSpec = Table::UNDEFINED_SPEC;
    Table::Spec columnSpec = Table::UNDEFINED_SPEC;
};

}  // namespace KIVO::QOR
