#pragma once

#include "qor/event/multimodal_event_impl.h"
#include "qorcoreui_adapter/geometry/vector2.h"

namespace KIVO::QOR {

struct TouchEvent;

enum class MouseAction : int32_t {
    NONE = 0,
    PRESS = 1,
    RELEASE = 2,
    MOVE = 3,
    HOVER_ENTER = 4,
    HOVER_MOVE = 5,
    HOVER_EXIT = 6,
};

/// A change of a mouse button, a move of the mouse, or a turn of its wheel.
struct MouseEvent : MultimodalEventImpl {
    static constexpr int32_t PRIMARY_BUTTON = 1;
    static constexpr int32_t SECONDARY_BUTTON = 2;

    using MultimodalEventImpl::MultimodalEventImpl;

    /// Returns a touch event for pointer 0, with the present time. A press becomes a down, and a
    /// release an up. Hovering becomes an event with the action IGNORED.
    TouchEvent ConvertToTouchEvent() const;

    bool IsWheel() const { return scrollX != 0 || scrollY != 0; }

    MouseAction action = MouseAction::NONE;
    int32_t actionButton = 0;    ///< The button that changed.
    int32_t pressedButtons = 0;  ///< The buttons that are held.
    Vector2<float> position;     ///< In the coordinates of the container that receives the event.
    int64_t reserved = 0;        ///< The engine does not use it.
    /// The factor by which one step of the wheel zooms while Ctrl is held. 0 stands for a very slow
    /// zoom, by about 0.3 percent for each step.
    double zoomPerStep = 0;
};

}  // namespace KIVO::QOR
