#pragma once

#include <cstdint>
#include <optional>

#include "qor/component/layout_axis.h"
#include "qorcoreui_adapter/geometry/vector2.h"

namespace KIVO::QOR {

/// Lets a fling in central scroll mode end with an item in the centre.
///
/// A running fling can't be changed. So the data container finds out how far the end of the fling
/// is from the nearest item. SpreadGap spreads this gap over the rest of the fling:
/// AmendScrollToPosition then subtracts the part that belongs to each position of the scroller.
class CentralFling {
public:
    /// `start` and `end` are positions of the scroller. There is no gap yet.
    void Begin(const Vector2<int>& start, const Vector2<int>& end) {
        start_ = start;
        end_ = end;
        gap_.reset();
    }
    const Vector2<int>& GetStart() const { return start_; }
    const Vector2<int>& GetEnd() const { return end_; }

    /// Shortens the fling by `gap` pixels from the position `start` on.
    void SpreadGap(const Vector2<int>& start, int gap) {
        start_ = start;
        gap_ = gap;
    }
    void RemoveGap() { gap_.reset(); }
    bool HasGap() const { return gap_.has_value(); }

    // `axis` is the axis along which the container scrolls.

    /// Converts a position of the scroller to one of the shortened fling.
    Vector2<int> AmendScrollToPosition(const Vector2<int>& position, LayoutAxis axis) const;
    /// Converts a distance the other way: from the shortened fling to the scroller.
    int RevertAmendedDistance(int64_t distance, LayoutAxis axis) const;

private:
    int64_t GetLength(LayoutAxis axis) const { return int64_t{axis.Of(end_)} - axis.Of(start_); }

    Vector2<int> start_;
    Vector2<int> end_;
    std::optional<int> gap_;
};

}  // namespace KIVO::QOR
