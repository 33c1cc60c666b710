/*
 * Computes how far an overscrolled list follows the finger, and hands the way back to springs.
 * Both steps switch on the physical models before they use them. The limit on overscroll depends
 * only on the list's size and the percentage that must stay visible.
 */
#include "qor/list/scroll/fling_scroller.h"

#include <algorithm>
#include <cstdint>
#include <cstdlib>
#include <utility>

#include "base/numbers.h"

namespace KIVO::QOR {

FlingScroller::FlingScroller(std::shared_ptr<Interpolator> interpolator)
    : ScrollHelper(std::move(interpolator), /*flywheel=*/true) {}

// With size 200 and remainVisiblePercent 25, 50 pixels stay visible and the limit is 150.
int FlingScroller::GetOverscrollLimit(int size, const OverscrollParams& params) {
    return SaturatingSubtract(size, TruncToInt(params.remainVisiblePercent / 100.0f * size));
}

float FlingScroller::GetFollowHandValue(int size, int delta, int offset,
                                        const OverscrollParams& params) {
    // A size of 0 would divide by zero below.
    if (size <= 0 || delta == 0 || offset == 0) {
        return 0;
    }
    const int64_t limit = std::abs(int64_t{GetOverscrollLimit(size, params)});
    const int64_t pulled = std::abs(int64_t{offset});
    // Needs 64 bits, since a large offset times 100 can overflow an int.
    const int64_t percent = pulled * 100 / size;
    const bool isWithinPercentage = percent <= 100 - int64_t{params.remainVisiblePercent};
    const bool isWithinLimit = pulled <= limit;  // in a small list, this can be further out
    int64_t followed = 0;
    if (isWithinPercentage || isWithinLimit) {
        InitPhysical(/*enable=*/true);
        followed = GetPhysicalScroller()->GetFollowHandValue(size, delta, offset);
        // Beyond overscrollPercent, the items follow even less.
        if (percent > params.overscrollPercent) {
            followed = TruncToInt(followed * params.overscrollRate);
        }
    }
    // The step ends at the limit. From beyond the limit, it leads back there.
    return static_cast<float>(offset - std::clamp(offset - followed, -limit, limit));
}

bool FlingScroller::StartOverFling(Vector2<int> overScroll) {
    // Takes effect even if the call then returns false.
    InitPhysical(/*enable=*/true);
    if (GetMode() != Mode::SCROLLING && GetMode() != Mode::FLINGING) {
        return false;
    }
    ScrollHelper::StartOverFling(SCROLL_AXIS_X, overScroll.x);
    ScrollHelper::StartOverFling(SCROLL_AXIS_Y, overScroll.y);
    return true;
}

}  // namespace KIVO::QOR
