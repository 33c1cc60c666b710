// Drag and drop, for components and containers. The root stores the drag with its source, the
// component that has started it. Any listener may end the drag, so each step after a listener first
// checks that the drag still has this source.

#include <algorithm>
#include <ranges>
#include <utility>
#include <vector>

#include "base/call_if_set.h"
#include "base/logger.h"
#include "qor/component/drag_event.h"
#include "qor/component/drag_feedback_provider.h"
#include "qor/component/input_state.h"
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

bool CallDragCallback(UIComponent& component, const InputState& input, const DragEvent& event) {
    return CallIfSet(input.onDragEvent, &component, event.action, event.x, event.y);
}

/// Sends an event that is for all components to `branch` and those below it. The branch counts as
/// responded if it returns true for the start.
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

UIComponentContainer* UIComponent::GetDragRoot() const {
    UIComponent* root = GetInputState().dragRoot.Get();
    const bool carries = root != nullptr && root->GetInputState().drag.source == this;
    return carries ? static_cast<UIComponentContainer*>(root) : nullptr;
}

// The life of a drag. -----------------------------------------------------------------------------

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
    if (UIComponent* other =
            root->GetInputState().drag.source.Get()) {  // a window has one at a time
        other->AbandonDragAndDrop();
    }
    root->RemoveDragAndDrop();  // one that is being dropped
    if (GetSceneRoot() != root) {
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
    shadow->SetDropTarget(false);
    UIFloatingLayoutConfig floating(shadow->GetLayoutConfig()->width,
                                    shadow->GetLayoutConfig()->height);
    root->AddComponent(shadow, &floating);
    if (root != this) {
        shadow->SetPosition(FromScreen(*shadow, start));
    }
    return GetDragRoot() == root && root->OnDrag(this, MakeEvent(DragEvent::STARTED, start));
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
    UIComponentContainer* root = GetDragRoot();
    if (root == nullptr) {
        if (GetSceneRoot() == nullptr) {
            LogError("OnDragAndDropUpdate: root is null.");
        }
        return;
    }
    const auto goesOn = [this, root] { return GetDragRoot() == root; };
    InputState::Drag& drag = root->EditInputState().drag;
    const Vector2<int> point = drag.point = GetFinger(info);

    // 1. The shadow follows the finger.
    if (drag.shadow) {
        drag.shadow->SetPosition(FromScreen(*drag.shadow, GetShadowComponentUpdatePosition(info)));
        if (goesOn()) {
            HandleShadowComponentUpdate(info);
        }
    }
    if (!goesOn()) {
        return;
    }
    // 2. The zones get an enter or an exit, and all components get the location.
    drag.UpdateZones(*root);
    if (goesOn()) {
        root->OnDrag(root, MakeEvent(DragEvent::LOCATION, point));
    }
}

void InputState::Drag::UpdateZones(UIComponentContainer& root) {
    // Each zone covers what lies in it.
    std::vector<SharedDataPointer<UIComponent>> found;
    for (UIComponent* each = root.FindZOrderedComponentByPoint(point.x, point.y); each != nullptr;
         each = each->GetParent()) {
        found.emplace_back(each);
    }
    const auto left = std::exchange(zones, found);
    const UIComponent* const carrier = source.Get();
    const auto tell = [&, at = point](UIComponent& zone, DragEvent::Action action) {
        if (carrier == source.Get()) {  // or else a listener has ended the drag
            root.OnDrag(&zone, MakeEvent(action, at));
        }
    };
    for (const SharedDataPointer<UIComponent>& zone : left) {
        if (zone && zone->IsDragEntered() && std::ranges::find(found, zone) == found.end()) {
            tell(*zone, DragEvent::EXITED);
        }
    }
    for (const SharedDataPointer<UIComponent>& zone : found | std::views::reverse) {
        if (zone && !zone->IsDragEntered()) {
            tell(*zone, DragEvent::ENTERED);
        }
    }
}

void UIComponent::OnDragAndDropEnd(const LongPressInfo& info) {
    UIComponentContainer* root = GetDragRoot();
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
    // Unless its own callback takes the drop, the target may get dragged text, whatever those
    // around it return.
    if (!CallDragCallback(*target, target->GetInputState(), dropped)) {
        root->OnDrag(target->GetParent(), dropped);
        target->HandleShadowComponentDrop(info);
    }
    FinishDragAndDrop(*root, point);
}

void UIComponent::AbandonDragAndDrop() {
    UIComponentContainer* root = GetDragRoot();
    if (root == nullptr) {
        return;
    }
    input_->dragRoot.SetPointer(nullptr);
    FinishDragAndDrop(*root, root->GetInputState().drag.point);
}

void UIComponent::FinishDragAndDrop(UIComponentContainer& root, const Vector2<int>& point) {
    const DragEvent ended = MakeEvent(DragEvent::ENDED, point);
    for (const SharedDataPointer<UIComponent>& each :
         std::exchange(root.EditInputState().drag.listeners, {})) {
        const bool isOutOfReach = each && each != &root && !each->IsDescendantOf(&root);
        if (!isOutOfReach || each->IsBeingDestroyed() || !each->UIComponent::OnDrag(&root, ended)) {
            continue;
        }
        // A container has responded through its children.
        for (UIComponent* link = each.Get(); link != nullptr; link = link->GetParent()) {
            ClearDragState(*link);
        }
    }
    DispatchToBranch(root, &root, ended);
    root.RemoveDragAndDrop();
}

void InputState::Drag::RemoveShadow(UIComponentContainer& root) {
    UIComponent* const carried = std::exchange(shadow, {}).Get();
    if (carried == nullptr) {
        return;
    }
    carried->SetDropTarget(true);
    if (carried->GetParent() != &root) {
        return;
    }
    if (IsFloating(*carried)) {  // or else a listener has prepared it for its next parent
        const UILayoutConfig& floating = *carried->GetLayoutConfig();
        const UILayoutConfig plain(floating.width, floating.height);
        carried->SetLayoutConfig(&plain);  // its next parent arranges it again
    }
    root.RemoveComponent(carried);
}

void UIComponent::RemoveDragAndDrop() {
    if (input_ == nullptr) {
        return;
    }
    InputState::Drag last = std::exchange(input_->drag, {});
    for (const SharedDataPointer<UIComponent>& zone : last.zones) {
        if (zone && !zone->IsBeingDestroyed()) {
            zone->SetDragEntered(false);
        }
    }
    last.RemoveShadow(static_cast<UIComponentContainer&>(*this));
    for (const Action& action : last.afterwards) {
        action();
    }
}

// Delivery. ---------------------------------------------------------------------------------------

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
    if (!target->GetInputState().onDragEvent) {
        return false;
    }
    target->SetDragEntered(event.action == DragEvent::ENTERED);
    return CallDragCallback(*target, target->GetInputState(), event);
}

bool UIComponentContainer::OnDrag(UIComponent* target, const DragEvent& event) {
    bool answer = UIComponent::OnDrag(target, event);
    if (event.IsForAll()) {
        ForEachVirtualChild(
            [&](UIComponent& child) { answer |= DispatchToBranch(child, target, event); });
    }
    return answer;
}

}  // namespace KIVO::QOR
