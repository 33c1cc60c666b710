/*
 * Creates bitmap, radial and sweep shaders for the host, sets or resets their matrix, and deletes
 * them. Every handle made here is that of a QORShader, whatever the concrete class, so the matrix
 * natives and Release work for all three kinds. The creating natives check the host's objects
 * first, and return 0 with a log message if a needed one is missing or can't be read.
 */
#include <new>

#include "kivo_qor_render_PixelMapShader.h"
#include "kivo_qor_render_RadialShader.h"
#include "kivo_qor_render_Shader.h"
#include "kivo_qor_render_SweepShader.h"
#include "qorcoreui_adapter/host/jni_arrays.h"
#include "qorcoreui_adapter/jni/host_values.h"
#include "qorcoreui_adapter/jni/native.h"
#include "qorcoreui_adapter/paint/qor_shader.h"

using namespace KIVO::QOR;

namespace {

// `array` must not be null, so callers check it first. The bits of each number are kept: -1
// becomes 0xFFFFFFFF.
std::vector<uint32_t> ReadColors(JNIEnv* env, jintArray array) {
    const jsize count = env->GetArrayLength(array);
    std::vector<uint32_t> colors(count);
    env->GetIntArrayRegion(array, 0, count, reinterpret_cast<jint*>(colors.data()));
    return colors;
}

// Deletes a shader of any kind through its base class. For handle 0 it only logs `message`.
void Release(jlong handle, const char* message) {
    QORShader* shader = nullptr;
    if (RequireObject(handle, shader, message)) {
        delete shader;
    }
}

}  // namespace

#define NATIVE_CLASS kivo_qor_render_Shader

STATIC_NATIVE(void, nativeSetShaderMatrix, jlong handle, jlong matrix) {
    QORShader* shader = nullptr;
    // A matrix of 0 leaves the shader's matrix as it is, without a message.
    // nativeResetShaderMatrix is the way to remove it.
    if (RequireObject(handle, shader, "Shader jni: shader is nullptr") && matrix != 0) {
        shader->SetMatrix(*FromHandle<SkMatrix>(matrix));
    }
}

STATIC_NATIVE(void, nativeResetShaderMatrix, jlong handle) {
    QORShader* shader = nullptr;
    if (RequireObject(handle, shader, "Shader jni: shader is nullptr")) {
        shader->ResetMatrix();
    }
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_render_PixelMapShader

STATIC_NATIVE(jlong, nativeGetPixelMapShaderHandle, jlong matrix, jobject jBitmap, jint tileX,
              jint tileY) {
    const PlatformBitmap* bitmap =
        HostValues::ReadPixelMapHolder(env, jBitmap, /*logPrefix=*/"BitmapShader");
    if (bitmap == nullptr) {
        LogError("PixelMapShader jni: Get pixelMap failed");
        return 0;
    }
    // The explicit QORShader converts the pointer to the base class before it becomes a number.
    // FromHandle<QORShader> later reads that number back, so both sides must name the same type.
    // With std::nothrow, a failed allocation of the object gives null instead of an exception.
    return ToHandle<QORShader>(new (std::nothrow) QORBitmapGradientShader(
        FromHandle<SkMatrix>(matrix), bitmap, tileX, tileY));
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_render_PixelMapShader_00024PixelMapShaderCleaner

STATIC_NATIVE(void, nativePixelMapShaderRelease, jlong handle) {
    Release(handle, "PixelMapShader jni: shader is nullptr");
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_render_RadialShader

STATIC_NATIVE(jlong, nativeGetRadialShaderHandle, jlong matrix, jobject jCenter, jfloat radius,
              jfloatArray jStops, jintArray jColors, jint tileMode) {
    QORPoint center;
    if (!HostValues::ReadPoint(
            env, jCenter, {"GetJavaPoint_jFieldPosition is a nullptr", "The position is wrong"},
            center)) {
        LogError("GetJavaPoint has nullptr");
        return 0;
    }
    // Has to precede ReadColors, which asks for the length of the array.
    if (jColors == nullptr) {
        LogError("RadialShader jni GetRadialShaderHandle: colorsValues is nullptr");
        return 0;
    }
    return ToHandle<QORShader>(new (std::nothrow) QORRadialGradientShader(
        FromHandle<SkMatrix>(matrix), center, radius, ReadArray(env, jStops),
        ReadColors(env, jColors), tileMode));
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_render_RadialShader_00024RadialShaderCleaner

STATIC_NATIVE(void, nativeRadialShaderRelease, jlong handle) {
    Release(handle, "RadialShader jni: shader is nullptr");
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_render_SweepShader

STATIC_NATIVE(jlong, nativeGetSweepShaderHandle, jlong matrix, jfloat centerX, jfloat centerY,
              jintArray jColors, jfloatArray jStops) {
    if (jColors == nullptr) {
        LogError("SweepShader jni GetSweepShaderHandle: Get SweepShader handle failed");
        return 0;
    }
    // This constructor takes the colours before the stops, while that of the radial shader takes
    // the stops first. The host passes no tile mode for a sweep, so it is fixed at 0.
    auto* shader = new (std::nothrow)
        QORSweepGradientShader(FromHandle<SkMatrix>(matrix), centerX, centerY,
                               ReadColors(env, jColors), ReadArray(env, jStops), /*tileMode=*/0);
    return ToHandle<QORShader>(shader, "SweepShader jni GetSweepShaderHandle: shader is nullptr");
}

#undef NATIVE_CLASS
// In JNI names, _00024 stands for the `$` between a class and its nested class.
#define NATIVE_CLASS kivo_qor_render_SweepShader_00024SweepShaderCleaner

STATIC_NATIVE(void, nativeSweepShaderRelease, jlong handle) {
    Release(handle, "SweepShader jni: shader is nullptr");
}
