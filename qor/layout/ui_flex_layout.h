#pragma once

#include <jni.h>

#include <string>

#include "qor/component/ui_component_container.h"
#include "qor/layout/ui_flex_layout_manager.h"

namespace KIVO::QOR {

/// A container whose children the host measures and places: see UIFlexLayoutManager. It has no type
/// id of its own, so QorDynamicCast finds only a UIComponentContainer.
class UIFlexLayout : public UIComponentContainer {
public:
    UIFlexLayout();

    std::string GetClassName() const override { return "UIFlexLayout"; }

    /// Returns null if the container has another manager or none.
    UIFlexLayoutManager* GetFlexLayoutManager() const;
    /// Calls SetFlexContainer of the manager. Does nothing if there is no flex layout manager.
    void SetFlexContainer(JNIEnv* env, jobject componentContainer, jobject flexContainer);

private:
    UIFlexLayoutManager manager_;
};

}  // namespace KIVO::QOR
