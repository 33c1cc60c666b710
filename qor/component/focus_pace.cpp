/*
 * Caps the duration of a helper's scrolls at the pace of the focus keys while a guard object
 * lives, then restores it.
 */
#include "qor/component/focus_pace.h"

#include <algorithm>
#include <cstdint>

#include "qor/component/ui_component.h"
#include "qor/component/window_focus.h"
#include "qor/scroll/scroll_helper.h"

namespace KIVO::QOR {

int GetFocusPace(const UIComponent& scroller, int usual) {
    const WindowFocus* window = WindowFocus::Of(scroller);
    const int64_t pace = window != nullptr ? window->GetTickPace() : usual;
    // With a usual 250, a pace of 90 gives 90 and one of 400 gives 250; a pace of 0 is first
    // raised to 1.
    return static_cast<int>(std::min<int64_t>(std::max<int64_t>(pace, 1), usual));
}

FocusPace::FocusPace(const UIComponent& scroller, ScrollHelper& helper)
    : helper_(helper), usual_(helper.GetDuration()) {
    if (const int pace = GetFocusPace(scroller, usual_); pace < usual_) {
        helper.InitPhysical(false);  // a spring takes its own time; the next drag brings it back
        helper.SetDuration(pace);
    }
}

FocusPace::~FocusPace() {
    helper_.SetDuration(usual_);
}

}  // namespace KIVO::QOR
