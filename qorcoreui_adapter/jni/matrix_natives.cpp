#include <cstring>
#include <vector>

#include "base/logger.h"
#include "include/core/SkMatrix.h"
#include "kivo_qor_utils_Matrix.h"
#include "qorcoreui_adapter/host/jni_arrays.h"
#include "qorcoreui_adapter/jni/host_values.h"
#include "qorcoreui_adapter/jni/native.h"
#include "qorcoreui_adapter/paint/qor_path_skia.h"

using namespace KIVO::QOR;

namespace {

constexpr int ELEMENT_COUNT = 9;
constexpr float SIMILARITY_TOLERANCE = 1.0f / 4096;
constexpr const char* UNIT = "Matrix";

/// Null, with a log line, for 0.
SkMatrix* MatrixOf(jlong handle) {
    if (handle == 0) {
        LogError("Matrix jni: SkMatrix is nullptr");
    }
    return FromHandle<SkMatrix>(handle);
}

/// Copies as many elements as there are in the array, up to all nine.
void ReadElements(JNIEnv* env, jfloatArray array, SkMatrix& matrix) {
    float values[ELEMENT_COUNT];
    const int count = std::min<int>(env->GetArrayLength(array), ELEMENT_COUNT);
    env->GetFloatArrayRegion(array, 0, count, values);
    for (int i = 0; i < count; ++i) {
        matrix.set(i, values[i]);
    }
}

/// `count` floats from `offset` on. False, with a log line, when the array does not hold them.
bool ReadRange(JNIEnv* env, jfloatArray array, jint offset, int64_t count,
               std::vector<float>& values) {
    if (offset < 0 || count < 0 || offset + count > env->GetArrayLength(array)) {
        LogError("Array out of bounds");
        return false;
    }
    values.resize(count);
    env->GetFloatArrayRegion(array, offset, static_cast<jsize>(count), values.data());
    return true;
}

/// The two ranges of points that a native works on.
struct PointRanges {
    std::vector<float> dst;
    std::vector<float> src;

    SkPoint* Dst() { return reinterpret_cast<SkPoint*>(dst.data()); }
    const SkPoint* Src() const { return reinterpret_cast<const SkPoint*>(src.data()); }

    bool Read(JNIEnv* env, jfloatArray jDst, jint dstIndex, jfloatArray jSrc, jint srcIndex,
              jint pointCount) {
        if (jDst == nullptr) {
            LogError("Matrix jni: jDst is nullptr");
            return false;
        }
        if (jSrc == nullptr) {
            LogError("Matrix jni: jSrc is nullptr");
            return false;
        }
        const int64_t count = int64_t{2} * pointCount;
        if (!ReadRange(env, jDst, dstIndex, count, dst) ||
            !ReadRange(env, jSrc, srcIndex, count, src)) {
            LogError("Matrix jni MapPoints: Get param from java failed");
            return false;
        }
        return true;
    }
};

}  // namespace

#define NATIVE_CLASS kivo_qor_utils_Matrix

STATIC_NATIVE(jlong, nativeGetMatrixHandle) {
    return ToHandle(new SkMatrix());
}

STATIC_NATIVE(jlong, nativeGetMatrixHandleWithArray, jfloatArray values) {
    auto* matrix = new SkMatrix();
    if (values != nullptr) {
        ReadElements(env, values, *matrix);
    }
    return ToHandle(matrix);
}

STATIC_NATIVE(jlong, nativeGetMatrixHandleWithMatrix, jlong source) {
    const SkMatrix* matrix = MatrixOf(source);
    return matrix != nullptr ? ToHandle(new SkMatrix(*matrix)) : 0;
}

STATIC_NATIVE(void, nativeGetMatrixData, jlong handle, jfloatArray out) {
    const SkMatrix* matrix = MatrixOf(handle);
    if (matrix == nullptr || out == nullptr) {
        return;
    }
    float values[ELEMENT_COUNT];
    matrix->get9(values);
    env->SetFloatArrayRegion(out, 0, std::min<int>(env->GetArrayLength(out), ELEMENT_COUNT),
                             values);
}

STATIC_NATIVE(void, nativeSetMatrixData, jlong handle, jfloatArray data) {
    SkMatrix* matrix = MatrixOf(handle);
    if (matrix == nullptr) {
        return;
    }
    if (data == nullptr) {
        LogError("Matrix jni: jMatrixData is nullptr");
        return;
    }
    ReadElements(env, data, *matrix);
}

STATIC_NATIVE(void, nativeSetMatrix, jlong handle, jlong source) {
    if (SkMatrix* matrix = MatrixOf(handle)) {
        *matrix = source != 0 ? *FromHandle<SkMatrix>(source) : SkMatrix::I();
    }
}

STATIC_NATIVE(void, nativeSetMatrixValue, jlong handle, jint index, jfloat value) {
    SkMatrix* matrix = MatrixOf(handle);
    if (matrix != nullptr && index >= 0 && index < ELEMENT_COUNT) {
        matrix->set(index, value);
    }
}

STATIC_NATIVE(jfloat, nativeGet, jlong handle, jint index) {
    const SkMatrix* matrix = MatrixOf(handle);
    return matrix != nullptr && index >= 0 && index < ELEMENT_COUNT ? matrix->get(index) : 0;
}

STATIC_NATIVE(void, nativeDirtyMatrixTypeCache, jlong handle) {
    if (SkMatrix* matrix = MatrixOf(handle)) {
        matrix->dirtyMatrixTypeCache();
    }
}

// One element each. ------------------------------------------------------------------------------

#define ELEMENT(name, index)                                           \
    STATIC_NATIVE(jfloat, nativeGet##name, jlong handle) {             \
        const SkMatrix* matrix = MatrixOf(handle);                     \
        return matrix != nullptr ? matrix->get(index) : 0;             \
    }                                                                  \
    STATIC_NATIVE(void, nativeSet##name, jlong handle, jfloat value) { \
        if (SkMatrix* matrix = MatrixOf(handle)) {                     \
            matrix->set(index, value);                                 \
        }                                                              \
    }
ELEMENT(ScaleX, SkMatrix::kMScaleX)
ELEMENT(SkewX, SkMatrix::kMSkewX)
ELEMENT(TranslateX, SkMatrix::kMTransX)
ELEMENT(SkewY, SkMatrix::kMSkewY)
ELEMENT(ScaleY, SkMatrix::kMScaleY)
ELEMENT(TranslateY, SkMatrix::kMTransY)
ELEMENT(PerspX, SkMatrix::kMPersp0)
ELEMENT(PerspY, SkMatrix::kMPersp1)
#undef ELEMENT

// Whole transforms: the native's name, its arguments, and what is done with the matrix.
// ------------

#define CHANGE(name, parameters, change)                                \
    STATIC_NATIVE(void, name, jlong handle QOR_PARAMETERS parameters) { \
        if (SkMatrix* matrix = MatrixOf(handle)) {                      \
            matrix->change;                                             \
        }                                                               \
    }
#define CHANGE_AND_TELL(name, parameters, change)                           \
    STATIC_NATIVE(jboolean, name, jlong handle QOR_PARAMETERS parameters) { \
        SkMatrix* matrix = MatrixOf(handle);                                \
        if (matrix == nullptr) {                                            \
            return JNI_FALSE;                                               \
        }                                                                   \
        matrix->change;                                                     \
        return JNI_TRUE;                                                    \
    }

CHANGE(nativeReset, (), reset())
CHANGE(nativeSetTranslate, (jfloat dx, jfloat dy), setTranslate(dx, dy))
CHANGE(nativeSetScale, (jfloat sx, jfloat sy), setScale(sx, sy))
CHANGE(nativeSetScaleWithPoint, (jfloat sx, jfloat sy, jfloat px, jfloat py),
       setScale(sx, sy, px, py))
CHANGE(nativeSetRotate, (jfloat degrees, jfloat px, jfloat py), setRotate(degrees, px, py))
CHANGE(nativeSetSinCos, (jfloat sinValue, jfloat cosValue), setSinCos(sinValue, cosValue))
CHANGE(nativeSetSinCosWithPxAndPy, (jfloat sinValue, jfloat cosValue, jfloat px, jfloat py),
       setSinCos(sinValue, cosValue, px, py))
CHANGE(nativeSetSkew, (jfloat kx, jfloat ky), setSkew(kx, ky))
CHANGE(nativeSetSkewWithPoint, (jfloat kx, jfloat ky, jfloat px, jfloat py),
       setSkew(kx, ky, px, py))
CHANGE(nativeSetScaleTranslate, (jfloat sx, jfloat sy, jfloat tx, jfloat ty),
       setScaleTranslate(sx, sy, tx, ty))

CHANGE_AND_TELL(nativePreTranslate, (jfloat dx, jfloat dy), preTranslate(dx, dy))
CHANGE_AND_TELL(nativePreScale, (jfloat sx, jfloat sy), preScale(sx, sy))
CHANGE_AND_TELL(nativePreScaleWithPoint, (jfloat sx, jfloat sy, jfloat px, jfloat py),
                preScale(sx, sy, px, py))
CHANGE_AND_TELL(nativePreRotate, (jfloat degrees), preRotate(degrees))
CHANGE_AND_TELL(nativePreRotateWithPoint, (jfloat degrees, jfloat px, jfloat py),
                preRotate(degrees, px, py))
CHANGE_AND_TELL(nativePreSkew, (jfloat kx, jfloat ky), preSkew(kx, ky))
CHANGE(nativePreSkewWithPoint, (jfloat kx, jfloat ky, jfloat px, jfloat py),
       preSkew(kx, ky, px, py))
CHANGE_AND_TELL(nativePostTranslate, (jfloat dx, jfloat dy), postTranslate(dx, dy))
CHANGE_AND_TELL(nativePostScale, (jfloat sx, jfloat sy), postScale(sx, sy))
CHANGE_AND_TELL(nativePostScaleWithPoint, (jfloat sx, jfloat sy, jfloat px, jfloat py),
                postScale(sx, sy, px, py))
CHANGE(nativePostRotate, (jfloat degrees), postRotate(degrees))
CHANGE_AND_TELL(nativePostRotateWithPoint, (jfloat degrees, jfloat px, jfloat py),
                postRotate(degrees, px, py))
CHANGE_AND_TELL(nativePostSkew, (jfloat kx, jfloat ky), postSkew(kx, ky))
CHANGE_AND_TELL(nativePostSkewWithPoint, (jfloat kx, jfloat ky, jfloat px, jfloat py),
                postSkew(kx, ky, px, py))

// Two matrices. ----------------------------------------------------------------------------------

STATIC_NATIVE(jboolean, nativePreConcat, jlong handle, jlong other) {
    SkMatrix* matrix = MatrixOf(handle);
    const SkMatrix* factor = matrix != nullptr ? MatrixOf(other) : nullptr;
    if (factor == nullptr) {
        return JNI_FALSE;
    }
    matrix->preConcat(*factor);
    return JNI_TRUE;
}

STATIC_NATIVE(jboolean, nativePostConcat, jlong handle, jlong other) {
    SkMatrix* matrix = MatrixOf(handle);
    const SkMatrix* factor = matrix != nullptr ? MatrixOf(other) : nullptr;
    if (factor == nullptr) {
        return JNI_FALSE;
    }
    matrix->postConcat(*factor);
    return JNI_TRUE;
}

STATIC_NATIVE(jboolean, nativeSetConcat, jlong handle, jlong a, jlong b) {
    SkMatrix* matrix = MatrixOf(handle);
    const SkMatrix* first = matrix != nullptr ? MatrixOf(a) : nullptr;
    const SkMatrix* second = first != nullptr ? MatrixOf(b) : nullptr;
    if (second == nullptr) {
        return JNI_FALSE;
    }
    matrix->setConcat(*first, *second);
    return JNI_TRUE;
}

STATIC_NATIVE(void, nativeMultiply, jlong handle, jlong other) {
    SkMatrix* matrix = MatrixOf(handle);
    const SkMatrix* factor = matrix != nullptr ? MatrixOf(other) : nullptr;
    if (factor != nullptr) {
        *matrix = SkiaConverter::MultiplySkMatrix(*matrix, *factor);
    }
}

STATIC_NATIVE(jboolean, nativeInvert, jlong handle, jlong output) {
    const SkMatrix* matrix = MatrixOf(handle);
    SkMatrix* inverse = matrix != nullptr ? MatrixOf(output) : nullptr;
    return inverse != nullptr && matrix->invert(inverse);
}

STATIC_NATIVE(jboolean, nativePostIDiv, jlong handle, jint divx, jint divy) {
    SkMatrix* matrix = MatrixOf(handle);
    if (matrix == nullptr || divx == 0 || divy == 0) {
        return JNI_FALSE;
    }
    for (int column = 0; column < 3; ++column) {
        matrix->set(column, matrix->get(column) * (1.0f / divx));
        matrix->set(3 + column, matrix->get(3 + column) * (1.0f / divy));
    }
    return JNI_TRUE;
}

// Queries. ---------------------------------------------------------------------------------------

#define QUERY(name, answer)                         \
    STATIC_NATIVE(jboolean, name, jlong handle) {   \
        const SkMatrix* matrix = MatrixOf(handle);  \
        return matrix != nullptr && matrix->answer; \
    }
QUERY(nativeIsIdentity, isIdentity())
QUERY(nativeIsScaleTranslate, isScaleTranslate())
QUERY(nativeIsTranslate, isTranslate())
QUERY(nativePreservesAxisAlignment, preservesAxisAlignment())
QUERY(nativeRectStaysRect, rectStaysRect())
QUERY(nativeHasPerspective, hasPerspective())
QUERY(nativeIsSimilarity, isSimilarity(SIMILARITY_TOLERANCE))
QUERY(nativePreservesRightAngles, preservesRightAngles(SIMILARITY_TOLERANCE))
// The step from one pixel to the next is the same along a row when no perspective runs along x.
QUERY(nativeIsFixedStepInX, get(SkMatrix::kMPersp0) <= SIMILARITY_TOLERANCE &&
                                matrix->get(SkMatrix::kMPersp0) >= -SIMILARITY_TOLERANCE)
QUERY(nativeIsFinite, isFinite())
#undef QUERY

STATIC_NATIVE(jboolean, nativeCheapEqualTo, jlong handle, jlong other) {
    const SkMatrix* matrix = MatrixOf(handle);
    const SkMatrix* second = matrix != nullptr ? MatrixOf(other) : nullptr;
    if (second == nullptr) {
        return JNI_FALSE;
    }
    float a[ELEMENT_COUNT];
    float b[ELEMENT_COUNT];
    matrix->get9(a);
    second->get9(b);
    return std::memcmp(a, b, sizeof(a)) == 0;
}

STATIC_NATIVE(jfloat, nativeMapRadius, jlong handle, jfloat radius) {
    const SkMatrix* matrix = MatrixOf(handle);
    return matrix != nullptr ? matrix->mapRadius(radius) : 0;
}

STATIC_NATIVE(jfloat, nativeGetMinScale, jlong handle) {
    const SkMatrix* matrix = MatrixOf(handle);
    return matrix != nullptr ? matrix->getMinScale() : -1;
}

STATIC_NATIVE(jfloat, nativeGetMaxScale, jlong handle) {
    const SkMatrix* matrix = MatrixOf(handle);
    return matrix != nullptr ? matrix->getMaxScale() : -1;
}

// Points and rectangles of the host.
// ---------------------------------------------------------------

STATIC_NATIVE(void, nativeMapPoints, jlong handle, jfloatArray dst, jint dstIndex, jfloatArray src,
              jint srcIndex, jint pointCount) {
    const SkMatrix* matrix = MatrixOf(handle);
    PointRanges points;
    if (matrix == nullptr || !points.Read(env, dst, dstIndex, src, srcIndex, pointCount)) {
        return;
    }
    matrix->mapPoints(points.Dst(), points.Src(), pointCount);
    env->SetFloatArrayRegion(dst, dstIndex, 2 * pointCount, points.dst.data());
}

STATIC_NATIVE(jboolean, nativeSetPolyToPoly, jlong handle, jfloatArray src, jint srcIndex,
              jfloatArray dst, jint dstIndex, jint pointCount) {
    SkMatrix* matrix = MatrixOf(handle);
    PointRanges points;
    return matrix != nullptr && points.Read(env, dst, dstIndex, src, srcIndex, pointCount) &&
           matrix->setPolyToPoly(points.Src(), points.Dst(), pointCount);
}

STATIC_NATIVE(jboolean, nativeMapRect, jlong handle, jobject dst, jobject src) {
    const SkMatrix* matrix = MatrixOf(handle);
    if (matrix == nullptr) {
        return JNI_FALSE;
    }
    Rect source;
    if (dst == nullptr || !HostValues::ReadRect(env, src, UNIT, source)) {
        LogError("MapRect_GetRecFromJava has nullptr");
        return JNI_FALSE;
    }
    SkRect mapped;
    const bool staysRect = matrix->mapRect(&mapped, source.ToSkRect());
    return HostValues::WriteRect(env, dst, UNIT, mapped) && staysRect;
}

STATIC_NATIVE(void, nativeMapRectScaleTranslate, jlong handle, jobject dst, jobject src) {
    const SkMatrix* matrix = MatrixOf(handle);
    if (matrix == nullptr) {
        return;
    }
    Rect source;
    if (dst == nullptr || !HostValues::ReadRect(env, src, UNIT, source)) {
        LogError("MapRectScaleTranslate_GetRecFromJava has nullptr");
        return;
    }
    SkRect mapped;
    matrix->mapRectScaleTranslate(&mapped, source.ToSkRect());
    HostValues::WriteRect(env, dst, UNIT, mapped);
}

STATIC_NATIVE(jboolean, nativeSetRectToRect, jlong handle, jobject src, jobject dst,
              jint scaleToFit) {
    SkMatrix* matrix = MatrixOf(handle);
    if (matrix == nullptr) {
        return JNI_FALSE;
    }
    Rect source;
    Rect destination;
    if (!HostValues::ReadRect(env, src, UNIT, source) ||
        !HostValues::ReadRect(env, dst, UNIT, destination)) {
        LogError("SetRectToRect_GetRecFromJava has nullptr");
        return JNI_FALSE;
    }
    return matrix->setRectToRect(source.ToSkRect(), destination.ToSkRect(),
                                 static_cast<SkMatrix::ScaleToFit>(scaleToFit));
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_utils_Matrix_00024MatrixCleaner

STATIC_NATIVE(void, nativeMatrixRelease, jlong handle) {
    delete MatrixOf(handle);
}
