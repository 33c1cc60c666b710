/*
 * Lets the host measure a path through a SkPathMeasure that it holds as a number. Creating a
 * measure or setting its path copies the geometry out of a QORPath, and the queries then work on
 * that copy. Results go back as a return value, into float arrays, or into a matrix or path that
 * the host passes by handle. The host owns the measure until its cleaner calls
 * nativePathMeasureRelease.
 */
#include "include/core/SkPathMeasure.h"
#include "kivo_qor_render_PathMeasure.h"
#include "qorcoreui_adapter/host/jni_arrays.h"
#include "qorcoreui_adapter/jni/native.h"
#include "qorcoreui_adapter/paint/qor_path_skia.h"

using namespace KIVO::QOR;

namespace {

constexpr Receiver<SkPathMeasure> SELF{"JNI: pathMeasure is nullptr"};

/// Returns an empty path for handle 0.
SkPath PathOf(jlong handle) {
    // Returned by value, so later edits to the QORPath, or its release, don't affect a measure
    // until nativeSetPath is called again.
    return handle != 0 ? QORPathSkia::Of(*FromHandle<QORPath>(handle)) : SkPath();
}

/// Does nothing if the array is null or too short.
void WritePair(JNIEnv* env, jfloatArray array, const SkPoint& pair) {
    const float values[] = {pair.fX, pair.fY};
    WriteArray(env, array, values, 2);
}

}  // namespace

#define NATIVE_CLASS kivo_qor_render_PathMeasure

STATIC_NATIVE(jlong, nativeCreatePathMeasureHandle, jlong path, jboolean forceClosed) {
    return ToHandle(new SkPathMeasure(PathOf(path), forceClosed == JNI_TRUE));
}

STATIC_NATIVE(void, nativeSetPath, jlong handle, jlong jPath, jboolean forceClosed) {
    if (SkPathMeasure* measure = SELF(handle)) {
        const SkPath path = PathOf(jPath);
        // The measure must not keep this pointer, since `path` ends with the block. Skia copies
        // what it needs.
        measure->setPath(&path, forceClosed == JNI_TRUE);
    }
}

STATIC_NATIVE(jfloat, nativeGetLength, jlong handle) {
    SkPathMeasure* measure = SELF(handle, "JNI: skPathMeasure is nullptr");
    return measure != nullptr ? measure->getLength() : 0;
}

GETTER(nativeIsClosed, jboolean, isClosed)

STATIC_NATIVE(jboolean, nativeGetPosTan, jlong handle, jfloat distance, jfloatArray pos,
              jfloatArray tan) {
    SkPathMeasure* measure = SELF(handle, "JNI: skPathMeasure is nullptr");
    SkPoint position;
    SkVector tangent;
    // Both arrays stay untouched when this fails, so the host may read them only after a true
    // result.
    if (measure == nullptr || !measure->getPosTan(distance, &position, &tangent)) {
        return JNI_FALSE;
    }
    WritePair(env, pos, position);
    WritePair(env, tan, tangent);
    return JNI_TRUE;
}

STATIC_NATIVE(jboolean, nativeGetMatrix, jlong handle, jfloat distance, jlong jMatrix, jint flags) {
    SkPathMeasure* measure = nullptr;
    SkMatrix* matrix = nullptr;
    // Drops unknown flags: kGetPosAndTan_MatrixFlag consists of the two that Skia knows.
    return SELF.Find(handle, measure) && RequireObject(jMatrix, matrix, "JNI: matrix is nullptr") &&
           measure->getMatrix(distance, matrix,
                              static_cast<SkPathMeasure::MatrixFlags>(
                                  flags & SkPathMeasure::kGetPosAndTan_MatrixFlag));
}

STATIC_NATIVE(jboolean, nativeGetSegment, jlong handle, jfloat startDistance, jfloat stopDistance,
              jlong dstPath, jboolean startWithMoveTo) {
    SkPathMeasure* measure = SELF(handle);
    // A missing measure is logged, but a destination of 0 just gives false.
    if (measure == nullptr || dstPath == 0) {
        return JNI_FALSE;
    }
    SkPath& destination = QORPathSkia::Of(*FromHandle<QORPath>(dstPath));
    return measure->getSegment(startDistance, stopDistance, &destination, startWithMoveTo);
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_render_PathMeasure_00024PathMeasureCleaner

STATIC_NATIVE(void, nativePathMeasureRelease, jlong handle) {
    delete SELF(handle);
}
