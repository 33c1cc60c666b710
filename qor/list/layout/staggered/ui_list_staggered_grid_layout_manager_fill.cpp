// The fill of the staggered grid. It goes towards one side, places items until all lanes are full,
// and recycles children at the other side. `cursor_` has its state.
#include <algorithm>

#include "base/logger.h"
#include "qor/list/layout/staggered/ui_list_staggered_grid_layout_manager.h"
#include "qor/list/ui_state.h"

namespace KIVO::QOR {
namespace {

void LogMissing(const char* operation, const char* what) {
    LogError("UIListStaggeredGridLayoutManager:%s %s is nullptr", operation, what);
}

/// Reduces the size of the measure spec by `pixels`, unless the spec has no limit.
uint32_t UpdateSpecWithExtra(uint32_t spec, int64_t pixels) {
    const uint32_t mode = MeasureSpec::GetMode(spec);
    if (mode != MeasureSpec::EXACTLY && mode != MeasureSpec::AT_MOST) {
        return spec;
    }
    return MeasureSpec::Make(std::max(0, SaturatedInt(MeasureSpec::GetSize(spec) - pixels)), mode);
}

}  // namespace

// The state of a fill. ----------------------------------------------------------------------------

bool UIListStaggeredGridLayoutManager::KeepsAllForAnimations(const UIState& state) const {
    // A jump may pass thousands of items. So except in a pre-layout, the fills recycle them.
    return state.IsInPreLayout() || (state.IsOperaPredictiveAnimations() && !HasPendingJump());
}

void UIListStaggeredGridLayoutManager::SetLayoutState(int anchorPosition, const UIState& state) {
    const UIOrientationHelper& helper = *orientationHelper_;
    cursor_.availableSpace_ = 0;
    cursor_.currentPosition_ = anchorPosition;
    cursor_.stopInFocusable_ = false;
    cursor_.recycle_ = !KeepsAllForAnimations(state);
    cursor_.infinite_ = CheckInfinite();

    // In a list that does not clip its items to the paddings, items are visible there too.
    const bool clips = GetClipToPadding();
    cursor_.startLine_ = clips ? GetPaddingEdge(START) : 0;
    cursor_.endLine_ = clips ? GetPaddingEdge(END) : helper.GetEnd();
    // While a smooth scroller approaches its target, lay out one page more, so that it finds the
    // target in time.
    if (IsSmoothScrolling() && state.IsTargetScrollPosition()) {
        const int side = SideOfPosition(state.GetTargetListScrollPosition(), anchorPosition);
        int& line = cursor_.Line(side);
        line = SaturatedInt(line + side * int64_t{helper.GetTotalSpace()});
    }
}

void UIListStaggeredGridLayoutManager::SetLayoutStateDirection(int side) {
    cursor_.layoutDirection_ = side;
    cursor_.itemDirection_ = ItemDirectionTo(side);
}

void UIListStaggeredGridLayoutManager::PrepareFillFrom(int side, int distance,
                                                       const UIState& state) {
    SetLayoutState(GetChildPositionAt(side), state);
    SetLayoutStateDirection(side);
    // While an animation still moves the outermost child outwards, items beyond it are in view too.
    int& line = cursor_.Line(side);
    line = SaturatingAdd(line, side * GetRemainingMove(GetChildClosestTo(side), side));
    cursor_.currentPosition_ += cursor_.itemDirection_;
    cursor_.availableSpace_ = distance;
}

// The fill. ---------------------------------------------------------------------------------------

int UIListStaggeredGridLayoutManager::FillChildToAvailableSpace(
    const std::shared_ptr<UICachePolicy>& cachePolicy, const std::shared_ptr<UIState>& state) {
    const int side = cursor_.layoutDirection_;
    const int64_t reach = cursor_.infinite_ ? int64_t{UINT_MAX} : cursor_.availableSpace_;
    const int targetLine = SaturatedInt(cursor_.Line(side) + side * reach);
    remainingLanes_.assign(lanes_.size(), true);
    for (UILaneInfo& lane : lanes_) {
        UpdateRemainingLane(lane, targetLine);
    }

    bool added = false;
    while ((cursor_.infinite_ || std::ranges::count(remainingLanes_, true) > 0) &&
           cursor_.HasMoreItemInProvider(state) && GetListComponent() != nullptr) {
        UIComponent* child = cursor_.GetNextChildView(cachePolicy);
        if (child == nullptr) {
            LogMissing("LayoutOneChild", "view");
            break;
        }
        LayoutOneChild(*child, cachePolicy, targetLine);
        added = true;
    }
    // LayoutOneChild recycles the children that leave the view. If a scroll has needed no new
    // child, do it here.
    if (!added) {
        CacheChildren(cachePolicy);
    }
    const int overhang = GetDistanceBeyondPadding(side, GetOuterLine(side, GetPaddingEdge(side)));
    return overhang > 0 ? std::min(overhang, cursor_.availableSpace_) : 0;
}

void UIListStaggeredGridLayoutManager::UpdateRemainingLane(UILaneInfo& lane, int targetLine) {
    if (lane.GetViewsSize() == 0) {
        return;  // an empty lane is never full
    }
    // The length of removed and changed items does not count, so that a pre-layout also places the
    // items that follow them.
    const int side = cursor_.layoutDirection_;
    if (GetDistanceBeyond(side, lane.GetNewestLine(side), targetLine) >= lane.GetDeletedSize()) {
        remainingLanes_[lane.GetIndex()] = false;
    }
}

void UIListStaggeredGridLayoutManager::LayoutOneChild(
    UIComponent& child, const std::shared_ptr<UICachePolicy>& cachePolicy, int targetLine) {
    const int side = cursor_.layoutDirection_;
    UIListStaggeredGridLayoutConfig* config = GetLayoutConfig(&child);
    if (config == nullptr) {
        LogMissing(__func__, "lp");
        return;
    }
    const int position = config->GetListViewLayoutPosition();
    if (position < 0) {
        LogError("UIListStaggeredGridLayoutManager:%s GetListViewLayoutPosition is invalid",
                 __func__);
        return;
    }

    // 1. Choose a lane, add the child and measure it. Adding and measuring call the application,
    // which may set a new lane count or change whether the item is full-lane.
    bool fullLane = config->IsFullLane();
    SharedDataPointer<UILaneInfo> lane = &ChooseLane(*config);
    AddComponent(&child, side == END ? -1 : 0);
    MeasureChildWithAdornmentsAndMargin(child);
    config = GetLayoutConfig(&child);
    if (lane && config != nullptr && config->IsFullLane() != fullLane) {
        fullLane = config->IsFullLane();
        lane = &ChooseLane(*config);
        MeasureChildWithAdornmentsAndMargin(child);
    }
    if (!lane) {
        return;
    }

    // 2. Place the child.
    laneIndexHelper_.SetLane(position, lane->GetIndex());
    const int headPadding = GetPaddingEdge(GetHeadSide());  // where an empty lane begins
    const int line = fullLane ? GetOuterLine(side, headPadding) : lane->GetLine(side, headPadding);
    if (fullLane) {
        RecordFullLaneItem(position, line);
    }
    PlaceChild(child, *lane, line);

    // 3. Find out which lanes are full now, and recycle children at the other side. In a focus
    // search, a lane is full too when it gets a focusable child.
    const bool endsFocusSearch = cursor_.stopInFocusable_ && child.IsFocusable();
    for (UILaneInfo& each : lanes_) {
        if (fullLane || lane == &each) {
            UpdateRemainingLane(each, targetLine);
            if (endsFocusSearch) {
                remainingLanes_[each.GetIndex()] = false;
            }
        }
    }
    CacheChildren(cachePolicy);
}

// Lanes. ------------------------------------------------------------------------------------------

UILaneInfo& UIListStaggeredGridLayoutManager::ChooseLane(UIListStaggeredGridLayoutConfig& config) {
    const int known = laneIndexHelper_.GetLane(config.GetListViewLayoutPosition());
    LogInfo("UIListStaggeredGridLayoutManager:%s laneIndex:%d", "LayoutOneChild", known);
    UILaneInfo& lane = config.IsFullLane() ? lanes_.front()
                       : known != UIListStaggeredGridLayoutConfig::INVALID_LANE_ID
                           ? lanes_[known]
                           : GetNextLane(cursor_.layoutDirection_);
    config.SetLaneInfo(&lane);
    return lane;
}

bool UIListStaggeredGridLayoutManager::PreferLastLane(int side) const {
    return (side == GetHeadSide()) != AreLanesMirrored();
}

UILaneInfo& UIListStaggeredGridLayoutManager::GetLaneInFillOrder(int side, int rank) {
    return lanes_[PreferLastLane(side) ? GetLaneCount() - 1 - rank : rank];
}

UILaneInfo& UIListStaggeredGridLayoutManager::GetNextLane(int side) {
    const int oppositePadding = GetPaddingEdge(-side);  // makes an empty lane the shortest
    UILaneInfo* shortest = &GetLaneInFillOrder(side, 0);
    LogInfo("UIListStaggeredGridLayoutManager:%s start:%d, end:%d", __func__, shortest->GetIndex(),
            PreferLastLane(side) ? -1 : GetLaneCount());
    for (int rank = 1; rank < GetLaneCount(); ++rank) {
        UILaneInfo& lane = GetLaneInFillOrder(side, rank);
        const int line = lane.GetLine(side, oppositePadding);
        const int shortestLine = shortest->GetLine(side, oppositePadding);
        LogInfo("UIListStaggeredGridLayoutManager:%s otherLine:%d, minLine:%d", __func__, line,
                shortestLine);
        if (GetDistanceBeyond(side, line, shortestLine) < 0) {
            shortest = &lane;
        }
    }
    LogInfo("UIListStaggeredGridLayoutManager:%s NextLane:%d", __func__, shortest->GetIndex());
    return *shortest;
}

int UIListStaggeredGridLayoutManager::GetFarthestLine(int side, int towards, int def) {
    int farthest = lanes_.empty() ? def : lanes_.front().GetLine(side, def);
    for (UILaneInfo& lane : lanes_) {
        const int line = lane.GetLine(side, def);
        farthest = towards == END ? std::max(farthest, line) : std::min(farthest, line);
    }
    return farthest;
}

void UIListStaggeredGridLayoutManager::RecordFullLaneItem(int position, int line) {
    const int side = cursor_.layoutDirection_;
    const bool backwards = cursor_.itemDirection_ == LayoutState::ITEM_DIRECTION_HEAD;
    FullLaneItem* known = laneIndexHelper_.GetFullLaneItem(position);
    if (known != nullptr && backwards) {
        constexpr int NONE = UILaneInfo::INVALID_LINE;
        const bool areLanesLevel = GetOuterLine(side, NONE) == GetInnerLine(side, NONE);
        if (!areLanesLevel) {
            known->hasUnwantedGapAfter_ = true;
            mayHaveGapBehindFullLane_ = true;
        }
        return;
    }
    if (known != nullptr) {
        const int sideBehind = -GetHeadSide();
        const bool hasGapBehind = known->gapDir_ == sideBehind || known->hasUnwantedGapAfter_;
        if (!hasGapBehind || gapStrategy_ == GAP_HANDLING_NONE) {
            return;
        }
        // The fill places the items behind this one next. In new lanes, they leave no gap.
        laneIndexHelper_.InvalidateAfter(position + 1);
    }
    laneIndexHelper_.AddFullLaneItem(MakeFullLaneRecord(position, line));
    mayHaveGapBehindFullLane_ |= backwards;
}

FullLaneItem UIListStaggeredGridLayoutManager::MakeFullLaneRecord(int position, int line) {
    const int side = cursor_.layoutDirection_;
    FullLaneItem record;
    record.position_ = position;
    record.gapDir_ = -side;  // the gaps lie towards the children that are already placed
    for (UILaneInfo& lane : lanes_) {
        record.gapPerLane_.push_back(GetDistanceBeyond(side, line, lane.GetLine(side, line)));
    }
    return record;
}

// Measuring and placing. --------------------------------------------------------------------------

void UIListStaggeredGridLayoutManager::MeasureChildWithAdornmentsAndMargin(UIComponent& child) {
    UIAround insets;
    CalculateListAdornmentsForChild(&child, insets);
    const UIListStaggeredGridLayoutConfig* config = GetLayoutConfig(&child);
    if (config == nullptr) {
        LogMissing(__func__, "lp");
        return;
    }
    const LayoutAxis axis = GetAxis();
    const UIOrientationHelper& helper = *orientationHelper_;
    const int padding = SaturatingSubtract(helper.GetEnd(), helper.GetTotalSpace());
    const uint32_t along = GetChildMeasureSpec(helper.GetEnd(), helper.GetCurrentMode(), padding,
                                               axis.ConfiguredSize(child), /*canScroll=*/true);
    const uint32_t across =
        config->IsFullLane()
            ? fullSizeSpec_
            : GetChildMeasureSpec(sizePerLane_, helper.GetAnotherMode(), /*padding=*/0,
                                  axis.Cross().ConfiguredSize(child), /*canScroll=*/false);
    const Vector2<uint32_t> specs = axis.Join(along, across);
    const uint32_t widthSpec = UpdateSpecWithExtra(
        specs.x, int64_t{X_AXIS.Margins(child).Sum()} + insets.left + insets.right);
    const uint32_t heightSpec = UpdateSpecWithExtra(
        specs.y, int64_t{Y_AXIS.Margins(child).Sum()} + insets.top + insets.bottom);
    if (ShouldMeasureChild(&child, widthSpec, heightSpec, config)) {
        child.Measure(widthSpec, heightSpec);
    }
}

void UIListStaggeredGridLayoutManager::PlaceChild(UIComponent& child, UILaneInfo& lane, int line) {
    const int side = cursor_.layoutDirection_;
    const bool fullLane = IsFullLane(&child);
    if (fullLane) {
        // Each lane sets itself in the child's configuration. The first lane comes last, so the
        // child keeps that one.
        std::for_each(lanes_.rbegin(), lanes_.rend(),
                      [&](UILaneInfo& each) { each.Push(side, &child); });
    } else {
        lane.Push(side, &child);
    }
    const int length = orientationHelper_->GetAdornedMeasurement(&child);
    const int breadth = secondaryOrientationHelper_->GetAdornedMeasurement(&child);
    const int along = SaturatingSubtract(line, side == START ? length : 0);
    const Vector2<int> origin =
        GetAxis().Join(along, GetStartAcross(breadth, lane.GetIndex(), fullLane));
    const Vector2<int> size = GetAxis().Join(length, breadth);
    LayoutAdornedWithMargins(&child, {origin.x, origin.y, size.x, size.y});
}

int UIListStaggeredGridLayoutManager::GetStartAcross(int breadth, int laneIndex,
                                                     bool fullLane) const {
    const UIOrientationHelper& across = *secondaryOrientationHelper_;
    const int64_t step = fullLane ? 0 : sizePerLane_;
    if (!AreLanesMirrored()) {
        return SaturatedInt(across.GetStartAfterPadding() + laneIndex * step);
    }
    // From right to left, the child lies at the right edge of its lane. Lane 0 is still the left
    // one, but the first item goes to the last lane, which is the right one.
    const int lanesAfter = GetLaneCount() - 1 - laneIndex;
    return SaturatedInt(across.GetEndAfterPadding() - lanesAfter * step - breadth);
}

// Recycling. --------------------------------------------------------------------------------------

void UIListStaggeredGridLayoutManager::CacheChildren(
    const std::shared_ptr<UICachePolicy>& cachePolicy) {
    const int side = cursor_.layoutDirection_;
    LogInfo("UIListStaggeredGridLayoutManager:%s IN:%d, %d, %d, %d, %d, %d", __func__,
            GetShownChildCount(), cursor_.recycle_, cursor_.infinite_, cursor_.availableSpace_,
            cursor_.endLine_, side);
    if (!cursor_.recycle_ || cursor_.infinite_) {
        return;
    }
    // The list will scroll at least as far as the shortest lane reaches.
    const int reach =
        GetDistanceBeyond(side, GetInnerLine(side, cursor_.Line(side)), cursor_.Line(side));
    const int64_t scrolled = reach > 0 ? std::min(reach, cursor_.availableSpace_) : 0;
    CacheFrom(-side, SaturatedInt(cursor_.Line(-side) + side * scrolled), cachePolicy);
}

void UIListStaggeredGridLayoutManager::CacheFrom(
    int side, int line, const std::shared_ptr<UICachePolicy>& cachePolicy) {
    const UIOrientationHelper& helper = *orientationHelper_;
    for (int removed = 0, count = GetShownChildCount(); removed < count; ++removed) {
        UIComponent* child = GetChildClosestTo(side);
        // At the start, a child without a configuration of the grid ends the recycling. At the end,
        // such a child is recycled too. Callers may rely on this.
        if (child == nullptr || (side == START && GetLayoutConfig(child) == nullptr)) {
            return;
        }
        const int transformedEdge = side == START ? helper.GetTransformedEndWithAdornment(child)
                                                  : helper.GetTransformedStartWithAdornment(child);
        const int animatedEdge =
            SaturatingSubtract(GetChildEdge(child, -side), side * GetRemainingMove(child, side));
        const bool isInView = GetDistanceBeyond(side, animatedEdge, line) < 0 ||
                              GetDistanceBeyond(side, transformedEdge, line) < 0;
        if (isInView || IsGapBehindInView(child, line)) {
            return;
        }
        if (!PopFromLanes(side, child)) {
            LogInfo("UIListStaggeredGridLayoutManager:%s only one child", __func__);
            return;
        }
        LogInfo("UIListStaggeredGridLayoutManager:%s RemoveAndCacheView:%d", __func__,
                side == START ? removed : count - 1 - removed);
        RemoveAndCacheView(child, cachePolicy);
    }
}

bool UIListStaggeredGridLayoutManager::IsGapBehindInView(const UIComponent* child, int line) const {
    const int head = GetHeadSide();
    const auto continuesInView = [&](const UILaneInfo& lane) {
        const UIComponent* next = lane.GetViewFrom(head, /*depth=*/1);
        return lane.GetViewFrom(head) == child && next != nullptr &&
               GetDistanceBeyond(head, GetChildEdge(next, head), line) < 0;
    };
    return IsFullLane(child) && std::ranges::any_of(lanes_, continuesInView);
}

bool UIListStaggeredGridLayoutManager::PopFromLanes(int side, const UIComponent* child) {
    // Search the lanes for the child: its full-lane flag may have changed since it was placed.
    const auto holds = [=](const UILaneInfo& lane) { return lane.GetViewFrom(side) == child; };
    const auto holdsOnly = [&](const UILaneInfo& lane) {
        return holds(lane) && lane.GetViewsSize() == 1;
    };
    if (std::ranges::any_of(lanes_, holdsOnly)) {
        return false;
    }
    for (UILaneInfo& lane : lanes_) {
        if (holds(lane)) {
            lane.Pop(side);
        }
    }
    return true;
}

}  // namespace KIVO::QOR
