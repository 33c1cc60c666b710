#include "kivo_qor_components_Platform.h"
#include "kivo_qor_utils_MemoryCleanerRegistry.h"
#include "kivo_qor_utils_SystemSettingsHelper.h"
#include "qor/device/platform.h"
#include "qorcoreui/timer/app_config.h"
#include "qorcoreui_adapter/host/jobj_holder.h"
#include "qorcoreui_adapter/jni/native.h"

using namespace KIVO::QOR;

#define NATIVE_CLASS kivo_qor_utils_SystemSettingsHelper

/// While this is set, a component whose gesture wins a finger also takes the touch away from the
/// components inside it.
STATIC_NATIVE(void, nativeBindTouchWithGesture, jboolean bound) {
    AppConfig::isTouchGestureBound_ = bound;
}

STATIC_NATIVE(jboolean, nativeIsTouchBoundWithGesture) {
    return AppConfig::isTouchGestureBound_;
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_components_Platform

STATIC_NATIVE(jint, nativeGetPlatformType) {
    return Platform::GetPlatformType();
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_utils_MemoryCleanerRegistry

/// Always returns 0: the engine does not count references for the host.
STATIC_NATIVE(jint, nativeGetRefCount) {
    return ReferenceRecord::refCnt_;
}
