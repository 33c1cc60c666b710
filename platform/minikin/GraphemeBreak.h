#pragma once

#include <cstddef>
#include <cstdint>

namespace minikin {

/// Finds the offsets in a text where a cursor may stand: between grapheme clusters, which readers
/// see as single letters.
///
/// Both functions read a run: the `count` units of `text` from `start`. `offset` counts from the
/// beginning of `text`.
///
/// `advances` has the advance width of each unit of the run. A unit with a width starts a glyph, so
/// the font has not joined it to the letter before. If `advances` is null, only the characters
/// decide.
struct GraphemeBreak {
    enum MoveOpt : uint32_t {
        AFTER = 0,        ///< The next cursor position after the offset.
        AT_OR_AFTER = 1,  ///< The offset itself if a cursor may stand there, else like AFTER.
        BEFORE = 2,
        AT_OR_BEFORE = 3,
        AT = 4,  ///< The offset itself, or -1 if no cursor may stand there.
    };

    /// Returns whether a cursor may stand at `offset`. It always may at the ends of the run.
    static bool isGraphemeBreak(const float* advances, const uint16_t* text, size_t start,
                                size_t count, size_t offset);

    /// Returns the cursor position that `opt` asks for; it never leaves the run. An offset outside
    /// the run counts as its nearer end.
    static size_t getTextRunCursor(const float* advances, const uint16_t* text, size_t start,
                                   size_t count, size_t offset, MoveOpt opt);
};

}  // namespace minikin
