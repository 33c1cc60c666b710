#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "qor/accessibility/barrierfree_delegate.h"
#include "qor/component/layout_axis.h"
#include "qor/event/unified_non_touch_scroller.h"
#include "qor/gesture/velocity_detector.h"
#include "qor/layout/ui_stack_layout.h"
#include "qor/scroll/overscroll_params.h"
#include "qor/widget/pager/ui_page_slider_provider.h"

namespace KIVO::QOR {

class UIDirectionalLayout;

/// Shows one page of a provider at a time. Drags, the wheel, the crown, keys and SetCurrentItem
/// turn to other pages.
///
/// - Item: a page of the provider, and also its position there.
/// - Window: the pages that exist now. These are the current one, and some on both sides.
/// - Slot: the place of a page in the window. Slot 0 is the first.
/// - Holder: the slider's first child, a directional layout. It moves as a whole.
/// - Container: a child of the holder. Child i contains the page of slot i.
/// - To settle: to move the holder by a spring until the current page fills the slider.
///
/// A turn to another page has these steps:
/// 1. ScrollUpdate moves the holder with the drag. When the drag ends, ScrollEnd chooses the page.
///    SetCurrentItem begins with step 2.
/// 2. TurnToPage makes the page the current one, and moves the window: pages that leave it are
///    removed, and new ones are created in their containers.
/// 3. ScrollSmooth starts to settle. ScrollTool then calls OnSettleMoved with each frame, and
///    FinishSettle at the end.
///
/// The creator of the slider adds the holder and the containers before it sets the provider or a
/// larger page limit. A slot without a container stays empty.
class UIPageSlider : public UIStackLayout,
                     public UIDataSetObserver,
                     public OnDestroyListener<UIComponent> {
    QOR_TYPE(UIPageSlider, UIStackLayout)

public:
    static constexpr size_t NO_ITEM = SIZE_MAX;
    static constexpr int DEFAULT_SWITCH_TIME = 600;  // milliseconds
    enum Orientation : unsigned { HORIZONTAL = 0, VERTICAL = 1 };
    enum PageScrollState : int { IDLE = 0, DRAGGING = 1, SETTLING = 2 };

    class UIPageChangeListener {
    public:
        virtual ~UIPageChangeListener() = default;
        /// Called when the pages have moved. The offsets tell how far the slider has moved from the
        /// page at `position`: as a share of a page, and in pixels, which have a sign. After
        /// SetCurrentItem without animation, `position` is already the new page, but the share is
        /// 1: callers may rely on that.
        virtual void OnPageScrolled(size_t /*position*/, float /*positionOffset*/,
                                    int /*positionOffsetPixels*/) {}
        virtual void OnPageScrollStateChanged(int /*state*/) {}
        virtual void OnPageSelected(size_t /*position*/) {}
    };

    class PageChangeListeners : public UIObservable<UIPageChangeListener> {
    public:
        void NotifyPageScrolled(size_t position, float offset, int pixels) {
            NotifyObservers(&UIPageChangeListener::OnPageScrolled, position, offset, pixels);
        }
        void NotifyPageScrollStateChanged(int state) {
            NotifyObservers(&UIPageChangeListener::OnPageScrollStateChanged, state);
        }
        void NotifyPageSelected(size_t position) {
            NotifyObservers(&UIPageChangeListener::OnPageSelected, position);
        }
    };

    UIPageSlider();
    /// Lets the provider remove the pages.
    ~UIPageSlider() override;

    std::string GetClassName() const override { return "UIPageSlider"; }
    /// Leaves out the properties that only a stack layout has.
    void ApplyStyle(std::shared_ptr<UIStyles::UIStyle> style) override;
    const SelfReference<UIPageSlider>& GetSelfReference() const { return sliderSelf_; }
    PageChangeListeners& GetPageChangeListeners() { return listeners_; }

    // The pages. ----------------------------------------------------------------------------------

    /// Shows the first page of the provider, which may be null. The caller keeps ownership. If a
    /// function of a provider calls this, the new pages are created in a later task.
    void SetProvider(UIPageSliderProvider* provider);
    UIPageSliderProvider* GetProvider() const { return provider_.Get(); }
    /// Returns the number of pages that the provider reported last.
    size_t GetItemCount() const { return itemCount_; }
    /// Creates all pages of the window again. The current position stays the same. If it no longer
    /// exists, the last page is shown, or in circular mode the position modulo the number of pages.
    void ReloadData();
    /// Called when the data of the provider has changed. If a function of the provider calls this,
    /// the change is handled in a later task.
    void OnChanged() override;

    /// Turns to the page at `position`, with an animation if `smooth` is true. If there is no such
    /// page, only writes to the log.
    void SetCurrentItem(size_t position, bool smooth);
    /// Returns the position of the current page. If there are no pages, returns NO_ITEM, or in
    /// circular mode an arbitrary number.
    size_t GetCurrentItem() const { return Wrap(baseItem_ + currentSlot_); }
    /// Returns the position `step` pages after the current one. It wraps around in circular mode.
    /// Otherwise it stops at the first and last page, and the function writes to the log.
    size_t GetNextItem(int step) const;
    /// Returns the container of the current page, or null.
    UIComponentContainer* GetCurrentContainer() const { return GetContainer(currentSlot_); }
    int GetPageScrollState() const { return state_; }

    // Settings. -----------------------------------------------------------------------------------

    void SetOrientation(unsigned orientation);
    unsigned GetOrientation() const { return orientation_; }
    /// Sets how many pages are kept on each side of the current one. The maximum is PART_LIMIT,
    /// which guards the memory. If the limit is 0, or negative as a signed number, only writes to
    /// the log.
    void SetOffscreenPageLimit(size_t limit);
    size_t GetOffscreenPageLimit() const { return limit_; }
    /// Despite its name, does not change how long a turn takes, which depends on the spring. Only
    /// stores the time, and DEFAULT_SWITCH_TIME in place of values below 1.
    void SetPageSwitchTime(int ms);
    int GetPageSwitchTime() const { return switchTime_; }
    /// Sets the gap between two pages, in pixels.
    void SetPageMargin(int margin);
    int GetPageMargin() const { return pageMargin_; }
    /// Sets whether fingers, the wheel and the crown can move the pages. False also ends a running
    /// drag, and the current page settles.
    void SetSlidingEnabled(bool enabled);
    bool IsSlidingEnabled() const { return slidingEnabled_; }
    /// Sets whether the first page follows the last.
    void SetCircularModeEnabled(bool enabled);
    bool IsCircularModeEnabled() const { return circular_; }
    /// Sets whether the first and the last page can be dragged beyond their end position. They
    /// spring back. True switches the circular mode off.
    void SetReboundEffect(bool enabled);
    bool GetReboundEffect() const { return rebound_; }
    void SetOverscrollParams(const OverscrollParams& params) { overscrollParams_ = params; }
    const OverscrollParams& GetOverscrollParams() const { return overscrollParams_; }

    // Dragging by finger, wheel and crown. --------------------------------------------------------

    /// Returns whether the pages can be dragged in this direction. The first and the last page can
    /// be dragged outwards only with the rebound effect or in circular mode.
    bool ShouldAcceptCurrentGesture(DragDirection direction) const override {
        return (slidingEnabled_ && rebound_) || CanBeScrolledByWheel(direction);
    }
    /// Returns whether sliding is enabled and the current page is not the last in this direction.
    bool CanBeScrolledByWheel(DragDirection direction) const override;
    bool ShouldAcceptNonTouchScroll(const MultimodalEventImpl& event, float dx, float dy) const;
    void HandleScrollStart(const DragInfo& info) override;
    void HandleScrollUpdate(const DragInfo& info) override;
    void HandleScrollEnd(const DragInfo& info) override;
    void HandleScrollCancel(const DragInfo& info) override;
    bool OnNonTouchScrollStart(const MultimodalEventImpl& event) override;
    bool OnNonTouchScrollUpdate(const MultimodalEventImpl& event, float dx, float dy) override;
    bool OnNonTouchScrollEnd() override;
    /// Moves the pages with a drag. `position` is the coordinate on the main axis to which the drag
    /// has come.
    void ScrollUpdate(int position);
    /// Settles on the next page if `direction` is 1, on the previous one if it is -1, and on the
    /// current one if it is 0.
    void ScrollEnd(int direction, int velocity);
    /// Returns the velocity of the drag along the main axis, in pixels per second.
    int GetVelocity() const { return MainAxis().Of(velocityDetector_.GetFlingVelocity()); }
    /// Returns whether a page is settling and still more than a few vp from its place.
    bool IsTooUnsettledToTap() const override;
    void OnScrollerFinished() override;

    // As a container. -----------------------------------------------------------------------------

    void AfterAddToScene(UISceneManager* manager) override;
    /// Ends a running settle: the current page is in its place at once.
    void RemoveFromScene() override;
    void OnMeasureContent(uint32_t widthSpec, uint32_t heightSpec) override;
    using UIStackLayout::OnLayout;
    void OnLayout(const RectT<int>& rect) override;
    void OnSizeChanged(int newWidth, int newHeight, int oldWidth, int oldHeight) override;
    void OnRtlPropertiesChanged(int direction) override;
    /// Appends the components of the current page only, so that the focus enters the slider there.
    /// If `current` is in the slider, appends those of other pages too.
    void GetFocusableList(std::vector<UIComponent*>& list, UIComponent* current) override;
    /// Finds the component to which an arrow key leads. The search begins on the page of `focused`,
    /// goes on with the pages on that side one by one, and ends outside the slider. Arrows across
    /// the main axis never lead to another page.
    UIComponent* FindFocusableComponent(UIComponent* focused, FocusSide side) override;
    /// Also turns to the page that contains `focused`.
    void RequestChildFocus(UIComponent& child, UIComponent* focused) override;
    void OnDestroy(const UIComponent* component) override;

    void InitBarrierfreeEventImpl(BarrierfreeEvent& event) override;
    void InitBarrierfreeNodeInfoImpl(BarrierfreeNodeInfo& info) override;
    bool PerformBarrierfreeActionImpl(BarrierfreeAction& action) override;

private:
    class ScrollTool;

    /// The page of a slot.
    struct ItemInfo {
        uint64_t object = 0;        // the provider's number for the page
        size_t position = NO_ITEM;  // NO_ITEM for an empty slot
        uint64_t build = 0;         // identifies the InstantiateItem call while it runs; then 0
    };

    /// Decides when the watch ticks (vibrates) while the crown turns pages.
    struct CrownState {
        bool rotating = false;
        bool armed = true;    // the next drag by more than half a page ticks
        bool ticked = false;  // such a drag has ticked in the present rotation
        bool dragEnded = false;
        size_t targetItem = NO_ITEM;  // the page that would be shown if the drag ended now
    };

    LayoutAxis MainAxis() const { return LayoutAxis(orientation_ == VERTICAL); }
    /// Returns whether later pages lie to the left.
    bool IsMirrored() const { return orientation_ == HORIZONTAL && IsLayoutRtl(); }
    /// Returns the distance from one page to the next, in pixels.
    int GetPageSize() const { return SaturatingAdd(pageLength_, pageMargin_); }

    // The holder. ---------------------------------------------------------------------------------

    void InitComponentHolder();
    /// Returns the holder. If there is none yet, InitComponentHolder takes the first child. If that
    /// is not a directional layout, writes to the log and returns null.
    UIDirectionalLayout* RequireHolder();
    void UpdateLayoutConfig();
    UIComponentContainer* GetContainer(size_t slot) const;
    int GetSlotOffset(size_t slot) const;
    /// Returns the offset of the holder at which the slot fills the slider.
    int GetRestOffset(size_t slot) const { return SaturatedInt(-int64_t{GetSlotOffset(slot)}); }
    /// Places each container at the offset of its slot.
    void UpdateContainerPosition();
    void MoveHolder(int offset);

    // The window. ---------------------------------------------------------------------------------

    /// Observes the data of this provider instead of the one before. Null only ends the
    /// observation.
    void Observe(UIPageSliderProvider* provider);
    size_t Wrap(size_t item) const {
        return circular_ && itemCount_ > 0 ? item % itemCount_ : item;
    }
    size_t GetCurrentItemOrFirst() const;
    /// Returns the slot whose container contains the component, or the number of slots if none
    /// does.
    size_t FindSlotOf(UIComponent& component) const;
    /// If a function of the provider is running, returns true and calls OnChanged in a later task.
    /// A page may be incomplete until then.
    bool DeferWhileProviderRuns();
    /// Does what ReloadData does. A running drag or settle goes on if the current page stays the
    /// same.
    void ReloadDuringMovement();
    /// Also asks the provider for the number of pages, but not in circular mode: callers may rely
    /// on that.
    void UpdateSlotCount();
    /// Makes `item` the current page, and places the window around it. Creates and removes no page.
    void UpdateBaseItemIndex(size_t item);
    /// Lets the provider create the page of the slot, if the slot is empty.
    void FillContainer(size_t slot);
    /// Lets the provider remove the page of the slot.
    void FreeContainer(size_t slot);
    void FillContainers();
    void FreeContainers();
    /// Removes all pages, and creates those of a new window around `item`.
    void RebuildWindow(size_t item);
    /// Makes `item` the current page, moves the window there, and notifies the listeners. The pages
    /// that stay in the window are kept. `step` is the distance from the current page, in pages. In
    /// circular mode its sign decides which way round to go.
    void TurnToPage(size_t item, int64_t step);
    /// Moves the focus from a page that has left the view to the current one. If the first
    /// component there that can take it is an editable text, nothing gets the focus: the user has
    /// not chosen that text for typing.
    void MoveFocusToCurrentPage();
    /// Cancels the requests for the focus that wait for a layout, on all pages except the current
    /// one. They would turn the slider back to their page. Returns whether there were any.
    bool CancelPendingFocusOfOtherPages();
    /// Returns the first component of the current page that can take the focus and is in view
    /// without a scroll. Null if there is none.
    UIComponent* FindFirstFocusable();
    /// Finds the component to which an arrow key along the main axis leads. Searches the page of
    /// `focused`, which is in `ownSlot`, and then the pages on that side. Returns null if it finds
    /// nothing, and for an arrow across the main axis.
    UIComponent* FindOnPages(UIComponent& focused, FocusSide side, size_t ownSlot);
    /// Returns the distance from the current page to `item`, in pages; negative if `item` lies
    /// before it. In circular mode it is the shorter way round.
    int64_t GetStepTo(size_t item) const;
    /// Called when the window has moved by `shift` pages. Keeps the pages that are still in it, and
    /// replaces the others.
    void ShiftWindow(int64_t shift);
    /// Lets the provider create the page of an empty slot. Called between StartUpdate and
    /// FinishUpdate of the provider.
    void BuildPage(size_t slot, UIPageSliderProvider& provider, UIComponentContainer& container);
    void GiveDelegateToDescendants(UIComponentContainer& container);

    // Moving. -------------------------------------------------------------------------------------

    /// Shows the slot at once. A running settle ends with the next frame.
    void JumpToSlot(size_t slot);
    /// Shows the current page in its place at once.
    void JumpToCurrentPage() { JumpToSlot(currentSlot_); }
    /// Settles on the current slot. With `announce`, notifies the listeners of the start.
    void ScrollSmooth(int velocity, bool announce);
    /// Settles on a page that SetCurrentItem has made the current one. `direction` is 1 for a turn
    /// forwards, and -1 for a turn back. `distance` is how far the page was from its place before
    /// the turn, in pixels.
    void SlideInCurrentPage(int direction, int64_t distance);
    bool IsSettling() const;
    bool IsSettlingOnCurrent() const;
    /// Stops a running settle where it is. Does not notify the listeners.
    void StopSettle();
    /// Called with each frame of a settle. `offset` is the new offset of the holder, and `target`
    /// the final one. `offsetGrows` is false for a settle towards a smaller offset.
    void OnSettleMoved(int offset, int target, bool offsetGrows);
    void FinishSettle();
    /// Calls FinishSettle if nothing moves, but the listeners do not know that yet.
    void FinishIfAtRest();
    void NotifyState(PageScrollState state);

    /// Returns the offset of the holder after a drag by `step`, which may lead beyond the ends. The
    /// ends are at 0 and -`range`.
    int ApplyRebound(int step, int range);
    /// Returns the page to which a drag leads if it ends with this velocity: 1 for the page on the
    /// right or below, -1 for the page on the other side, and 0 for the current page.
    int ChooseDirection(int velocity) const;
    int64_t GetDragDistance() const { return int64_t{dragStart_} - lastDragPosition_; }
    /// Ends a running drag. The current page settles, however far it was dragged.
    void EndDragWithoutTurn();
    /// Called with each step of a drag, and when the page turns. Lets the watch tick when the crown
    /// has dragged the pages past half a page or back, and when the page turns without such a tick.
    void HandleRotationVibrationEffect();
    void PageSwitchVibrate();
    /// Returns whether there are more pages than slots. The accessibility service gets this as
    /// `scrollable`.
    bool IsScrollable() const { return itemCount_ > itemInfos_.size(); }

    SelfReference<UIPageSlider> sliderSelf_{this};
    SharedDataPointer<UIPageSliderProvider> provider_;
    /// The provider whose data is observed. Null while the provider removes its last pages.
    SharedDataPointer<UIPageSliderProvider> observed_;
    PageChangeListeners listeners_;
    std::shared_ptr<BarrierfreeDelegate> pageDelegate_;
    UIDirectionalLayout* holder_ = nullptr;
    std::unique_ptr<ScrollTool> scrollTool_;  // null without a holder

    unsigned orientation_ = HORIZONTAL;
    size_t limit_ = 1;
    int switchTime_ = DEFAULT_SWITCH_TIME;
    int pageMargin_ = 0;
    bool slidingEnabled_ = true;
    bool circular_ = false;
    bool rebound_ = false;
    OverscrollParams overscrollParams_;

    std::vector<ItemInfo> itemInfos_;  // one for each slot in use
    size_t itemCount_ = 0;
    size_t baseItem_ = NO_ITEM;  // the position of the page in slot 0
    size_t currentSlot_ = 0;
    int providerCalls_ = 0;              // the number of provider functions that are running
    uint64_t lastBuild_ = 0;             // the last value of ItemInfo::build
    bool changePending_ = false;         // OnChanged will be called in a later task
    std::optional<int> shownDirection_;  // the last resolved layout direction
    bool searchesOutside_ = false;       // an arrow key has found nothing on the pages

    int pageLength_ = 0;
    int currentOffset_ = 0;   // the position of the holder on the main axis
    bool reposition_ = true;  // the next layout shows the current slot, even during a drag
    PageScrollState state_ = IDLE;
    PageScrollState notifiedState_ = IDLE;  // the last state that the listeners got
    int direction_ = 1;        // direction of the last turn: 1, -1, or 0 if the page stayed
    size_t previousItem_ = 0;  // the current page before the last turn

    bool dragging_ = false;
    int dragStart_ = 0;  // a coordinate on the main axis, like lastDragPosition_
    int lastDragPosition_ = 0;
    VelocityDetector velocityDetector_;
    UnifiedNonTouchScroller& nonTouchScroller_{SetupUnifiedNonTouchScroller()};
    CrownState crown_;
};

/// The accessibility delegate of all components in a slider. It reports those of the other pages as
/// invisible.
class PageSliderBarrierfreeDelegate : public BarrierfreeDelegate {
public:
    explicit PageSliderBarrierfreeDelegate(UIPageSlider& slider) : slider_(&slider) {}

    void InitBarrierfreeNodeInfo(UIComponent& component, BarrierfreeNodeInfo& info) override;

private:
    SharedDataPointer<UIPageSlider> slider_;
};

}  // namespace KIVO::QOR
