// The grid's scroll bar, dragging, focus and accessibility, all in terms of groups and lanes. A
// group is a line of items across the lanes, such as a row of a vertical grid.
#include <cmath>
#include <cstdlib>

#include "base/logger.h"
#include "qor/device/barrierfree_records.h"
#include "qor/list/layout/focus_direction.h"
#include "qor/list/layout/grid/ui_list_grid_layout_manager.h"
#include "qor/list/ui_state.h"

namespace KIVO::QOR {
namespace {

/// The lanes from `start` up to, but not including, `end`.
struct LaneRange {
    explicit LaneRange(const UIListGridLayoutConfig& config)
        : start(config.GetLaneIndex()), end(start + GetOccupiedLaneCount(config.GetLaneSize())) {}

    bool operator==(const LaneRange&) const = default;
    /// Returns how many lanes both have in common, or minus the number of lanes between them.
    int Overlap(const LaneRange& other) const {
        return std::min(end, other.end) - std::max(start, other.start);
    }

    int start;
    int end;
};

/// A child to which the focus may go.
struct Candidate {
    /// A candidate with more common lanes is better. If both have as many, the left one is better,
    /// or in a horizontal list the upper one.
    bool Beats(const Candidate& other, bool areLanesMirrored) const {
        if (overlap != other.overlap) {
            return overlap > other.overlap;
        }
        return areLanesMirrored ? lanes.start > other.lanes.start
                                : lanes.start <= other.lanes.start;
    }

    UIComponent* view;
    LaneRange lanes;
    int overlap;  // with the lanes of the focused child
};

}  // namespace

// The scroll bar. ---------------------------------------------------------------------------------

int UIListGridLayoutManager::ComputeHorizontalScrollOffset(
    const std::shared_ptr<UIState>& state) const {
    return reckonScrollbarInfoWithLanes_
               ? ComputeScrollOffsetWithLaneInfo(state)
               : UIListLinearLayoutManager::ComputeHorizontalScrollOffset(state);
}

int UIListGridLayoutManager::ComputeHorizontalScrollRange(
    const std::shared_ptr<UIState>& state) const {
    return reckonScrollbarInfoWithLanes_
               ? ComputeScrollRangeWithLaneInfo(state)
               : UIListLinearLayoutManager::ComputeHorizontalScrollRange(state);
}

int UIListGridLayoutManager::ComputeVerticalScrollOffset(
    const std::shared_ptr<UIState>& state) const {
    return reckonScrollbarInfoWithLanes_
               ? ComputeScrollOffsetWithLaneInfo(state)
               : UIListLinearLayoutManager::ComputeVerticalScrollOffset(state);
}

int UIListGridLayoutManager::ComputeVerticalScrollRange(
    const std::shared_ptr<UIState>& state) const {
    return reckonScrollbarInfoWithLanes_
               ? ComputeScrollRangeWithLaneInfo(state)
               : UIListLinearLayoutManager::ComputeVerticalScrollRange(state);
}

std::optional<UIListGridLayoutManager::ShownGroups> UIListGridLayoutManager::FindShownGroups(
    const std::shared_ptr<UIState>& state) const {
    if (state == nullptr || state->GetListItemCount() == 0 || GetShownChildCount() == 0) {
        return std::nullopt;
    }
    // A scroll bar that is not smooth counts whole groups: only those that are completely visible,
    // if there are any.
    const bool completelyVisible = !IsSmoothScrollbarEnabled();
    const UIComponent* startChild =
        FindFirstShowedChildClosestToStart(completelyVisible, /*acceptPartiallyVisible=*/true);
    const UIComponent* endChild =
        FindFirstShowedChildClosestToEnd(completelyVisible, /*acceptPartiallyVisible=*/true);
    if (startChild == nullptr || endChild == nullptr || !KnowsLanes()) {
        return std::nullopt;
    }
    const int startGroup = GetGroupInData(GetLayoutPosition(startChild));
    const int endGroup = GetGroupInData(GetLayoutPosition(endChild));
    const auto [firstShown, lastShown] = std::minmax({startGroup, endGroup});
    const int last = GetGroupInData(state->GetListItemCount() - 1);
    return ShownGroups{.before = std::max(0, shouldReverseLayout_ ? last - lastShown : firstShown),
                       .shown = lastShown - firstShown + 1,
                       .total = last + 1,
                       .start = orientationHelper_->GetAdornedStart(startChild),
                       .end = orientationHelper_->GetAdornedEnd(endChild)};
}

int UIListGridLayoutManager::ComputeScrollOffsetWithLaneInfo(
    const std::shared_ptr<UIState>& state) const {
    const auto groups = FindShownGroups(state);
    if (!groups) {
        return 0;
    }
    if (!IsSmoothScrollbarEnabled()) {
        return groups->before;
    }
    const int64_t hiddenLength =
        int64_t{orientationHelper_->GetStartAfterPadding()} - groups->start;
    // Unlike in the range, a negative average counts without its sign: callers may rely on that.
    return TruncToInt(
        std::round(groups->before * std::abs(groups->AverageLength()) + hiddenLength));
}

int UIListGridLayoutManager::ComputeScrollRangeWithLaneInfo(
    const std::shared_ptr<UIState>& state) const {
    const auto groups = FindShownGroups(state);
    if (!groups) {
        return 0;
    }
    return IsSmoothScrollbarEnabled() ? TruncToInt(groups->total * groups->AverageLength())
                                      : groups->total;
}

// Dragging. ---------------------------------------------------------------------------------------

void UIListGridLayoutManager::PrepareForDrop(UIComponent& /*view*/, UIComponent& /*target*/,
                                             int /*x*/, int /*y*/) {
    ResolveShouldLayoutReverse();
    // Keep the first group in its place, even if the items then form other groups.
    if (const UIComponent* first = GetShownChildOfIndex(0)) {
        ScrollToPositionWithOffset(
            GetLayoutPosition(first),
            GetSpaceToPadding(GetHeadSide(), GetChildEdge(first, GetHeadSide())));
    }
}

// Focus. ------------------------------------------------------------------------------------------

UIComponent* UIListGridLayoutManager::OnFindFocusFailed(
    UIComponent* focused, int direction, const std::shared_ptr<UICachePolicy>& cachePolicy,
    const std::shared_ptr<UIState>& state) {
    const UIComponent* child = FindContainingChildView(focused);
    if (child == nullptr) {
        return nullptr;
    }
    // This lays out more groups on the side of the search.
    const UIComponent* outermost =
        UIListLinearLayoutManager::OnFindFocusFailed(focused, direction, cachePolicy, state);
    if (outermost == nullptr) {
        return nullptr;
    }
    if (GetLayoutConfig(child) == nullptr) {
        LogError("UIListLinearLayoutManager:%s UIListGridLayoutConfig is nullptr", __func__);
        return nullptr;
    }
    const bool toEnd =
        GetOrientationFromFocusDirection(*this, direction) == LayoutState::LAYOUT_END;
    const bool isFirstChildOutermost = toEnd == shouldReverseLayout_;
    return FindChildInLanesOf(*child, isFirstChildOutermost, cachePolicy, state);
}

UIComponent* UIListGridLayoutManager::FindChildInLanesOf(
    const UIComponent& focused, bool fromFirst, const std::shared_ptr<UICachePolicy>& cachePolicy,
    const std::shared_ptr<UIState>& state) const {
    const int count = GetShownChildCount();
    const auto childAt = [&](int i) { return GetShownChildOfIndex(fromFirst ? i : count - 1 - i); };
    const auto groupOf = [&](const UIComponent* child) {
        return GetLaneGroupIndex(cachePolicy, state, GetLayoutPosition(child));
    };
    const LaneRange focusedLanes(*GetLayoutConfig(&focused));
    std::vector<Candidate> candidates;  // the outermost child first
    for (int i = 0; i < count && childAt(i) != &focused; ++i) {
        if (const UIListGridLayoutConfig* config = GetLayoutConfig(childAt(i))) {
            const LaneRange lanes(*config);
            candidates.push_back({childAt(i), lanes, lanes.Overlap(focusedLanes)});
        }
    }

    // 1. Choose the best child of the outermost group that can take the focus.
    const Candidate* best = nullptr;
    const int outermostGroup = groupOf(childAt(0));
    for (const Candidate& candidate : candidates) {
        if (!candidate.view->CanTakeFocus()) {
            continue;
        }
        if (groupOf(candidate.view) != outermostGroup) {
            if (best != nullptr) {
                break;  // the outermost group has ended
            }
        } else if (candidate.lanes == focusedLanes) {
            return candidate.view;  // no other child can match better
        } else if (best == nullptr || candidate.Beats(*best, AreLanesMirrored())) {
            best = &candidate;
        }
    }
    if (best != nullptr) {
        return best->view;
    }

    // 2. There is none. Choose the best of the children that can't take the focus, in any group.
    const auto mayBeInView = [this](UIComponent* view) {
        return IsChildViewPartiallyVisible(view, /*completelyVisible=*/false,
                                           /*acceptEndPointInclusion=*/true);
    };
    for (const Candidate& candidate : candidates) {
        if (candidate.view->CanTakeFocus()) {
            continue;
        }
        if (best == nullptr ||
            (candidate.Beats(*best, AreLanesMirrored()) && mayBeInView(candidate.view))) {
            best = &candidate;
        }
    }
    return best != nullptr ? best->view : nullptr;
}

// Accessibility. ----------------------------------------------------------------------------------

void UIListGridLayoutManager::InitBarrierfreeNodeInfoItem(
    const std::shared_ptr<UICachePolicy>& cachePolicy, const std::shared_ptr<UIState>& state,
    UIComponent& item, BarrierfreeNodeInfo& info) {
    const UIListGridLayoutConfig* config = GetLayoutConfig(&item);
    if (config == nullptr) {
        return;
    }
    const int lane = config->GetLaneIndex();
    const int group = GetLaneGroupIndex(cachePolicy, state, config->GetListViewLayoutPosition());
    const Vector2<int> cell = GetAxis().Join(group, lane);
    info.enabled = item.IsEnabled();
    info.selected = item.IsSelected();
    info.focusable = item.IsFocusable();
    info.collectionItem = {.row = cell.y, .column = cell.x};
}

int UIListGridLayoutManager::GetRowCountForBarrierfree(
    const std::shared_ptr<UICachePolicy>& cachePolicy,
    const std::shared_ptr<UIState>& state) const {
    return CountAlong(Y_AXIS, cachePolicy, state);
}

int UIListGridLayoutManager::GetColumnCountForBarrierfree(
    const std::shared_ptr<UICachePolicy>& cachePolicy,
    const std::shared_ptr<UIState>& state) const {
    return CountAlong(X_AXIS, cachePolicy, state);
}

int UIListGridLayoutManager::CountAlong(LayoutAxis axis,
                                        const std::shared_ptr<UICachePolicy>& cachePolicy,
                                        const std::shared_ptr<UIState>& state) const {
    if (axis != GetAxis()) {
        return CountLanes();
    }
    const int items = state != nullptr ? state->GetListItemCount() : 0;
    return items > 0 ? GetLaneGroupIndex(cachePolicy, state, items - 1) + 1 : 0;
}

}  // namespace KIVO::QOR
