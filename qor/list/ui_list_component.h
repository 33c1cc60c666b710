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
#include "qor/list/ui_list_focus_search.h"
#include "qor/list/ui_list_parts.h"
#include "qor/list/ui_list_pass.h"

namespace KIVO::QOR {

class AdornmentLayer;
class ItemAnimationRunable;
class OnItemAnimationCallbacks;
class PartToShow;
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

/// Shows any number of items of a provider. Only those in view, and a few others, have components.
/// The list needs a pool, a provider, and a layout manager, which places and scrolls the items:
///
///     list.SetListCachedPool(&pool);
///     list.SetListLayoutManager(&manager);
///     list.SetProvider(&provider);
///     provider.NotifyItemInserted(3);  // shown with the next frame
///
/// Its terms:
///
/// - *owner*: the component of an item, with its position and its state (UIComponentOwner);
/// - *shown child*: an item that the layout manager has placed. Its frame is relative to the corner
///   of the list, not to the paddings;
/// - *hidden child*: an item that stays only until its animation ends, or while the user types in
///   it. It is drawn, but the layout manager ignores it;
/// - *puddle*: the last few owners that have left the list, still bound to their items;
/// - *pool*: the owners that wait to be bound to other items;
/// - *report*: a change of the data, as the provider has notified the list of it;
/// - *pass*: applies the reports, lays out the items, and starts their animations;
/// - *pre-layout*: an additional layout at the beginning of an animated pass, which finds out from
///   where the items move.
///
/// The course of events:
///
/// 1. The provider reports a change. UIProviderUpdateManager queues the report, and the list
///    requests a layout.
/// 2. The layout runs the pass, in UIListPass. OnMeasureContent already runs its first two steps if
///    the size of the list depends on its items.
/// 3. In the pass, the layout manager asks UICachePolicy for the item at each position that it
///    fills. UICachePolicy reuses an owner, or has the provider create one, and binds it.
/// 4. UIListScrolling turns all scrolls into steps: those of fingers, wheel and crown, flings and
///    smooth scrolls. In each step the layout manager moves the children, adds those that come into
///    view, and recycles those that leave.
/// 5. For a key that moves the focus, UIListFocusSearch finds the next component. If necessary, it
///    has more items laid out.
/// 6. When the animation of a hidden child ends, OnAnimationFinished removes and recycles it.
///
/// The list owns nothing that it is given: pool, provider, layout manager, item animation,
/// adornments and helpers may be destroyed before it or after it. Those that have been destroyed
/// count as not set. A callback for an event may change the data or replace the layout manager. A
/// function that the list calls only for its result, such as GetItemCount, may not.
///
/// The class begins with the functions for applications. Then come the overrides of UIComponent,
/// and last the functions for layout managers, helpers and the parts of the list.
class UIListComponent : public UIComponentContainer {
    QOR_TYPE(UIListComponent, UIComponentContainer)

public:
    using OwnerInfo = std::shared_ptr<ItemOwnerInfo>;

    UIListComponent();
    /// Removes the list from the scene, the layout manager and the observers of the provider.
    ~UIListComponent() override;

    const SelfReference<UIListComponent>& GetSelfReference() const { return self_; }

    // For the application. ========================================================================

    // The provider, and the recycling of its items. -----------------------------------------------

    /// Recycles all items of the previous provider, and ends a suppression of the layout. Ignores
    /// null.
    void SetProvider(UIProvider* provider);
    /// Like SetProvider, for a provider that can bind the owners of the previous one: the pool
    /// keeps them. If `removeAndRecycleExistingViews` is false, the children stay until the next
    /// layout.
    void SwapProvider(UIProvider* provider, bool removeAndRecycleExistingViews);
    UIProvider* GetProvider() const { return parts_.provider.Get(); }
    /// Promises that the items do not change the size of the list. Then reports about single items
    /// need no layout of the containers around the list.
    void SetIsFixedSize(bool fixed) { isFixedSize_ = fixed; }
    bool IsFixedSize() const { return isFixedSize_; }
    /// Returns whether reports wait for a pass. Also true before the first layout.
    bool HasPendingProviderUpdates() const { return pass_.HasPendingProviderUpdates(); }

    /// Without a pool, no items are created. Several lists may share a pool. Ignores null.
    void SetListCachedPool(UIListComponentPool* pool);
    UIListComponentPool* GetListCachedPool() const;
    /// Sets how many owners the puddle can hold, besides prefetched ones; 2 by default.
    void SetChildCacheSize(int size);
    /// The callbacks are called for each owner that goes to the pool.
    void AddCachePolicyCallback(const std::shared_ptr<OnCachePolicyCallbacks>& callbacks);
    void RemoveCachePolicyCallback(const std::shared_ptr<OnCachePolicyCallbacks>& callbacks);

    // The layout manager. -------------------------------------------------------------------------

    /// Recycles all items. Null removes the manager. A manager belongs to one list: if another list
    /// has this manager, that list loses it.
    void SetListLayoutManager(UIListLayoutManager* layout);
    UIListLayoutManager* GetListLayoutManager() const { return parts_.layout.Get(); }

    // The layout manager reads these settings when it is set. Later changes do not reach it.

    /// 0 is horizontal, 1 vertical, and -1, the default, leaves it to the manager.
    void SetOrientation(int orientation) { layoutSettings_.orientation = orientation; }
    int GetOrientation() const { return layoutSettings_.orientation; }
    void SetReverseLayout(bool reverse) { layoutSettings_.reverseLayout = reverse; }
    bool GetReverseLayout() const { return layoutSettings_.reverseLayout; }
    void SetLoadFromEnd(bool fromEnd) { layoutSettings_.loadFromEnd = fromEnd; }
    bool GetLoadFromEnd() const { return layoutSettings_.loadFromEnd; }
    /// The default is -1, with which a grid has one lane.
    void SetLaneCount(int count) { layoutSettings_.laneCount = count; }
    int GetLaneCount() const { return layoutSettings_.laneCount; }
    /// Despite its name, does nothing: the items are always clipped at the paddings.
    void SetClipToPadding(bool /*clip*/) {}
    bool GetClipToPadding() const { return true; }

    /// While the layout is suppressed, the list requests no layout, does not scroll, and consumes
    /// no touches. A layout that was requested meanwhile follows afterwards.
    void SetSuppressLayout(bool suppress);
    bool IsLayoutSuppressed() const { return pass_.IsSuppressed(); }

    // Finding children and owners. ----------------------------------------------------------------
    //
    // These functions return null or -1 if there is no result, and for null.

    /// Returns the owner that is stored in the layout configuration of the component. The component
    /// need not be in a list now.
    static UIComponentOwner* GetChildComponentOwnerIn(const UIComponent* child);
    /// Like GetChildComponentOwnerIn, but returns null for a child of another container.
    UIComponentOwner* GetChildComponentOwner(const UIComponent* child) const;
    /// Returns the child that is `view` or contains it.
    UIComponent* FindContainingChildView(UIComponent* view) const;
    UIComponentOwner* FindContainingComponentOwner(UIComponent* view) const;
    /// Returns the topmost shown child that is drawn at a point of the list. The edges of a child
    /// belong to it. Skips a child that has not yet begun to fade in.
    UIComponent* FindChildViewUnder(float x, float y) const;

    /// Returns the position of the item in the present data of the provider.
    int GetChildProviderPosition(const UIComponent* child) const;
    /// Returns the position of the item in the data that the layout manager knows. It differs from
    /// the provider position while reports are pending, and during a pre-layout.
    int GetChildLayoutPosition(const UIComponent* child) const;
    /// Like GetChildProviderPosition, for an owner of this list.
    int GetProviderPositionInListComponent(const UIComponentOwner* owner) const;
    /// Returns the id of the item, or -1 if the provider has no stable ids.
    int64_t GetChildViewId(const UIComponent* child) const;

    // The functions FindComponentOwnerFor... skip removed items. They return the owner of a hidden
    // child only if no shown child matches.

    /// Returns null if the provider has no stable ids.
    UIComponentOwner* FindComponentOwnerForItemId(int64_t id) const;
    /// After a change of all the data, returns null until a pass has shown the new data.
    UIComponentOwner* FindComponentOwnerForProviderPosition(int position) const;
    UIComponentOwner* FindComponentOwnerForLayoutPosition(int position) const {
        return FindComponentOwnerForPosition(position);
    }
    /// Searches by the layout position. With `checkNewPosition`, uses the position that an item has
    /// after the pre-layout.
    UIComponentOwner* FindComponentOwnerForPosition(int position,
                                                    bool checkNewPosition = false) const;

    // Children that come and go. ------------------------------------------------------------------

    /// Despite their names, called when a child has been added to the list, and before one is
    /// removed. Afterwards the provider and the listeners are called.
    virtual void OnChildBoundToWindow(UIComponent* /*child*/) {}
    virtual void OnChildUnboundFromWindow(UIComponent* /*child*/) {}
    void AddOnChildBoundStateChangeCallback(
        const std::shared_ptr<OnChildBoundStateChangeCallbacks>& callbacks);
    void RemoveOnChildBoundStateChangeCallback(
        const std::shared_ptr<OnChildBoundStateChangeCallbacks>& callbacks);
    void ClearOnChildBoundStateChangeCallbacks();

    // Item animations. ----------------------------------------------------------------------------

    /// Ends the item animations that are running. With null, the default, changes show at once. An
    /// item animation belongs to one list: if another list has this animation, that list loses it.
    void SetItemAnimation(UIItemAnimation* animation);
    UIItemAnimation* GetItemAnimation() const { return parts_.animation.Get(); }
    bool IsListAnimating() const;

    // Adornments, in the order of drawing. --------------------------------------------------------

    /// Inserts the adornment before the one at `index`, or appends it if there is none. The same
    /// adornment may be added several times.
    void AddListAdornment(UIListAdornment* adornment, int index = -1);
    /// Removes the adornment once. If it was added several times, its first entry goes.
    void RemoveListAdornment(UIListAdornment* adornment);
    /// Like RemoveListAdornment, for the adornment at `index`.
    void RemoveListAdornmentAt(int index);
    /// Includes destroyed adornments. GetListAdornmentAt returns null for them.
    int GetListAdornmentCount() const { return static_cast<int>(uiListAdornments_.size()); }
    UIListAdornment* GetListAdornmentAt(int index) const;
    std::vector<SharedDataPointer<UIListAdornment>> GetListAdornments() const {
        return uiListAdornments_;
    }
    /// Requests a layout, in which the adornments are asked again how much space they need around
    /// the items.
    void InvalidateListAdornments();
    /// Requests a frame in which the adornments are drawn again: they follow the items.
    void OnChildMoved() override;
    /// Sets the canvases into which the adornments draw under and over the items. The caller keeps
    /// the canvases. If one is null, nothing is drawn there.
    void SetUnderOverCanvas(CanvasHolder* under, CanvasHolder* over);

    // Scrolling. ----------------------------------------------------------------------------------
    //
    // Distances are in pixels. Positive distances scroll towards the right end and the bottom.
    //
    // The scroll position is the sum of all scroll steps. It is not the distance from the first
    // item, because the list does not know the size of items that it has not shown. A jump or a
    // change of the data does not change it. Scroll listeners are called for those too, with the
    // same position before and after.

    /// A duration for SmoothScrollBy, which then computes one from the distance.
    static constexpr int UNDEFINED_DURATION = INT_MIN;

    /// Moves the items. ScrollTo does not: it only stores the scroll position and notifies the
    /// listeners.
    void ScrollBy(int dx, int dy) override { scrolling_.ScrollBy(dx, dy); }
    /// Jumps to the item with the next layout.
    void ScrollToPosition(int position) { scrolling_.ScrollToPosition(position); }
    /// Scrolls at a constant speed until the item is in view. If the item is far away, first jump
    /// near it with ScrollToPosition.
    void SmoothScrollToPosition(int position) { scrolling_.SmoothScrollToPosition(position); }
    /// `duration` is in milliseconds. If it is 0 or negative, the list scrolls at once.
    void SmoothScrollBy(int dx, int dy, std::shared_ptr<Interpolator> interpolator = nullptr,
                        int duration = UNDEFINED_DURATION) {
        scrolling_.SmoothScrollBy(dx, dy, std::move(interpolator), duration);
    }
    /// Velocities are in pixels per second. Returns false if they are below the minimum, or if the
    /// list does not scroll along their axis.
    bool Fling(int velocityX, int velocityY) { return scrolling_.Fling(velocityX, velocityY); }
    void StopScroll() { scrolling_.StopScroll(); }
    ScrollState GetListScrollState() const { return scrolling_.GetState(); }

    // Fling speeds are in pixels per second: 50 and 8000 by default. A slower fling is ignored, and
    // a faster one is slowed down.

    void SetMinFlingSpeed(int speed) { scrolling_.settings.minFlingSpeed = speed; }
    int GetMinFlingSpeed() const { return scrolling_.settings.minFlingSpeed; }
    void SetMaxFlingSpeed(int speed) { scrolling_.settings.maxFlingSpeed = speed; }
    int GetMaxFlingSpeed() const { return scrolling_.settings.maxFlingSpeed; }

    // Overscroll. ---------------------------------------------------------------------------------

    /// Sets whether a finger, a fling or a smooth scroll can move the list beyond its ends, from
    /// where it springs back. Off by default. If the list has a stick helper, that decides instead.
    void SetReboundEffect(bool enabled) { scrolling_.settings.reboundEffect = enabled; }
    bool GetReboundEffect() const { return scrolling_.settings.reboundEffect; }
    void SetOverscrollParams(const OverscrollParams& params) {
        scrolling_.settings.overscrollParams = params;
    }
    const OverscrollParams& GetOverscrollParams() const {
        return scrolling_.settings.overscrollParams;
    }

    /// Despite their names, called when an overscroll has begun, has changed and has ended. The
    /// listeners are called afterwards. `x` and `y` are the overscroll in pixels, which is negative
    /// at the left end and at the top.
    virtual void OnBounceBackStart(UIComponent* /*list*/, int /*x*/, int /*y*/) {}
    virtual void OnBounceBackChange(UIComponent* /*list*/, int /*x*/, int /*y*/) {}
    virtual void OnBounceBackEnd(UIComponent* /*list*/, int /*x*/, int /*y*/) {}
    void AddOnBounceBackStartCallback(const std::shared_ptr<OnBounceBackStartCallbacks>& callbacks);
    void RemoveOnBounceBackStartCallback(
        const std::shared_ptr<OnBounceBackStartCallbacks>& callbacks);
    void ClearOnBounceBackStartCallback() { scrolling_.GetOverscroll().ClearCallbacks(); }

    // Listeners for fingers. ----------------------------------------------------------------------
    //
    // A listener that returns true consumes the event: the next listeners do not get it. All of
    // them get the cancel of a touch or a drag.

    void AddOnItemTouchCallback(const OnItemTouchCallbacks* callbacks);
    void RemoveOnItemTouchCallback(const OnItemTouchCallbacks* callbacks);
    void AddOnItemDragCallbacks(const OnItemDragCallbacks* callbacks);
    void RemoveOnItemDragCallbacks(const OnItemDragCallbacks* callbacks);
    void AddOnFlingCallback(const std::shared_ptr<OnFlingCallbacks>& callbacks);
    void RemoveOnFlingCallback(const std::shared_ptr<OnFlingCallbacks>& callbacks);

    // Focus and accessibility. --------------------------------------------------------------------

    /// Sets whether a pass keeps the focus on its item, which may get another component, or moves
    /// it to a neighbour if the item has gone. On by default.
    void SetSaveFocusAfterListLayout(bool save) { pass_.GetFocusKeeper().SetEnabled(save); }
    bool GetSaveFocusAfterListLayout() const { return pass_.GetFocusKeeper().IsEnabled(); }
    /// Sets the accessibility delegate of the list, which its items get too.
    void SetBarrierfreeDelegate(std::shared_ptr<BarrierfreeDelegate> delegate);
    const std::shared_ptr<BarrierfreeDelegate>& GetBarrierfreeDelegate() const {
        return listAccessibility_.delegate;
    }
    bool IsBarrierFreeEnabled() const { return IsAccessibility(); }

    // As a component. =============================================================================

    // Style, layout and drawing. ------------------------------------------------------------------

    std::string GetClassName() const override { return "UIListComponent"; }
    void ApplyStyle(std::shared_ptr<UIStyles::UIStyle> style) override;
    /// Only notes the request while requests are intercepted or the layout is suppressed.
    void RequestLayout() override;
    /// Lays out the items to find the size of the list, unless both specs are exact.
    void OnMeasureContent(uint32_t widthSpec, uint32_t heightSpec) override;
    void OnLayout(const RectT<int>& rect) override;
    void OnLayout(const RectT<int>& rect, size_t first, size_t last) override;
    void OnDraw() override;
    int GetBaseLine() const override;

    /// Does nothing: a list needs a UIListLayoutManager.
    void SetLayoutManager(UILayoutManager* /*manager*/) override {}
    /// Does nothing: the configuration has to stay, because it stores the owner of the item.
    void VerifyLayoutConfig(UIComponent& /*child*/, UILayoutConfig& /*config*/) const override {}
    /// Does nothing: only the item animation animates items.
    void SetComponentTransition(IComponentTransition* /*transition*/) override {}

    // Scroll bars. --------------------------------------------------------------------------------
    //
    // The layout manager computes these values. They are 0 on an axis that it does not scroll.

    int GetScrollContentWidth() const override;
    int GetScrollContentHeight() const override;
    int GetScrollContentShowWidth() const override;
    int GetScrollContentShowHeight() const override;
    int ComputeHorizontalScrollOffset() const override;
    int ComputeVerticalScrollOffset() const override;
    void ShowScrollBars() override;

    // Touches, keys and focus. --------------------------------------------------------------------

    bool ForwardTouch(const TouchEvent& event) override;
    /// Calls the listeners for item touches. Returns whether the list has a layout manager and its
    /// layout is not suppressed, whatever the listeners return.
    bool OnTouchEvent(const TouchEvent& event) override;
    /// A hidden child gets touches only while its item exists and no other child shows that item.
    /// So no click reaches an item that is gone, or a component that shows an item as it was.
    bool IsChildTouchable(const UIComponent& child) const override;
    /// Returns whether the list takes a drag in this direction. It takes only a drag that can
    /// scroll or overscroll the list, or with which its UIItemTouchExpand can move an item. The
    /// containers around the list can have all others.
    bool ShouldAcceptCurrentGesture(DragDirection direction) const override;
    using UIComponentContainer::CanScroll;
    /// Returns whether a finger that moves in this direction would bring more of the items into
    /// view.
    bool CanScroll(DragDirection direction) const override;
    bool OnNonTouchScrollStart(const MultimodalEventImpl& event) override {
        return scrolling_.OnNonTouchScrollStart(event);
    }
    bool OnNonTouchScrollUpdate(const MultimodalEventImpl& event, float dx, float dy) override {
        return scrolling_.OnNonTouchScrollUpdate(event, dx, dy);
    }
    bool OnNonTouchScrollEnd() override { return scrolling_.OnNonTouchScrollEnd(); }
    void HandleScrollDown(const DragInfo& info) override { scrolling_.HandleScrollDown(info); }
    void HandleScrollStart(const DragInfo& info) override { scrolling_.HandleScrollStart(info); }
    void HandleScrollUpdate(const DragInfo& info) override { scrolling_.HandleScrollUpdate(info); }
    void HandleScrollEnd(const DragInfo& info) override { scrolling_.HandleScrollEnd(info); }
    void HandleScrollCancel(const DragInfo& info) override { scrolling_.HandleScrollCancel(info); }

    bool DispatchKeyEvent(const KeyEvent& event) override;
    /// Lays out more items if nothing on that side can take the focus.
    UIComponent* FindFocusableComponent(UIComponent* focused, FocusSide side) override;
    RectT<int> GetRectForFocus(UIComponent& component) override;
    /// Returns whether the list has no length. It keeps one item then, which nobody sees.
    bool IsCollapsed() const;
    /// A collapsed list only has `current`, if that lies in it.
    void GetFocusableList(std::vector<UIComponent*>& list, UIComponent* current) override;
    void SetEnabled(bool enabled) override;
    void RequestChildFocus(UIComponent& child, UIComponent* focused) override;
    /// Despite its name, only lays out more items for the next arrow key, if that needs them.
    /// RequestChildFocus has scrolled to the focused component already.
    void ScrollByFocusChange() override;
    RectT<int> GetViewport(const UIComponent& child) const override;
    Vector2<int> GetRemainingScroll() const override;
    void ScrollAtOnce(const Vector2<int>& by) override;
    bool ScrollBackToEdited(UIComponent& child) override;

    // Accessibility. ------------------------------------------------------------------------------

    /// Drops the events of a pass or a scroll step. One CONTENT_CHANGED event follows at its end.
    void SendBarrierfreeEventImpl(std::unique_ptr<BarrierfreeEvent>& event) override;
    bool FillBarrierfreeEventByParentImpl(UIComponent& child,
                                          std::unique_ptr<BarrierfreeEvent>& event) override;
    /// Does not add the texts of the items to the event.
    bool DispatchBarrierfreeEventImpl(BarrierfreeEvent& event) override;

    // For layout managers, helpers and the list's own parts. ======================================

    // The parts. ----------------------------------------------------------------------------------
    //
    // Only the prefetch worker and the helpers can be null.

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
    /// Returns the prefetch worker, which all lists of the thread share. Null until the list is
    /// first attached to a window.
    const std::shared_ptr<UIPrefetchWorker>& GetPrefetchWorker() const { return prefetchWorker_; }
    /// Despite its name, cancels one task for the next frame. Returns whether it was posted.
    static bool RemoveCallbacks(const std::shared_ptr<UIVsyncCallback>& task);

    // Helpers call these setters when they are bound and unbound. A list has one helper of each
    // kind, and unbinds the previous one.

    void SetStickHelperInt(UIStickHelper* helper);
    UIStickHelper* GetStickHelper() const { return stickHelper_.Get(); }
    void SetItemTouchExpandInt(UIItemTouchExpand* expand);
    UIItemTouchExpand* GetItemTouchExpand() const { return itemTouchExpand_.Get(); }

    // The provider's reports. ---------------------------------------------------------------------

    /// Called when all the data have changed. The next pass binds all items again. With
    /// `forwardItemsChanged` it also notifies the layout manager.
    void ProcessProviderDataSetCompletelyChanged(bool forwardItemsChanged);
    /// Returns true from a change of all the data until the end of the pass that shows it.
    bool IsProviderChangedEntirely() const { return pass_.IsProviderChangedEntirely(); }
    /// Marks all owners as out of date, including those in the puddle.
    void SetKnownViewsInvalid();
    /// Applies the pending reports and a pending jump now, if necessary with a pass. Call it before
    /// you rely on the children. Does nothing during a pass or a scroll step.
    void ConsumePendingUpdateOperations() { pass_.ConsumePendingUpdateOperations(); }
    /// Returns whether a shown item has changed since it was bound.
    bool HasUpdatedView() const;

    // OffsetPositionRecordsFor... and ViewRangeUpdate apply a report to the owners, including those
    // in the puddle.

    void OffsetPositionRecordsForInsert(int start, int count);
    /// With `applyToPreLayout` the pre-layout already uses the new positions.
    void OffsetPositionRecordsForRemove(int start, int count, bool applyToPreLayout);
    void OffsetPositionRecordsForMove(int from, int to);
    /// Marks the items as changed. The provider gets `payload` back when it binds them again.
    void ViewRangeUpdate(int start, int count, int64_t payload);

    /// Notifies the layout manager of a report.
    void ForwardUpdate(const UIUpdateAc& op);

    // Children, recycling and prefetching. --------------------------------------------------------

    /// Has the layout manager give the child a layout configuration of the right class.
    void VerifyLayoutConfig(UIComponent& child);
    /// Removes a child that a pass has taken off the list and will not put back. `animate` has no
    /// effect.
    void RemoveUnboundedComponent(UIComponent* child, bool animate);
    /// Does the work of RemoveUnboundedComponent. Called by the child manager.
    void RemoveUnboundedComponentInternal(UIComponent* child, bool animate);
    /// Calls OnChildBoundToWindow, then the provider and the listeners.
    void ForwardChildViewBound(UIComponent* child);
    /// Calls OnChildUnboundFromWindow, then the provider and the listeners.
    void ForwardChildViewUnbound(UIComponent* child);

    /// Ends the item animations and puts all owners into the pool.
    void RemoveAndCacheViews();
    /// Called for an owner that goes to the pool. Calls the listeners.
    void ForwardCachePolicyCallback(UIComponentOwner* owner);

    /// Returns the first list that is `view` or below it, searching depth first, or null.
    static UIListComponent* FindNestedListComponent(UIComponent* view);
    /// Clears the owner's link to a nested list if that is no longer in its component.
    static void ClearNestedListComponentIfNotNested(UIComponentOwner* owner);
    /// Returns the time on the clock that the deadlines of prefetching use.
    static int64_t GetNanoTime();
    /// Despite its name, returns a constant, not the rate of the display.
    float GetRefreshRate() const { return REFRESH_RATE; }

    // Layout requests, and the pass. --------------------------------------------------------------

    bool IsLayoutRequested() const { return NeedLayout(); }
    /// Returns whether a layout was requested while requests were intercepted or the layout was
    /// suppressed.
    bool IsLayoutWasDefered() const { return pass_.IsRequestDeferred(); }
    void SetLayoutWasDefered(bool deferred) { pass_.SetRequestDeferred(deferred); }

    // Calls of Start and Stop can be nested. Between them, layout requests are only noted.

    void StartInterceptRequestListLayout() { pass_.StartInterceptRequestListLayout(); }
    /// With `performLayoutChildren`, the outermost call runs a pass if a layout was requested.
    /// Otherwise the requests are dropped.
    void StopInterceptRequestListLayout(bool performLayoutChildren) {
        pass_.StopInterceptRequestListLayout(performLayoutChildren);
    }

    // Called at the beginning and the end of a pass or a scroll step. Calls can be nested.

    void OnEnterListLayoutOrScroll() { pass_.OnEnterListLayoutOrScroll(); }
    /// With `enableChangeEvents`, the outermost call sends one accessibility event if others were
    /// dropped meanwhile.
    void OnExitListLayoutOrScroll(bool enableChangeEvents = true);
    /// Returns whether a pass or a scroll step is running.
    bool IsCalculatingLayout() const { return pass_.IsCalculatingLayout(); }
    /// Before its first layout the list has no size, and can't show items.
    bool HasSize() const { return GetWidth() > 0 && GetHeight() > 0; }

    // These assertions only log an error. Nothing is logged if the message is empty.

    void AssertNotInListLayoutOrScroll(const std::string& message) const;
    void AssertInListLayoutOrScroll(const std::string& message) const;

    /// Intercepts layout requests for as long as it lives.
    class InterceptScope {
    public:
        explicit InterceptScope(UIListComponent& list);
        ~InterceptScope();
        InterceptScope(const InterceptScope&) = delete;
        InterceptScope& operator=(const InterceptScope&) = delete;

        /// Has the destructor run a pass if a layout was requested. By default it drops the
        /// request.
        void PerformLayoutAtEnd() { performLayout_ = true; }

    protected:
        UIListComponent& list_;

    private:
        bool performLayout_ = false;
    };
    /// Like InterceptScope, and IsCalculatingLayout returns true within it.
    class LayoutOrScrollScope : public InterceptScope {
    public:
        explicit LayoutOrScrollScope(UIListComponent& list);
        ~LayoutOrScrollScope();
    };

    /// Sets the measured size of a list without items. The specs include the paddings.
    void DefaultOnMeasureContent(uint32_t widthSpec, uint32_t heightSpec);
    bool IsFirstOnLayoutComplete() const { return pass_.IsFirstLayoutComplete(); }

    // The geometry of the items. ------------------------------------------------------------------

    /// Moves the shown children without a layout.
    void OffsetChildrenHorizontal(int dx);
    void OffsetChildrenVertical(int dy);
    /// Moves the hidden children. Called when the list scrolls: a layout does not move them.
    void OffsetHiddenChildren(Vector2<int> offset);
    /// Moves a hidden child beyond the nearer end of the list.
    void MoveOutOfView(UIComponent& hiddenChild);
    /// Sets `out` to the frame of an item with its margins and the space of its adornments, as that
    /// was last computed. Leaves `out` as it is if `child` is null or no item.
    static void GetAdornedBoundsWithMargins(const UIComponent* child, RectT<int>& out);
    static void RectOffset(RectT<int>* rect, int dx, int dy);

    /// Returns the space that all adornments together take around an item. Asks the adornments if
    /// it is out of date. Returns null if `child` is null or no item.
    UIAround* GetItemAdornmentsForChild(UIComponent* child);
    /// Marks the space of the adornments as out of date for all items.
    void SetItemDecorInsetsDirty();
    /// Despite its name, draws the adornments again, and places their layers directly below and
    /// above the items.
    void CheckCanvasLayer();

    // Animating items. ----------------------------------------------------------------------------

    /// Returns whether a changed item keeps its owner. Otherwise it gets another one, and the item
    /// animation shows the change from one component to the other.
    bool CanReuseUpdatedComponentOwner(UIComponentOwner* owner) const;

    // The functions Animate... play an animation from the next frame on. They keep the owners from
    // being recycled until OnAnimationFinished.

    void AnimateAppearance(UIComponentOwner* owner, OwnerInfo preInfo, OwnerInfo postInfo);
    void AnimateDisappearance(UIComponentOwner* owner, OwnerInfo preInfo, OwnerInfo postInfo);
    void AnimateChange(UIComponentOwner* oldOwner, UIComponentOwner* newOwner, OwnerInfo preInfo,
                       OwnerInfo postInfo, bool oldDisappearing, bool newDisappearing);

    /// Called when the animation of the owner has ended. The owner can be recycled again. If its
    /// component is a hidden child, it is removed and recycled.
    void OnAnimationFinished(UIComponentOwner* owner);
    /// Makes the item a hidden child.
    void AddAnimatingView(UIComponentOwner* owner);
    /// Removes and recycles a hidden child, unless the user is typing in it. Returns false for a
    /// shown child.
    bool RemoveAnimatingView(UIComponent* view);

    /// Has the item animation start the queued animations with the next frame.
    void PostAnimationRunner();
    bool GetIsPostedAnimatorRunner() const { return isPostedAnimatorRunner_; }
    void SetIsPostedAnimatorRunner(bool posted) { isPostedAnimatorRunner_ = posted; }

    /// Despite its name, returns a constant, not the density of the screen. Smooth scrollers turn
    /// distance into time with it.
    int GetDensityDpi() const { return DENSITY_DPI; }

    // Focus and accessibility. --------------------------------------------------------------------

    /// Returns the side of the next items for FOCUS_NEXT, and that of the previous items for
    /// FOCUS_PREVIOUS.
    FocusSide GetSideInOrder(FocusSide side) const;
    /// Returns whether `next` is an item, or a part of one, on that side of `focused`. Despite the
    /// names, FOCUS_NEXT stands here for what is read before `focused`, and FOCUS_PREVIOUS for what
    /// is read after it.
    bool IsPreferredNextFocus(UIComponent* focused, UIComponent* next, int direction);
    /// Returns what a scroll to `focused`, which is the child or a part of it, has to show. A list
    /// that scrolls to an editable text also shows the rest of the child, if that fits.
    PartToShow FindPartToShow(const UIComponent& child, UIComponent& focused);
    /// Scrolls until `focused`, which is the child or a part of it, is in view. If `focused` is
    /// null, scrolls to the whole child, but only if the focused item stays in view. Returns
    /// whether the list scrolls. With `immediate`, it scrolls at once.
    bool RequestChildOnScreen(UIComponent* child, UIComponent* focused) {
        return RequestChildOnScreen(child, focused, !IsFirstOnLayoutComplete());
    }
    bool RequestChildOnScreen(UIComponent* child, UIComponent* focused, bool immediate);

    /// Called when the item with the focus has been scrolled away. Gives the focus to the list, so
    /// that it still gets keys and the crown. Does nothing if another component has the focus, or
    /// if a component in the list is to get the focus back.
    void TakeLostFocus();

    /// Converts a rectangle from the coordinates of the descendant to those of the list.
    void OffsetDescendantRectToCoords(UIComponent* descendant, RectT<int>* rect);
    /// Converts a rectangle from the coordinates of the list to those of the descendant.
    void OffsetRectIntoDescendantCoords(UIComponent* descendant, RectT<int>* rect);
    /// Converts to the coordinates of the list if `childToParent` is true, or else to those of the
    /// descendant. With `clipToBounds`, also cuts the rectangle at the containers between the two.
    void OffsetRectBetweenParentAndChild(UIComponent* descendant, RectT<int>* rect,
                                         bool childToParent, bool clipToBounds);

    /// Despite its name, does not change the importance of a component. During a pass or a scroll
    /// step, stores `importance` in the owner until the end, and returns false. At other times,
    /// only returns true. Returns false for null.
    bool SetChildImportantForBarrierFreeInternal(UIComponentOwner* owner, int importance);

private:
    static constexpr int DENSITY_DPI = 160;
    static constexpr float REFRESH_RATE = 60;

    // Declared first: the parts below create links to the list in their constructors.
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
        template <typename Callbacks>
        using ManagerOf = UICallbackManager<typename Callbacks::Function>;

        ManagerOf<OnChildBoundStateChangeCallbacks> childBound, childUnbound;
        ManagerOf<OnCachePolicyCallbacks> cachePolicy;
        ManagerOf<OnItemTouchCallbacks> itemTouch;
    } listeners_;

    // The provider and its updates. ---------------------------------------------------------------

    void SetProviderInternal(UIProvider* provider, bool compatibleWithPrevious,
                             bool removeAndRecycleViews);
    bool isFixedSize_ = false;

    // The children. -------------------------------------------------------------------------------

    template <typename Predicate>
    UIComponentOwner* FindOwner(const Predicate& matches) const;
    void OffsetChildren(Vector2<int> offset, bool hidden);

    /// Clips the items at the paddings. Lies between the layer group of the list, which deletes it,
    /// and that of the content.
    UILayerGroup* const viewport_ = new UILayerGroup();

    // Item animations and adornments. -------------------------------------------------------------

    /// Called when the adornments have changed. Requests a layout with the space that they need.
    void RefreshAdornmentInsets();

    const std::unique_ptr<OnItemAnimationCallbacks> itemAnimationListener_;
    bool isPostedAnimatorRunner_ = false;
    std::vector<SharedDataPointer<UIListAdornment>> uiListAdornments_;
    const std::unique_ptr<AdornmentLayer> underLayer_;
    const std::unique_ptr<AdornmentLayer> overLayer_;

    // Touches, focus and accessibility. -----------------------------------------------------------

    /// Returns whether a listener has consumed the event; the next ones are not called then. Calls
    /// all of them for a cancel, and returns false.
    bool CallItemTouchListeners(const TouchEvent& event);
    /// Scrolls to `focused`, which is the child or a part of it, and is getting the focus. Does
    /// nothing during a fling if `focused` gets the focus only as the successor of another.
    void ScrollToNewFocus(UIComponent& child, UIComponent& focused);
    bool CanScrollNow() const { return scrolling_.CanScrollNow(); }

    bool ShouldDeferBarrierfreeEvent(const BarrierfreeEvent* event);
    void ForwardContentChangedWhenNecessary();
    void ForwardPendingImportantForBarrierFreeChanges();

    struct ListAccessibility {
        std::shared_ptr<BarrierfreeDelegate> delegate;
        bool hasDroppedEvent = false;  // in this pass
        // The owners that have stored an importance in this pass.
        std::vector<SharedDataPointer<UIComponentOwner>> pendingOwners;
    } listAccessibility_;

    // Parts that use the members above, and so are declared last. ---------------------------------

    UIListPass pass_{*this, parts_};
    UIListScrolling scrolling_{*this, overscroll_};  // `overscroll_` belongs to UIComponent
    UIListFocusSearch focusSearch_{*this, parts_};
};

}  // namespace KIVO::QOR
