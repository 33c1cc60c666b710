#include "kivo_qor_components_PositionLayout.h"
#include "qor/component/ui_component_container.h"
#include "qorcoreui_adapter/jni/native.h"

using namespace KIVO::QOR;

#define NATIVE_CLASS kivo_qor_components_PositionLayout

STATIC_NATIVE(jlong, nativeGetHandle) {
    // Without a layout manager, a container leaves its children where they are.
    return ToHandle(new UIComponentContainer());
}
