#pragma once

#include "qor/component/ui_component_container.h"

namespace KIVO::QOR {

/// The type of all containers whose children are the items of a data provider. Layout managers give
/// such items all the room along the direction of scrolling.
class UIBaseDataComponent : public UIComponentContainer {
    QOR_TYPE(UIBaseDataComponent, UIComponentContainer)
};

}  // namespace KIVO::QOR
