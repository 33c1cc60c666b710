#pragma once

#include <chrono>
#include <memory>
#include <utility>

#include "qorcoreui/timer/loop_timer.h"

namespace KIVO::QOR {

class UIComponent;
struct MultimodalEventImpl;
struct OnDragListener;

/// Turns the steps of wheel and crown into one scroll, with a start and an end, for its component.
/// The scroll goes to the external drag listener when that accepts its first step, and else to the
/// component's OnNonTouchScroll hooks.
class UnifiedNonTouchScroller {
public:
    /// The way of a step of 1 at a sensitivity of 1.
    static constexpr float VP_PER_STEP = 64;
    /// From the last step to the end.
    static constexpr std::chrono::milliseconds END_DELAY{100};

    /// Belongs to `owner`.
    explicit UnifiedNonTouchScroller(UIComponent& owner);

    /// Whether the component would follow a finger that goes the way of this wheel.
    static bool FollowsWheel(UIComponent& component, const MultimodalEventImpl& event);
    /// For a component without such a scroller, whose ScrollBy keeps it in its range. Returns
    /// whether it has moved.
    static bool ScrollByWheel(UIComponent& component, const MultimodalEventImpl& event);

    /// One step. Returns whether it was consumed. A wheel that the component does not follow is
    /// left to what lies around it.
    bool OnProcessMultimodalScrollEvent(const MultimodalEventImpl& event);
    /// Whether the crown has not turned far enough yet.
    bool IsWaiting() const { return !deadZonePassed_; }
    /// Ends the scroll that is under way, without waiting for further steps.
    void Finish();

    /// A finger, and wheel and crown, move the component through the same drag hooks. These have
    /// them from the start of their drag until the finger takes them back.
    void TakeDrag() { hasDrag_ = true; }
    bool HasDrag() const { return hasDrag_; }
    /// Finishes first.
    void GiveDragBack();

    /// May be null. Of the wheel it gets the scrolls along these axes.
    void SetExternalOnDragListener(std::shared_ptr<OnDragListener> listener, bool horizontal = true,
                                   bool vertical = true) {
        listener_ = std::move(listener);
        listensAlongX_ = horizontal;
        listensAlongY_ = vertical;
    }

private:
    /// Whether the listener would follow a finger that goes the way of this wheel.
    bool ListenerFollows(const MultimodalEventImpl& event) const;
    /// Counts the pixels of a turn. True while they are too few to scroll.
    bool StaysInDeadZone(float pixels);
    bool ExternalPreAcceptNonTouchScroll(float dx, float dy);
    bool HandleNonTouchScrollStart(const MultimodalEventImpl& event);
    bool HandleNonTouchScrollUpdate(const MultimodalEventImpl& event, float dx, float dy);
    bool HandleNonTouchScrollEnd();

    UIComponent& owner_;
    bool scrolling_ = false;
    bool deadZonePassed_ = false;
    bool hasDrag_ = false;
    int accumulatedRotation_ = 0;
    std::shared_ptr<OnDragListener> listener_;
    bool listensAlongX_ = true;
    bool listensAlongY_ = true;
    std::shared_ptr<OnDragListener> accepted_;  // the listener that has the present scroll
    LoopTimer finishTimer_;
};

}  // namespace KIVO::QOR
