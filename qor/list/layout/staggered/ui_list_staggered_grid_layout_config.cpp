/*
 * Finds the staggered grid configuration of a component, and links it to the lane that holds the
 * component.
 */
#include "qor/list/layout/staggered/ui_list_staggered_grid_layout_config.h"

#include "qor/component/ui_component.h"
#include "qor/list/layout/staggered/ui_lane_info.h"

namespace KIVO::QOR {

UIListStaggeredGridLayoutConfig* UIListStaggeredGridLayoutConfig::Of(const UIComponent* component) {
    return component != nullptr
               ? QorDynamicCast<UIListStaggeredGridLayoutConfig>(component->GetLayoutConfig())
               : nullptr;
}

std::unique_ptr<UILayoutConfig> UIListStaggeredGridLayoutConfig::clone() const {
    return std::make_unique<UIListStaggeredGridLayoutConfig>(*this);
}

void UIListStaggeredGridLayoutConfig::SetLaneInfo(UILaneInfo* lane) {
    lane_ = lane;
}

// Asks the lane for its index instead of storing a copy. After Pop has set the lane to null, the
// result is INVALID_LANE_ID.
int UIListStaggeredGridLayoutConfig::GetLaneIndex() const {
    return lane_ ? lane_->GetIndex() : INVALID_LANE_ID;
}

}  // namespace KIVO::QOR
