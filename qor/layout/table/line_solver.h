#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

#include "qor/layout/table/spec.h"

namespace KIVO::QOR::Table {

/// Finds the positions of the grid lines on one axis: the lowest ones at which the lines are in
/// order and all links hold.
///
/// - Link: the least and the greatest distance between two lines.
/// - Arc: a demand that the line where the arc ends lies at least `value` behind the line where it
///   begins. Each link has two arcs, for its minimum and its maximum. A maximum is an arc that runs
///   backwards, with a negative value.
///
/// The solver begins with all lines at 0. In each pass it moves the lines that violate an arc,
/// until all arcs hold or it is clear that they contradict each other.
class LineSolver {
public:
    struct Limits {
        int min = 0;
        int max = 0;
    };

    /// Creates the lines 0 to `count`, and a link for each span. The spans are distinct, and lie
    /// within these lines.
    LineSolver(int count, const std::vector<Interval>& spans);

    /// The limits of each link, in the order of the spans. The caller sets them before it solves.
    std::vector<Limits>& Links() { return links_; }

    /// Finds the positions. `parent` limits the distance of the first and the last line. While the
    /// arcs contradict each other, drops maximums one by one. They stay dropped in later calls.
    void Solve(Limits parent);
    /// Like Solve, but drops nothing. Returns false if the arcs contradict each other; the
    /// positions are useless then.
    bool TrySolve(Limits parent);
    int GetLocation(int line) const { return SaturatedInt(locations_[line]); }

private:
    // Values of Arc::link for arcs that belong to no link.
    static constexpr int ORDER = -1;   // keeps a line from lying before the previous line
    static constexpr int PARENT = -2;  // limits the distance of the first and the last line

    struct Arc {
        Interval span;
        int link = ORDER;  // index in links_, or one of the values above
        int64_t value = 0;
        bool valid = true;     // false once the arc was dropped
        bool culprit = false;  // set when the arc moves a line

        bool IsMaximum() const { return span.min > span.max; }
    };
    /// The result of a pass. DRIFTING: all lines have moved by the same distance, and would go on
    /// to do so in each further pass.
    enum class Progress { SETTLED, MOVED, DRIFTING };

    /// Appends the arcs to arcs_, in an order in which a single pass carries a change along any
    /// chain of them.
    void AppendSorted(const std::vector<Arc>& arcs);
    /// Runs one pass: moves the lines that violate an arc, and marks these arcs as culprits.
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
