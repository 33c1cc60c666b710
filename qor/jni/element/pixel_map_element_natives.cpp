#include <memory>
#include <new>
#include <sstream>

#include "kivo_qor_components_element_PixelMapElement.h"
#include "platform/image/pixel_map_manager.h"
#include "qor/element/pixel_map_element.h"
#include "qor/jni/element/element_values.h"

using namespace KIVO::QOR;

namespace {

namespace Media = KIVO::Media;
using Props = PixelMapElement::PixelMapElementSharedProps;

constexpr Receiver<PixelMapElement> SELF;

constexpr jint STREAM_BUFFER_SIZE = 4096;
constexpr jint END_OF_STREAM = -1;

constexpr HostConstructor HOST_PIXEL_MAP{"kivo/media/image/PixelMap", "(JJ)V",
                                         "find pixel map class is failed.",
                                         "get pixelmap constructor method Id is failed."};

/// Returns all bytes of a host's input stream, or null if it can't be read to its end.
std::unique_ptr<std::stringstream> ReadStream(JNIEnv* env, jobject stream) {
    if (stream == nullptr) {
        return nullptr;
    }
    const JobjHolder type(env, env->GetObjectClass(stream));
    const jmethodID read = env->GetMethodID(static_cast<jclass>(type.Get()), "read", "([B)I");
    const jbyteArray array = read != nullptr ? env->NewByteArray(STREAM_BUFFER_SIZE) : nullptr;
    const JobjHolder holder(env, array);
    if (ClearHostException(env)) {
        return nullptr;
    }
    auto bytes = std::make_unique<std::stringstream>();
    char buffer[STREAM_BUFFER_SIZE];
    while (bytes->good()) {
        const jint count = env->CallIntMethod(stream, read, array);
        if (ClearHostException(env) || count < END_OF_STREAM || count > STREAM_BUFFER_SIZE) {
            return nullptr;
        }
        if (count == END_OF_STREAM) {
            return bytes;
        }
        env->GetByteArrayRegion(array, 0, count, reinterpret_cast<jbyte*>(buffer));
        bytes->write(buffer, count);
    }
    return nullptr;  // out of memory
}

/// Returns a new PixelMap of the host, which keeps `pixelMap` alive, or null if it can't be
/// created.
jobject NewPixelMap(JNIEnv* env, Media::PixelMap& pixelMap) {
    std::unique_ptr<Media::PixelMapManager> manager(new (std::nothrow)
                                                        Media::PixelMapManager{&pixelMap});
    if (!RequireTrue(manager != nullptr, "PixelMapManager is null, empty jobject is returned")) {
        return nullptr;
    }
    const jobject object =
        HOST_PIXEL_MAP.New(env, ToHandle(manager.get()), jlong{pixelMap.GetByteCount()});
    if (object != nullptr) {
        manager.release();
    }
    return object;
}

}  // namespace

#define NATIVE_CLASS kivo_qor_components_element_PixelMapElement

STATIC_NATIVE(jlong, nativeGetPixelMapElementHandle, jobject pixelMap) {
    return ToHandle(new PixelMapElement(GetPixelMapFromJava(env, pixelMap)));
}

STATIC_NATIVE(jlong, nativeGetPixelMapElementHandleByResource, jobject stream, jboolean decodeNow) {
    std::unique_ptr<std::stringstream> bytes = ReadStream(env, stream);
    if (bytes == nullptr) {
        return ToHandle(new PixelMapElement());
    }
    return ToHandle(new (std::nothrow) PixelMapElement(std::move(bytes), decodeNow));
}

STATIC_NATIVE(void, nativeBindPixelMapElementProps, jlong handle, jlong props) {
    LogFalseError("JNI nativeBindPixelMapElementProps");
    if (handle == 0) {
        LogError("JNI bind pixelmap element is null %s", __func__);
    } else if (props == 0) {
        LogError("JNI bind props is null %s", __func__);
    } else {
        BindProps<Props>(SELF(handle), props);
    }
}

STATIC_NATIVE(void, nativeSetPixelMap, jlong handle, jobject pixelMap) {
    PixelMapElement* element = SELF(handle, "element ptr is null, fail to set PixelMap");
    Media::PixelMap* pixels = GetPixelMapFromJava(env, pixelMap);
    if (element != nullptr && pixels != nullptr) {
        element->GetBitmap().SetPixelMap(pixels);
    }
}

STATIC_NATIVE(jobject, nativeCreatePixelMapObject, jlong handle) {
    const PixelMapElement* element =
        SELF(handle, "element ptr is null, failed to create PixelMap object");
    if (element == nullptr || !RequireTrue(element->GetPixelMap() != nullptr,
                                           "PixelMap is null, empty jobject is returned")) {
        return nullptr;
    }
    return NewPixelMap(env, *element->GetPixelMap());
}

STATIC_NATIVE(void, nativeSetFilterPixelMap, jlong handle, jboolean filter) {
    if (PixelMapElement* element = SELF(handle, "element ptr is null, fail to set FilterBitmap")) {
        element->SetFilterBitmap(filter);
    }
}

STATIC_NATIVE(jboolean, nativeGetFilterPixelMap, jlong handle) {
    const PixelMapElement* element = SELF(handle, "element ptr is null, fail to get FilterBitmap");
    return element != nullptr && element->GetFilterBitmap();
}

STATIC_NATIVE(void, nativeSetAntiAlias, jlong handle, jboolean antiAlias) {
    if (PixelMapElement* element = SELF(handle, "element ptr is null, fail to set AntiAlias")) {
        element->SetAntiAlias(antiAlias);
    }
}

STATIC_NATIVE(jboolean, nativeIsAntiAlias, jlong handle) {
    const PixelMapElement* element = SELF(handle, "element ptr is null, fail to get AntiAlias");
    return element != nullptr && element->IsAntiAlias();
}

STATIC_NATIVE(void, nativeSetTileMode, jlong handle, jint horizontal, jint vertical) {
    if (PixelMapElement* element = SELF(handle, "element ptr is null, fail to set TileMode")) {
        element->SetTileMode(horizontal, vertical);
    }
}

STATIC_NATIVE(void, nativeSetHorizontalTileMode, jlong handle, jint mode) {
    if (PixelMapElement* element =
            SELF(handle, "element ptr is null, fail to set horizontal TileMode")) {
        element->SetHorizontalTileMode(mode);
    }
}

STATIC_NATIVE(jint, nativeGetHorizontalTileMode, jlong handle) {
    const PixelMapElement* element =
        SELF(handle, "element ptr is null, fail to get horizontal TileMode");
    return element != nullptr ? element->GetHorizontalTileMode() : PixelMapElement::NO_TILING;
}

STATIC_NATIVE(void, nativeSetVerticalTileMode, jlong handle, jint mode) {
    if (PixelMapElement* element =
            SELF(handle, "element ptr is null, fail to set vertical TileMode")) {
        element->SetVerticalTileMode(mode);
    }
}

STATIC_NATIVE(jint, nativeGetVerticalTileMode, jlong handle) {
    const PixelMapElement* element =
        SELF(handle, "element ptr is null, fail to get vertical TileMode");
    return element != nullptr ? element->GetVerticalTileMode() : PixelMapElement::NO_TILING;
}

STATIC_NATIVE(void, nativeSetScaledSize, jlong handle, jint width, jint height) {
    if (PixelMapElement* element = SELF(handle, "element ptr is null, fail to set ScaledSize")) {
        element->SetScaledWidth(width);
        element->SetScaledHeight(height);
        element->Invalidate();
    }
}

GETTER(nativeGetScaledWidth, jint, GetScaledWidth)
GETTER(nativeGetScaledHeight, jint, GetScaledHeight)

STATIC_NATIVE(void, nativeSetAlignment, jlong handle, jint gravity) {
    if (PixelMapElement* element = SELF(handle, "element ptr is null, fail to set alignment")) {
        element->SetAlignment(static_cast<uint64_t>(gravity));
    }
}

STATIC_NATIVE(jint, nativeGetAlignment, jlong handle) {
    const PixelMapElement* element = SELF(handle, "element ptr is null, fail to get alignment");
    return element != nullptr ? static_cast<jint>(element->GetAlignment()) : 0;
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_components_element_PixelMapElement_00024PixelMapElementSharedProps

/// Despite its name, makes the element use other properties, and returns their handle. Without an
/// element, returns `props`, or new ones if there are none.
STATIC_NATIVE(jlong, nativeGetPixelMapElementPropsHandle, jlong props, jlong element,
              jboolean copy) {
    if (element != 0) {
        LogWarn("JNI pixelmap SetSharedProps %s", __func__);
        return ReplacePropsOf<Props>(SELF(element), props, copy);
    }
    if (props != 0) {
        LogWarn("JNI pixelmap element is null %s", __func__);
        return props;
    }
    LogWarn("JNI pixelmap element is null and props is null %s", __func__);
    return ToHandle(new Props());
}
