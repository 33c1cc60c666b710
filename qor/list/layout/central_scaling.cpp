#include "qor/list/layout/central_scaling.h"

#include <algorithm>

#include "qor/device/device_type.h"
#include "qor/list/data/ui_provider.h"
#include "qor/list/layout/ui_list_layout_manager.h"
#include "qor/list/ui_list_component.h"
#include "qor/list/ui_list_tasks.h"

namespace KIVO::QOR {
namespace {

/// Items with this bit in their view type are not scaled.
constexpr int UNSCALED_VIEW_TYPE_BIT = 0x20000000;
/// The distance from the middle, in vp, at which the scale has changed by `curvature`.
constexpr float SCALING_UNIT = 76;

}  // namespace

void CentralScaling::UpdateLayout(const UIListLayoutManager& manager) const {
    UIListComponent* list = manager.GetListComponent();
    if (list == nullptr || list->GetDeviceType() != DeviceType::WATCH) {
        return;
    }
    for (int index = 0; index < manager.GetShownChildCount(); ++index) {
        ScaleChild(*manager.GetShownChildOfIndex(index), *list);
    }
}

void CentralScaling::ScaleChild(UIComponent& child, UIListComponent& list) const {
    UIProvider* provider = list.GetProvider();
    if (provider == nullptr) {
        return;
    }
    // Without a height, the middle of the list is not known yet.
    const auto retry = list.GetUpdateScaleLayoutChildRunable();
    if (list.GetHeight() == 0 && retry != nullptr) {
        retry->Post(/*force=*/false);
        return;
    }
    // An item that is being removed no longer has a position in the provider.
    const int position = list.GetChildProviderPosition(&child);
    const int viewType = position >= 0 ? provider->GetItemViewType(position)
                                       : UIListLayoutManager::GetItemViewType(&child);
    if ((viewType & UNSCALED_VIEW_TYPE_BIT) != 0) {
        return;
    }
    const float center = child.GetContentPosition().y + child.GetHeight() * 0.5f;
    // The distance from the middle of the list, in scaling units.
    const float distance = (center - list.GetHeight() * 0.5f) / (SCALING_UNIT * child.GetDensity());
    const float leastScale = std::min(minScale, maxScale);  // `minScale` may be above the maximum
    const float scale = std::max(leastScale, maxScale + curvature * distance * distance);
    child.SetScaleX(scale);
    child.SetScaleY(scale);
    child.SetAlpha(scale);
}

}  // namespace KIVO::QOR
