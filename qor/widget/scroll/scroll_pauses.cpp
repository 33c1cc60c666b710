#include "qor/widget/scroll/scroll_pauses.h"

namespace KIVO::QOR {

void ScrollPauses::Release(int scroll) {
    const auto next = positions_.upper_bound(scroll);
    next_ = next != positions_.end() ? *next : INT_MAX;
}

int ScrollPauses::UpdateLimit(int scroll, int range) {
    if (scroll != next_) {
        Release(scroll);
    }
    return std::min(next_, range);
}

}  // namespace KIVO::QOR
