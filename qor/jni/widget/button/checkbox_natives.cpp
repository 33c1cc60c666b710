#include "kivo_qor_components_Checkbox.h"
#include "qor/widget/button/ui_checkbox.h"
#include "qorcoreui_adapter/jni/native.h"

using namespace KIVO::QOR;

namespace {

constexpr Receiver<UICheckbox> SELF;

}  // namespace

#define NATIVE_CLASS kivo_qor_components_Checkbox

STATIC_NATIVE(jlong, nativeGetCheckboxHandle) {
    return ToHandle(new UICheckbox());
}

SETTER(nativeSetButtonElement, jlong, SetButtonElement)
