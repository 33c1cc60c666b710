#pragma once

#include <climits>
#include <memory>

#include "qor/list/layout/ui_list_layout_manager.h"
#include "qor/list/layout/ui_orientation_helper.h"

namespace KIVO::QOR {

/// Puts the items of a list into one column or one row.
///
/// A pass chooses an anchor, an item and its place, and fills the list from there in both
/// directions; a scroll fills from the outermost child. Start and end are the top and the bottom,
/// or the left and the right. Children are kept in the order of their positions, so that in a
/// reversed layout the first child is the one at the end.
class UIListLinearLayoutManager : public UIListLayoutManager {
    QOR_TYPE(UIListLinearLayoutManager, UIListLayoutManager)

public:
    /// In place of a coordinate or of the offset of a jump.
    static constexpr int INVALID_OFFSET = INT_MIN;

    /// The item from which a pass fills, and where it stands.
    struct AnchorInfo {
        void Reset();
        void AssignCoordinateFromPadding();
        /// The child stays where it is; from the end, as far from the end. Null changes nothing.
        void AssignFromChildView(const UIComponent* child, int position);
        /// The same, but in a list that has shrunk, as much of the child shows as did before.
        void AssignFromChildViewAndKeepVisibleRect(const UIComponent* child, int position);
        /// Whether it shows an item that is still there.
        static bool IsChildViewValidAsAnchor(const UIComponent* child,
                                             const std::shared_ptr<UIState>& state);

        std::shared_ptr<UIOrientationHelper> orientationHelper_;
        int position_ = -1;
        int coordinate_ = INVALID_OFFSET;
        bool layoutFromEnd_ = false;  // the item's end lies at the coordinate, not its start
        bool valid_ = false;

    private:
        void UpdateCoordinateFromStart(const UIComponent* child, int spaceChange);
        void UpdateCoordinateFromEnd(const UIComponent* child);
    };

    /// What one step of a fill has done.
    struct LayoutResult {
        int consumed_ = 0;             // pixels along the orientation
        bool finished_ = false;        // there was no child to be had
        bool ignoreConsumed_ = false;  // the item is removed or changed: in pre-layout it is free
        bool focusable_ = false;
    };

    /// Vertical.
    UIListLinearLayoutManager();

    // Settings. -----------------------------------------------------------------------------------

    /// Takes orientation, reverse flag and load-from-end from the list: set them here afterwards.
    void SetListComponent(UIListComponent* list) override;
    /// Any other value than HORIZONTAL and VERTICAL keeps the orientation. The list can be dragged
    /// along it afterwards.
    void SetLayoutOrientation(int orientation) override;
    int GetLayoutOrientation() const override { return static_cast<int>(orientation_); }
    /// The first item lies at the end. Right to left, a row is reversed once more.
    void SetReverseLayoutChild(bool reverse) override;
    bool GetReverseLayoutChild() const override { return reverseLayout_; }
    /// The list begins by showing its last item, and a few items gather at that side. It asks for
    /// no layout.
    void SetLoadFromEnd(bool fromEnd) override { loadFromEnd_ = fromEnd; }
    bool GetLoadFromEnd() const override { return loadFromEnd_; }
    bool IsLayoutRTL() const { return GetLayoutDirection() == LAYOUT_DIRECTION_RTL; }

    // The layout pass. ----------------------------------------------------------------------------

    void OnLayoutChildren(const std::shared_ptr<UICachePolicy>& cachePolicy,
                          const std::shared_ptr<UIState>& state) override;
    void OnLayoutFinished(const std::shared_ptr<UIState>& state) override;
    /// Not for the pass after a change of load-from-end.
    bool SupportsPredictiveItemAnimations() const override;
    bool ShouldMeasureTwice() override;

    // Scrolling. ----------------------------------------------------------------------------------

    bool CanScrollHorizontally() const override { return !IsVertical(); }
    bool CanScrollVertically() const override { return IsVertical(); }
    using UIListLayoutManager::CanScrollHorizontally;
    using UIListLayoutManager::CanScrollVertically;
    int ScrollHorizontallyBy(int dx, const std::shared_ptr<UICachePolicy>& cachePolicy,
                             const std::shared_ptr<UIState>& state) override;
    int ScrollVerticallyBy(int dy, const std::shared_ptr<UICachePolicy>& cachePolicy,
                           const std::shared_ptr<UIState>& state) override;

    /// The next pass shows the item, by the shortest way. It ignores a position below 0 or above
    /// the item count, and shows nothing for the count itself.
    void ScrollToPosition(int position) override;
    /// The item begins `offset` behind the start padding; reversed, it ends so far before the end
    /// padding. Both hold as far as there are items to fill the list.
    void ScrollToPositionWithOffset(int position, int offset);
    /// Before a dragged item takes the place of `target`: the next pass shows it there, and does
    /// not follow a first child that has moved. The coordinates of the drag are not used.
    virtual void PrepareForDrop(UIComponent& view, UIComponent& target, int x, int y);

    void SmoothScrollToPosition(UIListComponent* list, const std::shared_ptr<UIState>& state,
                                int position) override;
    Vector2<float> ComputeSmoothScrollForPosition(int position) override;

    // The scroll bar. Its values are the same for both axes. --------------------------------------

    /// Estimated pixels, as at first, or else items.
    void SetSmoothScrollbarEnabled(bool enabled) { smoothScrollbarEnabled_ = enabled; }
    bool IsSmoothScrollbarEnabled() const { return smoothScrollbarEnabled_; }
    int ComputeHorizontalScrollExtent(const std::shared_ptr<UIState>& state) const override;
    int ComputeHorizontalScrollOffset(const std::shared_ptr<UIState>& state) const override;
    int ComputeHorizontalScrollRange(const std::shared_ptr<UIState>& state) const override;
    int ComputeVerticalScrollExtent(const std::shared_ptr<UIState>& state) const override;
    int ComputeVerticalScrollOffset(const std::shared_ptr<UIState>& state) const override;
    int ComputeVerticalScrollRange(const std::shared_ptr<UIState>& state) const override;

    // What shows between the paddings. ------------------------------------------------------------

    /// First is the lowest position and last the highest, also when reversed. -1 for none.
    int FindFirstVisibleChildViewPosition() const;
    int FindLastVisibleChildViewPosition() const;
    int FindFirstCompletelyVisibleChildViewPosition() const;
    int FindLastCompletelyVisibleChildViewPosition() const;
    /// The outermost child that shows. If it has to be `completelyVisible` and none is, the last
    /// that shows in part will do with `acceptPartiallyVisible`.
    UIComponent* FindFirstShowedChildClosestToStart(bool completelyVisible,
                                                    bool acceptPartiallyVisible) const;
    UIComponent* FindFirstShowedChildClosestToEnd(bool completelyVisible,
                                                  bool acceptPartiallyVisible) const;
    UIComponent* FindChildViewByPosition(int position) const override;

    // Prefetching. --------------------------------------------------------------------------------

    /// How many items are prefetched when the list is nested in a prefetched item.
    void SetInitialPrefetchItemCount(int count) { initialPrefetchItemCount_ = count; }
    int GetInitialPrefetchItemCount() const { return initialPrefetchItemCount_; }
    void GatherAdjacentPrefetchPositions(int dx, int dy, const std::shared_ptr<UIState>& state,
                                         UILayoutPrefetchRegistry* registry) override;
    void GatherInitialPrefetchPositions(int itemCount, UILayoutPrefetchRegistry* registry) override;

    // Focus and accessibility. --------------------------------------------------------------------

    /// Lays out up to a third of the list more, until a child is focusable. Answers the outermost
    /// child, unless all lie wholly inside the list.
    UIComponent* OnFindFocusFailed(UIComponent* focused, int direction,
                                   const std::shared_ptr<UICachePolicy>& cachePolicy,
                                   const std::shared_ptr<UIState>& state) override;
    void InitBarrierfreeEvent(BarrierfreeEvent& event) override;

    // Central scaling: on device type 6, items shrink and fade away from the middle. --------------

    /// Scale and alpha of an item in the middle.
    void SetMaxScale(float scale) { maxScale_ = scale; }
    float GetMaxScale() const { return maxScale_; }
    /// They do not fall below the smaller of the two.
    void SetMinScale(float scale) { minScale_ = scale; }
    float GetMinScale() const { return minScale_; }
    /// What they gain at 76 vp from the middle. It grows with the square of the distance.
    void SetInterpolator(float curvature) { scaleInterpolator_ = curvature; }
    float GetInterpolator() const { return scaleInterpolator_; }

protected:
    // Hooks. --------------------------------------------------------------------------------------

    /// One step of a fill: takes, adds, measures and places the next child. `result` is fresh.
    virtual void LayoutOneChild(const std::shared_ptr<UICachePolicy>& cachePolicy,
                                const std::shared_ptr<UIState>& state, LayoutState* layoutState,
                                LayoutResult* result);
    /// Before a pass fills; the anchor may still be changed. The first fill goes in this item
    /// direction.
    virtual void OnAnchorReady(const std::shared_ptr<UICachePolicy>& /*cachePolicy*/,
                               const std::shared_ptr<UIState>& /*state*/, AnchorInfo* /*anchor*/,
                               int /*firstLayoutItemDirection*/) {}
    /// The child that is to be the anchor, or null: one that shows, else one outside, else a
    /// removed one.
    virtual UIComponent* FindReferenceChild(const std::shared_ptr<UICachePolicy>& cachePolicy,
                                            const std::shared_ptr<UIState>& state,
                                            bool layoutFromEnd,
                                            bool traverseChildrenInReverseOrder);
    /// Adds what the next step of the fill would need.
    virtual void GatherPrefetchPositionForLayoutState(const std::shared_ptr<UIState>& state,
                                                      LayoutState& layoutState,
                                                      UILayoutPrefetchRegistry* registry);

    LayoutAxis GetAxis() const { return LayoutAxis(IsVertical()); }
    /// Whether both are there. If not, that is logged for the operation.
    static bool RequirePolicyAndState(const std::shared_ptr<UICachePolicy>& cachePolicy,
                                      const std::shared_ptr<UIState>& state, const char* operation);

    std::shared_ptr<UIOrientationHelper> orientationHelper_;  // never null
    /// Whether the first item lies at the end, for whatever reason; as of the last pass.
    bool shouldReverseLayout_ = false;

private:
    // The values of a `side`: -1 and 1, so that a length times a side points that way.
    static constexpr int START = LayoutState::LAYOUT_START;
    static constexpr int END = LayoutState::LAYOUT_END;
    // The farthest that one scroll goes, and that a jump puts its item away: the children that are
    // laid out on the way keep coordinates within an int.
    static constexpr int MAX_SCROLL = 1 << 30;
    static constexpr int MAX_OFFSET = MAX_SCROLL / 2;

    /// A number for each side of the list.
    struct PerSide {
        int& operator[](int side) { return side == START ? start : end; }

        int start = 0;
        int end = 0;
    };

    // Sides. --------------------------------------------------------------------------------------

    void ResolveShouldLayoutReverse();
    /// The side from which a fresh list is filled.
    int LoadingSide() const { return loadFromEnd_ != shouldReverseLayout_ ? END : START; }
    /// How positions change on the way to a side.
    int ItemDirectionTo(int side) const { return shouldReverseLayout_ ? -side : side; }
    bool IsFirstChildAt(int side) const { return (side == END) == shouldReverseLayout_; }
    /// The side of `reference` on which `position` lies.
    int SideOfPosition(int position, int reference) const;
    /// The inner edge of the padding, and the outer edge of a child.
    int PaddedEdge(int side) const;
    int ChildEdge(const UIComponent* child, int side) const;
    /// From a coordinate to the padding; negative beyond it.
    int RoomTo(int side, int coordinate) const;
    /// Whether all of the child lies beyond the padding. One without a size that lies on it does
    /// not.
    bool IsOutOfBounds(const UIComponent* child, int side) const;
    /// The index of the outermost child, and that child; null without any.
    int IndexClosestTo(int side) const;
    UIComponent* GetChildClosestTo(int side) const;

    // The anchor. ---------------------------------------------------------------------------------

    void ResolveAnchorInfo(const std::shared_ptr<UICachePolicy>& cachePolicy,
                           const std::shared_ptr<UIState>& state);
    /// These two answer whether they have set it.
    bool SetAnchorFromPendingData(const UIState& state);
    bool SetAnchorFromChildren(const std::shared_ptr<UICachePolicy>& cachePolicy,
                               const std::shared_ptr<UIState>& state);
    /// A pre-layout ends at the new item count, and so may leave out the child that is to keep its
    /// place. That child, or null.
    UIComponent* FindAnchorBeyondPreLayout(const UIState& state) const;
    /// For a jump without an offset.
    void SetAnchorFromPendingDataImpl();
    /// The side to which the first fill goes.
    int FirstFillSide() const;
    bool HasPendingScroll() const { return pendingScrollPosition_ != -1; }
    /// Where a jump with an offset puts its item.
    int PendingCoordinate() const;
    void ClearPendingScroll();

    // Filling. ------------------------------------------------------------------------------------

    /// A page while a smooth scroller seeks, so that it sees its target in time.
    int CalculateExtraLayoutSpace(const UIState& state) const;
    PerSide ResolveExtraLayoutSpace(const UIState& state) const;
    /// Answers the outer edges of what it has laid out; the next two are given them.
    PerSide FillChildMainProcess(const std::shared_ptr<UICachePolicy>& cachePolicy,
                                 const std::shared_ptr<UIState>& state, PerSide extra);
    void FixLayoutGaps(const std::shared_ptr<UICachePolicy>& cachePolicy,
                       const std::shared_ptr<UIState>& state, PerSide& edges);
    void LayoutForPredictiveAnimations(const std::shared_ptr<UICachePolicy>& cachePolicy,
                                       const std::shared_ptr<UIState>& state, PerSide edges);
    /// Closes the gap between `edge` and the padding as far as there are items to scroll in from
    /// the other side; with `canOffsetChildren` all of it. Answers how far the children have moved.
    int FixLayoutGap(int side, int edge, const std::shared_ptr<UICachePolicy>& cachePolicy,
                     const std::shared_ptr<UIState>& state, bool canOffsetChildren);

    /// Sets the cursor to fill from `offset` to the padding.
    void SetLayoutStateTo(int side, int position, int offset);
    /// Sets it to go on from the outermost child. With `canUseExistingSpace`, what that child
    /// reaches beyond the padding counts as filled.
    void SetLayoutStateByRequiredSpace(int side, int requiredSpace, bool canUseExistingSpace,
                                       const UIState& state);
    /// Runs the cursor, and answers the pixels that it has filled.
    int FillChildToAvailableSpace(const std::shared_ptr<UICachePolicy>& cachePolicy,
                                  const std::shared_ptr<UIState>& state,
                                  bool stopOnFocusable = false);
    bool CheckInfinite() const;

    // Scrolling and recycling. --------------------------------------------------------------------

    int ScrollBy(int delta, const std::shared_ptr<UICachePolicy>& cachePolicy,
                 const std::shared_ptr<UIState>& state);
    /// While a scroll fills: notes the pixels that were added, and recycles what they push out.
    void AdvanceScrollingOffset(int consumed, const std::shared_ptr<UICachePolicy>& cachePolicy);
    void CacheByLayoutState(const std::shared_ptr<UICachePolicy>& cachePolicy);
    /// Whether the child, with its margins or as its bounding box, passes `limit` towards the side.
    bool ReachesBeyond(const UIComponent* child, int side, int limit) const;
    /// From one index to the other, without the last.
    void CacheChildrenByIndex(const std::shared_ptr<UICachePolicy>& cachePolicy, int startIndex,
                              int endIndex);

    /// The central scaling of all children, and of one.
    void UpdateLayout();
    void OnScaleLayoutChildren(UIComponent& child, UIListComponent& list);

    // Queries. ------------------------------------------------------------------------------------

    /// The bounds check over all children, from the first or from the last.
    UIComponent* FindFirstChildViewSatisfyBoundFlags(bool fromFirst, uint32_t preferred,
                                                     uint32_t acceptable) const;
    UIComponent* FindFirstShowedChild(bool fromFirst, bool completelyVisible,
                                      bool acceptPartiallyVisible) const;
    UIComponent* FindPartiallyShowedOrFullyHiddenChildClosestTo(int side) const;
    /// `compute` is one of the three of UIScrollBarAssistant.
    template <typename Compute>
    int ComputeScrollValue(const std::shared_ptr<UIState>& state, Compute compute) const;

    LayoutState layoutState_;
    AnchorInfo anchorInfo_;
    SharedDataPointer<UIComponent> anchorBeyondPreLayout_;  // until the layout is finished
    int pendingScrollPosition_ = -1;
    int pendingScrollPositionOffset_ = INVALID_OFFSET;
    bool reverseLayout_ = false;
    bool loadFromEnd_ = false;
    bool lastLoadFromEnd_ = false;  // as of the last pass
    bool smoothScrollbarEnabled_ = true;
    int initialPrefetchItemCount_ = 2;
    float maxScale_ = 1.12f;
    float minScale_ = 1.0f / 3;
    float scaleInterpolator_ = -0.34f;
};

}  // namespace KIVO::QOR
