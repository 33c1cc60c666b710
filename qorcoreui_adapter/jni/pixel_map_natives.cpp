/*
 * Lets the host create, decode, read, write and free pixel maps through handles. A handle leads to
 * a PixelMapManager, which in turn holds the pixel map, so there are two steps of release:
 * nativeReleasePixels drops the pixel map but keeps the handle usable, and nativeRelease deletes
 * the manager, after which the handle must not be used again. The natives that read or write go
 * through FindPixelMap, and return 0 or false once the pixel map is gone.
 */
#include <sstream>

#include "kivo_media_image_PixelMap.h"
#include "platform/image/image_source.h"
#include "platform/image/pixel_map_manager.h"
#include "qorcoreui_adapter/host/jni_arrays.h"
#include "qorcoreui_adapter/jni/native.h"

using namespace KIVO::QOR;
using KIVO::Media::PixelMap;
using KIVO::Media::PixelMapManager;

namespace {

constexpr const char* NO_PIXEL_MAP = "PixelMap jni: pixelMap is nullptr";

/// Finds the pixel map of a host object, whose handle leads to a PixelMapManager. Returns false for
/// handle 0, and logs an error. Also returns false if nativeReleasePixels has released the pixel
/// map.
bool FindPixelMap(jlong handle, PixelMap*& pixelMap) {
    PixelMapManager* manager = nullptr;
    if (!RequireObject(handle, manager, NO_PIXEL_MAP)) {
        return false;
    }
    pixelMap = manager->pixelMap.Get();
    return pixelMap != nullptr;
}

// Passes the ownership of the pixel map to a new manager. A null pixel map, from a failed creation
// or decoding, becomes handle 0.
jlong ToPixelMapHandle(std::unique_ptr<PixelMap> pixelMap) {
    return pixelMap == nullptr ? 0 : ToHandle(new PixelMapManager{pixelMap.release()});
}

/// Returns the number of pixels. Each has four bytes, since the host's pixel maps come from
/// nativeCreate or from a decoded picture.
size_t CountPixels(const PixelMap& pixelMap) {
    // For example, a pixel map of 2 x 3 pixels has 24 bytes, which gives 6.
    return pixelMap.GetByteCount() / sizeof(jint);
}

}  // namespace

#define NATIVE_CLASS kivo_media_image_PixelMap

STATIC_NATIVE(jlong, nativeCreate, jint width, jint height) {
    return ToPixelMapHandle(PixelMap::Create({width, height, KIVO::Media::PixelFormat::BGRA_8888,
                                              KIVO::Media::AlphaType::PREMULTIPLIED}));
}

STATIC_NATIVE(jlong, nativeDecode, jbyteArray jEncoded) {
    if (jEncoded == nullptr) {
        return 0;
    }
    const jsize size = env->GetArrayLength(jEncoded);
    // The bytes are copied, and the stream below takes over the copy, so decoding does not depend
    // on the Java array.
    std::string encoded(size, '\0');
    env->GetByteArrayRegion(jEncoded, 0, size, reinterpret_cast<jbyte*>(encoded.data()));
    uint32_t error = 0;
    const auto source = KIVO::Media::ImageSource::CreateImageSource(
        std::make_unique<std::istringstream>(std::move(encoded)), /*options=*/{}, error);
    return source == nullptr
               ? 0
               : ToPixelMapHandle(source->CreatePixelMap(/*index=*/0, /*options=*/{}, error));
}

STATIC_NATIVE(jint, nativeGetWidth, jlong handle) {
    PixelMap* pixelMap = nullptr;
    return FindPixelMap(handle, pixelMap) ? pixelMap->GetWidth() : 0;
}

STATIC_NATIVE(jint, nativeGetHeight, jlong handle) {
    PixelMap* pixelMap = nullptr;
    return FindPixelMap(handle, pixelMap) ? pixelMap->GetHeight() : 0;
}

STATIC_NATIVE(jboolean, nativeReadPixels, jlong handle, jintArray out) {
    PixelMap* pixelMap = nullptr;
    return FindPixelMap(handle, pixelMap) &&
           WriteArray(env, out, reinterpret_cast<const jint*>(pixelMap->GetPixels()),
                      CountPixels(*pixelMap));
}

STATIC_NATIVE(jboolean, nativeWritePixels, jlong handle, jintArray pixels) {
    PixelMap* pixelMap = nullptr;
    // CountPixels needs the pixel map, so FindPixelMap has to come first. The array is checked
    // before BeginWriting, so a rejected array can't leave a BeginWriting without its EndWriting.
    if (!FindPixelMap(handle, pixelMap) || !HasElements(env, pixels, CountPixels(*pixelMap))) {
        return JNI_FALSE;
    }
    pixelMap->BeginWriting();
    env->GetIntArrayRegion(pixels, 0, static_cast<jsize>(CountPixels(*pixelMap)),
                           reinterpret_cast<jint*>(pixelMap->GetPixels()));
    pixelMap->EndWriting();
    return JNI_TRUE;
}

STATIC_NATIVE(void, nativeReleasePixels, jlong handle) {
    PixelMapManager* manager = nullptr;
    if (RequireObject(handle, manager, NO_PIXEL_MAP)) {
        // The manager stays, so the host still has to call nativeRelease.
        manager->pixelMap = nullptr;
    }
}

STATIC_NATIVE(void, nativeRelease, jlong handle) {
    PixelMapManager* manager = nullptr;
    if (RequireObject(handle, manager, NO_PIXEL_MAP)) {
        delete manager;
    }
}
