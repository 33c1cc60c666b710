#include "qor/transition/container_link.h"

#include <utility>

namespace KIVO::QOR {

bool MoveComponent(UIComponent& component, const ContainerLink& destination, int index) {
    // Listeners hear of both steps, and may destroy whatever holds the link.
    const ContainerLink target = destination;
    const SharedDataPointer<UIComponent> moved(&component);
    if (UIComponentContainer* parent = component.GetParent()) {
        parent->RemoveComponent(&component);
    }
    if (!moved || moved->GetParent() != nullptr || !target) {
        return false;
    }
    target->AddComponent(&component, std::cmp_less(index, target->GetChildCount()) ? index : -1);
    return moved && target && moved->GetParent() == target.Get();
}

}  // namespace KIVO::QOR
