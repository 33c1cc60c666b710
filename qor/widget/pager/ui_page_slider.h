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

/// Shows one page of a provider at a time, and builds only a window of pages around it.
///
/// Its first child, the holder, is a directional layout that moves as a whole. Child i of the
/// holder is the container of slot i of the window. Who makes the slider adds both, before the
/// provider or a larger limit is set: a slot without a container stays empty.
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
        /// How far the slider has come from the page at `position`: as a share of a page, and in
        /// pixels, which have a sign.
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
    /// Gives the pages back to the provider.
    ~UIPageSlider() override;

    std::string GetClassName() const override { return "UIPageSlider"; }
    /// Without the properties of a stack layout.
    void ApplyStyle(std::shared_ptr<UIStyles::UIStyle> style) override;
    const SelfReference<UIPageSlider>& GetSelfReference() const { return sliderSelf_; }
    PageChangeListeners& GetPageChangeListeners() { return listeners_; }

    // The pages. ----------------------------------------------------------------------------------

    /// Starts at the first page. The provider stays with the caller, and may be null. One that is
    /// set from within a call of the last builds its pages once that is over.
    void SetProvider(UIPageSliderProvider* provider);
    UIPageSliderProvider* GetProvider() const { return provider_.Get(); }
    /// What the provider returned last.
    size_t GetItemCount() const { return itemCount_; }
    /// Builds the window anew, around the current page or else the last.
    void ReloadData();
    /// News that come from within a call of the provider wait until that is over.
    void OnChanged() override;

    /// A position without a page is logged and refused.
    void SetCurrentItem(size_t position, bool smooth);
    /// NO_ITEM without pages, outside circular mode.
    size_t GetCurrentItem() const { return Wrap(baseItem_ + currentSlot_); }
    /// The page `step` further: round the circle, or else, with a log line, no further than an end.
    size_t GetNextItem(int step) const;
    /// The container of the current page, or null.
    UIComponentContainer* GetCurrentContainer() const { return GetContainer(currentSlot_); }
    int GetPageScrollState() const { return state_; }

    // Settings. -----------------------------------------------------------------------------------

    void SetOrientation(unsigned orientation);
    unsigned GetOrientation() const { return orientation_; }
    /// How many pages are kept on each side of the current one. 0, and a number that is
    /// negative as signed, are logged and refused.
    void SetOffscreenPageLimit(size_t limit);
    size_t GetOffscreenPageLimit() const { return limit_; }
    /// How long timed scrolls take; the settle is a spring. Below 1 it brings back the default.
    void SetPageSwitchTime(int ms);
    int GetPageSwitchTime() const { return switchTime_; }
    /// The gap between two pages.
    void SetPageMargin(int margin);
    int GetPageMargin() const { return pageMargin_; }
    /// Whether drags, wheel and crown move the pages. One that does settles when it may no longer.
    void SetSlidingEnabled(bool enabled);
    bool IsSlidingEnabled() const { return slidingEnabled_; }
    /// Whether the first page follows the last.
    void SetCircularModeEnabled(bool enabled);
    bool IsCircularModeEnabled() const { return circular_; }
    /// Whether the ends can be dragged past. Switching it on ends the circular mode.
    void SetReboundEffect(bool enabled);
    bool GetReboundEffect() const { return rebound_; }
    void SetOverscrollParams(const OverscrollParams& params) { overscrollParams_ = params; }
    const OverscrollParams& GetOverscrollParams() const { return overscrollParams_; }

    // Dragging, by finger, wheel and crown. -------------------------------------------------------

    /// Not past an end, unless with rebound or in a circle.
    bool ShouldAcceptCurrentGesture(DragDirection direction) const override {
        return (slidingEnabled_ && rebound_) || FollowsWheel(direction);
    }
    bool FollowsWheel(DragDirection direction) const override;
    bool ShouldAcceptNonTouchScroll(const MultimodalEventImpl& event, float dx, float dy) const;
    void HandleScrollStart(const DragInfo& info) override;
    void HandleScrollUpdate(const DragInfo& info) override;
    void HandleScrollEnd(const DragInfo& info) override;
    void HandleScrollCancel(const DragInfo& info) override;
    bool OnNonTouchScrollStart(const MultimodalEventImpl& event) override;
    bool OnNonTouchScrollUpdate(const MultimodalEventImpl& event, float dx, float dy) override;
    bool OnNonTouchScrollEnd() override;
    /// The drag has come to this coordinate of the main axis.
    void ScrollUpdate(int position);
    /// Settles on the next page (1), the previous one (-1) or the current one (0).
    void ScrollEnd(int direction, int velocity);
    /// The drag's velocity along the main axis.
    int GetVelocity() const { return MainAxis().Of(velocityDetector_.GetFlingVelocity()); }
    /// Returns whether a page is settling and still more than a few vp from its place, however
    /// slowly it moves.
    bool IsTooFastToTap() const override;
    void OnScrollerFinished() override;

    // As a container. -----------------------------------------------------------------------------

    void AfterAddToScene(UISceneManager* manager) override;
    /// A settle ends at once.
    void RemoveFromScene() override;
    void OnMeasureContent(uint32_t widthSpec, uint32_t heightSpec) override;
    using UIStackLayout::OnLayout;
    void OnLayout(const RectT<int>& rect) override;
    void OnSizeChanged(int newWidth, int newHeight, int oldWidth, int oldHeight) override;
    void OnRtlPropertiesChanged(int direction) override;
    /// From outside the slider the focus comes to the current page alone.
    void GetFocusableList(std::vector<UIComponent*>& list, UIComponent* current) override;
    /// A direction leads through the current page, then to the pages on that side one by one, and
    /// then out. Across its own axis it never leads to another page.
    UIComponent* FindFocusableComponent(UIComponent* focused, FocusSide side) override;
    /// Turns to the page that takes the focus.
    void RequestChildFocus(UIComponent& child, UIComponent* focused) override;
    void OnDestroy(const UIComponent* component) override;

    void InitBarrierfreeEventImpl(BarrierfreeEvent& event) override;
    void InitBarrierfreeNodeInfoImpl(BarrierfreeNodeInfo& info) override;
    bool PerformBarrierfreeActionImpl(BarrierfreeAction& action) override;

private:
    class ScrollTool;

    /// What a slot shows.
    struct ItemInfo {
        uint64_t object = 0;
        size_t position = NO_ITEM;
        uint64_t build = 0;  // the number of the provider's call that is still making the page
    };

    /// The ticks of one turn of the crown.
    struct CrownState {
        bool rotating = false;
        bool armed = true;  // half a page will tick
        bool ticked = false;
        bool settleStarted = false;
        size_t targetItem = NO_ITEM;  // where the drag heads
    };

    LayoutAxis MainAxis() const { return LayoutAxis(orientation_ == VERTICAL); }
    /// Whether later pages lie to the left.
    bool IsMirrored() const { return orientation_ == HORIZONTAL && IsLayoutRtl(); }
    /// From one page to the next.
    int GetPageSize() const { return SaturatingAdd(pageLength_, pageMargin_); }

    // The holder. ---------------------------------------------------------------------------------

    void InitComponentHolder();
    /// Returns the holder. While there is none, calls InitComponentHolder, which takes the first
    /// child if that is a directional layout. Null, with a log line, if it is not.
    UIDirectionalLayout* RequireHolder();
    void UpdateLayoutConfig();
    UIComponentContainer* GetContainer(size_t slot) const;
    int GetSlotOffset(size_t slot) const;
    /// The holder's offset that shows the slot.
    int GetRestOffset(size_t slot) const { return SaturatedInt(-int64_t{GetSlotOffset(slot)}); }
    void UpdateContainerPosition();
    void MoveHolder(int offset);

    // The window. ---------------------------------------------------------------------------------

    /// Hears of the changes of this provider alone, or of none.
    void Observe(UIPageSliderProvider* provider);
    size_t Wrap(size_t item) const {
        return circular_ && itemCount_ > 0 ? item % itemCount_ : item;
    }
    size_t GetCurrentItemOrFirst() const;
    /// In whose container the component is; the number of slots when it is in none.
    size_t FindSlotOf(UIComponent& component) const;
    /// True during a call of the provider, when a page may be half built. OnChanged then runs again
    /// later.
    bool DeferWhileProviderRuns();
    void UpdateContainerCount();
    void UpdateBaseItemIndex(size_t item);
    void FillContainer(size_t slot);
    void FreeContainer(size_t slot);
    void FillContainers();
    void FreeContainers();
    /// Releases all slots, counts anew, and fills the window around this page.
    void RebuildWindow(size_t item);
    /// Makes the page the current one, keeps the pages that stay in the window, and notifies the
    /// listeners. The page lies `step` pages further, which counts in a circle: there are two
    /// directions to each page.
    void UpdateComponentHolder(size_t item, int64_t step);
    /// Moves the focus from a page that has left the view to the current one. If the first
    /// component there that can take it is an editable text, nothing gets the focus: nobody has
    /// chosen that text for typing.
    void TakeFocusAlong();
    /// A component that waits for its first layout to take the focus would bring its page back with
    /// it. True when there was one on another page than the current one.
    bool DropAwaitedFocus();
    /// What the current page shows first of all that can take the focus, or null.
    UIComponent* FindFirstFocusable();
    /// From the current page, the shorter way round.
    int64_t GetStepTo(size_t item) const;
    void ShiftWindow(int64_t shift);
    void BuildPage(size_t slot, UIPageSliderProvider& provider, UIComponentContainer& container);
    void GiveDelegateToDescendants(UIComponentContainer& container);

    // Moving. -------------------------------------------------------------------------------------

    /// A settle that runs ends with its next frame.
    void ScrollFast(size_t slot);
    /// Settles on the current slot. With `announce` the listeners hear that it starts.
    void ScrollSmooth(int velocity, bool announce);
    bool IsSettling() const;
    bool IsSettlingOnCurrent() const;
    /// Where it is, and without a word to the listeners.
    void StopSettle();
    void OnSettleMoved(int offset, int target, bool forward);
    void FinishSettle();
    /// Tells the listeners that the slider is at rest, unless one of them has started a new settle.
    void FinishAtRest();
    void NotifyState(PageScrollState state);

    int ApplyRebound(int step, int limit);
    int ChooseDirection(int velocity) const;
    int64_t GetDragDistance() const { return int64_t{dragStart_} - lastDragPosition_; }
    void HandleRotationVibrationEffect();
    void PageSwitchVibrate();
    bool IsScrollable() const { return itemCount_ > itemInfos_.size(); }

    SelfReference<UIPageSlider> sliderSelf_{this};
    SharedDataPointer<UIPageSliderProvider> provider_;
    SharedDataPointer<UIPageSliderProvider> observed_;  // before the provider gets its pages back
    PageChangeListeners listeners_;
    std::shared_ptr<BarrierfreeDelegate> pageDelegate_;
    UIDirectionalLayout* holder_ = nullptr;
    std::unique_ptr<ScrollTool> scrollTool_;  // there with the holder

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
    size_t baseItem_ = NO_ITEM;  // in slot 0
    size_t currentSlot_ = 0;
    int providerCalls_ = 0;  // under way
    uint64_t lastBuild_ = 0;
    bool changePending_ = false;
    std::optional<int> shownDirection_;  // none before the first is known
    bool searchesOutside_ =
        false;  // the next focus is sought outside, so other pages are not listed

    int pageLength_ = 0;
    int currentOffset_ = 0;   // of the holder
    bool reposition_ = true;  // the next layout jumps to the current slot, whatever is under way
    PageScrollState state_ = IDLE;
    PageScrollState notifiedState_ = IDLE;
    int direction_ = 1;  // of the last decision
    size_t previousItem_ = 0;

    bool dragging_ = false;
    int dragStart_ = 0;
    int lastDragPosition_ = 0;
    VelocityDetector velocityDetector_;
    UnifiedNonTouchScroller& turn_{SetupUnifiedNonTouchScroller()};
    CrownState crown_;
};

/// Speaks for all components inside a slider: only those of the current page are visible.
class PageSliderBarrierfreeDelegate : public BarrierfreeDelegate {
public:
    explicit PageSliderBarrierfreeDelegate(UIPageSlider& slider) : slider_(&slider) {}

    void InitBarrierfreeNodeInfo(UIComponent& component, BarrierfreeNodeInfo& info) override;

private:
    SharedDataPointer<UIPageSlider> slider_;
};

}  // namespace KIVO::QOR
