// Functions that return the points of a drag and scroll positions in whole pixels.
#pragma once

#include "base/numbers.h"
#include "qor/component/ui_component.h"

namespace KIVO::QOR {

inline Vector2<int> TruncToInt(const Vector2<double>& point) {
    return {TruncToInt(point.x), TruncToInt(point.y)};
}

inline Vector2<int> ScrollOf(const UIComponent& component) {
    return {component.GetScrollX(), component.GetScrollY()};
}

}  // namespace KIVO::QOR
