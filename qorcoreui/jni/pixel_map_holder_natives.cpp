/*
 * Connects the Java class PixelMapHolder to a native PlatformBitmap, which is made from a pixel
 * map object, can upload its texture, and is released by the cleaner. Uploading and resetting
 * silently do nothing for a handle of 0.
 */
#include "kivo_qor_render_PixelMapHolder.h"
#include "qorcoreui_adapter/image/platform_bitmap.h"
#include "qorcoreui_adapter/jni/host_values.h"
#include "qorcoreui_adapter/jni/native.h"
#include "qorcoreui_adapter/thread/release_on_ui_thread.h"

using namespace KIVO::QOR;

namespace {

KIVO::Media::PixelMap* ReadPixelMap(JNIEnv* env, jobject source) {
    return HostValues::ReadPixelMap(env, source, "Canvas jni: pixelMapObject is null");
}

}  // namespace

#define NATIVE_CLASS kivo_qor_render_PixelMapHolder

STATIC_NATIVE(jlong, nativeGetPlatformBitmapHandle, jobject jPixelMap) {
    return ToHandle(new PlatformBitmap(ReadPixelMap(env, jPixelMap)));
}

STATIC_NATIVE(void, nativeUploadTexture, jlong handle) {
    if (handle != 0) {
        FromHandle<PlatformBitmap>(handle)->UploadTexture();
    }
}

// Replaces the pixel map inside the existing bitmap, so the handle stays the same.
STATIC_NATIVE(void, nativeResetPixelMap, jlong handle, jobject jPixelMap) {
    if (handle != 0) {
        FromHandle<PlatformBitmap>(handle)->SetPixelMap(ReadPixelMap(env, jPixelMap));
    }
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_render_PixelMapHolder_00024PixelMapHolderCleaner

STATIC_NATIVE(void, nativePixelMapHolderRelease, jlong handle) {
    // The bitmap is not deleted directly here, since the cleaner may call from another thread.
    ReleaseOnUiThread(FromHandle<PlatformBitmap>(handle));  // a layer may still show the bitmap
}
