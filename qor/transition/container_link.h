#pragma once

#include "base/shared_data_pointer.h"
#include "qor/component/ui_component_container.h"

namespace KIVO::QOR {

/// A weak link to a container. It reads null from the start of the container's destructor.
class ContainerLink {
public:
    ContainerLink(UIComponentContainer* container = nullptr) : link_(container) {}

    UIComponentContainer* Get() const {
        return link_ && !link_->IsBeingDestroyed() ? static_cast<UIComponentContainer*>(link_.Get())
                                                   : nullptr;
    }
    UIComponentContainer* operator->() const { return Get(); }
    explicit operator bool() const { return Get() != nullptr; }

private:
    SharedDataPointer<UIComponent> link_;
};

/// The container's transition forgets what it has not started.
void AbandonSetup(const UIComponentContainer& container);

/// Takes the component from its parent, if it has one, and adds it to `destination`, if there is
/// one. An index beyond the children appends, as -1 does. Transitions of the two containers take no
/// notice. False when it has not arrived, which a listener may see to.
bool MoveComponent(UIComponent& component, UIComponentContainer* destination, int index = -1);

}  // namespace KIVO::QOR
