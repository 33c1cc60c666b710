#include "kivo_qor_image_BlurEffect.h"
#include "qor/jni/element/element_values.h"
#include "qorcoreui/image/image_effect_processor.h"

using namespace KIVO::QOR;

namespace {

/// Returns the pixels of a host's PixelMap. If there are none, logs an error and returns null.
KIVO::Media::PixelMap* FindPixels(JNIEnv* env, jobject pixelMap) {
    KIVO::Media::PixelMap* pixels = GetPixelMapFromJava(env, pixelMap);
    if (pixels == nullptr) {
        LogError("%s", pixelMap == nullptr ? "Blur effect jni: pixelMapObject is null"
                                           : "Blur effect jni: pixelMapClass is null");
    }
    return pixels;
}

}  // namespace

#define NATIVE_CLASS kivo_qor_image_BlurEffect

STATIC_NATIVE(void, nativeBoxBlur, jobject source, jobject destination, jint radius) {
    KIVO::Media::PixelMap* from = FindPixels(env, source);
    KIVO::Media::PixelMap* to = FindPixels(env, destination);
    ImageEffectProcessor::BoxBlur(from, to, radius);
}
