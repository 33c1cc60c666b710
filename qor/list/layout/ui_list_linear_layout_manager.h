#pragma once

#include <memory>

#include "base/numbers.h"
#include "qor/list/layout/central_scaling.h"
#include "qor/list/layout/ui_list_axis_layout_manager.h"

namespace KIVO::QOR {

/// Places the items of a list in one column or one row.
///
/// Its terms:
///
/// - *anchor*: the item from which a pass fills the list, with the coordinate of one of its edges;
/// - *loading side*: the side at which a new list begins: that of the first item, or with
///   load-from-end that of the last one;
/// - *cursor*: the LayoutState of one fill.
///
/// The children are in the order of their positions. So in a reversed list, the first child is the
/// one at the end.
///
/// The course of events in a pass (OnLayoutChildren):
///
/// 1. ResolveAnchorInfo takes as the anchor the first of these that there is: the target of a jump;
///    the item at the loading side, if the list has to stay there (ShouldStayAtLoadingEdge); the
///    focused child; another child, best a visible one. Otherwise it takes the item at the loading
///    side.
/// 2. All children go to the drip list, where the fills find them again. FillChildMainProcess fills
///    the list from the anchor to one side, and then to the other.
/// 3. FixLayoutGaps scrolls the list if it has a gap at an end. ScrollToJumpTarget does so if the
///    target of a jump is not fully visible. If an item that had to stay in view has left it, the
///    pass is repeated with a jump to that item.
/// 4. LayoutForPredictiveAnimations places the items that a change of the data has pushed out of
///    view beyond the ends, so that they can be animated out.
///
/// A scroll step (ScrollBy) fills the list from its outermost child on. While it does, it recycles
/// the children that will leave the view. Then it moves all children.
class UIListLinearLayoutManager : public UIListAxisLayoutManager {
    QOR_TYPE(UIListLinearLayoutManager, UIListLayoutManager)

public:
    /// The anchor of a pass.
    struct AnchorInfo {
        void Reset();
        /// Places the item at the padding of its side (GetSide).
        void AssignCoordinateFromPadding();
        /// Makes the item at `position` the anchor. It will be as far from the start of the list as
        /// the child or, if its side is END, as far from the end. Does nothing if the child is
        /// null.
        void AssignFromChildView(const UIComponent* child, int position);
        /// Like AssignFromChildView. If the list has become shorter, moves the item so that as much
        /// of it is visible as before.
        void AssignFromChildViewAndKeepVisibleRect(const UIComponent* child, int position);
        /// Returns whether the child shows an item that still exists.
        static bool IsChildViewValidAsAnchor(const UIComponent* child,
                                             const std::shared_ptr<UIState>& state);

        /// Returns the side of the edge that has the coordinate. The first fill goes to the other
        /// side.
        int GetSide() const { return layoutFromEnd_ ? END : START; }
        void SetSide(int side) { layoutFromEnd_ = side == END; }

        std::shared_ptr<UIOrientationHelper> orientationHelper_;
        int position_ = -1;
        int coordinate_ = INVALID_OFFSET;
        /// Despite its name, set if `coordinate_` is that of the item's end edge, and not of its
        /// start edge. In a reversed list, that is usually the opposite of SetLoadFromEnd.
        bool layoutFromEnd_ = false;
        bool valid_ = false;  // set from the choice of the anchor to the end of the pass

    private:
        void UpdateCoordinateFromStart(const UIComponent* child);
        void UpdateCoordinateFromEnd(const UIComponent* child);
    };

    /// The result of one step of a fill.
    struct LayoutResult {
        int consumed_ = 0;       // pixels along the axis
        bool finished_ = false;  // whether there was no component to place: the fill ends
        /// Whether the item was removed or changed. A pre-layout does not count its length.
        bool ignoreConsumed_ = false;
        bool focusable_ = false;
    };

    /// The list is vertical at first.
    UIListLinearLayoutManager();

    // Settings. -----------------------------------------------------------------------------------

    /// Replaces the orientation, the reverse flag and load-from-end by the settings of the list. So
    /// set them here only after the list has got this manager.
    void SetListComponent(UIListComponent* list) override;
    /// Also lets fingers drag the list along the new axis. Any other value than HORIZONTAL and
    /// VERTICAL stands for the present orientation.
    void SetLayoutOrientation(int orientation) override;
    /// Sets whether the list begins with its last item in view. If there are too few items to fill
    /// the list, they lie at that side. Does not request a layout.
    void SetLoadFromEnd(bool fromEnd) override { loadFromEnd_ = fromEnd; }
    bool GetLoadFromEnd() const override { return loadFromEnd_; }

    // The layout pass. ----------------------------------------------------------------------------

    void OnLayoutChildren(const std::shared_ptr<UICachePolicy>& cachePolicy,
                          const std::shared_ptr<UIState>& state) override;
    void OnLayoutFinished(const std::shared_ptr<UIState>& state) override;
    /// Returns false for the pass after a change of load-from-end.
    bool SupportsPredictiveItemAnimations() const override;
    bool ShouldMeasureTwice() override;

    // Scrolling. ----------------------------------------------------------------------------------

    int ScrollHorizontallyBy(int dx, const std::shared_ptr<UICachePolicy>& cachePolicy,
                             const std::shared_ptr<UIState>& state) override;
    int ScrollVerticallyBy(int dy, const std::shared_ptr<UICachePolicy>& cachePolicy,
                           const std::shared_ptr<UIState>& state) override;

    /// Called before the dragged item `view` takes the place of `target`. Has the next pass place
    /// `view` where `target` is now. Otherwise the list could follow another child that moves. `x`
    /// and `y` have no effect.
    virtual void PrepareForDrop(UIComponent& view, UIComponent& target, int x, int y);

    Vector2<float> ComputeSmoothScrollForPosition(int position) override;

    // The scroll bar. -----------------------------------------------------------------------------

    /// Sets whether the values of the scroll bar are estimated pixels, as they are by default.
    /// Otherwise they count items.
    void SetSmoothScrollbarEnabled(bool enabled) { smoothScrollbarEnabled_ = enabled; }
    bool IsSmoothScrollbarEnabled() const { return smoothScrollbarEnabled_; }

    // Visible children. ---------------------------------------------------------------------------

    // "First" is the lowest position and "Last" the highest one, also in a reversed list. These
    // functions return -1 if there is no such child.

    int FindFirstVisibleChildViewPosition() const;
    int FindLastVisibleChildViewPosition() const;
    int FindFirstCompletelyVisibleChildViewPosition() const;
    int FindLastCompletelyVisibleChildViewPosition() const;

    /// Returns the visible child that is closest to the start of the list, or null. With
    /// `completelyVisible`, it has to be wholly visible. If no child is, `acceptPartiallyVisible`
    /// allows a partly visible one: the one that is farthest from the start.
    UIComponent* FindFirstShowedChildClosestToStart(bool completelyVisible,
                                                    bool acceptPartiallyVisible) const;
    /// Returns the visible child that is closest to the end, by the same rules.
    UIComponent* FindFirstShowedChildClosestToEnd(bool completelyVisible,
                                                  bool acceptPartiallyVisible) const;

    UIComponent* FindChildViewByPosition(int position) const override;

    // Prefetching. --------------------------------------------------------------------------------

    /// Sets how many items are prefetched for a list that is in a prefetched item.
    void SetInitialPrefetchItemCount(int count) { initialPrefetchItemCount_ = count; }
    int GetInitialPrefetchItemCount() const { return initialPrefetchItemCount_; }
    void GatherAdjacentPrefetchPositions(int dx, int dy, const std::shared_ptr<UIState>& state,
                                         UILayoutPrefetchRegistry* registry) override;
    void GatherInitialPrefetchPositions(int itemCount, UILayoutPrefetchRegistry* registry) override;

    // Focus and accessibility. --------------------------------------------------------------------

    /// Lays out more items in this direction until one is focusable, but no more than a third of
    /// the list. Returns the outermost child there, or null if all children lie inside the list.
    UIComponent* OnFindFocusFailed(UIComponent* focused, int direction,
                                   const std::shared_ptr<UICachePolicy>& cachePolicy,
                                   const std::shared_ptr<UIState>& state) override;
    void InitBarrierfreeEvent(BarrierfreeEvent& event) override;

    // Central scaling. ----------------------------------------------------------------------------
    //
    // On a watch, items become smaller and fainter with their distance from the middle of the list.

    /// Sets the scale and the alpha of an item in the middle.
    void SetMaxScale(float scale) { centralScaling_.maxScale = scale; }
    float GetMaxScale() const { return centralScaling_.maxScale; }
    /// Sets the least scale and alpha. If it is above the maximum, the maximum is used instead.
    void SetMinScale(float scale) { centralScaling_.minScale = scale; }
    float GetMinScale() const { return centralScaling_.minScale; }
    /// Despite its name, takes a number: the change of scale and alpha at 76 vp from the middle,
    /// which is negative by default. The change grows with the square of the distance.
    void SetInterpolator(float curvature) { centralScaling_.curvature = curvature; }
    float GetInterpolator() const { return centralScaling_.curvature; }

protected:
    // Hooks. --------------------------------------------------------------------------------------

    /// Does one step of a fill: gets the next child, and adds, measures and places it.
    virtual void LayoutOneChild(const std::shared_ptr<UICachePolicy>& cachePolicy,
                                const std::shared_ptr<UIState>& state, LayoutState* cursor,
                                LayoutResult* result);
    /// Called before a pass fills the list. An override may change the anchor.
    /// `firstLayoutItemDirection` is 1 if the first fill goes to higher positions, or else -1.
    virtual void OnAnchorReady(const std::shared_ptr<UICachePolicy>& /*cachePolicy*/,
                               const std::shared_ptr<UIState>& /*state*/, AnchorInfo* /*anchor*/,
                               int /*firstLayoutItemDirection*/) {}
    /// Returns the child that will be the anchor: the first visible one, or the last with
    /// `traverseChildrenInReverseOrder`; or else one outside the list, or one whose item was moved
    /// or removed; or null. `fillsToStart` tells whether the first fill goes towards the start.
    virtual UIComponent* FindReferenceChild(const std::shared_ptr<UICachePolicy>& cachePolicy,
                                            const std::shared_ptr<UIState>& state,
                                            bool fillsToStart, bool traverseChildrenInReverseOrder);
    /// Adds the position that the next step of a fill would place.
    virtual void GatherPrefetchPositionForLayoutState(const std::shared_ptr<UIState>& state,
                                                      LayoutState& cursor,
                                                      UILayoutPrefetchRegistry* registry);

    /// Returns whether the whole child lies beyond the padding at this side. An empty child at the
    /// edge of the padding does not. Called to choose the anchor.
    bool IsOutOfBounds(const UIComponent* child, int side) const;

    /// Returns where this edge of the child is about to be. If the list has changed its length and
    /// is laid out from its end, the children follow that end. Called to choose the anchor.
    int GetNewChildEdge(const UIComponent* child, int side) const;

    /// Returns the pixels from `coordinate` to the padding at `side`; negative if it lies beyond.
    int GetSpaceToPadding(int side, int coordinate) const;

private:
    /// A number for each side of the list.
    struct PerSide {
        int& operator[](int side) { return side == START ? start : end; }
        void MoveBy(int offset) {
            start = SaturatingAdd(start, offset);
            end = SaturatingAdd(end, offset);
        }

        int start = 0;
        int end = 0;
    };

    // Sides. --------------------------------------------------------------------------------------

    int GetLoadingSide() const { return loadFromEnd_ ? -GetHeadSide() : GetHeadSide(); }
    /// Returns the index of the outermost child at this side.
    int IndexClosestTo(int side) const;
    /// Returns the outermost child at this side, or null.
    UIComponent* GetChildClosestTo(int side) const;

    // The anchor. ---------------------------------------------------------------------------------

    /// Chooses the anchor, or keeps that of an earlier pass in the same layout of the list.
    void ResolveAnchorInfo(const std::shared_ptr<UICachePolicy>& cachePolicy,
                           const std::shared_ptr<UIState>& state);
    /// Called when a pass keeps the anchor that was chosen while the list was measured. The list
    /// may have another size now: if the focused child is out of view, makes it the anchor.
    void AnchorFocusedChildIfOutOfView();
    /// Makes the target of the pending jump the anchor. Returns false if there is none.
    bool SetAnchorFromPendingData(const UIState& state);
    /// Makes a child the anchor. Returns false if none can be, or if the list has to stay at the
    /// loading side.
    bool SetAnchorFromChildren(const std::shared_ptr<UICachePolicy>& cachePolicy,
                               const std::shared_ptr<UIState>& state);
    /// Returns whether the item at the loading side becomes the anchor, and so follows the padding
    /// there. The list must have been at that side, and no new item may have come in there.
    /// `focused`, which may be null, is the better anchor if the space for the items has not
    /// changed, or if following the padding would hide a part of it.
    bool ShouldStayAtLoadingEdge(const UIState& state, const UIComponent* focused) const;
    /// Returns whether there is a new item between `outermost`, the child at the loading side, and
    /// the end of the data there.
    bool HasNewItemBeyond(const UIComponent& outermost, const UIState& state) const;
    /// For a jump without an offset, sets the side and the coordinate of the anchor.
    void AlignAnchorForJump();

    // The steps of a pass, in their order. --------------------------------------------------------

    /// Returns how many pixels the pass has to fill beyond the paddings.
    PerSide ResolveExtraLayoutSpace(const UIState& state) const;
    /// Returns how many pixels to fill beyond the view in the direction of a scroll. While a smooth
    /// scroller searches for its target, that is the length of the list, so that the target is laid
    /// out before the scroller has passed it. Otherwise it is 0.
    int CalculateExtraLayoutSpace(const UIState& state) const;
    /// Fills the list from the anchor to both sides. Returns the outer edges of the children, which
    /// the next functions need as `edges`.
    PerSide FillChildMainProcess(const std::shared_ptr<UICachePolicy>& cachePolicy,
                                 const std::shared_ptr<UIState>& state, PerSide extra);
    /// Closes the gaps between the children and the paddings.
    void FixLayoutGaps(const std::shared_ptr<UICachePolicy>& cachePolicy,
                       const std::shared_ptr<UIState>& state, PerSide& edges);
    /// Closes the gap between `edge` and the padding at this side, as far as the list can scroll.
    /// With `closeWholeGap`, closes all of it, even if a gap appears at the other side. Returns how
    /// far the children have moved.
    int FixLayoutGap(int side, int edge, const std::shared_ptr<UICachePolicy>& cachePolicy,
                     const std::shared_ptr<UIState>& state, bool closeWholeGap);
    /// If the target of a jump without an offset is not fully visible, scrolls to it. The target
    /// may have become longer since the anchor was chosen.
    void ScrollToJumpTarget(const std::shared_ptr<UICachePolicy>& cachePolicy,
                            const std::shared_ptr<UIState>& state, PerSide& edges);
    /// Places the items that the updates have pushed out of view behind the other children. The
    /// animations that move them out end there.
    void LayoutForPredictiveAnimations(const std::shared_ptr<UICachePolicy>& cachePolicy,
                                       const std::shared_ptr<UIState>& state, PerSide edges);

    // A fill, with a cursor of its own. -----------------------------------------------------------

    /// Returns the cursor of a fill that begins with the item at `position`, at the coordinate
    /// `offset`. The fill goes to the padding at this side.
    LayoutState StartFill(int side, int position, int offset, const UIState& state) const;

    enum class FillReason { SCROLL, FOCUS_SEARCH };
    /// Despite its name, returns the cursor of a fill that continues behind the outermost child. A
    /// focus search adds `requiredSpace` pixels of items. A scroll by `requiredSpace` pixels first
    /// uses up what the present children have beyond the padding, and adds only the rest. Its fill
    /// also recycles the children that will leave the view.
    LayoutState SetLayoutStateByRequiredSpace(int side, int requiredSpace, FillReason reason,
                                              const UIState& state) const;

    /// Adds children from the cursor on, and moves it. Returns how many pixels it has filled. With
    /// `stopOnFocusable`, stops behind the first focusable child.
    int FillChildToAvailableSpace(const std::shared_ptr<UICachePolicy>& cachePolicy,
                                  LayoutState& cursor, const std::shared_ptr<UIState>& state,
                                  bool stopOnFocusable = false);
    /// Returns whether the item was a child before this pass and has no length. It then stays a
    /// child even if the list is full: otherwise it could not request a layout when it gets
    /// content.
    bool IsEmptyChild(const UICachePolicy& cachePolicy, int position) const;

    // Scrolling and recycling. --------------------------------------------------------------------

    /// Does a scroll step. Returns how far the list has scrolled.
    int ScrollBy(int delta, const std::shared_ptr<UICachePolicy>& cachePolicy,
                 const std::shared_ptr<UIState>& state);
    /// Scrolls the list so that the children move by `offset` pixels, towards the end if that is
    /// positive. Returns how far they have moved, which is less at the end of the list.
    int MoveChildrenBy(int offset, const std::shared_ptr<UICachePolicy>& cachePolicy,
                       const std::shared_ptr<UIState>& state);
    /// Called when a fill has added `consumed` pixels. In a scroll, the list can then go that much
    /// further, so recycles the children that will leave the view.
    void AdvanceScrollingOffset(LayoutState& cursor, int consumed,
                                const std::shared_ptr<UICachePolicy>& cachePolicy);
    /// Recycles the children that will leave the view when the list scrolls as far as it now can.
    void CacheByLayoutState(const std::shared_ptr<UICachePolicy>& cachePolicy,
                            const LayoutState& cursor);
    /// Returns whether the child or its bounding box will still be in the list after a scroll
    /// towards `side` that brings the edge of the list to the coordinate `edge`. An empty child at
    /// that edge stays.
    bool StaysInView(const UIComponent* child, int side, int edge) const;
    /// Returns whether both children begin and end at the same coordinates along the axis; false
    /// for null.
    bool HasSameEdges(const UIComponent* child, const UIComponent* other) const;
    /// Recycles the children from `startIndex` to the one before `endIndex`, which may be the lower
    /// index.
    void CacheChildrenByIndex(const std::shared_ptr<UICachePolicy>& cachePolicy, int startIndex,
                              int endIndex);

    // Queries. ------------------------------------------------------------------------------------

    /// Calls the function of the same name in UIBoundsCheck for all children, from the first or
    /// from the last one on.
    UIComponent* FindFirstChildViewSatisfyBoundFlags(bool fromFirst, uint32_t preferred,
                                                     uint32_t acceptable) const;
    UIComponent* FindFirstShowedChild(bool fromFirst, bool completelyVisible,
                                      bool acceptPartiallyVisible) const;
    /// Returns whether a focus search towards `side` has found children that stick out of the view.
    /// At the start of the list, those that stick out at its end count too.
    bool HasChildOutOfView(int side) const;
    ScrollBarBasis GetScrollBarBasis() const override;

    AnchorInfo anchorInfo_;
    int lastScrollDelta_ = 0;  // distance of the last scroll step, in pixels
    bool loadFromEnd_ = false;
    bool lastLoadFromEnd_ = false;  // the value of `loadFromEnd_` in the last pass
    bool smoothScrollbarEnabled_ = true;
    int initialPrefetchItemCount_ = 2;
    CentralScaling centralScaling_;
};

}  // namespace KIVO::QOR
