#pragma once

#include <vector>

#include "base/shared_data_pointer.h"
#include "qor/component/layout_axis.h"
#include "qor/component/ui_component.h"
#include "qor/layout/table/spec.h"

namespace KIVO::QOR::Table {

/// A child, and the spans that it was given. They lie between the lines 0 and MAX_SIZE.
struct Cell {
    bool operator==(const Cell& other) const {
        return child.Get() == other.child.Get() && column == other.column && row == other.row;
    }
    const Spec& Along(LayoutAxis axis) const { return axis.IsVertical() ? row : column; }
    /// False also when the child has ended.
    bool IsShown() const { return child && child->GetVisibility() != UIComponent::HIDDEN; }

    SharedDataPointer<UIComponent> child;
    Spec column;
    Spec row;
};

/// Hands out the spans of one child after the other. Children flow along the minor axis, into the
/// next cells that are free, and go on in the next line of the major one.
class CellFlow {
public:
    /// With a count of 0 each child begins a line.
    explicit CellFlow(int minorCount) : count_(minorCount), firstFree_(minorCount) {}

    /// Writes the two spans. A minor start beyond the last cell is ignored when the major one is
    /// left open.
    void Place(Spec& major, Spec& minor);

private:
    bool Fits(int minorSpan) const;

    int count_;
    std::vector<int> firstFree_;  // for each minor cell, the major line from which it is free
    int major_ = 0;
    int minor_ = 0;
};

}  // namespace KIVO::QOR::Table
