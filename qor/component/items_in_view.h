#pragma once

#include <vector>

#include "qor/component/layout_axis.h"
#include "qorcoreui_adapter/geometry/rect.h"

namespace KIVO::QOR {

/// Returns whether more than half of the item is in the view.
bool IsMostlyInView(const RectT<int>& view, const RectT<int>& item);
/// Returns how far to scroll for the next items: by the length of the view, or only to the first
/// item that is cut by the edge of the view. Negative towards the start.
int GetDistanceToNextView(LayoutAxis axis, const RectT<int>& view,
                          const std::vector<RectT<int>>& items, bool towardsEnd);

}  // namespace KIVO::QOR
