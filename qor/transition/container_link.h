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

}  // namespace KIVO::QOR
