/*
 * Turns the host's static drawing calls into calls of CanvasHolder. A function looks up the canvas
 * and other native objects behind their handles, reads rectangles, points, arcs and bitmaps from
 * Java objects, copies arrays, and then makes one drawing call. The checks stop at the first
 * failure, so a call that fails one of them draws nothing. Copied arrays belong to the function
 * until the canvas call, which either borrows them or takes them over.
 */
#include <algorithm>

#include "base/numbers.h"
#include "include/core/SkRegion.h"
#include "qorcoreui_adapter/canvas/i_element.h"
#include "qorcoreui_adapter/host/jni_arrays.h"
#include "qorcoreui_adapter/host/jni_strings.h"
#include "qorcoreui_adapter/image/qor_texture.h"
#include "qorcoreui_adapter/jni/canvas_natives.h"
#include "qorcoreui_adapter/jni/host_fields.h"
#include "qorcoreui_adapter/paint/qor_picture.h"

using namespace KIVO::QOR;

namespace {

constexpr const char* NO_PAINT = "JNI: paint is nullptr";
constexpr const char* BAD_INDICES = "Indices array out of bounds";
constexpr const char* NO_TEXTURE = "JNI: offScreenCanvasHolder is nullptr";

// The position of a field here is its index in `ids` in RequireArc, and the signature must fit the
// getter used there: "F" for GetFloatField, "Z" for GetBooleanField. Change both places together.
HostFields g_arcFields(std::array<HostField, 3>{
    {{"startAngle", "F"}, {"sweepAngle", "F"}, {"useCenter", "Z"}}});

// Leaves `arc` untouched on failure. Each failure logs its own line, and nativeDrawArc adds a
// general one, so a null arc shows up twice in the log.
bool RequireArc(JNIEnv* env, jobject source, QORArc& arc) {
    if (source == nullptr) {
        LogError("Canvas jni: Get arc java class failed");
        return false;
    }
    std::array<jfieldID, 3> ids;
    if (!g_arcFields.FindOf(env, source, ids)) {
        LogError("Canvas jni: Get arc java field failed");
        return false;
    }
    arc = {env->GetFloatField(source, ids[0]), env->GetFloatField(source, ids[1]),
           env->GetBooleanField(source, ids[2]) == JNI_TRUE};
    return true;
}

// Takes no message from the caller, unlike GetRectFromJava, so the callers wrap their points in
// RequireTrue to log which native failed.
bool GetPointFromJava(JNIEnv* env, jobject source, QORPoint& point) {
    return HostValues::ReadPoint(
        env, source,
        {"GetPointFromJava_jFieldPosition is a nullptr", "The position of line is wrong"}, point);
}

bool GetBitmapFromJava(JNIEnv* env, jobject source, const PlatformBitmap*& bitmap,
                       const char* message) {
    // `bitmap` is set before the check and is null after a failure. The natives pass the pointer
    // on and do not release it.
    bitmap = HostValues::ReadPixelMapHolder(env, source, "Canvas");
    return RequireTrue(bitmap != nullptr, message);
}

/// Copies a range of an array that the host may omit. If the array is null or empty, `elements`
/// stays null. Logs `message` and returns false if the array has elements, but not the whole range.
template <typename T, typename Array>
bool CopyOptional(JNIEnv* env, Array array, jint offset, jint count, std::unique_ptr<T[]>& elements,
                  const char* message) {
    if (!HasElements(env, array, 1)) {
        return true;
    }
    // A range that does not fit gives null: with 6 elements, offset 4 and count 3 would end at 7.
    elements = CopyRange<T>(env, array, offset, count);
    return RequireTrue(elements != nullptr, message);
}

// Indices start at 0, so with 4 vertices 3 passes and 4 does not. The host's shorts are read as
// unsigned: -1 arrives as 65535 and fails for a mesh of up to 65535 vertices. Null means that the
// mesh has no indices, and passes.
bool AreBelow(int limit, const uint16_t* indices, int count) {
    return indices == nullptr ||
           std::all_of(indices, indices + count, [limit](uint16_t i) { return i < limit; });
}

}  // namespace

#define NATIVE_CLASS kivo_qor_render_Canvas

// The natives differ in the order in which they check their arguments, and in the wording of their
// messages. Keep both: stored logs rely on them.

// Shapes. ----------------------------------------------------------------------------------------

STATIC_NATIVE(void, nativeDrawColor, jlong handle, jint color, jint mode) {
    // Needs no paint, because the colour and the blend mode say it all. The host's number is cast
    // as it is, so its numbering has to match SkBlendMode.
    if (CanvasHolder* canvas = SELF(handle)) {
        canvas->DrawColor(color, static_cast<SkBlendMode>(mode));
    }
}

STATIC_NATIVE(void, nativeDrawPaint, jlong handle, jlong jPaint) {
    CanvasHolder* canvas = nullptr;
    const QORPaint* paint = nullptr;
    // `&&` keeps the order: if there is no canvas, the paint is not looked up and its message is
    // not logged. The pointers are dereferenced after both checks have passed. The natives below
    // that chain their checks work the same way.
    if (SELF.Find(handle, canvas) &&
        RequireObject(jPaint, paint, "Canvas jni DrawPaint: Get paint failed")) {
        canvas->DrawPaint(*paint);
    }
}

STATIC_NATIVE(void, nativeDrawPoint, jlong handle, jfloat x, jfloat y, jlong jPaint) {
    CanvasHolder* canvas = nullptr;
    const QORPaint* paint = nullptr;
    if (SELF.Find(handle, canvas) &&
        RequireObject(jPaint, paint, "Canvas jni DrawPoint: Get paint failed")) {
        canvas->DrawPoint(x, y, *paint);
    }
}

STATIC_NATIVE(void, nativeDrawCircle, jlong handle, jfloat cx, jfloat cy, jfloat radius,
              jlong jPaint) {
    CanvasHolder* canvas = nullptr;
    const QORPaint* paint = nullptr;
    if (SELF.Find(handle, canvas) &&
        RequireObject(jPaint, paint, "DrawCircle_Paint is a nullptr")) {
        canvas->DrawCircle(cx, cy, radius, *paint);
    }
}

STATIC_NATIVE(void, nativeDrawRect, jlong handle, jobject jRect, jlong jPaint) {
    CanvasHolder* canvas = nullptr;
    const QORPaint* paint = nullptr;
    Rect rect;
    if (SELF.Find(handle, canvas) && RequireObject(jPaint, paint, "DrawRect_Paint is a nullptr") &&
        GetRectFromJava(env, jRect, rect, "DrawRect_GetRecFromJava has nullptr")) {
        canvas->DrawRect(rect, *paint);
    }
}

STATIC_NATIVE(void, nativeDrawRoundRect, jlong handle, jobject jRect, jfloat rx, jfloat ry,
              jlong jPaint) {
    CanvasHolder* canvas = nullptr;
    const QORPaint* paint = nullptr;
    Rect rect;
    if (SELF.Find(handle, canvas) &&
        RequireObject(jPaint, paint, "DrawRoundRect_paint is a nullptr") &&
        GetRectFromJava(env, jRect, rect, "DrawRound_RectGetRectFromJava has nullptr")) {
        canvas->DrawRoundRect(rect, rx, ry, *paint);
    }
}

STATIC_NATIVE(void, nativeDrawOval, jlong handle, jobject jRect, jlong jPaint) {
    CanvasHolder* canvas = nullptr;
    const QORPaint* paint = nullptr;
    Rect rect;
    if (SELF.Find(handle, canvas) && RequireObject(jPaint, paint, "DrawOval_paint has nullptr") &&
        GetRectFromJava(env, jRect, rect, "DrawOval_GetRectFromJava has nullptr")) {
        canvas->DrawOval(rect, *paint);
    }
}

STATIC_NATIVE(void, nativeDrawArc, jlong handle, jobject jRect, jobject jArc, jlong jPaint) {
    CanvasHolder* canvas = nullptr;
    const QORPaint* paint = nullptr;
    if (!SELF.Find(handle, canvas) ||
        !RequireObject(jPaint, paint, "Canvas jni DrawArc: Get paint failed")) {
        return;
    }
    Rect rect;
    QORArc arc;
    constexpr const char* MESSAGE = "Canvas jni DrawArc: Get param from java failed";
    // The rectangle and the arc share one message. If the arc is at fault, the line that
    // RequireArc logs just before it tells them apart.
    if (GetRectFromJava(env, jRect, rect, MESSAGE) &&
        RequireTrue(RequireArc(env, jArc, arc), MESSAGE)) {
        canvas->DrawArc(rect, arc, *paint);
    }
}

STATIC_NATIVE(void, nativeDrawLine, jlong handle, jobject jStart, jobject jEnd, jlong jPaint) {
    CanvasHolder* canvas = nullptr;
    const QORPaint* paint = nullptr;
    if (!SELF.Find(handle, canvas) || !RequireObject(jPaint, paint, "DrawLine_paint has nullptr")) {
        return;
    }
    QORPoint start;
    QORPoint end;
    if (RequireTrue(GetPointFromJava(env, jStart, start) && GetPointFromJava(env, jEnd, end),
                    "DrawLine_GetPointFromJava has nullptr")) {
        canvas->DrawLine(start, end, *paint);
    }
}

STATIC_NATIVE(void, nativeDrawRegion, jlong handle, jlong jRegion, jlong jPaint) {
    CanvasHolder* canvas = nullptr;
    const QORPaint* paint = nullptr;
    const SkRegion* region = nullptr;
    if (SELF.Find(handle, canvas) && RequireObject(jPaint, paint, "DrawRegion_paint has nullptr") &&
        RequireObject(jRegion, region, "DrawRegion_region has nullptr")) {
        canvas->DrawRegion(*region, *paint);
    }
}

STATIC_NATIVE(void, nativeDrawPath, jlong handle, jlong jPath, jlong jPaint) {
    CanvasHolder* canvas = nullptr;
    const QORPaint* paint = nullptr;
    const QORPath* path = nullptr;
    // Looks up the canvas last, and with RequireObject in place of SELF.Find, which gives a
    // missing canvas a message worded for this native. With several null handles, the path is the
    // one reported.
    if (RequireObject(jPath, path, "Canvas jni DrawPath: Get path failed") &&
        RequireObject(jPaint, paint, "Canvas jni DrawPath: Get paint failed") &&
        RequireObject(handle, canvas, "Canvas jni DrawPath: Get canvasHolder failed")) {
        canvas->DrawPath(path, *paint);
    }
}

// Arrays of coordinates. -------------------------------------------------------------------------

STATIC_NATIVE(void, nativeDrawPoints, jlong handle, jfloatArray jPoints, jint offset, jint count,
              jlong jPaint) {
    CanvasHolder* canvas = nullptr;
    const QORPaint* paint = nullptr;
    if (!SELF.Find(handle, canvas) || !RequireObject(jPaint, paint, NO_PAINT) ||
        !RequireTrue(jPoints != nullptr, "Canvas jni DrawPoints: Get points failed")) {
        return;
    }
    std::unique_ptr<float[]> points = CopyRange<float>(env, jPoints, offset, count);
    if (RequireTrue(points != nullptr, "Canvas jni DrawPoints: points out of bounds")) {
        // Two floats make a point: a count of 6 gives 3 points, and so does 7, whose last float is
        // copied but not counted.
        canvas->DrawPoints(count / 2, points.release(), *paint);  // takes ownership
    }
}

STATIC_NATIVE(void, nativeDrawLines, jlong handle, jfloatArray jPoints, jint offset, jint count,
              jint length, jlong jPaint) {
    CanvasHolder* canvas = nullptr;
    const QORPaint* paint = nullptr;
    if (!SELF.Find(handle, canvas) ||
        !RequireObject(jPaint, paint, "Canvas jni DrawLines: Get paint failed")) {
        return;
    }
    // The range is checked twice, here against the real array and in DrawLines against the stated
    // length. With 10 floats, offset 4 and count 6, the copy succeeds; if the host states a length
    // of 8, just 4 floats remain and nothing is drawn. The copy is freed on return, so DrawLines
    // must not keep the pointer.
    const std::unique_ptr<float[]> points = CopyRange<float>(env, jPoints, offset, count);
    if (RequireTrue(points != nullptr, "Canvas jni DrawLines: Get coordinates failed")) {
        // `length` is the length of the array as the host states it. If the lines reach beyond it,
        // DrawLines draws nothing.
        canvas->DrawLines(points.get(), count, SaturatingSubtract(length, offset), *paint);
    }
}

STATIC_NATIVE(void, nativeDrawPolylineShadow, jlong handle, jfloatArray jCoords, jobject jStart,
              jobject jEnd, jint count, jlong jPaint) {
    const QORPaint* paint = nullptr;
    // The canvas is looked up last here, after the paint, the array and the points. The array must
    // be known not to be null before GetArrayLength is called below.
    if (!RequireObject(jPaint, paint, "Canvas jni DrawPolylineShadow: Get paint failed") ||
        !RequireTrue(jCoords != nullptr, "Canvas jni DrawPolylineShadow: Get coordinates failed")) {
        return;
    }
    QORPoint start;
    QORPoint end;
    CanvasHolder* canvas = nullptr;
    if (!RequireTrue(GetPointFromJava(env, jStart, start) && GetPointFromJava(env, jEnd, end),
                     "DrawPolylineShadow_GetPointFromJava has nullptr") ||
        !SELF.Find(handle, canvas)) {
        return;
    }
    // `count` is in floats, two for each point. The points are read in pairs, so the last of an odd
    // number of points is ignored. Callers may rely on that.
    const jsize pairCount = std::clamp(count, 0, env->GetArrayLength(jCoords)) / 4;
    std::vector<QORPoint> points(2 * pairCount);
    // Fills the points directly, so QORPoint must consist of exactly two floats, in the order in
    // which the host stores them. Without a pair, nothing is read and the canvas gets an empty
    // vector.
    env->GetFloatArrayRegion(jCoords, 0, 4 * pairCount, reinterpret_cast<jfloat*>(points.data()));
    canvas->DrawPolylineShadow(points, start, end, *paint);
}

STATIC_NATIVE(void, nativeDrawVertices, jlong handle, jint mode, jint coordinateCount,
              jfloatArray jVertices, jint vertexOffset, jfloatArray jTexs, jint texOffset,
              jintArray jColors, jint colorOffset, jshortArray jIndices, jint indexOffset,
              jint indexCount, jlong jPaint) {
    CanvasHolder* canvas = nullptr;
    const QORPaint* paint = nullptr;
    if (!SELF.Find(handle, canvas) || !RequireObject(jPaint, paint, NO_PAINT) ||
        !RequireTrue(jVertices != nullptr, "Canvas jni DrawVertices: Get verts failed")) {
        return;
    }
    // Positions and texture coordinates have two floats for each vertex, colours one entry. A
    // coordinateCount of 8 thus means 4 vertices, 8 floats in `texs`, 4 colours, and indices from
    // 0 to 3.
    const int vertexCount = coordinateCount / 2;
    std::unique_ptr<float[]> positions =
        CopyRange<float>(env, jVertices, vertexOffset, coordinateCount);
    std::unique_ptr<float[]> texs;
    std::unique_ptr<int[]> colors;
    std::unique_ptr<uint16_t[]> indices;
    // Stops at the first array that fails; those copied until then are freed by their unique_ptr.
    // The index check comes last, since it needs the copied indices. An index past the last vertex
    // would refer to a position that does not exist.
    const bool complete =
        RequireTrue(positions != nullptr, "Verts array out of bounds") &&
        CopyOptional(env, jTexs, texOffset, coordinateCount, texs, "Texs array out of bounds") &&
        CopyOptional(env, jColors, colorOffset, vertexCount, colors,
                     "Colors array out of bounds") &&
        CopyOptional(env, jIndices, indexOffset, indexCount, indices, BAD_INDICES) &&
        RequireTrue(AreBelow(vertexCount, indices.get(), indexCount), BAD_INDICES);
    // A failed array is logged twice, by its own message and by this one, while a mode out of
    // range is dropped without a message. The arrays are released after all these checks, so that
    // a failed check cannot leak them.
    if (RequireTrue(complete, "Draw vertices: make array failed") && mode >= 0 &&
        mode <= SkVertices::kLast_VertexMode) {
        // Takes ownership of the arrays.
        canvas->DrawVertices(static_cast<SkVertices::VertexMode>(mode), positions.release(),
                             texs.release(), colors.release(), indices.release(), coordinateCount,
                             indexCount, *paint);
    }
}

// Text. ------------------------------------------------------------------------------------------

STATIC_NATIVE(void, nativeDrawText, jlong handle, jlong jPaint, jstring jText, jfloat x, jfloat y) {
    CanvasHolder* canvas = nullptr;
    const QORPaint* paint = nullptr;
    if (!SELF.Find(handle, canvas) ||
        !RequireObject(jPaint, paint, "Canvas jni DrawText: Get paint failed")) {
        return;
    }
    const std::u16string text = JStringToU16String(env, jText);
    // Only these alignments move the text by its width, or by half of it.
    constexpr uint32_t NEEDS_WIDTH = QORPaint::ALIGN_HORIZONTAL_CENTER | QORPaint::ALIGN_RIGHT;
    // The alignment is a set of bits, so `&` finds these two also when others are set. Measuring
    // is left out for the rest. A text 80 wide moves by 40 if centred and by 80 if aligned right,
    // and DrawText gets the moved x.
    if ((paint->GetTextAlignment() & NEEDS_WIDTH) != 0) {
        x = paint->MoveByHorizontalAlign(paint->MeasureText(text, /*rtl=*/false), x);
    }
    canvas->DrawText(*paint, text, x, y, /*decoration=*/nullptr);
}

STATIC_NATIVE(void, nativeDrawTextOnPath, jlong handle, jlong jPaint, jstring jText, jlong jPath,
              jfloat hOffset, jfloat vOffset) {
    // One message serves for all three handles. The results of FromHandle are used at once, so
    // this test has to come first, also before the text is converted.
    if (RequireTrue(handle != 0 && jPaint != 0 && jPath != 0,
                    "JNI: null input for drawTextOnPath.")) {
        FromHandle<CanvasHolder>(handle)->DrawTextOnPath(
            *FromHandle<QORPaint>(jPaint), JStringToU16String(env, jText),
            FromHandle<QORPath>(jPath), hOffset, vOffset);
    }
}

// Images. ----------------------------------------------------------------------------------------

STATIC_NATIVE(void, nativeDrawPixelMapHolder, jlong handle, jobject jBitmap, jfloat x, jfloat y,
              jlong jPaint) {
    CanvasHolder* canvas = nullptr;
    const QORPaint* paint = nullptr;
    const PlatformBitmap* bitmap = nullptr;
    if (SELF.Find(handle, canvas) &&
        RequireObject(jPaint, paint, "Canvas jni DrawBitmap: Get paint failed") &&
        GetBitmapFromJava(env, jBitmap, bitmap, "Canvas jni DrawBitmap: Get pixelMap failed")) {
        canvas->DrawBitmap(bitmap, x, y, *paint);
    }
}

STATIC_NATIVE(void, nativeDrawPixelMapHolderRect, jlong handle, jobject jBitmap, jobject jDst,
              jlong jPaint) {
    CanvasHolder* canvas = nullptr;
    const QORPaint* paint = nullptr;
    const PlatformBitmap* bitmap = nullptr;
    Rect dst;
    if (SELF.Find(handle, canvas) &&
        RequireObject(jPaint, paint, "Canvas jni DrawBitmapRect: Get paint failed") &&
        GetBitmapFromJava(env, jBitmap, bitmap, "Canvas jni DrawBitmapRect: Get pixelMap failed") &&
        GetRectFromJava(env, jDst, dst, "Canvas jni DrawBitmapRect: Get rect failed")) {
        canvas->DrawBitmapRect(bitmap, dst, *paint);
    }
}

STATIC_NATIVE(void, nativeDrawPixelMapHolderRectShape, jlong handle, jobject jBitmap, jobject jSrc,
              jobject jDst, jlong jPaint) {
    CanvasHolder* canvas = nullptr;
    const QORPaint* paint = nullptr;
    const PlatformBitmap* bitmap = nullptr;
    Rect src;
    Rect dst;
    // The source is read before the destination, so if both are null, the message is about the
    // source. Passing both picks another overload of DrawBitmapRect than the native above, which
    // passes the destination alone.
    if (SELF.Find(handle, canvas) &&
        RequireObject(jPaint, paint, "Canvas jni DrawBitmapRectShape: Get paint failed") &&
        GetBitmapFromJava(env, jBitmap, bitmap,
                          "Canvas jni DrawBitmapRectShape: Get pixelMap failed") &&
        GetRectFromJava(env, jSrc, src, "Canvas jni DrawBitmapRectShape: Get srcRect failed") &&
        GetRectFromJava(env, jDst, dst, "Canvas jni DrawBitmapRectShape: Get dstRect failed")) {
        canvas->DrawBitmapRect(bitmap, src, dst, *paint);
    }
}

STATIC_NATIVE(void, nativeDrawPixelMapHolderCircleShape, jlong handle, jobject jBitmap,
              jobject jSrc, jfloat cx, jfloat cy, jfloat radius) {
    CanvasHolder* canvas = nullptr;
    const PlatformBitmap* bitmap = nullptr;
    Rect src;
    if (SELF.Find(handle, canvas) &&
        GetBitmapFromJava(env, jBitmap, bitmap,
                          "Canvas jni DrawBitmapCircleShape: Get pixelMap failed") &&
        GetRectFromJava(env, jSrc, src, "Canvas jni DrawBitmapCircleShape: Get dstRect failed")) {
        canvas->DrawBitmapCircleShape(bitmap, src, cx, cy, radius);
    }
}

STATIC_NATIVE(void, nativeDrawPixelMapHolderRoundRectShape, jlong handle, jobject jBitmap,
              jobject jSrc, jobject jDst, jfloat rx, jfloat ry) {
    CanvasHolder* canvas = nullptr;
    const PlatformBitmap* bitmap = nullptr;
    Rect src;
    Rect dst;
    if (SELF.Find(handle, canvas) &&
        GetBitmapFromJava(env, jBitmap, bitmap,
                          "Canvas jni DrawBitmapRoundRectShape: Get pixelMap failed") &&
        GetRectFromJava(env, jSrc, src,
                        "Canvas jni DrawBitmapRoundRectShape: Get dstRect failed") &&
        GetRectFromJava(env, jDst, dst,
                        "Canvas jni DrawBitmapRoundRectShape: Get roundRect failed")) {
        canvas->DrawBitmapRoundRectShape(bitmap, src, dst, rx, ry);
    }
}

STATIC_NATIVE(void, nativeDrawDeformedPixelMap, jlong handle, jobject jBitmap, jint gridWidth,
              jint gridHeight, jfloatArray jVertices, jint vertexOffset, jintArray jColors,
              jint colorOffset, jlong jPaint) {
    CanvasHolder* canvas = nullptr;
    const QORPaint* paint = nullptr;
    const PlatformBitmap* bitmap = nullptr;
    if (!SELF.Find(handle, canvas) || !RequireObject(jPaint, paint, NO_PAINT) ||
        !GetBitmapFromJava(env, jBitmap, bitmap, "Canvas jni DrawBitmap: Get pixelMap failed")) {
        return;
    }
    PlatformCanvas::PixelMapDrawInfo info{gridWidth, gridHeight};
    // `count` is in vertices. 12 vertices need 24 floats from `vertexOffset` on and, if the host
    // gives colours, 12 of them.
    const int count = info.CountVertices();
    std::unique_ptr<float[]> vertices = CopyRange<float>(env, jVertices, vertexOffset, 2 * count);
    std::unique_ptr<uint32_t[]> colors;
    // A grid without vertices is refused here, with the same message as an array that is too
    // short, before the colours are copied.
    if (RequireTrue(count > 0 && vertices != nullptr,
                    "Canvas jni DrawPixelMapHolderMesh: Get vertices failed") &&
        CopyOptional(env, jColors, colorOffset, count, colors,
                     "Canvas jni DrawPixelMapHolderMesh: Get colors failed")) {
        // `info` borrows arrays that live until this function returns, so the canvas must copy
        // what it wants to keep, unlike in nativeDrawVertices. Without colours the pointer is
        // null, although colorLength is still `count`.
        info.vertices = vertices.get();
        info.colors = colors.get();
        canvas->DrawDeformedPixelMap(bitmap, info, /*colorLength=*/count,
                                     /*vertexLength=*/2 * count, *paint);
    }
}

STATIC_NATIVE(void, nativeDrawTexture, jlong handle, jfloat x, jfloat y, jlong jTexture) {
    CanvasHolder* canvas = nullptr;
    const QORTexture* texture = nullptr;
    if (SELF.Find(handle, canvas) && RequireObject(jTexture, texture, NO_TEXTURE)) {
        canvas->DrawTexture(x, y, *texture);
    }
}

STATIC_NATIVE(void, nativeDrawChangelessTexture, jlong handle, jfloat x, jfloat y, jlong jTexture) {
    CanvasHolder* canvas = nullptr;
    QORSkiaTexture* texture = nullptr;
    if (SELF.Find(handle, canvas) && RequireObject(jTexture, texture, NO_TEXTURE)) {
        // Has to precede the drawing, which uses the image. The first call fixes the picture: what
        // is drawn into the texture afterwards does not show in the image. A texture without
        // pixels keeps a null image and is passed on all the same.
        texture->SetSkImage();  // makes the image that is drawn, unless there is one already
        canvas->DrawChangelessTexture(x, y, *texture);
    }
}

STATIC_NATIVE(void, nativeDrawPicture, jlong handle, jlong jPicture) {
    CanvasHolder* canvas = nullptr;
    const QORPicture* picture = nullptr;
    if (SELF.Find(handle, canvas) &&
        RequireObject(jPicture, picture, "JNI: qorPicture is nullptr")) {
        canvas->DrawPicture(picture->GetSkPicture());
    }
}

STATIC_NATIVE(void, nativeDrawElement, jlong handle, jlong jElement) {
    CanvasHolder* canvas = nullptr;
    // Not const, unlike the picture above, since the canvas gets the element itself. This function
    // neither copies nor deletes it.
    IElement* element = nullptr;
    if (SELF.Find(handle, canvas) && RequireObject(jElement, element, "JNI: element is nullptr")) {
        canvas->DrawElement(element);
    }
}
