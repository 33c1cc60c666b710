#include "qor/editing/focus_walk.h"

#include <unordered_set>

#include "qor/component/ui_component_container.h"
#include "qor/component/window_scene_manager.h"

namespace KIVO::QOR {

namespace {

/// Returns the next component in the focus order, or null. If a list has to lay out further items
/// to find it, runs the layouts at once.
UIComponent* FindNext(UIComponent& from, UIComponent::FocusSide side) {
    constexpr int MAX_LAYOUTS = 10;
    UIComponentContainer* const root = from.GetSceneRoot();
    UIComponent* next = from.FindNextFocus(side);
    // If a list has to lay out the next item first, FindNextFocus returns null, and the focus is
    // pending for the list. The item can be found after a layout.
    for (int i = 0; i < MAX_LAYOUTS && next == nullptr && from.FindPendingFocus() != nullptr; ++i) {
        // A pending focus would go to the item with that layout, even if the item is not editable.
        WindowFocus::Of(from)->SetPending(nullptr);
        root->LayOutForKey();
        next = from.FindNextFocus(side);
    }
    return next;
}

}  // namespace

UIComponent* FindNextEditable(UIComponent& from, UIComponent::FocusSide side) {
    std::unordered_set<const UIComponent*> visited;
    for (UIComponent* next = FindNext(from, side); next != nullptr && visited.insert(next).second;
         next = FindNext(*next, side)) {
        if (next->isCurrentViewEditable()) {
            return next;
        }
    }
    return nullptr;
}

bool TakeFocus(UIComponent& component) {
    if (!component.IsFocusable() || component.IsFocused()) {
        return false;
    }
    component.RequestFocus();
    return true;
}

void StartInputAt(UIComponent& component) {
    component.RequestFocus();
    if (const std::shared_ptr<WindowSceneManager> window = component.GetWindowSceneManager()) {
        window->StartInputMethod();
    }
}

void StopInputAt(const UIComponent& component) {
    if (const std::shared_ptr<WindowSceneManager> window = component.GetWindowSceneManager()) {
        window->StopInputMethod();
    }
}

}  // namespace KIVO::QOR
