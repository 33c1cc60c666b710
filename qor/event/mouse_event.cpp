#include "qor/event/mouse_event.h"

#include "base/clock.h"
#include "qor/event/touch_event.h"

namespace KIVO::QOR {

TouchEvent MouseEvent::ConvertToTouchEvent() const {
    // From NONE to MOVE, MouseAction and TouchAction have the same numbers.
    const bool isTouch = action >= MouseAction::NONE && action <= MouseAction::MOVE;
    TouchEvent touch;
    touch.hostMouseEvent = hostEvent;
    touch.position = position;
    touch.time = SteadyClock::NowNs();
    touch.action = isTouch ? static_cast<TouchAction>(action) : TouchAction::IGNORED;
    touch.source = sourceDevice;
    touch.pointerCount = 1;
    touch.pointers[0].position = position;
    return touch;
}

}  // namespace KIVO::QOR
