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
#include "qor/widget/data/item_geometry.h"
#include "qor/widget/data/item_transition.h"
#include "qor/widget/data/item_window.h"
#include "qor/widget/data/ui_base_item_provider.h"
#include "qor/widget/scroll/drag_scroller.h"

namespace KIVO::QOR {

class FocusKeeper;
class ShapeElement;

/// A scrolling container whose children are the items of a provider. Only a window of them exists:
/// the holder, on which the view is anchored, those that fill the viewport after it, and the extra
/// items on both sides. Its layout manager sees them, and the lines between them, as the virtual
/// children; only a directional one stops asking when the viewport is full.
///
/// A position counts in the provider's data; an index, among the items that have a component; a
/// virtual index, among those and the lines. A place is where one of them was laid out.
///
/// The container owns neither provider nor items, which may be destroyed in any order. Its scroll
/// values are an estimate for the scroll bars.
class UIBaseDataComponent : public UIComponentContainer,
                            public UIDataSetObserver,
                            public OnDestroyListener<UIComponent>,
                            public OnDestroyListener<UIBaseItemProvider> {
    QOR_TYPE(UIBaseDataComponent, UIComponentContainer)

public:
    /// In place of a position or an index.
    static constexpr size_t NONE = ItemWindow::NONE;

    UIBaseDataComponent();
    ~UIBaseDataComponent() override;
    std::string GetClassName() const override { return "UIBaseDataComponent"; }

    // The provider and its items. -----------------------------------------------------------------

    /// May be null. Gives all items back, and starts at the first.
    void SetProvider(UIBaseItemProvider* provider);
    UIBaseItemProvider* GetProvider() const { return provider_; }
    size_t GetTotalCount() const { return window_.GetCount(); }
    /// Despite its name, counts only the items that exist now. GetTotalCount counts those of the
    /// provider.
    size_t GetItemCount() const { return GetItems().size(); }
    /// The index counts the items that exist now, in the order of their positions.
    UIComponent* GetItemAt(size_t index) const;
    size_t GetItemPos(const UIComponent* component) const;
    size_t GetCachedComponentPosition(const UIComponent* component) const;
    /// Null for an item that does not exist now.
    UIComponent* GetCachedComponent(size_t position) const { return window_.Find(position); }
    /// The item's component, filled from the present data: the host may go on with what it shows.
    UIComponent* GetCachedComponentAt(size_t position);
    /// The position of the window's first item.
    size_t GetBaseItemPos() const { return window_.GetBase(); }
    /// The holder with which the window ends the data; NONE until that is known.
    size_t GetMaxBaseItemPos() const { return window_.GetLastHolder(); }
    /// How many items are built beyond the viewport, on each side.
    void SetExtraItemsNumber(uint32_t number);
    uint32_t GetExtraItemsNumber() const { return static_cast<uint32_t>(window_.GetExtraItems()); }
    /// The next layout builds the window anew, from the items that there are.
    void ForceReload();
    /// Gives all items back.
    void ClearItems();
    /// Turns the layout manager. Loads all items again, from the first on, also for the same value.
    void SetOrientation(int orientation);
    /// 0 without a layout manager.
    int GetOrientation() const;

    // OnChanged waits for the next layout. So does a range that comes while another is handled, or
    // during a layout, or that does not explain how many items there are now: it was told twice, or
    // after more had changed. Then it counts as OnChanged.
    void OnChanged() override;
    void OnItemRangeInserted(size_t start, size_t count) override {
        HandleRange({start, 0, count});
    }
    void OnItemRangeChanged(size_t start, size_t count) override {
        HandleRange({start, count, count});
    }
    void OnItemRangeRemoved(size_t start, size_t count) override { HandleRange({start, count, 0}); }
    void OnDestroy(const UIComponent* component) override;
    void OnDestroy(const UIBaseItemProvider* provider) override;

    // Boundary lines. -----------------------------------------------------------------------------

    /// Lines between the items; off at first. Only then header and footer count, which are on.
    void SetBoundarySwitch(bool on) { ChangeLines(boundary_.between, on); }
    void SetHeaderBoundarySwitch(bool on) { ChangeLines(boundary_.header, on); }
    void SetFooterBoundarySwitch(bool on) { ChangeLines(boundary_.footer, on); }
    bool GetBoundarySwitch() const { return boundary_.between; }
    bool GetHeaderBoundarySwitch() const { return boundary_.header; }
    bool GetFooterBoundarySwitch() const { return boundary_.footer; }
    /// Takes the place of colour and thickness. May be null, and may end first.
    void SetBoundary(Element* element) {
        ChangeLines(boundary_.custom, SharedDataPointer<Element>(element));
    }
    Element* GetBoundary() const { return boundary_.custom.Get(); }
    void SetBoundaryColor(const Colors::RgbColor& color) {
        ChangeLines(boundary_.color, color, !boundary_.custom);
    }
    void SetBoundaryThickness(uint32_t thickness) {
        ChangeLines(boundary_.thickness, thickness, !boundary_.custom);
    }
    const Colors::RgbColor& GetBoundaryColor() const { return boundary_.color; }
    uint32_t GetBoundaryThickness() const { return boundary_.thickness; }

    // Scrolling. ----------------------------------------------------------------------------------

    /// Glides until the item stands at the start, or in central scroll mode in the centre. A
    /// position beyond the end means the last.
    void ScrollToItem(size_t position);
    // Scrolling to a point estimates with the average length of the items. The point counts from
    // the first item.
    void ScrollToPoint(Vector2<int> point);
    void ScrollBy(int dx, int dy) override;
    void ScrollTo(int x, int y) override;
    void ScrollByFocusChange() override;
    void CompletePendingFocus() override;
    RectT<int> GetViewport(const UIComponent& child) const override;
    Vector2<int> GetRemainingScroll() const override;
    /// In central scroll mode, the item with the focus comes to the centre if it fits.
    void ScrollAtOnce(const Vector2<int>& by) override;
    bool ScrollBackToEdited(UIComponent& child) override;
    bool IsHorizontalScrollable() const;
    bool IsVerticalScrollable() const;
    int GetScrollContentWidth() const override { return EstimateContentSize(X_AXIS); }
    int GetScrollContentHeight() const override { return EstimateContentSize(Y_AXIS); }
    int GetScrollContentShowWidth() const override { return GetContentWidth(); }
    int GetScrollContentShowHeight() const override { return GetContentHeight(); }

    /// Whether the content can be pulled beyond its ends, and springs back.
    void SetReboundEffect(bool on) { scroller_.settings.reboundEffect = on; }
    bool GetReboundEffect() const { return scroller_.settings.reboundEffect; }
    void SetOverscrollParams(const OverscrollParams& params) {
        scroller_.settings.overscrollParams = params;
    }
    const OverscrollParams& GetOverscrollParams() const {
        return scroller_.settings.overscrollParams;
    }
    /// Empty space before the first item and after the last, from the next layout on.
    void SetContentStartOffset(int offset) { contentStartOffset_ = offset; }
    void SetContentEndOffset(int offset) { contentEndOffset_ = offset; }
    int GetContentStartOffset() const { return contentStartOffset_; }
    int GetContentEndOffset() const { return contentEndOffset_; }
    void SetOnScrollFinishedCallback(std::function<void()> callback) {
        scrollFinishedCallback_ = std::move(callback);
    }
    /// Despite its name, only stores the value, and writes each change of it to the log.
    void SetHiPerformance(bool on);

    // The centre, and the fade of the edges. ------------------------------------------------------

    /// The next layout brings the item that is nearest to the centre there, or closes the gap that
    /// the mode has left at an end.
    void SetCentralScrollMode(bool central) override;
    /// The virtual index of the item that may snap and is nearest to a point of the viewport. 0
    /// when there is none, NONE without a provider.
    size_t GetItemIndexAtPosition(const Vector2<int>& point) const;
    size_t GetCenterItemIndex() const {
        return GetItemIndexAtPosition(geometry_.GetHalfViewport());
    }
    UIComponent* GetCenterItemComponent() { return GetVirtualChildAt(GetCenterItemIndex()); }
    /// Transparent at first.
    void SetShaderColor(const Colors::RgbColor& color);
    const Colors::RgbColor& GetShaderColor() const { return shaderColor_; }

    // As a container. -----------------------------------------------------------------------------

    using UIComponentContainer::AddComponent;
    /// For items and lines. False for a component that is in a scene or has a parent.
    bool AddComponent(UIComponent* child, int index, UILayoutConfig* config) override;
    size_t GetVirtualChildCount() const override;
    /// Adds it as a child; during the measuring of a new window it also builds it.
    UIComponent* GetVirtualChildAt(size_t index) override;
    void SetLayoutManager(UILayoutManager* manager) override;
    /// Animates insertions and removals of the data, and nothing that scrolling does.
    void SetComponentTransition(IComponentTransition* transition) override;
    IComponentTransition* GetComponentTransition() const override;
    UIComponent* FindFocusableComponent(UIComponent* focused, FocusSide side) override;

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
    bool FollowsWheel(DragDirection direction) const override;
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
    /// The only ways in and out for items. Each that was taken is given back once, unless it ends
    /// first. A subclass that replaces them calls SetProvider(nullptr) in its destructor.
    virtual UIComponent* TakeComponent(size_t position);
    virtual UIComponent* TakeChangedComponent(size_t position, UIComponent* old);
    virtual void ReleaseComponent(size_t position, UIComponent* component);

    /// An item has come, or has got another position.
    virtual void OnItemPositionChanged(UIComponent& /*item*/, size_t /*position*/) {}

    /// Called when the provider has reported a change, before the items follow it.
    virtual void OnDataReported() {}
    /// Where an item is that had this position, and this id, before the data changed. NONE when it
    /// has gone.
    using GetNewPosition = std::function<size_t(size_t position, size_t id)>;
    /// Called when items have moved: a subclass updates the positions that it has stored.
    virtual void UpdateStoredPositions(const GetNewPosition& /*whereTo*/) {}
    /// NONE for no position.
    size_t GetIdAt(size_t position) const;

    // The data as they are now. -------------------------------------------------------------------

    /// Whether the items show older data, until the next layout. The host may not have reported the
    /// change yet.
    bool HasStaleItems() const;
    /// Whether the next layout may move the window.
    bool IsReloadPending() const { return reloadPending_; }
    /// NONE when the item has gone from there.
    size_t GetPresentPosition(size_t position, size_t id) const;
    size_t GetPresentPosition(const UIComponent* item) const;

    bool IsRunningHostCode() const { return hostCodeDepth_ > 0; }
    /// The next measuring begins with a change of all the data.
    void RequestChangePass();
    size_t GetVirtualIndexOf(const UIComponent* component);
    /// Where items overlap, the later ones are to be on top, as touches expect.
    void SortLayers();

    using Position2Component = ItemWindow::Position2Component;
    /// In the order of their positions.
    const std::vector<Position2Component>& GetItems() const { return window_.GetItems(); }

private:
    /// What the next layout does with the view, in this order.
    struct Destination {
        std::optional<Vector2<int>> step;    // the view moves on, as in a drag or a fling
        std::optional<Vector2<int>> offset;  // the view moves so far from the holder's corner
        size_t item = NONE;                  // the view glides to this item, until it has arrived
        struct {
            size_t item = NONE;  // a key leads on from this item, once its neighbour is there
            FocusSide side = FOCUS_NEXT;
        } key;
        bool showsFocus = false;  // what has the focus comes into view
        size_t centre = NONE;     // this item comes to the centre, in central scroll mode
        bool recenters = false;   // the nearest item does, if none was chosen

        /// Whether the view leaves its place for one that was asked for.
        bool HasRequestedPosition() const { return offset || item != NONE; }
    };

    /// Runs `call`, which may reach the host. Meanwhile GetVirtualChildAt neither builds items nor
    /// adds them as children, and reports of the provider wait for the next layout.
    template <typename Call>
    void RunHostCode(const Call& call) {
        ++hostCodeDepth_;
        call();
        --hostCodeDepth_;
    }
    /// Whether it is changing or laying out, so that a notification has to wait.
    bool IsBusy() const { return handlesChange_ || !idle_ || IsRunningHostCode(); }

    // The window and the cache. -------------------------------------------------------------------

    /// With `force`, what the window holds is loaded again also at the same place. Returns whether
    /// it acted.
    bool UpdateHolder(size_t target, bool force);
    bool IsLoading() const { return window_.IsLoading() && !IsRunningHostCode(); }
    void UpdateTotalCount();
    void ResetItems();
    /// For the n-th place of the window, during a load.
    UIComponent* GetProviderItem(size_t n);
    UIComponent* GetItemComponent(size_t position);
    /// Stores and watches it, and makes it a child. Null when a callback has taken it away again.
    UIComponent* AdoptItem(size_t position, UIComponent& item);
    UIComponent* ShowAsChild(UIComponent* component);
    /// Gives back the items from position `from` up to, and without, `to`.
    void ReleaseItems(size_t from, size_t to);
    void ReleaseItemComponent(Position2Component entry);
    void ReleaseIrrelevantItems();
    /// Returns the part of `item` that an arrow reaches before `target`, or else `target` itself.
    UIComponent* FindFirstOnWay(UIComponent& focused, UIComponent& item, UIComponent& target,
                                FocusSide side);
    /// What Tab comes to in an item, one after the other. The present place is among them, also
    /// when it is switched off.
    static std::vector<UIComponent*> GetTabOrder(UIComponent& item, FocusSide side,
                                                 UIComponent* present = nullptr);
    /// Where the next items lie, or the previous ones, for FOCUS_NEXT or FOCUS_PREVIOUS.
    FocusSide GetSideInOrder(FocusSide side) const;
    /// The first that a key comes to from the list itself. Where nothing in view takes the focus,
    /// an arrow shows what lies further on, and the list keeps it.
    UIComponent* FindFocusInView(FocusSide side);
    /// Scrolls a view on, in central scroll mode an item. False at the end.
    bool ScrollByViewport(bool isForward);
    /// Returns the item nearest to the centre of the view, or null without items.
    const Position2Component* FindCentreItem() const;
    /// Returns the component of the last item that gets the focus when a key leads into the list
    /// backwards. Returns the list itself until the next layout has built that item.
    UIComponent* FindFocusFromBehind();
    /// For an item as it was before the changes. None stand for a change of all the data.
    void RecoverFocus(const FocusKeeper& keeper, const Position2Component& item,
                      const std::vector<ItemShift>& changes);
    /// Whether a search that sets out from the item may have others brought. Who only asks where
    /// the order leads, from a field elsewhere, would have it bring thousands.
    bool CanLoadMoreForFocus(UIComponent& item);
    /// Whether the item with the focus is still there when the window has moved by so many items.
    /// As long as it is, a field in one item finds that in another.
    bool KeepsFocusInWindow(int64_t shift) const;
    UIComponent* FindNearestComponent(UIComponent* focused, FocusSide side, bool mayLoad);
    /// Scrolls to an item, unless that with the focus would leave the view. Returns whether so.
    bool ShowBeside(UIComponent& focusedItem, UIComponent& item);

    /// With `shows`, a setting that changes has the lines made anew.
    template <typename T>
    void ChangeLines(T& setting, const T& value, bool shows = true) {
        if (std::exchange(setting, value) != value && shows) {
            ForceReload();
        }
    }
    UIComponent* GetBoundaryInstance(size_t index);
    void DeleteBoundaries();

    // Items in use. -------------------------------------------------------------------------------

    /// Whether the user types in the item, a finger or a key is down on it, or the next layout
    /// scrolls to its focus. A touch that has become a drag and drop does not count. An item in use
    /// keeps its component. If the window leaves it behind, it stays a child, but out of view
    /// unless a long press is moving it.
    bool IsInUse(UIComponent& item) const;
    /// Whether a long press is moving the item to another place in the list.
    bool IsBeingReordered(const UIComponent& item) const;
    /// Keeps the items in use that the last load has not asked for. Call it before the others are
    /// released.
    void KeepItemsInUse();
    /// Releases the kept items that are no longer in use, or with `all` every kept item.
    void ReleaseKeptItems(bool all);
    /// Moves the window back to a kept item. Returns false for any other child.
    bool ScrollBackToKeptItem(UIComponent& child);
    /// Gives the kept items, those in use, and the one that has or has lost the focus their new
    /// positions. Releases the kept items that are no longer among the data.
    void UpdateKeptPositions(const GetNewPosition& getNewPosition);
    /// Runs `layOut`, and then puts the items that a long press is moving back where they were.
    void KeepReorderedItemsInPlace(const std::function<void()>& layOut);
    /// The child in which it lies. Null for what lies elsewhere.
    UIComponent* FindItemAround(UIComponent* part) const;

    // Notifications. ------------------------------------------------------------------------------

    /// Asks the provider for its count; never negative.
    size_t CountItems() const;
    /// The place of an item: the old one, or else the nearest with its id.
    size_t FindItem(size_t position, size_t id) const;
    /// Returns false if the provider's ids are just the positions.
    bool HasIds() const;
    /// Returns whether the ids of the items agree with a reported change. They do not if the report
    /// is an old one, and a later change is not reported yet.
    bool DoIdsMatch(const ItemShift& shift) const;
    void RunChangePass();
    void HandleRange(const ItemShift& shift);
    /// Makes the changes, unless a listener tells of another before.
    void HandleChange(const std::vector<ItemShift>& changes);
    void ReleaseFillItems();
    void RestoreStateBeforeScrolling();
    /// Asks again for the items from position `from` up to, and without, `to`.
    void DataChanged(size_t from, size_t to);
    void ChangeItemComponent(size_t position, std::vector<const UIComponent*>& settled);
    /// The item from which a key is to lead on is there now, or has left this gap.
    void FollowPendingFocus(size_t now, size_t gap);
    /// Inserts and removes. The view stays with the first item in sight that is left.
    void ShiftItems(const ItemShift& shift);
    void RemoveItems(const ItemShift& shift);

    // Measuring and layout. -----------------------------------------------------------------------

    void LoadWindow();
    /// Moves the holder by one, when that brings a position nearer into range. Returns whether so.
    bool MoveWindowToward(const Vector2<int>& position);
    bool OnViewPortFilled(size_t measured);
    /// Measures them by the last specifications.
    void MeasureItems();
    /// Returns the size that the last measuring allowed along the main axis, in pixels. Without a
    /// limit it is at least half the screen, and at least the container's minimum.
    int GetAvailableSize() const;
    /// Lays out the virtual children and notes their geometry, without placing them.
    void LayOutWindow();
    /// Calls LayOutWindow outside a pass, after measuring. The item at `anchorPosition` keeps its
    /// place on the screen.
    void LayOutAgain(bool load, size_t anchorPosition);
    void LayOutMovedWindow();
    /// For a viewport of another size.
    void ReloadForViewport();
    Vector2<int> MeasuredViewport() const;
    /// Whether the focus is on an item in view, which a new size may push out. The cursor of one
    /// that is typed in is followed anyway.
    bool KeepsFocusInView() const;
    void FinishReload();
    /// Scrolls to the component that got the focus before its place was known, or centres an item.
    /// Call it only once no key searches for its next item any more: a scroll would end the search.
    void ScrollAfterLayout();
    void UpdateMetaData();
    void CalcScrollRange();

    // Scrolling. Geometry, range and positions count in the direction of reading. -----------------

    ScrollAxes GetScrollAxes() const {
        return {IsHorizontalScrollable(), IsVerticalScrollable(),
                IsLayoutRtl() && IsHorizontalScrollable()};
    }
    LayoutAxis GetMainAxis() const { return LayoutAxis(IsVerticalScrollable()); }
    Vector2<int> AlongScrollAxes(const Vector2<int>& vector) const {
        return GetScrollAxes().Of(vector);
    }
    Vector2<int> Mirror(const Vector2<int>& distance) const {
        return GetScrollAxes().Mirror(distance);
    }
    bool IsOverscrolled() const { return overscroll_ != Vector2<int>(); }
    bool IsAtStart(int tolerance = 0) const;
    bool IsAtEnd(int tolerance = 0) const;
    /// Whether a drag leads to later items.
    bool LeadsForward(DragDirection direction) const;
    Vector2<int> ClampToRange(const Vector2<int>& position) const {
        return geometry_.Clamp(position);
    }
    /// Returns how many pixels a scroll position lies before the first item (negative) or after the
    /// last. 0 while the window does not reach that end of the data.
    Vector2<int> GetDistanceBeyondData(const Vector2<int>& position) const;
    bool IsUpdateRequired(const Vector2<int>& delta, bool respectBorders) const;
    int GetAverageLength() const;
    int EstimateContentSize(LayoutAxis axis) const;
    size_t CalcProbablyItemPos(const Vector2<int>& delta) const;
    size_t CalcProbablyItemPosWithOffset(Vector2<int>& offset) const;

    void SetComponentPortPosition(Vector2<int> target);
    void MoveComponentPortTo(const Vector2<int>& target, bool forbidOverscroll);
    void OverscrollTo(const Vector2<int>& target);
    Vector2<int> EstimateScroll() const;
    Vector2<int> GetOffsetFromHolder() const;
    /// Returns whether a step of a drag or fling has to wait for a new window.
    bool DeferStep(const Vector2<int>& delta, bool respectBorders);
    void MoveBy(const Vector2<int>& delta);
    void ApplyScrollerStep(const Vector2<int>& delta);
    void UpdateBorderState();
    void ScrollToItemPrivate(size_t position);
    /// Cancels a scroll to an item; the view stays where it is.
    void CancelScrollToItem();
    void SmoothScrollTo(const Vector2<int>& target);
    /// Scroll positions count from another item now. A fling needs only its steps.
    void ShiftScroller(const Vector2<int>& distance);
    void Fling(const Vector2<int>& velocity);
    /// Whether a command has come during the touch that ends now. It has the last word.
    bool HasHostStartedScroll() const { return scroller_.IsActive() || destination_.item != NONE; }
    /// Whether a spring back starts.
    bool ApplyReboundEffect();
    void StopScroll() { scroller_.Interrupt(); }
    void ResetScrollState();

    // Central scroll mode and the effects. --------------------------------------------------------

    Vector2<int> GetClosestToCenterComponentDistance(size_t index) const;
    /// False outside central scroll mode, where any place will do.
    bool ScrollToCenterItem();
    void CenterItem(size_t index);
    /// The position of the item in the centre, in central scroll mode; else NONE.
    size_t GetCentrePosition() const;
    /// Moves the window until the anchor can be where it was. Its item exists.
    void LoadItemsBefore(const ItemGeometry::Anchor& anchor);
    void HandleCentralModeInLayout();
    void AmendCentralScrollFling();
    Vector2<int> AmendScrollToPosition(const Vector2<int>& position) const;
    void ShowOneItem(size_t index);
    void HandleRotationVibrationEffect(const Vector2<int>& delta);
    void HandleCentralScrollModeVibration();
    void UpdateShadowLayer();

    UIBaseItemProvider* provider_ = nullptr;
    ItemWindow window_;
    BoundarySupport boundary_;
    int hostCodeDepth_ = 0;

    // The load pass.
    bool reloadPending_ = false;
    bool idle_ = true;  // false from the measuring of a new window until after its layout
    std::optional<int> holderEnd_;  // of the holder and its line
    Vector2<uint32_t> specs_;

    // Changes of the data.
    ItemTransition itemTransition_{*this, window_,
                                   [this](const auto& item) { ReleaseItemComponent(item); }};
    bool changePassPending_ = false;
    std::vector<ItemShift>
        reportedChanges_;       // reported changes that do not yet add up to the item count
    size_t reportedCount_ = 0;  // the count that they add up to
    /// Shared by all containers: those that show the same data would hear of nested changes in the
    /// wrong order.
    static bool handlesChange_;
    /// Set when ReleaseFillItems has dropped items. The next layout may then have to correct the
    /// scroll position.
    bool fillItemsReleased_ = false;

    Destination destination_;

    // The window as it was last laid out.
    ItemGeometry geometry_;
    size_t laidOutBase_ = NONE;
    Vector2<int> scrollPosition_;
    int contentStartOffset_ = 0;
    int contentEndOffset_ = 0;

    // Drags and flings.
    bool scrollBarDrag_ = false;
    /// The running scroll moves the window as it goes: a fling, or ScrollByViewport.
    bool scrollsAcrossWindows_ = false;
    bool nestedScrolling_ = false;
    bool isHighPerformance_ = false;
    Vector2<int> lastScrollerPosition_;
    bool scrollsToFocus_ = false;
    std::function<void()> scrollFinishedCallback_;

    // Central scroll mode and the effects.
    Vector2<int> centralFlingStart_;
    Vector2<int> flingEnd_;
    std::optional<int> centralGap_;  // by which the fling's end is pulled back onto an item
    size_t lastCenterItem_ = NONE;
    Colors::RgbColor shaderColor_{0, 0, 0, 0};
    std::unique_ptr<ShapeElement> fadeShape_;
    std::unique_ptr<UIElementLayer> fadeLayer_;

    DragScroller scroller_{*this};
};

}  // namespace KIVO::QOR
