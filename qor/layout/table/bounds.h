#pragma once

#include "qor/layout/table/spec.h"

namespace KIVO::QOR::Table {

/// The size of one group of children (see Axis): how far they reach before and after the common
/// line on which they are aligned. Sizes include the margins.
///
/// A group without an alignment is aligned on its leading edge. It can hold both children that fill
/// their cells because of a weight, and children that do not.
class Bounds {
public:
    /// `alignment` is that in the specs of all children of the group.
    explicit Bounds(Alignment alignment) : alignment_(alignment) {}

    void Reset() { *this = Bounds(alignment_); }
    /// Adds a child with this spec and size.
    void Include(const Spec& spec, int size, bool hidden);

    int GetMinSize() const;
    /// Returns the minimum size if a child cannot stretch. Otherwise returns at least MAX_SIZE,
    /// which is no limit.
    int GetMaxSize() const;
    /// Returns where a shown child of this size begins in the group.
    int GetOffset(int size) const;

private:
    bool IsBaseline() const { return alignment_ == Alignment::BASELINE; }

    Alignment alignment_;
    int before_ = UNDEFINED;
    int after_ = UNDEFINED;
    // The largest size. before_ and after_ can lose it when another child is hidden or has a
    // negative size.
    int largest_ = UNDEFINED;
    bool canStretch_ = true;
};

}  // namespace KIVO::QOR::Table
