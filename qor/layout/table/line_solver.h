#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

#include "qor/layout/table/spec.h"

namespace KIVO::QOR::Table {

/// Finds the lowest places for the grid lines of one axis that keep them in order, and keep each
/// link between its two sizes.
///
/// Each demand is an arc: the line where it ends lies at least its value behind the line where it
/// begins. A maximum is an arc that runs backwards, with a negative value.
class LineSolver {
public:
    struct Limits {
        int min = 0;
        int max = 0;
    };

    /// For the lines 0 to `count`. The spans of the links are distinct, and lie within these.
    LineSolver(int count, const std::vector<Interval>& spans);

    /// The limits of each span.
    std::vector<Limits>& Links() { return links_; }

    /// Where demands contradict each other, drops maximums one by one. They stay dropped.
    void Solve(Limits parent);
    /// Drops nothing. False when there is no solution: the lines are of no use then.
    bool TrySolve(Limits parent);
    int GetLocation(int line) const { return SaturatedInt(locations_[line]); }

private:
    // In place of the index of a link.
    static constexpr int ORDER = -1;
    static constexpr int PARENT = -2;

    struct Arc {
        Interval span;
        int link = ORDER;
        int64_t value = 0;
        bool valid = true;
        bool culprit = false;

        bool IsMaximum() const { return span.min > span.max; }
    };
    enum class Progress { SETTLED, MOVED, DRIFTING };

    /// So that one pass carries a change along any chain of these arcs.
    void AppendSorted(const std::vector<Arc>& arcs);
    /// One pass over all arcs. Those that move a line become culprits.
    Progress Relax();
    /// Invalidates the first maximum that conflicts with other demands. Returns false if there is
    /// none.
    bool DropConflictingMaximum();

    std::vector<Limits> links_;
    std::vector<Arc> arcs_;  // the minimums, then the maximums
    std::vector<int64_t> locations_;
    std::vector<int64_t> previous_;  // the locations before a pass
};

}  // namespace KIVO::QOR::Table
