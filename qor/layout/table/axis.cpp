#include "qor/layout/table/axis.h"

#include <algorithm>
#include <cmath>
#include <unordered_map>

namespace KIVO::QOR::Table {

namespace {

struct ByHashCode {
    size_t operator()(const auto& key) const { return key.HashCode(); }
};

}  // namespace

void Axis::InvalidateStructure() {
    lastUsedLine_ = UNDEFINED;
    solver_.reset();
    locations_.clear();
    InvalidateValues();
}

void Axis::InvalidateValues() {
    lineMargins_.clear();
    laidOutSize_.reset();
    linksValid_ = false;
    locationsValid_ = false;
}

void Axis::SetDefinedCount(int count) {
    definedCount_ = count < 0 ? UNDEFINED : std::min(count, MAX_SIZE);
    InvalidateStructure();
}

int Axis::GetCount() const {
    if (lastUsedLine_ == UNDEFINED) {
        lastUsedLine_ = 0;
        for (const Cell& cell : cells_) {
            lastUsedLine_ = std::max(lastUsedLine_, cell.Along(axis_).span.max);
        }
    }
    return std::max(definedCount_, lastUsedLine_);
}

// Margins. ----------------------------------------------------------------------------------------

AxisSides Axis::GetOwnMargins(const UIComponent& child) const {
    const auto [before, after] = axis_.Margins(child);
    return {before == UNDEFINED ? 0 : before, after == UNDEFINED ? 0 : after};
}

AxisSides Axis::GetLineMargins(const Interval& span) {
    if (lineMargins_.empty()) {
        lineMargins_.resize(GetCount() + 1);
        for (const Cell& cell : cells_) {
            if (cell.IsShown()) {
                const AxisSides own = GetOwnMargins(*cell.child);
                int& before = lineMargins_[cell.Along(axis_).span.min].before;
                int& after = lineMargins_[cell.Along(axis_).span.max].after;
                before = std::max(before, own.before);
                after = std::max(after, own.after);
            }
        }
    }
    return {lineMargins_[span.min].before, lineMargins_[span.max].after};
}

AxisSides Axis::GetMargins(const Cell& cell) {
    return useLineMargins_ ? GetLineMargins(cell.Along(axis_).span) : GetOwnMargins(*cell.child);
}

// The lines. --------------------------------------------------------------------------------------

// Children with the same span and the same alignment form a group. The groups of a span share a
// link: the least and the greatest distance between the first and the last line of the span.

void Axis::BuildStructure() {
    std::unordered_map<Spec, size_t, ByHashCode> groupOfKey;
    std::unordered_map<Interval, size_t, ByHashCode> linkOfSpan;
    std::vector<Interval> spans;
    groups_.clear();
    groupOfCell_.clear();
    for (const Cell& cell : cells_) {
        const Spec& spec = cell.Along(axis_);
        const Spec key{.span = spec.span, .alignment = spec.alignment};
        const auto [group, isNewGroup] = groupOfKey.try_emplace(key, groups_.size());
        groupOfCell_.push_back(group->second);
        if (!isNewGroup) {
            continue;
        }
        const auto [link, isNewLink] = linkOfSpan.try_emplace(spec.span, spans.size());
        groups_.push_back({.alignment = spec.alignment, .link = link->second});
        if (isNewLink) {
            spans.push_back(spec.span);
        }
    }
    deltas_.assign(cells_.size(), 0);
    solver_.emplace(GetCount(), spans);
}

int Axis::Group::GetMaxSize() const {
    if (!canStretch) {
        return size;
    }
    // For a child that is longer than NO_LIMIT, the solver has to drop maximums, but not in a
    // BASELINE group. Hosts may rely on where the lines lie in both cases.
    return alignment == Alignment::BASELINE ? std::max(NO_LIMIT, size) : NO_LIMIT;
}

void Axis::ComputeLinks() {
    for (Group& group : groups_) {  // forget the values that depend on measured sizes
        group = {.alignment = group.alignment, .link = group.link};
    }
    for (size_t i = 0; i < cells_.size(); ++i) {
        const Cell& cell = cells_[i];
        const int64_t size = cell.IsShown() ? int64_t{axis_.MeasuredSize(*cell.child)} +
                                                  GetMargins(cell).Sum() + deltas_[i]
                                            : 0;
        Group& group = groups_[groupOfCell_[i]];
        group.size = std::max(group.size, SaturatedInt(size));
        group.canStretch = group.canStretch && cell.Along(axis_).CanStretch();
    }
    std::ranges::fill(solver_->Links(), LineSolver::Limits{INT_MIN, INT_MAX});
    for (const Group& group : groups_) {
        LineSolver::Limits& link = solver_->Links()[group.link];
        link.min = std::max(link.min, group.size);
        link.max = std::min(link.max, group.GetMaxSize());
    }
    linksValid_ = true;
}

int Axis::GetMeasure(uint32_t spec) {
    const int size = MeasureSpec::GetSize(spec);
    switch (MeasureSpec::GetMode(spec)) {
        case MeasureSpec::UNSPECIFIED:
            Solve({0, NO_LIMIT});
            break;
        case MeasureSpec::EXACTLY:
            Solve({size, size});
            break;
        case MeasureSpec::AT_MOST:
            Solve({0, size});
            break;
        default:
            return 0;
    }
    return locations_.back();
}

void Axis::Layout(int size) {
    if (laidOutSize_ != size) {
        Solve({size, size});
        laidOutSize_ = size;
    }
}

void Axis::Solve(LineSolver::Limits tableLimits) {
    laidOutSize_.reset();
    tableLimits_ = tableLimits;
    if (!solver_) {
        BuildStructure();
    }
    if (!linksValid_) {
        ComputeLinks();
    }
    if (std::ranges::any_of(cells_, [this](const Cell& cell) { return GetsDelta(cell); })) {
        SolveAndDistributeSpace();
    } else {
        solver_->Solve(tableLimits_);
    }
    locations_.resize(GetCount() + 1);
    for (int line = 0; line <= GetCount(); ++line) {
        locations_[line] = solver_->GetLocation(line);
    }
    locationsValid_ = true;
}

// Weights. ----------------------------------------------------------------------------------------

// A delta is the extra length that a child gets for its weight.

void Axis::SolveAndDistributeSpace() {
    // Solve without deltas first. That drops the maximums that contradict the sizes of the
    // children. So below, only a delta that is too large can make TrySolve fail.
    ShareOutDelta(0);
    solver_->Solve(tableLimits_);

    if (tableLimits_.min <= 0) {
        // The table has no least length, as under AT_MOST. It keeps the length of its content, and
        // the weights have no effect.
        return;
    }

    // Search for the greatest total of the deltas that fits. It is divided among the children of
    // all rows (or of all columns), so it can be a multiple of the free space. The search assumes
    // that no child gets more than the length of the table.
    int best = 0;
    int tooMuch = SaturatedInt(std::ssize(cells_) * tableLimits_.min + 1);
    int leastUntried = 0;
    while (leastUntried < tooMuch) {
        const int delta = leastUntried + (tooMuch - leastUntried) / 2;
        ShareOutDelta(delta);
        // Solve may have dropped the maximum for the whole table, so that is checked here too.
        if (solver_->TrySolve(tableLimits_) &&
            solver_->GetLocation(GetCount()) <= tableLimits_.max) {
            best = delta;
            leastUntried = delta + 1;
        } else {
            tooMuch = delta;
        }
    }
    ShareOutDelta(best);
    solver_->Solve(tableLimits_);
}

void Axis::ShareOutDelta(int total) {
    // Each child gets its part of what the children before it have left. So rounding loses nothing.
    int remaining = total;
    float remainingWeight = 0;
    for (const Cell& cell : cells_) {
        remainingWeight += cell.IsShown() ? cell.Along(axis_).weight : 0;
    }
    for (size_t i = 0; i < cells_.size(); ++i) {
        deltas_[i] = 0;
        if (GetsDelta(cells_[i])) {
            const float weight = cells_[i].Along(axis_).weight;
            deltas_[i] =
                TruncToInt(std::round(static_cast<float>(remaining) * weight / remainingWeight));
            remaining = SaturatingSubtract(remaining, deltas_[i]);
            remainingWeight -= weight;
        }
    }
    ComputeLinks();
}

// A child in its cell. ----------------------------------------------------------------------------

int Axis::GetCellSize(const Interval& span) {
    if (!locationsValid_) {  // a callback of a child has changed the table during this pass
        Solve(tableLimits_);
    }
    return locations_[span.max] - locations_[span.min];
}

int Axis::GetAvailableSize(size_t index) {
    const Cell& cell = cells_[index];
    return SaturatingSubtract(GetCellSize(cell.Along(axis_).span), GetMargins(cell).Sum());
}

Axis::Extent Axis::GetExtent(size_t index, bool mirrored) {
    const Cell& cell = cells_[index];
    const Spec& spec = cell.Along(axis_);
    const int64_t cellSize = GetCellSize(spec.span);
    const Alignment alignment = spec.GetAbsoluteAlignment(/*horizontal=*/!axis_.IsVertical());
    const AxisSides margins = GetMargins(cell);
    const int size = axis_.MeasuredSize(*cell.child);

    int64_t start = locations_[spec.span.min];
    start += GetGravityOffset(alignment, SaturatedInt(cellSize - size - margins.Sum()));
    start += mirrored ? margins.after : margins.before;
    return {SaturatedInt(start), alignment == Alignment::FILL ? GetAvailableSize(index) : size};
}

}  // namespace KIVO::QOR::Table
