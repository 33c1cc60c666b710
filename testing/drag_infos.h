// What a drag recognizer passes to a component, for tests that call the component's drag functions
// directly.
#pragma once

#include "qor/gesture/gesture_info.h"

namespace KIVO::QOR {

/// Returns the info for a finger that has moved by `step` to `point`.
inline DragInfo DragUpdate(Vector2<int> point, Vector2<int> step = {}) {
    DragInfo info;
    info.updatePoint = Vector2<double>(point.x, point.y);
    info.deltaX = step.x;
    info.deltaY = step.y;
    return info;
}

/// Returns the info for a finger that is lifted at this velocity.
inline DragInfo DragEnd(Vector2<int> velocity) {
    DragInfo info;
    info.velocity = Velocity(velocity.x, velocity.y);
    return info;
}

}  // namespace KIVO::QOR
