// The settings of the staggered grid, its sides, and how it reacts to changes of the data.
#include "qor/list/layout/staggered/ui_list_staggered_grid_layout_manager.h"

#include <algorithm>

#include "base/logger.h"
#include "qor/component/part_limit.h"
#include "qor/list/layout/lane_layout_config.h"
#include "qor/list/recycle/ui_component_owner.h"
#include "qor/list/ui_list_component.h"

namespace KIVO::QOR {

// Item positions are mapped to remembered lanes in `laneIndexHelper_`, and the code here keeps
// that map and the lanes in step with the settings and the data. A change of orientation, lane
// count or gap strategy ends in RequestLayout, which leaves the actual placing to the next pass.
// The callbacks for added, removed and moved items first drop stale entries through ForgetLanes,
// while the map still has the old numbering, and then shift the remaining entries. They finish in
// RequestLayoutForRange, which asks for a pass only if the change touches the positions of the
// present children.
UIListStaggeredGridLayoutManager::UIListStaggeredGridLayoutManager()
    : UIListAxisLayoutManager("UIListStaggeredGridLayoutManager"),
      secondaryOrientationHelper_(std::make_shared<UIOrientationHelper>(this, GetAxis().Cross())) {}

// Settings. ---------------------------------------------------------------------------------------
//
// Without a message, AssertNotInLayoutOrScroll writes nothing to the log. The calls here have an
// effect only in a subclass that overrides it.

void UIListStaggeredGridLayoutManager::SetListComponent(UIListComponent* list) {
    LogInfo("UIListStaggeredGridLayoutManager:%s IN", __func__);
    UIListLayoutManager::SetListComponent(list);
    ClearLanes();
    // Without a list there are no properties to read, so the orientation, lane count and flags
    // keep their earlier values.
    if (GetListComponent() == nullptr) {
        return;
    }
    Properties properties;
    GetProperties(properties);
    SetLayoutOrientation(properties.orientation);
    // If the list has no orientation, SetLayoutOrientation has done nothing.
    AllowDragsAlong(GetAxis());
    // SetLaneCount ignores counts below 1, so without the lower bound a count of 0 would leave the
    // previous lanes in place, or none at all in a new manager.
    SetLaneCount(std::max(1, properties.laneCount));
    SetReverseLayoutChild(properties.reverseLayout);
    SetLoadFromEnd(properties.loadFromEnd);
}

void UIListStaggeredGridLayoutManager::SetLayoutOrientation(int orientation) {
    LogInfo("UIListStaggeredGridLayoutManager:%s IN:%d, %d", __func__, orientation,
            GetLayoutOrientation());
    if (orientation != HORIZONTAL && orientation != VERTICAL) {
        return;
    }
    const LayoutAxis axis(orientation == VERTICAL);
    // This precedes the test for an unchanged axis, so a call with the current orientation still
    // resets the drag mode.
    if (UIListComponent* list = GetListComponent()) {
        // Unlike AllowDragsAlong, this also replaces DragMode::BOTH.
        list->SetDragMode(
            axis.Of(UIComponent::DragMode::HORIZONTAL, UIComponent::DragMode::VERTICAL));
    }
    AssertNotInLayoutOrScroll("");
    if (axis == GetAxis()) {
        return;
    }
    orientation_ = axis.Of(HORIZONTAL, VERTICAL);
    // The two helpers measure along and across the lanes. They have to be swapped together with
    // `orientation_`, or lengths would be taken on the wrong axis.
    std::swap(orientationHelper_, secondaryOrientationHelper_);
    LogInfo("UIListStaggeredGridLayoutManager:%s after:%d", __func__, orientation);
    RequestLayout();
}

void UIListStaggeredGridLayoutManager::SetReverseLayoutChild(bool reverse) {
    LogInfo("UIListStaggeredGridLayoutManager:%s IN:%d", __func__, reverse);
    AssertNotInLayoutOrScroll("");
    UIListAxisLayoutManager::SetReverseLayoutChild(reverse);
}

void UIListStaggeredGridLayoutManager::SetLaneCount(int wanted) {
    // Limiting before the comparison below means that repeated requests above PART_LIMIT count as
    // no change and keep the lanes.
    const int count = std::min(wanted, PART_LIMIT);
    LogInfo("UIListStaggeredGridLayoutManager:%s IN:%d", __func__, count);
    AssertNotInLayoutOrScroll("");
    if (count < 1 || count == GetLaneCount()) {
        return;
    }
    lanes_.clear();  // the children's weak links to their lanes become null
    for (int index = 0; index < count; ++index) {
        lanes_.emplace_back(index, this);
    }
    // Indexed by lane, so it needs the same size as `lanes_`.
    remainingLanes_.assign(count, true);
    // Remembered indices refer to the old lanes: after a change from 3 lanes to 2, an item stored
    // in lane 2 would point past the last one. The call also requests the layout.
    ClearLaneAssignments();
}

void UIListStaggeredGridLayoutManager::SetGapStrategy(int strategy) {
    AssertNotInLayoutOrScroll("");
    if (strategy == gapStrategy_) {
        return;
    }
    if (strategy != GAP_HANDLING_NONE && strategy != GAP_HANDLING_MOVE_ITEMS_BETWEEN_SPANS) {
        LogError(
            "invalid gap strategy. Must be GAP_HANDLING_NONE or "
            "GAP_HANDLING_MOVE_ITEMS_BETWEEN_SPANS");
        return;
    }
    gapStrategy_ = strategy;
    RequestLayout();
}

void UIListStaggeredGridLayoutManager::ClearLaneAssignments() {
    laneIndexHelper_.Clear();
    RequestLayout();
}

// A child's configuration. ------------------------------------------------------------------------

void UIListStaggeredGridLayoutManager::VerifyLayoutConfig(UIComponent& child) {
    VerifyLaneLayoutConfig<UIListStaggeredGridLayoutConfig>(child, GetAxis());
}

// Only the flag changes here. No layout is requested, so a child that is already placed stays as
// it is until the next pass.
void UIListStaggeredGridLayoutManager::SetFullLane(UIComponent* child, bool fullLane) {
    if (UIListStaggeredGridLayoutConfig* config = GetLayoutConfig(child)) {
        config->SetFullLane(fullLane);
    }
}

bool UIListStaggeredGridLayoutManager::IsFullLane(const UIComponent* child) {
    const UIListStaggeredGridLayoutConfig* config = GetLayoutConfig(child);
    return config != nullptr && config->IsFullLane();
}

// Sides. ------------------------------------------------------------------------------------------

int UIListStaggeredGridLayoutManager::GetDistanceBeyond(int side, int coordinate, int line) {
    return SaturatedInt(side * (int64_t{coordinate} - line));
}

int UIListStaggeredGridLayoutManager::GetDistanceBeyondPadding(int side, int coordinate) const {
    return GetDistanceBeyond(side, coordinate, GetPaddingEdge(side));
}

UIComponent* UIListStaggeredGridLayoutManager::GetChildClosestTo(int side, int depth) const {
    // With 5 shown children, depth 1 from END gives index 5 - 1 - 1 = 3.
    return GetShownChildOfIndex(side == START ? depth : GetShownChildCount() - 1 - depth);
}

int UIListStaggeredGridLayoutManager::GetChildPositionAt(int side) const {
    return GetShownChildCount() > 0 ? GetLayoutPosition(GetChildClosestTo(side)) : 0;
}

// Changes of the data, and of the window. ---------------------------------------------------------

void UIListStaggeredGridLayoutManager::OnProviderChanged(UIProvider* /*oldProvider*/,
                                                         UIProvider* /*newProvider*/) {
    laneIndexHelper_.Clear();
    ClearLanes();
}

void UIListStaggeredGridLayoutManager::OnItemsChanged(UIListComponent* /*list*/) {
    ClearLaneAssignments();
}

void UIListStaggeredGridLayoutManager::OnItemsAdded(UIListComponent* /*list*/, int start,
                                                    int count) {
    ForgetLanes(start, start, count);  // no present item changes, so the range is empty
    // Has to follow ForgetLanes, whose positions are those from before the insertion.
    laneIndexHelper_.OffsetForAddition(start, count);
    RequestLayoutForRange(start, int64_t{start} + count);
}

void UIListStaggeredGridLayoutManager::OnItemsRemoved(UIListComponent* /*list*/, int start,
                                                      int count) {
    ForgetLanes(start, int64_t{start} + count);
    laneIndexHelper_.OffsetForRemoval(start, count);
    RequestLayoutForRange(start, int64_t{start} + count);
}

void UIListStaggeredGridLayoutManager::OnItemsUpdated(UIListComponent* /*list*/, int start,
                                                      int count, int64_t /*payload*/) {
    ForgetLanes(start, int64_t{start} + count);
    RequestLayoutForRange(start, int64_t{start} + count);
}

void UIListStaggeredGridLayoutManager::OnItemsMoved(UIListComponent* /*list*/, int from, int to) {
    // Each item between the two positions shifts by one, so the whole stretch is affected. A move
    // from 5 to 2 forgets the lanes from 2 up to, but not including, 6.
    const auto [first, last] = std::minmax(from, to);
    ForgetLanes(first, int64_t{last} + 1);
    laneIndexHelper_.OffsetForRemoval(from, 1);
    // `to` is the position after the item has been taken out, so the removal has to be applied
    // first.
    laneIndexHelper_.OffsetForAddition(to, 1);
    RequestLayoutForRange(first, int64_t{last} + 1);
}

void UIListStaggeredGridLayoutManager::ForgetLanes(int start, int64_t end, int added) {
    const int firstChild = GetFirstChildPositionBefore(added);
    const bool isFullLaneItemBeforeChildren =
        laneIndexHelper_.GetFirstFullLaneItemInRange(start, firstChild) != nullptr;
    // A change wholly before the children needs only its own range forgotten. If a full-lane item
    // lies in between, more can be forgotten, because InvalidateAfter stops at that item and the
    // children behind it keep their lanes.
    if (end <= firstChild && !isFullLaneItemBeforeChildren) {
        laneIndexHelper_.InvalidateRange(start, static_cast<int>(end));
    } else {
        laneIndexHelper_.InvalidateAfter(start);  // up to the next full-lane item
    }
}

int UIListStaggeredGridLayoutManager::GetFirstChildPositionBefore(int added) const {
    const UIComponentOwner* owner =
        UIListComponent::GetChildComponentOwnerIn(GetChildClosestTo(GetHeadSide()));
    if (owner == nullptr) {
        return 0;
    }
    if (GetListComponent()->GetItemAnimation() == nullptr) {
        return owner->GetPosition();
    }
    // With animations, the list has renumbered the children behind added items already.
    return SaturatingSubtract(owner->GetLayoutPosition(), added);
}

void UIListStaggeredGridLayoutManager::RequestLayoutForRange(int start, int64_t end) {
    // `end` is exclusive. With children at positions 4 to 9, the range 0 to 4 requests nothing,
    // while 0 to 5 and 9 to 10 do. Without children both ends count as 0, so only a range that
    // contains position 0 leads to a layout.
    if (end > GetChildPositionAt(GetHeadSide()) && start <= GetChildPositionAt(-GetHeadSide())) {
        RequestLayout();
    }
}

void UIListStaggeredGridLayoutManager::OnUnboundFromWindow(
    UIListComponent* list, const std::shared_ptr<UICachePolicy>& /*cachePolicy*/) {
    if (list == nullptr) {
        LogError("UIListStaggeredGridLayoutManager:%s listContainer is nullptr", __func__);
        return;
    }
    list->RequestLayout();  // for when the list is in a window again
}

}  // namespace KIVO::QOR
