#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <vector>

#include "qor/component/layout_axis.h"
#include "qor/layout/table/bounds.h"
#include "qor/layout/table/cell.h"
#include "qor/layout/table/line_solver.h"

namespace KIVO::QOR::Table {

/// The columns or the rows of a table: from the cells and the measured sizes of their children it
/// finds where the grid lines lie, and where each child stands between its two.
///
/// All is worked out when it is first asked for, and kept. No child is called.
class Axis {
public:
    struct Extent {
        int start = 0;
        int size = 0;
    };

    /// Whoever changes the cells invalidates the structure.
    Axis(LayoutAxis axis, const std::vector<Cell>& cells) : axis_(axis), cells_(cells) {}

    /// After a change of the spans or of the count.
    void InvalidateStructure();
    /// After a change of sizes or margins.
    void InvalidateValues();

    /// Limited to MAX_SIZE; a negative one is UNDEFINED.
    void SetDefinedCount(int count);
    int GetDefinedCount() const { return definedCount_; }
    /// The defined count, or more when the cells need more.
    int GetCount() const;

    /// The margins in the child's configuration; 0 for an UNDEFINED one.
    AxisSides GetOwnMargins(const UIComponent& child) const;
    /// The largest of those that begin at the first line of the span, and that end at its last.
    AxisSides GetLineMargins(const Interval& span);
    /// Which of the two count.
    void UseLineMargins(bool use) { useLineMargins_ = use; }
    /// The cell's child must still be there.
    AxisSides GetMargins(const Cell& cell);

    /// The place of the last line under a measure spec.
    int GetMeasure(uint32_t spec);
    /// Once more in the same size, it keeps the lines: the children that fill their cells have
    /// grown by their shares since, and would be given others on top.
    void Layout(int size);
    /// The lines as they were last found; none after a change of the structure.
    const std::vector<int>& GetLocations() const { return locations_; }

    /// Returns the length between the margins of the child in the cell at `index`. The child must
    /// be shown.
    int GetAvailableSize(size_t index);
    /// Returns where the child in the cell at `index` lies, from the leading edge. `mirrored` swaps
    /// its margins. The child must be shown.
    Extent GetExtent(size_t index, bool mirrored);

private:
    /// The children of one span and one alignment.
    struct Group {
        Bounds bounds;
        size_t link;  // shared by the groups of one span
    };

    void BuildStructure();
    void ComputeLinks();
    void Solve(LineSolver::Limits parent);
    int GetCellSize(const Interval& span);

    bool TakesShare(const Cell& cell) const {
        return cell.IsShown() && cell.Along(axis_).HasWeight();
    }
    /// Looks for the most that the weighted children can be given.
    void SolveAndDistributeSpace();
    void ShareOutDelta(int total);

    const LayoutAxis axis_;
    const std::vector<Cell>& cells_;
    int definedCount_ = UNDEFINED;
    bool useLineMargins_ = false;
    LineSolver::Limits parent_{0, MAX_SIZE};

    // The structure.
    mutable int maxIndex_ = UNDEFINED;
    std::optional<LineSolver> solver_;
    std::vector<Group> groups_;
    std::vector<size_t> groupOfCell_;

    // The values.
    std::vector<AxisSides> lineMargins_;  // of what begins, and of what ends at each line
    std::vector<int> deltas_;             // what each cell's weight has brought it
    std::vector<int> locations_;
    std::optional<int> laidOutIn_;  // the size, when the lines are those of a Layout
    bool linksValid_ = false;
    bool locationsValid_ = false;
};

}  // namespace KIVO::QOR::Table
