#include "kivo_qor_components_AbsButton.h"
#include "qor/jni/callback/jni_callback.h"
#include "qor/widget/button/ui_abs_button.h"
#include "qorcoreui_adapter/jni/native.h"

using namespace KIVO::QOR;

namespace {

constexpr Receiver<UIAbsButton> SELF;

}  // namespace

#define NATIVE_CLASS kivo_qor_components_AbsButton

SETTER(nativeSetChecked, jboolean, SetChecked)
GETTER(nativeIsChecked, jboolean, IsChecked)
CALL(void, nativeToggle, Toggle)
SETTER(nativeSetStateElement, jlong, SetButtonElement)
SETTER(nativeSetTextColorOn, jint, SetTextColorOn)
GETTER(nativeGetTextColorOn, jint, GetTextColorOn)
SETTER(nativeSetTextColorOff, jint, SetTextColorOff)
GETTER(nativeGetTextColorOff, jint, GetTextColorOff)
LISTENER(nativeSetCheckedListener, SetOnCheckedStateChangedCallback, "mListener",
         "Lkivo/qor/components/AbsButton$CheckedStateChangedListener;", "onCheckedChanged",
         "(Lkivo/qor/components/AbsButton;Z)V")
