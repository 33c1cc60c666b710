#pragma once

#include <jni.h>

#include <string>

#include "qor/component/ui_component_container.h"
#include "qor/layout/ui_flex_layout_manager.h"

namespace KIVO::QOR {

/// A container whose children the host measures and places. Its type id is that of any container.
class UIFlexLayout : public UIComponentContainer {
public:
    UIFlexLayout();

    std::string GetClassName() const override { return "UIFlexLayout"; }

    /// Null while the container has another manager, or none.
    UIFlexLayoutManager* GetFlexLayoutManager() const;
    /// The manager's. Without it nothing happens.
    void SetFlexContainer(JNIEnv* env, jobject componentContainer, jobject flexContainer);

private:
    UIFlexLayoutManager manager_;
};

}  // namespace KIVO::QOR
