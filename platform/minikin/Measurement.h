#pragma once

#include <cstddef>
#include <cstdint>

namespace minikin {

// These functions read a run of text: the `count` units from `start`. `advances[0]` belongs to the
// unit at `start`. Offsets count from the beginning of `text`, distances from the start of the run.

/// Returns the distance of a cursor at `offset`. The letters of a ligature share its width equally.
/// A cursor between a letter and its mark stands behind the letter. An offset outside the run
/// counts as its nearer end.
float getRunAdvance(const float* advances, const uint16_t* text, size_t start, size_t count,
                    size_t offset);

/// Writes the result of getRunAdvance() for each of the `count` + 1 offsets of the run to
/// `positions`. Takes no longer than a single call of it.
void getRunAdvances(const float* advances, const uint16_t* text, size_t start, size_t count,
                    float* positions);

/// Of the offsets at which a cursor may stand, returns the one nearest to the distance `advance`.
/// If two are equally near, returns the earlier one.
size_t getOffsetForAdvance(const float* advances, const uint16_t* text, size_t start, size_t count,
                           float advance);

}  // namespace minikin
