#pragma once

#include <array>
#include <cstddef>

#include "qorcoreui_adapter/geometry/rect.h"

namespace KIVO::QOR {

/// The insets that a host component reports to its window after a layout. The engine passes them to
/// the root, but does not use them.
struct InternalInsetsInfo {
    static constexpr size_t ENCODED_SIZE = 13;

    /// Reads ENCODED_SIZE numbers: `kind`, and then the left, top, right and bottom of each
    /// rectangle.
    static InternalInsetsInfo Decode(const int* values);

    bool operator==(const InternalInsetsInfo&) const = default;

    std::array<RectT<int>, 3> rects;
    int kind = 0;  // a number of the host
};

}  // namespace KIVO::QOR
