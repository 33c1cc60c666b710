#pragma once

#include <deque>
#include <memory>
#include <vector>

#include "qor/list/layout/staggered/ui_lane_index_helper.h"
#include "qor/list/layout/staggered/ui_lane_info.h"
#include "qor/list/layout/staggered/ui_list_staggered_grid_layout_config.h"
#include "qor/list/layout/ui_list_axis_layout_manager.h"

namespace KIVO::QOR {

/// Lays out the items of a list in lanes of equal breadth, in which each item has its own length.
///
/// - A lane is a column of a vertical list, or a row of a horizontal one. An item goes into the
///   shortest lane when it is first laid out, and then keeps this lane.
/// - A full-lane item spans all lanes.
/// - A line is a coordinate along the orientation, at which a lane begins or ends.
/// - A gap is empty space before an item of a lane. It is wanted only before a full-lane item,
///   which has to begin behind the longest lane. If items are first laid out backwards, as after a
///   jump, there may be unwanted gaps at the beginning of the list and behind full-lane items.
///
/// A layout pass does this:
/// 1. ResolveAnchorInfo chooses the anchor: the item from which the pass fills the list.
///    PrepareLanes chooses the line at which each lane begins.
/// 2. FillAroundAnchor fills the lanes on both sides of the anchor. LayoutOneChild chooses the lane
///    of each child, measures and places it.
/// 3. FixGap closes empty space at the ends of the list. ScrollToJumpTarget completes a jump.
/// 4. CheckForGaps looks for unwanted gaps. If there are any, it forgets the lanes of the items
///    around them, and a second pass lays these out again. It is also called when the list stops
///    scrolling.
///
/// A scroll fills the lanes at one side only: see ScrollBy.
///
/// Margins and adornment insets reduce the size of an item's component, even if that size is fixed.
/// The children are sorted from the start to the end, so that in a reversed layout the first child
/// has the highest position.
class UIListStaggeredGridLayoutManager : public UIListAxisLayoutManager {
    QOR_TYPE(UIListStaggeredGridLayoutManager, UIListLayoutManager)

public:
    /// What the manager does with unwanted gaps: nothing, or it chooses new lanes for the items
    /// around them. In these names, a "span" is a lane.
    enum GapStrategy : int { GAP_HANDLING_NONE = 0, GAP_HANDLING_MOVE_ITEMS_BETWEEN_SPANS = 1 };

    /// Creates a vertical manager. It has no lanes until SetLaneCount or SetListComponent is
    /// called.
    UIListStaggeredGridLayoutManager();

    const SelfReference<UIListStaggeredGridLayoutManager>& GetSelfReference() const {
        return staggeredSelf_;
    }

    // Settings. -----------------------------------------------------------------------------------

    /// Takes the orientation, the lane count and the reverse flag from the list. To use other
    /// values, set them afterwards.
    void SetListComponent(UIListComponent* list) override;
    /// Also makes the list draggable in that direction only. Ignores other values than HORIZONTAL
    /// and VERTICAL.
    void SetLayoutOrientation(int orientation) override;
    void SetReverseLayoutChild(bool reverse) override;
    /// Ignores a count below 1. After a change, the children have no lane until the next layout.
    void SetLaneCount(int count) override;
    int GetLaneCount() const override { return static_cast<int>(lanes_.size()); }
    /// Takes a value of GapStrategy. Any other value is ignored, with an error in the log.
    void SetGapStrategy(int strategy);
    int GetGapStrategy() const { return gapStrategy_; }
    /// Forgets the lanes of all items, and requests a layout that chooses new ones.
    void ClearLaneAssignments();

    // A child's configuration. --------------------------------------------------------------------

    void VerifyLayoutConfig(UIComponent& child) override;
    using UIListLayoutManager::VerifyLayoutConfig;
    /// Returns null unless the child has a UIListStaggeredGridLayoutConfig.
    static UIListStaggeredGridLayoutConfig* GetLayoutConfig(const UIComponent* child) {
        return UIListStaggeredGridLayoutConfig::Of(child);
    }
    /// Does nothing if the child has no UIListStaggeredGridLayoutConfig. A provider that binds an
    /// item has to call VerifyLayoutConfig first.
    static void SetFullLane(UIComponent* child, bool fullLane);
    static bool IsFullLane(const UIComponent* child);

    // The layout pass. ----------------------------------------------------------------------------

    void OnLayoutChildren(const std::shared_ptr<UICachePolicy>& cachePolicy,
                          const std::shared_ptr<UIState>& state) override;
    void OnLayoutFinished(const std::shared_ptr<UIState>& state) override;
    bool SupportsPredictiveItemAnimations() const override { return true; }
    /// Sets the list's size from its children. Its breadth is that of all lanes.
    void SetMeasuredDimension(RectT<int> childrenBounds, uint32_t widthSpec,
                              uint32_t heightSpec) override;
    using UIListLayoutManager::SetMeasuredDimension;
    void OnUnboundFromWindow(UIListComponent* list,
                             const std::shared_ptr<UICachePolicy>& cachePolicy) override;

    // Changes of the data. ForgetLanes decides which items get new lanes.
    void OnProviderChanged(UIProvider* oldProvider, UIProvider* newProvider) override;
    void OnItemsChanged(UIListComponent* list) override;
    void OnItemsAdded(UIListComponent* list, int start, int count) override;
    void OnItemsRemoved(UIListComponent* list, int start, int count) override;
    void OnItemsUpdated(UIListComponent* list, int start, int count, int64_t payload) override;
    void OnItemsMoved(UIListComponent* list, int from, int to) override;

    // Scrolling. ----------------------------------------------------------------------------------

    // Despite their names, ScrollHorizontallyBy and ScrollVerticallyBy do the same: they scroll
    // along the orientation.
    int ScrollHorizontallyBy(int dx, const std::shared_ptr<UICachePolicy>& cachePolicy,
                             const std::shared_ptr<UIState>& state) override;
    int ScrollVerticallyBy(int dy, const std::shared_ptr<UICachePolicy>& cachePolicy,
                           const std::shared_ptr<UIState>& state) override;
    void OffsetChildrenHorizontal(int dx) override;
    void OffsetChildrenVertical(int dy) override;
    void OnScrollStateChanged(int state) override;
    void CloseGaps() override { CheckForGaps(); }

    Vector2<float> ComputeSmoothScrollForPosition(int position) override;
    /// Adds one position for each lane that reaches the edge of the list.
    void GatherAdjacentPrefetchPositions(int dx, int dy, const std::shared_ptr<UIState>& state,
                                         UILayoutPrefetchRegistry* registry) override;

    // Visible items. ------------------------------------------------------------------------------

    // These functions write the position of an item for each lane, or -1 if the lane has no such
    // item between the paddings, or if there is no list. They do not change the size of
    // `positions`: lanes without an entry are left out.

    void FindFirstShowItemPositions(std::vector<int>& positions) const;
    void FindFirstFullyShowItemPositions(std::vector<int>& positions) const;
    void FindLastShowItemPositions(std::vector<int>& positions) const;
    void FindLastFullyShowItemPositions(std::vector<int>& positions) const;
    /// Returns the visible child nearest to the start, or null. With `fullyVisible`, prefers a
    /// child that the padding at the start does not cut.
    UIComponent* FindFirstShowedChildClosestToStart(bool fullyVisible) const;
    /// Like `FindFirstShowedChildClosestToStart`, but at the end.
    UIComponent* FindFirstShowedChildClosestToEnd(bool fullyVisible) const;

    // Focus and accessibility. --------------------------------------------------------------------

    /// Lays out more items after a focus search without a result: until each lane has a new
    /// focusable child, but at most a third of the list's length. Returns one of these children, or
    /// else a child that is not completely visible. Prefers the lane of the focused child.
    UIComponent* OnFindFocusFailed(UIComponent* focused, int direction,
                                   const std::shared_ptr<UICachePolicy>& cachePolicy,
                                   const std::shared_ptr<UIState>& state) override;
    /// Reports the item's lane as its column, and -1 as its row; in a horizontal list, the lane as
    /// its row, and -1 as its column.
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

    /// The item from which a pass fills the list. If the list is laid out several times before
    /// OnLayoutFinished, because it is measured first, all these passes use the same anchor.
    struct AnchorInfo {
        bool HasLevelLanes() const { return levelLine_ != INVALID_OFFSET; }

        int position_ = -1;
        // The line at which all lanes begin, or INVALID_OFFSET if each lane has its own.
        int levelLine_ = INVALID_OFFSET;
        bool layoutFromEnd_ = false;       // set if the first fill goes towards the start
        bool valid_ = false;               // set while the next pass has to use this anchor
        std::vector<int> laneStartLines_;  // the line at which each lane begins; see PrepareLanes
    };

    /// The cursor of a fill.
    struct FillState : LayoutState {
        int& Line(int side) { return side == START ? startLine_ : endLine_; }

        // The edges of the list, or lines beyond them. A lane is full when it reaches
        // `availableSpace_` pixels beyond the one to which the fill goes.
        int startLine_ = 0;
        int endLine_ = 0;
        /// Set if a lane also counts as full when it gets a focusable child.
        bool stopInFocusable_ = false;
    };

    // Sides. --------------------------------------------------------------------------------------

    // A `side` is START or END. `-side` is the opposite side.

    /// Returns how many pixels `coordinate` lies beyond `line` in the direction of `side`; negative
    /// if it lies before it.
    static int GetDistanceBeyond(int side, int coordinate, int line);
    /// Returns how many pixels `coordinate` lies beyond the padding at `side`; negative if it lies
    /// before it.
    int GetDistanceBeyondPadding(int side, int coordinate) const;
    /// Returns a child by its index, counted from `side` inwards.
    UIComponent* GetChildClosestTo(int side, int depth = 0) const;
    /// Returns the position of the outermost child at `side`, or 0 without children.
    int GetChildPositionAt(int side) const;

    // The pass. -----------------------------------------------------------------------------------

    /// Lays out the children. With `shouldCheckForGaps`, returns whether there are unwanted gaps.
    /// Another call of this function closes them.
    bool LayoutChildrenOnce(const std::shared_ptr<UICachePolicy>& cachePolicy,
                            const std::shared_ptr<UIState>& state, bool shouldCheckForGaps);
    void ResolveAnchorInfo(const UIState& state);
    void SetAnchorFromChildren(const UIState& state);
    /// Returns the first child from `side` inwards, or null. Outside a pre-layout, prefers a child
    /// whose item has not been moved or removed.
    const UIComponent* FindReferenceChild(int side, const UIState& state) const;
    /// Returns whether the first item has to follow the padding at `side`: it lay at this padding,
    /// which has changed since. False if the other padding would then cut the focused child.
    bool ShouldFollowPadding(const UIComponent& first, int side) const;
    /// Returns whether a fill from the head can begin each lane where it begins now. Otherwise all
    /// lanes begin at the same line.
    bool CanReuseLaneStarts() const;
    /// If a jump is pending, makes its target the anchor, unless the fills will reach the target
    /// anyway.
    void SetAnchorFromPendingData(const UIState& state);
    /// Scrolls until the target of the jump is laid out, and returns it. Null if there is none.
    UIComponent* ScrollUntilJumpTargetIsLaidOut(const std::shared_ptr<UICachePolicy>& cachePolicy,
                                                const std::shared_ptr<UIState>& state);
    /// Called after the fills. Scrolls until the target of the jump is in its place.
    void ScrollToJumpTarget(const std::shared_ptr<UICachePolicy>& cachePolicy,
                            const std::shared_ptr<UIState>& state);
    /// Returns how many pixels the fills have to go beyond the edge of the list at `side`. While an
    /// animation still moves the outermost child outwards, the items beyond it are in view too.
    /// Where updates move children out of view, the items behind these slide in. The focused child
    /// has to stay if the list still scrolls to it.
    int GetExtraSpaceAt(int side, const UIState& state) const;
    /// Removes the children from the lanes, and sets the line at which each lane begins.
    void PrepareLanes();
    /// Returns the line at which each lane began in the last layout. If the anchor is the first
    /// item, a lane that did not reach the padding gets the padding of that layout. Afterwards the
    /// lanes may have no children.
    std::vector<int> TakeLaneStartsOfLastLayout();
    void ClearLanes();
    void FillAroundAnchor(const std::shared_ptr<UICachePolicy>& cachePolicy,
                          const std::shared_ptr<UIState>& state);
    /// Divides `totalSpace` pixels equally among the lanes.
    void UpdateMeasureSpecs(int totalSpace);
    /// If the list wraps its lanes, makes them as broad as the broadest child.
    void RepositionToWrapContentIfNecessary();
    /// If all lanes end before the padding at `side`, scrolls items in from the other side. There
    /// may be too few of them to close the gap. With `closeWholeGap`, the children then move to the
    /// padding all the same.
    void FixGap(int side, const std::shared_ptr<UICachePolicy>& cachePolicy,
                const std::shared_ptr<UIState>& state, bool closeWholeGap);
    /// Called when the items from `start` up to `end` change. Forgets their lanes, and those of the
    /// items behind them up to the next full-lane item. If the change lies before the visible
    /// items, these keep their lanes: the user would otherwise see them change places for no
    /// reason. `added` is the number of items that are added at `start`.
    void ForgetLanes(int start, int64_t end, int added = 0);
    /// Returns the position that the first child had before `added` items were added.
    int GetFirstChildPositionBefore(int added) const;
    /// Requests a layout if one of the children has a position from `start` up to `end`.
    void RequestLayoutForRange(int start, int64_t end);

    // Filling. ------------------------------------------------------------------------------------

    /// Returns whether the fills keep the children that lie outside the list. They do in a
    /// pre-layout and in the pass after it: the items may slide in from there.
    bool KeepsAllForAnimations(const UIState& state) const;
    /// Sets `cursor_` for a fill that begins at `anchorPosition`. Its lines are the edges of the
    /// list.
    void SetLayoutState(int anchorPosition, const UIState& state);
    /// Lets the fill of `cursor_` go towards `side`.
    void SetLayoutStateDirection(int side);
    /// Sets `cursor_` for a fill that continues from the outermost child at `side`, up to
    /// `distance` pixels beyond the edge of the list.
    void PrepareFillFrom(int side, int distance, const UIState& state);
    /// Lays out items until all lanes are full. Returns how many pixels of the available space the
    /// longest lane fills.
    int FillChildToAvailableSpace(const std::shared_ptr<UICachePolicy>& cachePolicy,
                                  const std::shared_ptr<UIState>& state);
    /// Chooses a lane for the child, adds, measures and places it. A lane is full at `targetLine`.
    void LayoutOneChild(UIComponent& child, const std::shared_ptr<UICachePolicy>& cachePolicy,
                        int targetLine);
    /// Returns the lane that is shortest at `side`.
    UILaneInfo& GetNextLane(int side);
    /// Returns whether, of the lanes that are level at `side`, the last is filled first.
    bool PreferLastLane(int side) const;
    /// Returns a lane by its rank: of the lanes that are level at `side`, the one with the lowest
    /// rank is filled first.
    UILaneInfo& GetLaneInFillOrder(int side, int rank);
    /// Returns the lane that the item had before, or else the shortest one. For a full-lane item,
    /// returns the first lane. Also stores the lane in `config`.
    UILaneInfo& ChooseLane(UIListStaggeredGridLayoutConfig& config);
    /// Records the gaps between the lanes and a full-lane item that is placed at `line`. Sets
    /// `mayHaveGapBehindFullLane_` if some of them may lie behind the item.
    void RecordFullLaneItem(int position, int line);
    /// Returns a new record for a full-lane item that is placed at `line`.
    FullLaneItem MakeFullLaneRecord(int position, int line);
    void MeasureChildWithAdornmentsAndMargin(UIComponent& child);
    /// Puts a measured child into its lane or into all, from `line` on.
    void PlaceChild(UIComponent& child, UILaneInfo& lane, int line);
    /// Returns the coordinate across the lanes at which a child of this breadth begins.
    int GetStartAcross(int breadth, int laneIndex, bool fullLane) const;
    /// Marks the lane as full if it has reached `targetLine`.
    void UpdateRemainingLane(UILaneInfo& lane, int targetLine);

    // These functions return a line at `side`. `def` is used for a lane that has no line.

    /// Returns the line of the longest lane.
    int GetOuterLine(int side, int def) { return GetFarthestLine(side, side, def); }
    /// Returns the line of the shortest lane.
    int GetInnerLine(int side, int def) { return GetFarthestLine(side, -side, def); }
    /// Returns the line that lies farthest in the direction of the side `towards`.
    int GetFarthestLine(int side, int towards, int def);

    // Scrolling and recycling. --------------------------------------------------------------------

    int ScrollBy(int delta, const std::shared_ptr<UICachePolicy>& cachePolicy,
                 const std::shared_ptr<UIState>& state);
    /// Called during a fill. Recycles the children that will leave the list at the other side when
    /// the list scrolls as far as the fill has come.
    void CacheChildren(const std::shared_ptr<UICachePolicy>& cachePolicy);
    /// Recycles the children that lie beyond `line` at `side`, beginning with the outermost. Stops
    /// at the last child of a lane, and at a full-lane item with a gap behind it that is in view.
    void CacheFrom(int side, int line, const std::shared_ptr<UICachePolicy>& cachePolicy);
    /// Returns whether `child` is a full-lane item that has left the view at the head, but not the
    /// gap behind it. The view begins at `line`. CheckForGaps closes such a gap, but only finds it
    /// while the item is a child.
    bool IsGapBehindInView(const UIComponent* child, int line) const;
    /// Removes the outermost child at `side` from its lanes. Does nothing and returns false if it
    /// is the only child of a lane.
    bool PopFromLanes(int side, const UIComponent* child);

    // Gaps. ---------------------------------------------------------------------------------------

    /// If there are unwanted gaps, forgets the lanes of the items around them, requests a layout
    /// and returns true.
    bool CheckForGaps();
    /// Forgets the lanes around a gap behind a full-lane item. Returns false if there is no such
    /// gap.
    bool InvalidateLanesAtFullLaneGap(int minPosition, int maxPosition);
    /// Returns whether a fill that begins with the first of the present children would place any of
    /// them differently.
    bool HasGapsToFix();
    /// Returns whether there is a gap between the padding and the first child of the lane.
    bool CheckLaneForGap(UILaneInfo& lane) const;
    /// Returns whether `next`, the child after `child`, lies before it, or beside it in a lane that
    /// is filled earlier.
    bool IsOutOfOrder(const UIComponent* child, const UIComponent* next) const;

    // Queries. ------------------------------------------------------------------------------------

    /// Returns whether any of the child lies between the paddings.
    bool IsInView(const UIComponent* child) const;
    UIComponent* FindFirstShowedChildClosestTo(int side, bool fullyVisible) const;
    void FindInEachLane(std::vector<int>& positions, int (UILaneInfo::*find)() const) const;
    ScrollBarBasis GetScrollBarBasis() const override;
    /// Chooses the result of OnFindFocusFailed. `from` is the child with the focus. The new
    /// children lie beyond `referencePosition`.
    UIComponent* FindFocusCandidate(const UIComponent* from, int referencePosition, int side);
    /// Returns the lanes in which the focus search looks for a child, in this order: the lane of
    /// the focused child `from`, and then all lanes. Empty if the child has lost its lane.
    std::vector<const UILaneInfo*> GetLanesForFocusSearch(const UIComponent* from, int side);
    /// Returns a child, focusable or not, that reaches further beyond the padding at `side` than
    /// `from`. Null if there is none in these lanes.
    UIComponent* FindChildReachingFurther(const UIComponent* from,
                                          const std::vector<const UILaneInfo*>& lanes,
                                          int side) const;

    SelfReference<UIListStaggeredGridLayoutManager> staggeredSelf_{this};
    std::shared_ptr<UIOrientationHelper> secondaryOrientationHelper_;  // across the lanes
    std::deque<UILaneInfo> lanes_;
    std::vector<bool> remainingLanes_;  // for each lane, whether the running fill has to go on
    UILaneIndexHelper laneIndexHelper_;
    int sizePerLane_ = 0;        // the breadth of a lane, in pixels
    uint32_t fullSizeSpec_ = 0;  // the measure spec of a full-lane item across the lanes
    int gapStrategy_ = GAP_HANDLING_MOVE_ITEMS_BETWEEN_SPANS;
    /// Set by a fill that may have left a gap behind a full-lane item. CheckForGaps then looks for
    /// it.
    bool mayHaveGapBehindFullLane_ = false;

    FillState cursor_;  // of the running fill, or of the last one
    AnchorInfo anchorInfo_;
    std::vector<int> prefetchDistances_;  // a buffer; a member only to allocate it once
};

}  // namespace KIVO::QOR
