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

/// Divides a list into lanes, the columns of a vertical one or the rows of a horizontal one. Where
/// the linear manager lays out one item, this one lays out a group: a line of items across the
/// lanes, all as long as the longest. Right to left, the first column is the rightmost.
///
/// Bind it to its list, give it a lane info helper, and then set the lane count.
class UIListGridLayoutManager : public UIListLinearLayoutManager {
    QOR_TYPE(UIListGridLayoutManager, UIListLinearLayoutManager)

public:
    UIListGridLayoutManager();

    // Settings. -----------------------------------------------------------------------------------

    /// Takes the lane count from the list, too.
    void SetListComponent(UIListComponent* list) override;
    /// It is not owned. Null changes nothing.
    void SetLaneInfoHelper(UILaneInfoHelper* helper);
    UILaneInfoHelper* GetLaneInfoHelper() const { return laneInfoHelper_.Get(); }
    /// Ignored below 1, and without a helper.
    void SetLaneCount(int count) override;
    /// 0 until a number is set. The grid then lays out one lane, which needs no helper.
    int GetLaneCount() const override { return laneCount_; }
    /// A grid never loads from the end.
    void SetLoadFromEnd(bool /*fromEnd*/) override {}

    // Lanes. --------------------------------------------------------------------------------------

    /// What the helper says of an item; in pre-layout, of the item that had this position before
    /// the changes. 0 without a helper, unless there is only one lane.
    int GetLaneSize(const std::shared_ptr<UICachePolicy>& cachePolicy,
                    const std::shared_ptr<UIState>& state, int position) const;
    int GetLaneIndex(const std::shared_ptr<UICachePolicy>& cachePolicy,
                     const std::shared_ptr<UIState>& state, int position) const;
    int GetLaneGroupIndex(const std::shared_ptr<UICachePolicy>& cachePolicy,
                          const std::shared_ptr<UIState>& state, int position) const;
    /// The pixels across these lanes, as far as the grid has them.
    int GetSpaceForLaneRange(int laneIndex, int laneSize);
    /// Where each of at least one lanes begins, and where the last ends. The odd pixels are spread.
    static std::vector<int> CalculateLaneInfoOfPerGroup(int laneCount, int totalSpace);

    // The layout pass. ----------------------------------------------------------------------------

    /// Null unless the child has a configuration of this kind.
    static UIListGridLayoutConfig* GetLayoutConfig(const UIComponent* child);
    /// Gives the child one. Unless it had one with margins, it fills its lanes and wraps its
    /// length.
    void VerifyLayoutConfig(UIComponent& child) override;
    using UIListLayoutManager::VerifyLayoutConfig;

    void OnLayoutChildren(const std::shared_ptr<UICachePolicy>& cachePolicy,
                          const std::shared_ptr<UIState>& state) override;
    void OnLayoutFinished(const std::shared_ptr<UIState>& state) override;
    /// Not for the pass after a new lane count.
    bool SupportsPredictiveItemAnimations() const override { return !pendingLaneCountChange_; }
    /// Across, the list wraps all lanes, the empty ones too.
    void SetMeasuredDimension(RectT<int> childrenBounds, uint32_t widthSpec,
                              uint32_t heightSpec) override;
    using UIListLayoutManager::SetMeasuredDimension;

    // Every change of the data empties the helper's caches.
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
    /// The first line that is laid out stays in its place, whatever the items make of the others.
    void PrepareForDrop(UIComponent& view, UIComponent& target, int x, int y) override;

    /// Offset and range go by groups, not by items as at first: steadier where lane sizes differ.
    /// Each value asks for the group of the last item, so the helper's caches should be on.
    void SetReckonScrollbarInfoWithLanes(bool on) { reckonScrollbarInfoWithLanes_ = on; }
    bool IsReckonScrollbarInfoWithLanes() const { return reckonScrollbarInfoWithLanes_; }
    int ComputeHorizontalScrollOffset(const std::shared_ptr<UIState>& state) const override;
    int ComputeHorizontalScrollRange(const std::shared_ptr<UIState>& state) const override;
    int ComputeVerticalScrollOffset(const std::shared_ptr<UIState>& state) const override;
    int ComputeVerticalScrollRange(const std::shared_ptr<UIState>& state) const override;

    // Focus and accessibility. --------------------------------------------------------------------

    /// Lays out more groups. Of the outermost it returns the child that shares most lanes with the
    /// focused one; one that cannot take the focus only if none can.
    UIComponent* OnFindFocusFailed(UIComponent* focused, int direction,
                                   const std::shared_ptr<UICachePolicy>& cachePolicy,
                                   const std::shared_ptr<UIState>& state) override;

    /// Rows and columns are groups and lanes.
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
    /// Moves the anchor to the item with which the first fill begins its group.
    void OnAnchorReady(const std::shared_ptr<UICachePolicy>& cachePolicy,
                       const std::shared_ptr<UIState>& state, AnchorInfo* anchor,
                       int firstLayoutItemDirection) override;
    /// One whose item belongs in the first lane, if there is any.
    UIComponent* FindReferenceChild(const std::shared_ptr<UICachePolicy>& cachePolicy,
                                    const std::shared_ptr<UIState>& state, bool layoutFromEnd,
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
    /// In the order of the fill.
    using Group = std::vector<GroupChild>;

    /// What the scroll bar goes by.
    struct ShownGroups {
        float AverageLength() const { return static_cast<float>(int64_t{end} - start) / shown; }

        int before = 0;  // the groups that lie before those that show
        int shown = 0;
        int total = 0;
        int start = 0;  // the outer edges of those that show
        int end = 0;
    };

    // Lanes. --------------------------------------------------------------------------------------

    /// At least 1.
    int CountLanes() const { return std::max(laneCount_, 1); }
    /// A single lane needs no helper: each item has it for itself, whatever its size.
    bool KnowsLanes() const { return CountLanes() == 1 || laneInfoHelper_; }
    int LaneSizeInData(int position) const;
    void InvalidateLaneCaches();
    /// Between a removal and its layout a position may lie beyond the data: it counts as the last.
    int GroupOfItem(int position) const;
    /// Whether both are there, and the lanes are known. If not, that is logged for the operation.
    bool RequireLaneInfo(const std::shared_ptr<UICachePolicy>& cachePolicy,
                         const std::shared_ptr<UIState>& state, const char* operation) const;

    // Three ways to compute the borders: for the room between the paddings, for lanes of this
    // breadth unless they are broader already, and for any space.
    void ResetMeasurements();
    void GuessMeasurement(float maxSizeInOther, int currentOtherDirSize);
    void CalculateLaneInfoOfPerGroup(int totalSpace);
    /// Where a lane begins, from the left or top padding; mirrored, that is its right edge.
    int LaneBorder(int64_t lane);
    bool DoBordersFitLaneCount() const {
        return std::ssize(cachedLaneBorders_) - 1 == CountLanes();
    }

    void MakeAnchorIsInCorrectLane(const std::shared_ptr<UICachePolicy>& cachePolicy,
                                   const std::shared_ptr<UIState>& state, AnchorInfo& anchor,
                                   int itemDirection) const;

    // One group. Its length lies along the orientation, and its breadth across the lanes. ---------

    Group GetChildForOneGroup(const std::shared_ptr<UICachePolicy>& cachePolicy,
                              const std::shared_ptr<UIState>& state, LayoutState& layoutState);
    static void SetChildrenLaneInfo(Group& group, bool towardsTail);
    void AddAndMeasureChildForOneGroup(const Group& group, const LayoutState& layoutState);
    /// Makes the lanes as broad as the children need them, and measures these again.
    void MeasureChildOfMatchParent(const Group& group, int currentOtherDirSize);
    /// Measures again those that are not this long.
    void MeasureChildByMaxSize(const Group& group, int maxSize);
    void LayoutOneGroup(const Group& group, int start, int length, LayoutResult& result);

    void MeasureChild(const GroupChild& child, uint32_t otherDirParentMode, bool alreadyMeasured);
    using UIListLayoutManager::MeasureChild;
    /// In its lanes, which the mode may leave open. The child has a grid configuration.
    void MeasureChildWithAdornmentAndMargin(const GroupChild& child, uint32_t lengthSpec,
                                            uint32_t otherDirParentMode, bool alreadyMeasured);

    // Queries. ------------------------------------------------------------------------------------

    /// None without children that show, or without a helper.
    std::optional<ShownGroups> FindShownGroups(const std::shared_ptr<UIState>& state) const;
    int ComputeScrollOffsetWithLaneInfo(const std::shared_ptr<UIState>& state) const;
    int ComputeScrollRangeWithLaneInfo(const std::shared_ptr<UIState>& state) const;
    /// The groups along the orientation, and the lanes along the other axis.
    int CountAlong(LayoutAxis axis, const std::shared_ptr<UICachePolicy>& cachePolicy,
                   const std::shared_ptr<UIState>& state) const;
    /// Among the children from the first or the last up to `focused`.
    UIComponent* FindChildInLanesOf(const UIComponent& focused, bool fromFirst,
                                    const std::shared_ptr<UICachePolicy>& cachePolicy,
                                    const std::shared_ptr<UIState>& state) const;

    SharedDataPointer<UILaneInfoHelper> laneInfoHelper_;
    bool pendingLaneCountChange_ = false;
    int laneCount_ = 0;
    bool reckonScrollbarInfoWithLanes_ = false;
    std::vector<int> cachedLaneBorders_;
    // During a pre-layout: the lanes that the children had, by their positions.
    std::map<int, int> preLayoutLaneSizeCache_;
    std::map<int, int> preLayoutLaneIndexCache_;
};

}  // namespace KIVO::QOR
