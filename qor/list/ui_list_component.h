#pragma once

#include <climits>
#include <cstddef>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "base/shared_data_pointer.h"
#include "base/type_id.h"
#include "base/ui_callback_manager.h"
#include "qor/component/ui_component_container.h"
#include "qor/list/recycle/ui_around.h"
#include "qor/list/scroll/ui_list_scrolling.h"
#include "qor/list/ui_list_callbacks.h"
#include "qor/list/ui_list_parts.h"
#include "qor/list/ui_list_pass.h"

namespace KIVO::QOR {

class AdornmentLayer;
class ItemAnimationRunable;
class OnItemAnimationCallbacks;
class UICachePolicy;
class UIChildManager;
class UIComponentOwner;
class UIItemAnimation;
class UIItemTouchExpand;
class UILayoutPrefetchRegistryImpl;
class UIListAdornment;
class UIListComponentPool;
class UIListLayoutManager;
class UIPrefetchWorker;
class UIProvider;
class UIProviderUpdateManager;
class UIState;
class UIStickHelper;
class UIViewInfoManager;
class UIVsyncCallback;
class UpdateChildViewsRunable;
class UpdateScaleLayoutChildRunable;
struct ItemOwnerInfo;
struct UIUpdateAc;

/// Shows any number of a provider's items with only as many components as can be seen. It needs a
/// pool, a provider, and a layout manager, which places the items and moves them for a scroll:
///
///     list.SetListCachedPool(&pool);
///     list.SetListLayoutManager(&manager);
///     list.SetProvider(&provider);
///     provider.NotifyItemInserted(3);  // shown with the next frame
///
/// Each item that is laid out is a child, with an *owner* that knows its position. Its frame counts
/// from the list's corner, not from its paddings. A child is *shown* unless it is *hidden*: kept
/// only until its animation ends. An owner that leaves stays bound in the *puddle* for a while, and
/// then goes to the pool. A *pass* applies the provider's reports and lays out the items; when they
/// are animated, a *pre-layout* first places them as they were.
///
/// The list only links to what it is given (these three, item animation, adornments and helpers):
/// all may end in any order, and what has ended counts as not set. A listener or a provider that is
/// told of something may report changes or exchange the layout manager; one that is only asked (for
/// a count, a type, an id) may not.
///
/// What an application calls comes first, then what the list does as a component, and last what
/// its layout manager, its helpers and its own parts call.
class UIListComponent : public UIComponentContainer {
    QOR_TYPE(UIListComponent, UIComponentContainer)

public:
    using OwnerInfo = std::shared_ptr<ItemOwnerInfo>;

    UIListComponent();
    /// Leaves the scene, its layout manager and the observers of its provider.
    ~UIListComponent() override;

    const SelfReference<UIListComponent>& GetSelfReference() const { return self_; }

    // For the application. ========================================================================

    // The provider, and the recycling of its items. -----------------------------------------------

    /// Recycles all items, and ends a suppression of layout. Null is ignored.
    void SetProvider(UIProvider* provider);
    /// SetProvider for a provider that can bind the owners of the last: the shown ones may stay.
    void SwapProvider(UIProvider* provider, bool removeAndRecycleExistingViews);
    UIProvider* GetProvider() const { return parts_.provider.Get(); }
    /// A promise that the items do not change the size of the list: their updates then need no
    /// layout of its parents.
    void SetIsFixedSize(bool fixed) { isFixedSize_ = fixed; }
    bool IsFixedSize() const { return isFixedSize_; }
    /// Whether reports wait for a pass. Also true before the first layout.
    bool HasPendingProviderUpdates() const { return pass_.HasPendingProviderUpdates(); }

    /// Without one, no item is made. Lists may share one. Null is ignored.
    void SetListCachedPool(UIListComponentPool* pool);
    UIListComponentPool* GetListCachedPool() const;
    /// The size of the puddle, besides what is prefetched; 2 at first.
    void SetChildCacheSize(int size);
    /// The callbacks are called for each owner that is recycled.
    void AddCachePolicyCallback(const std::shared_ptr<OnCachePolicyCallbacks>& callbacks);
    void RemoveCachePolicyCallback(const std::shared_ptr<OnCachePolicyCallbacks>& callbacks);

    // The layout manager, and what it reads when it is set. ---------------------------------------

    /// Recycles all items. May be null. A list that had the manager before is left without one.
    void SetListLayoutManager(UIListLayoutManager* layout);
    UIListLayoutManager* GetListLayoutManager() const { return parts_.layout.Get(); }

    /// 0 is horizontal, 1 vertical; -1 at first. These setters ask for no layout.
    void SetOrientation(int orientation) { layoutSettings_.orientation = orientation; }
    int GetOrientation() const { return layoutSettings_.orientation; }
    void SetReverseLayout(bool reverse) { layoutSettings_.reverseLayout = reverse; }
    bool GetReverseLayout() const { return layoutSettings_.reverseLayout; }
    void SetLoadFromEnd(bool fromEnd) { layoutSettings_.loadFromEnd = fromEnd; }
    bool GetLoadFromEnd() const { return layoutSettings_.loadFromEnd; }
    /// -1 at first.
    void SetLaneCount(int count) { layoutSettings_.laneCount = count; }
    int GetLaneCount() const { return layoutSettings_.laneCount; }
    /// Despite its name, does nothing: the items are always cut at the paddings.
    void SetClipToPadding(bool /*clip*/) {}
    bool GetClipToPadding() const { return true; }

    /// A suppressed list neither lays out nor scrolls nor takes touches.
    void SetSuppressLayout(bool suppress);
    bool IsLayoutSuppressed() const { return pass_.IsSuppressed(); }

    // Finding children and owners. Null or -1 when there is none; null has none. ------------------

    /// By its configuration, wherever the component is.
    static UIComponentOwner* GetChildComponentOwnerIn(const UIComponent* child);
    /// Not for the child of another container.
    UIComponentOwner* GetChildComponentOwner(const UIComponent* child) const;
    /// The child that is this component or contains it.
    UIComponent* FindContainingChildView(UIComponent* view) const;
    UIComponentOwner* FindContainingComponentOwner(UIComponent* view) const;
    /// The topmost shown child at a point of the list, as it is translated. Its edges count.
    UIComponent* FindChildViewUnder(float x, float y) const;

    /// The provider position counts the pending updates; the layout position is as last laid out.
    int GetChildProviderPosition(const UIComponent* child) const;
    int GetChildLayoutPosition(const UIComponent* child) const;
    int GetProviderPositionInListComponent(const UIComponentOwner* owner) const;
    /// Only with stable ids.
    int64_t GetChildViewId(const UIComponent* child) const;

    // The finders skip removed items, and return a hidden one only when no shown one fits.
    UIComponentOwner* FindComponentOwnerForItemId(int64_t id) const;
    UIComponentOwner* FindComponentOwnerForProviderPosition(int position) const;
    UIComponentOwner* FindComponentOwnerForLayoutPosition(int position) const {
        return FindComponentOwnerForPosition(position);
    }
    /// By the layout position, or else by the one that it has after a pre-layout.
    UIComponentOwner* FindComponentOwnerForPosition(int position,
                                                    bool checkNewPosition = false) const;

    // Children that come and go. The hook hears of one, then the provider, then the listeners. ----

    virtual void OnChildBoundToWindow(UIComponent* /*child*/) {}
    virtual void OnChildUnboundFromWindow(UIComponent* /*child*/) {}
    void AddOnChildBoundStateChangeCallback(
        const std::shared_ptr<OnChildBoundStateChangeCallbacks>& callbacks);
    void RemoveOnChildBoundStateChangeCallback(
        const std::shared_ptr<OnChildBoundStateChangeCallbacks>& callbacks);
    void ClearOnChildBoundStateChangeCallbacks();

    // Item animations. ----------------------------------------------------------------------------

    /// Ends what the last one animates. May be null, as at first.
    void SetItemAnimation(UIItemAnimation* animation);
    UIItemAnimation* GetItemAnimation() const { return parts_.animation.Get(); }
    bool IsListAnimating() const;

    // Adornments, in the order of drawing. --------------------------------------------------------

    /// Before the one at `index`; any other index appends. One may be added twice.
    void AddListAdornment(UIListAdornment* adornment, int index = -1);
    /// Its first entry.
    void RemoveListAdornment(UIListAdornment* adornment);
    void RemoveListAdornmentAt(int index);
    /// Destroyed adornments still count, and read null.
    int GetListAdornmentCount() const { return static_cast<int>(uiListAdornments_.size()); }
    UIListAdornment* GetListAdornmentAt(int index) const;
    std::vector<SharedDataPointer<UIListAdornment>> GetListAdornments() const {
        return uiListAdornments_;
    }
    /// They are asked again for the room that they want.
    void InvalidateListAdornments();
    /// Has the adornments drawn again, as they follow the items.
    void OnChildMoved() override;
    /// Adornments draw only into these. They stay with the caller, and may be null.
    void SetUnderOverCanvas(CanvasHolder* under, CanvasHolder* over);

    // Scrolling. Distances are positive towards the end of an axis. -------------------------------

    /// As the duration of a smooth scroll: it follows from the distance.
    static constexpr int UNDEFINED_DURATION = INT_MIN;

    // The scroll position adds up the steps: a list does not know how long the items are that it
    // has not shown, and a jump or a change of the data leaves it as it is. Its listeners hear of
    // those too, with the same position before and after.

    /// ScrollTo only stores and tells the scroll position; this moves the items.
    void ScrollBy(int dx, int dy) override { scrolling_.ScrollBy(dx, dy); }
    void ScrollToPosition(int position) { scrolling_.ScrollToPosition(position); }
    /// At a constant speed until the item shows: jump near one that is far away first.
    void SmoothScrollToPosition(int position) { scrolling_.SmoothScrollToPosition(position); }
    /// Milliseconds; 0 or less scrolls at once.
    void SmoothScrollBy(int dx, int dy, std::shared_ptr<Interpolator> interpolator = nullptr,
                        int duration = UNDEFINED_DURATION) {
        scrolling_.SmoothScrollBy(dx, dy, std::move(interpolator), duration);
    }
    /// Pixels per second. False when it is too slow, or the list cannot scroll that way.
    bool Fling(int velocityX, int velocityY) { return scrolling_.Fling(velocityX, velocityY); }
    void StopScroll() { scrolling_.StopScroll(); }
    ScrollState GetListScrollState() const { return scrolling_.GetState(); }

    /// In pixels per second; 50 and 8000 at first.
    void SetMinFlingSpeed(int speed) { scrolling_.settings.minFlingSpeed = speed; }
    int GetMinFlingSpeed() const { return scrolling_.settings.minFlingSpeed; }
    void SetMaxFlingSpeed(int speed) { scrolling_.settings.maxFlingSpeed = speed; }
    int GetMaxFlingSpeed() const { return scrolling_.settings.maxFlingSpeed; }

    // Pulling beyond the ends. --------------------------------------------------------------------

    /// Off at first. A stick helper decides in its place. Only a finger, a fling or a smooth scroll
    /// pulls the list out: at rest it lies within its ends.
    void SetReboundEffect(bool enabled) { scrolling_.settings.reboundEffect = enabled; }
    bool GetReboundEffect() const { return scrolling_.settings.reboundEffect; }
    void SetOverscrollParams(const OverscrollParams& params) {
        scrolling_.settings.overscrollParams = params;
    }
    const OverscrollParams& GetOverscrollParams() const {
        return scrolling_.settings.overscrollParams;
    }

    /// Despite their names, called when an over-scroll has begun, has changed and has ended. They
    /// are given the over-scroll, before the listeners.
    virtual void OnBounceBackStart(UIComponent* /*list*/, int /*x*/, int /*y*/) {}
    virtual void OnBounceBackChange(UIComponent* /*list*/, int /*x*/, int /*y*/) {}
    virtual void OnBounceBackEnd(UIComponent* /*list*/, int /*x*/, int /*y*/) {}
    void AddOnBounceBackStartCallback(const std::shared_ptr<OnBounceBackStartCallbacks>& callbacks);
    void RemoveOnBounceBackStartCallback(
        const std::shared_ptr<OnBounceBackStartCallbacks>& callbacks);
    void ClearOnBounceBackStartCallback() { scrolling_.GetOverscroll().ClearCallbacks(); }

    // Listeners of the finger. The first to return true takes an event; a cancel reaches all. -----

    void AddOnItemTouchCallback(const OnItemTouchCallbacks* callbacks);
    void RemoveOnItemTouchCallback(const OnItemTouchCallbacks* callbacks);
    void AddOnItemDragCallbacks(const OnItemDragCallbacks* callbacks);
    void RemoveOnItemDragCallbacks(const OnItemDragCallbacks* callbacks);
    void AddOnFlingCallback(const std::shared_ptr<OnFlingCallbacks>& callbacks);
    void RemoveOnFlingCallback(const std::shared_ptr<OnFlingCallbacks>& callbacks);

    // Focus and accessibility. --------------------------------------------------------------------

    /// Whether the item that had the focus before a pass has it afterwards; true at first.
    void SetSaveFocusAfterListLayout(bool save) { pass_.GetFocusKeeper().SetEnabled(save); }
    bool GetSaveFocusAfterListLayout() const { return pass_.GetFocusKeeper().IsEnabled(); }
    /// The one that speaks for the list, and that its items get.
    void SetBarrierfreeDelegate(std::shared_ptr<BarrierfreeDelegate> delegate);
    const std::shared_ptr<BarrierfreeDelegate>& GetBarrierfreeDelegate() const {
        return barrierfreeChanges_.delegate;
    }
    bool IsBarrierFreeEnabled() const { return IsAccessibility(); }

    // As a component. =============================================================================

    // Style, layout and drawing. ------------------------------------------------------------------

    std::string GetClassName() const override { return "UIListComponent"; }
    void ApplyStyle(std::shared_ptr<UIStyles::UIStyle> style) override;
    /// Is only noted while requests are intercepted or layout is suppressed.
    void RequestLayout() override;
    /// Unless both specs are exact, this lays out the items to find the size.
    void OnMeasureContent(uint32_t widthSpec, uint32_t heightSpec) override;
    void OnLayout(const RectT<int>& rect) override;
    void OnLayout(const RectT<int>& rect, size_t first, size_t last) override;
    void OnDraw() override;
    int GetBaseLine() const override;

    /// A list has no use for the layout managers of other containers.
    void SetLayoutManager(UILayoutManager* /*manager*/) override {}
    /// Leaves the configuration as it is: it holds the item's owner.
    void VerifyLayoutConfig(UIComponent& /*child*/, UILayoutConfig& /*config*/) const override {}
    /// Items are animated by the item animation alone.
    void SetComponentTransition(IComponentTransition* /*transition*/) override {}

    // Scroll bars: the layout manager's values, 0 on an axis that it does not scroll. -------------

    int GetScrollContentWidth() const override;
    int GetScrollContentHeight() const override;
    int GetScrollContentShowWidth() const override;
    int GetScrollContentShowHeight() const override;
    int ComputeHorizontalScrollOffset() const override;
    int ComputeVerticalScrollOffset() const override;
    void ShowScrollBars() override;

    // Touches, keys and focus. --------------------------------------------------------------------

    bool ForwardTouch(const TouchEvent& event) override;
    /// True unless the list is suppressed or has no layout manager.
    bool OnTouchEvent(const TouchEvent& event) override;
    /// A hidden child takes touches only while its item still exists and no other child shows it.
    bool IsChildTouchable(const UIComponent& child) const override;
    /// A list at its end leaves the drag to what lies around it, but for one with rebound or an
    /// expansion for the touch of items.
    bool ShouldAcceptCurrentGesture(DragDirection direction) const override;
    using UIComponentContainer::CanScroll;
    /// Whether there is more to see on the side from which the finger comes.
    bool CanScroll(DragDirection direction) const override;
    bool OnNonTouchScrollStart(const MultimodalEventImpl& event) override;
    bool OnNonTouchScrollUpdate(const MultimodalEventImpl& event, float dx, float dy) override;
    bool OnNonTouchScrollEnd() override;
    void HandleScrollDown(const DragInfo& i) override { scrolling_.HandleScrollDown(i); }
    void HandleScrollStart(const DragInfo& i) override { scrolling_.HandleScrollStart(i); }
    void HandleScrollUpdate(const DragInfo& i) override { scrolling_.HandleScrollUpdate(i); }
    void HandleScrollEnd(const DragInfo& i) override { scrolling_.HandleScrollEnd(i); }
    void HandleScrollCancel(const DragInfo& i) override { scrolling_.HandleScrollCancel(i); }

    bool DispatchKeyEvent(const KeyEvent& event) override;
    /// Lays out further items when none lies on that side.
    UIComponent* FindFocusableComponent(UIComponent* focused, FocusSide side) override;
    RectT<int> GetRectForFocus(UIComponent& component) override;
    void GetFocusableList(std::vector<UIComponent*>& list, UIComponent* current) override;
    void SetEnabled(bool enabled) override;
    void RequestChildFocus(UIComponent& child, UIComponent* focused) override;
    void ScrollByFocusChange() override;
    RectT<int> GetViewport(const UIComponent& child) const override;
    Vector2<int> GetRemainingScroll() const override;
    void ScrollAtOnce(const Vector2<int>& by) override;
    bool ScrollBackToEdited(UIComponent& child) override;

    // Accessibility. ------------------------------------------------------------------------------

    /// The events of a pass or a scroll step are held back, and told as one change at its end.
    void SendBarrierfreeEventImpl(std::unique_ptr<BarrierfreeEvent>& event) override;
    bool FillBarrierfreeEventByParentImpl(UIComponent& child,
                                          std::unique_ptr<BarrierfreeEvent>& event) override;
    /// Gathers no texts from the items.
    bool DispatchBarrierfreeEventImpl(BarrierfreeEvent& event) override;

    // For layout managers, helpers and the list's own parts. ======================================

    // The parts. None is null but the prefetch worker. --------------------------------------------

    const std::shared_ptr<UIState>& GetState() const { return parts_.state; }
    const std::shared_ptr<UIChildManager>& GetChildManager() const { return parts_.children; }
    const std::shared_ptr<UICachePolicy>& GetCachePolicy() const { return parts_.cachePolicy; }
    const std::shared_ptr<UIProviderUpdateManager>& GetProviderUpdateManager() const {
        return parts_.updates;
    }
    const std::shared_ptr<UIViewInfoManager>& GetViewInfoManager() const { return parts_.records; }
    UIListScrolling& GetScrolling() { return scrolling_; }
    UIListPass& GetPass() { return pass_; }
    const std::shared_ptr<UIListFlinger>& GetListFlinger() const { return scrolling_.GetFlinger(); }
    const std::shared_ptr<UILayoutPrefetchRegistryImpl>& GetPrefetchRegistry() const {
        return prefetchRegistry_;
    }
    const std::shared_ptr<UpdateChildViewsRunable>& GetUpdateChildViewsRunner() const {
        return updateChildViewsRunner_;
    }
    const std::shared_ptr<UpdateScaleLayoutChildRunable>& GetUpdateScaleLayoutChildRunable() const {
        return updateScaleRunner_;
    }
    /// The thread's worker. Null until the list is first attached to a window.
    const std::shared_ptr<UIPrefetchWorker>& GetPrefetchWorker() const { return prefetchWorker_; }
    /// Despite its name, withdraws one frame task. Returns whether it was posted.
    static bool RemoveCallbacks(const std::shared_ptr<UIVsyncCallback>& task);

    /// For the helpers, when they are bound: a list has one of each, and unbinds the one before.
    void SetStickHelperInt(UIStickHelper* helper);
    UIStickHelper* GetStickHelper() const { return stickHelper_.Get(); }
    void SetItemTouchExpandInt(UIItemTouchExpand* expand);
    UIItemTouchExpand* GetItemTouchExpand() const { return itemTouchExpand_.Get(); }

    // The provider's reports. ---------------------------------------------------------------------

    /// All items are to be bound again. With `forwardItemsChanged` the layout manager hears of it.
    void ProcessProviderDataSetCompletelyChanged(bool forwardItemsChanged);
    /// From a change of all the data until the end of the pass that shows it.
    bool IsProviderChangedEntirely() const { return pass_.IsProviderChangedEntirely(); }
    /// Marks the owners, those in the puddle too, as out of date.
    void SetKnownViewsInvalid();
    /// Applies the reports now, if need be with a pass: for who is about to look at the children.
    void ConsumePendingUpdateOperations() { pass_.ConsumePendingUpdateOperations(); }
    /// Whether a shown item is to be bound again.
    bool HasUpdatedView() const;

    /// What a report does to the owners, those in the puddle too.
    void OffsetPositionRecordsForInsert(int start, int count);
    void OffsetPositionRecordsForRemove(int start, int count, bool applyToPreLayout);
    void OffsetPositionRecordsForMove(int from, int to);
    void ViewRangeUpdate(int start, int count, int64_t crabId);
    /// Tells the layout manager of it.
    void ForwardUpdate(const UIUpdateAc& op);

    // Children, recycling and prefetching. --------------------------------------------------------

    /// Has the layout manager give the child a configuration of its kind.
    void VerifyLayoutConfig(UIComponent& child);
    /// For an unbound child that does not come back. The child manager calls the second.
    void RemoveUnboundedComponent(UIComponent* child, bool animate);
    void RemoveUnboundedComponentInternal(UIComponent* child, bool animate);
    /// Tell the hook, the provider and the listeners.
    void ForwardChildViewBound(UIComponent* child);
    void ForwardChildViewUnbound(UIComponent* child);

    /// Ends the animations, and sends all items to the pool.
    void RemoveAndCacheViews();
    /// Tells the listeners of an owner that is recycled.
    void ForwardCachePolicyCallback(UIComponentOwner* owner);

    /// The first list in this tree, depth first, or null.
    static UIListComponent* FindNestedListComponent(UIComponent* view);
    /// The owner forgets a nested list that lies in its component no more.
    static void ClearNestedListComponentIfNotNested(UIComponentOwner* owner);
    /// The clock of the deadlines of prefetching.
    static int64_t GetNanoTime();
    /// Despite its name, returns a constant, not the rate of the display.
    float GetRefreshRate() const { return REFRESH_RATE; }

    // Layout requests, and the pass. --------------------------------------------------------------

    bool IsLayoutRequested() const { return NeedLayout(); }
    /// Whether a request was noted while requests were intercepted or layout was suppressed.
    bool IsLayoutWasDefered() const { return pass_.IsRequestDeferred(); }
    void SetLayoutWasDefered(bool deferred) { pass_.SetRequestDeferred(deferred); }

    /// Start and stop nest. With `performLayoutChildren` the outermost stop runs a pass for the
    /// requests that were noted; otherwise they are dropped.
    void StartInterceptRequestListLayout() { pass_.StartInterceptRequestListLayout(); }
    void StopInterceptRequestListLayout(bool performLayoutChildren) {
        pass_.StopInterceptRequestListLayout(performLayoutChildren);
    }
    /// Enter and exit nest. With `enableChangeEvents` the outermost exit sends what accessibility
    /// was not told meanwhile.
    void OnEnterListLayoutOrScroll() { pass_.OnEnterListLayoutOrScroll(); }
    void OnExitListLayoutOrScroll(bool enableChangeEvents = true);
    bool IsCalculatingLayout() const { return pass_.IsCalculatingLayout(); }
    /// Without one, as before its first layout, it can't show any item.
    bool HasSize() const { return GetWidth() > 0 && GetHeight() > 0; }
    // The assertions only log, and nothing for an empty message.
    void AssertNotInListLayoutOrScroll(const std::string& message) const;
    void AssertInListLayoutOrScroll(const std::string& message) const;

    /// Intercepts layout requests for as long as it lives.
    class InterceptScope {
    public:
        explicit InterceptScope(UIListComponent& list);
        ~InterceptScope();
        InterceptScope(const InterceptScope&) = delete;
        InterceptScope& operator=(const InterceptScope&) = delete;

        /// The requests are not to be dropped at the end.
        void PerformLayoutAtEnd() { performLayout_ = true; }

    protected:
        UIListComponent& list_;

    private:
        bool performLayout_ = false;
    };
    /// Intercepts layout requests, and within it the list is calculating its layout.
    class LayoutOrScrollScope : public InterceptScope {
    public:
        explicit LayoutOrScrollScope(UIListComponent& list);
        ~LayoutOrScrollScope();
    };

    /// The size of a list without items. The specs include the paddings.
    void DefaultOnMeasureContent(uint32_t widthSpec, uint32_t heightSpec);
    bool IsFirstOnLayoutComplete() const { return pass_.IsFirstLayoutComplete(); }

    // The geometry of the items. ------------------------------------------------------------------

    /// Move the shown children, without a layout.
    void OffsetChildrenHorizontal(int dx);
    void OffsetChildrenVertical(int dy);
    /// Items that animate out go along when the list scrolls, and stay when it is laid out.
    void OffsetHiddenChildren(Vector2<int> offset);
    /// Moves a hidden child beyond the nearer end of the list.
    void MoveOutOfView(UIComponent& hiddenChild);
    /// With the insets as they were last worked out. `out` stays as it is for null, and for what is
    /// no item.
    static void GetAdornedBoundsWithMargins(const UIComponent* child, RectT<int>& out);
    static void RectOffset(RectT<int>* rect, int dx, int dy);

    /// The room that all adornments take around an item; null for what is no item.
    UIAround* GetItemAdornmentsForChild(UIComponent* child);
    /// That room is worked out anew for each item when it is next needed.
    void SetItemDecorInsetsDirty();
    /// Has the adornments drawn anew, right below and above the items.
    void CheckCanvasLayer();

    // Animating items. ----------------------------------------------------------------------------

    /// Whether a changed item may be bound again in its owner.
    bool CanReuseUpdatedComponentOwner(UIComponentOwner* owner) const;

    /// Each keeps its owners from being recycled until their animation has finished.
    void AnimateAppearance(UIComponentOwner* owner, OwnerInfo preInfo, OwnerInfo postInfo);
    void AnimateDisappearance(UIComponentOwner* owner, OwnerInfo preInfo, OwnerInfo postInfo);
    void AnimateChange(UIComponentOwner* oldOwner, UIComponentOwner* newOwner, OwnerInfo preInfo,
                       OwnerInfo postInfo, bool oldDisappearing, bool newDisappearing);
    /// Gives that lock back. A hidden item is removed and recycled.
    void OnAnimationFinished(UIComponentOwner* owner);
    /// The item becomes a hidden child.
    void AddAnimatingView(UIComponentOwner* owner);
    /// Removes and recycles a hidden child; false for a shown one.
    bool RemoveAnimatingView(UIComponent* view);

    /// The queued animations start with the next frame.
    void PostAnimationRunner();
    bool GetIsPostedAnimatorRunner() const { return isPostedAnimatorRunner_; }
    void SetIsPostedAnimatorRunner(bool posted) { isPostedAnimatorRunner_ = posted; }

    /// Despite its name, returns a constant, not the density of the screen. Smooth scrollers turn
    /// distance into time with it.
    int GetDensityDpi() const { return DENSITY_DPI; }

    // Moving the focus, and telling accessibility. ------------------------------------------------

    /// Where the next items lie, or the previous ones, for FOCUS_NEXT or FOCUS_PREVIOUS.
    FocusSide GetSideInOrder(FocusSide side) const;
    /// Whether `next` is an item that lies on that side of `focused`.
    bool IsPreferredNextFocus(UIComponent* focused, UIComponent* next, int direction);
    /// Scrolls `focused`, which is the child or a part of it, into view. For null it scrolls to the
    /// child, unless the focused item would leave the view. Returns whether the list scrolls.
    bool RequestChildOnScreen(UIComponent* child, UIComponent* focused) {
        return RequestChildOnScreen(child, focused, !IsFirstOnLayoutComplete());
    }
    bool RequestChildOnScreen(UIComponent* child, UIComponent* focused, bool immediate);

    /// After its focused item has gone: keys and the crown still mean the list, unless another
    /// component has the focus by now.
    void TakeLostFocus();

    /// From a descendant's coordinates into the list's, and back.
    void OffsetDescendantRectToCoords(UIComponent* descendant, RectT<int>* rect);
    void OffsetRectIntoDescendantCoords(UIComponent* descendant, RectT<int>* rect);
    void OffsetRectBetweenParentAndChild(UIComponent* descendant, RectT<int>* rect,
                                         bool childToParent, bool clipToBounds);

    /// False for null, and when it has to wait for the end of a pass or a scroll step.
    bool SetChildImportantForBarrierFreeInternal(UIComponentOwner* owner, int importance);

private:
    static constexpr int DENSITY_DPI = 160;
    static constexpr float REFRESH_RATE = 60;

    // Declared first, for the parts that link to the list as they are made.
    SelfReference<UIListComponent> self_{this};

    // Parts and links. ----------------------------------------------------------------------------

    void OnViewBoundToWindow();
    void OnViewUnboundFromWindow();

    UIListParts parts_{*this};
    const std::shared_ptr<UILayoutPrefetchRegistryImpl> prefetchRegistry_;
    const std::shared_ptr<ItemAnimationRunable> itemAnimationRunner_;
    const std::shared_ptr<UpdateChildViewsRunable> updateChildViewsRunner_;
    const std::shared_ptr<UpdateScaleLayoutChildRunable> updateScaleRunner_;
    std::shared_ptr<UIPrefetchWorker> prefetchWorker_;

    SharedDataPointer<UIStickHelper> stickHelper_;
    SharedDataPointer<UIItemTouchExpand> itemTouchExpand_;

    struct LayoutSettings {
        int orientation = -1;
        int laneCount = -1;
        bool reverseLayout = false;
        bool loadFromEnd = false;
    } layoutSettings_;

    struct Listeners {
        template <typename Record>
        using Of = UICallbackManager<typename Record::Function>;

        Of<OnChildBoundStateChangeCallbacks> childBound, childUnbound;
        Of<OnCachePolicyCallbacks> cachePolicy;
        Of<OnItemTouchCallbacks> itemTouch;
    } listeners_;

    // The provider and its updates. ---------------------------------------------------------------

    void SetProviderInternal(UIProvider* provider, bool compatibleWithPrevious,
                             bool removeAndRecycleViews);
    bool isFixedSize_ = false;

    // The children. -------------------------------------------------------------------------------

    template <typename Predicate>
    UIComponentOwner* FindOwner(const Predicate& matches) const;
    void OffsetChildren(Vector2<int> offset, bool hidden);

    /// Takes the slot of the content, and cuts it at the paddings. The content lies in it, drawn
    /// back to the list's corner.
    UILayerGroup* const viewport_ = new UILayerGroup();

    // Item animations and adornments. -------------------------------------------------------------

    /// After a change of the adornments.
    void RefreshAdornmentInsets();

    const std::unique_ptr<OnItemAnimationCallbacks> itemAnimationListener_;
    bool isPostedAnimatorRunner_ = false;
    std::vector<SharedDataPointer<UIListAdornment>> uiListAdornments_;
    const std::unique_ptr<AdornmentLayer> underLayer_;
    const std::unique_ptr<AdornmentLayer> overLayer_;

    // Touches, focus and accessibility. -----------------------------------------------------------

    /// Despite its name, calls the item touch callbacks, and returns whether one has taken the
    /// event. A cancel reaches all of them, and returns false.
    bool FindOnItemTouchCallBack(const TouchEvent& event);
    bool CanScrollNow() const { return scrolling_.CanScrollNow(); }

    bool MayLayOutForFocus() const;
    /// Whether a key may scroll to an item that takes no focus.
    bool MayShowBeside(UIComponent& focused, UIComponent& item);
    /// Has the layout manager lay out more items on that side, and gives the outermost. Null when
    /// there are no more, and when `focused` is not in the list.
    UIComponent* LayOutForFocus(UIComponent& focused, FocusSide side);
    // Search only what is laid out.
    UIComponent* FindNextFocusInternel(UIComponent& focused, FocusSide side);
    UIComponent* FindNearestFocusableChild(UIComponent& focused, FocusSide side);
    /// What the application has chosen to follow in the list.
    UIComponent* FindChosenNextFocus(FocusSide side);

    // Take the items one after the other. Null after the last and before the first: there
    /// the focus leaves the list.
    UIComponent* FindNextInOrderOrLayOut(UIComponent& focused, FocusSide side);
    UIComponent* LayOutInOrder(UIComponent& focused, FocusSide side);
    UIComponent* FindNextInOrder(UIComponent& focused, FocusSide side);
    /// From the list itself, the first item that the focus meets on its way; null across the list.
    /// Where nothing in view takes it, an arrow shows what lies further on, and the list keeps it.
    UIComponent* FindFocusInView(FocusSide side);
    /// For a way backwards into the list: the last that takes the focus, which it brings into view.
    UIComponent* FindFocusFromBehind();

    bool ShouldDeferBarrierfreeEvent(const BarrierfreeEvent* event);
    void ForwardContentChangedWhenNecessary();
    void ForwardPendingImportantForBarrierFreeChanges();

    FocusSide lastFocusSide_ = FOCUS_NEXT;  // of the last key that moves the focus

    struct BarrierfreeChanges {
        std::shared_ptr<BarrierfreeDelegate> delegate;
        int eatenEventType = 0;  // of the last event that was held back
        std::vector<SharedDataPointer<UIComponentOwner>> pendingOwners;
    } barrierfreeChanges_;

    // Last, as they look at all the others. -------------------------------------------------------

    UIListPass pass_{*this, parts_};
    UIListScrolling scrolling_{*this, overscroll_};
};

}  // namespace KIVO::QOR
