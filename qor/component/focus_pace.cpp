#include "qor/component/focus_pace.h"

#include <algorithm>
#include <utility>

#include "base/clock.h"
#include "base/numbers.h"
#include "qor/scroll/scroll_helper.h"

namespace KIVO::QOR {
namespace {

struct Keys {
    int64_t last = 0;
    int64_t before = 0;
};
thread_local Keys t_keys;

}  // namespace

void RecordFocusKey() {
    t_keys = {.last = TimeUtils::CurrentTimeMillis(), .before = t_keys.last};
}

int GetFocusPace() {
    return SaturatedInt(std::max<int64_t>(TimeUtils::CurrentTimeMillis() - t_keys.before, 1));
}

FocusPace::FocusPace(ScrollHelper& scroller) : scroller_(scroller), usual_(scroller.GetDuration()) {
    if (const int pace = GetFocusPace(); pace < usual_) {
        scroller.InitPhysical(false);  // a spring takes its own time; the next drag brings it back
        scroller.SetDuration(pace);
    }
}

FocusPace::~FocusPace() {
    scroller_.SetDuration(usual_);
}

}  // namespace KIVO::QOR
