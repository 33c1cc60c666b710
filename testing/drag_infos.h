// What a drag recognizer reports, for those who call a component's hooks themselves.
#pragma once

#include "qor/gesture/gesture_info.h"

namespace KIVO::QOR {

/// The finger has come to a point, by a step.
inline DragInfo DragUpdate(Vector2<int> point, Vector2<int> step = {}) {
    DragInfo info;
    info.updatePoint = Vector2<double>(point.x, point.y);
    info.deltaX = step.x;
    info.deltaY = step.y;
    return info;
}

inline DragInfo DragEnd(Vector2<int> velocity) {
    DragInfo info;
    info.velocity = Velocity(velocity.x, velocity.y);
    return info;
}

}  // namespace KIVO::QOR
