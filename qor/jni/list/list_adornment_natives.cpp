#include "kivo_qor_components_listcomponent_ListAdornment.h"
#include "qor/jni/list/ui_list_adornment_proxy.h"
#include "qorcoreui_adapter/jni/native.h"
#include "qorcoreui_adapter/thread/release_on_ui_thread.h"

namespace KIVO::QOR {

#define NATIVE_CLASS kivo_qor_components_listcomponent_ListAdornment

NATIVE(jlong, nativeGetHandle) {
    // KEEP_FOUND_OBJECTS: this call looks up no host objects with HostCall::Find. To release found
    // objects would release those that a call around this one still uses.
    const HostCall host(HostCall::KEEP_FOUND_OBJECTS);
    return host ? ToHandle<UIListAdornment>(new UIListAdornmentProxy(host, self)) : 0;
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_components_listcomponent_ListAdornment_00024ListAdornmentCleaner

STATIC_NATIVE(void, nativeRelease, jlong handle) {
    ReleaseOnUiThread(FromHandle<UIListAdornment>(handle));
}

}  // namespace KIVO::QOR
