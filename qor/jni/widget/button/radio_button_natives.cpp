#include "kivo_qor_components_RadioButton.h"
#include "qor/widget/button/ui_radio_button.h"
#include "qorcoreui_adapter/jni/native.h"

using namespace KIVO::QOR;

#define NATIVE_CLASS kivo_qor_components_RadioButton

STATIC_NATIVE(jlong, nativeGetRadioButtonHandle) {
    return ToHandle(new UIRadioButton());
}
