/*
 * Keeps the children of one lane in order and caches the lines at its two ends. Push and Pop
 * change one end and mark its line as INVALID_LINE, and GetLine works it out again from the
 * outermost child when it is next needed. In an empty lane the same two fields hold the line given
 * to SetLine. Sides are -1 and 1, so they also serve as signs in calculations. Edges and lengths
 * come from the manager, which is why most functions check for it first.
 */
#include "qor/list/layout/staggered/ui_lane_info.h"

#include "base/logger.h"
#include "qor/list/layout/staggered/ui_list_staggered_grid_layout_manager.h"

namespace KIVO::QOR {
namespace {

using Config = UIListStaggeredGridLayoutConfig;

constexpr int START = UIListLayoutManager::LayoutState::LAYOUT_START;
constexpr int END = UIListLayoutManager::LayoutState::LAYOUT_END;

/// Returns the child's configuration. If it has none, writes an error to the log and returns null.
/// `operation` and `viewName` are the names that the log has for the function and the child.
Config* RequireConfig(const UIComponent* view, const char* operation, const char* viewName) {
    // One lookup covers a missing child as well as a missing configuration; the log then tells
    // them apart by `viewName` or "lp".
    Config* config = Config::Of(view);
    if (config == nullptr) {
        LogError("UILaneInfo:%s %s is nullptr", operation, view == nullptr ? viewName : "lp");
    }
    return config;
}

}  // namespace

UILaneInfo::UILaneInfo(int index, UIListStaggeredGridLayoutManager* manager)
    : index_(index), layoutManager_(manager) {}

// The lines. --------------------------------------------------------------------------------------

int UILaneInfo::GetLine(int side, int def) {
    if (CachedLine(side) == INVALID_LINE && !views_.empty()) {
        CalculateCachedLine(side);
    }
    return CachedLine(side) != INVALID_LINE ? CachedLine(side) : def;
}

// In an empty lane nothing is recalculated, so this returns the line from SetLine, or INVALID_LINE
// if there is none.
int UILaneInfo::GetNewestLine(int side) {
    CalculateCachedLine(side);
    return CachedLine(side);
}

void UILaneInfo::CalculateCachedLine(int side) {
    const char* operation = side == START ? "CalculateCachedStart" : "CalculateCachedEnd";
    if (views_.empty()) {
        LogInfo("UILaneInfo:%s views_.size()=%d", operation, GetViewsSize());
        return;
    }
    const UIComponent* view = GetViewFrom(side);
    if (view == nullptr || !layoutManager_) {
        const char* viewName = side == START ? "startView" : "endView";
        LogError("UILaneInfo:%s %s == nullptr", operation,
                 view == nullptr ? viewName : "layoutManager_");
        return;
    }
    // A reference into the cache: the plain edge is already stored when one of the returns below
    // is taken.
    int& line = CachedLine(side);
    line = layoutManager_->GetChildEdge(view, side);

    const Config* config = Config::Of(view);
    if (config == nullptr) {
        LogError("UILaneInfo:%s lp == nullptr", operation);
        return;
    }
    if (!config->IsFullLane()) {
        return;
    }
    // The gap that a full-lane item has left in this lane belongs to the lane.
    const FullLaneItem* record =
        layoutManager_->laneIndexHelper_.GetFullLaneItem(config->GetListViewLayoutPosition());
    if (record != nullptr && record->gapDir_ == side) {
        // `side` moves the line outwards: with a gap of 20, a start edge of 100 becomes 80 and an
        // end edge of 300 becomes 320. The sum has 64 bits and is then limited to the range of
        // int.
        line = SaturatedInt(line + side * int64_t{record->GetGapForLane(index_)});
    }
}

void UILaneInfo::OnOffset(int delta) {
    for (int* line : {&cachedStart_, &cachedEnd_}) {
        // An unknown line has to stay INVALID_LINE. Shifted, it would pass for a real coordinate
        // and GetLine would not recalculate it.
        if (*line != INVALID_LINE) {
            *line = SaturatingAdd(*line, delta);
        }
    }
}

void UILaneInfo::CacheReferenceLineAndClear(bool reverse, int offset) {
    const int side = reverse ? END : START;
    // Has to be read before Clear, which drops both the children and the cached lines it comes
    // from.
    const int reference = GetLine(side);
    Clear();
    if (reference == INVALID_LINE || !layoutManager_ ||
        layoutManager_->GetDistanceBeyondPadding(side, reference) < 0) {
        return;
    }
    // Both lines get the same value, so the next fill can start from it in either direction. A
    // reference of -40 with an offset of 10 leaves both at -30.
    SetLine(reference);
    if (offset != INVALID_LINE) {
        OnOffset(offset);
    }
}

// The children. -----------------------------------------------------------------------------------

void UILaneInfo::Push(int side, UIComponent* view) {
    if (view != nullptr && !layoutManager_) {
        return;  // without a manager, only a null child is logged
    }
    Config* config = RequireConfig(view, side == START ? "PrependToLane" : "AppendToLane", "view");
    if (config == nullptr) {
        return;
    }
    // A full-lane child is pushed to several lanes, but its configuration holds one, so it names
    // the lane that took it last.
    config->SetLaneInfo(this);
    // A line from SetLine is only the starting point of an empty lane. Both sides are reset here,
    // because the reset below covers just the side of the new child and the other would keep the
    // old line.
    if (views_.empty()) {
        InvalidateCache();
    }
    views_.emplace(side == START ? views_.begin() : views_.end(), view);
    CachedLine(side) = INVALID_LINE;
    deletedSize_ = SaturatingAdd(deletedSize_, DeletedSizeOf(view));
}

void UILaneInfo::Pop(int side) {
    if (views_.empty() || !layoutManager_) {
        return;
    }
    const UIComponent* view = GetViewFrom(side);
    Config* config = side == START ? RequireConfig(view, "PopStart", "start")
                                   : RequireConfig(view, "PopEnd", "end");
    if (config == nullptr) {
        return;
    }
    config->SetLaneInfo(nullptr);
    // Takes back what Push added for a removed or changed item; for other items this subtracts 0.
    deletedSize_ = SaturatingSubtract(deletedSize_, DeletedSizeOf(view));
    views_.erase(side == START ? views_.begin() : views_.end() - 1);
    CachedLine(side) = INVALID_LINE;
    // The last child also defined the line at the opposite side, so that one is dropped too.
    if (views_.empty()) {
        InvalidateCache();
    }
}

// Unlike Pop, this does not touch the configurations of the children.
void UILaneInfo::Clear() {
    views_.clear();
    InvalidateCache();
    deletedSize_ = 0;
}

UIComponent* UILaneInfo::GetViewAt(int index) const {
    return index >= 0 && index < GetViewsSize() ? views_[index].Get() : nullptr;
}

UIComponent* UILaneInfo::GetViewFrom(int side, int depth) const {
    // With five children, depth 1 from the end is index 3. A depth beyond the last child gives an
    // index out of range, for which GetViewAt returns null.
    return GetViewAt(side == START ? depth : GetViewsSize() - 1 - depth);
}

// Uses the configuration and the manager without a check, so callers have to make sure of both
// first, as Push and Pop do.
int UILaneInfo::DeletedSizeOf(const UIComponent* view) const {
    const Config* config = Config::Of(view);
    return config->IsListItemRemoved() || config->IsListItemChanged()
               ? layoutManager_->orientationHelper_->GetAdornedMeasurement(view)
               : 0;
}

// Visible items. ----------------------------------------------------------------------------------

int UILaneInfo::Find(Wanted wanted, Showing showing) const {
    if (!layoutManager_) {
        return 0;  // not -1: callers may rely on it
    }
    // The first item lies at the start of the lane; at its end if the reverse flag is set.
    const int firstSide = layoutManager_->GetReverseLayoutChild() ? END : START;
    // Negating a side gives the opposite one, so the last item is simply the first match when
    // searching from the other end.
    const int side = wanted == FIRST ? firstSide : -firstSide;
    for (int depth = 0; depth < GetViewsSize(); ++depth) {
        const UIComponent* view = GetViewFrom(side, depth);
        if (view != nullptr && IsInView(view, showing)) {
            return UIListLayoutManager::GetLayoutPosition(view);
        }
    }
    return -1;
}

bool UILaneInfo::IsInView(const UIComponent* view, Showing showing) const {
    const UIOrientationHelper& helper = *layoutManager_->orientationHelper_;
    const int start = helper.GetStartAfterPadding();
    const int end = helper.GetEndAfterPadding();
    const int childStart = helper.GetAdornedStart(view);
    const int childEnd = helper.GetAdornedEnd(view);
    const bool inside = childStart >= start && childEnd <= end;
    if (showing == Showing::PART) {
        // With paddings at 0 and 100, a child from 80 to 120 counts, and so does one from 100 to
        // 140 that only touches the edge. A child from 20 to 60 does not, as it is wholly inside.
        return childStart <= end && childEnd >= start && !inside;
    }
    return layoutManager_->IsInView(view) && (showing == Showing::ANY || inside);
}

UIComponent* UILaneInfo::GetFocusableViewAfter(int referencePosition, int side) const {
    if (!layoutManager_) {
        return nullptr;
    }
    const int itemDirection = layoutManager_->ItemDirectionTo(side);
    // Goes from the outermost child inwards, so the last candidate is the nearest one.
    UIComponent* candidate = nullptr;
    for (int depth = 0; depth < GetViewsSize(); ++depth) {
        UIComponent* view = GetViewFrom(side, depth);
        if (view == nullptr) {
            continue;
        }
        // 64 bits keep the subtraction below from overflowing. Multiplying by the direction makes
        // the result positive for items beyond the reference, whether positions rise or fall
        // towards `side`.
        const int64_t position = UIListLayoutManager::GetLayoutPosition(view);
        const bool isBeyondReference = (position - referencePosition) * itemDirection > 0;
        // With reference 5, rising positions and children 9, 8, 6, 4 from the outside, the search
        // stops at 4 and returns 6. If 8 were not focusable, it would stop there and return 9.
        if (!isBeyondReference || !view->IsFocusable()) {
            break;
        }
        candidate = view;
    }
    return candidate;
}

}  // namespace KIVO::QOR
