#include "qor/component/items_in_view.h"

#include <algorithm>
#include <cstdint>

namespace KIVO::QOR {

bool IsMostlyInView(const RectT<int>& view, const RectT<int>& item) {
    const auto areaOf = [](const RectT<int>& rect) { return int64_t{rect.width} * rect.height; };
    return 2 * areaOf(item.IntersectRect(view)) > areaOf(item);
}

int GetDistanceToNextView(LayoutAxis axis, const RectT<int>& view,
                          const std::vector<RectT<int>>& items, bool towardsEnd) {
    const int length = axis.Length(view);
    int distance = length;
    for (const RectT<int>& item : items) {
        const int start = axis.Of(item.x - view.x, item.y - view.y);
        const int end = start + axis.Length(item);
        // The edges of the item, seen in the direction of the scroll. If the far one lies outside
        // the view, the scroll goes only as far as the near one.
        const int near = towardsEnd ? start : length - end;
        const int far = towardsEnd ? end : length - start;
        if (near > 0 && far > length) {
            distance = std::min(distance, near);
        }
    }
    return towardsEnd ? distance : -distance;
}

}  // namespace KIVO::QOR
