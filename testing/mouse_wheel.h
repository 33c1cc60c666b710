#pragma once

#include "qor/event/mouse_event.h"

namespace KIVO::QOR {

/// Returns the event of a mouse wheel that turns while the pointer is at `position`. Negative
/// values scroll down and to the right.
inline MouseEvent WheelAt(const Vector2<float>& position, float scrollY, float scrollX = 0) {
    MouseEvent wheel;
    wheel.sourceDevice = SourceDevice::MOUSE;
    wheel.action = MouseAction::MOVE;
    wheel.position = position;
    wheel.scrollX = scrollX;
    wheel.scrollY = scrollY;
    return wheel;
}

}  // namespace KIVO::QOR
