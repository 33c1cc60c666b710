#include "qor/widget/data/central_fling.h"

namespace KIVO::QOR {

Vector2<int> CentralFling::AmendScrollToPosition(const Vector2<int>& position,
                                                 LayoutAxis axis) const {
    const int64_t length = GetLength(axis);
    if (!gap_ || length == 0) {
        return position;
    }
    // Subtract the part of the gap that belongs to the covered part of the fling.
    const int64_t covered = int64_t{axis.Of(position)} - axis.Of(start_);
    const int gap = *gap_;
    return position - axis.Join(SaturatedInt(covered * gap / length), 0);
}

int CentralFling::RevertAmendedDistance(int64_t distance, LayoutAxis axis) const {
    const int64_t length = GetLength(axis);
    const int64_t gap = gap_.value_or(0);
    // The amended fling covers `length - gap` pixels while the scroller covers `length`.
    return SaturatedInt(gap != 0 && gap != length ? distance * length / (length - gap) : distance);
}

}  // namespace KIVO::QOR
