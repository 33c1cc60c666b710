#pragma once

#include "base/shared_data_pointer.h"
#include "qor/component/ui_component_container.h"

namespace KIVO::QOR {

/// A weak link to a container. It is null as soon as the destructor of the container begins.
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

/// Drops the animations that the container's layout transition has prepared, but not started.
void AbandonSetup(const UIComponentContainer& container);

// The layout transitions of the containers do not animate what these two functions do.

/// Removes the component from its parent, if it has one.
void RemoveFromParent(UIComponent& component);
/// Removes the component from its parent, if it has one, and adds it to `destination`. An index of
/// -1, or beyond the last child, appends it.
///
/// Returns whether the component is in `destination` now. A listener may have moved it elsewhere.
bool MoveComponent(UIComponent& component, UIComponentContainer& destination, int index = -1);

}  // namespace KIVO::QOR
