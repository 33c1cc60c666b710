// Where a stick helper aligns the items of a list, and how far they are from there.
#pragma once

#include <optional>

#include "qor/list/layout/ui_orientation_helper.h"

namespace KIVO::QOR {

/// Which point of an item, with its adornments and margins, is aligned: its start, centre or end.
/// The alignment moves this point to the *stick point*: the start, centre or end of the list
/// between its paddings. The start is the top, or in a horizontal list the side where reading
/// begins, even if the list is reversed.
enum StickType : int { STICK_TYPE_START = 1, STICK_TYPE_CENTER = 2, STICK_TYPE_END = 3 };

/// Returns the helper for the axis that the manager scrolls. If it scrolls both, that is the
/// vertical one. Empty if it scrolls neither, and for null.
std::optional<UIOrientationHelper> GetOrientationHelper(UIListLayoutManager* manager);

/// Returns the stick point in the coordinates of the list.
int GetStickPoint(StickType type, const UIOrientationHelper& helper);
/// Returns by how many pixels the list has to scroll to align the child; 0 for null.
int DistanceToStickPoint(StickType type, const UIComponent* child,
                         const UIOrientationHelper& helper);
/// Returns the index of the shown child that is nearest to the stick point, and the lower index if
/// two are equally near. -1 without children. With `keepsFocus`, prefers the children whose
/// alignment hides least of the focused component, if that is fully in view now.
int FindNearestChild(StickType type, const UIOrientationHelper& helper, bool keepsFocus);

}  // namespace KIVO::QOR
