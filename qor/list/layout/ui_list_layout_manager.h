#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "base/shared_data_pointer.h"
#include "base/type_id.h"
#include "qor/component/ui_layout_manager.h"
#include "qor/list/layout/list_layout_state.h"
#include "qor/list/layout/ui_bounds_check.h"
#include "qor/list/recycle/ui_around.h"

namespace KIVO::QOR {

class UICachePolicy;
class UIChildManager;
class UIComponentOwner;
class UILayoutPrefetchRegistry;
class UIListComponent;
class UIListLayoutConfig;
class UIProvider;
class UISmoothScroller;
class UIState;
class UIVsyncCallback;

/// The base class of the managers that place and scroll the items of a UIListComponent.
///
/// Its terms:
///
/// - *position*: the position of an item in the data of the provider;
/// - *shown child*: an item that the manager has placed. An index counts only these. Other children
///   are hidden, such as a removed item that still fades out;
/// - *unbound child*: one that was taken off the list, but is still in the scene;
/// - *to drip* a child: to unbind it for the time of a pass, in which the cache policy can find it
///   again;
/// - *to recycle* a child, in names also *to cache* it: to remove it from the list, and give it to
///   the cache policy, which may use it for another item.
///
/// Coordinates start in the corner of the list, not behind its paddings.
///
/// The course of events in a layout pass of the list:
///
/// 1. If the pass has predictive animations, the list calls OnLayoutChildren for the pre-layout.
/// 2. The list calls SetMeasureSpecs and OnLayoutChildren. The manager drips all children. Then it
///    gets the items that it needs from the cache policy, one after the other, and adds, measures
///    and places each of them. LayoutState keeps track of that.
/// 3. If the size of the list depends on its items, the list calls
///    SetMeasuredDimensionFromChildren. It may then repeat step 2 in that size.
/// 4. The list calls RemoveAndCacheDripInt, which recycles the children that the manager has not
///    placed again, and OnLayoutFinished.
///
/// Between two passes, ScrollHorizontallyBy and ScrollVerticallyBy scroll the list.
///
/// The class begins with the functions that the list calls in a pass. Then come those with which
/// concrete managers and helpers find, add, measure and place the children, those that the list and
/// its helpers call between two passes, and last those that are switched off.
///
/// A concrete manager overrides at least OnLayoutChildren and, for its axis, CanScrollVertically,
/// ScrollVerticallyBy and the three values of the scroll bar, or the horizontal counterparts.
///
/// The list and the manager may be destroyed in any order. Without a list, a function does nothing
/// and returns 0, false or null.
class UIListLayoutManager : public UILayoutManager {
    QOR_ROOT_TYPE(UIListLayoutManager)

public:
    /// The settings that the list has for its manager.
    struct Properties {
        int orientation = VERTICAL;
        int laneCount = 1;
        bool reverseLayout = false;
        bool loadFromEnd = false;
    };

    struct UIDistance {
        int dx = 0;
        int dy = 0;
    };

    using LayoutState = ListLayoutState;

    UIListLayoutManager();
    /// Stops the smooth scroller.
    ~UIListLayoutManager() override;

    const SelfReference<UIListLayoutManager>& GetSelfReference() const { return self_; }

    // Called by the list in a pass. ===============================================================

    // The list. -----------------------------------------------------------------------------------

    /// Called when a list gets this manager, and with null when the list gets another manager. Sets
    /// the measure specs to the present size of the list. An override calls this function first.
    virtual void SetListComponent(UIListComponent* list);
    /// Despite its name, keeps the link to the list. Clears the child manager and the size.
    void ClearListComponent();
    UIListComponent* GetListComponent() const { return list_.Get(); }
    /// Does not change `out` if there is no list.
    void GetProperties(Properties& out) const;

    bool IsBoundToWindow() const { return boundToWindow_; }
    /// Called when the list has been attached to a window, or a list in a window gets this manager.
    void ForwardBoundToWindow() { boundToWindow_ = true; }
    /// Called when the list is detached from its window, or gets another manager there.
    void ForwardUnboundFromWindow(UIListComponent* list,
                                  const std::shared_ptr<UICachePolicy>& cachePolicy);
    /// Called by ForwardUnboundFromWindow.
    virtual void OnUnboundFromWindow(UIListComponent* /*list*/,
                                     const std::shared_ptr<UICachePolicy>& /*cachePolicy*/) {}

    // These functions call the list.

    void RequestLayout();
    int GetPaddingLeft() const;
    int GetPaddingTop() const;
    int GetPaddingRight() const;
    int GetPaddingBottom() const;
    int GetPaddingStart() const;
    int GetPaddingEnd() const;
    int GetMinWidth() const;
    int GetMinHeight() const;
    int GetLayoutDirection() const;
    bool GetClipToPadding() const;
    /// Returns the present item count of the provider. A pass uses the count in its UIState
    /// instead.
    int GetItemCount() const;
    /// Despite its name, only logs the error `message`, if called outside a pass or a scroll.
    void AssertInLayoutOrScroll(const std::string& message);
    /// Despite its name, only logs the error `message`, if called during a pass or a scroll.
    virtual void AssertNotInLayoutOrScroll(const std::string& message);

    // Settings. -----------------------------------------------------------------------------------
    //
    // This class ignores them. A concrete manager stores those that it has.

    virtual void SetLoadFromEnd(bool /*fromEnd*/) {}
    virtual bool GetLoadFromEnd() const { return false; }
    virtual void SetReverseLayoutChild(bool /*reverse*/) {}
    virtual bool GetReverseLayoutChild() const { return false; }
    /// Takes HORIZONTAL or VERTICAL.
    virtual void SetLayoutOrientation(int /*orientation*/) {}
    virtual int GetLayoutOrientation() const { return VERTICAL; }
    virtual void SetLaneCount(int /*count*/) {}
    virtual int GetLaneCount() const { return -1; }

    // The layout pass. ----------------------------------------------------------------------------

    /// Called by the list to lay out its items. `state` tells whether it is a pre-layout.
    virtual void OnLayoutChildren(const std::shared_ptr<UICachePolicy>& /*cachePolicy*/,
                                  const std::shared_ptr<UIState>& /*state*/) {}
    virtual void OnLayoutFinished(const std::shared_ptr<UIState>& /*state*/) {}
    /// Returns whether the next pass can have a pre-layout.
    virtual bool SupportsPredictiveItemAnimations() const { return false; }
    /// Returns the distance from the top of the list to its baseline, or -1 if it has none.
    virtual int GetBaseLine() const { return -1; }

    /// Has the next pass animate the items that it moves, even if the data have not changed.
    void RequestSimpleAnimationsInNextLayout() { simpleAnimationsRequested_ = true; }
    void ClearSimpleAnimationsRequestInNextLayout() { simpleAnimationsRequested_ = false; }
    bool HasSimpleAnimationsRequestInNextLayout() const { return simpleAnimationsRequested_; }

    // Called when the data have changed, before the layout that shows the change.

    virtual void OnProviderChanged(UIProvider* /*oldProvider*/, UIProvider* /*newProvider*/) {}
    virtual void OnItemsChanged(UIListComponent* /*list*/) {}
    virtual void OnItemsAdded(UIListComponent* /*list*/, int /*start*/, int /*count*/) {}
    virtual void OnItemsRemoved(UIListComponent* /*list*/, int /*start*/, int /*count*/) {}
    virtual void OnItemsUpdated(UIListComponent* /*list*/, int /*start*/, int /*count*/,
                                int64_t /*payload*/) {}
    virtual void OnItemsMoved(UIListComponent* /*list*/, int /*from*/, int /*to*/) {}

    // For concrete managers and helpers. ==========================================================

    // Finding children. ---------------------------------------------------------------------------

    int GetShownChildCount() const;
    UIComponent* GetShownChildOfIndex(int index) const;
    /// Returns the shown child with this layout position, or null. Finds a removed item only in a
    /// pre-layout, and never one that IgnoreChildView has marked.
    virtual UIComponent* FindChildViewByPosition(int position) const;
    /// Returns null for a component that is not an item, and for null.
    static UIListLayoutConfig* GetLayoutConfig(const UIComponent* child);
    /// Returns UIComponentOwner::GetLayoutPosition, or -1 for a component that is not an item.
    static int GetLayoutPosition(const UIComponent* child);
    /// Returns 0 for a component that is not an item.
    static int GetItemViewType(const UIComponent* child);
    /// Returns whether any shown child has neither a fixed width nor a fixed height.
    bool HasFlexibleChildInBothOrientations() const;

    // Adding and moving children. -----------------------------------------------------------------
    //
    // With the index -1, a child becomes the last one.

    /// Makes sure that the child has a UIListLayoutConfig. Keeps the size and the margins of a
    /// UIMarginLayoutConfig; with any other configuration, the child gets the size of its content.
    virtual void VerifyLayoutConfig(UIComponent& child);
    /// Puts the component of an item at this index. It can be a new one, a dripped one, or a child
    /// that moves.
    void AddComponent(UIComponent* child, int index = -1);
    /// Like AddComponent, for an item that leaves the view. Its place is where its animation ends.
    void AddDisappearingComponent(UIComponent* child, int index = -1);
    void MoveView(int from, int to);

    // UnboundView takes a child off the list, but leaves it in the scene. Before the pass or the
    // scroll step ends, call BoundView to put it back, or RemoveUnboundView.

    void UnboundView(UIComponent* child);
    void UnboundViewOfIndex(int index);
    void BoundView(UIComponent* child, int index);
    void BoundView(UIComponent* child, int index, UIListLayoutConfig* config);
    void RemoveUnboundView(UIComponent* child);

    /// Marks the child as ignored. It is not dripped, recycled or animated then.
    void IgnoreChildView(UIComponent* child);
    /// Removes the mark of IgnoreChildView. Resets the owner of the child, and marks the owner as
    /// invalid.
    void StopIgnoringChildView(UIComponent* child);
    /// Ends the item animation of the child.
    void EndAnimation(UIComponent* child);

    // Removing and recycling children. ------------------------------------------------------------

    // These functions remove children without recycling them.

    void RemoveView(UIComponent* child);
    void RemoveViewOfIndex(int index);
    void RemoveAllViews();

    /// Removes and recycles the child. If the user is typing in it, only hides it.
    void RemoveAndCacheView(UIComponent* child, const std::shared_ptr<UICachePolicy>& cachePolicy);
    void RemoveAndCacheViewOfIndex(int index, const std::shared_ptr<UICachePolicy>& cachePolicy);
    /// Removes and recycles all shown children, except for ignored ones.
    void RemoveAndCacheAllViews(const std::shared_ptr<UICachePolicy>& cachePolicy);

    /// Drips the child. If the pass could not find it again in the drip list, recycles it instead.
    void DripOrRecycleView(const std::shared_ptr<UICachePolicy>& cachePolicy, int index,
                           UIComponent* child);
    void UnboundAndDripView(UIComponent* child, const std::shared_ptr<UICachePolicy>& cachePolicy);
    void UnboundAndDripViewAt(int index, const std::shared_ptr<UICachePolicy>& cachePolicy);
    void UnboundAndDripBoundViews(const std::shared_ptr<UICachePolicy>& cachePolicy);
    /// Called by the list at the end of a pass. Recycles the children that are still dripped.
    void RemoveAndCacheDripInt(const std::shared_ptr<UICachePolicy>& cachePolicy);

    // Measuring the list. -------------------------------------------------------------------------
    //
    // The measure specs and sizes include the paddings of the list.

    /// Called by the list before OnLayoutChildren, except for a pre-layout.
    void SetMeasureSpecs(uint32_t widthSpec, uint32_t heightSpec);
    // The sizes and the modes of these specs.
    int GetWidth() const { return width_; }
    int GetHeight() const { return height_; }
    uint32_t GetWidthMode() const { return widthMode_; }
    uint32_t GetHeightMode() const { return heightMode_; }

    /// Sets the measured size of the list as if it had no items.
    void OnMeasure(const std::shared_ptr<UICachePolicy>& cachePolicy,
                   const std::shared_ptr<UIState>& state, uint32_t widthSpec, uint32_t heightSpec);
    /// Sets the measured size of the list so that it holds the shown children, with their adornment
    /// insets and margins, as far as the specs allow.
    void SetMeasuredDimensionFromChildren(uint32_t widthSpec, uint32_t heightSpec);
    /// Sets the measured size of the list so that it holds children with these bounds.
    virtual void SetMeasuredDimension(RectT<int> childrenBounds, uint32_t widthSpec,
                                      uint32_t heightSpec);
    void SetMeasuredDimension(int width, int height);
    /// Returns whether the children have to be laid out again once they have determined the size of
    /// the list.
    virtual bool ShouldMeasureTwice() { return false; }
    /// Returns the larger one of `desired` and `min`, as far as the spec allows it.
    static int ChooseSize(uint32_t spec, int desired, int min);

    // Measuring and placing a child. --------------------------------------------------------------

    /// Measures the child in the space that the paddings, `widthUsed` and `heightUsed` leave.
    /// Updates its adornment insets, but does not subtract them from that space.
    void MeasureChild(UIComponent* child, int widthUsed, int heightUsed);
    /// Like MeasureChild, but also subtracts the margins of the child.
    void MeasureChildWithMargins(UIComponent* child, int widthUsed, int heightUsed);
    /// Returns the spec for a child whose configuration has the size `childDimension`: pixels,
    /// MATCH_PARENT or MATCH_CONTENT. `padding` pixels of the parent are not available. On an axis
    /// that scrolls, MATCH_CONTENT has no limit.
    static uint32_t GetChildMeasureSpec(int parentSize, uint32_t parentMode, int padding,
                                        int childDimension, bool canScroll);
    /// Returns whether the child has to be measured: if a spec is not exact, if the child needs a
    /// layout, or if ShouldReMeasureChild returns true.
    static bool ShouldMeasureChild(const UIComponent* child, uint32_t widthSpec,
                                   uint32_t heightSpec, const UIListLayoutConfig* config);
    /// Returns whether the size of the child does not match the specs and its configuration.
    static bool ShouldReMeasureChild(const UIComponent* child, uint32_t widthSpec,
                                     uint32_t heightSpec, const UIListLayoutConfig* config);
    /// Returns whether `childSize` matches the spec, and the size `dimension` of the configuration.
    static bool IsMeasurementLatest(int childSize, uint32_t spec, int dimension);

    /// Places the child in `rect`, which includes its adornment insets.
    static void LayoutAdorned(UIComponent* child, const RectT<int>& rect);
    /// Places the child in `rect`, which includes its adornment insets and its margins.
    static void LayoutAdornedWithMargins(UIComponent* child, const RectT<int>& rect);

    // A child with its adornment insets. ----------------------------------------------------------

    /// Despite its name, writes the adornment insets of the child to `out`. Asks the adornments if
    /// the insets are out of date. Does not change `out` if there is no list, or if the child is
    /// not an item.
    void SetChildListAdornment(UIComponent* child, UIAround& out);
    /// Like SetChildListAdornment, but clears `out` if there is no list.
    void CalculateListAdornmentsForChild(UIComponent* child, UIAround& out);

    // These functions use the insets as they were last computed. "Adorned" edges and sizes include
    // the insets, but not the margins, unlike in UIOrientationHelper. A component that is not an
    // item has no insets. For null, the functions return 0.

    static int GetLeftAdornmentWidth(const UIComponent* child);
    static int GetTopAdornmentHeight(const UIComponent* child);
    static int GetRightAdornmentWidth(const UIComponent* child);
    static int GetBottomAdornmentHeight(const UIComponent* child);
    static int GetAdornedLeft(const UIComponent* child);
    static int GetAdornedTop(const UIComponent* child);
    static int GetAdornedRight(const UIComponent* child);
    static int GetAdornedBottom(const UIComponent* child);
    /// Returns 0 for a component that is not an item.
    static int GetAdornedMeasuredWidth(const UIComponent* child);
    /// Returns 0 for a component that is not an item.
    static int GetAdornedMeasuredHeight(const UIComponent* child);
    /// Does not change `out` if the component is not an item.
    void GetAdornedBoundsWithMargins(UIComponent* child, RectT<int>& out) const;
    /// Despite its name, does not apply the transforms of the child. Does not change `out` if the
    /// component is not an item.
    static void GetTransformedBoundingBox(const UIComponent* child, bool withAdornments,
                                          RectT<int>* out);

    // Called by the list and its helpers between two passes. ======================================

    // Scrolling. ----------------------------------------------------------------------------------

    /// Returns whether the manager scrolls along the x axis at all.
    virtual bool CanScrollHorizontally() const { return false; }
    /// Returns whether the manager scrolls along the y axis at all.
    virtual bool CanScrollVertically() const { return false; }

    // With a direction, these functions return whether the list can scroll back, if `direction` is
    // negative, or else forward. They use the values of the scroll bar: the list can scroll back if
    // the offset is above 0, and forward if more than 1 of the range is left.

    bool CanScrollHorizontally(int direction) const;
    bool CanScrollVertically(int direction) const;

    // These functions scroll the list: they move the children, add those that come into view, and
    // recycle those that leave it. They return the distance that the list has scrolled, which is
    // shorter at its end.

    virtual int ScrollHorizontallyBy(int /*dx*/,
                                     const std::shared_ptr<UICachePolicy>& /*cachePolicy*/,
                                     const std::shared_ptr<UIState>& /*state*/) {
        return 0;
    }
    virtual int ScrollVerticallyBy(int /*dy*/,
                                   const std::shared_ptr<UICachePolicy>& /*cachePolicy*/,
                                   const std::shared_ptr<UIState>& /*state*/) {
        return 0;
    }

    /// Only moves the shown children.
    virtual void OffsetChildrenHorizontal(int dx);
    /// Only moves the shown children.
    virtual void OffsetChildrenVertical(int dy);
    /// Has the next layout jump to the item.
    virtual void ScrollToPosition(int /*position*/) {}
    /// Returns whether the next layout will jump.
    virtual bool HasPendingJump() const { return false; }
    /// Adds `offset` to the pending jump. Called for a scroll while the list has no size yet.
    virtual void ShiftPendingJump(Vector2<int> /*offset*/) {}
    /// Called with the new state, a value of UIComponent::ScrollState.
    virtual void OnScrollStateChanged(int /*state*/) {}
    /// Requests a layout if items that have scrolled into view are not where a layout would put
    /// them.
    virtual void CloseGaps() {}

    // The values of the scroll bars, in a unit of the manager's choice. The extent is the length of
    // the visible part, the offset is where that begins, and the range is the length of all items.

    virtual int ComputeHorizontalScrollExtent(const std::shared_ptr<UIState>&) const { return 0; }
    virtual int ComputeHorizontalScrollOffset(const std::shared_ptr<UIState>&) const { return 0; }
    virtual int ComputeHorizontalScrollRange(const std::shared_ptr<UIState>&) const { return 0; }
    virtual int ComputeVerticalScrollExtent(const std::shared_ptr<UIState>&) const { return 0; }
    virtual int ComputeVerticalScrollOffset(const std::shared_ptr<UIState>&) const { return 0; }
    virtual int ComputeVerticalScrollRange(const std::shared_ptr<UIState>&) const { return 0; }

    // Bringing a child on screen. -----------------------------------------------------------------
    //
    // `rect` is in the coordinates of the child.

    /// Scrolls the list until `rect` is visible: at once if `immediate`, or else smoothly. Returns
    /// false if the list does not scroll. With `keepFocusedChildVisible`, it scrolls only if a part
    /// of the focused child stays visible.
    bool RequestChildViewOnScreen(UIListComponent* list, UIComponent* child, const RectT<int>& rect,
                                  bool immediate, bool keepFocusedChildVisible = false);
    /// Writes the shortest scroll that makes `rect` visible. If `rect` is too large for the list,
    /// makes its top visible, and the side where a line of text starts.
    void GetChildScrollDistanceToScreen(const UIComponent* child, const RectT<int>& rect,
                                        UIDistance& out) const;
    /// Despite its name, returns whether a part of the focused child stays visible in this scroll.
    bool CanChildViewScrollToScreen(UIListComponent* list, int dx, int dy) const;
    /// With `completelyVisible`, returns whether the whole child is visible. Without it, returns
    /// false only for a child that lies before the visible part on both axes, or behind it on both:
    /// callers may rely on that. `acceptEndPointInclusion` has no effect.
    bool IsChildViewPartiallyVisible(UIComponent* child, bool completelyVisible,
                                     bool acceptEndPointInclusion) const;
    const UIBoundsCheck& GetBoundsCheck(LayoutAxis axis) const {
        return axis.IsVertical() ? verticalBoundsCheck_ : horizontalBoundsCheck_;
    }

    // Smooth scrolling, and tasks for the next frame. ---------------------------------------------

    /// Scrolls smoothly to the item. An override creates a scroller and calls StartSmoothScroll.
    virtual void SmoothScrollToPosition(UIListComponent* /*list*/,
                                        const std::shared_ptr<UIState>& /*state*/,
                                        int /*position*/) {}
    /// Returns the direction in which the item lies, or (0, 0) if it is not known.
    virtual Vector2<float> ComputeSmoothScrollForPosition(int /*position*/) { return {}; }
    /// Stops the previous scroller first.
    void StartSmoothScroll(std::shared_ptr<UISmoothScroller> scroller);
    void StopSmoothScroller();
    bool IsSmoothScrolling() const;
    /// Returns the scroller that was started last, even if it has stopped.
    std::shared_ptr<UISmoothScroller> GetSmoothScroller() const { return smoothScroller_; }
    void OnSmoothScrollerStopped(const std::shared_ptr<UISmoothScroller>& /*scroller*/) {}

    /// Has the task run once, with the next frame.
    void PostOnAnimation(const std::shared_ptr<UIVsyncCallback>& task);
    /// Despite its name, cancels one task for the next frame. Returns whether it was posted.
    bool RemoveCallbacks(const std::shared_ptr<UIVsyncCallback>& task);

    // Prefetching. --------------------------------------------------------------------------------

    /// Enabled by default.
    void SetPrefetchWorkerEnabled(bool enabled);
    bool IsPrefetchWorkerEnabled() const { return prefetchWorkerEnabled_; }
    /// Adds to the registry the positions that come into view next if the list scrolls on by this
    /// distance.
    virtual void GatherAdjacentPrefetchPositions(int /*dx*/, int /*dy*/,
                                                 const std::shared_ptr<UIState>& /*state*/,
                                                 UILayoutPrefetchRegistry* /*registry*/) {}
    /// Adds to the registry the positions that the list will show first. Called for a list in an
    /// item that was prefetched.
    virtual void GatherInitialPrefetchPositions(int /*itemCount*/,
                                                UILayoutPrefetchRegistry* /*registry*/) {}
    /// Stores the highest number of positions that were gathered at once, and whether those were
    /// the initial ones. The puddle of the list can hold as many additional owners.
    void SetPrefetchPeak(int count, bool initial) {
        prefetchPeakCount_ = count;
        prefetchPeakIsInitial_ = initial;
    }
    int GetPrefetchPeakCount() const { return prefetchPeakCount_; }
    bool IsPrefetchPeakInitial() const { return prefetchPeakIsInitial_; }

    // Focus. --------------------------------------------------------------------------------------
    //
    // A direction is a value of UIComponent::FocusSide.

    /// Returns whether the list itself has the focus.
    bool IsFocused() const;
    /// Returns whether the list or a component in it has the focus.
    bool HasFocus() const;
    /// Returns the shown child that has the focus or waits for it, as under a dialog. Null if there
    /// is none.
    UIComponent* GetFocusedChild() const;
    /// Returns the shown child that is or contains `view`, or null.
    UIComponent* FindContainingChildView(UIComponent* view) const;
    /// Called when `focused`, which is in `child`, gets the focus. Returns true if the list must
    /// not scroll to it.
    bool OnRequestChildFocus(UIListComponent* list, const std::shared_ptr<UIState>& state,
                             UIComponent* child, UIComponent* focused);
    /// Called before the list searches for the next component with the focus. An override can
    /// choose that component. If it returns null, the list searches.
    virtual UIComponent* OnInterceptFindFocus(UIComponent* /*focused*/, int /*direction*/) {
        return nullptr;
    }
    /// Called when that search has found nothing. An override lays out more items on that side, and
    /// returns the outermost one, or null to end the search.
    virtual UIComponent* OnFindFocusFailed(UIComponent* /*focused*/, int /*direction*/,
                                           const std::shared_ptr<UICachePolicy>& /*cachePolicy*/,
                                           const std::shared_ptr<UIState>& /*state*/) {
        return nullptr;
    }
    /// If this returns true, the list names no focusable components. Changes of `views` have no
    /// effect.
    virtual bool OnGetFocusableList(UIListComponent* /*list*/,
                                    std::vector<UIComponent*>& /*views*/) {
        return false;
    }

    // Accessibility. ------------------------------------------------------------------------------
    //
    // The functions without cache policy and state use those of the list.

    void InitBarrierfreeNodeInfo(BarrierfreeNodeInfo& info);
    void InitBarrierfreeNodeInfo(const std::shared_ptr<UICachePolicy>& cachePolicy,
                                 const std::shared_ptr<UIState>& state, BarrierfreeNodeInfo& info);
    /// Writes nothing for an item that is removed or hidden.
    void InitBarrierfreeNodeInfoItem(UIComponent& item, BarrierfreeNodeInfo& info);
    virtual void InitBarrierfreeNodeInfoItem(const std::shared_ptr<UICachePolicy>& cachePolicy,
                                             const std::shared_ptr<UIState>& state,
                                             UIComponent& item, BarrierfreeNodeInfo& info);
    /// Writes to the event whether the list can scroll, and how many items it has.
    virtual void InitBarrierfreeEvent(BarrierfreeEvent& event);
    /// Returns the item count if the list scrolls along the y axis, or else 1.
    virtual int GetRowCountForBarrierfree(const std::shared_ptr<UICachePolicy>& cachePolicy,
                                          const std::shared_ptr<UIState>& state) const;
    /// Returns the item count if the list scrolls along the x axis, or else 1.
    virtual int GetColumnCountForBarrierfree(const std::shared_ptr<UICachePolicy>& cachePolicy,
                                             const std::shared_ptr<UIState>& state) const;
    int GetSelectionModeForBarrierfree(const std::shared_ptr<UICachePolicy>& /*cachePolicy*/,
                                       UIState* /*state*/) const {
        return 0;
    }
    bool IsLayoutHierarchical(UICachePolicy* /*cachePolicy*/, UIState* /*state*/) const {
        return false;
    }
    /// Scrolls forward or back by the length of the visible part. Returns whether the list scrolls.
    bool PerformBarrierfreeAction(BarrierfreeAction* action);
    /// Does nothing: items have no actions of their own.
    bool PerformBarrierfreeActionItem(UIComponent* /*item*/, BarrierfreeAction* /*action*/) {
        return false;
    }

    // Switched off. ===============================================================================
    //
    // These functions of UILayoutManager do nothing here. The list calls the functions above
    // instead.

    void OnMeasure(uint32_t, uint32_t) override {}
    void OnLayout(const RectT<int>&, size_t, size_t) override {}
    void OnLayout(const RectT<int>&) override {}
    void VerifyLayoutConfig(UIComponent&, UILayoutConfig&) const override {}
    void SetAutoLayout(bool) override {}
    void SetOrientation(unsigned) override {}
    void MeasureChild(UIComponent&, uint32_t, uint32_t) override {}
    void MeasureChildWithMargins(UIComponent*, uint32_t, int, uint32_t, int) override {}
    FocusDelta CalcNextFocusDelta(size_t, UIComponent::FocusSide) override { return {}; }

protected:
    // These functions return null if there is no list. `operation` is the name of the calling
    // function, for the log.

    UIListComponent* RequireList(const char* operation) const;
    UIChildManager* RequireChildManager(const char* operation) const;

    /// Has fingers drag the list along this axis. Does nothing if they can drag it along both axes.
    void AllowDragsAlong(LayoutAxis axis);

private:
    void AddComponentInternal(UIComponent* child, int index, bool disappearing);
    void AddNewChild(UIComponent& child, int index);
    /// Returns -1 for a component that is not a shown child.
    int IndexOfShownChild(const UIComponent* child) const;
    void RecycleDripped(UIComponentOwner& owner, UICachePolicy& cachePolicy);
    /// Measures the child in the space that the paddings and `taken` leave on each axis.
    void MeasureInRemainingSpace(UIComponent& child, Vector2<int> taken);
    /// Returns the adornment insets of the child. Asks the adornments if they are out of date.
    /// Returns null if there is no list, or if the child is not an item.
    const UIAround* UpdateInsets(UIComponent* child);
    /// Returns the edges of the space between the paddings.
    Sides GetPaddingBox() const;
    bool CanScrollAlong(LayoutAxis axis, int direction, const char* operation) const;

    SelfReference<UIListLayoutManager> self_{this};
    SharedDataPointer<UIListComponent> list_;
    std::shared_ptr<UIChildManager> childManager_;
    std::shared_ptr<UISmoothScroller> smoothScroller_;
    int width_ = 0;
    int height_ = 0;
    uint32_t widthMode_ = MeasureSpec::EXACTLY;
    uint32_t heightMode_ = MeasureSpec::EXACTLY;
    bool boundToWindow_ = false;
    bool simpleAnimationsRequested_ = false;
    int prefetchPeakCount_ = 0;
    bool prefetchPeakIsInitial_ = false;
    UIBoundsCheck horizontalBoundsCheck_{this, X_AXIS};
    UIBoundsCheck verticalBoundsCheck_{this, Y_AXIS};
    bool prefetchWorkerEnabled_ = true;
};

}  // namespace KIVO::QOR
