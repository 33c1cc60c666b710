#include "kivo_qor_components_listcomponent_LaneInfoHelper.h"
#include "qor/jni/list/ui_lane_info_helper_proxy.h"
#include "qorcoreui_adapter/jni/native.h"
#include "qorcoreui_adapter/thread/release_on_ui_thread.h"

using namespace KIVO::QOR;

namespace {

constexpr Receiver<UILaneInfoHelper> SELF;

}  // namespace

#define NATIVE_CLASS kivo_qor_components_listcomponent_LaneInfoHelper

NATIVE(jlong, nativeGetHandle) {
    return ToHandle(new UILaneInfoHelperProxyImpl(env, hostSelf));
}

// Calls the function of the base class. The proxy's override would call the host's getLaneIndex,
// which calls this native.
CALL(jint, nativeGetLaneIndex, UILaneInfoHelper::GetLaneIndex, jint, jint)

CALL(jint, nativeGetLaneGroupIndex, GetLaneGroupIndex, jint, jint)
SETTER(nativeSetLaneIndexCacheEnabled, jboolean, SetLaneIndexCacheEnabled)
GETTER(nativeIsLaneIndexCacheEnabled, jboolean, IsLaneIndexCacheEnabled)
SETTER(nativeSetLaneGroupIndexCacheEnabled, jboolean, SetLaneGroupIndexCacheEnabled)
GETTER(nativeIsLaneGroupIndexCacheEnabled, jboolean, IsLaneGroupIndexCacheEnabled)

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_components_listcomponent_LaneInfoHelper_00024LaneInfoHelperCleaner

STATIC_NATIVE(void, nativeRelease, jlong handle) {
    ReleaseOnUiThread(SELF(handle));
}
