// Where a list comes to rest, and how far its children are from there.
#pragma once

#include <optional>

#include "qor/list/layout/ui_orientation_helper.h"

namespace KIVO::QOR {

/// Which point of a child, with its adornments and margins, rests on the same point of the room
/// between the list's paddings. The start is the top, or the side at which reading begins, also in
/// a reversed list.
enum StickType : int { STICK_TYPE_START = 1, STICK_TYPE_CENTER = 2, STICK_TYPE_END = 3 };

/// For the axis that the manager scrolls; the vertical one of two. Empty for none, and for null.
std::optional<UIOrientationHelper> GetOrientationHelper(UIListLayoutManager* manager);

/// In the list's coordinates.
int GetStickPoint(StickType type, const UIOrientationHelper& helper);
/// The scroll that brings the child there; 0 for null.
int DistanceToStickPoint(StickType type, const UIComponent* child,
                         const UIOrientationHelper& helper);
/// The index of the shown child that is nearest, the first of equals; -1 without children. To keep
/// the focus, it is the nearest of those whose alignment cuts off least of what has it.
int FindNearestChild(StickType type, const UIOrientationHelper& helper, bool keepsFocus);

}  // namespace KIVO::QOR
