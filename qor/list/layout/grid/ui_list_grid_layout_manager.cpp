// The settings of the grid, its lanes, and its overrides for the linear manager's layout pass.
#include "qor/list/layout/grid/ui_list_grid_layout_manager.h"

#include <algorithm>
#include <cmath>

#include "base/logger.h"
#include "qor/component/part_limit.h"
#include "qor/list/layout/lane_layout_config.h"
#include "qor/list/recycle/ui_cache_policy.h"
#include "qor/list/recycle/ui_component_owner.h"
#include "qor/list/recycle/ui_layout_prefetch_registry.h"
#include "qor/list/ui_state.h"

namespace KIVO::QOR {
namespace {

/// Returns the item's position in the present data, which the lane info helper needs. During a
/// pre-layout, `position` is still that before the changes. Returns nothing if the item is no
/// longer in the data, and writes a warning for `operation` to the log.
std::optional<int> FindPositionInData(UICachePolicy& cachePolicy, const UIState& state,
                                      int position, const char* operation) {
    if (!state.IsInPreLayout()) {
        return position;
    }
    const int mapped = cachePolicy.ApplyPreLayoutPositionToPostLayout(position);
    if (mapped == UIComponentOwner::NO_POSITION || mapped >= state.GetProviderItemCount()) {
        LogWarn("UIListGridLayoutManager:%s Cannot find lane size for pre layout position:%d",
                operation, position);
        return std::nullopt;
    }
    return mapped;
}

void LogMissingArgument(const char* operation) {
    LogError("UIListGridLayoutManager:%s cachePolicy or state is nullptr", operation);
}

}  // namespace

UIListGridLayoutManager::UIListGridLayoutManager() {
    LogInfo("UIListGridLayoutManager:%s IN", __func__);
}

// Settings. ---------------------------------------------------------------------------------------

void UIListGridLayoutManager::SetListComponent(UIListComponent* list) {
    LogInfo("UIListGridLayoutManager:%s IN", __func__);
    UIListLinearLayoutManager::SetListComponent(list);
    if (GetListComponent() == nullptr) {
        return;
    }
    Properties properties;
    GetProperties(properties);
    SetLaneCount(std::max(1, properties.laneCount));
}

void UIListGridLayoutManager::SetLaneInfoHelper(UILaneInfoHelper* helper) {
    if (helper != nullptr) {
        laneInfoHelper_ = helper;
    }
}

void UIListGridLayoutManager::SetLaneCount(int wanted) {
    const int count = std::min(wanted, PART_LIMIT);
    LogInfo("UIListGridLayoutManager:%s IN:%d, %d", __func__, count, laneCount_);
    if (count < 1 || count == laneCount_ || !laneInfoHelper_) {
        return;
    }
    pendingLaneCountChange_ = true;
    laneCount_ = count;
    InvalidateLaneCaches();
    RequestLayout();
}

// The lanes of an item. ---------------------------------------------------------------------------
// The lane size of an item is the number of lanes that it spans.

void UIListGridLayoutManager::InvalidateLaneCaches() {
    if (laneInfoHelper_) {
        laneInfoHelper_->InvalidateLaneIndexCache();
        laneInfoHelper_->InvalidateLaneGroupIndexCache();
    }
}

bool UIListGridLayoutManager::RequireLaneInfo(const std::shared_ptr<UICachePolicy>& cachePolicy,
                                              const std::shared_ptr<UIState>& state,
                                              const char* operation) const {
    if (cachePolicy == nullptr || state == nullptr || !KnowsLanes()) {
        LogMissingArgument(operation);  // also for a missing lane info helper
        return false;
    }
    return true;
}

int UIListGridLayoutManager::GetLaneSize(const std::shared_ptr<UICachePolicy>& cachePolicy,
                                         const std::shared_ptr<UIState>& state,
                                         int position) const {
    LogInfo("UIListGridLayoutManager:%s IN:%d", __func__, position);
    if (!RequireLaneInfo(cachePolicy, state, __func__)) {
        return 0;
    }
    if (preLayoutLaneSizeCache_.contains(position)) {
        return preLayoutLaneSizeCache_.at(position);
    }
    const auto dataPosition = FindPositionInData(*cachePolicy, *state, position, __func__);
    return dataPosition ? GetLaneSizeInData(*dataPosition) : 1;
}

int UIListGridLayoutManager::GetLaneIndex(const std::shared_ptr<UICachePolicy>& cachePolicy,
                                          const std::shared_ptr<UIState>& state,
                                          int position) const {
    LogInfo("UIListGridLayoutManager:%s IN:%d", __func__, position);
    if (!RequireLaneInfo(cachePolicy, state, __func__)) {
        return 0;
    }
    if (preLayoutLaneIndexCache_.contains(position)) {
        return preLayoutLaneIndexCache_.at(position);
    }
    const auto dataPosition = FindPositionInData(*cachePolicy, *state, position, __func__);
    if (!dataPosition || CountLanes() == 1) {
        return 0;
    }
    return laneInfoHelper_->GetCachedLaneIndex(*dataPosition, CountLanes());
}

int UIListGridLayoutManager::GetLaneGroupIndex(const std::shared_ptr<UICachePolicy>& cachePolicy,
                                               const std::shared_ptr<UIState>& state,
                                               int position) const {
    if (!RequireLaneInfo(cachePolicy, state, __func__)) {
        return 0;
    }
    const auto dataPosition = FindPositionInData(*cachePolicy, *state, position, __func__);
    return dataPosition ? GetGroupInData(*dataPosition) : 0;
}

int UIListGridLayoutManager::GetGroupInData(int position) const {
    position = std::min(position, GetItemCount() - 1);
    if (position < 0 || !KnowsLanes()) {
        return 0;
    }
    return CountLanes() == 1 ? position
                             : laneInfoHelper_->GetCachedLaneGroupIndex(position, CountLanes());
}

int UIListGridLayoutManager::GetLaneSizeInData(int position) const {
    return CountLanes() == 1 ? 1 : laneInfoHelper_->GetLaneSize(position);
}

// The borders of the lanes. -----------------------------------------------------------------------

std::vector<int> UIListGridLayoutManager::CalculateLaneInfoOfPerGroup(int laneCount,
                                                                      int totalSpace) {
    // Spread the remaining pixels evenly over the lanes: 10 pixels in 4 lanes give 2, 3, 2 and 3.
    const int remainder = totalSpace % laneCount;
    std::vector<int> borders(static_cast<size_t>(laneCount) + 1);
    // How far the last border lies before its exact place, in units of 1/laneCount pixels.
    int64_t missing = 0;
    for (size_t lane = 1; lane < borders.size(); ++lane) {
        borders[lane] = borders[lane - 1] + totalSpace / laneCount;
        missing += remainder;
        // Make this lane a pixel broader if the next border would otherwise lie more than a pixel
        // before its exact place.
        if (missing + remainder > laneCount) {
            ++borders[lane];
            missing -= laneCount;
        }
    }
    return borders;
}

void UIListGridLayoutManager::CalculateLaneInfoOfPerGroup(int totalSpace) {
    LogInfo("UIListGridLayoutManager:%s IN:%d, %d, %d", __func__, totalSpace,
            static_cast<int>(cachedLaneBorders_.size()), laneCount_);
    // Compute new borders only if the lane count or the space has changed.
    if (!DoBordersFitLaneCount() || cachedLaneBorders_.back() != totalSpace) {
        cachedLaneBorders_ = CalculateLaneInfoOfPerGroup(CountLanes(), totalSpace);
    }
}

void UIListGridLayoutManager::UpdateLaneBorders() {
    CalculateLaneInfoOfPerGroup(
        SaturatedInt(IsVertical() ? int64_t{GetWidth()} - GetPaddingLeft() - GetPaddingRight()
                                  : int64_t{GetHeight()} - GetPaddingTop() - GetPaddingBottom()));
}

void UIListGridLayoutManager::GuessMeasurement(float laneBreadth, int leastTotal) {
    const int contentSize = TruncToInt(std::round(CountLanes() * laneBreadth));
    LogInfo("UIListGridLayoutManager:%s IN:%7.2f, %d, %d", __func__, laneBreadth, contentSize,
            leastTotal);
    CalculateLaneInfoOfPerGroup(std::max(contentSize, leastTotal));
}

int UIListGridLayoutManager::GetLaneBorder(int64_t lane) {
    // After a change of the lane count, a focus search may lay out items before the next pass.
    if (!DoBordersFitLaneCount()) {
        UpdateLaneBorders();
    }
    lane = std::clamp<int64_t>(lane, 0, CountLanes());
    return cachedLaneBorders_[AreLanesMirrored() ? CountLanes() - lane : lane];
}

int UIListGridLayoutManager::GetSpaceForLaneRange(int laneIndex, int laneSize) {
    LogInfo("UIListGridLayoutManager:%s IN:%d, %d", __func__, laneIndex, laneSize);
    const int first = GetLaneBorder(laneIndex);
    const int last = GetLaneBorder(int64_t{laneIndex} + laneSize);
    return AreLanesMirrored() ? first - last : last - first;
}

// The pass. ---------------------------------------------------------------------------------------

UIListGridLayoutConfig* UIListGridLayoutManager::GetLayoutConfig(const UIComponent* child) {
    return QorDynamicCast<UIListGridLayoutConfig>(UIListLayoutConfig::Of(child));
}

void UIListGridLayoutManager::VerifyLayoutConfig(UIComponent& child) {
    LogInfo("UIListGridLayoutManager:%s IN", __func__);
    VerifyLaneLayoutConfig<UIListGridLayoutConfig>(child, GetAxis());
}

void UIListGridLayoutManager::OnLayoutChildren(const std::shared_ptr<UICachePolicy>& cachePolicy,
                                               const std::shared_ptr<UIState>& state) {
    LogInfo("UIListGridLayoutManager:%s IN", __func__);
    if (cachePolicy == nullptr || state == nullptr) {
        LogMissingArgument(__func__);
        return;
    }
    if (state->IsInPreLayout()) {
        RecordPreLayoutLanes();
    }
    UIListLinearLayoutManager::OnLayoutChildren(cachePolicy, state);
    preLayoutLaneSizeCache_.clear();
    preLayoutLaneIndexCache_.clear();
}

void UIListGridLayoutManager::RecordPreLayoutLanes() {
    for (int index = 0; index < GetShownChildCount(); ++index) {
        if (const UIListGridLayoutConfig* config = GetLayoutConfig(GetShownChildOfIndex(index))) {
            const int position = config->GetListViewLayoutPosition();
            preLayoutLaneSizeCache_.emplace(position, config->GetLaneSize());
            preLayoutLaneIndexCache_.emplace(position, config->GetLaneIndex());
        }
    }
}

void UIListGridLayoutManager::OnLayoutFinished(const std::shared_ptr<UIState>& state) {
    UIListLinearLayoutManager::OnLayoutFinished(state);
    pendingLaneCountChange_ = false;
}

void UIListGridLayoutManager::SetMeasuredDimension(RectT<int> childrenBounds, uint32_t widthSpec,
                                                   uint32_t heightSpec) {
    if (!cachedLaneBorders_.empty()) {
        (IsVertical() ? childrenBounds.width : childrenBounds.height) = cachedLaneBorders_.back();
    }
    UIListLayoutManager::SetMeasuredDimension(childrenBounds, widthSpec, heightSpec);
}

// The anchor. -------------------------------------------------------------------------------------

void UIListGridLayoutManager::OnAnchorReady(const std::shared_ptr<UICachePolicy>& cachePolicy,
                                            const std::shared_ptr<UIState>& state,
                                            AnchorInfo* anchor, int firstLayoutItemDirection) {
    LogInfo("UIListGridLayoutManager:%s IN", __func__);
    UpdateLaneBorders();
    // In an empty list, there is no item at the anchor's position.
    if (!state->IsInPreLayout() && anchor->position_ < state->GetListItemCount()) {
        MoveAnchorToGroupEdge(cachePolicy, state, *anchor, firstLayoutItemDirection);
    }
}

void UIListGridLayoutManager::MoveAnchorToGroupEdge(
    const std::shared_ptr<UICachePolicy>& cachePolicy, const std::shared_ptr<UIState>& state,
    AnchorInfo& anchor, int itemDirection) const {
    int& position = anchor.position_;
    int lane = GetLaneIndex(cachePolicy, state, position);
    if (itemDirection == LayoutState::ITEM_DIRECTION_TAIL) {
        // The group begins with the item in the first lane.
        while (lane > 0 && position > 0) {
            lane = GetLaneIndex(cachePolicy, state, --position);
        }
        return;
    }
    // The group ends where the next item does not lie in a higher lane.
    for (; position < state->GetListItemCount() - 1; ++position) {
        const int next = GetLaneIndex(cachePolicy, state, position + 1);
        if (next <= lane) {
            return;
        }
        lane = next;
    }
}

UIComponent* UIListGridLayoutManager::FindReferenceChild(
    const std::shared_ptr<UICachePolicy>& cachePolicy, const std::shared_ptr<UIState>& state,
    bool fillsToStart, bool traverseChildrenInReverseOrder) {
    // After a change of the data, the first visible item may lie in another lane. If that is in the
    // second half of the lanes, the next group begins nearer to it than its own. A pre-layout does
    // not go back to the beginning of a group, so it needs a child that lies there.
    const int lastLane = state->IsInPreLayout() ? 0 : CountLanes() / 2;
    UIComponent* firstOutside = nullptr;
    UIComponent* firstMovedOrRemoved = nullptr;
    const int count = GetShownChildCount();
    for (int i = 0; i < count; ++i) {
        UIComponent* child =
            GetShownChildOfIndex(traverseChildrenInReverseOrder ? count - 1 - i : i);
        const int position = GetLayoutPosition(child);
        if (position < 0 || position >= state->GetListItemCount() ||
            GetLaneIndex(cachePolicy, state, position) > lastLane ||
            GetLayoutConfig(child) == nullptr) {
            continue;
        }
        const bool movedOrRemoved = WasMovedOrRemoved(child);
        if (!movedOrRemoved && !IsOutOfBounds(child, START) && !IsOutOfBounds(child, END)) {
            return child;
        }
        UIComponent*& fallback = movedOrRemoved ? firstMovedOrRemoved : firstOutside;
        if (fallback == nullptr) {
            fallback = child;
        }
    }
    if (firstOutside != nullptr) {
        return firstOutside;
    }
    if (firstMovedOrRemoved != nullptr) {
        return firstMovedOrRemoved;
    }
    // No child lies in these lanes. This happens if the list shows a single group, and the data or
    // the lane count have changed.
    return UIListLinearLayoutManager::FindReferenceChild(cachePolicy, state, fillsToStart,
                                                         traverseChildrenInReverseOrder);
}

// Scrolling. --------------------------------------------------------------------------------------

int UIListGridLayoutManager::ScrollHorizontallyBy(int dx,
                                                  const std::shared_ptr<UICachePolicy>& cachePolicy,
                                                  const std::shared_ptr<UIState>& state) {
    UpdateLaneBorders();
    return UIListLinearLayoutManager::ScrollHorizontallyBy(dx, cachePolicy, state);
}

int UIListGridLayoutManager::ScrollVerticallyBy(int dy,
                                                const std::shared_ptr<UICachePolicy>& cachePolicy,
                                                const std::shared_ptr<UIState>& state) {
    UpdateLaneBorders();
    return UIListLinearLayoutManager::ScrollVerticallyBy(dy, cachePolicy, state);
}

void UIListGridLayoutManager::GatherPrefetchPositionForLayoutState(
    const std::shared_ptr<UIState>& state, LayoutState& layoutState,
    UILayoutPrefetchRegistry* registry) {
    // The last item may not fit into the group any more. It is prefetched all the same.
    int remaining = CountLanes();
    while (KnowsLanes() && remaining > 0 && layoutState.HasMoreItemInProvider(state)) {
        const int position = layoutState.currentPosition_;
        registry->AddPosition(position, std::max(0, layoutState.scrollingOffset_));
        remaining -= GetOccupiedLaneCount(GetLaneSizeInData(position));
        layoutState.currentPosition_ += layoutState.itemDirection_;
    }
}

}  // namespace KIVO::QOR
