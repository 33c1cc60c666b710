#pragma once

#include <cstdint>

#include "qor/layout/ui_stack_layout_manager.h"

namespace KIVO::QOR {

/// The stack layout of a scroll view. Its content may be larger than the viewport, which some names
/// call the "component port".
class UIScrollLayoutManager : public UIStackLayoutManager {
    QOR_TYPE(UIScrollLayoutManager, UIStackLayoutManager)

public:
    /// Sets whether the first child is stretched to the viewport if it is smaller. In a viewport of
    /// exact size, a MATCH_CONTENT child is then also limited to that size.
    void SetFillComponentPort(bool fill);
    bool IsFillComponentPort() const { return fillViewport_; }

    void OnMeasure(uint32_t widthSpec, uint32_t heightSpec) override;
    // MeasureChild and MeasureChildWithMargins let a child be as large as its content. On an axis
    // where the child matches the parent, or has a fixed size above 0 that fits, they measure it
    // like the base class.
    void MeasureChild(UIComponent& child, uint32_t widthSpec, uint32_t heightSpec) override;
    void MeasureChildWithMargins(UIComponent* child, uint32_t widthSpec, int widthUsed,
                                 uint32_t heightSpec, int heightUsed) override;

private:
    bool fillViewport_ = false;
};

}  // namespace KIVO::QOR
