#pragma once

#include <memory>

#include "qor/scroll/scroll_helper.h"

namespace KIVO::QOR {

/// The scroll helper of a list. A fling in the direction of one that runs adds to its velocity, and
/// the physical models are switched on when they are needed.
class FlingScroller : public ScrollHelper {
public:
    explicit FlingScroller(std::shared_ptr<Interpolator> interpolator);

    /// What is left of a drag's step in a list of `size` whose items lie `offset` beside their
    /// edge: the over-scroll with the opposite sign. A step ends at the limit, and from beyond the
    /// limit any step leads back to it.
    float GetFollowHandValue(int size, int delta, int offset, const OverscrollParams& params);
    /// Hands a running scroll or fling to springs that take the over-scroll back. False when
    /// neither runs.
    bool StartOverFling(Vector2<int> overScroll);

    /// How far a list of this size can be over-scrolled.
    static int GetOverscrollLimit(int size, const OverscrollParams& params);
};

}  // namespace KIVO::QOR
