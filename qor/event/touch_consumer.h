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
/// Components hear events while the tree is walked, and may leave it then. So a branch is first
/// only cut off, and stays where it is, deaf, until Prune.
class TouchConsumer {
public:
    using Pointers = std::bitset<TouchEvent::MAX_POINTERS>;

    explicit TouchConsumer(UIComponent& component);

    /// Null once it is cut off or lost, or the component is gone.
    UIComponent* GetComponent() const { return lost_ ? nullptr : component_.Get(); }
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
    /// Intercepts all below it.
    void DispatchCancel(const TouchEvent& event);
    /// The component gets a cancel, its gestures are aborted, and it hears no more.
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
    /// The pointer is up. Who had no other one is cut off.
    void Clear(int pointerId);
    /// Its component has left the scene, whether or not it comes back.
    void MarkDetached() { lost_ = true; }
    /// Cuts it off, with all below it.
    void Remove();
    bool IsRemoved() const { return removed_; }
    /// Frees what was cut off below it. Not while the tree is walked.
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
    bool PassOn(const TouchEvent& event);
    bool HandleTouch(const TouchEvent& event);
    void CancelAll(const TouchEvent& event);
    /// Tells the component's listeners, who hear no more.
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
    bool lost_ = false;
    bool removed_ = false;
};

}  // namespace KIVO::QOR
