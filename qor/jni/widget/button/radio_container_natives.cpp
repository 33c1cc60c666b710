#include "kivo_qor_components_RadioContainer.h"
#include "qor/jni/callback/jni_callback.h"
#include "qor/widget/button/ui_radio_container.h"
#include "qorcoreui_adapter/jni/native.h"

using namespace KIVO::QOR;

namespace {

constexpr Receiver<UIRadioContainer> SELF;

}  // namespace

#define NATIVE_CLASS kivo_qor_components_RadioContainer

STATIC_NATIVE(jlong, nativeGetRadioContainerHandle) {
    return ToHandle(new UIRadioContainer());
}

NATIVE(void, nativeRadioContainerSetChecked, jlong handle, jint index) {
    if (UIRadioContainer* group = SELF(handle)) {
        group->SetCheckedButtonByIndex(static_cast<size_t>(index));  // -1 becomes NO_INDEX
    }
}

CALL(void, nativeRadioContainerClear, Clear)
// Despite its name, returns an index.
GETTER(nativeRadioContainerGetCheckedId, jint, GetCheckedIndex)
LISTENER(nativeSetRadioContainerCallback, SetOnCheckedChangedCallback, "mMarkListener",
         "Lkivo/qor/components/RadioContainer$CheckedStateChangedListener;", "onCheckedChanged",
         "(Lkivo/qor/components/RadioContainer;I)V")
