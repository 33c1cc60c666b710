#include "kivo_qor_components_Button.h"
#include "qor/widget/button/ui_button.h"
#include "qorcoreui_adapter/jni/native.h"

using namespace KIVO::QOR;

#define NATIVE_CLASS kivo_qor_components_Button

STATIC_NATIVE(jlong, nativeGetButtonHandle) {
    return ToHandle(new UIButton());
}
