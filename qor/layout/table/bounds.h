#pragma once

#include "qor/layout/table/spec.h"

namespace KIVO::QOR::Table {

/// How far the children of one group reach before and after the line on which they are aligned.
/// Sizes include the margins.
///
/// A group without an alignment holds children that fill and others that do not. It is aligned on
/// its leading edge.
class Bounds {
public:
    /// The alignment of the children's specs.
    explicit Bounds(Alignment alignment) : alignment_(alignment) {}

    void Reset() { *this = Bounds(alignment_); }
    void Include(const Spec& spec, int size, bool hidden);

    int GetMinSize() const;
    /// MAX_SIZE when all children can stretch.
    int GetMaxSize() const;
    /// Where a shown child of this size begins in the group.
    int GetOffset(int size) const;

private:
    bool IsBaseline() const { return alignment_ == Alignment::BASELINE; }

    Alignment alignment_;
    int before_ = UNDEFINED;
    int after_ = UNDEFINED;
    int largest_ = UNDEFINED;  // in the two above, a hidden or negative size can outweigh it
    bool canStretch_ = true;
};

}  // namespace KIVO::QOR::Table
