#include "kivo_qor_components_BaseItemProvider.h"
#include "qor/jni/widget/data/ui_base_item_provider_proxy.h"
#include "qorcoreui_adapter/jni/native.h"
#include "qorcoreui_adapter/thread/release_on_ui_thread.h"

using namespace KIVO::QOR;

#define NATIVE_CLASS kivo_qor_components_BaseItemProvider

NATIVE(jlong, nativeGetHandle) {
    return ToHandle(new UIBaseItemProviderProxy(env, hostSelf));
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_components_BaseItemProvider_00024Cleaner

STATIC_NATIVE(void, nativeRelease, jlong handle) {
    if (handle != 0) {
        ReleaseOnUiThread(FromHandle<UIBaseItemProviderProxy>(handle));
    }
}
