/*
 * Follows a touch only from its first finger down and with a listener set; otherwise cancels.
 */
#include "qor/gesture/double_tap_gesture_recognizer.h"

namespace KIVO::QOR {

void DoubleTapGestureRecognizer::AddTouchPointer(const TouchPointerEvent& event) {
    if (event.action == TouchAction::FIRST_DOWN && HasListener()) {
        Begin(event.pointerId);
    } else {
        Cancel();
    }
}

}  // namespace KIVO::QOR
