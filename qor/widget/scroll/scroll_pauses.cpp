#include "qor/widget/scroll/scroll_pauses.h"

namespace KIVO::QOR {

void ScrollPauses::Release(int scroll) {
    const auto pause = positions_.upper_bound(scroll);
    nextPause_ = pause != positions_.end() ? *pause : INT_MAX;
}

int ScrollPauses::UpdateLimit(int scroll, int range) {
    if (scroll != nextPause_) {  // a view that has reached the pause stays there until Release
        Release(scroll);
    }
    return std::min(nextPause_, range);
}

}  // namespace KIVO::QOR
