#pragma once

#include <climits>

namespace KIVO::QOR {

class UIListLayoutManager;

inline constexpr int NO_SIDE = INT_MIN;

/// Despite its name, returns a side of the list: the one on which the manager has to lay out more
/// items when the focus moves in `direction`, a UIComponent::FocusSide. The result is LAYOUT_START
/// or LAYOUT_END of the manager's LayoutState, or NO_SIDE if the list does not scroll in that
/// direction.
int GetOrientationFromFocusDirection(const UIListLayoutManager& manager, int direction);

}  // namespace KIVO::QOR
