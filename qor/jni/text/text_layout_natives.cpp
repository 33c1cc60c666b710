#include "kivo_qor_text_TextLayout.h"
#include "qor/text/paragraph/const_layout.h"
#include "qor/text/paragraph/const_layout_renderer.h"
#include "qor/text/rich/rich_text.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"
#include "qorcoreui_adapter/host/jni_arrays.h"
#include "qorcoreui_adapter/jni/native.h"

using namespace KIVO::QOR;

namespace {

/// A layout that owns its plain text, with the operations as the host sees them. It has either that
/// text or a rich one.
class HostTextLayout final : public ConstLayout {
public:
    using ConstLayout::ConstLayout;

    HostTextLayout(const QORPaint* paint, float widthLimit, std::u16string text)
        : ConstLayout(paint, widthLimit, static_cast<const RichText*>(nullptr)) {
        UsePlainText(std::move(text));
    }

    void UsePlainText(std::u16string text) {
        plainText_ = std::move(text);
        SetRichText(nullptr);
        SetText(&plainText_);
    }

    void UseRichText(const RichText* richText) {
        plainText_ = std::u16string();
        SetText(nullptr);
        SetRichText(richText);
    }

    void Draw(CanvasHolder* canvas) {
        // A renderer that was made without a paint would stay blank.
        if (canvas != nullptr && GetPaint() != nullptr) {
            static_cast<ConstLayoutRenderer&>(*CreateLayoutRenderPlugin()).DrawInClip(*canvas);
        }
    }

    uint32_t GetEllipsisStart() const { return GetEllipsis().first; }
    uint32_t GetEllipsisCount() const { return GetEllipsis().second; }

    bool HasLine(jint line) const { return static_cast<uint32_t>(line) < GetLineCount(); }
    float GetLineBottom(uint32_t line) const { return GetLineStartY(line) + GetLineHeight(line); }
    float GetLineAscent(uint32_t line) const { return GetLineHeightMetrics(line).ascent; }
    float GetLineDescent(uint32_t line) const { return GetLineHeightMetrics(line).descent; }
    float GetLineTopPadding(uint32_t line) const {
        return GetLineHeightMetrics(line).top - GetLineAscent(line);
    }
    float GetLineBottomPadding(uint32_t line) const {
        return GetLineHeightMetrics(line).bottom - GetLineDescent(line);
    }

    // These hold an offset against the text as it is now, laid out or not.

    jint FindLineOf(jint offset) const {
        const bool inText = offset >= 0 && offset < GetTextLength();
        return inText ? static_cast<jint>(GetLineIndexByCharIndex(offset)) : -1;
    }

    jint MoveCursor(jint offset, CursorMoveDirection direction) const {
        if (GetText() == nullptr || offset < 0 || offset > GetTextLength()) {
            return std::clamp(offset, 0, GetTextLength());
        }
        return static_cast<jint>(GetOffsetByMoveDirection(offset, direction));
    }

private:
    jint GetTextLength() const {
        return GetText() != nullptr ? static_cast<jint>(GetText()->size()) : 0;
    }

    std::pair<uint32_t, uint32_t> GetEllipsis() const {
        std::pair<uint32_t, uint32_t> range;
        GetTruncationResult(range.first, range.second);
        return range;
    }

    std::u16string plainText_;
};

constexpr Receiver<HostTextLayout> SELF;

/// `noLine` is the answer for a line that the layout does not have.
template <typename Result, typename Query, typename... Arguments>
Result AskLine(jlong handle, jint line, Result noLine, Query query, Arguments... arguments) {
    const HostTextLayout* layout = SELF(handle);
    if (layout == nullptr) {
        return Result();
    }
    return layout->HasLine(line) ? static_cast<Result>((layout->*query)(line, arguments...))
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

// The whole. --------------------------------------------------------------------------------------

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
    return AskLine(handle, line, -1.0f, &ConstLayout::GetLineWidth, withIndent, withTrailing);
}

STATIC_NATIVE(jfloat, nativeGetLineIndentWidth, jlong handle, jint line) {
    return AskLine(handle, line, -1.0f, &ConstLayout::GetLineIndent);
}

STATIC_NATIVE(jfloat, nativeGetLineHeight, jlong handle, jint line) {
    return AskLine(handle, line, -1.0f, &ConstLayout::GetLineHeight);
}

STATIC_NATIVE(jfloat, nativeGetLineBaseline, jlong handle, jint line) {
    return AskLine(handle, line, -1.0f, &ConstLayout::GetLineBaseLine);
}

STATIC_NATIVE(jfloat, nativeGetLineTop, jlong handle, jint line) {
    return AskLine(handle, line, 1.0f, &ConstLayout::GetLineStartY);
}

STATIC_NATIVE(jfloat, nativeGetLineBottom, jlong handle, jint line) {
    return AskLine(handle, line, -1.0f, &HostTextLayout::GetLineBottom);
}

STATIC_NATIVE(jfloat, nativeGetLineAscent, jlong handle, jint line) {
    return AskLine(handle, line, 1.0f, &HostTextLayout::GetLineAscent);
}

STATIC_NATIVE(jfloat, nativeGetLineDescent, jlong handle, jint line) {
    return AskLine(handle, line, -1.0f, &HostTextLayout::GetLineDescent);
}

STATIC_NATIVE(jfloat, nativeGetLineTopPadding, jlong handle, jint line) {
    return AskLine(handle, line, 0.0f, &HostTextLayout::GetLineTopPadding);
}

STATIC_NATIVE(jfloat, nativeGetLineBottomPadding, jlong handle, jint line) {
    return AskLine(handle, line, 0.0f, &HostTextLayout::GetLineBottomPadding);
}

STATIC_NATIVE(jint, nativeGetBeginCharIndex, jlong handle, jint line) {
    return AskLine(handle, line, -1, &ConstLayout::GetLineFirstCharIndex);
}

STATIC_NATIVE(jint, nativeGetEndCharIndex, jlong handle, jint line, jboolean withTrailing) {
    return AskLine(handle, line, -1, &ConstLayout::GetLineLastCharIndex, withTrailing);
}

STATIC_NATIVE(jfloat, nativeGetLineStartPosition, jlong handle, jint line, jboolean withIndent) {
    return AskLine(handle, line, -1.0f, &ConstLayout::GetLineStartX, withIndent);
}

STATIC_NATIVE(jfloat, nativeGetLineEndPosition, jlong handle, jint line, jboolean withTrailing) {
    return AskLine(handle, line, -1.0f, &ConstLayout::GetLineEndX, withTrailing);
}

STATIC_NATIVE(jfloat, nativeGetLineLeftPosition, jlong handle, jint line, jboolean withExtras) {
    return AskLine(handle, line, -1.0f, &ConstLayout::GetLineLeftX, withExtras);
}

STATIC_NATIVE(jfloat, nativeGetLineRightPosition, jlong handle, jint line, jboolean withExtras) {
    return AskLine(handle, line, -1.0f, &ConstLayout::GetLineRightX, withExtras);
}

STATIC_NATIVE(jboolean, nativeIsRtlLine, jlong handle, jint line) {
    return AskLine(handle, line, false, &ConstLayout::IsLineMainDirectionRTL);
}

STATIC_NATIVE(jboolean, nativeIsLineWithTab, jlong handle, jint line) {
    return AskLine(handle, line, false, &ConstLayout::IsLineContainsTab);
}

STATIC_NATIVE(jint, nativeGetOffsetByCoordinate, jlong handle, jint line, jfloat x) {
    return AskLine(handle, line, -1, &ConstLayout::GetCursorOffsetByXPos, x);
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

// Offsets. ----------------------------------------------------------------------------------------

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
