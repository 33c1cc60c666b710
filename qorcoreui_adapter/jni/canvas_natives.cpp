#include "qorcoreui_adapter/jni/canvas_natives.h"

#include <new>

#include "base/numbers.h"

using namespace KIVO::QOR;

namespace {

constexpr const char* NO_CANVAS = "JNI: canvasHolder is nullptr";
constexpr const char* NO_MATRIX = "JNI: matrix is nullptr";

/// The host's operations are the reverse of the canvas's. False for one that there is not.
bool ToClipOp(jint op, PlatformCanvas::ClipOp& clipOp) {
    clipOp = op == 0 ? PlatformCanvas::INTERSECT : PlatformCanvas::DIFFERENCE;
    return op == 0 || op == 1;
}

}  // namespace

#define NATIVE_CLASS kivo_qor_render_Canvas

STATIC_NATIVE(jlong, nativeGetCanvasHandle) {
    return ToHandle(new (std::nothrow) CanvasHolder(), NO_CANVAS);
}

STATIC_NATIVE(jlong, nativeGetTextureCanvasHandle, jlong jTexture) {
    const QORTexture* texture = nullptr;
    if (!FindObject(jTexture, texture,
                    "Canvas jni GetTextureCanvasHandle: Get canvasHolder failed")) {
        return 0;
    }
    return ToHandle(new (std::nothrow) CanvasHolder(*texture), NO_CANVAS);
}

CANVAS_NATIVE_WITH(const QORTexture, texture, "Canvas jni SetTexture: Get QORSkiaTexture failed",
                   void, nativeSetTexture, (jlong texture), SetTexture(*object))

// Saves. -----------------------------------------------------------------------------------------

CANVAS_NATIVE(jint, nativeSave, (), Save())
CANVAS_NATIVE_WITH(const QORPaint, paint, "Canvas jni SaveLayer: Get paint failed", jint,
                   nativeSaveLayer,
                   (jfloat left, jfloat top, jfloat right, jfloat bottom, jlong paint),
                   SaveLayer(RectOfEdges(left, top, right, bottom), *object))
CANVAS_NATIVE(jint, nativeSaveLayerAlpha,
              (jfloat left, jfloat top, jfloat right, jfloat bottom, jint alpha),
              SaveLayerAlpha(RectOfEdges(left, top, right, bottom), alpha))
CANVAS_NATIVE(void, nativeRestore, (), Restore())
CANVAS_NATIVE(void, nativeRestoreToCount, (jint count), RestoreToCount(count))
CANVAS_NATIVE(jint, nativeGetSaveCount, (), GetSaveCount())

// The matrix. ------------------------------------------------------------------------------------

CANVAS_NATIVE(void, nativeTranslate, (jfloat dx, jfloat dy), Translate(dx, dy))
CANVAS_NATIVE(void, nativeScale, (jfloat sx, jfloat sy), Scale(sx, sy))
CANVAS_NATIVE(void, nativeRotate, (jfloat degrees, jfloat px, jfloat py), Rotate(degrees, px, py))
CANVAS_NATIVE(void, nativeSkew, (jfloat sx, jfloat sy), Skew(sx, sy))
CANVAS_NATIVE_WITH(const SkMatrix, matrix, NO_MATRIX, void, nativeConcat, (jlong matrix),
                   Concat(*object))
CANVAS_NATIVE_WITH(const SkMatrix, matrix, NO_MATRIX, void, nativeSetMatrix, (jlong matrix),
                   SetMatrix(*object))
CANVAS_NATIVE_WITH(SkMatrix, matrix, NO_MATRIX, void, nativeGetMatrix, (jlong matrix),
                   GetMatrix(*object))
CANVAS_NATIVE(void, nativeResetMatrix, (), ResetMatrix())

// The clip. --------------------------------------------------------------------------------------

STATIC_NATIVE(void, nativeClipRect, jlong handle, jobject jRect, jint op) {
    CanvasHolder* canvas = nullptr;
    Rect rect;
    PlatformCanvas::ClipOp clipOp;
    if (FindCanvas(handle, canvas) &&
        ReadRect(env, jRect, rect, "Canvas jni ClipRect: Get param from java failed") &&
        ToClipOp(op, clipOp)) {
        canvas->ClipRect(rect, clipOp);
    }
}

STATIC_NATIVE(void, nativeClipPath, jlong handle, jlong jPath, jint op) {
    CanvasHolder* canvas = nullptr;
    const QORPath* path = nullptr;
    PlatformCanvas::ClipOp clipOp;
    if (FindCanvas(handle, canvas) &&
        FindObject(jPath, path, "Canvas jni DrawPath: Get path failed") && ToClipOp(op, clipOp)) {
        canvas->ClipPath(path, clipOp);
    }
}

CANVAS_NATIVE(jboolean, nativeQuickReject__JFFFF,
              (jfloat left, jfloat top, jfloat right, jfloat bottom),
              QuickReject(left, top, right, bottom))
CANVAS_NATIVE_WITH(const QORPath, path, "JNI: path is nullptr", jboolean, nativeQuickReject__JJ,
                   (jlong path), QuickReject(object))

STATIC_NATIVE(jobject, nativeGetLocalClipBounds, jlong handle) {
    CanvasHolder* canvas = nullptr;
    if (!FindCanvas(handle, canvas)) {
        return nullptr;
    }
    const SkRect bounds = canvas->GetLocalClipBounds();
    return HostValues::NewRect(env, TruncToInt(bounds.fLeft), TruncToInt(bounds.fTop),
                               TruncToInt(bounds.fRight), TruncToInt(bounds.fBottom));
}

STATIC_NATIVE(jobject, nativeGetDeviceClipBounds, jlong handle) {
    CanvasHolder* canvas = nullptr;
    if (!FindCanvas(handle, canvas)) {
        return nullptr;
    }
    const SkIRect bounds = canvas->GetDeviceClipBounds();
    return HostValues::NewRect(env, bounds.fLeft, bounds.fTop, bounds.fRight, bounds.fBottom);
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_render_Canvas_00024CanvasCleaner

STATIC_NATIVE(void, nativeCanvasRelease, jlong handle) {
    CanvasHolder* canvas = nullptr;
    if (FindCanvas(handle, canvas)) {
        delete canvas;
    }
}
