#pragma once

#include "qor/component/ui_component_container.h"

namespace KIVO::QOR {

/// The root of a window's own scene, which shows the window's background.
class UIViewRoot : public UIComponentContainer {
    QOR_TYPE(UIViewRoot, UIComponentContainer)

public:
    UIViewRoot() { SetClassName("UIViewRoot"); }  // the name in log messages

    /// Returns the name for the accessibility service.
    std::string GetClassName() const override { return "UIViewRoot"; }
};

}  // namespace KIVO::QOR
