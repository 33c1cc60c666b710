#include "kivo_qor_components_ToggleButton.h"
#include "qor/widget/button/ui_toggle_button.h"
#include "qorcoreui_adapter/jni/native.h"

using namespace KIVO::QOR;

namespace {

constexpr Receiver<UIToggleButton> SELF;

}  // namespace

#define NATIVE_CLASS kivo_qor_components_ToggleButton

STATIC_NATIVE(jlong, nativeGetToggleButtonHandle) {
    return ToHandle(new UIToggleButton());
}

SETTER(nativeSetToggleButtonTextOn, jstring, SetTextOn)
GETTER(nativeGetToggleButtonTextOn, jstring, GetTextOn)
SETTER(nativeSetToggleButtonTextOff, jstring, SetTextOff)
GETTER(nativeGetToggleButtonTextOff, jstring, GetTextOff)
