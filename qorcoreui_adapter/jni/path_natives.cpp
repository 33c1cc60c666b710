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

constexpr const char* UNIT = "Canvas";
constexpr const char* NO_PATH = "JNI: path is nullptr";
constexpr const char* NO_POINT0 = "Failed get point0 Info from java object";
constexpr const char* NO_POINT1 = "Failed get point1 Info from java object";
constexpr const char* NO_POINT2 = "Failed get point2 Info from java object";
constexpr const char* POINT_TOO_SHORT = "The element number point is wrong";
constexpr HostValues::PointMessages READING_POINT{
    "GetPointInfoFromJava_jFieldPosition is a nullptr", POINT_TOO_SHORT};
constexpr HostValues::PointMessages WRITING_POINT{"SetJavaPoint_jFieldPosition is a nullptr",
                                                  POINT_TOO_SHORT};

constexpr int CORNER_RADII = 8;
/// Skia ends the process when it cannot reserve what it is asked for.
constexpr int MAX_RESERVE = 1'000'000;

// Readers log a failure and answer false: a native reads its arguments in a row, joined by `&&`.

bool FindPath(jlong handle, QORPath*& path, const char* message = NO_PATH) {
    return FindObject(handle, path, message);
}

bool GetPointInfoFromJava(JNIEnv* env, jobject source, Point& point, const char* message) {
    QORPoint read;
    if (!Check(HostValues::ReadPoint(env, source, READING_POINT, read), message)) {
        return false;
    }
    point = Point(read.x, read.y);
    return true;
}

bool SetJavaPoint(JNIEnv* env, jobject target, const Point& point, const char* message) {
    return Check(HostValues::WritePoint(env, target, WRITING_POINT, {point.x, point.y}), message);
}

bool GetRectInfoFromJava(JNIEnv* env, jobject source, Rect& rect, const char* message) {
    return Check(HostValues::ReadRect(env, source, UNIT, rect), message);
}

bool SetJavaRect(JNIEnv* env, jobject target, const Rect& rect, const char* message) {
    return Check(HostValues::WriteRect(env, target, UNIT, rect.ToSkRect()), message);
}

}  // namespace

#define NATIVE_CLASS kivo_qor_render_Path

STATIC_NATIVE(jlong, nativeGetPathHandle) {
    return ToHandle(QORPath::CreateQORPath());
}

STATIC_NATIVE(jlong, nativeCopyPath, jlong jSource) {
    QORPath* source = nullptr;
    return FindPath(jSource, source, "JNI: copyPath is nullptr")
               ? ToHandle(QORPath::CloneQORPath(*source))
               : 0;
}

// Natives that need nothing but the path: result, name, arguments, and what the path does. -------

#define PATH_NATIVE(result, name, parameters, call)                       \
    STATIC_NATIVE(result, name, jlong handle QOR_PARAMETERS parameters) { \
        QORPath* path = nullptr;                                          \
        return FindPath(handle, path) ? path->call : result();            \
    }

PATH_NATIVE(void, nativeMoveTo, (jfloat x, jfloat y), MoveTo({x, y}))
PATH_NATIVE(void, nativeLineTo, (jfloat x, jfloat y), LineTo({x, y}))
PATH_NATIVE(void, nativeRMoveTo, (jfloat dx, jfloat dy), RMoveTo(dx, dy))
PATH_NATIVE(void, nativeRLineTo, (jfloat dx, jfloat dy), RLineTo({dx, dy}))
PATH_NATIVE(void, nativeRQuadTo, (jfloat dx1, jfloat dy1, jfloat dx2, jfloat dy2),
            RQuadTo(dx1, dy1, dx2, dy2))
PATH_NATIVE(void, nativeRConicTo, (jfloat dx1, jfloat dy1, jfloat dx2, jfloat dy2, jfloat weight),
            RConicTo(dx1, dy1, dx2, dy2, weight))
PATH_NATIVE(void, nativeArcToWithRect,
            (jfloat left, jfloat top, jfloat right, jfloat bottom, jfloat startAngle,
             jfloat sweepAngle, jboolean forceMoveTo),
            ArcTo(Rect(left, top, right - left, bottom - top), startAngle, sweepAngle, forceMoveTo))
PATH_NATIVE(void, nativeClose, (), Close())
PATH_NATIVE(void, nativeSetLastPoint, (jfloat x, jfloat y), SetLastPoint(x, y))
PATH_NATIVE(void, nativeReset, (), Reset())
PATH_NATIVE(void, nativeRewind, (), Rewind())
PATH_NATIVE(void, nativeOffset, (jfloat dx, jfloat dy), Offset(dx, dy))

PATH_NATIVE(jboolean, nativeIsEmpty, (), IsEmpty())
PATH_NATIVE(jboolean, nativeIsConvex, (), IsConvex())
PATH_NATIVE(jboolean, nativeIsLastContourClosed, (), IsLastContourClosed())
PATH_NATIVE(jboolean, nativeIsFinite, (), IsFinite())
PATH_NATIVE(jboolean, nativeIsValid, (), IsValid())
PATH_NATIVE(jboolean, nativeContains, (jfloat x, jfloat y), Contains(x, y))
PATH_NATIVE(jint, nativeCountPoints, (), CountPoints())
PATH_NATIVE(jint, nativeCountVerbs, (), CountVerbs())

PATH_NATIVE(jboolean, nativeIsInverseFillType, (), IsInverseFillType())
PATH_NATIVE(void, nativeToggleInverseFillType, (), ToggleInverseFillType())

PATH_NATIVE(jboolean, nativeIsVolatile, (), IsVolatile())
PATH_NATIVE(void, nativeSetIsVolatile, (jboolean isVolatile), SetIsVolatile(isVolatile))
PATH_NATIVE(void, nativeIncReserve, (jint extraPointCount),
            IncReserve(extraPointCount <= MAX_RESERVE ? extraPointCount : 0))
PATH_NATIVE(void, nativeShrinkToFit, (), ShrinkToFit())
PATH_NATIVE(void, nativeUpdateBoundsCache, (), UpdateBoundsCache())

STATIC_NATIVE(void, nativeSetFillType, jlong handle, jint fillType) {
    QORPath* path = nullptr;
    if (FindPath(handle, path)) {
        path->SetFillType(fillType >= 0 && fillType <= 3 ? QORPath::FillType(fillType)
                                                         : QORPath::FillType::WINDING);
    }
}

STATIC_NATIVE(jint, nativeGetFillType, jlong handle) {
    QORPath* path = nullptr;
    return FindPath(handle, path) ? static_cast<jint>(path->GetFillType()) : -1;
}

// Those that borrow another path, in the argument `jOther`. --------------------------------------

#define PATH_NATIVE_WITH_OTHER(result, name, parameters, call)                            \
    STATIC_NATIVE(result, name, jlong handle QOR_PARAMETERS parameters) {                 \
        QORPath* path = nullptr;                                                          \
        QORPath* other = nullptr;                                                         \
        return FindPath(handle, path) && FindPath(jOther, other) ? path->call : result(); \
    }

PATH_NATIVE_WITH_OTHER(void, nativeAddPath, (jlong jOther), AddPath(*other))
PATH_NATIVE_WITH_OTHER(void, nativeAddPathWithMode, (jlong jOther, jint mode),
                       AddPath(*other, AddMode(mode)))
PATH_NATIVE_WITH_OTHER(void, nativeAddPathWithOffset,
                       (jlong jOther, jfloat dx, jfloat dy, jint mode),
                       AddPath(*other, dx, dy, AddMode(mode)))
PATH_NATIVE_WITH_OTHER(void, nativeReverseAddPath, (jlong jOther), ReverseAddPath(*other))
PATH_NATIVE_WITH_OTHER(void, nativeSwap, (jlong jOther), Swap(*other))
PATH_NATIVE_WITH_OTHER(void, nativeOffsetWithDst, (jfloat dx, jfloat dy, jlong jOther),
                       Offset(dx, dy, other))
PATH_NATIVE_WITH_OTHER(jboolean, nativeIsInterpolatable, (jlong jOther), IsInterpolatable(*other))

STATIC_NATIVE(jboolean, nativeInterpolate, jlong handle, jlong jEnding, jfloat weight,
              jlong jOutput) {
    QORPath* path = nullptr;
    QORPath* ending = nullptr;
    QORPath* output = nullptr;
    return FindPath(handle, path) && FindPath(jEnding, ending) && FindPath(jOutput, output) &&
           path->Interpolate(*ending, weight, *output);
}

STATIC_NATIVE(void, nativeSet, jlong handle, jlong jSource) {
    QORPath* path = nullptr;
    QORPath* source = nullptr;
    if (FindPath(handle, path) && FindPath(jSource, source, "JNI: srcPath is nullptr")) {
        path->Set(*source);
    }
}

STATIC_NATIVE(void, nativeAddPathWithMatrix, jlong handle, jlong jSource, jlong jMatrix,
              jint mode) {
    QORPath* path = nullptr;
    QORPath* source = nullptr;
    const SkMatrix* matrix = nullptr;
    if (FindPath(handle, path) && FindPath(jSource, source) &&
        FindObject(jMatrix, matrix, "JNI: SkMatrix is nullptr")) {
        path->AddPath(*source, *matrix, AddMode(mode));
    }
}

STATIC_NATIVE(void, nativeTransformToNewPath, jlong handle, jlong jMatrix, jlong destination) {
    constexpr const char* MESSAGE = "JNI: param is nullptr";
    QORPath* path = nullptr;
    const SkMatrix* matrix = nullptr;
    if (FindPath(handle, path, MESSAGE) && FindObject(jMatrix, matrix, MESSAGE)) {
        path->Transform(*matrix, FromHandle<QORPath>(destination));
    }
}

STATIC_NATIVE(void, nativeTransform, jlong handle, jfloatArray matrix) {
    float values[9];
    QORPath* path = nullptr;
    if (Check(ReadArray(env, matrix, values), "Path jni Transform: get matrix data failed") &&
        FindPath(handle, path)) {
        path->Transform(Matrix3<float>(std::to_array(values)));
    }
}

// Points of the host. ----------------------------------------------------------------------------

/// A verb of two points, `first` and `second`.
#define TWO_POINTS(name, parameters, call)                                                     \
    STATIC_NATIVE(void, name, jlong handle, jobject jFirst,                                    \
                  jobject jSecond QOR_PARAMETERS parameters) {                                 \
        Point first;                                                                           \
        Point second;                                                                          \
        QORPath* path = nullptr;                                                               \
        if (GetPointInfoFromJava(env, jFirst, first, NO_POINT0) &&                             \
            GetPointInfoFromJava(env, jSecond, second, NO_POINT1) && FindPath(handle, path)) { \
            path->call;                                                                        \
        }                                                                                      \
    }

TWO_POINTS(nativeQuadTo, (), QuadTo(first, second))
TWO_POINTS(nativeConicTo, (jfloat weight), ConicTo(first, second, weight))
TWO_POINTS(nativeArcTo, (jfloat radius), ArcTo(first, second, radius))

STATIC_NATIVE(void, nativeCubicTo, jlong handle, jobject jControl1, jobject jControl2,
              jobject jEnd) {
    Point control1;
    Point control2;
    Point end;
    QORPath* path = nullptr;
    if (GetPointInfoFromJava(env, jControl1, control1, NO_POINT0) &&
        GetPointInfoFromJava(env, jControl2, control2, NO_POINT1) &&
        GetPointInfoFromJava(env, jEnd, end, NO_POINT2) && FindPath(handle, path)) {
        path->CubicTo(control1, control2, end);
    }
}

STATIC_NATIVE(void, nativeArcToWithArcSize, jlong handle, jobject jRadii, jfloat xAxisRotate,
              jint arcSize, jint direction, jobject jEnd) {
    QORPath* path = nullptr;
    Point radii;
    Point end;
    if (FindPath(handle, path) && GetPointInfoFromJava(env, jRadii, radii, NO_POINT1) &&
        GetPointInfoFromJava(env, jEnd, end, "Failed get jPoint2 Info from java object")) {
        path->ArcTo(radii, xAxisRotate, QORPath::ArcSize(arcSize), Direction(direction), end);
    }
}

STATIC_NATIVE(void, nativeAddCircle, jlong handle, jobject jCenter, jfloat radius, jint direction) {
    Point center;
    QORPath* path = nullptr;
    if (GetPointInfoFromJava(env, jCenter, center, "Failed get javaCenter Info from java object") &&
        FindPath(handle, path)) {
        path->AddCircle(center, radius, Direction(direction));
    }
}

STATIC_NATIVE(jboolean, nativeGetLastPoint, jlong handle, jobject out) {
    QORPath* path = nullptr;
    Point last;
    return FindPath(handle, path) && path->GetLastPoint(last) &&
           SetJavaPoint(env, out, last, "SetJavaPoint_GetLastPoint failed");
}

// Rectangles of the host. ------------------------------------------------------------------------

/// Adds what fits into `rect`.
#define ADD_IN_RECT(name, parameters, call, message)                                    \
    STATIC_NATIVE(void, name, jlong handle, jobject jRect QOR_PARAMETERS parameters) {  \
        Rect rect;                                                                      \
        QORPath* path = nullptr;                                                        \
        if (GetRectInfoFromJava(env, jRect, rect, message) && FindPath(handle, path)) { \
            path->call;                                                                 \
        }                                                                               \
    }

ADD_IN_RECT(nativeAddRect, (jint direction), AddRect(rect, Direction(direction)),
            "AddRect_GetRectInfoFromJava has nullptr")
ADD_IN_RECT(nativeAddRectWithStart, (jint direction, jint startIndex),
            AddRect(rect, Direction(direction), startIndex),
            "AddRectWithStart_GetRectInfoFromJava has nullptr")
ADD_IN_RECT(nativeAddOval, (jint direction), AddOval(rect, Direction(direction)),
            "AddOval_GetRectInfoFromJava has nullptr")
ADD_IN_RECT(nativeAddOvalWithStart, (jint direction, jint startIndex),
            AddOval(rect, Direction(direction), startIndex),
            "AddOvalWithStart_GetRectInfoFromJava has nullptr")
ADD_IN_RECT(nativeAddArc, (jfloat startAngle, jfloat sweepAngle),
            AddArc(rect, startAngle, sweepAngle), "AddArc_GetRectInfoFromJava has nullptr")
ADD_IN_RECT(nativeAddRoundRectWithRadius, (jfloat rx, jfloat ry, jint direction),
            AddRoundRect(rect, rx, ry, Direction(direction)),
            "AddRoundRectWithRadius_GetRectInfoFromJava has nullptr")

STATIC_NATIVE(void, nativeAddRoundRect, jlong handle, jobject jRect, jfloatArray jRadii,
              jint radiiCount, jint direction) {
    Rect rect;
    QORPath* path = nullptr;
    if (!GetRectInfoFromJava(env, jRect, rect, "AddRoundRect_GetRectInfoFromJava has nullptr") ||
        !Check(HasElements(env, jRadii, std::max(radiiCount, 0)),
               "AddRoundRect_GetFloatArrayElements failed") ||
        !FindPath(handle, path)) {
        return;
    }
    float radii[CORNER_RADII];
    ReadArray(env, jRadii, radii);  // The path refuses any other count, and does not read them.
    path->AddRoundRect(rect, radii, radiiCount, Direction(direction));
}

STATIC_NATIVE(jboolean, nativeConservativelyContainsRect, jlong handle, jobject jRect) {
    Rect rect;
    QORPath* path = nullptr;
    return GetRectInfoFromJava(env, jRect, rect,
                               "ConservativelyContainsRect_GetRectInfoFromJava has nullptr") &&
           FindPath(handle, path) && path->ConservativelyContainsRect(rect);
}

STATIC_NATIVE(void, nativeComputeBounds, jlong handle, jobject out) {
    QORPath* path = nullptr;
    Rect bounds;
    if (FindPath(handle, path)) {
        path->ComputeBounds(bounds);
        SetJavaRect(env, out, bounds, "JNI: Path failed to compute bounds");
    }
}

STATIC_NATIVE(void, nativeComputeTightBounds, jlong handle, jobject out) {
    QORPath* path = nullptr;
    Rect bounds;
    if (FindPath(handle, path)) {
        path->ComputeTightBounds(bounds);
        SetJavaRect(env, out, bounds, "JNI: Path failed to compute tight bounds");
    }
}

STATIC_NATIVE(jboolean, nativeIsOval, jlong handle, jobject out) {
    QORPath* path = nullptr;
    Rect bounds;
    if (!FindPath(handle, path) || !path->IsOval(bounds)) {
        return JNI_FALSE;
    }
    SetJavaRect(env, out, bounds, "JNI: Path failed to is oval");
    return JNI_TRUE;
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_render_Path_00024PathCleaner

STATIC_NATIVE(void, nativePathRelease, jlong handle) {
    QORPath* path = nullptr;
    if (FindPath(handle, path)) {
        delete path;
    }
}
