// Drag and drop, for components and containers. The root stores the drag with its source, the
// component that has started it.
//
// 1. StartDragAndDrop adds the shadow, a component that follows the finger, to the root. It sends
//    STARTED to all components.
// 2. OnDragAndDropUpdate moves the shadow. It sends ENTERED and EXITED to the components that the
//    finger enters and leaves, and LOCATION to all.
// 3. The drag ends with a drop, in OnDragAndDropEnd, or without one, in AbandonDragAndDrop. Both
//    call FinishDragAndDrop, which sends ENDED to all components and removes the shadow.
//
// Any listener may end the drag. So the steps 1 and 2 check after each listener that the drag still
// has this source.

#include <algorithm>
#include <ranges>
#include <utility>
#include <vector>

#include "base/call_if_set.h"
#include "base/logger.h"
#include "qor/component/drag_event.h"
#include "qor/component/drag_feedback_provider.h"
#include "qor/component/input_state.h"
#include "qor/component/own_coordinates.h"
#include "qor/component/ui_component_container.h"
#include "qor/component/ui_floating_layout_config.h"

namespace KIVO::QOR {
namespace {

DragEvent MakeEvent(DragEvent::Action action, const Vector2<int>& point) {
    return {action, static_cast<float>(point.x), static_cast<float>(point.y)};
}

Vector2<int> GetFinger(const LongPressInfo& info) {
    return {TruncToInt(info.globalPoint.x), TruncToInt(info.globalPoint.y)};
}

void ClearDragState(UIComponent& component) {
    component.SetDragResponded(false);
    component.SetDragEntered(false);
}

/// `input` is the input state of the component. Only members of UIComponent can read it, so they
/// pass it to this function.
bool CallDragCallback(UIComponent& component, const InputState& input, const DragEvent& event) {
    return CallIfSet(input.onDragEvent, &component, event.action, event.x, event.y);
}

/// Adds the shadow to the root as a floating child.
void AddShadow(UIComponentContainer& root, UIComponent& shadow) {
    shadow.SetDropTarget(false);  // or it would be found in place of the component below it
    UIFloatingLayoutConfig floating(shadow.GetLayoutConfig()->width,
                                    shadow.GetLayoutConfig()->height);
    root.AddComponent(&shadow, &floating);
}

/// Sends an event that is for all components to `branch` and those below it. A branch that takes
/// STARTED is marked as responded until it takes ENDED, or until the next drag starts.
bool DispatchToBranch(UIComponent& branch, UIComponent* target, const DragEvent& event) {
    if (event.action == DragEvent::STARTED) {
        ClearDragState(branch);
    }
    if (!branch.OnDrag(target, event)) {
        return false;
    }
    if (event.action == DragEvent::STARTED) {
        branch.SetDragResponded(true);
    } else if (event.action == DragEvent::ENDED) {
        ClearDragState(branch);
    }
    return true;
}

/// Sends ENDED to those of `listeners` that have left the root since they got STARTED.
void SendEndedOutsideRoot(UIComponentContainer& root,
                          const std::vector<SharedDataPointer<UIComponent>>& listeners,
                          const DragEvent& ended) {
    for (const SharedDataPointer<UIComponent>& listener : listeners) {
        const bool hasLeftRoot = listener && !listener->IsWithin(root);
        if (!hasLeftRoot || listener->IsBeingDestroyed()) {
            continue;
        }
        // Call only this listener: those below it are in the list too.
        const bool isTaken = listener->UIComponent::OnDrag(&root, ended);
        if (!isTaken) {
            continue;
        }
        // The containers around a component that has responded are marked too.
        for (UIComponent* component = listener.Get(); component != nullptr;
             component = component->GetParent()) {
            ClearDragState(*component);
        }
    }
}

}  // namespace

void UIComponent::SetOnDragEventCallback(
    std::function<bool(UIComponent*, int, float, float)> callback) {
    EditInputState().onDragEvent = std::move(callback);
}

Vector2<int> UIComponent::GetShadowComponentStartPosition() const {
    return GetLocationOnScreen();
}

Vector2<int> UIComponent::GetShadowComponentUpdatePosition(const LongPressInfo& info) const {
    const Vector2<int> finger = GetFinger(info);
    return {SaturatingSubtract(finger.x, TruncToInt(info.startX)),
            SaturatingSubtract(finger.y, TruncToInt(info.startY))};
}

bool UIComponent::IsDragging() const {
    return static_cast<bool>(GetInputState().drag.source);
}

UIComponentContainer* UIComponent::GetRootOfRunningDrag() const {
    UIComponent* root = GetInputState().dragRoot.Get();
    const bool isSource = root != nullptr && root->GetInputState().drag.source == this;
    return isSource ? static_cast<UIComponentContainer*>(root) : nullptr;
}

// Start, moves and end. ---------------------------------------------------------------------------

bool UIComponent::StartDragAndDrop(DragFeedbackProvider& provider) {
    if (!IsLongPressActive()) {
        LogError("Component not ready for Drag&Drop. No recognizer which send moving events");
        return false;
    }
    UIComponentContainer* root = GetSceneRoot();
    if (root == nullptr) {
        LogError("root is null.");
        return false;
    }
    UIComponent* const shadow = provider.GetView();
    if (shadow == nullptr) {
        LogError("shadowComponent is null.");
        return false;
    }
    root->EndRunningDrag();        // a window has only one drag at a time
    if (GetSceneRoot() != root) {  // a listener of the other drag may have removed this component
        return false;
    }

    const Vector2<int> start = GetShadowComponentStartPosition();
    EditInputState().dragRoot.SetPointer(root);
    root->EditInputState().drag = {.source = this,
                                   .shadow = shadow,
                                   .zones = {},
                                   .point = start,
                                   .afterwards = {},
                                   .listeners = {}};
    AddShadow(*root, *shadow);
    if (root != this) {  // the shadow of a root stays at its own position until the finger moves
        shadow->SetPosition(ScreenToPosition(*shadow, start));
    }
    // A listener may have ended the drag while the shadow was added.
    return GetRootOfRunningDrag() == root &&
           root->OnDrag(this, MakeEvent(DragEvent::STARTED, start));
}

void UIComponent::EndRunningDrag() {
    if (UIComponent* source = GetInputState().drag.source.Get()) {
        source->AbandonDragAndDrop();
    }
    // AbandonDragAndDrop does nothing for a drag that is just being dropped, so remove that here.
    RemoveDragAndDrop();
}

UIComponent* UIComponent::GetDragShadow() const {
    return GetInputState().drag.shadow.Get();
}

bool UIComponent::IsDragSource(const UIComponent& item) const {
    const UIComponent* const root = GetSceneRoot();
    const UIComponent* const source =
        root != nullptr ? root->GetInputState().drag.source.Get() : nullptr;
    return source != nullptr && source->IsWithin(item);
}

void UIComponent::CallWhenDragEnds(Action then) {
    GetSceneRoot()->EditInputState().drag.afterwards.push_back(std::move(then));
}

void UIComponent::OnDragAndDropUpdate(const LongPressInfo& info) {
    UIComponentContainer* root = GetRootOfRunningDrag();
    if (root == nullptr) {
        if (GetSceneRoot() == nullptr) {
            LogError("OnDragAndDropUpdate: root is null.");
        }
        return;
    }
    const auto isRunning = [this, root] { return GetRootOfRunningDrag() == root; };
    InputState::Drag& drag = root->EditInputState().drag;
    const Vector2<int> point = GetFinger(info);
    drag.point = point;

    // Move the shadow.
    if (drag.shadow) {
        drag.shadow->SetPosition(
            ScreenToPosition(*drag.shadow, GetShadowComponentUpdatePosition(info)));
        if (isRunning()) {
            HandleShadowComponentUpdate(info);
        }
    }
    if (!isRunning()) {
        return;
    }
    // Send the events.
    drag.UpdateZones(*root);
    if (isRunning()) {
        root->OnDrag(root, MakeEvent(DragEvent::LOCATION, point));
    }
}

void InputState::Drag::UpdateZones(UIComponentContainer& root) {
    // The component under the finger is a zone, and so are its ancestors.
    std::vector<SharedDataPointer<UIComponent>> currentZones;
    for (UIComponent* component = root.FindZOrderedComponentByPoint(point.x, point.y);
         component != nullptr; component = component->GetParent()) {
        currentZones.emplace_back(component);
    }
    const auto previousZones = std::exchange(zones, currentZones);
    // A listener may move, end or replace the drag, which changes `point` and `source`. Once the
    // source is another one, send no more events.
    const UIComponent* const dragSource = source.Get();
    const auto sendEvent = [&, at = point](UIComponent& zone, DragEvent::Action action) {
        if (dragSource == source.Get()) {
            root.OnDrag(&zone, MakeEvent(action, at));
        }
    };
    for (const SharedDataPointer<UIComponent>& zone : previousZones) {
        if (zone && zone->IsDragEntered() &&
            std::ranges::find(currentZones, zone) == currentZones.end()) {
            sendEvent(*zone, DragEvent::EXITED);
        }
    }
    for (const SharedDataPointer<UIComponent>& zone : currentZones | std::views::reverse) {
        if (zone && !zone->IsDragEntered()) {
            sendEvent(*zone, DragEvent::ENTERED);
        }
    }
}

void UIComponent::OnDragAndDropEnd(const LongPressInfo& info) {
    UIComponentContainer* root = GetRootOfRunningDrag();
    if (root == nullptr) {
        if (GetSceneRoot() == nullptr) {
            LogError("OnDragAndDropEnd:root is null.");
        }
        return;
    }
    // A drop often moves or removes the source, which must not end the drag a second time.
    input_->dragRoot.SetPointer(nullptr);
    const Vector2<int> point = GetFinger(info);
    const DragEvent dropped = MakeEvent(DragEvent::DROPPED, point);
    UIComponent* const target = root->FindZOrderedComponentByPoint(point.x, point.y);
    // If the target's own callback does not take the drop, its ancestors may take it. Whether or
    // not one of them does, the target then handles the shadow: a text field inserts the dragged
    // text.
    if (!CallDragCallback(*target, target->GetInputState(), dropped)) {
        root->OnDrag(target->GetParent(), dropped);
        target->HandleShadowComponentDrop(info);
    }
    FinishDragAndDrop(*root, point);
}

void UIComponent::AbandonDragAndDrop() {
    UIComponentContainer* root = GetRootOfRunningDrag();
    if (root == nullptr) {
        return;
    }
    input_->dragRoot.SetPointer(nullptr);
    FinishDragAndDrop(*root, root->GetInputState().drag.point);
}

void UIComponent::FinishDragAndDrop(UIComponentContainer& root, const Vector2<int>& point) {
    const DragEvent ended = MakeEvent(DragEvent::ENDED, point);
    SendEndedOutsideRoot(root, std::exchange(root.EditInputState().drag.listeners, {}), ended);
    DispatchToBranch(root, &root, ended);
    root.RemoveDragAndDrop();
}

void InputState::Drag::RemoveShadow(UIComponentContainer& root) {
    UIComponent* const component = std::exchange(shadow, {}).Get();
    if (component == nullptr) {
        return;
    }
    component->SetDropTarget(true);
    if (component->GetParent() != &root) {
        return;
    }
    // The next parent must be able to lay out the component, so it stops floating. If it does not
    // float, a listener has already set a configuration for that parent.
    if (IsFloating(*component)) {
        const UILayoutConfig& floating = *component->GetLayoutConfig();
        const UILayoutConfig plain(floating.width, floating.height);
        component->SetLayoutConfig(&plain);
    }
    root.RemoveComponent(component);
    root.ClearDisappearingComponent(component);  // a shadow also appears without an animation
}

void UIComponent::RemoveDragAndDrop() {
    if (input_ == nullptr) {
        return;
    }
    InputState::Drag endedDrag = std::exchange(input_->drag, {});
    for (const SharedDataPointer<UIComponent>& zone : endedDrag.zones) {
        if (zone && !zone->IsBeingDestroyed()) {
            zone->SetDragEntered(false);
        }
    }
    endedDrag.RemoveShadow(static_cast<UIComponentContainer&>(*this));
    for (const Action& action : endedDrag.afterwards) {
        action();
    }
}

// Dispatch. ---------------------------------------------------------------------------------------

bool UIComponent::OnDrag(UIComponent* target, const DragEvent& event) {
    if (event.IsForAll()) {
        UIComponentContainer* const root = GetSceneRoot();
        if (event.action == DragEvent::STARTED && GetInputState().onDragEvent && root != nullptr) {
            root->EditInputState().drag.listeners.emplace_back(this);
        }
        return CallDragCallback(*this, GetInputState(), event);
    }
    if (target == nullptr) {
        return false;
    }
    if (event.action == DragEvent::DROPPED) {
        return CallDragCallback(*target, target->GetInputState(), event) ||
               OnDrag(target->GetParent(), event);
    }
    // The event is ENTERED or EXITED.
    if (!target->GetInputState().onDragEvent) {
        return false;
    }
    target->SetDragEntered(event.action == DragEvent::ENTERED);
    return CallDragCallback(*target, target->GetInputState(), event);
}

bool UIComponentContainer::OnDrag(UIComponent* target, const DragEvent& event) {
    bool isTaken = UIComponent::OnDrag(target, event);
    if (event.IsForAll()) {
        ForEachVirtualChild(
            [&](UIComponent& child) { isTaken |= DispatchToBranch(child, target, event); });
    }
    return isTaken;
}

}  // namespace KIVO::QOR
