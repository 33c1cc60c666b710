/*
 * Follows a touch through a tree of nodes, which each stand for a component and the fingers it
 * tracks. An event first goes down the tree, where ForwardTouch of a container helps decide
 * whether its children get it. Consume then works from the innermost nodes up, and asks a parent
 * only if no child has consumed the event. Listeners may destroy components during these calls, so
 * Remove only marks nodes, and Prune erases them later.
 */
#include "qor/event/touch_consumer.h"

#include <algorithm>

#include "base/logger.h"
#include "base/numbers.h"
#include "qor/component/ui_component_container.h"
#include "qor/gesture/gesture_detector.h"

namespace KIVO::QOR {

// The parent is kept for IsExpired: a component that moves to another parent drops out of this
// touch, although it may still be in the scene.
TouchConsumer::TouchConsumer(UIComponent& component)
    : component_(&component), creationParent_(component.GetParent()) {}

TouchConsumer::Pointers TouchConsumer::GetChangedPointers(const TouchEvent& event) {
    Pointers pointers;
    if (event.action == TouchAction::MOVE) {
        for (const TouchPointer& pointer : event.GetPointers()) {
            // The id becomes a bit index, so it must be in range. Fingers 0 and 2 set bits 0 and
            // 2.
            if (TouchEvent::IsValidPointerId(pointer.id)) {
                pointers.set(pointer.id);
            }
        }
    } else if (const TouchPointer* changed = event.GetChangedPointer()) {
        pointers.set(changed->id);
    }
    return pointers;
}

bool TouchConsumer::IsExpired() const {
    return detached_ || !component_ || !component_->IsAddedToScene() ||
           component_->GetParent() != creationParent_;
}

bool TouchConsumer::IsActuallyForward() const {
    // True implies that there is a container, which HitTest uses without a null check.
    return forward_ && !cancelled_ && GetContainer() != nullptr;
}

UIComponentContainer* TouchConsumer::GetContainer() const {
    if (!component_ || !component_->IsComponentContainer()) {
        return nullptr;
    }
    return static_cast<UIComponentContainer*>(component_.Get());
}

UIComponent* TouchConsumer::HitTest(const TouchEvent& down) const {
    const Vector2<float> position = down.GetChangedPointer()->position;
    return GetContainer()->GetTopVisibleChild(TruncToInt(position.x), TruncToInt(position.y));
}

TouchEvent TouchConsumer::SplitEvent(const TouchEvent& event) const {
    const auto tracked = static_cast<int>(pointers_.count());
    if (event.action == TouchAction::MOVE && event.pointerCount == tracked &&
        GetChangedPointers(event) == pointers_) {
        return event;  // has only the tracked pointers
    }

    // Leave out the other pointers.
    TouchEvent split = event;
    split.pointerCount = 0;
    split.actionIndex = 0;
    for (const TouchPointer& pointer : event.GetPointers()) {
        if (!HasPointer(pointer.id)) {
            continue;
        }
        // The index has to follow the changed pointer to its new place. If finger 2 goes down
        // beside 0 and 1, and the node tracks 1 and 2, its index changes from 2 to 1, and the mask
        // becomes 6.
        if (&pointer == event.GetChangedPointer()) {
            split.actionIndex = split.pointerCount;
        }
        split.pointers[split.pointerCount++] = pointer;
    }
    split.trackedPointerMask = static_cast<uint32_t>(pointers_.to_ulong());

    // For the component, its only pointer is the first to go down and the last to go up.
    if (tracked == 1 && event.action == TouchAction::OTHER_DOWN) {
        split.action = TouchAction::FIRST_DOWN;
    } else if (tracked == 1 && event.action == TouchAction::OTHER_UP) {
        split.action = TouchAction::LAST_UP;
    }
    return split;
}

// ---- Down the tree

void TouchConsumer::DispatchPrimaryDown(const TouchEvent& event) {
    pointers_.set(event.GetChangedPointer()->id);
    forward_ = component_->ForwardTouch(SplitEvent(event));
    // A component that is no container, or that a listener has just destroyed, has no children to
    // try, whatever forward_ says.
    if (!IsActuallyForward()) {
        return;
    }
    if (UIComponent* child = HitTest(event)) {
        children_.emplace_back(*child).DispatchPrimaryDown(event);
    }
}

void TouchConsumer::DispatchOtherDown(const TouchEvent& event) {
    pointers_.set(event.GetChangedPointer()->id);
    if (!Forward(event)) {
        return;
    }
    // The finger joins the touch of the child under it, or begins one there. If it is beside all
    // children, or the container does not split touches, it joins the touch of the first child.
    UIComponent* const child = GetContainer()->IsTouchEventSplitable() ? HitTest(event) : nullptr;
    // Neither search finds a removed node: Remove has set its component to null and its flag to
    // true.
    const auto branch = child != nullptr
                            ? std::ranges::find(children_, child, &TouchConsumer::GetComponent)
                            : std::ranges::find(children_, false, &TouchConsumer::removed_);
    if (branch != children_.end()) {
        branch->DispatchOtherDown(event);
    } else if (child != nullptr) {
        children_.emplace_back(*child).DispatchPrimaryDown(event);
    }
}

void TouchConsumer::Dispatch(const TouchEvent& event) {
    if (!Forward(event)) {
        return;
    }
    for (TouchConsumer& child : children_) {
        if (child.IsTracking(event)) {
            child.Dispatch(event);
        }
    }
}

bool TouchConsumer::Forward(const TouchEvent& event) {
    if (cancelled_) {
        return false;
    }
    // The component still gets events here after forward_ has become false; just its children no
    // longer do.
    const bool componentForwards = !IsExpired() && component_->ForwardTouch(SplitEvent(event));
    const bool continuesForwarding = (componentForwards || forceForward_) && !takesOver_;
    if (forward_ && !continuesForwarding) {
        // This function never sets it to true again, so the children cannot rejoin the touch after
        // their cancel.
        forward_ = false;
        DispatchCancel(event);
    }
    return IsActuallyForward();
}

void TouchConsumer::DispatchCancel(const TouchEvent& event) {
    // Also goes below children that are already cancelled or expired, as SetIntercept does nothing
    // for those but their own children may still have the touch.
    for (TouchConsumer& child : children_) {
        child.SetIntercept(event);  // ends the touch for the child
        child.DispatchCancel(event);
    }
}

void TouchConsumer::SetIntercept(const TouchEvent& event) {
    if (IsExpired() || cancelled_) {
        return;
    }
    LogDebug("SetIntercept %s", component_->GetDescription());
    // The listeners may destroy the component. Its gestures still have to end.
    const std::shared_ptr<GestureDetector> detector = component_->GetGestureDetector();
    CancelListeners(event);
    detector->CancelGestures();
}

void TouchConsumer::CancelListeners(const TouchEvent& event) {
    // Set before the listeners run, so that a nested SetIntercept returns at once and does not
    // cancel twice.
    cancelled_ = true;
    TouchEvent cancel = event;
    cancel.action = TouchAction::CANCEL;
    cancel.phase = TouchEvent::PHASE_CANCEL;
    if (event.GetChangedPointer() == nullptr) {
        cancel.actionIndex = 0;  // listeners may use it as an index
    }
    // A component has two touch listeners. ForwardTouch calls one, and OnTouchEvent the other.
    component_->ForwardTouch(cancel);
    // OnTouchEvent gets the cancel only if it has consumed the touch. ForwardTouch may have
    // destroyed the component, so it is checked again.
    if (component_ && touch_ == Touch::CONSUMED) {
        component_->OnTouchEvent(cancel);
    }
}

void TouchConsumer::CancelDetached(const TouchEvent& event) {
    // An expired node takes its whole branch along, even nodes whose own parent has not changed.
    if (IsExpired()) {
        CancelListenersFromHereDown(event);
        Remove();
        return;
    }
    for (TouchConsumer& child : children_) {
        child.CancelDetached(event);
    }
}

void TouchConsumer::CancelListenersFromHereDown(const TouchEvent& event) {
    if (component_ && !cancelled_) {
        CancelListeners(event);
    }
    for (TouchConsumer& child : children_) {
        child.CancelListenersFromHereDown(event);
    }
}

// ---- Up the tree

bool TouchConsumer::Consume(const TouchEvent& event) {
    bool consumed = false;
    for (TouchConsumer& child : children_) {
        // The |= does not stop at the first success: a move of two fingers on two children reaches
        // both.
        consumed |= child.IsTracking(event) && child.Consume(event);
    }
    return consumed || HandleTouch(event);
}

bool TouchConsumer::HandleTouch(const TouchEvent& event) {
    if (IsExpired() || cancelled_ || touch_ == Touch::DECLINED) {
        return false;
    }
    const bool consumed = component_->OnTouchEvent(SplitEvent(event));
    // The first answer counts for the rest of the touch. After true for the down, false for a move
    // still returns true here; after false for the down, OnTouchEvent gets no later events.
    if (touch_ == Touch::UNDECIDED) {
        touch_ = consumed ? Touch::CONSUMED : Touch::DECLINED;
    }
    return touch_ == Touch::CONSUMED;
}

// ---- Taking the touch over from the children

bool TouchConsumer::RequestForceForward(const UIComponent& component, bool force) {
    // Marks the path from this node to the component. If the component is a grandchild, its parent
    // and this node are marked too, but not the parent's siblings.
    const bool isHereOrBelow =
        GetComponent() == &component || std::ranges::any_of(children_, [&](TouchConsumer& child) {
            return child.RequestForceForward(component, force);
        });
    if (isHereOrBelow) {
        forceForward_ = force;
    }
    return isHereOrBelow;
}

bool TouchConsumer::TryIntercept() {
    if (!IsActuallyForward()) {
        return true;  // the children do not get the touch
    }
    if (forceForward_) {
        return false;
    }
    // Takes effect at the next Forward, which then cancels the children.
    takesOver_ = true;
    return true;
}

// ---- The tree

TouchConsumer* TouchConsumer::FindConsumer(const UIComponent& component) {
    if (GetComponent() == &component) {
        return this;
    }
    for (TouchConsumer& child : children_) {
        if (TouchConsumer* found = child.FindConsumer(component)) {
            return found;
        }
    }
    return nullptr;
}

// Lists inner nodes before outer ones, as Consume asks them. The pointers are valid until Prune
// erases the nodes.
void TouchConsumer::BuildConsumerList(int pointerId,
                                      std::vector<const TouchConsumer*>& list) const {
    if (!HasPointer(pointerId)) {
        return;
    }
    for (const TouchConsumer& child : children_) {
        child.BuildConsumerList(pointerId, list);
    }
    list.push_back(this);
}

void TouchConsumer::Clear(int pointerId) {
    // A finger is added to a parent before its child, so a node without it has no node below that
    // tracks it.
    if (!HasPointer(pointerId)) {
        return;
    }
    for (TouchConsumer& child : children_) {
        child.Clear(pointerId);
    }
    if (pointers_.reset(pointerId).none()) {
        Remove();
    }
}

void TouchConsumer::Remove() {
    removed_ = true;
    component_.SetPointer(nullptr);
    pointers_.reset();
    for (TouchConsumer& child : children_) {
        child.Remove();
    }
}

// Destroys nodes, so it must not run during a loop over children_ or while a list from
// BuildConsumerList is in use.
void TouchConsumer::Prune() {
    children_.remove_if([](const TouchConsumer& child) { return child.removed_; });
    for (TouchConsumer& child : children_) {
        child.Prune();
    }
}

// Logs this node alone. The value after "intercept" is cancelled_, not takesOver_.
void TouchConsumer::Dump() const {
    LogDebug("TouchConsumer %s, touch %d, forward %d, intercept %d, forceForward %d",
             component_ ? component_->GetDescription() : "[NULL]", static_cast<int>(touch_),
             forward_, cancelled_, forceForward_);
}

}  // namespace KIVO::QOR
