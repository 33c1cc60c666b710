// The desktop has no native surfaces, so the handle of a Surface is 0. The other natives exist only
// so that the host class can be used: they do nothing, and return true.

#include "kivo_qor_graphics_Surface.h"
#include "qorcoreui_adapter/jni/native.h"

namespace KIVO::QOR {

#define NATIVE_CLASS kivo_qor_graphics_Surface

STATIC_NATIVE(jlong, nativeGetSurfaceHandle) {
    return 0;
}

STATIC_NATIVE(jboolean, nativeBindToTextureHolder, jlong, jlong) {
    return JNI_TRUE;
}

STATIC_NATIVE(jboolean, nativeShowRawImage, jlong, jbyteArray, jint, jint, jint) {
    return JNI_TRUE;
}

STATIC_NATIVE(jboolean, nativeMarshalling, jlong, jlong) {
    return JNI_TRUE;
}

STATIC_NATIVE(jboolean, nativeUnMarshalling, jlong, jlong) {
    return JNI_TRUE;
}

STATIC_NATIVE(void, nativeSyncCanvasDrawCalls, jlong) {}

STATIC_NATIVE(void, nativeClearRecordOp, jlong) {}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_graphics_Surface_00024SurfaceCleaner

STATIC_NATIVE(void, nativeRelease, jlong) {}

}  // namespace KIVO::QOR
