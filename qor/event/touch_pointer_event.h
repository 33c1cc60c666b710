#pragma once

#include "qor/event/touch_event.h"

namespace KIVO::QOR {

/// The part of a touch event that concerns one pointer. Gesture recognizers get these events.
struct TouchPointerEvent {
    int32_t pointerId = 0;
    Vector2<float> position;       ///< In the coordinates of the scene's root.
    Vector2<float> localPosition;  ///< Relative to GetLocationOnScreen() of the recognizer's owner.
    TouchAction action = TouchAction::IGNORED;
    int64_t time = 0;  ///< Nanoseconds of the steady clock.
};

}  // namespace KIVO::QOR
