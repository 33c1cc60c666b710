#include <memory>
#include <span>
#include <sstream>
#include <utility>
#include <vector>

#include "kivo_qor_components_Image.h"
#include "qor/widget/image/ui_image.h"
#include "qorcoreui_adapter/host/jni_arrays.h"
#include "qorcoreui_adapter/jni/native.h"

namespace KIVO::QOR {

namespace {

constexpr Receiver<UIImage> SELF;

/// Returns a handle that the host passes to nativeSetResourceCache, which deletes the object
/// behind it. Returns 0 if `resource` is null.
jlong NewCacheHandle(std::shared_ptr<ImageResource> resource, int resId) {
    return resource != nullptr ? ToHandle(new ImageCache::CacheHandle{std::move(resource), resId})
                               : 0;
}

}  // namespace

#define NATIVE_CLASS kivo_qor_components_Image

STATIC_NATIVE(jlong, nativeGetImageHandle) {
    return ToHandle(new UIImage());
}

SETTER(nativeSetImageHolder, jlong, SetImage)
SETTER(nativeSetImageElement, jlong, SetElement)
SETTER(nativeSetClipDirection, jint, SetClipDirection)
GETTER(nativeGetClipDirection, jint, GetClipDirection)
SETTER(nativeSetClipAlignment, jint, SetClipAlignment)
GETTER(nativeGetClipAlignment, jint, GetClipAlignment)
SETTER(nativeSetScaleMode, jint, SetScaleMode)
GETTER(nativeGetScaleMode, jint, GetScaleMode)
SETTER(nativeSetCornerRadius, jfloat, SetCornerRadius)
GETTER(nativeGetCornerRadius, jfloat, GetCornerRadius)
SETTER(nativeSetMaxImageWidth, jint, SetMaxImageWidth)
GETTER(nativeGetMaxImageWidth, jint, GetMaxImageWidth)
SETTER(nativeSetMaxImageHeight, jint, SetMaxImageHeight)
GETTER(nativeGetMaxImageHeight, jint, GetMaxImageHeight)

NATIVE(void, nativeSetCornerRadii, jlong handle, jfloatArray array) {
    UIImage* image = SELF(handle);
    if (image != nullptr &&
        RequireTrue(array != nullptr, "UIImage jni SetCornerRadii: Set corner radii failed")) {
        const std::vector<float> radii = ReadArray(env, array);
        image->SetCornerRadii(radii.data(), static_cast<int>(radii.size()));
    }
}

NATIVE(jfloatArray, nativeGetCornerRadii, jlong handle) {
    const UIImage* image = SELF(handle);
    if (image == nullptr) {
        return nullptr;
    }
    return NewArray<jfloat>(env, std::span(image->GetCornerRadii(), UIImage::CORNER_RADII_COUNT),
                            "Fail to new float array of java UIImage");
}

NATIVE(void, nativeSetResourceCache, jlong handle, jlong cacheHandle) {
    const std::unique_ptr<ImageCache::CacheHandle> cached(
        FromHandle<ImageCache::CacheHandle>(cacheHandle));
    if (UIImage* image = SELF(handle)) {
        image->SetResourceCache(cached.get());
    }
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_components_Image_00024ImageCacheForResource

STATIC_NATIVE(jlong, nativeFindCacheById, jint resId) {
    std::shared_ptr<ImageResource> resource = ImageCache::GetInstance()->FindImage(resId);
    // The bytes of an image that was never decoded may be incomplete. The host sends them again if
    // it gets 0.
    return resource != nullptr && resource->IsReady() ? NewCacheHandle(std::move(resource), resId)
                                                      : 0;
}

// If a picture is not in the cache, the host creates a buffer, adds the encoded bytes to it, and
// then gives the buffer to the cache. The next layout of `image` starts to decode the picture.

STATIC_NATIVE(jlong, nativeCreateBuffer) {
    return ToHandle(new std::stringstream());
}

STATIC_NATIVE(void, nativeAddByteData, jlong buffer, jbyteArray data, jint length) {
    auto* stream = FromHandle<std::stringstream>(buffer);
    const std::unique_ptr<char[]> bytes = CopyRange<char>(env, data, 0, length);
    if (stream != nullptr && bytes != nullptr) {
        stream->write(bytes.get(), length);
    }
}

STATIC_NATIVE(jlong, nativeReleaseBufferToCache, jint resId, jlong buffer, jlong image) {
    // Deletes the buffer at the end of this function.
    const std::unique_ptr<std::stringstream> stream(FromHandle<std::stringstream>(buffer));
    return NewCacheHandle(
        ImageCache::GetInstance()->AddImageCache(resId, stream.get(), SELF(image)), resId);
}

}  // namespace KIVO::QOR
