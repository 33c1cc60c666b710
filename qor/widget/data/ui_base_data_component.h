#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "qor/component/ui_component_container.h"
#include "qor/widget/data/boundary_support.h"
#include "qor/widget/data/central_fling.h"
#include "qor/widget/data/item_cache.h"
#include "qor/widget/data/item_focus.h"
#include "qor/widget/data/item_geometry.h"
#include "qor/widget/data/item_transition.h"
#include "qor/widget/data/item_window.h"
#include "qor/widget/data/ui_base_item_provider.h"
#include "qor/widget/scroll/drag_scroller.h"

namespace KIVO::QOR {

class FocusKeeper;
class ShapeElement;

/// A scrolling container whose children are the items of a provider. Only the items in view and
/// some around them have components: the window of items.
///
/// - Origin item: the first item in view when the window was last moved. See ItemWindow.
/// - Boundary lines: the lines between the items.
/// - Virtual children: the items in the window and the boundary lines between them, which the
///   layout manager measures and places.
/// - Position, index, virtual index: a position counts the items of the provider, an index only
///   those in the window, and a virtual index the virtual children.
/// - Kept item: an item that is in use, and keeps its component although the window has moved on.
/// - Central scroll mode: each scroll ends with an item in the centre of the view.
///
/// A new window of items comes into view in these steps:
///
/// 1. MoveWindowTo or ReloadAt moves the window and requests a layout. They are called for a new
///    provider, when the data, the size or the boundary lines change, and for a scroll that leads
///    out of the present window. The rest of that scroll waits in PendingScroll.
/// 2. OnMeasureContent applies the pending changes of the data. Then LoadWindow lets the layout
///    manager measure one virtual child after the other, until OnViewPortFilled returns true.
///    GetVirtualChildAt takes the missing items from the provider. Only a
///    UIDirectionalLayoutManager asks OnViewPortFilled; any other manager loads all items.
/// 3. OnLayout calls LayOutMovedWindow. This releases the items that have left the window, places
///    the others, and keeps an item that both windows have where it is on the screen. CompleteStep
///    completes the step of a drag or a fling for which the window has moved, and RunPendingScroll
///    any other scroll. At last, the scroll listeners hear how far the items have moved. If they
///    change the data, the window is loaded and laid out once more.
/// 4. AfterLayout animates inserted and removed items. It requests another layout if the window has
///    moved again meanwhile.
///
/// A layout for another reason only measures and places the items of the present window. A scroll
/// within the window needs no layout: SetComponentPortPosition moves the components.
///
/// With the rebound effect, a finger or a fling can pull the content beyond an end of the data. It
/// stays there while a finger holds it, and then springs back, whatever changes meanwhile: a layout
/// leads the spring to the new end, and a scroll that ends beyond it lets the content spring back.
///
/// ItemWindow computes which items belong to the window, and ItemCache stores their components.
/// ItemGeometry knows where they were laid out. ItemFocus moves the focus from item to item.
///
/// The container owns neither the provider nor the components. They may be destroyed in any order.
/// The content size and the scroll offset that it reports to the scroll bars are estimates.
class UIBaseDataComponent : public UIComponentContainer,
                            public UIDataSetObserver,
                            public OnDestroyListener<UIComponent>,
                            public OnDestroyListener<UIBaseItemProvider> {
    QOR_TYPE(UIBaseDataComponent, UIComponentContainer)

public:
    /// Stands for no position, no index or no id.
    static constexpr size_t NONE = ItemWindow::NONE;

    UIBaseDataComponent();
    ~UIBaseDataComponent() override;
    std::string GetClassName() const override { return "UIBaseDataComponent"; }

    // The provider and its items. -----------------------------------------------------------------

    /// Releases all items, and shows those of the new provider from the first one on. `provider`
    /// may be null.
    void SetProvider(UIBaseItemProvider* provider);
    UIBaseItemProvider* GetProvider() const { return provider_; }
    /// Returns the number of the provider's items, as last read.
    size_t GetTotalCount() const { return window_.GetCount(); }
    /// Despite its name, counts only the items in the window.
    size_t GetItemCount() const { return GetItems().size(); }
    /// Returns null if there is no such item, or if its component was destroyed.
    UIComponent* GetItemAt(size_t index) const;
    /// Returns the position of the item that the component shows, or NONE. Without a provider,
    /// always returns NONE.
    size_t GetItemPos(const UIComponent* component) const;
    /// Like GetItemPos, but needs no provider.
    size_t GetCachedComponentPosition(const UIComponent* component) const;
    /// Returns null if the item is not in the window.
    UIComponent* GetCachedComponent(size_t position) const { return cache_.Find(position); }
    /// Like GetCachedComponent, for the application, which may rely on the data that the component
    /// shows. If a reported change waits for the next layout, applies it first.
    UIComponent* GetCachedComponentAt(size_t position);
    /// Returns the position of the first item in the window.
    size_t GetBaseItemPos() const { return window_.GetBase(); }
    /// Despite its name, returns the last possible origin item: with this one, the window ends with
    /// the last item of the provider. NONE until a load has found it.
    size_t GetMaxBaseItemPos() const { return window_.GetLastPossibleOrigin(); }
    /// Sets how many more items than those in view have components, on each side.
    void SetExtraItemsNumber(uint32_t number);
    uint32_t GetExtraItemsNumber() const { return static_cast<uint32_t>(window_.GetExtraItems()); }
    /// Makes the next layout load the window again. Items that have a component keep it; the
    /// boundary lines are made anew.
    void ForceReload();
    /// Releases all items and boundary lines.
    void ClearItems();
    /// Sets the orientation of the layout manager and the direction of drags. Releases all items,
    /// and begins at the first one again, even if the orientation stays the same.
    void SetOrientation(int orientation);
    /// Returns 0 if there is no layout manager.
    int GetOrientation() const;

    // Called when the provider reports a change. OnChanged takes effect with the next layout. The
    // change of a range usually takes effect at once. During another change or a layout, it has to
    // wait for the next layout. It also has to wait if it does not match the items that the
    // provider has now, because it was reported twice, or because the provider has made further
    // changes already. The wait then ends with the reports of those changes, or with the next
    // layout.
    void OnChanged() override;
    void OnItemRangeInserted(size_t start, size_t count) override {
        HandleRangeReport({.start = start, .inserted = count});
    }
    void OnItemRangeChanged(size_t start, size_t count) override {
        HandleRangeReport({.start = start, .removed = count, .inserted = count});
    }
    void OnItemRangeRemoved(size_t start, size_t count) override {
        HandleRangeReport({.start = start, .removed = count});
    }
    void OnDestroy(const UIComponent* component) override;
    void OnDestroy(const UIBaseItemProvider* provider) override;

    // Boundary lines. -----------------------------------------------------------------------------

    /// Sets whether there are lines between the items; false by default.
    void SetBoundarySwitch(bool on) { ChangeBoundarySetting(boundary_.enabled, on); }
    /// Sets whether there is also a line before the first item; true by default. Has an effect only
    /// if there are lines between the items.
    void SetHeaderBoundarySwitch(bool on) { ChangeBoundarySetting(boundary_.header, on); }
    /// Like SetHeaderBoundarySwitch, for a line after the last item.
    void SetFooterBoundarySwitch(bool on) { ChangeBoundarySetting(boundary_.footer, on); }
    bool GetBoundarySwitch() const { return boundary_.enabled; }
    bool GetHeaderBoundarySwitch() const { return boundary_.header; }
    bool GetFooterBoundarySwitch() const { return boundary_.footer; }
    /// Sets the element that each line shows. It replaces the colour and the thickness. The
    /// container does not own it. When it is null or destroyed, the plain lines come back.
    void SetBoundary(Element* element) {
        ChangeBoundarySetting(boundary_.custom, SharedDataPointer<Element>(element));
    }
    Element* GetBoundary() const { return boundary_.custom.Get(); }
    void SetBoundaryColor(const Colors::RgbColor& color) {
        ChangeBoundarySetting(boundary_.color, color, !boundary_.custom);
    }
    void SetBoundaryThickness(uint32_t thickness) {
        ChangeBoundarySetting(boundary_.thickness, thickness, !boundary_.custom);
    }
    const Colors::RgbColor& GetBoundaryColor() const { return boundary_.color; }
    uint32_t GetBoundaryThickness() const { return boundary_.thickness; }

    // Scrolling. ----------------------------------------------------------------------------------

    /// Scrolls with an animation until the item is at the start of the view, or in central scroll
    /// mode in its centre. A position beyond the end stands for the last item.
    void ScrollToItem(size_t position);
    /// Scrolls without an animation. `point` is a distance from the provider's first item. Which
    /// item is there is estimated from the average length of the items in the window.
    void ScrollToPoint(Vector2<int> point);
    /// Scrolls without an animation. If the distance leads out of the window, the item to show is
    /// estimated in the same way.
    void ScrollBy(int dx, int dy) override;
    /// Called with the steps of the scroller, and with those of a nested scroll view. A call by the
    /// application stops the scroller and acts like ScrollToPoint. But in central scroll mode, the
    /// point counts from the start of the window, and the window does not move.
    void ScrollTo(int x, int y) override;
    void ScrollByFocusChange() override;
    /// Returns where the component would be on the screen if its item were not scaled. In central
    /// scroll mode, a scaled item can overlap the next one, and its columns are narrower.
    RectT<int> GetRectForFocus(UIComponent& component) override;
    RectT<int> GetViewport(const UIComponent& child) const override;
    Vector2<int> GetRemainingScroll() const override;
    /// In central scroll mode, scrolls the focused item to the centre instead, unless the item is
    /// longer than the view.
    void ScrollAtOnce(const Vector2<int>& by) override;
    bool ScrollBackToEdited(UIComponent& child) override;
    bool IsHorizontalScrollable() const;
    bool IsVerticalScrollable() const;
    int GetScrollContentWidth() const override { return EstimateContentSize(X_AXIS); }
    int GetScrollContentHeight() const override { return EstimateContentSize(Y_AXIS); }
    int GetScrollContentShowWidth() const override { return GetContentWidth(); }
    int GetScrollContentShowHeight() const override { return GetContentHeight(); }

    /// Sets whether the content can be pulled beyond its ends, from where it springs back.
    void SetReboundEffect(bool on) { scroller_.settings.reboundEffect = on; }
    bool GetReboundEffect() const { return scroller_.settings.reboundEffect; }
    void SetOverscrollParams(const OverscrollParams& params) {
        scroller_.settings.overscrollParams = params;
    }
    const OverscrollParams& GetOverscrollParams() const {
        return scroller_.settings.overscrollParams;
    }
    /// Sets the free space before the first item, in pixels. Takes effect with the next layout, but
    /// does not request it. A view that is at its start stays there.
    void SetContentStartOffset(int offset);
    /// Sets the free space after the last item, in pixels. Takes effect with the next layout, but
    /// does not request it.
    void SetContentEndOffset(int offset) { contentEndOffset_ = offset; }
    int GetContentStartOffset() const { return contentStartOffset_; }
    int GetContentEndOffset() const { return contentEndOffset_; }
    void SetOnScrollFinishedCallback(std::function<void()> callback) {
        scrollFinishedCallback_ = std::move(callback);
    }
    /// Despite its name, only stores the value, and writes each change of it to the log.
    void SetHiPerformance(bool on);

    // Central scroll mode, and the fade of the edges. ---------------------------------------------

    /// In this mode, scrolls end with an item in the centre. When it is turned on, the next layout
    /// moves the nearest item there. When it is turned off, the next layout removes the empty space
    /// that the mode may have left before the first item or after the last.
    void SetCentralScrollMode(bool central) override;
    /// Returns the virtual index of the item whose centre is nearest to a point of the viewport.
    /// Ignores items that are hidden, can't take the focus or may not rest in the centre. Returns 0
    /// if there is none, and NONE without a provider.
    size_t GetItemIndexAtPosition(const Vector2<int>& point) const;
    /// Returns the virtual index of the item in the centre of the viewport, in the same way.
    size_t GetCenterItemIndex() const {
        return GetItemIndexAtPosition(geometry_.GetHalfViewport());
    }
    UIComponent* GetCenterItemComponent() { return GetVirtualChildAt(GetCenterItemIndex()); }
    /// Sets the colour that covers both ends of the view and fades towards the middle. Transparent
    /// by default.
    void SetShaderColor(const Colors::RgbColor& color);
    const Colors::RgbColor& GetShaderColor() const { return shaderColor_; }

    // Overrides of UIComponentContainer. ----------------------------------------------------------

    using UIComponentContainer::AddComponent;
    /// Called by this class for items and boundary lines. Returns false if `child` is in a scene or
    /// has a parent.
    bool AddComponent(UIComponent* child, int index, UILayoutConfig* config) override;
    size_t GetVirtualChildCount() const override;
    /// Makes the component a child if it is not one yet. During a load, also takes the missing
    /// items from the provider.
    UIComponent* GetVirtualChildAt(size_t index) override;
    void SetLayoutManager(UILayoutManager* manager) override;
    /// The transition animates insertions and removals of data, but not the items that come and go
    /// while the container scrolls.
    void SetComponentTransition(IComponentTransition* transition) override;
    IComponentTransition* GetComponentTransition() const override;
    /// Returns null for FOCUS_OUT, and `focused` for FOCUS_IN. For Tab and the arrows, ItemFocus
    /// finds the next component, and loads its item if necessary.
    UIComponent* FindFocusableComponent(UIComponent* focused, FocusSide side) override;
    /// In central scroll mode, leaves out all items but the one in the centre if `current` lies
    /// outside the container: the user sees that item as the current one. A collapsed container
    /// only has `current`, if that lies in it.
    void GetFocusableList(std::vector<UIComponent*>& list, UIComponent* current) override;

    void OnMeasureContent(uint32_t widthSpec, uint32_t heightSpec) override;
    using UIComponentContainer::OnLayout;
    void OnLayout(const RectT<int>& rect) override;
    void AfterLayout() override;
    void AfterUpdate() override;
    void OnSizeChanged(int newWidth, int newHeight, int oldWidth, int oldHeight) override;
    void OnModeInternalChanged(Mode mode) override;
    void ShowScrollBars() override;
    void RemoveFromScene() override;

    using UIComponentContainer::CanScroll;
    bool CanScroll(DragDirection direction) const override;
    bool ShouldAcceptCurrentGesture(DragDirection direction) const override;
    bool CanBeScrolledByWheel(DragDirection direction) const override;
    bool IsChildGestureAllowed() const override {
        return scroller_.IsChildGestureAllowed(GetMainAxis());
    }
    void HandleScrollDown(const DragInfo& info) override;
    void HandleScrollStart(const DragInfo& info) override;
    void HandleScrollUpdate(const DragInfo& info) override;
    void HandleScrollEnd(const DragInfo& info) override;
    void HandleScrollCancel(const DragInfo& info) override;
    bool OnNonTouchScrollStart(const MultimodalEventImpl& event) override;
    bool OnNonTouchScrollUpdate(const MultimodalEventImpl& event, float dx, float dy) override;
    bool OnNonTouchScrollEnd() override;
    void NestedScrollStarted() override;
    void NestedScrollStopped() override;
    int GetOverBorderVal(int x, int y) const override;
    void OnScrollerFinished() override;

protected:
    // All components of items come from the two Take functions. Each is released once, unless it is
    // destroyed before. A subclass that overrides these functions has to call SetProvider(nullptr)
    // in its destructor, to release the items while its functions can still be called.

    /// Returns a component for the item, or null to skip the item.
    virtual UIComponent* TakeComponent(size_t position);
    /// Returns a component for an item whose data may have changed. That can be `old`, which has
    /// been shown at this position so far.
    virtual UIComponent* TakeChangedComponent(size_t position, UIComponent* old);
    virtual void ReleaseComponent(size_t position, UIComponent* component);

    /// Called when a component has been given to an item, or the position of its item has changed.
    virtual void OnItemPositionChanged(UIComponent& /*item*/, size_t /*position*/) {}

    /// Called when the provider reports a change, before it is applied to the items.
    virtual void OnDataReported() {}
    /// Returns the new position of the item that had this position and id before the data changed,
    /// or NONE if it was removed.
    using NewPositionGetter = std::function<size_t(size_t position, size_t id)>;
    /// Called when items have moved. A subclass updates the positions that it has stored.
    virtual void UpdateStoredPositions(const NewPositionGetter& /*getNewPosition*/) {}
    /// Returns NONE if there is no item at `position`.
    size_t GetIdAt(size_t position) const;

    // The present data. ---------------------------------------------------------------------------

    /// Returns whether the items may still show older data than the provider has. They do so until
    /// the next layout after a reported change, and while the host has not reported a change yet.
    bool HasStaleItems() const;
    /// Returns whether the next layout loads the window again, maybe at another position.
    bool IsReloadPending() const { return !window_.IsLaidOut(); }
    /// Returns where an item of the window is in the provider's present data, or NONE if it was
    /// removed. `position` and `id` are those that the container has stored for the item.
    size_t GetPresentPosition(size_t position, size_t id) const;
    /// Returns the same for the item that this component shows.
    size_t GetPresentPosition(const UIComponent* item) const;

    /// Returns whether a call that may reach the host is under way.
    bool IsRunningHostCode() const { return hostCodeDepth_ > 0; }
    /// Makes the next layout call UpdateAllItems, as after OnChanged.
    void RequestUpdateOfAllItems();
    size_t GetVirtualIndexOf(const UIComponent* component);
    /// Puts the layers of the items into the order of their positions. Where items overlap, a touch
    /// goes to the later one, which therefore has to be on top.
    void SortLayers();

    using Position2Component = ItemCache::Position2Component;
    /// Returns the items in the window, in the order of their positions.
    const std::vector<Position2Component>& GetItems() const { return cache_.GetItems(); }

private:
    friend class ItemFocus;

    /// The scroll that the next layout completes after it has loaded the window. If several members
    /// are set, it runs them in this order.
    struct PendingScroll {
        /// The rest of a drag, a fling or a call that has led out of the last window.
        std::optional<Vector2<int>> step;
        /// The distance that the view is to have from the start of the origin item.
        std::optional<Vector2<int>> offsetFromOrigin;
        /// The item to which an animated scroll leads. Stays set until that has ended.
        size_t targetItem = NONE;
        /// Set to scroll the focused component into view.
        bool scrollToFocus = false;
        /// In central scroll mode, the item that moves to the centre.
        size_t itemToCenter = NONE;
        /// Set to move the nearest item to the centre in that mode if `itemToCenter` is NONE.
        bool centerNearest = false;

        /// Returns whether the view is to move elsewhere, so that it need not keep its position.
        bool HasRequestedPosition() const { return offsetFromOrigin || targetItem != NONE; }
    };

    /// Runs `call`, which may reach the host. Meanwhile GetVirtualChildAt neither takes items from
    /// the provider nor adds children, and reported changes wait for the next layout.
    template <typename Call>
    void RunHostCode(const Call& call) {
        ++hostCodeDepth_;
        call();
        --hostCodeDepth_;
    }
    /// Returns whether a change or a layout is under way, so that a new change has to wait.
    bool IsBusy() const { return isApplyingChanges_ || isUpdatingWindow_ || IsRunningHostCode(); }

    // 1. Moving the window. -----------------------------------------------------------------------

    /// Makes `target` the origin item, or the last possible one if that comes before. The next
    /// layout loads the window. Returns false and does nothing if the origin item would stay the
    /// same.
    bool MoveWindowTo(size_t target);
    /// Moves the window in the same way, but makes the next layout load it even if the origin item
    /// stays the same.
    void ReloadAt(size_t target);
    /// If `position` is outside the scroll range, moves the window by one item towards it. Returns
    /// whether the window has moved.
    bool MoveWindowToward(const Vector2<int>& position);
    /// Returns the origin item with which a new window can show what is in view now: the first item
    /// in view, or the one before it if the view begins between the two. During a scroll to a
    /// distant item, the view may show items from before the scroll beside those around its target:
    /// then only the items count that reach to the centre. Without an item in view, returns the
    /// present origin item.
    size_t GetOriginItemForView() const;
    /// Moves the window to what is in view, which stays where it is, and lays it out at once. If
    /// the data have changed meanwhile, leaves that to the next layout.
    void MoveWindowToView();
    /// Returns whether the list scrolls to a focused component that was out of the scroll range.
    /// During that scroll, the window reaches from the view to the component, and all of it is in
    /// range. At the end, the window moves to what is in view then.
    bool IsScrollingInWidenedWindow() const {
        return scrollsToFocus_ && window_.IsWidened() && pendingScroll_.targetItem == NONE;
    }
    /// Makes the next layout load the window again, because the viewport has another size.
    void ReloadForViewport();
    /// Moves the window back to a kept item. Returns false for any other child.
    bool ScrollBackToKeptItem(UIComponent& child);
    /// Reads the item count from the provider again.
    void UpdateTotalCount();
    /// Releases all items, stops the scroller and resets the scroll position.
    void ResetItems();

    // 2. Measuring: changes of the data. ----------------------------------------------------------

    /// Applies the reported change of a range, or lets it wait: see OnChanged.
    void HandleRangeReport(const ItemShift& shift);
    /// Compares all items with the provider's data, and updates those that have changed. While
    /// IsBusy is true, only reads the item count.
    void UpdateAllItems();
    /// Applies the changes one after the other.
    void ApplyChanges(const std::vector<ItemShift>& changes);
    /// To be called when the data or the size change. The running scroll goes on, and the next
    /// layout leads it to the same item, focused component or end of the data again.
    void CorrectScrollAfterChange();
    /// Takes the fill items out of the window, except for those in view.
    void ReleaseFillItems();
    /// Updates the items from position `from` up to, and without, `to`. Items that are in use or
    /// have the focus move to their new positions. Then RenewComponents asks for the components of
    /// the range.
    void UpdateRange(size_t from, size_t to);
    /// Asks the provider again for the components of the items in this range.
    void RenewComponents(size_t from, size_t to);
    /// Moves the kept items, those in use, and the one that has or has lost the focus to their new
    /// positions in the window. Releases the kept items that are no longer among the data.
    void MoveItemsInUse(const NewPositionGetter& getNewPosition);
    /// Asks for the component of a changed item. `claimed` are the components that other positions
    /// have got already; adds the new one to them.
    void ChangeItemComponent(size_t position, std::vector<const UIComponent*>& claimed);
    /// Applies an insertion or a removal. The first visible item that is left stays where it is on
    /// the screen. In central scroll mode, the item in the centre does so instead.
    void ShiftItems(const ItemShift& shift);
    void RemoveItems(const ItemShift& shift);
    /// Called after changes of the data. Gives the focus back to the item that had it before, or to
    /// a neighbour if the item was removed. `item` is as it was before the changes.
    void RecoverFocus(const FocusKeeper& keeper, const Position2Component& item,
                      const std::vector<ItemShift>& changes);

    /// Returns the provider's present item count, or 0 if it is negative.
    size_t CountItems() const;
    /// Returns the present position of the item that had this position and id: `position` if the
    /// id is still there, or else the nearest position with the id. NONE if there is none, or if a
    /// neighbour has the same id, which then does not identify the item.
    size_t FindItem(size_t position, size_t id) const;
    /// Returns false if the provider's ids are just the positions.
    bool HasIds() const;
    /// Returns whether the ids of the items agree with a reported change. They do not if the report
    /// is an old one, and a later change is not reported yet.
    bool DoIdsMatch(const ItemShift& shift) const;

    // 2. Measuring: loading the window. -----------------------------------------------------------

    /// Loads the items of the window. If the list scrolls to the focused item, also loads those on
    /// the way to it.
    void LoadWindow();
    /// Called after a load. Adds the items up to this one to the window, unless very many are
    /// missing. `position` may be NONE.
    void LoadItemsUpTo(size_t position);
    /// Lets the layout manager measure the items of the window, which takes the missing ones from
    /// the provider.
    void LoadItems();
    /// Measures the virtual children with the specs of the last OnMeasureContent.
    void MeasureItems();
    /// Returns the size that the last measuring allowed along the main axis, in pixels. Without a
    /// limit it is at least half the screen, and at least the container's minimum.
    int GetAvailableSize() const;
    /// Called by the layout manager when the children fill the container, and after each further
    /// one. `measured` is the number of children so far. Returns whether the window is complete.
    bool OnViewPortFilled(size_t measured);
    /// Returns whether the layout manager is measuring a new window.
    bool IsLoading() const { return window_.IsLoading() && !IsRunningHostCode(); }
    /// Returns the n-th item to load, or null if there are no more: see
    /// ItemWindow::RequestPosition.
    UIComponent* GetProviderItem(size_t n);
    /// Returns the component of the item, and makes it a child. If the item has none, takes it from
    /// the provider. Returns null if that supplies none.
    UIComponent* GetItemComponent(size_t position);
    /// Takes a component for the item from the provider, and makes it a child. Returns null if that
    /// is not possible.
    UIComponent* TakeFromProvider(size_t position);
    /// Adds a component of the provider to the window and to the children. Returns null if a
    /// callback has removed it meanwhile.
    UIComponent* AdoptItem(size_t position, UIComponent& item);
    /// Makes the component a child if it is none yet. Returns null if that is not possible.
    UIComponent* AddAsChild(UIComponent* component);

    // 3. Layout. ----------------------------------------------------------------------------------

    /// Calls LayOut, and then tells the scroll listeners. Returns whether one of them has moved the
    /// window or changed the data, so that another layout is needed.
    bool LayOutAndTell(const RectT<int>& rect);
    /// Lays out the present window or a newly loaded one, and completes the pending scroll.
    void LayOut(const RectT<int>& rect);
    /// Lays out a newly loaded window, and restores the scroll position.
    void LayOutMovedWindow();
    /// Returns whether the item in the centre has to be there again in the new window, as in
    /// central scroll mode after a change of the data or the size.
    bool ShouldAnchorCenter() const;
    /// Shows a new window in which no item stays in place, from the end that is nearer to the old
    /// window. `oldBase` was the first item of that, or is NONE.
    void ShowUnrelatedWindow(size_t oldBase);
    /// Completes the step for which the window has moved. If this window does not reach far enough,
    /// moves it further. `showedFreeSpace` tells whether the view has shown free space beside the
    /// items: new ones may have to fill it.
    void CompleteStep(const Vector2<int>& step, bool showedFreeSpace);
    /// Returns the first visible item, or else the first one that was laid out in the last window
    /// too. Empty if there is neither.
    std::optional<ItemGeometry::Anchor> FindAnchor() const;
    /// Returns the focused item if it was wholly in view, so that the layout has to keep it there.
    /// If the user types in the item, its text field is enough.
    std::optional<ItemGeometry::Anchor> FindFocusedItemInView();
    /// Lets the layout manager place the virtual children, and records their geometry. The caller
    /// then moves them to the scroll position.
    void LayOutWindow();
    /// Returns the measured size of the viewport. `geometry_` has the size of the last layout.
    Vector2<int> MeasuredViewport() const;
    /// Records where the virtual children were placed, and the scroll range.
    void RecordGeometry();
    void CalcScrollRange();
    /// Completes the pending scroll after LayOutMovedWindow. `wasPulled` tells whether the content
    /// was pulled beyond its end before that.
    void RunPendingScroll(bool wasPulled);
    /// Scrolls to the focused component if it got the focus before it was laid out, or moves an
    /// item to the centre.
    void ScrollAfterLayout();
    /// Loads so many further items at one end of the window at once, out of view. They stay until
    /// the window moves.
    void LoadMoreItems(size_t number, bool atEnd);
    /// Measures the window and lays it out at once, instead of in the next layout. If the window
    /// has moved, loads it first. The caller then moves the items to the scroll position.
    void LoadAndLayOut();
    /// Calls LoadAndLayOut. The item at `anchorPosition` stays where it is on the screen.
    void LayOutAgain(size_t anchorPosition) {
        LayOutAgain(geometry_.GetAnchor(anchorPosition, scrollPosition_));
    }
    /// Calls LoadAndLayOut, and brings the anchor to its place on the screen.
    void LayOutAgain(const std::optional<ItemGeometry::Anchor>& anchor);
    /// Called after LoadAndLayOut. Brings the anchor to its place on the screen, or as near to that
    /// as the scroll range allows.
    void ShowAnchor(const std::optional<ItemGeometry::Anchor>& anchor);

    // 3. Layout: releasing and keeping items. -----------------------------------------------------

    /// Releases the items that the last load has not asked for. Those in use become kept items.
    void ReleaseIrrelevantItems();
    /// Releases the items from position `from` up to, and without, `to`.
    void ReleaseItems(size_t from, size_t to);
    /// Removes the component from the children, and calls ReleaseComponent. If the component is the
    /// source of a drag and drop, that call waits for its end.
    void ReleaseItemComponent(Position2Component entry);
    /// Returns whether the user types in the item, a finger or a key is down on it, or the next
    /// layout scrolls to its focus. A touch that has become a drag and drop does not count. An item
    /// in use keeps its component. If the window leaves it behind, it stays a child, but out of
    /// view unless a long press is moving it.
    bool IsInUse(UIComponent& item);
    /// Returns whether a long press is moving the item to another place in the list.
    bool IsBeingReordered(const UIComponent& item) const;
    /// Keeps the items in use that the last load has not asked for. Call it before the others are
    /// released.
    void KeepItemsInUse();
    /// Releases the kept items that are no longer in use, or with `all` every kept item.
    void ReleaseKeptItems(bool all);
    /// Runs `layOut`, and then puts the items that a long press is moving back where they were.
    void KeepReorderedItemsInPlace(const std::function<void()>& layOut);
    /// Returns the child that is `part` or contains it, or null.
    UIComponent* FindItemAround(UIComponent* part) const;

    // Boundary lines. -----------------------------------------------------------------------------

    /// Stores a setting of the boundary lines. If it has changed and `isShown` is set, the next
    /// layout makes the lines anew.
    template <typename T>
    void ChangeBoundarySetting(T& setting, const T& value, bool isShown = true) {
        if (std::exchange(setting, value) != value && isShown) {
            ForceReload();
        }
    }
    /// Returns the boundary line with this index among the lines. During a layout, makes it if it
    /// is missing; at other times returns null then.
    UIComponent* GetBoundaryInstance(size_t index);
    void DeleteBoundaries();

    // Scrolling. ----------------------------------------------------------------------------------

    // The geometry, the scroll range and all scroll positions count in the reading direction: in a
    // mirrored row from the right.

    ScrollAxes GetScrollAxes() const {
        return {IsHorizontalScrollable(), IsVerticalScrollable(),
                IsLayoutRtl() && IsHorizontalScrollable()};
    }
    LayoutAxis GetMainAxis() const { return LayoutAxis(IsVerticalScrollable()); }
    /// Returns whether the container has no length. It still has items then, which nobody sees.
    bool IsCollapsed() const;
    /// Returns the vector, with 0 on an axis that does not scroll.
    Vector2<int> AlongScrollAxes(const Vector2<int>& vector) const {
        return GetScrollAxes().Of(vector);
    }
    /// Converts a distance on the screen to one in the reading direction, or back.
    Vector2<int> Mirror(const Vector2<int>& distance) const {
        return GetScrollAxes().Mirror(distance);
    }
    bool IsOverscrolled() const { return overscroll_ != Vector2<int>(); }
    /// Returns whether a finger drags the content, or has stopped it.
    bool IsHeld() const {
        return scroller_.IsDragging() || GetScrollState() == ScrollState::DRAGGING;
    }

    /// Returns whether at most `tolerance` pixels are left to the start of the data.
    bool IsViewAtStart(int tolerance = 0) const;
    /// Returns whether at most `tolerance` pixels are left to the end of the data.
    bool IsViewAtEnd(int tolerance = 0) const;

    /// Returns whether a finger that moves in this direction brings later items into view.
    bool LeadsForward(DragDirection direction) const;
    Vector2<int> ClampToRange(const Vector2<int>& position) const {
        return geometry_.Clamp(position);
    }
    /// Returns whether a scroll by `delta` leads out of the scroll range, so that the window has to
    /// move. With `unlessDataEnd`, returns false where the data end.
    bool IsUpdateRequired(const Vector2<int>& delta, bool unlessDataEnd) const;
    /// Returns the average length of the items in the window, or 0 without items.
    int GetAverageLength() const;
    int EstimateContentSize(LayoutAxis axis) const;
    /// Returns the scroll offset for the scroll bars: an estimate of the distance from the first
    /// item of the provider.
    Vector2<int> EstimateScroll() const;
    /// Returns the first item in view after a step to this scroll position. If the step leads past
    /// all loaded items, returns the nearest one, or NONE if the step may be too long for that.
    size_t FindItemAtStep(const Vector2<int>& position) const;
    /// Returns the item that has to be the origin item after a scroll by `delta` that leads out of
    /// the scroll range. This is an estimate unless the item is loaded.
    size_t CalcProbablyItemPos(const Vector2<int>& delta) const;
    /// Estimates which item lies at `offset` from the start of the origin item. Returns its
    /// position, and how far `offset` lies behind its start: INT_MIN or INT_MAX if it leads out of
    /// the data.
    std::pair<size_t, Vector2<int>> CalcProbablyItemPosWithOffset(const Vector2<int>& offset) const;

    // A scroll goes down three levels:
    // 1. MoveBy scrolls for the application, ApplyScrollerStep for the scroller, and
    //    HandleScrollUpdate for a finger. If the distance leads out of the window, they move the
    //    window, and the next layout completes the scroll: see PendingScroll.
    // 2. MoveComponentPortTo limits the position.
    // 3. SetComponentPortPosition moves the components. The "port" in these names is the viewport.

    /// To be called after a layout. At `position`, the view shows what it has shown before. So the
    /// listeners hear nothing, even if other items are loaded now and EstimateScroll has changed.
    void RestoreView(const Vector2<int>& position);
    /// Stores the scroll offset for the scroll bars, without telling the listeners.
    void StoreScrollOffset(const Vector2<int>& offset);
    /// Scrolls without an animation. If that needs another window, the next layout completes it.
    void MoveBy(const Vector2<int>& delta);
    /// Returns the distance of the view from the start of the origin item, or the one that it is to
    /// have after the next layout.
    Vector2<int> GetOffsetFromOrigin() const;
    void ApplyScrollerStep(const Vector2<int>& delta);
    /// Stores a step of a drag or fling for the next layout if it leads out of the window, or if an
    /// earlier step still waits. Returns whether it did. With `unlessDataEnd`, a step beyond the
    /// end of the data does not count as one that leads out of the window.
    bool DeferStep(const Vector2<int>& delta, bool unlessDataEnd);
    /// Says whether a scroll may go beyond an end of the data: never, or while a finger or a fling
    /// pulls the content there.
    enum class Overscroll { FORBIDDEN, IF_PULLED };
    /// Scrolls to `target`, or to the end of the scroll range if that comes first.
    void MoveComponentPortTo(const Vector2<int>& target, Overscroll overscroll);
    /// Sets the scroll position, and moves the components there.
    void SetComponentPortPosition(Vector2<int> target);
    /// Stores the new scroll offset, and tells the listeners if it has changed. Not called in the
    /// midst of a layout, because a listener may change the data or scroll.
    void TellScrollListeners(const Vector2<int>& offset);
    void UpdateBorderState();

    /// Starts the scroll to an item that has been laid out.
    void ScrollToItemPrivate(size_t position);
    /// Returns the item's rectangle. For the first and the last item, it includes the free space
    /// beside the item, as far as both fit into the view.
    RectT<int> GetRectWithFreeSpace(const UIComponent& item) const;
    /// Scrolls the focused component into view. `item` is the item that it is or lies in. See
    /// IsScrollingInWidenedWindow.
    void ScrollIntoView(UIComponent& focused, UIComponent& item);
    /// Cancels a scroll to an item; the view stays where it is.
    void CancelScrollToItem();
    /// Scrolls with an animation, as far as the scroll range allows.
    void SmoothScrollTo(const Vector2<int>& target);
    void Fling(const Vector2<int>& velocity);
    /// Returns how far the content moves when a finger drags the thumb of a scroll bar.
    Vector2<int> GetMoveByScrollBar(const DragInfo& info) const;
    /// Returns whether the application has started a scroll during the touch that ends now. The end
    /// of the touch does not change that scroll.
    bool HasHostStartedScroll() const {
        return scroller_.IsActive() || pendingScroll_.targetItem != NONE;
    }
    /// Starts a spring back if the content is pulled beyond its end. Returns whether it did.
    bool ApplyReboundEffect();
    /// Scrolls by the length of the view at most, or in central scroll mode by one item. Returns
    /// false at the end of the data.
    bool ScrollByViewport(bool isForward);
    /// Scrolls with an animation, through as many windows of items as it takes.
    void ScrollThroughWindows(const Vector2<int>& distance);
    void StopScroll() { scroller_.Interrupt(); }
    /// Stops the running scroll. If it leads to the focused component, the next layout moves the
    /// window to what is in view: StopScroll would do so at once, and release that component.
    void StopScrollWithoutLoading();
    /// Ends a scroll. If it has led to an item, releases the items that have left the window, and
    /// lays out the others again.
    void ResetScrollState();

    // Central scroll mode and the effects. --------------------------------------------------------

    // The indexes are virtual ones.

    /// Like GetItemIndexAtPosition, but `point` counts in the reading direction.
    size_t FindRestingItem(const Vector2<int>& point) const;
    /// Despite its name, takes any virtual child. Returns how far the view has to scroll until that
    /// child is in its centre.
    Vector2<int> GetClosestToCenterComponentDistance(size_t index) const;
    /// Scrolls the nearest item to the centre. Returns false outside central scroll mode, and
    /// without items.
    bool ScrollToCenterItem();
    /// Scrolls a virtual child to the centre.
    void BringToCenter(size_t index);
    /// Returns the item nearest to the centre of the view, or null without items. Unlike
    /// GetCenterItemIndex, also finds an item that may not rest there.
    const Position2Component* FindItemNearestToCenter() const;
    /// Returns the position of the item in the centre, or NONE outside central scroll mode.
    size_t GetCenterItemPosition() const;
    /// Loads more items before the window, until the view can show the anchor where it was on the
    /// screen. Requires that the item of the anchor is in the window. The caller has to place the
    /// components: see SetComponentPortPosition.
    void LoadItemsBefore(const ItemGeometry::Anchor& anchor);
    /// Called at the end of a layout. Scrolls to the centre the item for which `pendingScroll_`
    /// asks.
    void HandleCentralModeInLayout();
    /// Changes a fling so that it ends with an item in the centre. Does nothing as long as the
    /// items at the end of the fling are not loaded.
    void AmendCentralScrollFling();
    /// Places a virtual child on the screen, and applies the effects of its distance from the
    /// centre.
    void ShowOneItem(size_t index);
    /// Called with each scroll step. Makes the crown tick while it turns.
    void HandleRotationVibrationEffect(const Vector2<int>& delta);
    /// The part of HandleRotationVibrationEffect for central scroll mode.
    void HandleCentralScrollModeVibration();
    /// Updates the layer that fades the edges.
    void UpdateFadeLayer();

    UIBaseItemProvider* provider_ = nullptr;
    ItemWindow window_;
    ItemCache cache_;
    BoundarySupport boundary_;
    int hostCodeDepth_ = 0;  // how many calls of RunHostCode are under way

    // Loading the window.
    bool isUpdatingWindow_ = false;  // set from LoadWindow until AfterLayout
    /// During a load, where the item after the origin item begins. Empty until the layout manager
    /// asks for that item.
    std::optional<int> originItemEnd_;
    Vector2<uint32_t> specs_;  // arguments of the last OnMeasureContent

    // Changes of the data.
    ItemTransition itemTransition_{*this, cache_,
                                   [this](const auto& item) { ReleaseItemComponent(item); }};
    /// Reported changes that are not applied yet: ItemShift::Everything(), or changes that do not
    /// explain the present item count. If there are any, the next layout compares all items with
    /// the provider's data.
    std::vector<ItemShift> pendingChanges_;
    size_t countAfterPending_ = 0;  // the item count to which these changes lead
    /// Set while a change is applied. Static, because several containers may show the same data: if
    /// a listener changes the data again meanwhile, some of them have not got the first report yet.
    static bool isApplyingChanges_;
    /// Set when ReleaseFillItems has moved the start of the window. The next layout may then have
    /// to correct the scroll position.
    bool fillItemsReleased_ = false;

    PendingScroll pendingScroll_;
    ItemFocus itemFocus_{*this};

    // The window as it was last laid out.
    ItemGeometry geometry_;
    size_t laidOutBase_ = NONE;    // its first item; NONE without items and during the layout
    Vector2<int> scrollPosition_;  // distance of the view from the start of the window
    /// During a layout, how far the items have moved in it. The scroll listeners hear of that when
    /// the layout is complete. Otherwise empty.
    std::optional<Vector2<int>> scrollInLayout_;
    /// The scroll offset that the listeners know, if they have to hear of a new one although
    /// nothing in view moves. They get the new one as the old one too.
    std::optional<Vector2<int>> toldOffset_;
    int contentStartOffset_ = 0;
    int contentEndOffset_ = 0;

    // Drags and flings.
    bool scrollBarDrag_ = false;  // the finger drags the thumb of a scroll bar
    /// Set during a scroll that may move the window: a fling, or ScrollByViewport.
    bool scrollMayMoveWindow_ = false;
    /// During such a scroll, the scroller's position at its last step. The view moves by the
    /// difference between one step and the next.
    Vector2<int> lastScrollerPosition_;
    bool nestedScrolling_ = false;    // set while a nested scroll view scrolls the container
    bool isHighPerformance_ = false;  // see SetHiPerformance
    bool scrollsToFocus_ = false;     // the running scroll leads to the focused component
    std::function<void()> scrollFinishedCallback_;
    /// While scrollFinishedCallback_ runs, the item to which the scroll has led, or NONE if it has
    /// not led to an item. Otherwise empty.
    std::optional<size_t> finishedTarget_;

    // Central scroll mode and the effects.
    CentralFling centralFling_;
    size_t lastCenterItem_ = NONE;  // position of the item in the centre at the crown's last step
    Colors::RgbColor shaderColor_{0, 0, 0, 0};
    std::unique_ptr<ShapeElement> fadeShape_;
    std::unique_ptr<UIElementLayer> fadeLayer_;

    DragScroller scroller_{*this};
};

}  // namespace KIVO::QOR
