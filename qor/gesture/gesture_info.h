#pragma once

// The types of gestures, and the records that their listeners get.

#include "qorcoreui_adapter/geometry/vector2.h"

namespace KIVO::QOR {

class UIComponent;

/// When recognizers compete for a finger, those with the greater type come first.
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

/// The direction in which the finger moves.
enum class DragDirection : int { UP = 1, DOWN = 2, LEFT = 3, RIGHT = 4 };

/// Returns the direction along the axis with the greater distance, or along the horizontal axis if
/// both are equal.
constexpr DragDirection GetDragDirection(double dx, double dy) {
    if (dy * dy > dx * dx) {
        return dy < 0 ? DragDirection::UP : DragDirection::DOWN;
    }
    return dx < 0 ? DragDirection::LEFT : DragDirection::RIGHT;
}

/// Pixels per second.
using Velocity = Vector2<double>;

struct TapUpDownInfo {
    Vector2<double> globalPoint;  ///< In the coordinates of the scene's root.
    Vector2<double> localPoint;   ///< Relative to the component's GetLocationOnScreen().
    UIComponent* component = nullptr;
};

struct LongPressInfo {
    Vector2<float> globalPoint;  ///< In the coordinates of the scene's root.
    Vector2<float> localPoint;   ///< Relative to the component's GetLocationOnScreen().
    float startX = 0;            ///< The local point of the down; 0 in onStart.
    float startY = 0;
    Velocity velocity;      ///< Always zero.
    Vector2<float> offset;  ///< In onMotion: the previous position minus the present one.
    UIComponent* component = nullptr;
    /// In onEnd: whether the press was cancelled before the finger was lifted. If so, the listener
    /// must not drop or choose anything.
    bool wasCancelled = false;
};

/// Points are local to the component. Each callback gets only some of the fields; the others are 0.
///
/// The dragged point starts under the finger and moves with it. When another finger goes on with
/// the drag, the point does not jump to that finger.
struct DragInfo {
    Vector2<double> downPoint;    ///< In onDown: where the finger went down.
    Vector2<double> startPoint;   ///< In onStart: where the drag has started.
    Vector2<double> updatePoint;  ///< In onUpdate and onEnd: where the dragged point is.
    double deltaX = 0;            ///< In onUpdate: the step since the previous callback.
    double deltaY = 0;
    Velocity velocity;  ///< In onEnd.
    /// In onEnd and onCancel: whether the drag was cancelled before the finger was lifted. If so,
    /// the listener must not drop, choose or fling anything.
    bool wasCancelled = false;
};

/// Points are whole pixels of the scene's root. Each callback gets only some of the fields; the
/// others are 0.
struct ScaleInfo {
    Vector2<double> firstPoint;  ///< In onStart and onUpdate.
    Vector2<double> secondPoint;
    // In onUpdate: the changes since the second finger went down.
    double scale = 0;
    double scaleX = 0;
    double scaleY = 0;
    double rotation = 0;  ///< Degrees.
    // In onEnd.
    Velocity firstVelocity;
    Velocity secondVelocity;
};

}  // namespace KIVO::QOR
