#include "qor/widget/scroll/scroll_pauses.h"

namespace KIVO::QOR {

int ScrollPauses::ComputeLimit(int scroll, int range, bool dragMoved) {
    if (positions_.empty()) {
        return range;
    }
    if (next_ == 0) {
        next_ = FindNext(scroll, range);
    }
    if (scroll >= next_ && !taken_ && dragMoved) {
        taken_ = true;
        next_ = FindNext(scroll, range);
    }
    const int limit = next_;
    if (scroll < limit) {
        taken_ = true;
        next_ = FindNext(scroll, range);
    }
    return limit;
}

int ScrollPauses::FindNext(int scroll, int range) const {
    const auto next = positions_.upper_bound(scroll);
    return next != positions_.end() ? *next : range;
}

}  // namespace KIVO::QOR
