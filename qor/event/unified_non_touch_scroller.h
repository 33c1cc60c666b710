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
    /// How far a step of 1 scrolls at a sensitivity of 1.
    static constexpr float VP_PER_STEP = 64;
    /// How long after its last step a scroll ends.
    static constexpr std::chrono::milliseconds END_DELAY{100};

    /// Belongs to `owner`.
    explicit UnifiedNonTouchScroller(UIComponent& owner);
    ~UnifiedNonTouchScroller();

    /// Returns whether the component would follow a finger that moves in the direction of this
    /// wheel.
    static bool FollowsWheel(UIComponent& component, const MultimodalEventImpl& event);
    /// For a component without such a scroller, whose ScrollBy keeps it in its range. Returns
    /// whether it has moved.
    static bool ScrollByWheel(UIComponent& component, const MultimodalEventImpl& event);

    /// One step. Returns whether it was consumed. A wheel that the component does not follow is
    /// left to what lies around it.
    bool OnProcessMultimodalScrollEvent(const MultimodalEventImpl& event);
    /// Whether the crown has not turned far enough yet.
    bool IsInDeadZone() const { return !deadZonePassed_; }
    /// Ends the scroll that is under way, without waiting for further steps.
    void Finish();

    // A drag without a finger. The OnNonTouchScroll hooks of a component call these functions, and
    // they call its HandleScroll hooks. After a finger has dragged the component in between, the
    // next step begins a new drag. ----------------------------------------------------------------

    void StartDrag(const MultimodalEventImpl& event);
    /// For a step of the crown, `dx` equals `dy`, and the component is dragged along `axis` only.
    void MoveDrag(LayoutAxis axis, float dx, float dy);
    /// Only the crown lets a fling follow. A step that comes after the end begins a new drag.
    void EndDrag();
    bool IsDragging() const { return dragging_; }
    /// Returns whether the wheel drags the component. It does not pull it beyond its ends: there is
    /// no finger whose release would let it spring back.
    bool IsDraggingByWheel() const { return dragging_ && hasDraggedSinceFinger_ && !byCrown_; }
    /// Whether wheel or crown have dragged the component since a finger last did.
    bool HasDraggedSinceFinger() const { return hasDraggedSinceFinger_; }
    /// Call it when a finger drags the component. Finishes the scroll of wheel or crown first.
    void YieldDragToFinger();

    /// The listener may be null. It gets all turns of the crown, and those of the wheel along these
    /// axes.
    void SetExternalOnDragListener(std::shared_ptr<OnDragListener> listener, bool horizontal = true,
                                   bool vertical = true) {
        listener_ = std::move(listener);
        listensAlongX_ = horizontal;
        listensAlongY_ = vertical;
    }

private:
    /// Returns whether the listener would follow a finger that moves in the direction of this
    /// wheel.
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
    bool hasDraggedSinceFinger_ = false;
    bool byCrown_ = false;
    Vector2<double> dragPoint_;  // slow turns make steps of less than a pixel
    const std::unique_ptr<VelocityDetector> velocity_;
};

}  // namespace KIVO::QOR
