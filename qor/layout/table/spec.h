// What a child of a table says about one axis.
#pragma once

#include <climits>
#include <cstdint>

#include "base/numbers.h"

namespace KIVO::QOR::Table {

/// For a start, a count or a margin that is not set.
inline constexpr int UNDEFINED = INT_MIN;
/// The last grid line there can be, and the pixels that stand for "no limit".
inline constexpr int MAX_SIZE = 100000;

/// From one grid line to another. Lines are numbered from 0; n cells have n + 1.
struct Interval {
    int min = 0;
    int max = 0;

    bool operator==(const Interval&) const = default;
    int Size() const { return SaturatingSubtract(max, min); }
    Interval Inverse() const { return {max, min}; }
    uint32_t HashCode() const { return static_cast<uint32_t>(min) * 31 + max; }
};

/// How a child sits in its cells. Children of one span and one alignment form a group, so that
/// LEADING, TOP and START place alike and still differ. BASELINE reads no baseline.
enum class Alignment { UNDEFINED, LEADING, TRAILING, TOP, BOTTOM, START, END, BASELINE, FILL };

/// By the host's number; UNDEFINED for an unknown one.
Alignment AlignmentOfMode(int mode);
/// How far a group moves in a cell that is `cellDelta` larger than it.
int GetGravityOffset(Alignment alignment, int cellDelta);
/// How much of a child of this size lies before the line on which its group is aligned.
int GetAlignmentValue(Alignment alignment, int size, bool hidden);

struct Spec {
    /// `size` cells from `start`; with UNDEFINED, from where the table finds room.
    static Spec SpecFn(int start, int size = 1, Alignment alignment = Alignment::UNDEFINED,
                       float weight = 0);

    bool operator==(const Spec&) const = default;
    uint32_t HashCode() const;

    bool HasWeight() const { return !NearlyEqual(weight, 0); }
    /// Never UNDEFINED: without an alignment, a child with a weight fills its cells.
    Alignment GetAbsoluteAlignment(bool horizontal) const;
    /// Whether its cells may be larger than the child.
    bool CanStretch() const { return alignment != Alignment::UNDEFINED || HasWeight(); }

    bool startDefined = false;
    /// What is asked for; in a Cell, what the table has given.
    Interval span{UNDEFINED, UNDEFINED + 1};
    Alignment alignment = Alignment::UNDEFINED;
    /// Its share of the free space.
    float weight = 0;
};

inline constexpr Spec UNDEFINED_SPEC;

}  // namespace KIVO::QOR::Table
