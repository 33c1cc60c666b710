#include "kivo_qor_components_listcomponent_ListAdornment.h"
#include "qor/jni/list/ui_list_adornment_proxy.h"
#include "qorcoreui_adapter/jni/native.h"
#include "qorcoreui_adapter/thread/release_on_ui_thread.h"

namespace KIVO::QOR {

#define NATIVE_CLASS kivo_qor_components_listcomponent_ListAdornment

NATIVE(jlong, nativeGetHandle) {
    // A host listener may be running, and still use the objects that the engine has found for it.
    const HostCall host(HostCall::KEEP_FOUND_OBJECTS);
    return host ? ToHandle<UIListAdornment>(new UIListAdornmentProxy(host, hostSelf)) : 0;
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_components_listcomponent_ListAdornment_00024ListAdornmentCleaner

STATIC_NATIVE(void, nativeRelease, jlong handle) {
    ReleaseOnUiThread(FromHandle<UIListAdornment>(handle));
}

}  // namespace KIVO::QOR
