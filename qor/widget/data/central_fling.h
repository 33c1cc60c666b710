#pragma once

#include <cstdint>
#include <optional>

#include "qor/component/layout_axis.h"
#include "qorcoreui_adapter/geometry/vector2.h"

namespace KIVO::QOR {

/// Lets a fling in central scroll mode end with an item in the centre.
///
/// The scroller of the data container can't change a fling that is running. So the container finds
/// the gap between the end of the fling and the position that centres the nearest item, and calls
/// Amend. From then on, AmendScrollToPosition subtracts a growing part of the gap from each
/// position of the scroller, and the whole gap from the last.
class CentralFling {
public:
    /// Begins a fling between two positions of the scroller, without a gap.
    void Begin(const Vector2<int>& start, const Vector2<int>& end) {
        start_ = start;
        end_ = end;
        gap_.reset();
    }
    const Vector2<int>& GetStart() const { return start_; }
    const Vector2<int>& GetEnd() const { return end_; }

    /// Spreads `gap` pixels, which may be negative, over the fling from the position `start` on.
    void Amend(const Vector2<int>& start, int gap) {
        start_ = start;
        gap_ = gap;
    }
    void StopAmending() { gap_.reset(); }
    bool IsAmended() const { return gap_.has_value(); }

    // `axis` is the axis along which the container scrolls.

    /// Converts a position of the scroller to one of the container.
    Vector2<int> AmendScrollToPosition(const Vector2<int>& position, LayoutAxis axis) const;
    /// Converts a distance of the container to one of the scroller.
    int RevertAmendedDistance(int64_t distance, LayoutAxis axis) const;

private:
    int64_t GetLength(LayoutAxis axis) const { return int64_t{axis.Of(end_)} - axis.Of(start_); }

    Vector2<int> start_;  // of the fling, or of its rest over which the gap is spread
    Vector2<int> end_;
    std::optional<int> gap_;
};

}  // namespace KIVO::QOR
