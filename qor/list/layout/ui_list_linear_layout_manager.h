#pragma once

#include <memory>

#include "qor/list/layout/ui_list_axis_layout_manager.h"

namespace KIVO::QOR {

/// Puts the items of a list into one column or one row.
///
/// A pass chooses an anchor, an item and its place, and fills the list from there in both
/// directions; a scroll fills from the outermost child. Children are kept in the order of their
/// positions, so that in a reversed layout the first child is the one at the end.
class UIListLinearLayoutManager : public UIListAxisLayoutManager {
    QOR_TYPE(UIListLinearLayoutManager, UIListLayoutManager)

public:
    /// The item from which a pass fills, and where it stands.
    struct AnchorInfo {
        void Reset();
        void AssignCoordinateFromPadding();
        /// The child stays where it is; from the end, as far from the end. Null changes nothing.
        void AssignFromChildView(const UIComponent* child, int position);
        /// AssignFromChildView, but in a list that has shrunk, as much of the child shows as did
        /// before.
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
        void UpdateCoordinateFromStart(const UIComponent* child);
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
    /// The list begins by showing its last item, and a few items gather at that side. It asks for
    /// no layout.
    void SetLoadFromEnd(bool fromEnd) override { loadFromEnd_ = fromEnd; }
    bool GetLoadFromEnd() const override { return loadFromEnd_; }

    // The layout pass. ----------------------------------------------------------------------------

    void OnLayoutChildren(const std::shared_ptr<UICachePolicy>& cachePolicy,
                          const std::shared_ptr<UIState>& state) override;
    void OnLayoutFinished(const std::shared_ptr<UIState>& state) override;
    /// Not for the pass after a change of load-from-end.
    bool SupportsPredictiveItemAnimations() const override;
    bool ShouldMeasureTwice() override;

    // Scrolling. ----------------------------------------------------------------------------------

    int ScrollHorizontallyBy(int dx, const std::shared_ptr<UICachePolicy>& cachePolicy,
                             const std::shared_ptr<UIState>& state) override;
    int ScrollVerticallyBy(int dy, const std::shared_ptr<UICachePolicy>& cachePolicy,
                           const std::shared_ptr<UIState>& state) override;

    /// Before a dragged item takes the place of `target`: the next pass shows it there, and does
    /// not follow a first child that has moved. The coordinates of the drag are not used.
    virtual void PrepareForDrop(UIComponent& view, UIComponent& target, int x, int y);

    Vector2<float> ComputeSmoothScrollForPosition(int position) override;

    // The scroll bar. -----------------------------------------------------------------------------

    /// Estimated pixels, as at first, or else items.
    void SetSmoothScrollbarEnabled(bool enabled) { smoothScrollbarEnabled_ = enabled; }
    bool IsSmoothScrollbarEnabled() const { return smoothScrollbarEnabled_; }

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

    /// Lays out up to a third of the list more, until a child is focusable. Returns the outermost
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
    /// Despite its name, sets a number: how much scale and alpha gain at 76 vp from the middle. The
    /// gain grows with the square of the distance.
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

    /// Whether all of the child lies beyond the padding. One without a size that lies on it does
    /// not.
    bool IsOutOfBounds(const UIComponent* child, int side) const;

    /// Returns the pixels from `coordinate` to the padding at `side`; negative if it lies beyond.
    int GetSpaceTo(int side, int coordinate) const;

private:
    /// A number for each side of the list.
    struct PerSide {
        int& operator[](int side) { return side == START ? start : end; }

        int start = 0;
        int end = 0;
    };

    // Sides. --------------------------------------------------------------------------------------

    /// The side from which a fresh list is filled.
    int LoadingSide() const { return loadFromEnd_ ? -HeadSide() : HeadSide(); }
    bool IsFirstChildAt(int side) const { return (side == END) == shouldReverseLayout_; }
    /// The index of the outermost child, and that child; null without any.
    int IndexClosestTo(int side) const;
    UIComponent* GetChildClosestTo(int side) const;

    // The anchor. ---------------------------------------------------------------------------------

    void ResolveAnchorInfo(const std::shared_ptr<UICachePolicy>& cachePolicy,
                           const std::shared_ptr<UIState>& state);
    // Both return whether they have set the anchor.
    bool SetAnchorFromPendingData(const UIState& state);
    bool SetAnchorFromChildren(const std::shared_ptr<UICachePolicy>& cachePolicy,
                               const std::shared_ptr<UIState>& state);
    /// Returns whether the list stays at the padding from which it is filled, as after the last
    /// layout. Not if new items have come in before the first one, or if `focused` would leave the
    /// view. With a focused child, only after a change of the paddings or the size.
    bool ShouldStayAtLoadingEdge(const UIState& state, const UIComponent* focused) const;
    /// For a jump without an offset.
    void SetAnchorFromPendingDataImpl();
    /// The side to which the first fill goes.
    int FirstFillSide() const;

    // Filling. ------------------------------------------------------------------------------------

    /// A page while a smooth scroller seeks, so that it sees its target in time.
    int CalculateExtraLayoutSpace(const UIState& state) const;
    PerSide ResolveExtraLayoutSpace(const UIState& state) const;
    /// Returns the outer edges of what it has laid out; the next two are given them.
    PerSide FillChildMainProcess(const std::shared_ptr<UICachePolicy>& cachePolicy,
                                 const std::shared_ptr<UIState>& state, PerSide extra);
    /// The target of a jump that was shown has kept its place, but may have outgrown it.
    void ShowPendingTarget(const std::shared_ptr<UICachePolicy>& cachePolicy,
                           const std::shared_ptr<UIState>& state, PerSide& edges);
    void FixLayoutGaps(const std::shared_ptr<UICachePolicy>& cachePolicy,
                       const std::shared_ptr<UIState>& state, PerSide& edges);
    void LayoutForPredictiveAnimations(const std::shared_ptr<UICachePolicy>& cachePolicy,
                                       const std::shared_ptr<UIState>& state, PerSide edges);
    /// Closes the gap between `edge` and the padding as far as there are items to scroll in from
    /// the other side; with `canOffsetChildren` all of it. Returns how far the children have moved.
    int FixLayoutGap(int side, int edge, const std::shared_ptr<UICachePolicy>& cachePolicy,
                     const std::shared_ptr<UIState>& state, bool canOffsetChildren);

    /// Sets the cursor to fill from `offset` to the padding.
    void SetLayoutStateTo(int side, int position, int offset);
    /// Sets it to go on from the outermost child. With `canUseExistingSpace`, what that child
    /// reaches beyond the padding counts as filled.
    void SetLayoutStateByRequiredSpace(int side, int requiredSpace, bool canUseExistingSpace,
                                       const UIState& state);
    /// Whether the next item was laid out and has no length. At the padding it stays: only in the
    /// list can it ask for room when it gets content.
    bool IsNextEmpty(const UICachePolicy& cachePolicy) const;
    /// Runs the cursor, and returns the pixels that it has filled.
    int FillChildToAvailableSpace(const std::shared_ptr<UICachePolicy>& cachePolicy,
                                  const std::shared_ptr<UIState>& state,
                                  bool stopOnFocusable = false);

    // Scrolling and recycling. --------------------------------------------------------------------

    int ScrollBy(int delta, const std::shared_ptr<UICachePolicy>& cachePolicy,
                 const std::shared_ptr<UIState>& state);
    /// While a scroll fills: notes the pixels that were added, and recycles what they push out.
    void AdvanceScrollingOffset(int consumed, const std::shared_ptr<UICachePolicy>& cachePolicy);
    void CacheByLayoutState(const std::shared_ptr<UICachePolicy>& cachePolicy);
    /// Whether the child, with its margins or as its bounding box, passes `limit` towards the side.
    /// One without a size that lies on it does.
    bool ReachesBeyond(const UIComponent* child, int side, int limit) const;
    /// Returns whether both children begin and end at the same coordinates along the axis; false
    /// for null.
    bool HasSameEdges(const UIComponent* child, const UIComponent* other) const;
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
    ScrollBarBasis GetScrollBarBasis() const override;

    LayoutState layoutState_;
    AnchorInfo anchorInfo_;
    bool loadFromEnd_ = false;
    // As of the last pass.
    bool lastLoadFromEnd_ = false;
    bool lastReversed_ = false;
    bool smoothScrollbarEnabled_ = true;
    int initialPrefetchItemCount_ = 2;
    float maxScale_ = 1.12f;
    float minScale_ = 1.0f / 3;
    float scaleInterpolator_ = -0.34f;
};

}  // namespace KIVO::QOR
