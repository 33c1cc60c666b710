#pragma once

#include <climits>

namespace KIVO::QOR {

class UIListLayoutManager;

inline constexpr int NO_LAYOUT_DIRECTION = INT_MIN;

/// Where a manager has to lay out more items for a move of the focus to a UIComponent::FocusSide:
/// LAYOUT_START or LAYOUT_END of its LayoutState. NO_LAYOUT_DIRECTION for a side that does not lie
/// along its orientation.
int GetOrientationFromFocusDirection(const UIListLayoutManager& manager, int side);

}  // namespace KIVO::QOR
