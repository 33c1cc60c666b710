#include <algorithm>
#include <cmath>
#include <cstring>
#include <vector>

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
/// Perspective is multiplied by coordinates: far less of it shows.
constexpr float PERSPECTIVE_TOLERANCE = 1.0f / (1 << 26);
constexpr const char* UNIT = "Matrix";
constexpr const char* NO_MATRIX = "Matrix jni: SkMatrix is nullptr";

/// Null, with a log line, for 0.
SkMatrix* MatrixOf(jlong handle) {
    Check(handle != 0, NO_MATRIX);
    return FromHandle<SkMatrix>(handle);
}

/// For natives of several matrices: the first that is missing is logged, and ends the row.
bool FindMatrix(jlong handle, SkMatrix*& matrix) {
    return FindObject(handle, matrix, NO_MATRIX);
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

bool HoldsPoints(JNIEnv* env, jfloatArray array, jint index, jint pointCount) {
    return Check(
        index >= 0 && pointCount >= 0 && HasElements(env, array, index + int64_t{2} * pointCount),
        "Array out of bounds");
}

/// Whether both arrays hold the points from their index on. A failure is logged.
bool GetPointsInfo(JNIEnv* env, jfloatArray dst, jint dstIndex, jfloatArray src, jint srcIndex,
                   jint pointCount) {
    return Check(dst != nullptr, "Matrix jni: jDst is nullptr") &&
           Check(src != nullptr, "Matrix jni: jSrc is nullptr") &&
           Check(HoldsPoints(env, dst, dstIndex, pointCount) &&
                     HoldsPoints(env, src, srcIndex, pointCount),
                 "Matrix jni MapPoints: Get param from java failed");
}

/// Of an array that holds them.
std::vector<SkPoint> CopyPoints(JNIEnv* env, jfloatArray array, jint index, jint pointCount) {
    std::vector<SkPoint> points(pointCount);
    env->GetFloatArrayRegion(array, index, 2 * pointCount,
                             reinterpret_cast<jfloat*>(points.data()));
    return points;
}

/// A failure is logged, and `message` after it.
bool GetRectFromJavaRect(JNIEnv* env, jobject source, SkRect& rect, const char* message) {
    Rect read;
    if (!Check(HostValues::ReadRect(env, source, UNIT, read), message)) {
        return false;
    }
    rect = read.ToSkRect();
    return true;
}

/// Any number beyond the four keeps the proportions and aligns at the start.
SkMatrix::ScaleToFit ToScaleToFit(jint number) {
    return number >= 0 && number <= SkMatrix::kEnd_ScaleToFit
               ? static_cast<SkMatrix::ScaleToFit>(number)
               : SkMatrix::kStart_ScaleToFit;
}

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
    if (matrix != nullptr && Check(data != nullptr, "Matrix jni: jMatrixData is nullptr")) {
        ReadElements(env, data, *matrix);
    }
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

// Whole transforms: the native's name, its arguments, and what is done with the matrix. ----------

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

STATIC_NATIVE(jboolean, nativePreConcat, jlong handle, jlong jOther) {
    SkMatrix* matrix = nullptr;
    SkMatrix* other = nullptr;
    if (!FindMatrix(handle, matrix) || !FindMatrix(jOther, other)) {
        return JNI_FALSE;
    }
    matrix->preConcat(*other);
    return JNI_TRUE;
}

STATIC_NATIVE(jboolean, nativePostConcat, jlong handle, jlong jOther) {
    SkMatrix* matrix = nullptr;
    SkMatrix* other = nullptr;
    if (!FindMatrix(handle, matrix) || !FindMatrix(jOther, other)) {
        return JNI_FALSE;
    }
    matrix->postConcat(*other);
    return JNI_TRUE;
}

STATIC_NATIVE(jboolean, nativeSetConcat, jlong handle, jlong jFirst, jlong jSecond) {
    SkMatrix* matrix = nullptr;
    SkMatrix* first = nullptr;
    SkMatrix* second = nullptr;
    if (!FindMatrix(handle, matrix) || !FindMatrix(jFirst, first) || !FindMatrix(jSecond, second)) {
        return JNI_FALSE;
    }
    matrix->setConcat(*first, *second);
    return JNI_TRUE;
}

STATIC_NATIVE(void, nativeMultiply, jlong handle, jlong jOther) {
    SkMatrix* matrix = nullptr;
    SkMatrix* other = nullptr;
    if (FindMatrix(handle, matrix) && FindMatrix(jOther, other)) {
        *matrix = SkiaConverter::MultiplySkMatrix(*matrix, *other);
    }
}

STATIC_NATIVE(jboolean, nativeInvert, jlong handle, jlong jOutput) {
    SkMatrix* matrix = nullptr;
    SkMatrix* output = nullptr;
    // Skia may find out that there is no inverse only after it has written one.
    SkMatrix inverse;
    if (!FindMatrix(handle, matrix) || !FindMatrix(jOutput, output) || !matrix->invert(&inverse)) {
        return JNI_FALSE;
    }
    *output = inverse;
    return JNI_TRUE;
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
QUERY(nativeIsFinite, isFinite())
#undef QUERY

/// The step from one pixel to the next is the same along a row when no perspective runs along x.
STATIC_NATIVE(jboolean, nativeIsFixedStepInX, jlong handle) {
    const SkMatrix* matrix = MatrixOf(handle);
    return matrix != nullptr && std::abs(matrix->getPerspX()) <= PERSPECTIVE_TOLERANCE;
}

STATIC_NATIVE(jboolean, nativeCheapEqualTo, jlong handle, jlong jOther) {
    SkMatrix* matrix = nullptr;
    SkMatrix* other = nullptr;
    if (!FindMatrix(handle, matrix) || !FindMatrix(jOther, other)) {
        return JNI_FALSE;
    }
    float a[ELEMENT_COUNT];
    float b[ELEMENT_COUNT];
    matrix->get9(a);
    other->get9(b);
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

// Points and rectangles of the host. -------------------------------------------------------------

STATIC_NATIVE(void, nativeMapPoints, jlong handle, jfloatArray dst, jint dstIndex, jfloatArray src,
              jint srcIndex, jint pointCount) {
    const SkMatrix* matrix = MatrixOf(handle);
    if (matrix == nullptr || !GetPointsInfo(env, dst, dstIndex, src, srcIndex, pointCount)) {
        return;
    }
    std::vector<SkPoint> points = CopyPoints(env, src, srcIndex, pointCount);
    matrix->mapPoints(points.data(), pointCount);
    env->SetFloatArrayRegion(dst, dstIndex, 2 * pointCount,
                             reinterpret_cast<const jfloat*>(points.data()));
}

STATIC_NATIVE(jboolean, nativeSetPolyToPoly, jlong handle, jfloatArray src, jint srcIndex,
              jfloatArray dst, jint dstIndex, jint pointCount) {
    SkMatrix* matrix = MatrixOf(handle);
    return matrix != nullptr && GetPointsInfo(env, dst, dstIndex, src, srcIndex, pointCount) &&
           matrix->setPolyToPoly(CopyPoints(env, src, srcIndex, pointCount).data(),
                                 CopyPoints(env, dst, dstIndex, pointCount).data(), pointCount);
}

STATIC_NATIVE(jboolean, nativeMapRect, jlong handle, jobject dst, jobject src) {
    constexpr const char* MESSAGE = "MapRect_GetRecFromJava has nullptr";
    const SkMatrix* matrix = MatrixOf(handle);
    SkRect source;
    if (matrix == nullptr || !Check(dst != nullptr, MESSAGE) ||
        !GetRectFromJavaRect(env, src, source, MESSAGE)) {
        return JNI_FALSE;
    }
    SkRect mapped;
    const bool staysRect = matrix->mapRect(&mapped, source);
    return HostValues::WriteRect(env, dst, UNIT, mapped) && staysRect;
}

STATIC_NATIVE(void, nativeMapRectScaleTranslate, jlong handle, jobject dst, jobject src) {
    constexpr const char* MESSAGE = "MapRectScaleTranslate_GetRecFromJava has nullptr";
    const SkMatrix* matrix = MatrixOf(handle);
    SkRect source;
    if (matrix == nullptr || !Check(dst != nullptr, MESSAGE) ||
        !GetRectFromJavaRect(env, src, source, MESSAGE)) {
        return;
    }
    SkRect mapped;
    matrix->mapRectScaleTranslate(&mapped, source);
    HostValues::WriteRect(env, dst, UNIT, mapped);
}

STATIC_NATIVE(jboolean, nativeSetRectToRect, jlong handle, jobject src, jobject dst,
              jint scaleToFit) {
    constexpr const char* MESSAGE = "SetRectToRect_GetRecFromJava has nullptr";
    SkMatrix* matrix = MatrixOf(handle);
    SkRect source;
    SkRect destination;
    return matrix != nullptr && GetRectFromJavaRect(env, src, source, MESSAGE) &&
           GetRectFromJavaRect(env, dst, destination, MESSAGE) &&
           matrix->setRectToRect(source, destination, ToScaleToFit(scaleToFit));
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_utils_Matrix_00024MatrixCleaner

STATIC_NATIVE(void, nativeMatrixRelease, jlong handle) {
    delete MatrixOf(handle);
}
