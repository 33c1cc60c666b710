// The desktop has no native surfaces: these keep the host class linking, and read no argument.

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
