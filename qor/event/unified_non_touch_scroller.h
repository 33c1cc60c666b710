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

/// Joins the steps of the mouse wheel, or of the crown, to one scroll with a start and an end.
///
/// The component calls OnProcessMultimodalScrollEvent for each step. The first step decides who
/// gets the scroll: the external drag listener if it accepts that step, and otherwise the
/// component, by OnNonTouchScrollStart, OnNonTouchScrollUpdate and OnNonTouchScrollEnd. The scroll
/// ends END_DELAY after its last step.
///
/// A component that fingers can drag calls StartDrag, MoveDrag and EndDrag in these functions. They
/// call its HandleScroll functions, as if a finger dragged it.
class UnifiedNonTouchScroller {
public:
    /// How far a step of the value 1 scrolls, at a sensitivity of 1.
    static constexpr float VP_PER_STEP = 64;
    /// The time from the last step to the end of the scroll.
    static constexpr std::chrono::milliseconds END_DELAY{100};

    /// `owner` is the component that scrolls. It owns this object.
    explicit UnifiedNonTouchScroller(UIComponent& owner);
    ~UnifiedNonTouchScroller();

    /// Scrolls a component that has no UnifiedNonTouchScroller. Its ScrollBy has to stop at the
    /// ends of the content. Returns whether the component has scrolled.
    static bool ScrollByWheel(UIComponent& component, const MultimodalEventImpl& event);

    /// Handles one step of the wheel or the crown. Returns whether it was consumed. If the
    /// component can't scroll in the direction of the wheel, leaves the step to the containers
    /// around it.
    bool OnProcessMultimodalScrollEvent(const MultimodalEventImpl& event);
    /// Returns whether the crown has not turned far enough yet to scroll.
    bool IsInDeadZone() const { return !deadZonePassed_; }
    /// Ends the running scroll now, without waiting for further steps.
    void Finish();

    // A drag without a finger. --------------------------------------------------------------------

    void StartDrag(const MultimodalEventImpl& event);
    /// Drags the component by one step. Begins a new drag if the last one has ended, or if a finger
    /// has dragged the component since. For the crown, `dx` equals `dy`, and the drag goes along
    /// `axis`.
    void MoveDrag(LayoutAxis axis, float dx, float dy);
    /// Ends the drag, unless a finger has taken it over. The component may fling after turns of the
    /// crown, but not after those of the wheel.
    void EndDrag();
    bool IsDragging() const { return dragging_; }
    /// Returns whether the wheel drags the component. The component must not let the wheel pull its
    /// content beyond the ends. It would not spring back, because no finger is lifted.
    bool IsDraggingByWheel() const { return dragging_ && hasDraggedSinceFinger_ && !byCrown_; }
    /// Returns whether the wheel or the crown has dragged the component since a finger last did.
    bool HasDraggedSinceFinger() const { return hasDraggedSinceFinger_; }
    /// Call it when a finger takes hold of the component. Ends the scroll by wheel or crown.
    void YieldDragToFinger();

    /// Sets a listener that may take a scroll in place of the component; null for none. It is asked
    /// for all turns of the crown, but only for turns of the wheel along the given axes.
    void SetExternalOnDragListener(std::shared_ptr<OnDragListener> listener, bool horizontal = true,
                                   bool vertical = true) {
        listener_ = std::move(listener);
        listensAlongX_ = horizontal;
        listensAlongY_ = vertical;
    }

private:
    /// Returns whether there is a listener that wants turns of this device in this direction.
    bool ListenerFollows(const MultimodalEventImpl& event) const;
    /// Adds the pixels of a turn of the crown. Returns true while the sum is too small to scroll.
    bool AddToDeadZone(float pixels);
    /// Asks the listener whether it takes the scroll that begins with this step.
    bool ExternalPreAcceptNonTouchScroll(float dx, float dy);

    // The Handle functions call the active listener or, if there is none, the component. A listener
    // without onStart or onEnd leaves that call to the component.

    bool HandleNonTouchScrollStart(const MultimodalEventImpl& event);
    bool HandleNonTouchScrollUpdate(const MultimodalEventImpl& event, float dx, float dy);
    bool HandleNonTouchScrollEnd();

    /// Begins a new drag by the same device as the last one.
    void BeginDrag();

    UIComponent& owner_;
    bool scrolling_ = false;       // set from the first step of a scroll to its end
    bool deadZonePassed_ = false;  // set once the crown has turned far enough in this scroll
    int accumulatedRotation_ = 0;  // pixels by which the crown has turned in this scroll
    std::shared_ptr<OnDragListener> listener_;
    bool listensAlongX_ = true;
    bool listensAlongY_ = true;
    std::shared_ptr<OnDragListener> activeListener_;  // null while the component gets the scroll
    LoopTimer finishTimer_;

    // The drag.
    bool dragging_ = false;               // set from BeginDrag to EndDrag
    bool hasDraggedSinceFinger_ = false;  // set by BeginDrag, reset by YieldDragToFinger
    bool byCrown_ = false;                // whether the last drag was by the crown, not the wheel
    Vector2<double> dragPoint_;           // not rounded: slow turns make steps of less than a pixel
    const std::unique_ptr<VelocityDetector> velocity_;
};

}  // namespace KIVO::QOR
