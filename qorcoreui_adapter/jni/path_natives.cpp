/*
 * Connects the host's Path class to QORPath. The host holds a path as a number, and a typical
 * function turns that number back into a pointer, converts the other arguments, and makes one call
 * on the path. Conversion comes first because the path must not be changed with half of its
 * arguments: if a handle, point, rectangle or array is missing, the call is dropped and the
 * function returns nothing, false, 0 or -1. Points and rectangles are host objects, copied in and
 * out by the helpers at the top. The cleaner's function at the end deletes the path.
 */
#include <algorithm>
#include <array>

#include "kivo_qor_render_Path.h"
#include "qorcoreui_adapter/host/jni_arrays.h"
#include "qorcoreui_adapter/jni/host_values.h"
#include "qorcoreui_adapter/jni/native.h"
#include "qorcoreui_adapter/paint/qor_path.h"

using namespace KIVO::QOR;

namespace {

using Point = QORPath::Point;
using Direction = QORPath::Direction;
using AddMode = QORPath::AddMode;

/// Begins the messages about rectangles. They name the canvas here too, because tools read the log.
constexpr const char* LOG_PREFIX = "Canvas";
// SELF(handle) gives the path, or null after logging this message. SELF.Find reports the same as a
// bool and stores the pointer, so that several handles can be checked in one condition.
constexpr Receiver<QORPath> SELF{"JNI: path is nullptr"};
constexpr const char* NO_POINT0 = "Failed get point0 Info from java object";
constexpr const char* NO_POINT1 = "Failed get point1 Info from java object";
constexpr const char* NO_POINT2 = "Failed get point2 Info from java object";
constexpr const char* POINT_TOO_SHORT = "The element number point is wrong";
constexpr HostValues::PointMessages READING_POINT{
    "GetPointInfoFromJava_jFieldPosition is a nullptr", POINT_TOO_SHORT};
constexpr HostValues::PointMessages WRITING_POINT{"SetJavaPoint_jFieldPosition is a nullptr",
                                                  POINT_TOO_SHORT};

// An x and a y radius for each of the four corners: 4 * 2 = 8.
constexpr int CORNER_RADII = 8;
/// Larger requests are ignored: Skia ends the process if it can't reserve the memory.
constexpr int MAX_RESERVE = 1'000'000;

// The functions that read an argument log an error if it is missing, and return false or null.

bool GetPointInfoFromJava(JNIEnv* env, jobject source, Point& point, const char* message) {
    // Read into a local first, so `point` keeps its old value if reading fails.
    QORPoint read;
    if (!RequireTrue(HostValues::ReadPoint(env, source, READING_POINT, read), message)) {
        return false;
    }
    point = Point(read.x, read.y);
    return true;
}

/// Reads two points and returns the path. If a point or the path is missing, logs an error and
/// returns null.
QORPath* RequirePathAndPoints(JNIEnv* env, jlong handle, jobject jFirst, jobject jSecond,
                              Point& first, Point& second) {
    // The checks stop at the first failure. With a missing first point and a handle of 0,
    // NO_POINT0 is logged and the handle is never looked up.
    return GetPointInfoFromJava(env, jFirst, first, NO_POINT0) &&
                   GetPointInfoFromJava(env, jSecond, second, NO_POINT1)
               ? SELF(handle)
               : nullptr;
}

bool SetJavaPoint(JNIEnv* env, jobject target, const Point& point, const char* message) {
    return RequireTrue(HostValues::WritePoint(env, target, WRITING_POINT, {point.x, point.y}),
                       message);
}

bool GetRectInfoFromJava(JNIEnv* env, jobject source, Rect& rect, const char* message) {
    return RequireTrue(HostValues::ReadRect(env, source, LOG_PREFIX, rect), message);
}

bool SetJavaRect(JNIEnv* env, jobject target, const Rect& rect, const char* message) {
    // Rect is built from a corner and a size, while SkRect holds four edges, hence the conversion
    // before writing.
    return RequireTrue(HostValues::WriteRect(env, target, LOG_PREFIX, rect.ToSkRect()), message);
}

}  // namespace

#define NATIVE_CLASS kivo_qor_render_Path

STATIC_NATIVE(jlong, nativeGetPathHandle) {
    // Ownership passes to the host with the handle. The path lives until nativePathRelease gets
    // the same number.
    return ToHandle(QORPath::CreateQORPath());
}

STATIC_NATIVE(jlong, nativeCopyPath, jlong jSource) {
    const QORPath* source = SELF(jSource, "JNI: copyPath is nullptr");
    // The clone is a separate object with its own handle, so source and copy must each be
    // released. A missing source gives 0, which the other functions treat as a missing path.
    return source != nullptr ? ToHandle(QORPath::CloneQORPath(*source)) : 0;
}

STATIC_NATIVE(void, nativeMoveTo, jlong handle, jfloat x, jfloat y) {
    if (QORPath* path = SELF(handle)) {
        path->MoveTo({x, y});
    }
}

STATIC_NATIVE(void, nativeLineTo, jlong handle, jfloat x, jfloat y) {
    if (QORPath* path = SELF(handle)) {
        path->LineTo({x, y});
    }
}

// CALL suits methods whose parameters match the host's one for one. MoveTo, LineTo and RLineTo
// take a single point instead, so their functions are written out to pack x and y.
CALL(void, nativeRMoveTo, RMoveTo, jfloat, jfloat)

STATIC_NATIVE(void, nativeRLineTo, jlong handle, jfloat dx, jfloat dy) {
    if (QORPath* path = SELF(handle)) {
        path->RLineTo({dx, dy});
    }
}

CALL(void, nativeRQuadTo, RQuadTo, jfloat, jfloat, jfloat, jfloat)
CALL(void, nativeRConicTo, RConicTo, jfloat, jfloat, jfloat, jfloat, jfloat)

STATIC_NATIVE(void, nativeArcToWithRect, jlong handle, jfloat left, jfloat top, jfloat right,
              jfloat bottom, jfloat startAngle, jfloat sweepAngle, jboolean forceMoveTo) {
    if (QORPath* path = SELF(handle)) {
        // The host sends edges, but Rect takes a size: left 10, top 20, right 110, bottom 70
        // become Rect(10, 20, 100, 50).
        path->ArcTo(Rect(left, top, right - left, bottom - top), startAngle, sweepAngle,
                    forceMoveTo);
    }
}

CALL(void, nativeClose, Close)
CALL(void, nativeSetLastPoint, SetLastPoint, jfloat, jfloat)
CALL(void, nativeReset, Reset)
CALL(void, nativeRewind, Rewind)
CALL(void, nativeOffset, Offset, jfloat, jfloat)
GETTER(nativeIsEmpty, jboolean, IsEmpty)
GETTER(nativeIsConvex, jboolean, IsConvex)
GETTER(nativeIsLastContourClosed, jboolean, IsLastContourClosed)
GETTER(nativeIsFinite, jboolean, IsFinite)
GETTER(nativeIsValid, jboolean, IsValid)
CALL(jboolean, nativeContains, Contains, jfloat, jfloat)
GETTER(nativeCountPoints, jint, CountPoints)
GETTER(nativeCountVerbs, jint, CountVerbs)
GETTER(nativeIsInverseFillType, jboolean, IsInverseFillType)
CALL(void, nativeToggleInverseFillType, ToggleInverseFillType)
GETTER(nativeIsVolatile, jboolean, IsVolatile)
SETTER(nativeSetIsVolatile, jboolean, SetIsVolatile)

STATIC_NATIVE(void, nativeIncReserve, jlong handle, jint extraPointCount) {
    if (QORPath* path = SELF(handle)) {
        // A request for 1'000'000 points is passed on, and one for 1'000'001 becomes 0. Reserving
        // is only a hint, so the path can still grow past the limit as points are added.
        path->IncReserve(extraPointCount <= MAX_RESERVE ? extraPointCount : 0);
    }
}

CALL(void, nativeShrinkToFit, ShrinkToFit)
CALL(void, nativeUpdateBoundsCache, UpdateBoundsCache)

STATIC_NATIVE(void, nativeSetFillType, jlong handle, jint fillType) {
    if (QORPath* path = SELF(handle)) {
        // An unknown number sets WINDING. Passed on to SetFillType, it would be logged as an error.
        const bool isKnown =
            fillType >= 0 && fillType <= static_cast<jint>(QORPath::FillType::INVERSE_EVEN_ODD);
        // So -1, the value nativeGetFillType returns for a missing path, sets WINDING if the host
        // hands it back.
        path->SetFillType(isKnown ? QORPath::FillType(fillType) : QORPath::FillType::WINDING);
    }
}

STATIC_NATIVE(jint, nativeGetFillType, jlong handle) {
    const QORPath* path = SELF(handle);
    // Known fill types start at 0, so -1 can't be mistaken for one.
    return path != nullptr ? static_cast<jint>(path->GetFillType()) : -1;
}

// Other paths, and matrices. ---------------------------------------------------------------------

STATIC_NATIVE(void, nativeAddPath, jlong handle, jlong jOther) {
    QORPath* path = nullptr;
    QORPath* other = nullptr;
    // The second handle is looked up only if the first is found, so a call with two missing paths
    // logs one message. The functions below that take several handles work the same way.
    if (SELF.Find(handle, path) && SELF.Find(jOther, other)) {
        path->AddPath(*other);
    }
}

STATIC_NATIVE(void, nativeAddPathWithMode, jlong handle, jlong jOther, jint mode) {
    QORPath* path = nullptr;
    QORPath* other = nullptr;
    if (SELF.Find(handle, path) && SELF.Find(jOther, other)) {
        // The number is cast as it is, unlike the fill type above. The host's constants for
        // AddMode, and for Direction and ArcSize further down, must therefore keep the same values
        // as the enums here.
        path->AddPath(*other, AddMode(mode));
    }
}

STATIC_NATIVE(void, nativeAddPathWithOffset, jlong handle, jlong jOther, jfloat dx, jfloat dy,
              jint mode) {
    QORPath* path = nullptr;
    QORPath* other = nullptr;
    if (SELF.Find(handle, path) && SELF.Find(jOther, other)) {
        path->AddPath(*other, dx, dy, AddMode(mode));
    }
}

STATIC_NATIVE(void, nativeReverseAddPath, jlong handle, jlong jOther) {
    QORPath* path = nullptr;
    QORPath* other = nullptr;
    if (SELF.Find(handle, path) && SELF.Find(jOther, other)) {
        path->ReverseAddPath(*other);
    }
}

STATIC_NATIVE(void, nativeSwap, jlong handle, jlong jOther) {
    QORPath* path = nullptr;
    QORPath* other = nullptr;
    if (SELF.Find(handle, path) && SELF.Find(jOther, other)) {
        // Both handles stay valid and keep pointing to the same two objects, so the host has
        // nothing to update or release.
        path->Swap(*other);
    }
}

STATIC_NATIVE(void, nativeOffsetWithDst, jlong handle, jfloat dx, jfloat dy, jlong jOther) {
    QORPath* path = nullptr;
    QORPath* other = nullptr;
    // The destination is required here: 0 stops the call with a log entry. It doesn't mean the
    // path itself, as it does in nativeTransformToNewPath.
    if (SELF.Find(handle, path) && SELF.Find(jOther, other)) {
        path->Offset(dx, dy, other);
    }
}

STATIC_NATIVE(jboolean, nativeIsInterpolatable, jlong handle, jlong jOther) {
    QORPath* path = nullptr;
    QORPath* other = nullptr;
    // False covers a missing path as well as two paths that don't match, and only the log tells
    // them apart.
    return SELF.Find(handle, path) && SELF.Find(jOther, other) && path->IsInterpolatable(*other);
}

STATIC_NATIVE(jboolean, nativeInterpolate, jlong handle, jlong jEnding, jfloat weight,
              jlong jOutput) {
    QORPath* path = nullptr;
    QORPath* ending = nullptr;
    QORPath* output = nullptr;
    // The output must already exist, because the result is written into it and no new handle is
    // made. The host should use it only after a true result.
    return SELF.Find(handle, path) && SELF.Find(jEnding, ending) && SELF.Find(jOutput, output) &&
           path->Interpolate(*ending, weight, *output);
}

STATIC_NATIVE(void, nativeSet, jlong handle, jlong jSource) {
    QORPath* path = nullptr;
    QORPath* source = nullptr;
    // The source has its own message so that the log shows which of the two handles was 0.
    if (SELF.Find(handle, path) && SELF.Find(jSource, source, "JNI: srcPath is nullptr")) {
        path->Set(*source);
    }
}

STATIC_NATIVE(void, nativeAddPathWithMatrix, jlong handle, jlong jSource, jlong jMatrix,
              jint mode) {
    QORPath* path = nullptr;
    QORPath* source = nullptr;
    const SkMatrix* matrix = nullptr;
    // The matrix is checked last and is only read, so the host keeps ownership of it.
    if (SELF.Find(handle, path) && SELF.Find(jSource, source) &&
        RequireObject(jMatrix, matrix, "JNI: SkMatrix is nullptr")) {
        path->AddPath(*source, *matrix, AddMode(mode));
    }
}

// Writes the result to `destination`, or to the path itself if that is 0.
STATIC_NATIVE(void, nativeTransformToNewPath, jlong handle, jlong jMatrix, jlong destination) {
    // Shared by path and matrix, so the log doesn't show which one was missing.
    constexpr const char* MESSAGE = "JNI: param is nullptr";
    QORPath* path = nullptr;
    const SkMatrix* matrix = nullptr;
    if (SELF.Find(handle, path, MESSAGE) && RequireObject(jMatrix, matrix, MESSAGE)) {
        // The destination bypasses SELF because 0 is a legal value here and must not be logged as
        // an error.
        path->Transform(*matrix, FromHandle<QORPath>(destination));
    }
}

STATIC_NATIVE(void, nativeTransform, jlong handle, jfloatArray matrix) {
    // Not initialized, so it may be used only after ReadFirstElements has returned true. The size
    // of this array sets how many elements are read: nine, for a 3 by 3 matrix.
    float values[9];
    QORPath* path = nullptr;
    if (RequireTrue(ReadFirstElements(env, matrix, values),
                    "Path jni Transform: get matrix data failed") &&
        SELF.Find(handle, path)) {
        // std::to_array copies the plain array into the std::array that the matrix is built from.
        path->Transform(Matrix3<float>(std::to_array(values)));
    }
}

// Points of the host. ----------------------------------------------------------------------------

STATIC_NATIVE(void, nativeQuadTo, jlong handle, jobject jFirst, jobject jSecond) {
    Point first;
    Point second;
    // The points are filled in by the condition itself, and are meaningful only inside this block.
    if (QORPath* path = RequirePathAndPoints(env, handle, jFirst, jSecond, first, second)) {
        path->QuadTo(first, second);
    }
}

STATIC_NATIVE(void, nativeConicTo, jlong handle, jobject jFirst, jobject jSecond, jfloat weight) {
    Point first;
    Point second;
    if (QORPath* path = RequirePathAndPoints(env, handle, jFirst, jSecond, first, second)) {
        path->ConicTo(first, second, weight);
    }
}

STATIC_NATIVE(void, nativeArcTo, jlong handle, jobject jFirst, jobject jSecond, jfloat radius) {
    Point first;
    Point second;
    if (QORPath* path = RequirePathAndPoints(env, handle, jFirst, jSecond, first, second)) {
        path->ArcTo(first, second, radius);
    }
}

STATIC_NATIVE(void, nativeCubicTo, jlong handle, jobject jControl1, jobject jControl2,
              jobject jEnd) {
    Point control1;
    Point control2;
    Point end;
    QORPath* path = nullptr;
    // RequirePathAndPoints handles two points, so the three are read here in the same order:
    // points first, then the handle.
    if (GetPointInfoFromJava(env, jControl1, control1, NO_POINT0) &&
        GetPointInfoFromJava(env, jControl2, control2, NO_POINT1) &&
        GetPointInfoFromJava(env, jEnd, end, NO_POINT2) && SELF.Find(handle, path)) {
        path->CubicTo(control1, control2, end);
    }
}

STATIC_NATIVE(void, nativeArcToWithArcSize, jlong handle, jobject jRadii, jfloat xAxisRotate,
              jint arcSize, jint direction, jobject jEnd) {
    QORPath* path = nullptr;
    Point radii;
    Point end;
    // Both radii arrive packed in one point object, which is why a missing one is logged as a
    // point. Here the handle is checked before the points, so a missing path is what gets logged
    // if several arguments are missing.
    if (SELF.Find(handle, path) && GetPointInfoFromJava(env, jRadii, radii, NO_POINT1) &&
        GetPointInfoFromJava(env, jEnd, end, "Failed get jPoint2 Info from java object")) {
        path->ArcTo(radii, xAxisRotate, QORPath::ArcSize(arcSize), Direction(direction), end);
    }
}

STATIC_NATIVE(void, nativeAddCircle, jlong handle, jobject jCenter, jfloat radius, jint direction) {
    Point center;
    QORPath* path = nullptr;
    // The center is read before the handle is looked up, so a missing center hides a missing path
    // in the log.
    if (GetPointInfoFromJava(env, jCenter, center, "Failed get javaCenter Info from java object") &&
        SELF.Find(handle, path)) {
        path->AddCircle(center, radius, Direction(direction));
    }
}

STATIC_NATIVE(jboolean, nativeGetLastPoint, jlong handle, jobject out) {
    const QORPath* path = SELF(handle);
    Point last;
    // True means that a last point exists and also that it was written to `out`. Compare
    // nativeIsOval, which ignores a failed write.
    return path != nullptr && path->GetLastPoint(last) &&
           SetJavaPoint(env, out, last, "SetJavaPoint_GetLastPoint failed");
}

// Rectangles of the host. ------------------------------------------------------------------------

STATIC_NATIVE(void, nativeAddRect, jlong handle, jobject jRect, jint direction) {
    Rect rect;
    QORPath* path = nullptr;
    // The functions for rectangles share this pattern: read the rectangle, then find the path, and
    // change it only if both succeed. Each has its own message, so the log names the operation
    // that failed.
    if (GetRectInfoFromJava(env, jRect, rect, "AddRect_GetRectInfoFromJava has nullptr") &&
        SELF.Find(handle, path)) {
        path->AddRect(rect, Direction(direction));
    }
}

STATIC_NATIVE(void, nativeAddRectWithStart, jlong handle, jobject jRect, jint direction,
              jint startIndex) {
    Rect rect;
    QORPath* path = nullptr;
    if (GetRectInfoFromJava(env, jRect, rect, "AddRectWithStart_GetRectInfoFromJava has nullptr") &&
        SELF.Find(handle, path)) {
        // The start index goes to the path unchecked, so its range is for AddRect to handle.
        path->AddRect(rect, Direction(direction), startIndex);
    }
}

STATIC_NATIVE(void, nativeAddOval, jlong handle, jobject jRect, jint direction) {
    Rect rect;
    QORPath* path = nullptr;
    if (GetRectInfoFromJava(env, jRect, rect, "AddOval_GetRectInfoFromJava has nullptr") &&
        SELF.Find(handle, path)) {
        path->AddOval(rect, Direction(direction));
    }
}

STATIC_NATIVE(void, nativeAddOvalWithStart, jlong handle, jobject jRect, jint direction,
              jint startIndex) {
    Rect rect;
    QORPath* path = nullptr;
    if (GetRectInfoFromJava(env, jRect, rect, "AddOvalWithStart_GetRectInfoFromJava has nullptr") &&
        SELF.Find(handle, path)) {
        path->AddOval(rect, Direction(direction), startIndex);
    }
}

STATIC_NATIVE(void, nativeAddArc, jlong handle, jobject jRect, jfloat startAngle,
              jfloat sweepAngle) {
    Rect rect;
    QORPath* path = nullptr;
    if (GetRectInfoFromJava(env, jRect, rect, "AddArc_GetRectInfoFromJava has nullptr") &&
        SELF.Find(handle, path)) {
        path->AddArc(rect, startAngle, sweepAngle);
    }
}

STATIC_NATIVE(void, nativeAddRoundRectWithRadius, jlong handle, jobject jRect, jfloat rx, jfloat ry,
              jint direction) {
    Rect rect;
    QORPath* path = nullptr;
    if (GetRectInfoFromJava(env, jRect, rect,
                            "AddRoundRectWithRadius_GetRectInfoFromJava has nullptr") &&
        SELF.Find(handle, path)) {
        path->AddRoundRect(rect, rx, ry, Direction(direction));
    }
}

STATIC_NATIVE(void, nativeAddRoundRect, jlong handle, jobject jRect, jfloatArray jRadii,
              jint radiiCount, jint direction) {
    Rect rect;
    QORPath* path = nullptr;
    // The array must hold at least `radiiCount` elements, with a negative count taken as 0. A
    // count of 8 with six elements stops here. A count of 4 with four elements goes on, but no
    // radii are read below.
    if (!GetRectInfoFromJava(env, jRect, rect, "AddRoundRect_GetRectInfoFromJava has nullptr") ||
        !RequireTrue(HasElements(env, jRadii, std::max(radiiCount, 0)),
                     "AddRoundRect_GetFloatArrayElements failed") ||
        !SELF.Find(handle, path)) {
        return;
    }
    float radii[CORNER_RADII];
    // If the array has less than eight elements, this reads none. Then `radiiCount` is less than
    // eight too, and the path ignores `radii`.
    ReadFirstElements(env, jRadii, radii);
    // The count is passed along with the array because it tells the path whether `radii` was
    // filled.
    path->AddRoundRect(rect, radii, radiiCount, Direction(direction));
}

STATIC_NATIVE(jboolean, nativeConservativelyContainsRect, jlong handle, jobject jRect) {
    Rect rect;
    QORPath* path = nullptr;
    // False is also the answer for an unreadable rectangle or a missing path, so it doesn't prove
    // that the rectangle lies outside.
    return GetRectInfoFromJava(env, jRect, rect,
                               "ConservativelyContainsRect_GetRectInfoFromJava has nullptr") &&
           SELF.Find(handle, path) && path->ConservativelyContainsRect(rect);
}

STATIC_NATIVE(void, nativeComputeBounds, jlong handle, jobject out) {
    if (const QORPath* path = SELF(handle)) {
        Rect bounds;
        path->ComputeBounds(bounds);
        // Nothing is returned to the host, so a failed write shows up only in the log.
        SetJavaRect(env, out, bounds, "JNI: Path failed to compute bounds");
    }
}

STATIC_NATIVE(void, nativeComputeTightBounds, jlong handle, jobject out) {
    if (const QORPath* path = SELF(handle)) {
        Rect bounds;
        path->ComputeTightBounds(bounds);
        SetJavaRect(env, out, bounds, "JNI: Path failed to compute tight bounds");
    }
}

STATIC_NATIVE(jboolean, nativeIsOval, jlong handle, jobject out) {
    const QORPath* path = SELF(handle);
    Rect bounds;
    // `bounds` is written to the host only for an oval. Otherwise `out` keeps its old contents.
    if (path == nullptr || !path->IsOval(bounds)) {
        return JNI_FALSE;
    }
    // The result is ignored on purpose of the return value: the path is an oval even if its bounds
    // can't be written.
    SetJavaRect(env, out, bounds, "JNI: Path failed to is oval");
    return JNI_TRUE;
}

#undef NATIVE_CLASS
// JNI spells the $ of a nested class as _00024, so the function below belongs to Path$PathCleaner.
#define NATIVE_CLASS kivo_qor_render_Path_00024PathCleaner

// Must run once for each handle from nativeGetPathHandle or nativeCopyPath, after the last use of
// that handle. For 0 it only logs, since deleting null does nothing.
STATIC_NATIVE(void, nativePathRelease, jlong handle) {
    delete SELF(handle);  // at once, without ReleaseOnUiThread: a path never calls the host
}
