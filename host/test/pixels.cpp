#include <jni.h>
#include "platform/image/pixel_map.h"
#include "qorcoreui_adapter/image/platform_bitmap.h"
#include "qorcoreui_adapter/image/qor_texture.h"
using namespace KIVO::QOR;
extern "C" JNIEXPORT jlong JNICALL Java_kivo_qor_testkit_Pixels_newTexture(JNIEnv*, jclass, jint w,
                                                                           jint h) {
    return reinterpret_cast<jlong>(CreateQORTexture(w, h, QORTexture::ColorType::BGRA_8888,
                                                    QORTexture::AlphaType::PREMULTIPLIED));
}
extern "C" JNIEXPORT jint JNICALL Java_kivo_qor_testkit_Pixels_colorAt(JNIEnv*, jclass, jlong t,
                                                                       jint x, jint y) {
    return reinterpret_cast<QORSkiaTexture*>(t)->GetSkBitmap().getColor(x, y);
}
extern "C" JNIEXPORT jlong JNICALL Java_kivo_qor_testkit_Pixels_newBitmap(JNIEnv* env, jclass,
                                                                          jint w,
                                                                          jintArray colors) {
    int n = env->GetArrayLength(colors);
    auto map = KIVO::Media::PixelMap::Create(
        {w, n / w, KIVO::Media::PixelFormat::BGRA_8888, KIVO::Media::AlphaType::PREMULTIPLIED});
    env->GetIntArrayRegion(colors, 0, n, reinterpret_cast<jint*>(map->GetPixels()));
    return reinterpret_cast<jlong>(new PlatformBitmap(map.release()));
}
