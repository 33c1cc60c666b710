/*
 * Carries calls on the host's Canvas over JNI to a native CanvasHolder. The host refers to the
 * holder by a jlong handle: a create native hands it out, later calls pass it back, and the
 * cleaner's native gives it up at the end. The written-out natives resolve the handle first, then
 * turn other handles, host rectangles or edge values into native objects, and reach the holder
 * only when that has worked. Otherwise they return 0, false, null or nothing, and the canvas stays
 * as it was.
 */
#include "qorcoreui_adapter/jni/canvas_natives.h"

#include <new>

#include "base/numbers.h"
#include "qorcoreui_adapter/thread/release_on_ui_thread.h"

using namespace KIVO::QOR;

namespace {

constexpr const char* NO_MATRIX = "JNI: matrix is nullptr";

/// Converts an operation of the host, in which 0 intersects and 1 subtracts: the reverse of the
/// numbers in PlatformCanvas. Returns false for any other number.
bool ToClipOp(jint op, PlatformCanvas::ClipOp& clipOp) {
    // Written even when the number is invalid: op 5 sets DIFFERENCE but returns false. Callers
    // must test the result before they use `clipOp`.
    clipOp = op == 0 ? PlatformCanvas::INTERSECT : PlatformCanvas::DIFFERENCE;
    return op == 0 || op == 1;
}

// Rect takes a position and a size, so the edges 10, 20, 110, 70 become Rect(10, 20, 100, 50). The
// edges are not compared here, whereas GetRectFromJava refuses a rectangle without area.
Rect RectOfEdges(float left, float top, float right, float bottom) {
    return Rect(left, top, right - left, bottom - top);
}

}  // namespace

#define NATIVE_CLASS kivo_qor_render_Canvas

STATIC_NATIVE(jlong, nativeGetCanvasHandle) {
    // With nothrow, a failed allocation gives null for ToHandle to deal with, together with the
    // message, instead of a C++ exception that would have to cross JNI.
    return ToHandle(new (std::nothrow) CanvasHolder(), NO_CANVAS);
}

STATIC_NATIVE(jlong, nativeGetTextureCanvasHandle, jlong jTexture) {
    const QORTexture* texture = nullptr;
    if (!RequireObject(jTexture, texture,
                       "Canvas jni GetTextureCanvasHandle: Get canvasHolder failed")) {
        return 0;
    }
    return ToHandle(new (std::nothrow) CanvasHolder(*texture), NO_CANVAS);
}

STATIC_NATIVE(void, nativeSetTexture, jlong handle, jlong jTexture) {
    CanvasHolder* canvas = nullptr;
    const QORTexture* texture = nullptr;
    if (SELF.Find(handle, canvas) &&
        RequireObject(jTexture, texture, "Canvas jni SetTexture: Get QORSkiaTexture failed")) {
        canvas->SetTexture(*texture);
    }
}

// Saves. -----------------------------------------------------------------------------------------

CALL(jint, nativeSave, Save)

STATIC_NATIVE(jint, nativeSaveLayer, jlong handle, jfloat left, jfloat top, jfloat right,
              jfloat bottom, jlong jPaint) {
    CanvasHolder* canvas = nullptr;
    const QORPaint* paint = nullptr;
    // The handle is resolved first, so a missing canvas is reported without looking at the paint.
    // The result 0 then means that no layer was saved.
    if (!SELF.Find(handle, canvas) ||
        !RequireObject(jPaint, paint, "Canvas jni SaveLayer: Get paint failed")) {
        return 0;
    }
    return canvas->SaveLayer(RectOfEdges(left, top, right, bottom), *paint);
}

STATIC_NATIVE(jint, nativeSaveLayerAlpha, jlong handle, jfloat left, jfloat top, jfloat right,
              jfloat bottom, jint alpha) {
    CanvasHolder* canvas = SELF(handle);
    return canvas != nullptr ? canvas->SaveLayerAlpha(RectOfEdges(left, top, right, bottom), alpha)
                             : 0;
}

CALL(void, nativeRestore, Restore)
CALL(void, nativeRestoreToCount, RestoreToCount, jint)
GETTER(nativeGetSaveCount, jint, GetSaveCount)

// The matrix. ------------------------------------------------------------------------------------

CALL(void, nativeTranslate, Translate, jfloat, jfloat)
CALL(void, nativeScale, Scale, jfloat, jfloat)
CALL(void, nativeRotate, Rotate, jfloat, jfloat, jfloat)
CALL(void, nativeSkew, Skew, jfloat, jfloat)

STATIC_NATIVE(void, nativeConcat, jlong handle, jlong jMatrix) {
    CanvasHolder* canvas = nullptr;
    const SkMatrix* matrix = nullptr;
    if (SELF.Find(handle, canvas) && RequireObject(jMatrix, matrix, NO_MATRIX)) {
        canvas->Concat(*matrix);
    }
}

STATIC_NATIVE(void, nativeSetMatrix, jlong handle, jlong jMatrix) {
    CanvasHolder* canvas = nullptr;
    const SkMatrix* matrix = nullptr;
    if (SELF.Find(handle, canvas) && RequireObject(jMatrix, matrix, NO_MATRIX)) {
        canvas->SetMatrix(*matrix);
    }
}

STATIC_NATIVE(void, nativeGetMatrix, jlong handle, jlong jMatrix) {
    CanvasHolder* canvas = nullptr;
    SkMatrix* matrix = nullptr;
    // Here the matrix is the output: the native overwrites the object behind `jMatrix`, which the
    // host must have created before.
    if (SELF.Find(handle, canvas) && RequireObject(jMatrix, matrix, NO_MATRIX)) {
        canvas->GetMatrix(*matrix);
    }
}

CALL(void, nativeResetMatrix, ResetMatrix)

// The clip. --------------------------------------------------------------------------------------

STATIC_NATIVE(void, nativeClipRect, jlong handle, jobject jRect, jint op) {
    CanvasHolder* canvas = nullptr;
    Rect rect;
    // Has no value until ToClipOp runs. That call must stay in the condition that guards its use.
    PlatformCanvas::ClipOp clipOp;
    // A rectangle without area fails in GetRectFromJava, so it leaves the clip unchanged instead
    // of emptying it.
    if (SELF.Find(handle, canvas) &&
        GetRectFromJava(env, jRect, rect, "Canvas jni ClipRect: Get param from java failed") &&
        ToClipOp(op, clipOp)) {
        canvas->ClipRect(rect, clipOp);
    }
}

STATIC_NATIVE(void, nativeClipPath, jlong handle, jlong jPath, jint op) {
    CanvasHolder* canvas = nullptr;
    const QORPath* path = nullptr;
    PlatformCanvas::ClipOp clipOp;
    if (SELF.Find(handle, canvas) &&
        RequireObject(jPath, path, "Canvas jni DrawPath: Get path failed") &&
        ToClipOp(op, clipOp)) {
        canvas->ClipPath(path, clipOp);
    }
}

// JNI adds the argument types after two underscores to tell overloads apart: J for the handle,
// then four times F. The path overload below ends in JJ.
CALL(jboolean, nativeQuickReject__JFFFF, QuickReject, jfloat, jfloat, jfloat, jfloat)

STATIC_NATIVE(jboolean, nativeQuickReject__JJ, jlong handle, jlong jPath) {
    CanvasHolder* canvas = nullptr;
    const QORPath* path = nullptr;
    // A missing canvas or path gives false, which tells the host that the path was not rejected.
    return SELF.Find(handle, canvas) && RequireObject(jPath, path, "JNI: path is nullptr") &&
           canvas->QuickReject(path);
}

STATIC_NATIVE(jobject, nativeGetLocalClipBounds, jlong handle) {
    CanvasHolder* canvas = SELF(handle);
    if (canvas == nullptr) {
        return nullptr;
    }
    // Local bounds are floats, but the constructor behind NewRect takes ints, so they are
    // converted. The device bounds below are ints already.
    const SkRect bounds = canvas->GetLocalClipBounds();
    return HostValues::NewRect(env, TruncToInt(bounds.fLeft), TruncToInt(bounds.fTop),
                               TruncToInt(bounds.fRight), TruncToInt(bounds.fBottom));
}

STATIC_NATIVE(jobject, nativeGetDeviceClipBounds, jlong handle) {
    CanvasHolder* canvas = SELF(handle);
    if (canvas == nullptr) {
        return nullptr;
    }
    const SkIRect bounds = canvas->GetDeviceClipBounds();
    return HostValues::NewRect(env, bounds.fLeft, bounds.fTop, bounds.fRight, bounds.fBottom);
}

#undef NATIVE_CLASS
// In JNI names, _00024 stands for the dollar sign of a nested class. The macros use NATIVE_CLASS
// where they are expanded, so it must change before the cleaner's native.
#define NATIVE_CLASS kivo_qor_render_Canvas_00024CanvasCleaner

STATIC_NATIVE(void, nativeCanvasRelease, jlong handle) {
    ReleaseOnUiThread(SELF(handle));  // a layer may still refer to the canvas
}
