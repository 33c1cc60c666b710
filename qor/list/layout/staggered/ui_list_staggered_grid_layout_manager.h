#pragma once

#include <deque>
#include <memory>
#include <vector>

#include "qor/list/layout/staggered/ui_lane_index_helper.h"
#include "qor/list/layout/staggered/ui_lane_info.h"
#include "qor/list/layout/staggered/ui_list_staggered_grid_layout_config.h"
#include "qor/list/layout/ui_list_axis_layout_manager.h"

namespace KIVO::QOR {

/// Puts the items of a list into lanes of equal breadth that grow independently. An item goes into
/// the lane that is shortest when it is first laid out, and keeps it; a full-lane item spans all.
///
/// Items that are first laid out backwards, as after a jump, leave gaps at the beginning of the
/// list and at full-lane items. After a pass, and when the list comes to rest, the manager finds
/// these and gives out the lanes anew.
///
/// Margins and adornment insets are taken off an item's size, also off a fixed one.
///
/// Children are kept from the start to the end, so that in a reversed layout the first child has
/// the highest position. While there are none, the offset of a jump is ignored.
class UIListStaggeredGridLayoutManager : public UIListAxisLayoutManager {
    QOR_TYPE(UIListStaggeredGridLayoutManager, UIListLayoutManager)

public:
    enum GapStrategy : int { GAP_HANDLING_NONE = 0, GAP_HANDLING_MOVE_ITEMS_BETWEEN_SPANS = 1 };

    /// Vertical, and without lanes until it is given a count or a list.
    UIListStaggeredGridLayoutManager();

    const SelfReference<UIListStaggeredGridLayoutManager>& GetSelfReference() const {
        return staggeredSelf_;
    }

    // Settings. -----------------------------------------------------------------------------------

    /// Takes orientation, lane count and reverse flag from the list: set them here afterwards.
    void SetListComponent(UIListComponent* list) override;
    /// The list is dragged along it afterwards. Other values than HORIZONTAL and VERTICAL are
    /// ignored.
    void SetLayoutOrientation(int orientation) override;
    void SetReverseLayoutChild(bool reverse) override;
    /// With a new count no item has a lane until the next pass. One below 1 is ignored.
    void SetLaneCount(int count) override;
    int GetLaneCount() const override { return static_cast<int>(lanes_.size()); }
    /// One of GapStrategy; any other value is logged and refused. At first items are moved.
    void SetGapStrategy(int strategy);
    int GetGapStrategy() const { return gapStrategy_; }
    /// The next pass gives out the lanes anew.
    void ClearLaneAssignments();

    // A child's configuration. --------------------------------------------------------------------

    void VerifyLayoutConfig(UIComponent& child) override;
    using UIListLayoutManager::VerifyLayoutConfig;
    /// Null unless the child has a configuration of this kind.
    static UIListStaggeredGridLayoutConfig* GetLayoutConfig(const UIComponent* child) {
        return UIListStaggeredGridLayoutConfig::Of(child);
    }
    /// Only for a child that has one: while an item is bound, call VerifyLayoutConfig first.
    static void SetFullLane(UIComponent* child, bool fullLane);
    static bool IsFullLane(const UIComponent* child);

    // The layout pass. ----------------------------------------------------------------------------

    void OnLayoutChildren(const std::shared_ptr<UICachePolicy>& cachePolicy,
                          const std::shared_ptr<UIState>& state) override;
    void OnLayoutFinished(const std::shared_ptr<UIState>& state) override;
    bool SupportsPredictiveItemAnimations() const override { return true; }
    /// Across the lanes, the list is as broad as they are.
    void SetMeasuredDimension(RectT<int> childrenBounds, uint32_t widthSpec,
                              uint32_t heightSpec) override;
    using UIListLayoutManager::SetMeasuredDimension;
    void OnUnboundFromWindow(UIListComponent* list,
                             const std::shared_ptr<UICachePolicy>& cachePolicy) override;

    // Changes of the data. The items from there to the next full-lane item get their lanes anew.
    void OnProviderChanged(UIProvider* oldProvider, UIProvider* newProvider) override;
    void OnItemsChanged(UIListComponent* list) override;
    void OnItemsAdded(UIListComponent* list, int start, int count) override;
    void OnItemsRemoved(UIListComponent* list, int start, int count) override;
    void OnItemsUpdated(UIListComponent* list, int start, int count, int64_t payload) override;
    void OnItemsMoved(UIListComponent* list, int from, int to) override;

    // Scrolling. ----------------------------------------------------------------------------------

    // Horizontal and vertical steps both scroll along the orientation.
    int ScrollHorizontallyBy(int dx, const std::shared_ptr<UICachePolicy>& cachePolicy,
                             const std::shared_ptr<UIState>& state) override;
    int ScrollVerticallyBy(int dy, const std::shared_ptr<UICachePolicy>& cachePolicy,
                           const std::shared_ptr<UIState>& state) override;
    void OffsetChildrenHorizontal(int dx) override;
    void OffsetChildrenVertical(int dy) override;
    void OnScrollStateChanged(int state) override;
    void CloseGaps() override { CheckForGaps(); }

    Vector2<float> ComputeSmoothScrollForPosition(int position) override;
    /// One position for each lane that reaches the edge.
    void GatherAdjacentPrefetchPositions(int dx, int dy, const std::shared_ptr<UIState>& state,
                                         UILayoutPrefetchRegistry* registry) override;

    // What shows between the paddings. ------------------------------------------------------------

    /// One position for each lane, as far as the vector has entries; further ones stay. -1 for a
    /// lane that shows no such item, and for all without a list.
    void FindFirstShowItemPositions(std::vector<int>& positions) const;
    void FindFirstFullyShowItemPositions(std::vector<int>& positions) const;
    void FindLastShowItemPositions(std::vector<int>& positions) const;
    void FindLastFullyShowItemPositions(std::vector<int>& positions) const;
    /// The first child from that side that shows. With `fullyVisible` the first that does not stick
    /// out there, if there is one.
    UIComponent* FindFirstShowedChildClosestToStart(bool fullyVisible) const;
    UIComponent* FindFirstShowedChildClosestToEnd(bool fullyVisible) const;

    // Focus and accessibility. --------------------------------------------------------------------

    /// Lays out up to a third of the list more, until each lane has got a focusable child. Returns
    /// one of these, or else a child that sticks out; the lane of the focused one comes first.
    UIComponent* OnFindFocusFailed(UIComponent* focused, int direction,
                                   const std::shared_ptr<UICachePolicy>& cachePolicy,
                                   const std::shared_ptr<UIState>& state) override;
    /// An item has a lane for its row or column, and -1 for the other.
    void InitBarrierfreeNodeInfoItem(const std::shared_ptr<UICachePolicy>& cachePolicy,
                                     const std::shared_ptr<UIState>& state, UIComponent& item,
                                     BarrierfreeNodeInfo& info) override;
    using UIListLayoutManager::InitBarrierfreeNodeInfoItem;
    void InitBarrierfreeEvent(BarrierfreeEvent& event) override;
    int GetRowCountForBarrierfree(const std::shared_ptr<UICachePolicy>& cachePolicy,
                                  const std::shared_ptr<UIState>& state) const override;
    int GetColumnCountForBarrierfree(const std::shared_ptr<UICachePolicy>& cachePolicy,
                                     const std::shared_ptr<UIState>& state) const override;

private:
    friend class UILaneInfo;

    /// The item from which a pass fills. It holds for all the fills that measure and lay out.
    struct AnchorInfo {
        bool HasLevelLanes() const { return levelLine_ != INVALID_OFFSET; }

        int position_ = -1;
        int levelLine_ = INVALID_OFFSET;  // at which all lanes begin, unless each keeps its start
        bool layoutFromEnd_ = false;
        bool valid_ = false;
        std::vector<int> laneReferenceLines_;  // where each lane begins in these fills
    };

    /// The cursor of a fill, which goes to a line in place of a length.
    struct FillState : LayoutState {
        int Line(int side) const { return side == START ? startLine_ : endLine_; }

        int startLine_ = 0;
        int endLine_ = 0;
        bool stopInFocusable_ = false;  // a lane is full once it has got a focusable child
    };

    // Sides. --------------------------------------------------------------------------------------

    /// Returns how many pixels `coordinate` lies beyond `line` in the direction of `side`; negative
    /// if it lies before it.
    static int GetDistanceBeyond(int side, int coordinate, int line);
    /// Returns how many pixels `coordinate` lies beyond the padding at `side`.
    int Overhang(int side, int coordinate) const;
    /// Counted inwards from a side.
    UIComponent* GetChildFrom(int side, int depth = 0) const;
    /// The position of the outermost child; 0 without any.
    int GetChildPositionAt(int side) const;

    // The pass. -----------------------------------------------------------------------------------

    /// Returns whether it has found gaps, which another one closes.
    bool LayoutChildrenOnce(const std::shared_ptr<UICachePolicy>& cachePolicy,
                            const std::shared_ptr<UIState>& state, bool shouldCheckForGaps);
    void ResolveAnchorInfo(const UIState& state);
    void SetAnchorFromChildren(const UIState& state);
    /// The first from this side that stays in its place, else one that has left it, or null.
    const UIComponent* FindReferenceChild(int side, const UIState& state) const;
    /// Returns whether a fill from the head can begin each lane where it begins now. Otherwise all
    /// lanes begin at one line.
    bool CanReuseLaneStarts() const;
    /// Changes it for a jump.
    void SetAnchorFromPendingData(const UIState& state);
    /// After the fills.
    void ScrollToPendingTarget(const std::shared_ptr<UICachePolicy>& cachePolicy,
                               const std::shared_ptr<UIState>& state);
    /// Empties the lanes, and gives them the lines from which they are filled.
    void PrepareLanes();
    void ClearLanes();
    void FillAroundAnchor(const std::shared_ptr<UICachePolicy>& cachePolicy,
                          const std::shared_ptr<UIState>& state);
    /// Shares this breadth among the lanes.
    void UpdateMeasureSpecs(int totalSpace);
    /// In a list that wraps them, the lanes become as broad as the broadest child.
    void RepositionToWrapContentIfNecessary();
    /// Closes the gap between the lanes and the padding as far as there are items to scroll in from
    /// the other side; with `canOffsetChildren` all of it.
    void FixGap(int side, const std::shared_ptr<UICachePolicy>& cachePolicy,
                const std::shared_ptr<UIState>& state, bool canOffsetChildren);
    /// After a change from `start` up to `end`, what is behind it goes to other lanes. What shows
    /// further on stays, or it would change places for a change that nobody sees.
    void ForgetLanes(int start, int64_t end, int added = 0);
    /// Asks for a layout when the positions from `start` up to `end` touch those that are shown.
    void RequestLayoutForRange(int start, int64_t end);

    // Filling. ------------------------------------------------------------------------------------

    /// What a pre-layout adds beyond the edges has to stay: in the pass, it slides in from there.
    bool KeepsAllForAnimations(const UIState& state) const;
    /// Sets the cursor to a position, and its lines to the edges of the list.
    void SetLayoutState(int anchorPosition, const UIState& state);
    void SetLayoutStateDirection(int side);
    /// Sets it to go on from the outermost child, `distance` beyond the line.
    void PrepareLayoutStateFor(int side, int distance, const UIState& state);
    /// Runs the cursor until all lanes are full. Returns how much of its available space the
    /// longest lane covers.
    int FillChildToAvailableSpace(const std::shared_ptr<UICachePolicy>& cachePolicy,
                                  const std::shared_ptr<UIState>& state);
    void LayoutOneChild(UIComponent& child, const std::shared_ptr<UICachePolicy>& cachePolicy,
                        int targetLine);
    /// The shortest at this side.
    UILaneInfo& GetNextLane(int side);
    /// Returns whether, of the lanes that are level at `side`, the last is filled first.
    bool PreferLastLane(int side) const;
    /// Returns a lane by its rank: of the lanes that are level at `side`, the one with the lowest
    /// rank is filled first.
    UILaneInfo& GetLaneByRank(int side, int rank);
    /// Gives the child the lane that it had before, or else the shortest; a full-lane item the
    /// first.
    UILaneInfo& ChooseLane(UIListStaggeredGridLayoutConfig& config);
    /// Keeps the gaps that a full-lane item leaves when it is placed at `line`, and notes those
    /// that a fill in the order of the items would not have left.
    void RecordFullLaneItem(int position, int line);
    void MeasureChildWithAdornmentsAndMargin(UIComponent& child);
    /// Puts a measured child into its lane or into all, from `line` on.
    void PlaceChild(UIComponent& child, UILaneInfo& lane, int line);
    /// Where a child of this breadth begins across the lanes.
    int GetOtherStart(int breadth, int laneIndex, bool fullLane) const;
    /// Closes a lane that has reached the target.
    void UpdateRemainingLane(UILaneInfo& lane, int targetLine);

    /// The line of the longest lane at a side, and of the shortest. `def` is that of a lane without
    /// one.
    int GetOuterLine(int side, int def) { return GetFarthestLine(side, side, def); }
    int GetInnerLine(int side, int def) { return GetFarthestLine(side, -side, def); }
    int GetFarthestLine(int side, int towards, int def);

    // Scrolling and recycling. --------------------------------------------------------------------

    int ScrollBy(int delta, const std::shared_ptr<UICachePolicy>& cachePolicy,
                 const std::shared_ptr<UIState>& state);
    /// Recycles what the fill, as far as it has come, pushes out behind it.
    void CacheChildren(const std::shared_ptr<UICachePolicy>& cachePolicy);
    /// Recycles the children beyond the line, in their order and never the last of a lane.
    void CacheFrom(int side, int line, const std::shared_ptr<UICachePolicy>& cachePolicy);
    /// Takes the outermost child out of its lanes, unless it is the last in one.
    bool PopFromLanes(int side, const UIComponent* child);

    // Gaps. ---------------------------------------------------------------------------------------

    /// On finding one it forgets the lanes that are to blame, asks for a layout and returns true.
    bool CheckForGaps();
    bool InvalidateLanesAtFullLaneGap(int minPosition, int maxPosition);
    /// Whether the children differ from what a fill from the first of them would make.
    bool HasGapsToFix();
    bool CheckLaneForGap(UILaneInfo& lane) const;
    /// Whether the child of the next position should have had this child's place.
    bool IsOutOfOrder(const UIComponent* child, const UIComponent* next) const;

    // Queries. ------------------------------------------------------------------------------------

    /// Whether some of it lies between the paddings.
    bool Shows(const UIComponent* child) const;
    UIComponent* FindFirstShowedChildClosestTo(int side, bool fullyVisible) const;
    void FindInEachLane(std::vector<int>& positions, int (UILaneInfo::*find)() const) const;
    ScrollBarBasis GetScrollBarBasis() const override;
    /// After the fill of a focus search from the child `from`, which began beyond `reference`.
    UIComponent* FindFocusCandidate(const UIComponent* from, int reference, int side);

    SelfReference<UIListStaggeredGridLayoutManager> staggeredSelf_{this};
    std::shared_ptr<UIOrientationHelper> secondaryOrientationHelper_;  // across the lanes
    std::deque<UILaneInfo> lanes_;
    std::vector<bool> remainingLanes_;  // those that the running fill has not filled yet
    UILaneIndexHelper laneIndexHelper_;
    int sizePerLane_ = 0;
    uint32_t fullSizeSpec_ = 0;  // across the lanes, for a full-lane item
    int gapStrategy_ = GAP_HANDLING_MOVE_ITEMS_BETWEEN_SPANS;
    bool laidOutInvalidFullLane_ = false;  // in a way that may have left a gap

    // How the children that are there were laid out.
    bool lastReversed_ = false;

    FillState layoutState_;
    AnchorInfo anchorInfo_;
    std::vector<int> prefetchDistances_;  // kept for its memory
};

}  // namespace KIVO::QOR
