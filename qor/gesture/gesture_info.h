#pragma once

// The kinds of gesture, and what their listeners are told.

#include "qorcoreui_adapter/geometry/vector2.h"

namespace KIVO::QOR {

class UIComponent;

/// The greater type comes first where they compete for a finger.
enum class GestureType : int {
    TAP = 0,
    LONG_PRESS = 1,
    HORZ_VERT_DRAG = 2,
    HORIZONTAL_DRAG = 3,
    VERTICAL_DRAG = 4,
    SCALE = 5,
    DOUBLE_TAP = 6,
};
inline constexpr int GESTURE_TYPE_COUNT = 7;

/// Where the finger goes.
enum class DragDirection : int { UP = 1, DOWN = 2, LEFT = 3, RIGHT = 4 };

/// Along the axis with the longer way; along the horizontal one when both are equal.
constexpr DragDirection GetDragDirection(double dx, double dy) {
    if (dy * dy > dx * dx) {
        return dy < 0 ? DragDirection::UP : DragDirection::DOWN;
    }
    return dx < 0 ? DragDirection::LEFT : DragDirection::RIGHT;
}

/// Pixels per second.
using Velocity = Vector2<double>;

struct TapUpDownInfo {
    Vector2<double> globalPoint;  ///< As the touch event carries it.
    Vector2<double> localPoint;   ///< From the component's corner.
    UIComponent* component = nullptr;
};

struct LongPressInfo {
    Vector2<float> globalPoint;  ///< As the touch event carries it.
    Vector2<float> localPoint;   ///< From the component's corner.
    float startX = 0;            ///< The local point of the down; 0 at the start itself.
    float startY = 0;
    Velocity velocity;      ///< Always zero.
    Vector2<float> offset;  ///< In motions: the previous position minus the present one.
    UIComponent* component = nullptr;
    /// At the end: whether the press was cancelled before the finger was lifted. Nothing may be
    /// dropped or chosen then.
    bool takenAway = false;
};

/// Points are local to the component. What a report does not fill is zero.
struct DragInfo {
    Vector2<double> downPoint;    ///< Where the finger went down.
    Vector2<double> startPoint;   ///< Where the drag started.
    Vector2<double> updatePoint;  ///< In updates and at the end.
    double deltaX = 0;            ///< In updates: the present point minus the previous one.
    double deltaY = 0;
    Velocity velocity;  ///< At the end.
    /// At the end or cancel: whether the drag was cancelled before the finger was lifted. Nothing
    /// may be dropped, chosen or flung then.
    bool takenAway = false;
};

/// Points are whole pixels of the root. What a report does not fill is zero.
struct ScaleInfo {
    Vector2<double> firstPoint;  ///< In start and update.
    Vector2<double> secondPoint;
    // Filled in updates: the changes since the second finger went down.
    double scale = 0;
    double scaleX = 0;
    double scaleY = 0;
    double rotation = 0;  ///< Degrees.
    // Filled at the end.
    Velocity firstVelocity;
    Velocity secondVelocity;
};

}  // namespace KIVO::QOR
