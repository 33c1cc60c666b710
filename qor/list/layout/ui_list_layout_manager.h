#pragma once

#include <climits>
#include <cstddef>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "base/shared_data_pointer.h"
#include "base/type_id.h"
#include "qor/component/ui_layout_manager.h"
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

/// The base of what places the items of a list. The list measures and lays out in a pass of its
/// own, which calls the hooks here; the ways of a plain container's manager are switched off.
///
/// A concrete manager overrides at least OnLayoutChildren, and for its axis CanScroll...,
/// Scroll...By and the three values of the scroll bar.
///
/// List and manager may end in any order. Without a list an operation does nothing, and returns 0,
/// false or null. An index counts the shown children: those that only stay for an animation are
/// left out. A position is that of an item in the provider. Coordinates are the list's, paddings
/// included.
class UIListLayoutManager : public UILayoutManager {
    QOR_ROOT_TYPE(UIListLayoutManager)

public:
    /// What was set on the list for its manager.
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

    /// The cursor of one run of filling: where the next child goes, and where it comes from.
    struct LayoutState {
        // For `layoutDirection_`.
        static constexpr int LAYOUT_START = -1;
        static constexpr int LAYOUT_END = 1;
        // For `itemDirection_`: to lower positions, or to higher ones.
        static constexpr int ITEM_DIRECTION_HEAD = -1;
        static constexpr int ITEM_DIRECTION_TAIL = 1;
        // For `scrollingOffset_`.
        static constexpr int NOT_SCROLLING = INT_MIN;

        bool HasMoreItemInProvider(const std::shared_ptr<UIState>& state) const;
        /// The item at the current position, or null; the position moves on. While there is a drip
        /// list, children come from it alone.
        UIComponent* GetNextChildView(const std::shared_ptr<UICachePolicy>& cachePolicy);
        UIComponent* GetChildViewFromCachePolicy(const std::shared_ptr<UICachePolicy>& cachePolicy);
        UIComponent* GetNextChildViewFromDripList();
        /// The nearest item of the drip list, from the current position on in the item direction.
        /// Null in pre-layout.
        UIComponent* GetNextViewInDripListWithDirection(const UIComponent* ignore) const;
        /// Goes to the position of that item; to -1 without one.
        void UpdateCurrentPositionForNext(const UIComponent* ignore = nullptr);

        int lastScrollDelta_ = 0;
        bool isPreLayout_ = false;
        int extraFillSpace_ = 0;   // to fill beyond the available space
        int scrollingOffset_ = 0;  // how far it can scroll without a new child
        int layoutDirection_ = LAYOUT_START;
        int itemDirection_ = ITEM_DIRECTION_HEAD;
        int availableSpace_ = 0;
        int offset_ = 0;  // where the next child goes
        int currentPosition_ = 0;
        bool recycle_ = true;
        bool infinite_ = false;  // the space has no end
        std::vector<SharedDataPointer<UIComponentOwner>> dripList_;
    };

    UIListLayoutManager();
    /// Stops a smooth scroller that still runs.
    ~UIListLayoutManager() override;

    const SelfReference<UIListLayoutManager>& GetSelfReference() const { return self_; }

    // The list. -----------------------------------------------------------------------------------

    /// For the list's SetListLayoutManager; null unbinds. The specs become exactly the list's size.
    /// An override calls this one first.
    virtual void SetListComponent(UIListComponent* list);
    /// Lets go of the children and the size, and keeps the link.
    void ClearListComponent();
    UIListComponent* GetListComponent() const { return listContainer_.Get(); }
    /// Without a list `out` stays as it is.
    void GetProperties(Properties& out) const;

    bool IsBoundToWindow() const { return boundToWindow_; }
    // The Forward functions are for the list.
    void ForwardBoundToWindow() { boundToWindow_ = true; }
    void ForwardUnboundFromWindow(UIListComponent* list,
                                  const std::shared_ptr<UICachePolicy>& cachePolicy);
    virtual void OnUnboundFromWindow(UIListComponent* /*list*/,
                                     const std::shared_ptr<UICachePolicy>& /*cachePolicy*/) {}

    // What goes to the list.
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
    /// The provider's item count; a pass goes by the count in its state.
    int GetItemCount() const;
    void AssertInLayoutOrScroll(const std::string& message);
    virtual void AssertNotInLayoutOrScroll(const std::string& message);

    // Settings, which a concrete manager keeps. ---------------------------------------------------

    virtual void SetLoadFromEnd(bool /*fromEnd*/) {}
    virtual bool GetLoadFromEnd() const { return false; }
    virtual void SetReverseLayoutChild(bool /*reverse*/) {}
    virtual bool GetReverseLayoutChild() const { return false; }
    /// HORIZONTAL or VERTICAL.
    virtual void SetLayoutOrientation(int /*orientation*/) {}
    virtual int GetLayoutOrientation() const { return VERTICAL; }
    virtual void SetLaneCount(int /*count*/) {}
    virtual int GetLaneCount() const { return -1; }

    // The layout pass. ----------------------------------------------------------------------------

    /// Fills the list. With predictive animations it is called twice, first in pre-layout.
    virtual void OnLayoutChildren(const std::shared_ptr<UICachePolicy>& /*cachePolicy*/,
                                  const std::shared_ptr<UIState>& /*state*/) {}
    virtual void OnLayoutFinished(const std::shared_ptr<UIState>& /*state*/) {}
    virtual bool SupportsPredictiveItemAnimations() const { return false; }
    /// From the list's top; -1 for none.
    virtual int GetBaseLine() const { return -1; }

    /// The next pass animates what it changes, even if the data are the same.
    void RequestSimpleAnimationsInNextLayout() { simpleAnimationsRequested_ = true; }
    void ClearSimpleAnimationsRequestInNextLayout() { simpleAnimationsRequested_ = false; }
    bool HasSimpleAnimationsRequestInNextLayout() const { return simpleAnimationsRequested_; }

    // Changes of the data, told before the layout that shows them.
    virtual void OnProviderChanged(UIProvider* /*oldProvider*/, UIProvider* /*newProvider*/) {}
    virtual void OnItemsChanged(UIListComponent* /*list*/) {}
    virtual void OnItemsAdded(UIListComponent* /*list*/, int /*start*/, int /*count*/) {}
    virtual void OnItemsRemoved(UIListComponent* /*list*/, int /*start*/, int /*count*/) {}
    virtual void OnItemsUpdated(UIListComponent* /*list*/, int /*start*/, int /*count*/,
                                int64_t /*payload*/) {}
    virtual void OnItemsMoved(UIListComponent* /*list*/, int /*from*/, int /*to*/) {}

    // Finding children. ---------------------------------------------------------------------------

    int GetShownChildCount() const;
    UIComponent* GetShownChildOfIndex(int index) const;
    /// By layout position. A removed item is found only in pre-layout, an ignored one never.
    virtual UIComponent* FindChildViewByPosition(int position) const;
    /// Null unless the child has a configuration of this kind.
    static UIListLayoutConfig* GetLayoutConfig(const UIComponent* child);
    /// -1 for what is no item.
    static int GetLayoutPosition(const UIComponent* child);
    /// 0 for what is no item.
    static int GetItemViewType(const UIComponent* child);
    /// Whether some child has neither a fixed width nor a fixed height.
    bool HasFlexibleChildInBothOrientations() const;

    // Adding and moving children. An index of -1 appends. -----------------------------------------

    /// Gives the child a list configuration, with the size and margins of a margin configuration.
    virtual void VerifyLayoutConfig(UIComponent& child);
    /// A new item is added, one from the drip list is attached again, and a child moves.
    void AddComponent(UIComponent* child, int index = -1);
    /// Adds an item that is only placed so that it can be animated out.
    void AddDisappearingComponent(UIComponent* child, int index = -1);
    void MoveView(int from, int to);

    /// An unbound child has left the children, but not the scene. It has to be bound again or
    /// removed before the pass or the scroll step ends.
    void UnboundView(UIComponent* child);
    void UnboundViewOfIndex(int index);
    void BoundView(UIComponent* child, int index);
    void BoundView(UIComponent* child, int index, UIListLayoutConfig* config);
    void RemoveUnboundView(UIComponent* child);

    /// An ignored child is neither dripped nor recycled, and takes no part in animations.
    void IgnoreChildView(UIComponent* child);
    /// It is invalid afterwards.
    void StopIgnoringChildView(UIComponent* child);
    void EndAnimation(UIComponent* child);

    // Removing and recycling children. ------------------------------------------------------------

    // Removing does not recycle.
    void RemoveView(UIComponent* child);
    void RemoveViewOfIndex(int index);
    void RemoveAllViews();

    void RemoveAndCacheView(UIComponent* child, const std::shared_ptr<UICachePolicy>& cachePolicy);
    void RemoveAndCacheViewOfIndex(int index, const std::shared_ptr<UICachePolicy>& cachePolicy);
    /// But for the ignored ones.
    void RemoveAndCacheAllViews(const std::shared_ptr<UICachePolicy>& cachePolicy);

    /// A child goes to the drip list, where this pass finds it again; one that cannot be found
    /// again is recycled.
    void DripOrRecycleView(const std::shared_ptr<UICachePolicy>& cachePolicy, int index,
                           UIComponent* child);
    void UnboundAndDripView(UIComponent* child, const std::shared_ptr<UICachePolicy>& cachePolicy);
    void UnboundAndDripViewAt(int index, const std::shared_ptr<UICachePolicy>& cachePolicy);
    void UnboundAndDripBoundViews(const std::shared_ptr<UICachePolicy>& cachePolicy);
    /// For the list, after a pass: recycles what is left in the drip list.
    void RemoveAndCacheDripInt(const std::shared_ptr<UICachePolicy>& cachePolicy);

    // Measuring the list. Specs and sizes include its paddings. -----------------------------------

    /// For the list, before each pass.
    void SetMeasureSpecs(uint32_t widthSpec, uint32_t heightSpec);
    /// The two halves of those specs.
    int GetWidth() const { return width_; }
    int GetHeight() const { return height_; }
    uint32_t GetWidthMode() const { return widthMode_; }
    uint32_t GetHeightMode() const { return heightMode_; }

    /// From the specs alone.
    void OnMeasure(const std::shared_ptr<UICachePolicy>& cachePolicy,
                   const std::shared_ptr<UIState>& state, uint32_t widthSpec, uint32_t heightSpec);
    /// Around the shown children, with their adornments and margins.
    void SetMeasuredDimensionFromChildren(uint32_t widthSpec, uint32_t heightSpec);
    virtual void SetMeasuredDimension(RectT<int> childrenBounds, uint32_t widthSpec,
                                      uint32_t heightSpec);
    void SetMeasuredDimension(int width, int height);
    /// Whether the children are laid out once more, in exactly the size that they gave the list.
    virtual bool ShouldMeasureTwice() { return false; }
    /// The larger of `desired` and `min`, as far as the spec allows.
    static int ChooseSize(uint32_t spec, int desired, int min);

    // Measuring and placing a child. --------------------------------------------------------------

    /// In what the paddings and the used pixels leave. The child's adornment insets are brought up
    /// to date, and take none of its room.
    void MeasureChild(UIComponent* child, int widthUsed, int heightUsed);
    void MeasureChildWithMargins(UIComponent* child, int widthUsed, int heightUsed);
    /// `childDimension` is a size, MATCH_PARENT or MATCH_CONTENT. Along an axis that scrolls,
    /// content has no limit.
    static uint32_t GetChildMeasureSpec(int parentSize, uint32_t parentMode, int padding,
                                        int childDimension, bool canScroll);
    /// Whether the child has asked for a layout, or its size does not suit specs and configuration.
    static bool ShouldMeasureChild(const UIComponent* child, uint32_t widthSpec,
                                   uint32_t heightSpec, const UIListLayoutConfig* config);
    /// Whether the child's size does not suit specs and configuration.
    static bool ShouldReMeasureChild(const UIComponent* child, uint32_t widthSpec,
                                     uint32_t heightSpec, const UIListLayoutConfig* config);
    static bool IsMeasurementLatest(int childSize, uint32_t spec, int dimension);

    /// `rect` includes the adornment insets; for the second, the margins too.
    static void LayoutAdorned(UIComponent* child, const RectT<int>& rect);
    static void LayoutAdornedWithMargins(UIComponent* child, const RectT<int>& rect);

    // A child with its adornment insets. 0 for null; what is no item has no insets. ---------------

    /// Asks the adornments, if the child's insets are dirty. On failure `out` stays as it is.
    void SetChildListAdornment(UIComponent* child, UIAround& out);
    /// SetChildListAdornment, but `out` is empty without a list.
    void CalculateListAdornmentsForChild(UIComponent* child, UIAround& out);

    /// The insets as they were last computed.
    static int GetLeftAdornmentWidth(const UIComponent* child);
    static int GetTopAdornmentHeight(const UIComponent* child);
    static int GetRightAdornmentWidth(const UIComponent* child);
    static int GetBottomAdornmentHeight(const UIComponent* child);
    static int GetAdornedLeft(const UIComponent* child);
    static int GetAdornedTop(const UIComponent* child);
    static int GetAdornedRight(const UIComponent* child);
    static int GetAdornedBottom(const UIComponent* child);
    // Measured sizes are 0 for a component that is no item.
    static int GetAdornedMeasuredWidth(const UIComponent* child);
    static int GetAdornedMeasuredHeight(const UIComponent* child);
    // Bounds are not written for a component that is no item.
    void GetAdornedBoundsWithMargins(UIComponent* child, RectT<int>& out) const;
    static void GetTransformedBoundingBox(const UIComponent* child, bool withAdornments,
                                          RectT<int>* out);

    // Scrolling. ----------------------------------------------------------------------------------

    /// Whether the manager scrolls along the axis at all.
    virtual bool CanScrollHorizontally() const { return false; }
    virtual bool CanScrollVertically() const { return false; }
    /// By the values of the scroll bar: forwards while more than 1 is left of the range, and, for a
    /// negative direction, backwards only from an offset below 0.
    bool CanScrollHorizontally(int direction) const;
    bool CanScrollVertically(int direction) const;

    /// Move the children and fill the gap. They return how much of the distance they have scrolled.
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
    /// Only move the shown children.
    virtual void OffsetChildrenHorizontal(int dx);
    virtual void OffsetChildrenVertical(int dy);
    /// With the next layout.
    virtual void ScrollToPosition(int /*position*/) {}
    /// Whether the next layout makes a jump.
    virtual bool HasPendingScroll() const { return false; }
    /// Has that jump end further on, by a scroll that comes before the list has a size.
    virtual void ShiftPendingScroll(Vector2<int> /*offset*/) {}
    /// One of UIComponent::ScrollState.
    virtual void OnScrollStateChanged(int /*state*/) {}
    /// Asks for a layout when items that have been scrolled into view stand where none would put
    /// them.
    virtual void CloseGaps() {}

    /// For scroll bars, in one unit: how much shows, where that begins, and how much there is.
    virtual int ComputeHorizontalScrollExtent(const std::shared_ptr<UIState>&) const { return 0; }
    virtual int ComputeHorizontalScrollOffset(const std::shared_ptr<UIState>&) const { return 0; }
    virtual int ComputeHorizontalScrollRange(const std::shared_ptr<UIState>&) const { return 0; }
    virtual int ComputeVerticalScrollExtent(const std::shared_ptr<UIState>&) const { return 0; }
    virtual int ComputeVerticalScrollOffset(const std::shared_ptr<UIState>&) const { return 0; }
    virtual int ComputeVerticalScrollRange(const std::shared_ptr<UIState>&) const { return 0; }

    // Bringing a child on screen. `rect` is in the child's coordinates. ---------------------------

    /// Returns whether the list scrolls for it. With `focusedChildVisible` it does not when nothing
    /// of the focused child would show afterwards.
    bool RequestChildViewOnScreen(UIListComponent* list, UIComponent* child, const RectT<int>& rect,
                                  bool immediate, bool focusedChildVisible = false);
    /// The shortest way. Of a rectangle that is too large, the top and the start are shown.
    void GetChildScrollDistanceToScreen(const UIComponent* child, const RectT<int>& rect,
                                        UIDistance& out) const;
    /// Whether some of the focused child lies within the paddings after this scroll.
    bool CanChildViewScrollToScreen(UIListComponent* list, int dx, int dy) const;
    /// Unless it has to be completely visible, a child fails only when it lies before the list on
    /// both axes, or after it on both. The last argument has no effect.
    bool IsChildViewPartiallyVisible(UIComponent* child, bool completelyVisible,
                                     bool acceptEndPointInclusion) const;
    const UIBoundsCheck& GetBoundsCheck(LayoutAxis axis) const {
        return axis.IsVertical() ? verticalBoundsCheck_ : horizontalBoundsCheck_;
    }

    // Smooth scrolling, and tasks for the next frame. ---------------------------------------------

    /// An override makes a scroller and hands it to StartSmoothScroll.
    virtual void SmoothScrollToPosition(UIListComponent* /*list*/,
                                        const std::shared_ptr<UIState>& /*state*/,
                                        int /*position*/) {}
    /// The direction in which the item lies; (0, 0) when it is not known.
    virtual Vector2<float> ComputeSmoothScrollForPosition(int /*position*/) { return {}; }
    /// Stops another one that runs.
    void StartSmoothScroll(std::shared_ptr<UISmoothScroller> scroller);
    void StopSmoothScroller();
    bool IsSmoothScrolling() const;
    /// The last one that was started, also when it has stopped.
    std::shared_ptr<UISmoothScroller> GetSmoothScroller() const { return smoothScroller_; }
    void OnSmoothScrollerStopped(const std::shared_ptr<UISmoothScroller>& /*scroller*/) {}

    /// The task runs once.
    void PostOnAnimation(const std::shared_ptr<UIVsyncCallback>& task);
    /// Despite its name, withdraws one frame task. Returns whether the task was waiting.
    bool RemoveCallbacks(const std::shared_ptr<UIVsyncCallback>& task);

    // Prefetching. --------------------------------------------------------------------------------

    /// On at first.
    void SetPrefetchWorkerEnabled(bool enabled);
    bool IsPrefetchWorkerEnabled() const { return prefetchWorkerEnabled_; }
    /// Add to the registry the positions that come next after a scroll of this size, and those that
    /// a nested list shows first.
    virtual void GatherAdjacentPrefetchPositions(int /*dx*/, int /*dy*/,
                                                 const std::shared_ptr<UIState>& /*state*/,
                                                 UILayoutPrefetchRegistry* /*registry*/) {}
    virtual void GatherInitialPrefetchPositions(int /*itemCount*/,
                                                UILayoutPrefetchRegistry* /*registry*/) {}
    /// The most positions that were gathered at once, and whether they were initial ones. The
    /// cached puddle has room for that many more.
    void SetPrefetchPeak(int count, bool initial) {
        prefetchPeakCount_ = count;
        prefetchPeakIsInitial_ = initial;
    }
    int GetPrefetchPeakCount() const { return prefetchPeakCount_; }
    bool IsPrefetchPeakInitial() const { return prefetchPeakIsInitial_; }

    // Focus. A direction is one of UIComponent::FocusSide. ----------------------------------------

    // The list's focus.
    bool IsFocused() const;
    bool HasFocus() const;
    // Both return only a shown child.
    UIComponent* GetFocusedChild() const;
    UIComponent* FindContainingChildView(UIComponent* view) const;
    /// True keeps the list from scrolling to a child that gets the focus.
    bool OnRequestChildFocus(UIListComponent* list, const std::shared_ptr<UIState>& state,
                             UIComponent* child, UIComponent* focused);
    /// Is asked before the list searches; null lets it go on.
    virtual UIComponent* OnInterceptFindFocus(UIComponent* /*focused*/, int /*direction*/) {
        return nullptr;
    }
    /// The search has found nothing among the children: an override lays out more of them.
    virtual UIComponent* OnFindFocusFailed(UIComponent* /*focused*/, int /*direction*/,
                                           const std::shared_ptr<UICachePolicy>& /*cachePolicy*/,
                                           const std::shared_ptr<UIState>& /*state*/) {
        return nullptr;
    }
    /// True when the manager has added the focusable components in place of the list.
    virtual bool OnGetFocusableList(UIListComponent* /*list*/,
                                    std::vector<UIComponent*>& /*views*/) {
        return false;
    }

    // Accessibility. A form without cache policy and state takes those of the list. ---------------

    void InitBarrierfreeNodeInfo(BarrierfreeNodeInfo& info);
    void InitBarrierfreeNodeInfo(const std::shared_ptr<UICachePolicy>& cachePolicy,
                                 const std::shared_ptr<UIState>& state, BarrierfreeNodeInfo& info);
    /// Leaves out an item that is removed or hidden.
    void InitBarrierfreeNodeInfoItem(UIComponent& item, BarrierfreeNodeInfo& info);
    virtual void InitBarrierfreeNodeInfoItem(const std::shared_ptr<UICachePolicy>& cachePolicy,
                                             const std::shared_ptr<UIState>& state,
                                             UIComponent& item, BarrierfreeNodeInfo& info);
    /// Adds whether the list can scroll, and how many items it has.
    virtual void InitBarrierfreeEvent(BarrierfreeEvent& event);
    /// The item count along the axis that scrolls, and 1 along the other.
    virtual int GetRowCountForBarrierfree(const std::shared_ptr<UICachePolicy>& cachePolicy,
                                          const std::shared_ptr<UIState>& state) const;
    virtual int GetColumnCountForBarrierfree(const std::shared_ptr<UICachePolicy>& cachePolicy,
                                             const std::shared_ptr<UIState>& state) const;
    int GetSelectionModeForBarrierfree(const std::shared_ptr<UICachePolicy>& /*cachePolicy*/,
                                       UIState* /*state*/) const {
        return 0;
    }
    bool IsLayoutHierarchical(UICachePolicy* /*cachePolicy*/, UIState* /*state*/) const {
        return false;
    }
    /// Scrolls by a page, and returns whether it does.
    bool PerformBarrierfreeAction(BarrierfreeAction* action);
    /// Items have no actions here.
    bool PerformBarrierfreeActionItem(UIComponent* /*item*/, BarrierfreeAction* /*action*/) {
        return false;
    }

    // What the manager of a plain container does, and this one does not. --------------------------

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
    /// The list and its child manager. When one is missing, that is logged for the operation.
    UIListComponent* RequireList(const char* operation) const;
    UIChildManager* RequireChildManager(const char* operation) const;
    /// Gives the list the drag mode of this axis, unless it is dragged along both.
    void AllowDragsAlong(LayoutAxis axis);

private:
    void AddComponentInternal(UIComponent* child, int index, bool disappearing);
    void AddNewChild(UIComponent& child, int index);
    /// -1 for what is no shown child.
    int IndexOfShownChild(const UIComponent* child) const;
    void RecycleDripped(UIComponentOwner& owner, UICachePolicy& cachePolicy);
    /// Measures the child in the space that the paddings and `taken` leave on each axis.
    void MeasureChildInSpace(UIComponent& child, Vector2<int> taken);
    /// The edges of what lies within the paddings.
    Sides GetPaddingBox() const;
    bool CanScrollAlong(LayoutAxis axis, int direction, const char* operation) const;

    SelfReference<UIListLayoutManager> self_{this};
    SharedDataPointer<UIListComponent> listContainer_;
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
