/*
 * Creates textures for the Java class Texture, either from a size and formats or from a pixel map
 * object, and deletes them for its cleaner. The pixel map of an existing texture can be replaced
 * while its handle stays the same.
 */
#include "kivo_qor_render_Texture.h"
#include "qorcoreui_adapter/image/qor_texture.h"
#include "qorcoreui_adapter/jni/host_values.h"
#include "qorcoreui_adapter/jni/native.h"

using namespace KIVO::QOR;

namespace {

// Shared by the creation from a size and by the release.
constexpr const char* NO_TEXTURE = "JNI: texture is nullptr";

KIVO::Media::PixelMap* ReadPixelMap(JNIEnv* env, jobject source) {
    return HostValues::ReadPixelMap(env, source, "Texture jni: pixelMap is null");
}

}  // namespace

#define NATIVE_CLASS kivo_qor_render_Texture

STATIC_NATIVE(jlong, nativeGetTextureHandle, jint width, jint height, jint colorType,
              jint alphaType) {
    // The casts do not check the numbers, so the Java constants must match the values of these
    // enums.
    return ToHandle(CreateQORTexture(width, height, static_cast<QORTexture::ColorType>(colorType),
                                     static_cast<QORTexture::AlphaType>(alphaType)),
                    NO_TEXTURE);
}

STATIC_NATIVE(jlong, nativeGetTextureHandleWithPixelMap, jobject jPixelMap) {
    return ToHandle(CreateQORTextureWithPixelMap(ReadPixelMap(env, jPixelMap)));
}

STATIC_NATIVE(void, nativeResetPixelMap, jlong handle, jobject jPixelMap) {
    // A handle of 0 is skipped without a log entry, unlike in nativeTextureRelease, which passes a
    // message.
    if (handle != 0) {
        FromHandle<QORTexture>(handle)->ResetPixelMap(ReadPixelMap(env, jPixelMap));
    }
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_render_Texture_00024TextureCleaner

STATIC_NATIVE(void, nativeTextureRelease, jlong handle) {
    QORTexture* texture = nullptr;
    if (RequireObject(handle, texture, NO_TEXTURE)) {
        delete texture;  // recorded drawings have copies, which share its pixels
    }
}
