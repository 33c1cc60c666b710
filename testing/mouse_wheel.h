#pragma once

#include "qor/event/mouse_event.h"

namespace KIVO::QOR {

/// A turn of the wheel with the pointer there. Steps below 0 lead down, and to the right.
inline MouseEvent WheelAt(const Vector2<float>& position, float y, float x = 0) {
    MouseEvent wheel;
    wheel.sourceDevice = SourceDevice::MOUSE;
    wheel.action = MouseAction::MOVE;
    wheel.position = position;
    wheel.scrollX = x;
    wheel.scrollY = y;
    return wheel;
}

}  // namespace KIVO::QOR
