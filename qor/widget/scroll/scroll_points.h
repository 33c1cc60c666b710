// Points of a drag and scroll positions, in whole pixels.
#pragma once

#include <algorithm>

#include "base/numbers.h"
#include "qor/component/ui_component.h"

namespace KIVO::QOR {

inline Vector2<int> TruncToInt(const Vector2<double>& point) {
    return {TruncToInt(point.x), TruncToInt(point.y)};
}

/// The shortest scroll that shows `size` from `start` on; or its start, when it does not fit.
inline int DistanceIntoView(int start, int size, int view) {
    const int overhang = SaturatedInt(int64_t{start} + size - view);
    return start < 0 || size > view ? start : std::max(overhang, 0);
}

inline Vector2<int> ScrollOf(const UIComponent& component) {
    return {component.GetScrollX(), component.GetScrollY()};
}

}  // namespace KIVO::QOR
