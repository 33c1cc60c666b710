/*
 * Turns a flat run of ints into a kind and three rectangles.
 */
#include "qor/component/internal_insets_info.h"

#include "base/numbers.h"

namespace KIVO::QOR {

InternalInsetsInfo InternalInsetsInfo::Decode(const int* values) {
    InternalInsetsInfo info;
    info.kind = values[0];
    const int* edges = values + 1;
    for (RectT<int>& rect : info.rects) {
        // Edges 10, 20, 110, 50 give x 10, y 20, width 100, height 30.
        rect = {edges[0], edges[1], SaturatingSubtract(edges[2], edges[0]),
                SaturatingSubtract(edges[3], edges[1])};
        edges += 4;
    }
    return info;
}

}  // namespace KIVO::QOR
