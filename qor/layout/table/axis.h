#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <vector>

#include "qor/component/layout_axis.h"
#include "qor/layout/table/cell.h"
#include "qor/layout/table/line_solver.h"

namespace KIVO::QOR::Table {

/// Computes the columns or the rows of a table: where the grid lines lie, and where each child lies
/// between the first and the last line of its span.
///
/// - Span: the columns or the rows that a child takes.
/// - Group: the children with the same span and the same alignment.
/// - Link: the least and the greatest distance between the two lines of a span.
/// - Delta: the extra length that a child gets for its weight.
///
/// GetMeasure and Layout compute the lines for a length of the table. They put the children into
/// groups, derive the links from the measured sizes, and let a LineSolver find the lines. If some
/// children have a weight, a binary search finds the greatest total delta that fits.
///
/// Results are kept until InvalidateStructure or InvalidateValues is called. The children are only
/// read: their owner measures and places them.
class Axis {
public:
    struct Extent {
        int start = 0;
        int size = 0;
    };

    /// `cells` stays with the caller, who calls InvalidateStructure after each change of it.
    Axis(LayoutAxis axis, const std::vector<Cell>& cells) : axis_(axis), cells_(cells) {}

    /// To be called after a change of the spans or of the count.
    void InvalidateStructure();
    /// To be called after a change of measured sizes or margins.
    void InvalidateValues();

    /// Sets the number of columns or rows, at most MAX_SIZE. A negative count is stored as
    /// UNDEFINED.
    void SetDefinedCount(int count);
    int GetDefinedCount() const { return definedCount_; }
    /// Returns the defined count, or more if the cells need more.
    int GetCount() const;

    /// Returns the margins in the child's configuration, with 0 for an UNDEFINED margin.
    AxisSides GetOwnMargins(const UIComponent& child) const;
    /// Returns the largest leading margin of the children that begin at the first line of `span`,
    /// and the largest trailing margin of those that end at its last line.
    AxisSides GetLineMargins(const Interval& span);
    /// Sets whether GetMargins returns the line margins instead of the child's own.
    void UseLineMargins(bool use) { useLineMargins_ = use; }
    /// The child of the cell must still exist.
    AxisSides GetMargins(const Cell& cell);

    /// Computes the lines for a measure spec. Returns the length that the table takes.
    int GetMeasure(uint32_t spec);
    /// Computes the lines for a table of this length. A further call with the same length keeps
    /// them: by then, the measured sizes of the children include the deltas.
    void Layout(int size);
    /// Returns the positions of the lines as last computed; empty after a change of the structure.
    const std::vector<int>& GetLocations() const { return locations_; }

    /// Returns the length between the margins of the child in the cell at `index`. The child must
    /// be shown.
    int GetAvailableSize(size_t index);
    /// Returns where the child in the cell at `index` lies, from the leading edge. `mirrored` swaps
    /// its margins, for columns that run from right to left. The child must be shown.
    Extent GetExtent(size_t index, bool mirrored);

private:
    struct Group {
        /// Returns the greatest length that the cells may have.
        int GetMaxSize() const;

        Alignment alignment;
        size_t link;             // index in LineSolver::Links; groups of a span share a link
        int size = UNDEFINED;    // size of the largest child, with its margins
        bool canStretch = true;  // whether the cells may be larger than all children
    };

    void BuildStructure();
    void ComputeLinks();
    void Solve(LineSolver::Limits tableLimits);
    int GetCellSize(const Interval& span);

    bool GetsDelta(const Cell& cell) const {
        return cell.IsShown() && cell.Along(axis_).HasWeight();
    }
    /// Gives the children with a weight as much extra length as fits.
    void SolveAndDistributeSpace();
    /// Divides `total` pixels by weight, and computes the links again.
    void ShareOutDelta(int total);

    const LayoutAxis axis_;
    const std::vector<Cell>& cells_;
    int definedCount_ = UNDEFINED;
    bool useLineMargins_ = false;
    // The least and the greatest length of the table, as last given to Solve.
    LineSolver::Limits tableLimits_{0, NO_LIMIT};

    // The structure, which depends on the spans and the count.
    mutable int lastUsedLine_ = UNDEFINED;  // by a cell; UNDEFINED until GetCount needs it
    std::optional<LineSolver> solver_;
    std::vector<Group> groups_;
    std::vector<size_t> groupOfCell_;

    // The values, which also depend on measured sizes and margins.
    std::vector<AxisSides> lineMargins_;  // for each line, of the children that begin or end there
    std::vector<int> deltas_;             // one delta for each cell
    std::vector<int> locations_;
    std::optional<int> laidOutSize_;  // argument of Layout, if that has computed the present lines
    bool linksValid_ = false;
    bool locationsValid_ = false;
};

}  // namespace KIVO::QOR::Table
