#pragma once

#include "qor/event/touch_event.h"

namespace KIVO::QOR {

/// What a touch event means for one of its pointers. Gesture recognizers work on these.
struct TouchPointerEvent {
    int32_t pointerId = 0;
    Vector2<float> position;       ///< As the touch event carries it.
    Vector2<float> localPosition;  ///< From the corner of the recognizer's owner.
    TouchAction action = TouchAction::IGNORED;
    int64_t time = 0;  ///< Nanoseconds of the steady clock.
};

}  // namespace KIVO::QOR
