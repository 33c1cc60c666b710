#pragma once

#include "qorcoreui_adapter/geometry/vector2.h"

namespace KIVO::QOR {

/// Where the new components come from. The old ones leave on the opposite side.
enum class SlideType : int { FROM_LEFT = 0, FROM_RIGHT = 1, FROM_TOP = 2, FROM_BOTTOM = 3 };

struct Endpoints {
    Vector2<int> start;
    Vector2<int> end;
};

/// The least distance of a slide, in pixels. In a larger root, components slide by its size.
inline constexpr int SLIDE_OFFSET = 1000;

/// Returns where components start that only the new tree has, and where those end that only the old
/// tree has: at `distance` from the origin of the root. For an unknown type, both are (0, 0).
inline Endpoints CalcPos(SlideType type, const Vector2<int>& distance) {
    switch (type) {
        case SlideType::FROM_LEFT:
            return {{-distance.x, 0}, {distance.x, 0}};
        case SlideType::FROM_RIGHT:
            return {{distance.x, 0}, {-distance.x, 0}};
        case SlideType::FROM_TOP:
            return {{0, -distance.y}, {0, distance.y}};
        case SlideType::FROM_BOTTOM:
            return {{0, distance.y}, {0, -distance.y}};
    }
    return {{0, 0}, {0, 0}};
}

}  // namespace KIVO::QOR
