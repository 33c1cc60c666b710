#include "qor/editing/focus_walk.h"

#include <unordered_set>

#include "qor/component/ui_component_container.h"
#include "qor/component/window_scene_manager.h"

namespace KIVO::QOR {

UIComponent* FindNextEditable(UIComponent& from, UIComponent::FocusSide side) {
    std::unordered_set<const UIComponent*> visited;
    for (UIComponent* next = from.FindNextFocus(side);
         next != nullptr && visited.insert(next).second; next = next->FindNextFocus(side)) {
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
