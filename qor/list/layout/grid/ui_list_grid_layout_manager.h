#pragma once

#include <algorithm>
#include <map>
#include <memory>
#include <optional>
#include <vector>

#include "qor/list/layout/grid/ui_lane_info_helper.h"
#include "qor/list/layout/grid/ui_list_grid_layout_config.h"
#include "qor/list/layout/ui_list_linear_layout_manager.h"

namespace KIVO::QOR {

/// Lays out the items of a list in a grid.
///
/// - A lane is a column of a vertical list, or a row of a horizontal one. From right to left, the
///   first column is the rightmost.
/// - A group is a line of items across the lanes. All its items are as long as the longest.
/// - The lane size of an item is the number of lanes that it spans. The application's lane info
///   helper decides it.
/// - The length of an item or group lies along the orientation, its breadth across the lanes.
///
/// To use the grid, give it to its list, then set the lane info helper, and then the lane count.
///
/// The layout pass is that of the linear manager. It fills the list from one item, the anchor, to
/// one side and then to the other, and calls these overrides:
/// 1. FindReferenceChild chooses the anchor, so that the visible items move by few lanes.
/// 2. OnAnchorReady moves the anchor to the beginning of its group.
/// 3. LayoutOneChild lays out a whole group: GetChildForOneGroup takes its items from the provider,
///    the Measure functions measure them, and LayoutOneGroup places them.
class UIListGridLayoutManager : public UIListLinearLayoutManager {
    QOR_TYPE(UIListGridLayoutManager, UIListLinearLayoutManager)

public:
    UIListGridLayoutManager();

    // Settings. -----------------------------------------------------------------------------------

    /// Also takes the lane count from the list, if there is a lane info helper already.
    void SetListComponent(UIListComponent* list) override;
    /// The caller keeps the ownership of the helper. Null is ignored.
    void SetLaneInfoHelper(UILaneInfoHelper* helper);
    UILaneInfoHelper* GetLaneInfoHelper() const { return laneInfoHelper_.Get(); }
    /// Ignored if `count` is below 1, or if there is no lane info helper.
    void SetLaneCount(int count) override;
    /// Returns 0 until a lane count is set. Until then the grid has a single lane, and needs no
    /// helper.
    int GetLaneCount() const override { return laneCount_; }
    /// A grid never loads from the end.
    void SetLoadFromEnd(bool /*fromEnd*/) override {}

    // Lanes. --------------------------------------------------------------------------------------

    /// Returns how many lanes the item spans, or 0 if there are several lanes but no lane info
    /// helper. During a pre-layout, `position` is the item's position before the changes of the
    /// data.
    int GetLaneSize(const std::shared_ptr<UICachePolicy>& cachePolicy,
                    const std::shared_ptr<UIState>& state, int position) const;
    /// Like GetLaneSize, but returns the first lane that the item spans.
    int GetLaneIndex(const std::shared_ptr<UICachePolicy>& cachePolicy,
                     const std::shared_ptr<UIState>& state, int position) const;
    /// Like GetLaneSize, but returns the group in which the item lies.
    int GetLaneGroupIndex(const std::shared_ptr<UICachePolicy>& cachePolicy,
                          const std::shared_ptr<UIState>& state, int position) const;
    /// Returns the breadth of these lanes in pixels. Lanes that the grid does not have are left
    /// out.
    int GetSpaceForLaneRange(int laneIndex, int laneSize);
    /// Divides `totalSpace` pixels into lanes whose breadths differ by at most 1 pixel. Returns
    /// where each lane begins, and then where the last one ends. `laneCount` is at least 1.
    static std::vector<int> CalculateLaneInfoOfPerGroup(int laneCount, int totalSpace);

    // The layout pass. ----------------------------------------------------------------------------

    /// Returns null unless the child has a UIListGridLayoutConfig.
    static UIListGridLayoutConfig* GetLayoutConfig(const UIComponent* child);
    /// Gives the child a UIListGridLayoutConfig, unless it has one. A configuration with margins
    /// keeps its size and margins. Any other child fills its lanes, and is as long as its content.
    void VerifyLayoutConfig(UIComponent& child) override;
    using UIListLayoutManager::VerifyLayoutConfig;

    void OnLayoutChildren(const std::shared_ptr<UICachePolicy>& cachePolicy,
                          const std::shared_ptr<UIState>& state) override;
    void OnLayoutFinished(const std::shared_ptr<UIState>& state) override;
    /// Returns false after a change of the lane count, until the next layout has finished.
    bool SupportsPredictiveItemAnimations() const override { return !pendingLaneCountChange_; }
    /// Sets the list's size from its children. Its breadth is that of all lanes, even if some are
    /// empty.
    void SetMeasuredDimension(RectT<int> childrenBounds, uint32_t widthSpec,
                              uint32_t heightSpec) override;
    using UIListLayoutManager::SetMeasuredDimension;

    // Every change of the data clears the caches of the lane info helper.
    void OnItemsChanged(UIListComponent*) override { InvalidateLaneCaches(); }
    void OnItemsAdded(UIListComponent*, int, int) override { InvalidateLaneCaches(); }
    void OnItemsRemoved(UIListComponent*, int, int) override { InvalidateLaneCaches(); }
    void OnItemsUpdated(UIListComponent*, int, int, int64_t) override { InvalidateLaneCaches(); }
    void OnItemsMoved(UIListComponent*, int, int) override { InvalidateLaneCaches(); }

    // Scrolling, and the scroll bar. --------------------------------------------------------------

    int ScrollHorizontallyBy(int dx, const std::shared_ptr<UICachePolicy>& cachePolicy,
                             const std::shared_ptr<UIState>& state) override;
    int ScrollVerticallyBy(int dy, const std::shared_ptr<UICachePolicy>& cachePolicy,
                           const std::shared_ptr<UIState>& state) override;
    /// Called before a dragged item takes the place of `target`. The next layout keeps the first
    /// group in its place, even if the items then form other groups.
    void PrepareForDrop(UIComponent& view, UIComponent& target, int x, int y) override;

    /// Sets whether the scroll bar's offset and range are computed from groups instead of items;
    /// false by default. With groups, both are steadier if the items have different lane sizes.
    /// Turn on the caches of the lane info helper too: each value needs the group of the last item.
    void SetReckonScrollbarInfoWithLanes(bool on) { reckonScrollbarInfoWithLanes_ = on; }
    bool IsReckonScrollbarInfoWithLanes() const { return reckonScrollbarInfoWithLanes_; }
    int ComputeHorizontalScrollOffset(const std::shared_ptr<UIState>& state) const override;
    int ComputeHorizontalScrollRange(const std::shared_ptr<UIState>& state) const override;
    int ComputeVerticalScrollOffset(const std::shared_ptr<UIState>& state) const override;
    int ComputeVerticalScrollRange(const std::shared_ptr<UIState>& state) const override;

    // Focus and accessibility. --------------------------------------------------------------------

    /// Lays out more groups after a focus search without a result. Of the children in the outermost
    /// group that can take the focus, returns the one that shares most lanes with `focused`. If
    /// there is none, returns a child that can't take the focus.
    UIComponent* OnFindFocusFailed(UIComponent* focused, int direction,
                                   const std::shared_ptr<UICachePolicy>& cachePolicy,
                                   const std::shared_ptr<UIState>& state) override;

    /// Reports the item's group and lane as its row and column; in a horizontal list, as its column
    /// and row.
    void InitBarrierfreeNodeInfoItem(const std::shared_ptr<UICachePolicy>& cachePolicy,
                                     const std::shared_ptr<UIState>& state, UIComponent& item,
                                     BarrierfreeNodeInfo& info) override;
    using UIListLayoutManager::InitBarrierfreeNodeInfoItem;
    int GetRowCountForBarrierfree(const std::shared_ptr<UICachePolicy>& cachePolicy,
                                  const std::shared_ptr<UIState>& state) const override;
    int GetColumnCountForBarrierfree(const std::shared_ptr<UICachePolicy>& cachePolicy,
                                     const std::shared_ptr<UIState>& state) const override;

protected:
    /// Despite its name, lays out a whole group.
    void LayoutOneChild(const std::shared_ptr<UICachePolicy>& cachePolicy,
                        const std::shared_ptr<UIState>& state, LayoutState* layoutState,
                        LayoutResult* result) override;
    /// Moves the anchor to the item of its group with which the first fill begins: the first item,
    /// or the last one if the fill goes to lower positions. A pre-layout keeps the anchor.
    void OnAnchorReady(const std::shared_ptr<UICachePolicy>& cachePolicy,
                       const std::shared_ptr<UIState>& state, AnchorInfo* anchor,
                       int firstLayoutItemDirection) override;
    /// Returns a child whose item lies in the first half of the lanes, if there is one. In a
    /// pre-layout, it has to be the first lane.
    UIComponent* FindReferenceChild(const std::shared_ptr<UICachePolicy>& cachePolicy,
                                    const std::shared_ptr<UIState>& state, bool fillsToStart,
                                    bool traverseChildrenInReverseOrder) override;
    void GatherPrefetchPositionForLayoutState(const std::shared_ptr<UIState>& state,
                                              LayoutState& layoutState,
                                              UILayoutPrefetchRegistry* registry) override;

private:
    /// A child of the group that is being laid out.
    struct GroupChild {
        UIComponent* view;
        int laneSize = 1;
        int laneIndex = 0;
    };
    /// The children in the order in which the fill takes them.
    using Group = std::vector<GroupChild>;

    /// The groups from which the scroll bar's values are computed.
    struct ShownGroups {
        /// Returns the length in pixels. Large negative margins can make it negative.
        float AverageLength() const { return static_cast<float>(int64_t{end} - start) / shown; }

        int before = 0;  // the number of groups before the visible ones
        int shown = 0;   // the number of visible groups
        int total = 0;   // the number of all groups
        int start = 0;   // where the first visible group begins, in pixels
        int end = 0;     // where the last visible group ends
    };

    // Lanes. --------------------------------------------------------------------------------------

    /// Returns the lane count, or 1 if none is set.
    int CountLanes() const { return std::max(laneCount_, 1); }
    /// Returns whether the lanes of an item can be computed. A single lane needs no helper for
    /// that: each item is a group of its own.
    bool KnowsLanes() const { return CountLanes() == 1 || laneInfoHelper_; }
    /// Takes a position in the present data, also during a pre-layout.
    int GetLaneSizeInData(int position) const;
    /// Like `GetLaneSizeInData`, takes a position in the present data. A position beyond the last
    /// item counts as the last: between a removal and its layout, a child may have such a position.
    int GetGroupInData(int position) const;
    /// Clears the caches of the lane info helper.
    void InvalidateLaneCaches();
    /// Called before a pre-layout, which keeps the children in their present lanes. Fills
    /// preLayoutLaneSizeCache_ and preLayoutLaneIndexCache_.
    void RecordPreLayoutLanes();
    /// Returns whether both pointers are set and the lanes can be computed. If not, writes an error
    /// for `operation` to the log.
    bool RequireLaneInfo(const std::shared_ptr<UICachePolicy>& cachePolicy,
                         const std::shared_ptr<UIState>& state, const char* operation) const;

    // These three functions set cachedLaneBorders_. They differ in the space that the lanes share:
    // - CalculateLaneInfoOfPerGroup: `totalSpace` pixels.
    // - UpdateLaneBorders: the space between the paddings of the list.
    // - GuessMeasurement, which guesses nothing: `laneBreadth` pixels for each lane, but at least
    //   `leastTotal` in all.

    void CalculateLaneInfoOfPerGroup(int totalSpace);
    void UpdateLaneBorders();
    void GuessMeasurement(float laneBreadth, int leastTotal);

    /// Returns where a lane begins, in pixels from the left or top padding. Mirrored lanes begin at
    /// their right edge.
    int GetLaneBorder(int64_t lane);
    bool DoBordersFitLaneCount() const {
        return std::ssize(cachedLaneBorders_) - 1 == CountLanes();
    }

    /// Moves the anchor to the first item of its group, or to the last one if `itemDirection` goes
    /// to lower positions.
    void MoveAnchorToGroupEdge(const std::shared_ptr<UICachePolicy>& cachePolicy,
                               const std::shared_ptr<UIState>& state, AnchorInfo& anchor,
                               int itemDirection) const;

    // One group. ----------------------------------------------------------------------------------

    /// Takes the next items from the provider, as many as fit into the lanes.
    Group GetChildForOneGroup(const std::shared_ptr<UICachePolicy>& cachePolicy,
                              const std::shared_ptr<UIState>& state, LayoutState& layoutState);
    /// Gives each child its lanes. `towardsTail` tells whether the group is in the order of the
    /// positions; otherwise it is in the opposite order.
    static void SetChildrenLaneInfo(Group& group, bool towardsTail);
    void AddAndMeasureChildForOneGroup(const Group& group, const LayoutState& layoutState);
    /// Despite its name, makes the lanes as broad as the children need them, but all together at
    /// least `leastTotal` pixels. Then measures the children again, to fill their lanes.
    void MeasureChildOfMatchParent(const Group& group, int leastTotal);
    /// Stretches the children that are shorter than `groupLength`, the length of the longest.
    void MeasureChildByMaxSize(const Group& group, int groupLength);
    void LayoutOneGroup(const Group& group, int start, int length, LayoutResult& result);

    // `breadthMode` is the mode of the measure spec for the breadth of the child's lanes.
    // `alreadyMeasured` says that this layout has measured the child before: then it is measured
    // again only if its measured size does not fit the new specs.

    void MeasureChild(const GroupChild& child, uint32_t breadthMode, bool alreadyMeasured);
    using UIListLayoutManager::MeasureChild;
    /// Requires a child with a UIListGridLayoutConfig.
    void MeasureChildWithAdornmentAndMargin(const GroupChild& child, uint32_t lengthSpec,
                                            uint32_t breadthMode, bool alreadyMeasured);

    // Queries. ------------------------------------------------------------------------------------

    /// Returns nothing if no child is visible, or if the lanes can't be computed.
    std::optional<ShownGroups> FindShownGroups(const std::shared_ptr<UIState>& state) const;
    int ComputeScrollOffsetWithLaneInfo(const std::shared_ptr<UIState>& state) const;
    int ComputeScrollRangeWithLaneInfo(const std::shared_ptr<UIState>& state) const;
    /// Returns the number of groups if `axis` is that of the orientation, or else the lane count.
    int CountAlong(LayoutAxis axis, const std::shared_ptr<UICachePolicy>& cachePolicy,
                   const std::shared_ptr<UIState>& state) const;
    /// Returns the child that `OnFindFocusFailed` chooses. Searches from the first or from the last
    /// child up to `focused`.
    UIComponent* FindChildInLanesOf(const UIComponent& focused, bool fromFirst,
                                    const std::shared_ptr<UICachePolicy>& cachePolicy,
                                    const std::shared_ptr<UIState>& state) const;

    SharedDataPointer<UILaneInfoHelper> laneInfoHelper_;
    bool pendingLaneCountChange_ = false;  // set until a layout with the new count has finished
    int laneCount_ = 0;
    bool reckonScrollbarInfoWithLanes_ = false;
    std::vector<int> cachedLaneBorders_;  // see the static CalculateLaneInfoOfPerGroup
    // Filled only during a pre-layout: the lanes in which the children lay before the changes of
    // the data, by their positions then.
    std::map<int, int> preLayoutLaneSizeCache_;
    std::map<int, int> preLayoutLaneIndexCache_;
};

}  // namespace KIVO::QOR
