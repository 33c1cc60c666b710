/*
 * Lets the host create, change, query, apply and free native SkMatrix objects through handles. A
 * handle comes from one of the three creating natives, is turned back into a pointer by SELF, and
 * stays valid until nativeMatrixRelease deletes the matrix. Natives that fit the common pattern
 * are a single CALL, GETTER or SETTER line; the written-out ones look up several handles, limit
 * element indexes or move host arrays and rectangles. Such input is checked and copied into native
 * values before Skia works on it, and results are copied back afterwards.
 */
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

// The elements are stored row by row: 0 to 2 give x, 3 to 5 give y, and 6 to 8 give the divisor
// for perspective. Element 2 is thus the x translation and element 5 the y translation.
constexpr int ELEMENT_COUNT = 9;
// About 0.00024, which is also the tolerance that Skia uses by default for these tests.
constexpr float SIMILARITY_TOLERANCE = 1.0f / 4096;
/// Perspective is multiplied by coordinates, so a much smaller value is already visible.
constexpr float PERSPECTIVE_TOLERANCE = 1.0f / (1 << 26);
constexpr const char* LOG_PREFIX = "Matrix";
constexpr Receiver<SkMatrix> SELF{"Matrix jni: SkMatrix is nullptr"};

/// Copies the elements of the array to the matrix. If there are less than nine, the others stay as
/// they are.
void ReadElements(JNIEnv* env, jfloatArray array, SkMatrix& matrix) {
    // Stays uninitialized from `count` on, so the loop below must not run to ELEMENT_COUNT.
    float values[ELEMENT_COUNT];
    // Longer arrays are cut to nine elements. The array may not be null here, so the callers check
    // that first.
    const int count = std::min<int>(env->GetArrayLength(array), ELEMENT_COUNT);
    env->GetFloatArrayRegion(array, 0, count, values);
    for (int i = 0; i < count; ++i) {
        // Setting single elements keeps the rest: an array of six replaces the rows for x and y
        // and leaves the perspective row alone. It also makes Skia forget the cached type of the
        // matrix.
        matrix.set(i, values[i]);
    }
}

/// Logs an error and returns false unless the array holds `pointCount` points from `index` on.
bool RequirePointsIn(JNIEnv* env, jfloatArray array, jint index, jint pointCount) {
    // The sum is made in 64 bits, because 2 * 2^30 points would already overflow an int. Index 1
    // with 2 points needs 5 elements. Since the length of a Java array is a jint, a successful
    // check also proves that 2 * pointCount fits into one.
    return RequireTrue(
        index >= 0 && pointCount >= 0 && HasElements(env, array, index + int64_t{2} * pointCount),
        "Array out of bounds");
}

/// Despite its name, only checks that both arrays hold `pointCount` points from their index on. If
/// not, logs an error and returns false.
bool GetPointsInfo(JNIEnv* env, jfloatArray dst, jint dstIndex, jfloatArray src, jint srcIndex,
                   jint pointCount) {
    // The null checks come first, so that the bounds are tested on real arrays. An array that is
    // too short logs two messages, the one from RequirePointsIn and then the one below.
    return RequireTrue(dst != nullptr, "Matrix jni: jDst is nullptr") &&
           RequireTrue(src != nullptr, "Matrix jni: jSrc is nullptr") &&
           RequireTrue(RequirePointsIn(env, dst, dstIndex, pointCount) &&
                           RequirePointsIn(env, src, srcIndex, pointCount),
                       "Matrix jni MapPoints: Get param from java failed");
}

/// Call this only after GetPointsInfo has returned true for the array.
std::vector<SkPoint> CopyPoints(JNIEnv* env, jfloatArray array, jint index, jint pointCount) {
    std::vector<SkPoint> points(pointCount);
    // An SkPoint is just two floats, x and y, so the vector can be filled as if it were a flat
    // array of twice the length.
    env->GetFloatArrayRegion(array, index, 2 * pointCount,
                             reinterpret_cast<jfloat*>(points.data()));
    return points;
}

/// Reads a rectangle. If that fails, logs the reason and then `message`, and returns false.
bool GetRectFromJavaRect(JNIEnv* env, jobject source, SkRect& rect, const char* message) {
    Rect read;
    // Returning here leaves `rect` as the caller has passed it.
    if (!RequireTrue(HostValues::ReadRect(env, source, LOG_PREFIX, read), message)) {
        return false;
    }
    rect = read.ToSkRect();
    return true;
}

SkMatrix::ScaleToFit ToScaleToFit(jint number) {
    // Skia numbers the modes from 0 for fill to 3 for end. Other numbers, such as -1 or 7, become
    // start, because casting them to the enum could be undefined behaviour.
    return number >= 0 && number <= SkMatrix::kEnd_ScaleToFit
               ? static_cast<SkMatrix::ScaleToFit>(number)
               : SkMatrix::kStart_ScaleToFit;
}

}  // namespace

#define NATIVE_CLASS kivo_qor_utils_Matrix

// The new matrix is the identity. The host owns it and has to give the handle to
// nativeMatrixRelease.
STATIC_NATIVE(jlong, nativeGetMatrixHandle) {
    return ToHandle(new SkMatrix());
}

// Starts from the identity, so null gives the identity, and elements missing from a short array
// keep their identity values.
STATIC_NATIVE(jlong, nativeGetMatrixHandleWithArray, jfloatArray values) {
    auto* matrix = new SkMatrix();
    if (values != nullptr) {
        ReadElements(env, values, *matrix);
    }
    return ToHandle(matrix);
}

// The copy is independent of its source and has to be released separately. A source of 0 gives the
// handle 0.
STATIC_NATIVE(jlong, nativeGetMatrixHandleWithMatrix, jlong source) {
    const SkMatrix* matrix = SELF(source);
    return matrix != nullptr ? ToHandle(new SkMatrix(*matrix)) : 0;
}

STATIC_NATIVE(void, nativeGetMatrixData, jlong handle, jfloatArray out) {
    const SkMatrix* matrix = SELF(handle);
    if (matrix == nullptr || out == nullptr) {
        return;
    }
    float values[ELEMENT_COUNT];
    matrix->get9(values);
    // Limiting the count keeps JNI from throwing an ArrayIndexOutOfBoundsException for a short
    // array, which gets the first elements instead. In a longer array, the elements after the
    // ninth stay as they are.
    env->SetFloatArrayRegion(out, 0, std::min<int>(env->GetArrayLength(out), ELEMENT_COUNT),
                             values);
}

// A short array leaves the remaining elements at their current values, not at those of the
// identity.
STATIC_NATIVE(void, nativeSetMatrixData, jlong handle, jfloatArray data) {
    SkMatrix* matrix = SELF(handle);
    if (matrix != nullptr && RequireTrue(data != nullptr, "Matrix jni: jMatrixData is nullptr")) {
        ReadElements(env, data, *matrix);
    }
}

// Here a source of 0 is a valid request for the identity, so it is not looked up through SELF. The
// elements are copied, so later changes to the source have no effect on this matrix.
STATIC_NATIVE(void, nativeSetMatrix, jlong handle, jlong source) {
    if (SkMatrix* matrix = SELF(handle)) {
        *matrix = source != 0 ? *FromHandle<SkMatrix>(source) : SkMatrix::I();
    }
}

STATIC_NATIVE(void, nativeSetMatrixValue, jlong handle, jint index, jfloat value) {
    SkMatrix* matrix = SELF(handle);
    // An index outside 0 to 8 is ignored, since Skia would use it to write to its array.
    if (matrix != nullptr && index >= 0 && index < ELEMENT_COUNT) {
        matrix->set(index, value);
    }
}

// A result of 0 can mean a zero element, an index out of range or the handle 0. The caller cannot
// tell them apart.
STATIC_NATIVE(jfloat, nativeGet, jlong handle, jint index) {
    const SkMatrix* matrix = SELF(handle);
    return matrix != nullptr && index >= 0 && index < ELEMENT_COUNT ? matrix->get(index) : 0;
}

// Skia remembers which kinds of transformation a matrix contains. This makes it work that out
// again from the elements.
CALL(void, nativeDirtyMatrixTypeCache, dirtyMatrixTypeCache)

// Single elements. -------------------------------------------------------------------------------

GETTER(nativeGetScaleX, jfloat, getScaleX)
SETTER(nativeSetScaleX, jfloat, setScaleX)
GETTER(nativeGetSkewX, jfloat, getSkewX)
SETTER(nativeSetSkewX, jfloat, setSkewX)
GETTER(nativeGetTranslateX, jfloat, getTranslateX)
SETTER(nativeSetTranslateX, jfloat, setTranslateX)
GETTER(nativeGetSkewY, jfloat, getSkewY)
SETTER(nativeSetSkewY, jfloat, setSkewY)
GETTER(nativeGetScaleY, jfloat, getScaleY)
SETTER(nativeSetScaleY, jfloat, setScaleY)
GETTER(nativeGetTranslateY, jfloat, getTranslateY)
SETTER(nativeSetTranslateY, jfloat, setTranslateY)
GETTER(nativeGetPerspX, jfloat, getPerspX)
SETTER(nativeSetPerspX, jfloat, setPerspX)
GETTER(nativeGetPerspY, jfloat, getPerspY)
SETTER(nativeSetPerspY, jfloat, setPerspY)

// Transformations. -------------------------------------------------------------------------------

// The host class declares some of these without a result. The others return true unless the handle
// is 0.

CALL(void, nativeReset, reset)
CALL(void, nativeSetTranslate, setTranslate, jfloat, jfloat)
CALL(void, nativeSetScale, setScale, jfloat, jfloat)
CALL(void, nativeSetScaleWithPoint, setScale, jfloat, jfloat, jfloat, jfloat)
CALL(void, nativeSetRotate, setRotate, jfloat, jfloat, jfloat)
CALL(void, nativeSetSinCos, setSinCos, jfloat, jfloat)
CALL(void, nativeSetSinCosWithPxAndPy, setSinCos, jfloat, jfloat, jfloat, jfloat)
CALL(void, nativeSetSkew, setSkew, jfloat, jfloat)
CALL(void, nativeSetSkewWithPoint, setSkew, jfloat, jfloat, jfloat, jfloat)
CALL(void, nativeSetScaleTranslate, setScaleTranslate, jfloat, jfloat, jfloat, jfloat)
CALL(jboolean, nativePreTranslate, preTranslate, jfloat, jfloat)
CALL(jboolean, nativePreScale, preScale, jfloat, jfloat)
CALL(jboolean, nativePreScaleWithPoint, preScale, jfloat, jfloat, jfloat, jfloat)
CALL(jboolean, nativePreRotate, preRotate, jfloat)
CALL(jboolean, nativePreRotateWithPoint, preRotate, jfloat, jfloat, jfloat)
CALL(jboolean, nativePreSkew, preSkew, jfloat, jfloat)
CALL(void, nativePreSkewWithPoint, preSkew, jfloat, jfloat, jfloat, jfloat)
CALL(jboolean, nativePostTranslate, postTranslate, jfloat, jfloat)
CALL(jboolean, nativePostScale, postScale, jfloat, jfloat)
CALL(jboolean, nativePostScaleWithPoint, postScale, jfloat, jfloat, jfloat, jfloat)
CALL(void, nativePostRotate, postRotate, jfloat)
CALL(jboolean, nativePostRotateWithPoint, postRotate, jfloat, jfloat, jfloat)
CALL(jboolean, nativePostSkew, postSkew, jfloat, jfloat)
CALL(jboolean, nativePostSkewWithPoint, postSkew, jfloat, jfloat, jfloat, jfloat)

// Two matrices. ----------------------------------------------------------------------------------

STATIC_NATIVE(jboolean, nativePreConcat, jlong handle, jlong jOther) {
    SkMatrix* matrix = nullptr;
    SkMatrix* other = nullptr;
    if (!SELF.Find(handle, matrix) || !SELF.Find(jOther, other)) {
        return JNI_FALSE;
    }
    // The other matrix is applied to points first. If this one scales by 2 and the other
    // translates x by 10, x = 1 becomes (1 + 10) * 2 = 22.
    matrix->preConcat(*other);
    return JNI_TRUE;
}

STATIC_NATIVE(jboolean, nativePostConcat, jlong handle, jlong jOther) {
    SkMatrix* matrix = nullptr;
    SkMatrix* other = nullptr;
    if (!SELF.Find(handle, matrix) || !SELF.Find(jOther, other)) {
        return JNI_FALSE;
    }
    // The other matrix is applied to points last. With the same scale and translation as in
    // nativePreConcat, x = 1 becomes 1 * 2 + 10 = 12.
    matrix->postConcat(*other);
    return JNI_TRUE;
}

STATIC_NATIVE(jboolean, nativeSetConcat, jlong handle, jlong jFirst, jlong jSecond) {
    SkMatrix* matrix = nullptr;
    SkMatrix* first = nullptr;
    SkMatrix* second = nullptr;
    if (!SELF.Find(handle, matrix) || !SELF.Find(jFirst, first) || !SELF.Find(jSecond, second)) {
        return JNI_FALSE;
    }
    // Points go through `second` first and then through `first`. The old elements of `matrix`
    // matter only if it is itself one of the two.
    matrix->setConcat(*first, *second);
    return JNI_TRUE;
}

/// Does the same as nativePreConcat, but returns nothing.
STATIC_NATIVE(void, nativeMultiply, jlong handle, jlong jOther) {
    SkMatrix* matrix = nullptr;
    SkMatrix* other = nullptr;
    if (SELF.Find(handle, matrix) && SELF.Find(jOther, other)) {
        *matrix = SkiaConverter::MultiplySkMatrix(*matrix, *other);
    }
}

// The output may be the matrix itself, because the inverse is finished before it is assigned.
// Without an inverse, for example if x is scaled by 0, the output keeps its elements and the
// result is false.
STATIC_NATIVE(jboolean, nativeInvert, jlong handle, jlong jOutput) {
    SkMatrix* matrix = nullptr;
    SkMatrix* output = nullptr;
    // Skia may write to its output before it finds out that there is no inverse.
    SkMatrix inverse;
    if (!SELF.Find(handle, matrix) || !SELF.Find(jOutput, output) || !matrix->invert(&inverse)) {
        return JNI_FALSE;
    }
    *output = inverse;
    return JNI_TRUE;
}

STATIC_NATIVE(jboolean, nativePostIDiv, jlong handle, jint divx, jint divy) {
    SkMatrix* matrix = SELF(handle);
    // A divisor of 0 is refused before anything is changed, so a false result means that the
    // matrix is as before.
    if (matrix == nullptr || divx == 0 || divy == 0) {
        return JNI_FALSE;
    }
    // Divides the first row, which gives x, by `divx`, and the second, which gives y, by `divy`.
    for (int column = 0; column < 3; ++column) {
        // 1.0f makes this a float division; 1 / 4 in integers would be 0. The translation is
        // divided too: with `divx` 4, x' = 2x + 10 becomes x' = 0.5x + 2.5.
        matrix->set(column, matrix->get(column) * (1.0f / divx));
        matrix->set(3 + column, matrix->get(3 + column) * (1.0f / divy));
    }
    return JNI_TRUE;
}

// Queries. ---------------------------------------------------------------------------------------

GETTER(nativeIsIdentity, jboolean, isIdentity)
GETTER(nativeIsScaleTranslate, jboolean, isScaleTranslate)
GETTER(nativeIsTranslate, jboolean, isTranslate)
GETTER(nativePreservesAxisAlignment, jboolean, preservesAxisAlignment)
GETTER(nativeRectStaysRect, jboolean, rectStaysRect)
GETTER(nativeHasPerspective, jboolean, hasPerspective)

STATIC_NATIVE(jboolean, nativeIsSimilarity, jlong handle) {
    const SkMatrix* matrix = SELF(handle);
    // Scaling by (2, 2), rotating, mirroring and translating pass this test. Scaling by (2, 3)
    // does not, because it changes the proportions.
    return matrix != nullptr && matrix->isSimilarity(SIMILARITY_TOLERANCE);
}

STATIC_NATIVE(jboolean, nativePreservesRightAngles, jlong handle) {
    const SkMatrix* matrix = SELF(handle);
    // Weaker than nativeIsSimilarity: scaling by (2, 3) passes as well, since a right angle
    // between the axes stays one. A skew does not pass.
    return matrix != nullptr && matrix->preservesRightAngles(SIMILARITY_TOLERANCE);
}

GETTER(nativeIsFinite, jboolean, isFinite)

/// Returns whether pixels at equal distances in a row are still at equal distances after mapping.
/// They are if the matrix has no perspective along x.
STATIC_NATIVE(jboolean, nativeIsFixedStepInX, jlong handle) {
    const SkMatrix* matrix = SELF(handle);
    // Within a row y is constant, so the divisor changes with x through this element alone. At x =
    // 4096 the largest accepted value shifts the divisor by 2^12 / 2^26, about 0.00006.
    return matrix != nullptr && std::abs(matrix->getPerspX()) <= PERSPECTIVE_TOLERANCE;
}

/// Compares the bits of the elements. So 0 and -0 differ, and a NaN can equal another.
STATIC_NATIVE(jboolean, nativeCheapEqualTo, jlong handle, jlong jOther) {
    SkMatrix* matrix = nullptr;
    SkMatrix* other = nullptr;
    if (!SELF.Find(handle, matrix) || !SELF.Find(jOther, other)) {
        return JNI_FALSE;
    }
    float a[ELEMENT_COUNT];
    float b[ELEMENT_COUNT];
    // The elements are copied out because an SkMatrix also holds its cached type, which may differ
    // between two matrices with equal elements.
    matrix->get9(a);
    other->get9(b);
    // `a` is an array and not a pointer, so sizeof covers all nine floats.
    return std::memcmp(a, b, sizeof(a)) == 0;
}

// Skia returns the geometric mean of the radius mapped along both axes: with a scale of (4, 9),
// radius 1 becomes sqrt(4 * 9) = 6.
CALL(jfloat, nativeMapRadius, mapRadius, jfloat)

STATIC_NATIVE(jfloat, nativeGetMinScale, jlong handle) {
    const SkMatrix* matrix = SELF(handle);
    // Skia also returns -1 if the scale cannot be computed, as with perspective, so callers need
    // just one test for failure. A scale of (2, 3) gives 2 here and 3 in nativeGetMaxScale.
    return matrix != nullptr ? matrix->getMinScale() : -1;
}

STATIC_NATIVE(jfloat, nativeGetMaxScale, jlong handle) {
    const SkMatrix* matrix = SELF(handle);
    return matrix != nullptr ? matrix->getMaxScale() : -1;
}

// Points and rectangles of the host. -------------------------------------------------------------

STATIC_NATIVE(void, nativeMapPoints, jlong handle, jfloatArray dst, jint dstIndex, jfloatArray src,
              jint srcIndex, jint pointCount) {
    const SkMatrix* matrix = SELF(handle);
    if (matrix == nullptr || !GetPointsInfo(env, dst, dstIndex, src, srcIndex, pointCount)) {
        return;
    }
    // Mapping a copy allows `src` and `dst` to be the same array, even with overlapping ranges.
    std::vector<SkPoint> points = CopyPoints(env, src, srcIndex, pointCount);
    matrix->mapPoints(points.data(), pointCount);
    // Touches just the range of the points: with index 4 and 2 points, elements 4 to 7 are
    // replaced.
    env->SetFloatArrayRegion(dst, dstIndex, 2 * pointCount,
                             reinterpret_cast<const jfloat*>(points.data()));
}

STATIC_NATIVE(jboolean, nativeSetPolyToPoly, jlong handle, jfloatArray src, jint srcIndex,
              jfloatArray dst, jint dstIndex, jint pointCount) {
    SkMatrix* matrix = SELF(handle);
    // GetPointsInfo takes the destination first, unlike this native and Skia. The temporary
    // vectors live until the whole expression has been evaluated, so their pointers are valid
    // during the call. Skia accepts up to four points and returns false for more; zero points give
    // the identity.
    return matrix != nullptr && GetPointsInfo(env, dst, dstIndex, src, srcIndex, pointCount) &&
           matrix->setPolyToPoly(CopyPoints(env, src, srcIndex, pointCount).data(),
                                 CopyPoints(env, dst, dstIndex, pointCount).data(), pointCount);
}

STATIC_NATIVE(jboolean, nativeMapRect, jlong handle, jobject dst, jobject src) {
    constexpr const char* MESSAGE = "MapRect_GetRecFromJava has nullptr";
    const SkMatrix* matrix = SELF(handle);
    SkRect source;
    if (matrix == nullptr || !RequireTrue(dst != nullptr, MESSAGE) ||
        !GetRectFromJavaRect(env, src, source, MESSAGE)) {
        return JNI_FALSE;
    }
    SkRect mapped;
    // After a rotation by 45 degrees, `mapped` is the box around the turned rectangle and the
    // result is false. After one by 90 degrees the result is true.
    const bool staysRect = matrix->mapRect(&mapped, source);
    // WriteRect has to be the left operand. Otherwise && would skip it when the result is not a
    // rectangle, and the host would not get the bounding box.
    return HostValues::WriteRect(env, dst, LOG_PREFIX, mapped) && staysRect;
}

// Meant for matrices for which nativeIsScaleTranslate returns true, as Skia uses the scale and
// translation alone. For others, use nativeMapRect.
STATIC_NATIVE(void, nativeMapRectScaleTranslate, jlong handle, jobject dst, jobject src) {
    constexpr const char* MESSAGE = "MapRectScaleTranslate_GetRecFromJava has nullptr";
    const SkMatrix* matrix = SELF(handle);
    SkRect source;
    if (matrix == nullptr || !RequireTrue(dst != nullptr, MESSAGE) ||
        !GetRectFromJavaRect(env, src, source, MESSAGE)) {
        return;
    }
    SkRect mapped;
    matrix->mapRectScaleTranslate(&mapped, source);
    HostValues::WriteRect(env, dst, LOG_PREFIX, mapped);
}

STATIC_NATIVE(jboolean, nativeSetRectToRect, jlong handle, jobject src, jobject dst,
              jint scaleToFit) {
    constexpr const char* MESSAGE = "SetRectToRect_GetRecFromJava has nullptr";
    SkMatrix* matrix = SELF(handle);
    SkRect source;
    SkRect destination;
    // Both rectangles are read before the matrix is touched, so a failed read leaves it unchanged.
    // An empty source is different: Skia then sets the identity and returns false.
    return matrix != nullptr && GetRectFromJavaRect(env, src, source, MESSAGE) &&
           GetRectFromJavaRect(env, dst, destination, MESSAGE) &&
           matrix->setRectToRect(source, destination, ToScaleToFit(scaleToFit));
}

#undef NATIVE_CLASS
// JNI writes the $ of a nested class name as _00024, so the native below belongs to MatrixCleaner.
#define NATIVE_CLASS kivo_qor_utils_Matrix_00024MatrixCleaner

STATIC_NATIVE(void, nativeMatrixRelease, jlong handle) {
    // For handle 0 this deletes a null pointer, which does nothing. Other handles may be released
    // once and not used afterwards.
    delete SELF(handle);
}
