#pragma once

#include <array>
#include <cstddef>

#include "qorcoreui_adapter/geometry/rect.h"

namespace KIVO::QOR {

/// What the content tells its window about the room that it takes. The engine carries it from a
/// component to the root and never reads it.
struct InternalInsetsInfo {
    static constexpr size_t ENCODED_SIZE = 13;

    /// From ENCODED_SIZE ints: the value, then each rectangle as left, top, right, bottom.
    static InternalInsetsInfo Decode(const int* values);

    bool operator==(const InternalInsetsInfo&) const = default;

    std::array<RectT<int>, 3> rects;
    int value = 0;
};

}  // namespace KIVO::QOR
