#include "qor/component/focus_scroll_limit.h"

#include <algorithm>
#include <cstdint>

#include "qor/component/ui_component.h"
#include "qor/component/window_focus.h"
#include "qor/scroll/scroll_helper.h"

namespace KIVO::QOR {

int GetFocusScrollDuration(const UIComponent& scroller, int usual) {
    // A scroll has to end before a held key starts the next one.
    const WindowFocus* window = WindowFocus::Of(scroller);
    const int64_t sinceKey = window != nullptr ? window->GetMsSincePreviousMoveKey() : usual;
    return static_cast<int>(std::min<int64_t>(std::max<int64_t>(sinceKey, 1), usual));
}

FocusScrollLimit::FocusScrollLimit(const UIComponent& scroller, ScrollHelper& helper)
    : helper_(helper), usual_(helper.GetDuration()) {
    if (const int duration = GetFocusScrollDuration(scroller, usual_); duration < usual_) {
        // Physical scrolls ignore the duration. The next drag switches them on again.
        helper.InitPhysical(/*enable=*/false);
        helper.SetDuration(duration);
    }
}

FocusScrollLimit::~FocusScrollLimit() {
    helper_.SetDuration(usual_);
}

}  // namespace KIVO::QOR
