/*
 * Turns raw settings into specs and alignments, and settles which default or offset an alignment
 * means.
 */
#include "qor/layout/table/spec.h"

#include <iterator>

namespace KIVO::QOR::Table {

Alignment AlignmentOfMode(int mode) {
    // The host's number is the index, so the order matters: 4 gives FILL, 5 gives UNDEFINED.
    constexpr Alignment BY_MODE[] = {Alignment::UNDEFINED, Alignment::LEADING, Alignment::TRAILING,
                                     Alignment::BASELINE, Alignment::FILL};
    return mode >= 0 && mode < std::ssize(BY_MODE) ? BY_MODE[mode] : Alignment::UNDEFINED;
}

int GetGravityOffset(Alignment alignment, int freeLength) {
    const bool isTrailing = alignment == Alignment::TRAILING || alignment == Alignment::BOTTOM ||
                            alignment == Alignment::END;
    return isTrailing ? freeLength : 0;
}

Spec Spec::SpecFn(int start, int size, Alignment alignment, float weight) {
    // The size survives an UNDEFINED start: size 2 gives the span INT_MIN to INT_MIN + 2.
    return {start != UNDEFINED, {start, SaturatingAdd(start, size)}, alignment, weight};
}

uint32_t Spec::HashCode() const {
    // Leaves out the weight, so specs that differ only there share a hash.
    return span.HashCode() * 31 + static_cast<uint32_t>(alignment);
}

Alignment Spec::GetAbsoluteAlignment(bool horizontal) const {
    if (alignment != Alignment::UNDEFINED) {
        return alignment;
    }
    if (HasWeight()) {
        return Alignment::FILL;
    }
    return horizontal ? Alignment::START : Alignment::BASELINE;
}

}  // namespace KIVO::QOR::Table
