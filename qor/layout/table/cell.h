#pragma once

#include <vector>

#include "base/shared_data_pointer.h"
#include "qor/component/layout_axis.h"
#include "qor/component/ui_component.h"
#include "qor/layout/table/spec.h"

namespace KIVO::QOR::Table {

/// A child with the columns and rows that the table has given it: one or several of each. The
/// numbers of their grid lines are from 0 to MAX_SIZE.
struct Cell {
    bool operator==(const Cell& other) const {
        return child.Get() == other.child.Get() && column == other.column && row == other.row;
    }
    const Spec& Along(LayoutAxis axis) const { return axis.IsVertical() ? row : column; }
    /// Returns false also if the child no longer exists.
    bool IsShown() const { return child && child->GetVisibility() != UIComponent::HIDDEN; }

    SharedDataPointer<UIComponent> child;
    Spec column;
    Spec row;
};

/// Gives cells to the children, one child after another. Each takes the next free cells of a row;
/// when the row is full, the next row follows. In a vertical table, columns take the place of rows.
///
/// The minor axis runs along a row, the major axis from one row to the next.
class CellFlow {
public:
    /// `minorCount` is the number of cells in a row. If it is 0, each child begins a new row.
    explicit CellFlow(int minorCount) : minorCount_(minorCount), firstFree_(minorCount) {}

    /// Replaces the spans that a child asks for by those that it gets.
    void Place(Spec& major, Spec& minor);

private:
    bool Fits(int minorSize) const;

    int minorCount_;
    std::vector<int> firstFree_;  // for each cell of a row, the first row in which it is free
    // Where the search for the next child's cells begins: behind the cells of the previous child.
    int majorStart_ = 0;
    int minorStart_ = 0;
};

}  // namespace KIVO::QOR::Table
