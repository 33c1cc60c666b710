#include "qor/layout/table/line_solver.h"

#include <algorithm>

namespace KIVO::QOR::Table {

LineSolver::LineSolver(int count, const std::vector<Interval>& spans)
    : links_(spans.size()), locations_(count + 1) {
    // A link limits the distance of two lines. It gets an arc for its minimum, and one in the other
    // direction for its maximum.
    std::vector<Arc> minimums;
    std::vector<Arc> maximums;
    const auto include = [&](const Interval& span, int link) {
        if (span.Size() != 0) {
            minimums.push_back({span, link});
            maximums.push_back({span.Inverse(), link});
        }
    };

    // Lines without a link to the next one get an arc that keeps them in order.
    std::vector<bool> linkedToNext(count);
    for (int link = 0; link < std::ssize(spans); ++link) {
        include(spans[link], link);
        if (spans[link].Size() == 1) {
            linkedToNext[spans[link].min] = true;
        }
    }
    for (int line = 0; line < count; ++line) {
        if (!linkedToNext[line]) {
            minimums.push_back({{line, line + 1}, ORDER});
        }
    }
    include({0, count}, PARENT);
    AppendSorted(minimums);
    AppendSorted(maximums);
}

void LineSolver::AppendSorted(const std::vector<Arc>& arcs) {
    // For each line, the arcs that begin there and have not been visited yet; the next one is last.
    std::vector<std::vector<int>> unvisited(locations_.size());
    for (int i = static_cast<int>(arcs.size()) - 1; i >= 0; --i) {
        unvisited[arcs[i].span.min].push_back(i);
    }

    // Sort topologically: visit the arcs depth first, and fill arcs_ from the back. There are no
    // cycles, since all these arcs run in the same direction.
    arcs_.resize(arcs_.size() + arcs.size());
    auto freeSlot = arcs_.rbegin();
    std::vector<int> path;  // the arcs that lead from `start` to `line`
    for (int start = 0; start < std::ssize(unvisited); ++start) {
        for (int line = start; !unvisited[line].empty() || !path.empty();) {
            if (!unvisited[line].empty()) {
                path.push_back(unvisited[line].back());
                unvisited[line].pop_back();
                line = arcs[path.back()].span.max;
            } else {  // all arcs that follow the last one are in their places
                *freeSlot++ = arcs[path.back()];
                line = arcs[path.back()].span.min;
                path.pop_back();
            }
        }
    }
}

void LineSolver::Solve(Limits parent) {
    while (!TrySolve(parent) && DropConflictingMaximum()) {
    }
}

bool LineSolver::TrySolve(Limits parent) {
    for (Arc& arc : arcs_) {
        if (arc.link != ORDER) {
            const Limits& limits = arc.link == PARENT ? parent : links_[arc.link];
            arc.value = arc.IsMaximum() ? -int64_t{limits.max} : limits.min;
        }
    }
    std::ranges::fill(locations_, 0);
    Progress progress = Progress::MOVED;
    for (size_t pass = 0; pass < locations_.size() && progress == Progress::MOVED; ++pass) {
        progress = Relax();
    }
    return progress == Progress::SETTLED;
}

LineSolver::Progress LineSolver::Relax() {
    previous_ = locations_;
    for (Arc& arc : arcs_) {
        const int64_t candidate = locations_[arc.span.min] + arc.value;
        if (arc.valid && candidate > locations_[arc.span.max]) {
            locations_[arc.span.max] = candidate;
            arc.culprit = true;
        }
    }
    // When all lines have moved by the same distance, each further pass would do just the same.
    const int64_t shift = locations_[0] - previous_[0];
    const auto shifted = [shift](int64_t now, int64_t before) { return now - before == shift; };
    if (!std::ranges::equal(locations_, previous_, shifted)) {
        return Progress::MOVED;
    }
    return shift == 0 ? Progress::SETTLED : Progress::DRIFTING;
}

bool LineSolver::DropConflictingMaximum() {
    for (Arc& arc : arcs_) {
        arc.culprit = false;
    }
    // TrySolve has already moved all other lines to their places. Only lines that are part of a
    // contradiction, or that depend on one, still move.
    for (size_t pass = 0; pass < locations_.size() && Relax() == Progress::MOVED; ++pass) {
    }
    const auto culprit =
        std::ranges::find_if(arcs_, [](const Arc& arc) { return arc.culprit && arc.IsMaximum(); });
    if (culprit == arcs_.end()) {
        return false;
    }
    culprit->valid = false;
    return true;
}

}  // namespace KIVO::QOR::Table
