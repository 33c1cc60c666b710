#include "kivo_qor_components_FlexLayout.h"
#include "qor/layout/ui_flex_layout.h"
#include "qorcoreui_adapter/jni/native.h"
#include "qorcoreui_adapter/thread/release_on_ui_thread.h"

using namespace KIVO::QOR;

namespace {

constexpr Receiver<UIFlexLayout> SELF;

}  // namespace

#define NATIVE_CLASS kivo_qor_components_FlexLayout

STATIC_NATIVE(jlong, nativeGetHandle) {
    return ToHandle(new UIFlexLayout());
}

/// `componentContainer` returns the children, `flexContainer` measures and places them.
NATIVE(void, nativeSetFlexContainer, jlong handle, jobject componentContainer,
       jobject flexContainer) {
    if (UIFlexLayout* layout = SELF(handle)) {
        layout->SetFlexContainer(env, componentContainer, flexContainer);
    }
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_components_FlexLayout_00024FlexLayoutCleaner

STATIC_NATIVE(void, nativeFlexLayoutRelease, jlong handle) {
    ReleaseOnUiThread(SELF(handle));
}
