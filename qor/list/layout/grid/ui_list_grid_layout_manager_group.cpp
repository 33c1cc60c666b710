// How the grid lays out one group: it takes the items, measures them and places them.
//
// A length runs in the direction of scrolling, a breadth across it. The functions of the
// orientation helper with `Another` in their names are for breadths, the others for lengths.
#include "base/logger.h"
#include "qor/list/layout/grid/ui_list_grid_layout_manager.h"

namespace KIVO::QOR {
namespace {

/// Returns the pixels that adornment insets and margins take along the axis.
int InsetsAlong(LayoutAxis axis, const UIListLayoutConfig& config) {
    const auto sum = [axis](const Sides& sides) {
        return axis.Of(int64_t{sides.left} + sides.right, int64_t{sides.top} + sides.bottom);
    };
    return SaturatedInt(sum(*config.GetDecorInsets()) + sum(config.GetMargins()));
}

}  // namespace

void UIListGridLayoutManager::LayoutOneChild(const std::shared_ptr<UICachePolicy>& cachePolicy,
                                             const std::shared_ptr<UIState>& state,
                                             LayoutState* layoutState, LayoutResult* result) {
    LogInfo("UIListGridLayoutManager:%s IN", __func__);
    // 1. If the lanes wrap their content, the children are first measured in all the space between
    // the paddings. The lanes do not become narrower than earlier groups have made them.
    const bool wrapsContent = orientationHelper_->GetAnotherMode() != MeasureSpec::EXACTLY;
    const int previousBreadth =
        GetShownChildCount() > 0 ? GetSpaceForLaneRange(0, CountLanes()) : 0;
    if (wrapsContent) {
        UpdateLaneBorders();  // lets the lanes share that space
    }

    // 2. Take the items that fit into the group.
    Group group = GetChildForOneGroup(cachePolicy, state, *layoutState);
    if (group.empty()) {
        result->finished_ = true;
        return;
    }
    SetChildrenLaneInfo(group, layoutState->itemDirection_ == LayoutState::ITEM_DIRECTION_TAIL);

    // 3. Measure each child with the length that it asks for. Then stretch all to the longest.
    AddAndMeasureChildForOneGroup(group, *layoutState);
    if (wrapsContent) {
        MeasureChildOfMatchParent(group, previousBreadth);  // fits the lanes to the children
    }
    int length = 0;
    for (const GroupChild& child : group) {
        length = std::max(length, orientationHelper_->GetAdornedMeasurement(child.view));
    }
    MeasureChildByMaxSize(group, length);

    // 4. Place the group next to the previous one.
    const bool toStart = layoutState->layoutDirection_ == LayoutState::LAYOUT_START;
    const int start = SaturatingSubtract(layoutState->offset_, toStart ? length : 0);
    LayoutOneGroup(group, start, length, *result);
}

// Fetching. ---------------------------------------------------------------------------------------

UIListGridLayoutManager::Group UIListGridLayoutManager::GetChildForOneGroup(
    const std::shared_ptr<UICachePolicy>& cachePolicy, const std::shared_ptr<UIState>& state,
    LayoutState& layoutState) {
    const auto nextLaneSize = [&] {
        return GetOccupiedLaneCount(GetLaneSize(cachePolicy, state, layoutState.currentPosition_));
    };
    int64_t freeLanes = CountLanes();
    if (layoutState.itemDirection_ != LayoutState::ITEM_DIRECTION_TAIL) {
        // The items are taken backwards, from the last one of the group. The lanes after that one
        // stay empty.
        const int64_t lane = GetLaneIndex(cachePolicy, state, layoutState.currentPosition_);
        freeLanes = std::min(freeLanes, std::max<int64_t>(0, lane) + nextLaneSize());
    }
    Group group;
    while (freeLanes > 0 && layoutState.HasMoreItemInProvider(state)) {
        const int laneSize = nextLaneSize();
        LogInfo("UIListGridLayoutManager:%s %d:%d", __func__, layoutState.currentPosition_,
                laneSize);
        if (laneSize > freeLanes) {
            break;
        }
        UIComponent* view = layoutState.GetNextChildView(cachePolicy);
        if (view == nullptr) {
            break;
        }
        group.push_back({view, laneSize});
        freeLanes -= laneSize;
    }
    return group;
}

void UIListGridLayoutManager::SetChildrenLaneInfo(Group& group, bool towardsTail) {
    int lane = 0;
    for (size_t i = 0; i < group.size(); ++i) {
        GroupChild& child = group[towardsTail ? i : group.size() - 1 - i];
        child.laneIndex = lane;
        lane += child.laneSize;
        if (UIListGridLayoutConfig* config = GetLayoutConfig(child.view)) {
            config->SetLaneIndex(child.laneIndex);
            config->SetLaneSize(child.laneSize);
        }
    }
}

// Measuring. --------------------------------------------------------------------------------------

void UIListGridLayoutManager::AddAndMeasureChildForOneGroup(const Group& group,
                                                            const LayoutState& layoutState) {
    // A child is added behind all others (-1), or before them.
    const int childIndex = layoutState.itemDirection_ == LayoutState::ITEM_DIRECTION_TAIL ? -1 : 0;
    for (int i = 0; i < std::ssize(group); ++i) {
        UIComponent* const view = group[i].view;
        if (layoutState.IsForLeavingItems()) {
            AddDisappearingComponent(view, childIndex);
        } else {
            AddComponent(view, childIndex);
        }
        UIAround unused;
        CalculateListAdornmentsForChild(view, unused);  // updates the insets that the child stores
        MeasureChild(group[i], orientationHelper_->GetAnotherMode(), /*alreadyMeasured=*/false);
        LogInfo("UIListGridLayoutManager:%s measure 1st[%d]:%d", __func__, i,
                orientationHelper_->GetAnotherAdornedMeasurement(view));
    }
}

void UIListGridLayoutManager::MeasureChildOfMatchParent(const Group& group, int leastTotal) {
    float laneBreadth = 0;
    for (const GroupChild& child : group) {
        const int breadth = orientationHelper_->GetAnotherAdornedMeasurement(child.view);
        laneBreadth = std::max(laneBreadth, static_cast<float>(breadth) / child.laneSize);
    }
    GuessMeasurement(laneBreadth, leastTotal);  // sets the breadth of the lanes
    for (int i = 0; i < std::ssize(group); ++i) {
        MeasureChild(group[i], MeasureSpec::EXACTLY, /*alreadyMeasured=*/true);
        LogInfo("UIListGridLayoutManager:%s measure 2nd[%d]:%d", __func__, i,
                orientationHelper_->GetAnotherAdornedMeasurement(group[i].view));
    }
}

void UIListGridLayoutManager::MeasureChildByMaxSize(const Group& group, int groupLength) {
    for (int i = 0; i < std::ssize(group); ++i) {
        UIComponent* const view = group[i].view;
        if (orientationHelper_->GetAdornedMeasurement(view) == groupLength) {
            continue;
        }
        UIListGridLayoutConfig* config = GetLayoutConfig(view);
        if (config == nullptr) {
            LogError("%s Invalid lp", __func__);
            continue;
        }
        config->SetStretched(true);
        const int length = SaturatingSubtract(groupLength, InsetsAlong(GetAxis(), *config));
        MeasureChildWithAdornmentAndMargin(
            group[i], MeasureSpec::Make(std::max(0, length), MeasureSpec::EXACTLY),
            MeasureSpec::EXACTLY, /*alreadyMeasured=*/true);
        LogInfo("UIListGridLayoutManager:%s measure 3rd[%d]:%d", __func__, i,
                orientationHelper_->GetAnotherAdornedMeasurement(view));
    }
}

void UIListGridLayoutManager::MeasureChild(const GroupChild& child, uint32_t breadthMode,
                                           bool alreadyMeasured) {
    LogInfo("UIListGridLayoutManager:%s IN:%p, %d", __func__, static_cast<const void*>(child.view),
            alreadyMeasured);
    const UIListGridLayoutConfig* config = GetLayoutConfig(child.view);
    if (config == nullptr) {
        LogError("%s Invalid listLP", __func__);
        return;
    }
    const uint32_t lengthSpec = GetChildMeasureSpec(
        orientationHelper_->GetTotalSpace(), orientationHelper_->GetCurrentMode(),
        InsetsAlong(GetAxis(), *config), GetAxis().ConfiguredSize(*child.view),
        /*canScroll=*/true);
    MeasureChildWithAdornmentAndMargin(child, lengthSpec, breadthMode, alreadyMeasured);
}

void UIListGridLayoutManager::MeasureChildWithAdornmentAndMargin(const GroupChild& child,
                                                                 uint32_t lengthSpec,
                                                                 uint32_t breadthMode,
                                                                 bool alreadyMeasured) {
    UIComponent& view = *child.view;
    UIListGridLayoutConfig& config = *GetLayoutConfig(&view);
    const LayoutAxis across = GetAxis().Cross();
    const uint32_t breadthSpec =
        GetChildMeasureSpec(GetSpaceForLaneRange(child.laneIndex, child.laneSize), breadthMode,
                            InsetsAlong(across, config), across.ConfiguredSize(view),
                            /*canScroll=*/false);
    const uint32_t widthSpec = GetAxis().Of(lengthSpec, breadthSpec);
    const uint32_t heightSpec = GetAxis().Of(breadthSpec, lengthSpec);
    bool isUpToDate = false;
    if (alreadyMeasured) {
        // Compare the measured size: the component itself still has the size of the last layout.
        isUpToDate = IsMeasurementLatest(view.GetMeasuredWidth(), widthSpec, config.width) &&
                     IsMeasurementLatest(view.GetMeasuredHeight(), heightSpec, config.height);
    } else {
        // A stretched child still has the length of its last group, so it is always measured.
        isUpToDate =
            !config.IsStretched() && !ShouldMeasureChild(&view, widthSpec, heightSpec, &config);
        config.SetStretched(false);
    }
    if (!isUpToDate) {
        view.Measure(widthSpec, heightSpec);
    }
}

// Placing. ----------------------------------------------------------------------------------------

void UIListGridLayoutManager::LayoutOneGroup(const Group& group, int start, int length,
                                             LayoutResult& result) {
    result.consumed_ = length;
    const int64_t padding = GetAxis().Of(GetPaddingTop(), GetPaddingLeft());
    for (const GroupChild& child : group) {
        const UIListGridLayoutConfig* config = GetLayoutConfig(child.view);
        if (config == nullptr) {
            continue;
        }
        result.ignoreConsumed_ |= config->IsListItemRemoved() || config->IsListItemChanged();
        result.focusable_ |= child.view->IsFocusable();

        const int breadth = orientationHelper_->GetAnotherAdornedMeasurement(child.view);
        // Mirrored lanes begin at their right edge.
        const int across = SaturatedInt(padding + GetLaneBorder(child.laneIndex) -
                                        (AreLanesMirrored() ? breadth : 0));
        const Vector2<int> origin = GetAxis().Join(start, across);
        const Vector2<int> size = GetAxis().Join(length, breadth);
        LayoutAdornedWithMargins(child.view, {origin.x, origin.y, size.x, size.y});
    }
}

}  // namespace KIVO::QOR
