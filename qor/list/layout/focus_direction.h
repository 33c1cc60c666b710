#pragma once

#include <climits>

namespace KIVO::QOR {

class UIListLayoutManager;

inline constexpr int NO_SIDE = INT_MIN;

/// Despite its name, returns the side on which a manager has to lay out more items when the focus
/// moves to `side`, a UIComponent::FocusSide: LAYOUT_START or LAYOUT_END of its LayoutState.
/// NO_SIDE if that side does not lie along the manager's orientation.
int GetOrientationFromFocusDirection(const UIListLayoutManager& manager, int side);

}  // namespace KIVO::QOR
