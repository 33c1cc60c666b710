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

/// How a list scrolls: at once, over time, and under a finger. It has the list's layout manager
/// move the items, and without one it does nothing. What stands in the list's header too means the
/// same here.
class UIListScrolling {
public:
    using ScrollState = UIComponent::ScrollState;

    /// `overscroll` is where the list's component keeps it.
    UIListScrolling(UIListComponent& list, Vector2<int>& overscroll);
    ~UIListScrolling();

    /// As the application sets them through the list.
    struct Settings {
        int minFlingSpeed = 50;
        int maxFlingSpeed = 8000;
        bool reboundEffect = false;
        OverscrollParams overscrollParams;
    } settings;

    /// Never null.
    const std::shared_ptr<UIListFlinger>& GetFlinger() const { return flinger_; }
    UIListOverscroll& GetOverscroll() { return overscroll_; }
    UIListDestination& GetDestination() { return destination_; }

    // The state. ----------------------------------------------------------------------------------

    ScrollState GetState() const { return state_; }
    /// Any state but settling stops the flinger and the smooth scroller. An idle list has taken its
    /// over-scroll back.
    void SetState(ScrollState state);
    void StopScroll();
    /// Forgets the finger's velocity.
    void ResetScroll();
    /// Does the same as ResetScroll, and makes the list idle.
    void CancelScroll();
    /// At the end of a fling, of a tap, or of a drag without a fling: the list scrolls back from an
    /// over-scroll, or is idle. Also for a listener that takes a fling and starts no scroll.
    void HandleScrollEndImpl();

    // Scrolling. ----------------------------------------------------------------------------------

    void ScrollBy(int dx, int dy);
    void ScrollToPosition(int position);
    /// ScrollToPosition, but the list goes on settling.
    void JumpToPositionForSmoothScroller(int position);
    void SmoothScrollToPosition(int position);
    void SmoothScrollBy(int dx, int dy, std::shared_ptr<Interpolator> interpolator, int duration);
    bool Fling(int velocityX, int velocityY);

    /// Moves the items, and returns what it has consumed.
    Vector2<int> ScrollStep(int dx, int dy);
    /// Adds to the scroll position, and so notifies its listeners.
    void ForwardListOnScrolled(int dx, int dy);
    /// Called after a layout, which ignores the over-scroll. Scrolls by it again, so that new items
    /// fill the gap as far as they reach. If the stick helper has a child on which the list rests,
    /// aligns that child instead.
    void RestoreScrollAfterLayout();

    /// 0 on each axis that the layout manager does not scroll.
    Vector2<int> AlongScrollingAxes(Vector2<int> value) const;
    /// Notes in the state how far the flinger has still to go.
    void FillSurplusListScrollValues(UIState& state) const;

    /// Set while a mouse wheel scrolls the list. The wheel drags it like a finger, but pulls it
    /// beyond its ends only by the extra space of the flinger.
    void SetDraggedByWheel(bool byWheel) { isDraggedByWheel_ = byWheel; }

    // The finger. ---------------------------------------------------------------------------------

    /// Whether the list has a layout manager, and its layout is not suppressed.
    bool CanScrollNow() const;
    /// Whether the list can be pulled beyond its ends.
    bool IsElastic() const;
    void HandleScrollDown(const DragInfo& info);
    void HandleScrollStart(const DragInfo& info);
    void HandleScrollUpdate(const DragInfo& info);
    void HandleScrollEnd(const DragInfo& info);
    void HandleScrollCancel(const DragInfo& info);

    void AddOnItemDragCallbacks(const OnItemDragCallbacks& callbacks);
    void RemoveOnItemDragCallbacks(uint64_t id);
    void AddOnFlingCallback(const OnFlingCallbacks& callbacks);
    void RemoveOnFlingCallback(uint64_t id);

private:
    using DragListeners = UICallbackManager<OnItemDragCallbacks::Function>;

    void StopScrollers();
    /// Also ends an over-scroll.
    void JumpTo(int position);
    /// A step with all around it: reports, listeners, drawing.
    void ScrollByInternal(int dx, int dy);

    /// A step along the axes that scroll. Returns what was consumed.
    Vector2<int> MoveItems(Vector2<int> offset);
    int ScrollAlong(LayoutAxis axis, int delta);
    /// Returns how far the items follow a drag by `offset` while the list is over-scrolled, in
    /// pixels.
    Vector2<int> GetResistedDragStep(Vector2<int> offset) const;
    /// How far the list can be pulled beyond its ends now.
    int64_t GetPullLimit(LayoutAxis axis) const;

    /// Whether the list may scroll, and none of these listeners has taken the phase.
    bool IsDragLeftToList(const DragListeners& listeners, const DragInfo& info);

    UIListComponent& list_;
    UIListOverscroll overscroll_;
    UIListDestination destination_;
    const std::shared_ptr<UIListFlinger> flinger_;
    ScrollState state_ = ScrollState::IDLE;
    bool isDraggedByWheel_ = false;
    VelocityDetector velocityDetector_;
    Vector2<int> lastTouch_;
    DragListeners dragDown_, dragStart_, dragUpdate_, dragEnd_, dragCancel_;
    UICallbackManager<OnFlingCallbacks::Function> fling_;
};

}  // namespace KIVO::QOR
