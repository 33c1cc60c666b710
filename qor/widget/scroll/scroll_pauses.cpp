#include "qor/widget/scroll/scroll_pauses.h"

namespace KIVO::QOR {

int ScrollPauses::FindPauseAfter(int scroll) const {
    const auto pause = positions_.upper_bound(scroll);
    return pause != positions_.end() ? *pause : INT_MAX;
}

int ScrollPauses::UpdateLimit(int scroll, int range) {
    if (scroll != nextPause_) {  // a scroll that has reached the pause stops there until Release
        nextPause_ = FindPauseAfter(scroll);
    }
    return std::min(nextPause_, range);
}

}  // namespace KIVO::QOR
