#pragma once

#include <bitset>
#include <list>
#include <vector>

#include "base/shared_data_pointer.h"
#include "qor/event/touch_event.h"

namespace KIVO::QOR {

class UIComponent;
class UIComponentContainer;

/// Takes part in a touch for one component. The TouchEventDispatcher has a tree of consumers, one
/// for each component that a touch has reached.
///
/// Each event goes through the tree twice:
/// 1. Down, with one of the Dispatch functions. Each component is asked whether it forwards the
///    event to its children (`ForwardTouch`). The down of a finger creates the consumers below.
/// 2. Up, with Consume. The innermost components get the event first (`OnTouchEvent`), and their
///    parents only if no child consumes it.
///
/// A component can lose the touch in three ways:
/// - SetIntercept: an ancestor or the system takes the touch away. The component gets a cancel and
///   no further events.
/// - MarkDetached: the component has left the scene. CancelDetached sends the cancel later.
/// - Remove: the consumer tracks no more pointers, or the touch has ended. Sends no cancel.
///
/// Listeners may remove components while the tree is walked. So Remove only marks the consumers,
/// and Prune deletes them later.
class TouchConsumer {
public:
    using Pointers = std::bitset<TouchEvent::MAX_POINTERS>;

    explicit TouchConsumer(UIComponent& component);

    /// Returns null after Remove or MarkDetached, and once the component is destroyed.
    UIComponent* GetComponent() const { return detached_ ? nullptr : component_.Get(); }
    /// Returns the tracked pointers: bit n stands for the id n.
    const Pointers& GetPointers() const { return pointers_; }
    bool HasPointer(int pointerId) const {
        return TouchEvent::IsValidPointerId(pointerId) && pointers_[pointerId];
    }
    /// Returns whether the event changes a pointer that this consumer tracks.
    bool IsTracking(const TouchEvent& event) const {
        return (pointers_ & GetChangedPointers(event)).any();
    }
    /// Returns whether the component has left the scene or its parent since the touch reached it.
    bool IsExpired() const;
    /// Returns whether the component lets its children have the touch.
    bool IsActuallyForward() const;

    // ---- Down the tree

    /// Handles the down of this consumer's first pointer. Creates a consumer for the child under
    /// the pointer, and so on, as far as the components forward the event. The event must have a
    /// changed pointer.
    void DispatchPrimaryDown(const TouchEvent& event);
    /// Handles the down of a further pointer: passes it to an existing consumer below, or creates
    /// new ones. The event must have a changed pointer.
    void DispatchOtherDown(const TouchEvent& event);
    /// Handles a move or an up.
    void Dispatch(const TouchEvent& event);
    /// Calls SetIntercept for all consumers below this one.
    void DispatchCancel(const TouchEvent& event);
    /// Despite its name, ends the touch for the component: its listeners get a cancel and no
    /// further events, and its gestures are cancelled.
    void SetIntercept(const TouchEvent& event);
    /// Sends a cancel to each component that has left the scene or its parent, and to all below it.
    /// Removes their consumers. Does not end their gestures: GesturePointer cancels the gestures of
    /// components that have left the window.
    void CancelDetached(const TouchEvent& event);

    // ---- Up the tree

    /// Offers the event to the components below, and to this one if none of them consumes it.
    /// Returns whether a component has consumed it.
    bool Consume(const TouchEvent& event);

    // ---- Taking the touch over from the children

    /// Sets whether the components from this one down to `component` must forward the touch.
    /// Returns false if `component` is neither here nor below.
    bool RequestForceForward(const UIComponent& component, bool force);
    /// Lets the component take the touch over from its children. With the next event, SetIntercept
    /// is called for them. Returns false if the component must forward the touch.
    bool TryIntercept();

    // ---- The tree

    /// Searches this consumer and those below. Returns null if there is none for the component.
    TouchConsumer* FindConsumer(const UIComponent& component);
    /// Appends the consumers that track the pointer, each after its children.
    void BuildConsumerList(int pointerId, std::vector<const TouchConsumer*>& list) const;
    /// Called when the pointer is up. Removes the consumers that track no other pointer.
    void Clear(int pointerId);
    /// Called when the component has left the scene. The consumer stays detached, even if the
    /// component comes back.
    void MarkDetached() { detached_ = true; }
    /// Removes this consumer and all below it from the touch.
    void Remove();
    bool IsRemoved() const { return removed_; }
    /// Deletes the removed consumers below this one. Must not be called while the tree is walked.
    void Prune();
    void Dump() const;

private:
    /// What the component did with its first event. This holds for the whole touch.
    enum class Touch { UNDECIDED, CONSUMED, DECLINED };

    /// Returns all pointers of a move, or the one that went down or up.
    static Pointers GetChangedPointers(const TouchEvent& event);
    /// Returns the event with only the pointers that this consumer tracks. If it tracks only one,
    /// the down of that pointer is a first down, and its up a last up.
    TouchEvent SplitEvent(const TouchEvent& event) const;
    /// Asks the component whether it forwards the event, and returns whether the event goes on to
    /// the children. When the component stops forwarding, sends them a cancel.
    bool Forward(const TouchEvent& event);
    /// Offers the event to this component alone.
    bool HandleTouch(const TouchEvent& event);
    /// Calls CancelListeners for this consumer and all below it.
    void CancelListenersFromHereDown(const TouchEvent& event);
    /// Sends a cancel to the component's listeners, which get no further events.
    void CancelListeners(const TouchEvent& event);
    /// Returns null if the component is not a container, or no longer exists.
    UIComponentContainer* GetContainer() const;
    /// Returns the child under the pointer that went down, or null.
    UIComponent* HitTest(const TouchEvent& down) const;

    std::list<TouchConsumer> children_;
    Pointers pointers_;
    SharedDataPointer<UIComponent> component_;
    const UIComponentContainer* creationParent_;  // may no longer exist; only compared
    Touch touch_ = Touch::UNDECIDED;
    bool forward_ = true;        // the component forwards the touch to its children
    bool cancelled_ = false;     // the component has got a cancel, and gets no further events
    bool forceForward_ = false;  // the component must forward the touch
    bool takesOver_ = false;     // takes the touch from the children with the next event
    bool detached_ = false;
    bool removed_ = false;
};

}  // namespace KIVO::QOR
