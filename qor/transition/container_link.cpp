#include "qor/transition/container_link.h"

#include <utility>

namespace KIVO::QOR {

bool MoveComponent(UIComponent& component, UIComponentContainer* destination, int index) {
    if (UIComponentContainer* parent = component.GetParent()) {
        parent->RemoveComponent(&component);
    }
    if (component.GetParent() != nullptr || destination == nullptr) {
        return false;
    }
    const bool exists = std::cmp_less(index, destination->GetChildCount());
    destination->AddComponent(&component, exists ? index : -1);
    return component.GetParent() == destination;
}

}  // namespace KIVO::QOR
