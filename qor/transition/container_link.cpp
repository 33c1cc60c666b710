/*
 * Takes components out of their parent and puts them into another container, and after a change
 * makes the container's transition, if it has one, abandon its setup.
 */
#include "qor/transition/container_link.h"

#include <utility>

#include "qor/component/i_component_transition.h"

namespace KIVO::QOR {

void AbandonSetup(const UIComponentContainer& container) {
    if (IComponentTransition* transition = container.GetComponentTransition()) {
        transition->AbandonSetup();
    }
}

void RemoveFromParent(UIComponent& component) {
    if (UIComponentContainer* parent = component.GetParent()) {
        parent->RemoveComponent(&component);
        AbandonSetup(*parent);  // or the parent's layout transition would animate the removal
    }
}

bool MoveComponent(UIComponent& component, UIComponentContainer& destination, int index) {
    RemoveFromParent(component);
    if (component.GetParent() != nullptr) {
        return false;  // a listener has given it another parent
    }
    constexpr int APPEND = -1;
    // The count is taken after the removal: if the component was one of 3 children of the
    // destination, index 2 now appends. Comparing by value keeps -1 below the count even if that
    // is unsigned.
    const bool isBeyondLast = std::cmp_greater_equal(index, destination.GetChildCount());
    destination.AddComponent(&component, isBeyondLast ? APPEND : index);
    AbandonSetup(destination);
    return component.GetParent() == &destination;
}

}  // namespace KIVO::QOR
