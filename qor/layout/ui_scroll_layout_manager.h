#pragma once

#include <cstdint>

#include "qor/layout/ui_stack_layout_manager.h"

namespace KIVO::QOR {

/// The stack of a scroll view, whose content may grow beyond the viewport.
class UIScrollLayoutManager : public UIStackLayoutManager {
    QOR_TYPE(UIScrollLayoutManager, UIStackLayoutManager)

public:
    /// Whether the first child is stretched to the viewport when it is smaller. One that matches
    /// its content is then also limited to it.
    void SetFillComponentPort(bool fill);
    bool IsFillComponentPort() const { return fillViewport_; }

    void OnMeasure(uint32_t widthSpec, uint32_t heightSpec) override;
    /// Sets no limit to a child, unless it matches the parent or has a fixed size that fits.
    void MeasureChild(UIComponent& child, uint32_t widthSpec, uint32_t heightSpec) override;
    void MeasureChildWithMargins(UIComponent* child, uint32_t widthSpec, int widthUsed,
                                 uint32_t heightSpec, int heightUsed) override;

private:
    bool fillViewport_ = false;
};

}  // namespace KIVO::QOR
