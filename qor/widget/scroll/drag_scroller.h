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

/// A Scroller whose component also follows a finger, the wheel and the crown. The component knows
/// the position and the range of its content, and moves it; its over-scroll says how far the
/// content is pulled beyond an end.
class DragScroller : public Scroller {
public:
    /// As the application sets them through the component.
    struct Settings {
        /// Whether the content can be pulled beyond its ends, from where it springs back.
        bool reboundEffect = false;
        OverscrollParams overscrollParams;
    } settings;

    /// Drags the component for wheel and crown.
    UnifiedNonTouchScroller& turn;
    /// From the start of a turn of the crown until the component ends them.
    CrownTicks crownTicks;

    explicit DragScroller(UIComponent& component);

    // Runs. ---------------------------------------------------------------------------------------

    /// An animation, in the state SETTLING.
    void Settle(const Vector2<int>& position, const Vector2<int>& distance);
    /// Takes the over-scroll back. False when there is none.
    bool SpringBack(const Vector2<int>& position);
    /// A fling, in the state SETTLING, that takes the over-scroll back on its way.
    void Glide(const Vector2<int>& position, const Vector2<int>& velocity,
               const Vector2<int>& range);
    /// Cuts short what runs. Meanwhile, as the component hears of the end, it is interrupted.
    void Interrupt();
    bool IsInterrupted() const { return interrupted_; }
    /// Whether it is the scroller that moves the component now.
    bool IsStepping() const { return stepping_; }
    /// Not while the content moves fast.
    bool IsChildGestureAllowed(LayoutAxis mainAxis) const;

    /// Whether it moves to a target, and does not fling.
    bool IsScrollingToTarget() const { return IsActive() && GetMode() == Mode::SCROLLING; }
    /// Whether it moves on after a fling, and no spring has taken it back yet.
    bool IsGliding() const { return IsActive() && GetMode() == Mode::FLINGING; }

    // Drags, as the component's hooks hear of them. -----------------------------------------------

    bool IsDragging() const { return dragging_; }
    const Vector2<int>& GetDragPoint() const { return dragPoint_; }
    void HandleDown();
    void HandleStart(const DragInfo& info, bool physical);
    /// By how much the content has to follow to this point of the drag.
    Vector2<int> Advance(const Vector2<int>& point);
    /// What is left of such a step on an axis along which the content is pulled.
    Vector2<int> Damp(const Vector2<int>& step);
    /// Ends the drag. The component springs back or flings then, or else rests.
    void HandleEnd() { dragging_ = false; }
    /// How fast the scroll position moves on after a release; empty when that is too slow. An axis
    /// along which the content is pulled springs back instead.
    std::optional<Vector2<int>> GetFling(const Vector2<int>& releaseVelocity) const;
    void Rest();
    void StartTurn(const MultimodalEventImpl& event);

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
