#pragma once

#include <memory>

#include "qor/scroll/scroll_helper.h"

namespace KIVO::QOR {

/// The scroll helper of a list. A new fling in the direction of the running one also gets its
/// velocity. GetFollowHandValue and StartOverFling need the physical models of ScrollHelper, and
/// switch them on.
class FlingScroller : public ScrollHelper {
public:
    explicit FlingScroller(std::shared_ptr<Interpolator> interpolator);

    /// Returns how far the items follow a drag by `delta` pixels while the list is overscrolled.
    /// `size` is the size of the list, and `offset` the overscroll with the opposite sign. The
    /// items stop at GetOverscrollLimit. From beyond it, any drag moves them back there.
    float GetFollowHandValue(int size, int delta, int offset, const OverscrollParams& params);
    /// Lets springs bring the items back from the overscroll, in place of a scroll or fling.
    /// Returns false if there is neither.
    bool StartOverFling(Vector2<int> overScroll);

    /// Returns how far a list of this size can be overscrolled, in pixels.
    static int GetOverscrollLimit(int size, const OverscrollParams& params);
};

}  // namespace KIVO::QOR
