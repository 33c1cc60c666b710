// The natives of Layout and its two subclasses.
#include "kivo_qor_text_Layout.h"
#include "kivo_qor_text_RichTextLayout.h"
#include "kivo_qor_text_SimpleTextLayout.h"
#include "qor/text/host/rich_text_layout_ex.h"
#include "qor/text/host/simple_text_layout.h"
#include "qor/text/rich/rich_text.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"
#include "qorcoreui_adapter/host/jni_arrays.h"
#include "qorcoreui_adapter/jni/native.h"
#include "qorcoreui_adapter/paint/qor_path.h"

using namespace KIVO::QOR;

namespace {

// The handle of either subclass is read back through this one receiver, so the natives of Layout
// below serve simple and rich layouts alike.
constexpr Receiver<Layout> SELF;

/// Returns the handle of a new layout in the box `rect`, with lines of at most `width` pixels.
/// Returns 0 if there is no paint, or if `rect` has less than four elements.
template <typename LayoutType, typename Text>
jlong NewLayout(JNIEnv* env, const Text& text, jlong paint, jintArray rect, jint width) {
    // The length of this array tells ReadFirstElements how many elements the host must give. The
    // paint is tested first, so without one the array is not read at all.
    jint edges[4];
    if (paint == 0 || !ReadFirstElements(env, rect, edges)) {
        return 0;
    }
    // The box and the line width are independent. A `rect` of {0, 0, 300, 200} with a `width` of
    // 250 gives a box with those four edges, and lines of at most 250 pixels.
    const Layout::Box box{edges[0], edges[1], edges[2], edges[3]};
    // The layout belongs to the host from here on, until nativeLayoutRelease deletes it.
    return ToHandle(
        new LayoutType(text, *FromHandle<QORPaint>(paint), box, static_cast<float>(width)));
}

}  // namespace

#define NATIVE_CLASS kivo_qor_text_Layout

// The entries of CALL are the result type, the native, the method of Layout, and the host types of
// the arguments that follow the handle.
CALL(void, nativeDrawText, DrawText, jlong)

STATIC_NATIVE(void, nativeDrawHighlight, jlong handle, jlong canvas, jlong path, jlong paint,
              jint offsetY) {
    // DrawHighlight takes the paint by reference, so there must be one. Without it nothing is
    // drawn, and no error is logged here.
    if (handle != 0 && paint != 0) {
        SELF(handle)->DrawHighlight(FromHandle<CanvasHolder>(canvas), FromHandle<QORPath>(path),
                                    *FromHandle<QORPaint>(paint), offsetY);
    }
}

GETTER(nativeGetWidth, jint, GetWidth)
GETTER(nativeGetHeight, jint, GetHeight)
GETTER(nativeGetLineCount, jint, GetLineCount)
// Despite its name, returns the line-height coefficient of the paint.
GETTER(nativeGetNumOfFontHeight, jfloat, GetNumOfFontHeight)

CALL(jint, nativeGetAscent, GetAscent, jint)
CALL(jint, nativeGetDescent, GetDescent, jint)
CALL(jint, nativeGetBaseline, GetBaseline, jint)
CALL(jint, nativeGetTop, GetTop, jint)
CALL(jint, nativeGetBottom, GetBottom, jint)
CALL(jint, nativeGetBeginCharIndex, GetBeginCharIndex, jint)
CALL(jint, nativeGetEndCharIndex, GetEndCharIndex, jint)
CALL(jfloat, nativeGetLineStart, GetLineStart, jint)
CALL(jfloat, nativeGetLineEnd, GetLineEnd, jint)
CALL(jfloat, nativeGetTextWidth, GetTextWidth, jint)
CALL(jint, nativeGetLimitWidth, GetLimitWidth, jint)

CALL(jint, nativeGetLineIndexByCharIndex, GetLineIndexByCharIndex, jint)
CALL(jint, nativeGetLineIndexByCoordinate, GetLineIndexByCoordinate, jint)
CALL(jint, nativeGetCharIndexByCoordinate, GetCharIndexByCoordinate, jint, jfloat)
CALL(jfloat, nativeGetCoordinateInMainDir, GetCoordinateInMainDir, jint)
CALL(jfloat, nativeGetCoordinateInSecondDir, GetCoordinateInSecondDir, jint)
CALL(jfloat, nativeGetCoordinateForVertical, GetCoordinateForVertical, jint)

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_text_Layout_00024LayoutCleaner

STATIC_NATIVE(void, nativeLayoutRelease, jlong handle) {
    // Layouts of both subclasses are deleted here through a Layout pointer, so Layout must keep a
    // virtual destructor. This happens at once on the calling thread, while rich texts and styles
    // go through ReleaseOnUiThread.
    delete SELF(handle, "JNI: textLayout is nullptr");
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_text_SimpleTextLayout

// The unused flag has to stay in the parameter list, because the signature must match the
// declaration in the host class.
STATIC_NATIVE(jlong, nativeSimpleTextLayout, jstring text, jlong paint, jintArray rect, jint width,
              jboolean /*unused*/) {
    return NewLayout<SimpleTextLayout>(env, JStringToWString(env, text), paint, rect, width);
}

STATIC_NATIVE(jfloat, nativeCalculateTextWidth, jlong handle, jstring text, jlong paint) {
    if (handle == 0 || paint == 0) {
        return 0;
    }
    // FromHandle is used instead of SELF because the two subclasses have different
    // CalculateTextWidth functions: this one takes a string and a paint, the rich one only a
    // RichText.
    return FromHandle<SimpleTextLayout>(handle)->CalculateTextWidth(JStringToWString(env, text),
                                                                    *FromHandle<QORPaint>(paint));
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_text_RichTextLayout

STATIC_NATIVE(jlong, nativeRichTextLayout, jlong richText, jlong paint, jintArray rect, jint width,
              jboolean /*unused*/) {
    // `Text` is deduced as a pointer here, so the layout's constructor receives the host's
    // RichText itself and not a copy of it.
    return NewLayout<RichTextLayoutEx>(env, FromHandle<RichText>(richText), paint, rect, width);
}

STATIC_NATIVE(jfloat, nativeCalculateTextWidth, jlong handle, jlong richText) {
    const auto* layout = FromHandle<RichTextLayoutEx>(handle);
    return layout != nullptr ? layout->CalculateTextWidth(FromHandle<RichText>(richText)) : 0;
}
