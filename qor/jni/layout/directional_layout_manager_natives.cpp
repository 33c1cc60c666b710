#include "kivo_qor_components_DirectionalLayoutManager.h"
#include "qor/layout/ui_directional_layout_manager.h"
#include "qorcoreui_adapter/jni/native.h"

using namespace KIVO::QOR;

#define NATIVE_CLASS kivo_qor_components_DirectionalLayoutManager

STATIC_NATIVE(jlong, nativeGetHandle) {
    return ToHandle(new UIDirectionalLayoutManager());
}
