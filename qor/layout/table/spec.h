// The settings of a table's child for one axis: its cells, its alignment and its weight.
#pragma once

#include <climits>
#include <cstdint>

#include "base/numbers.h"

namespace KIVO::QOR::Table {

/// Stands for a start, a count or a margin that is not set.
inline constexpr int UNDEFINED = INT_MIN;
/// The greatest number that a grid line can have.
inline constexpr int MAX_SIZE = 100000;
/// Stands for a length in pixels without a limit.
inline constexpr int NO_LIMIT = 100000;

/// The cells between two grid lines. n cells lie between the lines 0 and n.
struct Interval {
    int min = 0;
    int max = 0;

    bool operator==(const Interval&) const = default;
    int Size() const { return SaturatingSubtract(max, min); }
    Interval Inverse() const { return {max, min}; }
    uint32_t HashCode() const { return static_cast<uint32_t>(min) * 31 + max; }
};

/// How a child lies in its cells. LEADING, TOP and START place a child alike, and so does BASELINE:
/// despite its name, it does not use the baselines of the children. Table::Axis still puts children
/// with different values into different groups.
enum class Alignment { UNDEFINED, LEADING, TRAILING, TOP, BOTTOM, START, END, BASELINE, FILL };

/// Converts the host's number of an alignment. Returns UNDEFINED for an unknown number.
Alignment AlignmentOfMode(int mode);
/// Returns where a child begins in cells that are `freeLength` pixels longer than the child.
int GetGravityOffset(Alignment alignment, int freeLength);

/// What a child asks for on one axis. Has nothing to do with the specs for measuring.
struct Spec {
    /// Returns a spec for `size` cells from `start` on. If `start` is UNDEFINED, the table looks
    /// for free cells.
    static Spec SpecFn(int start, int size = 1, Alignment alignment = Alignment::UNDEFINED,
                       float weight = 0);

    bool operator==(const Spec&) const = default;
    uint32_t HashCode() const;

    bool HasWeight() const { return !NearlyEqual(weight, 0); }
    /// Returns the alignment, or a default in place of UNDEFINED: FILL for a child with a weight,
    /// otherwise START for columns and BASELINE for rows. Despite its name, does not convert START
    /// and END to a side.
    Alignment GetAbsoluteAlignment(bool horizontal) const;
    /// Returns whether the cells may be larger than the child.
    bool CanStretch() const { return alignment != Alignment::UNDEFINED || HasWeight(); }

    bool startDefined = false;
    /// The cells that the child asks for; in a Cell, those that it has got. The default is one cell
    /// without a set start.
    Interval span{UNDEFINED, UNDEFINED + 1};
    Alignment alignment = Alignment::UNDEFINED;
    /// The child's share of the free space, relative to the weights of the other children.
    float weight = 0;
};

inline constexpr Spec UNDEFINED_SPEC;

}  // namespace KIVO::QOR::Table
