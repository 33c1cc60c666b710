#include "kivo_qor_text_TextLayout.h"
#include "qor/text/host/host_text_layout.h"
#include "qor/text/rich/rich_text.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"
#include "qorcoreui_adapter/host/jni_arrays.h"
#include "qorcoreui_adapter/jni/native.h"

using namespace KIVO::QOR;

namespace {

constexpr Receiver<HostTextLayout> SELF;

/// Calls a getter of the layout for this line. Returns 0 for handle 0, and `noLine` if the layout
/// has no such line. That value differs from native to native, and hosts rely on it.
template <typename Result, typename Getter, typename... Arguments>
Result AskLine(jlong handle, jint line, Result noLine, Getter getter, Arguments... arguments) {
    const HostTextLayout* layout = SELF(handle);
    if (layout == nullptr) {
        return Result();
    }
    return layout->HasLine(line) ? static_cast<Result>((layout->*getter)(line, arguments...))
                                 : noLine;
}

}  // namespace

#define NATIVE_CLASS kivo_qor_text_TextLayout

STATIC_NATIVE(jlong, nativeCreateTextLayout) {
    return ToHandle(new HostTextLayout());
}

STATIC_NATIVE(jlong, nativeCreateTextLayoutWithText, jstring text, jlong paint, jint width) {
    return ToHandle(new HostTextLayout(FromHandle<QORPaint>(paint), static_cast<float>(width),
                                       JStringToU16String(env, text)));
}

STATIC_NATIVE(jlong, nativeCreateTextLayoutWithRichText, jlong richText, jlong paint, jint width) {
    return ToHandle(new HostTextLayout(FromHandle<QORPaint>(paint), static_cast<float>(width),
                                       FromHandle<RichText>(richText)));
}

SETTER(nativeSetText, jstring, UsePlainText)
SETTER(nativeSetRichText, jlong, UseRichText)
SETTER(nativeSetPaint, jlong, SetPaint)
SETTER(nativeSetWidthLimit, jint, SetWidthLimit)
SETTER(nativeSetBidiStrategy, jint, SetBidiStrategy)
SETTER(nativeSetFontPaddingStrategy, jint, SetFontPaddingStrategy)
SETTER(nativeSetLineBreakStrategy, jint, SetLineBreakStrategy)
SETTER(nativeSetHyphenationStrategy, jint, SetHyphenationStrategy)
SETTER(nativeSetJustifyStrategy, jint, SetJustifyStrategy)
SETTER(nativeSetFallbackFontMetricsEnabled, jboolean, SetFallbackFontMetricsEnabled)
CALL(void, nativeDoLayout, DoLayout, jboolean, jboolean)
CALL(void, nativeDrawText, Draw, jlong)

// The whole layout. -------------------------------------------------------------------------------

CALL(jfloat, nativeGetWidth, GetWidth, jboolean)
GETTER(nativeGetHeight, jfloat, GetHeight)
GETTER(nativeGetWidthOfLongestParagraph, jfloat, GetWidthOfLongestParagraph)
GETTER(nativeGetLineCount, jint, GetLineCount)
GETTER(nativeGetTopPadding, jfloat, GetTopPadding)
GETTER(nativeGetBottomPadding, jfloat, GetBottomPadding)
GETTER(nativeGetEllipsisStart, jint, GetEllipsisStart)
GETTER(nativeGetEllipsisCount, jint, GetEllipsisCount)
CALL(jint, nativeGetLineIndexByCoordinate, GetLineIndexByYPos, jfloat)
CALL(jint, nativeGetOffsetByCoordinates, GetCursorOffsetByCoords, jfloat, jfloat)

// One line. ---------------------------------------------------------------------------------------

STATIC_NATIVE(jfloat, nativeGetLineWidth, jlong handle, jint line, jboolean withIndent,
              jboolean withTrailing) {
    return AskLine(handle, line, /*noLine=*/-1.0f, &ConstLayout::GetLineWidth, withIndent,
                   withTrailing);
}

STATIC_NATIVE(jfloat, nativeGetLineIndentWidth, jlong handle, jint line) {
    return AskLine(handle, line, /*noLine=*/-1.0f, &ConstLayout::GetLineIndent);
}

STATIC_NATIVE(jfloat, nativeGetLineHeight, jlong handle, jint line) {
    return AskLine(handle, line, /*noLine=*/-1.0f, &ConstLayout::GetLineHeight);
}

STATIC_NATIVE(jfloat, nativeGetLineBaseline, jlong handle, jint line) {
    return AskLine(handle, line, /*noLine=*/-1.0f, &ConstLayout::GetLineBaseLine);
}

STATIC_NATIVE(jfloat, nativeGetLineTop, jlong handle, jint line) {
    return AskLine(handle, line, /*noLine=*/1.0f, &ConstLayout::GetLineStartY);
}

STATIC_NATIVE(jfloat, nativeGetLineBottom, jlong handle, jint line) {
    return AskLine(handle, line, /*noLine=*/-1.0f, &HostTextLayout::GetLineBottom);
}

STATIC_NATIVE(jfloat, nativeGetLineAscent, jlong handle, jint line) {
    return AskLine(handle, line, /*noLine=*/1.0f, &HostTextLayout::GetLineAscent);
}

STATIC_NATIVE(jfloat, nativeGetLineDescent, jlong handle, jint line) {
    return AskLine(handle, line, /*noLine=*/-1.0f, &HostTextLayout::GetLineDescent);
}

STATIC_NATIVE(jfloat, nativeGetLineTopPadding, jlong handle, jint line) {
    return AskLine(handle, line, /*noLine=*/0.0f, &HostTextLayout::GetLineTopPadding);
}

STATIC_NATIVE(jfloat, nativeGetLineBottomPadding, jlong handle, jint line) {
    return AskLine(handle, line, /*noLine=*/0.0f, &HostTextLayout::GetLineBottomPadding);
}

STATIC_NATIVE(jint, nativeGetBeginCharIndex, jlong handle, jint line) {
    return AskLine(handle, line, /*noLine=*/-1, &ConstLayout::GetLineFirstCharIndex);
}

STATIC_NATIVE(jint, nativeGetEndCharIndex, jlong handle, jint line, jboolean withTrailing) {
    return AskLine(handle, line, /*noLine=*/-1, &ConstLayout::GetLineLastCharIndex, withTrailing);
}

STATIC_NATIVE(jfloat, nativeGetLineStartPosition, jlong handle, jint line, jboolean withIndent) {
    return AskLine(handle, line, /*noLine=*/-1.0f, &ConstLayout::GetLineStartX, withIndent);
}

STATIC_NATIVE(jfloat, nativeGetLineEndPosition, jlong handle, jint line, jboolean withTrailing) {
    return AskLine(handle, line, /*noLine=*/-1.0f, &ConstLayout::GetLineEndX, withTrailing);
}

STATIC_NATIVE(jfloat, nativeGetLineLeftPosition, jlong handle, jint line, jboolean withExtras) {
    return AskLine(handle, line, /*noLine=*/-1.0f, &ConstLayout::GetLineLeftX, withExtras);
}

STATIC_NATIVE(jfloat, nativeGetLineRightPosition, jlong handle, jint line, jboolean withExtras) {
    return AskLine(handle, line, /*noLine=*/-1.0f, &ConstLayout::GetLineRightX, withExtras);
}

STATIC_NATIVE(jboolean, nativeIsRtlLine, jlong handle, jint line) {
    return AskLine(handle, line, /*noLine=*/false, &ConstLayout::IsLineMainDirectionRTL);
}

STATIC_NATIVE(jboolean, nativeIsLineWithTab, jlong handle, jint line) {
    return AskLine(handle, line, /*noLine=*/false, &ConstLayout::IsLineContainsTab);
}

STATIC_NATIVE(jint, nativeGetOffsetByCoordinate, jlong handle, jint line, jfloat x) {
    return AskLine(handle, line, /*noLine=*/-1, &ConstLayout::GetCursorOffsetByXPos, x);
}

STATIC_NATIVE(void, nativeGetLineBounds, jlong handle, jint line, jintArray out) {
    const HostTextLayout* layout = SELF(handle);
    if (layout == nullptr || !layout->HasLine(line)) {
        return;
    }
    const Rect bounds = layout->GetLineBounds(line);
    const jint edges[] = {TruncToInt(bounds.x), TruncToInt(bounds.y), TruncToInt(bounds.Right()),
                          TruncToInt(bounds.Bottom())};
    WriteArray(env, out, edges, std::size(edges));
}

// Offsets in the text. ----------------------------------------------------------------------------

CALL(jint, nativeGetLineIndexByCharIndex, FindLineOf, jint)
CALL(jint, nativeGetOffsetByMoveDirection, MoveCursor, jint, jint)

STATIC_NATIVE(jfloat, nativeGetCursorHorizontalCoordinate, jlong handle, jint offset) {
    const HostTextLayout* layout = SELF(handle);
    return layout != nullptr && offset >= 0 ? layout->GetCursorXPosByOffset(offset) : 0;
}

STATIC_NATIVE(jfloatArray, nativeGetCursorCoordinates, jlong handle, jint offset) {
    const HostTextLayout* layout = SELF(handle);
    if (layout == nullptr) {
        return nullptr;
    }
    const auto point = offset >= 0 ? layout->GetCursorCoordsByOffset(offset) : Vector2<float>{0, 0};
    return NewArray<jfloat>(env, {point.x, point.y}, "Fail to new float array of java TextLayout");
}

STATIC_NATIVE(jboolean, nativeIsRtlChar, jlong handle, jint offset) {
    const HostTextLayout* layout = SELF(handle);
    return layout != nullptr && offset >= 0 && layout->IsRtlChar(offset);
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_text_TextLayout_00024TextLayoutCleaner

STATIC_NATIVE(void, nativeTextLayoutRelease, jlong handle) {
    delete SELF(handle);
}
