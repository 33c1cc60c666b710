#pragma once

#include <memory>

#include "qor/component/ui_margin_layout_config.h"

namespace KIVO::QOR {

/// Tells a UISlideDrawer into which of its drawers a child goes.
class UISlideDrawerConfig : public UIMarginLayoutConfig {
    QOR_TYPE(UISlideDrawerConfig, UIMarginLayoutConfig)

public:
    /// The side on which a drawer lies. START and END follow the layout direction.
    enum class SlideDirection : int { NONE = -1, START = 0, TOP = 1, END = 2, BOTTOM = 3 };

    explicit UISlideDrawerConfig(int width = MATCH_CONTENT, int height = MATCH_CONTENT,
                                 SlideDirection direction = SlideDirection::NONE)
        : UIMarginLayoutConfig(width, height), direction(direction) {}

    std::unique_ptr<UILayoutConfig> clone() const override {
        return std::make_unique<UISlideDrawerConfig>(*this);
    }

    /// The child belongs to the content if this is NONE, or a number that is not a side.
    SlideDirection direction;
};

}  // namespace KIVO::QOR
