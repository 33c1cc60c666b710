#pragma once

#include <cstddef>
#include <cstdint>

namespace minikin {

// All read the run of `count` units at `start` of `text`. `advances[0]` belongs to the unit at
// `start`; offsets count from the beginning of the text.

/// How far a cursor at `offset` stands from the start of the run. Inside a ligature, each of its
/// letters takes an equal share; between a letter and its mark, the whole letter counts. An offset
/// outside the run counts as its nearer end.
float getRunAdvance(const float* advances, const uint16_t* text, size_t start, size_t count,
                    size_t offset);

/// Writes getRunAdvance of all `count` + 1 offsets of the run, in the time of one.
void getRunAdvances(const float* advances, const uint16_t* text, size_t start, size_t count,
                    float* positions);

/// The place for a cursor that is nearest to `advance`, the earlier one of two equally near.
size_t getOffsetForAdvance(const float* advances, const uint16_t* text, size_t start, size_t count,
                           float advance);

}  // namespace minikin
