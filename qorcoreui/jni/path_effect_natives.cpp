/*
 * Creates dash, corner, 1D, discrete and composed path effects for the Java class PathEffect, and
 * deletes them for its cleaner. Functions that build on native objects, a path or two other
 * effects, first turn the handles into pointers with RequireObject, and return 0 if that fails.
 * The new effect belongs to its handle until nativePathEffectRelease deletes it.
 */
#include "kivo_qor_render_PathEffect.h"
#include "qorcoreui_adapter/host/jni_arrays.h"
#include "qorcoreui_adapter/jni/native.h"
#include "qorcoreui_adapter/paint/qor_path.h"
#include "qorcoreui_adapter/paint/qor_path_effect.h"

using namespace KIVO::QOR;

#define NATIVE_CLASS kivo_qor_render_PathEffect

STATIC_NATIVE(jlong, nativeGetDashPathEffectHandle, jfloatArray jIntervals, jint count,
              jfloat phase) {
    // Holds `count` elements from the start of the array. The copy is freed when this function
    // returns, so the effect must not keep a pointer to it.
    const std::unique_ptr<float[]> intervals =
        CopyRange<float>(env, jIntervals, /*offset=*/0, count);
    if (intervals == nullptr) {
        LogError("PathEffect jni GetDashPathEffectHandle: failed");
        return 0;
    }
    return ToHandle(Render::CreateSkiaDashPathEffect(intervals.get(), count, phase),
                    "JNI: pathEffect is nullptr");
}

STATIC_NATIVE(jlong, nativeGetCornerPathEffectHandle, jfloat radius) {
    return ToHandle(Render::CreateSkiaCornerPathEffect(radius),
                    "PathEffect jni GetCornerPathEffectHandle: failed");
}

STATIC_NATIVE(jlong, nativeGet1DPathEffectHandle, jlong jPath, jint style, jfloat advance,
              jfloat phase) {
    const QORPath* path = nullptr;
    if (!RequireObject(jPath, path, "JNI: shape path is nullptr")) {
        return 0;
    }
    // The path is passed by reference and still belongs to its own handle. The style goes last
    // here, although it comes before `advance` in the native's parameters.
    return ToHandle(Render::CreateSkia1DPathEffect(*path, advance, phase,
                                                   static_cast<QORPathEffect::Style>(style)),
                    "PathEffect jni Get1DPathEffectHandle: failed");
}

STATIC_NATIVE(jlong, nativeGetDiscretePathEffectHandle, jfloat segmentLength, jfloat deviation) {
    return ToHandle(Render::CreateSkiaDiscretePathEffect(segmentLength, deviation),
                    "PathEffect jni GetDiscretePathEffectHandle: failed");
}

STATIC_NATIVE(jlong, nativeGetComposePathEffectHandle, jlong jOuter, jlong jInner) {
    const QORPathEffectSkia* outer = nullptr;
    const QORPathEffectSkia* inner = nullptr;
    // The outer handle is tested first. If it fails, the inner one is not looked at, so `inner`
    // may still be null in this branch.
    if (!RequireObject(jOuter, outer, "PathEffect jni: outer path effect is nullptr") ||
        !RequireObject(jInner, inner, "PathEffect jni: inner path effect is nullptr")) {
        return 0;
    }
    return ToHandle(Render::CreateSkiaComposePathEffect(*outer, *inner),
                    "PathEffect jni GetComposePathEffectHandle: failed");
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_render_PathEffect_00024PathEffectCleaner

// Ends the life of the effect, so its handle must not be used again.
STATIC_NATIVE(void, nativePathEffectRelease, jlong handle) {
    QORPathEffectSkia* effect = nullptr;
    if (RequireObject(handle, effect, "PathEffect jni: QORPathEffect is nullptr")) {
        delete effect;
    }
}
