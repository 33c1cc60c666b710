#pragma once

#include <cstdint>
#include <memory>

#include "base/ui_callback_manager.h"
#include "qor/component/ui_component.h"
#include "qor/gesture/velocity_detector.h"
#include "qor/list/scroll/ui_list_destination.h"
#include "qor/list/scroll/ui_list_overscroll.h"
#include "qor/list/ui_list_callbacks.h"
#include "qor/scroll/overscroll_params.h"

namespace KIVO::QOR {

class Interpolator;
class UIListFlinger;
class UIState;

/// Scrolls the items of a UIListComponent. The list's functions for scrolling call those of the
/// same name here, and their comments hold here too.
///
/// - A finger: HandleScrollDown stops a running scroll. HandleScrollUpdate moves the items with the
///   finger. HandleScrollEnd starts a fling if the finger was fast, or else calls
///   HandleScrollEndImpl.
/// - The wheel or the crown: each step calls ScrollBy.
/// - A fling or a smooth scroll: the UIListFlinger calls ScrollStep in each frame, and
///   HandleScrollEndImpl after the last one.
/// - Each step ends in MoveItems. The layout manager moves the items, and at an end of the list the
///   UIListOverscroll moves them further.
///
/// The *extra space* is the overscroll that may stay when the list rests. The flinger stores it.
///
/// No scroll starts without a layout manager, or while the layout of the list is suppressed.
class UIListScrolling {
public:
    using ScrollState = UIComponent::ScrollState;

    /// `overscroll` is the member of the list that stores the overscroll. It is updated here.
    UIListScrolling(UIListComponent& list, Vector2<int>& overscroll);
    ~UIListScrolling();

    /// What the application sets through the list.
    struct Settings {
        int minFlingSpeed = 50;
        int maxFlingSpeed = 8000;
        bool reboundEffect = false;
        OverscrollParams overscrollParams;
    } settings;

    /// Returns the flinger, which is never null.
    const std::shared_ptr<UIListFlinger>& GetFlinger() const { return flinger_; }
    UIListOverscroll& GetOverscroll() { return overscroll_; }
    UIListDestination& GetDestination() { return destination_; }

    // The state. ----------------------------------------------------------------------------------

    /// Returns whether the list has a layout manager, and its layout is not suppressed.
    bool CanScrollNow() const;
    /// Returns whether the list can be overscrolled.
    bool IsElastic() const;

    ScrollState GetState() const { return state_; }
    /// If the state changes, notifies the layout manager and the listeners. Any state but SETTLING
    /// also stops the flinger and the smooth scroller. IDLE takes back the overscroll beyond the
    /// extra space.
    void SetState(ScrollState state);
    /// Makes the list idle at once. Its stick helper does not align an item either.
    void StopScroll();
    /// Despite its name, only drops the samples of the finger's velocity.
    void ResetScroll();
    /// Called when a listener has consumed the touch. Makes the list idle, and drops the samples of
    /// the finger's velocity. The stick helper may then scroll to align an item.
    void CancelScroll();
    /// Called at the end of a smooth scroll or a fling, and when a touch ends without a fling. Also
    /// called by a listener that has consumed a fling but starts no scroll. Scrolls back smoothly
    /// if the overscroll exceeds the extra space. Otherwise makes the list idle.
    void HandleScrollEndImpl();

    // Scrolling. ----------------------------------------------------------------------------------

    // ScrollBy moves the items at once, and ScrollToPosition has the next layout show the item. The
    // smooth scrolls and flings take several frames. Fling returns false if the velocity is too
    // low, or if the list can't scroll that way.

    void ScrollBy(int dx, int dy);
    void ScrollToPosition(int position);
    /// Jumps to the item for the smooth scroller, which goes on from there. The state becomes
    /// SETTLING.
    void JumpToPositionForSmoothScroller(int position);
    /// Called before a jump. Brings the items back from beyond the end at once, without a scroll.
    void EndOverscroll();
    void SmoothScrollToPosition(int position);
    void SmoothScrollBy(int dx, int dy, std::shared_ptr<Interpolator> interpolator, int duration);
    bool Fling(int velocityX, int velocityY);
    /// Called before a fling. If the items are pulled beyond an end and the fling would throw them
    /// further out, ends the drag instead, so that they spring back. Returns whether it did.
    bool SpringBackFromFling(Vector2<int> velocity);

    /// Moves the items, and returns by how many pixels. Pass the result to ForwardListOnScrolled,
    /// or the scroll position does not count it.
    Vector2<int> ScrollStep(int dx, int dy);
    /// Adds the distance to the scroll position, and notifies the scroll listeners.
    void ForwardListOnScrolled(int dx, int dy);
    /// Called after a layout, which has placed the items without the overscroll. Scrolls by the
    /// overscroll again: if there are new items at that end now, they fill the gap. If the stick
    /// helper had aligned a child, aligns that child instead.
    void RestoreScrollAfterLayout();

    /// Returns `value` with 0 on each axis that the layout manager does not scroll.
    Vector2<int> AlongScrollingAxes(Vector2<int> value) const;
    /// Stores in `state` how many pixels the flinger has still to scroll.
    void FillSurplusListScrollValues(UIState& state) const;

    // The finger. ---------------------------------------------------------------------------------

    void HandleScrollDown(const DragInfo& info);
    void HandleScrollStart(const DragInfo& info);
    void HandleScrollUpdate(const DragInfo& info);
    void HandleScrollEnd(const DragInfo& info);
    void HandleScrollCancel(const DragInfo& info);

    // Wheel and crown. ----------------------------------------------------------------------------
    //
    // The wheel and the crown drag the items like a finger, but the listeners for drags are not
    // called.

    bool OnNonTouchScrollStart(const MultimodalEventImpl& event);
    /// Returns whether the step is consumed: if the list has scrolled, or if the crown turns at the
    /// end of a list that can scroll.
    bool OnNonTouchScrollUpdate(const MultimodalEventImpl& event, float dx, float dy);
    bool OnNonTouchScrollEnd();

    // Listeners. ----------------------------------------------------------------------------------

    void AddOnItemDragCallbacks(const OnItemDragCallbacks& callbacks);
    void RemoveOnItemDragCallbacks(uint64_t id);
    void AddOnFlingCallback(const OnFlingCallbacks& callbacks);
    void RemoveOnFlingCallback(uint64_t id);

private:
    using DragListeners = UICallbackManager<OnItemDragCallbacks::Function>;

    void StopScrollers();
    /// Has the next layout show the item, and takes back an overscroll.
    void JumpTo(int position);
    /// Applies the pending reports of the provider, moves the items, and updates the scroll
    /// position. If the list has no size yet but will jump to an item, only shifts that jump.
    void ScrollByInternal(int dx, int dy);

    /// Moves the items, and changes the overscroll if they reach an end. Returns by how many pixels
    /// the items have moved.
    Vector2<int> MoveItems(Vector2<int> offset);
    /// Does the work of MoveItems on one axis.
    int ScrollAlong(LayoutAxis axis, int delta);
    /// Returns how far the items follow a drag by `offset` while the list is overscrolled, in
    /// pixels.
    Vector2<int> GetResistedDragStep(Vector2<int> offset) const;
    /// Returns how far the list can be overscrolled in its present state, in pixels.
    int64_t GetPullLimit(LayoutAxis axis) const;

    /// Calls the listeners, unless the list can't scroll now. Returns whether the list has to
    /// handle the event: it can scroll, and no listener has consumed the event.
    bool OfferToListeners(const DragListeners& listeners, const DragInfo& info);

    UIListComponent& list_;
    UIListOverscroll overscroll_;
    UIListDestination destination_;
    const std::shared_ptr<UIListFlinger> flinger_;
    ScrollState state_ = ScrollState::IDLE;
    /// Set while a mouse wheel scrolls the list. It can overscroll the list only by the extra
    /// space.
    bool isDraggedByWheel_ = false;
    VelocityDetector velocityDetector_;
    Vector2<int> lastTouch_;  // the point of the finger up to which the items have followed it
    DragListeners dragDown_, dragStart_, dragUpdate_, dragEnd_, dragCancel_;
    UICallbackManager<OnFlingCallbacks::Function> flingListeners_;
};

}  // namespace KIVO::QOR
