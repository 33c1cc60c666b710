#pragma once

#include <optional>

#include "qor/component/layout_axis.h"
#include "qor/event/unified_non_touch_scroller.h"
#include "qor/scroll/overscroll_params.h"
#include "qor/scroll/scroller.h"
#include "qor/widget/scroll/crown_ticks.h"

namespace KIVO::QOR {

struct DragInfo;
struct MultimodalEventImpl;

/// A Scroller for a component that can also be dragged by a finger, the wheel or the crown. The
/// component stores its scroll position, knows the range, and moves the content. Its GetOverscroll
/// tells how far the content is pulled beyond an end.
///
/// The component calls this class in its HandleScroll functions:
///
/// 1. HandleDown stops a running scroll, and HandleStart begins the drag.
/// 2. With each move, Advance returns the distance to scroll. Damp reduces it if the content is
///    pulled.
/// 3. HandleEnd ends the drag. Then the component springs back, flings the content at the velocity
///    from GetFlingVelocity, or calls Rest.
class DragScroller : public Scroller {
public:
    /// The application sets these through the component.
    struct Settings {
        /// Set if the content can be pulled beyond its ends, from where it springs back.
        bool reboundEffect = false;
        OverscrollParams overscrollParams;
    } settings;

    /// Makes turns of the wheel and the crown drag the component.
    UnifiedNonTouchScroller& nonTouchScroller;
    /// The short vibrations while the crown scrolls. StartNonTouchDrag begins them, and the next
    /// drag or the component ends them.
    CrownTicks crownTicks;

    explicit DragScroller(UIComponent& component);

    // Scrolls and flings. -------------------------------------------------------------------------

    // `position` is the present scroll position. The component gets the scroll state SETTLING.

    /// Scrolls by `distance` with an animation.
    void ScrollSmoothlyBy(const Vector2<int>& position, const Vector2<int>& distance);
    /// Scrolls pulled content back to its end. Returns false if it is not pulled.
    bool SpringBack(const Vector2<int>& position);
    /// Flings the content. `range` is the largest scroll position. Content that is pulled comes
    /// back to its end.
    void FlingContent(const Vector2<int>& position, const Vector2<int>& velocity,
                      const Vector2<int>& range);
    /// Stops the running scroll or fling, if there is one. IsInterrupted returns true while this
    /// calls the component's OnScrollerFinished.
    void Interrupt();
    bool IsInterrupted() const { return interrupted_; }
    /// Returns true while the scroller moves the component by one frame of a scroll or a fling.
    bool IsStepping() const { return stepping_; }
    /// Returns whether children may get touches: not while the content moves fast along the main
    /// axis.
    bool IsChildGestureAllowed(LayoutAxis mainAxis) const;

    /// Returns whether a scroll to a target runs. A fling does not count.
    bool IsScrollingToTarget() const { return IsActive() && GetMode() == Mode::SCROLLING; }
    /// Returns whether a fling runs. Returns false once only a spring moves the content, back from
    /// beyond its end.
    bool IsFlinging() const { return IsActive() && GetMode() == Mode::FLINGING; }

    // Drags. --------------------------------------------------------------------------------------

    bool IsDragging() const { return dragging_; }
    /// Returns the last point of the drag.
    const Vector2<int>& GetDragPoint() const { return dragPoint_; }
    void HandleDown();
    /// `physical` tells whether the scrolls and flings after the drag use the physical models of
    /// ScrollHelper, springs and friction.
    void HandleStart(const DragInfo& info, bool physical);
    /// Returns how far to scroll when the drag moves on to `point`.
    Vector2<int> Advance(const Vector2<int>& point);
    /// Returns `step`, reduced on an axis along which the content is pulled.
    Vector2<int> Damp(const Vector2<int>& step);
    void HandleEnd() { dragging_ = false; }
    /// Returns the velocity of the scroll position for a fling, after a finger was lifted at
    /// `releaseVelocity`. The signs are opposite. 0 on an axis along which the content is pulled;
    /// empty if the finger was too slow for a fling.
    std::optional<Vector2<int>> GetFlingVelocity(const Vector2<int>& releaseVelocity) const;
    /// Sets the scroll state IDLE, and lets the scroll bars fade.
    void Rest();
    /// Begins a drag by the wheel or the crown.
    void StartNonTouchDrag(const MultimodalEventImpl& event);

protected:
    void OnUpdate() override;

private:
    UIComponent& component_;
    Vector2<int> dragPoint_;
    bool dragging_ = false;
    bool interrupted_ = false;
    bool stepping_ = false;
};

}  // namespace KIVO::QOR
