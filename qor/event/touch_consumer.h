#pragma once

#include <bitset>
#include <list>
#include <vector>

#include "base/shared_data_pointer.h"
#include "qor/event/touch_event.h"

namespace KIVO::QOR {

class UIComponent;
class UIComponentContainer;

/// One component's part in a touch, and a node of the TouchEventDispatcher's tree.
///
/// Listeners run while the tree is walked, and may remove components. So Remove only marks a
/// branch, which gets no more events until Prune frees it.
class TouchConsumer {
public:
    using Pointers = std::bitset<TouchEvent::MAX_POINTERS>;

    explicit TouchConsumer(UIComponent& component);

    /// Null after Remove or MarkDetached, or when the component is destroyed.
    UIComponent* GetComponent() const { return detached_ ? nullptr : component_.Get(); }
    /// By their ids.
    const Pointers& GetPointers() const { return pointers_; }
    bool HasPointer(int pointerId) const {
        return TouchEvent::IsValidPointerId(pointerId) && pointers_[pointerId];
    }
    /// Whether the event is about one of its pointers.
    bool IsTracking(const TouchEvent& event) const { return (pointers_ & PointersOf(event)).any(); }
    /// Whether its component has left the scene, or its parent, since the touch reached it.
    bool IsExpired() const;
    /// Whether children of its component get the touch.
    bool IsActuallyForward() const;

    // ---- Down the tree. A down must have a changed pointer.

    /// For the first pointer of this consumer: makes consumers below it, down to the innermost
    /// component under the pointer.
    void DispatchPrimaryDown(const TouchEvent& event);
    /// For a further pointer: hands it to an existing consumer below, or makes new ones.
    void DispatchOtherDown(const TouchEvent& event);
    /// Moves and ups.
    void Dispatch(const TouchEvent& event);
    /// Calls SetIntercept for all consumers below this one.
    void DispatchCancel(const TouchEvent& event);
    /// Despite its name, ends the touch for the component: its listeners get a cancel and no
    /// further events, and its gestures are cancelled.
    void SetIntercept(const TouchEvent& event);
    /// Sends a cancel to each consumer whose component has left and to all below it, and removes
    /// them. Their gestures end by themselves.
    void CancelDetached(const TouchEvent& event);

    // ---- Up the tree

    /// Offers the event to the components below, and to its own when none of those consumes it.
    bool Consume(const TouchEvent& event);

    // ---- Who keeps the touch

    /// For the component's consumer and all above it. False when it is not here or below.
    bool RequestForceForward(const UIComponent& component, bool force);
    /// False when forwarding is forced. Otherwise it stops forwarding with the next event.
    bool TryIntercept();

    // ---- The tree

    /// Here or below; null when there is none.
    TouchConsumer* FindConsumer(const UIComponent& component);
    /// Appends those who track the pointer, each after its children.
    void BuildConsumerList(int pointerId, std::vector<const TouchConsumer*>& list) const;
    /// Call it when the pointer is up. Removes the consumers that had no other one.
    void Clear(int pointerId);
    /// Call it when the component has left the scene. The consumer stays detached, even if the
    /// component comes back.
    void MarkDetached() { detached_ = true; }
    /// Removes this consumer and all below it from the touch.
    void Remove();
    bool IsRemoved() const { return removed_; }
    /// Frees the removed consumers below this one. Do not call it while the tree is walked.
    void Prune();
    void Dump() const;

private:
    /// The first event that reaches a component decides for the whole touch.
    enum class Touch { UNDECIDED, CONSUMED, DECLINED };

    /// The pointers that have moved, or the one that went down or up.
    static Pointers PointersOf(const TouchEvent& event);
    /// The event with only its pointers.
    TouchEvent SplitEvent(const TouchEvent& event) const;
    /// Asks the component whether it forwards the event. False only for the event with which it
    /// stops forwarding; the children then get a cancel.
    bool Forward(const TouchEvent& event);
    /// Whether the event goes on to the children. Cancels them when forwarding stops.
    bool ForwardOrCancelChildren(const TouchEvent& event);
    bool HandleTouch(const TouchEvent& event);
    void CancelAll(const TouchEvent& event);
    /// Sends a cancel to the component's listeners, which get no further events.
    void Cancel(const TouchEvent& event);
    /// Null for a component that is no container, or is gone.
    UIComponentContainer* GetContainer() const;
    /// The child under the pointer that went down; null when there is none.
    UIComponent* HitTest(const TouchEvent& down) const;

    std::list<TouchConsumer> children_;
    Pointers pointers_;
    SharedDataPointer<UIComponent> component_;
    const UIComponentContainer* creationParent_;  // only compared
    Touch touch_ = Touch::UNDECIDED;
    bool forward_ = true;
    bool intercept_ = false;
    bool forceForward_ = false;
    bool interceptRequested_ = false;
    bool detached_ = false;
    bool removed_ = false;
};

}  // namespace KIVO::QOR
