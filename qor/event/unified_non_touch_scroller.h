#pragma once

#include <chrono>
#include <memory>
#include <utility>

#include "qorcoreui/timer/loop_timer.h"
#include "qorcoreui_adapter/geometry/vector2.h"

namespace KIVO::QOR {

class LayoutAxis;
class UIComponent;
class VelocityDetector;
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
    ~UnifiedNonTouchScroller();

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

    // The drag: a component's OnNonTouchScroll hooks call these to have its drag hooks called, as a
    // finger does. A finger may move in between. Then each begins its drag anew. ------------------

    void StartDrag(const MultimodalEventImpl& event);
    /// The crown gives the same number twice, and drags along the axis.
    void MoveDrag(LayoutAxis axis, float dx, float dy);
    /// Only the crown lets a fling follow. A step that comes after the end begins a new drag.
    void EndDrag();
    bool IsDragging() const { return dragging_; }
    /// The wheel does not pull the component beyond its ends: no hand would let go of it there.
    bool IsDraggingByWheel() const { return dragging_ && hasDrag_ && !byCrown_; }
    /// Whether wheel or crown have dragged the component since a finger last did.
    bool HasDrag() const { return hasDrag_; }
    /// A finger drags the component now. Finishes the scroll first.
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
    void BeginDrag();

    UIComponent& owner_;
    bool scrolling_ = false;
    bool deadZonePassed_ = false;
    int accumulatedRotation_ = 0;
    std::shared_ptr<OnDragListener> listener_;
    bool listensAlongX_ = true;
    bool listensAlongY_ = true;
    std::shared_ptr<OnDragListener> accepted_;  // the listener that has the present scroll
    LoopTimer finishTimer_;

    // The drag.
    bool dragging_ = false;
    bool hasDrag_ = false;
    bool byCrown_ = false;
    Vector2<double> dragPoint_;  // slow turns make steps of less than a pixel
    const std::unique_ptr<VelocityDetector> velocity_;
};

}  // namespace KIVO::QOR
