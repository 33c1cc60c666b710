#include "qor/editing/focus_walk.h"

#include <unordered_set>

#include "qor/component/ui_component_container.h"
#include "qor/component/window_scene_manager.h"

namespace KIVO::QOR {

namespace {

/// Not only what is laid out: a list may have to bring the next item first.
UIComponent* FindNext(UIComponent& from, UIComponent::FocusSide side) {
    constexpr int MOST_LAYOUTS = 10;
    UIComponentContainer* const root = from.GetSceneRoot();
    UIComponent* next = from.FindNextFocus(side);
    for (int i = 0; i < MOST_LAYOUTS && next == nullptr && from.FindPendingFocus() != nullptr;
         ++i) {
        WindowFocus::Of(from)->SetPending(
            nullptr);  // the list would hand the focus to a button, too
        root->LayOutForKey();
        next = from.FindNextFocus(side);
    }
    return next;
}

}  // namespace

UIComponent* FindNextEditable(UIComponent& from, UIComponent::FocusSide side) {
    std::unordered_set<const UIComponent*> met;
    for (UIComponent* next = FindNext(from, side); next != nullptr && met.insert(next).second;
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
