#pragma once

#include <cstddef>
#include <cstdint>

namespace minikin {

/// Where a cursor may stand: between what readers take for letters.
struct GraphemeBreak {
    enum MoveOpt : uint32_t {
        AFTER = 0,        ///< The next place behind the offset.
        AT_OR_AFTER = 1,  ///< The offset itself when a cursor may stand there, else the next place.
        BEFORE = 2,
        AT_OR_BEFORE = 3,
        AT = 4,  ///< The offset itself, or -1 when no cursor may stand there.
    };

    /// Whether a cursor may stand at `offset` in the run of `count` units at `start`. `advances[0]`
    /// belongs to the unit at `start`; null when they are not known.
    static bool isGraphemeBreak(const float* advances, const uint16_t* text, size_t start,
                                size_t count, size_t offset);

    /// Moves a cursor, never out of the run. An offset outside it counts as its nearer end.
    static size_t getTextRunCursor(const float* advances, const uint16_t* text, size_t start,
                                   size_t count, size_t offset, MoveOpt opt);
};

}  // namespace minikin
