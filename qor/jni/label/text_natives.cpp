#include <memory>
#include <vector>

#include "kivo_qor_components_Text.h"
#include "qor/editing/length_filter.h"
#include "qor/editing/ui_text_field_helper.h"
#include "qor/element/element.h"
#include "qor/element/ui_state_color.h"
#include "qor/jni/callback/jni_callback.h"
#include "qor/label/ui_text.h"
#include "qor/text/rich/rich_text.h"
#include "qorcoreui_adapter/host/jni_arrays.h"
#include "qorcoreui_adapter/jni/native.h"
#include "qorcoreui_adapter/paint/qor_paint.h"

using namespace KIVO::QOR;

namespace {

constexpr Receiver<UIText> SELF;

constexpr ListenerField TEXT_OBSERVERS{"mTextObserversHandler",
                                       "Lkivo/qor/components/Text$TextObserversHandler;"};
constexpr ListenerField EDITING_LISTENER{"mOnEditingFunctionListener",
                                         "Lkivo/qor/components/Text$EditingFunctionListener;"};
constexpr ListenerField VARIATIONS_LISTENER{
    "mFontVariationsChangeListener", "Lkivo/qor/components/Text$FontVariationsChangeListener;"};
constexpr const char* TAKES_STRING = "(Ljava/lang/String;)V";

/// A negative position of the host stands for the cursor.
uint32_t ToPosition(jint position) {
    return position < 0 ? UIText::AT_CURSOR : position;
}

/// Passes the elements whose handles are in a host array to `set`, in the same order.
void SetFourElements(JNIEnv* env, jlong handle, jlongArray elements,
                     void (UIText::*set)(Element*, Element*, Element*, Element*)) {
    UIText* text = SELF(handle);
    jlong handles[4];
    if (text != nullptr && ReadFirstElements(env, elements, handles)) {
        (text->*set)(FromHandle<Element>(handles[0]), FromHandle<Element>(handles[1]),
                     FromHandle<Element>(handles[2]), FromHandle<Element>(handles[3]));
    }
}

}  // namespace

#define NATIVE_CLASS kivo_qor_components_Text

STATIC_NATIVE(jlong, nativeGetTextHandle, jlong paint, jlong helper) {
    return ToHandle(new UIText(FromHandle<QORPaint>(paint), FromHandle<UITextFieldHelper>(helper)));
}

// The text, the hint and how they are shown. ------------------------------------------------------

NATIVE(void, nativeSetText, jlong handle, jstring source) {
    if (UIText* text = SELF(handle)) {
        text->SetText(JStringToU16String(env, source));
    }
}

GETTER(nativeGetText, jstring, ReadText)
GETTER(nativeLength, jint, Length)
SETTER(nativeSetRichText, jlong, SetRichText)
SETTER(nativeSetHint, jstring, SetHint)
GETTER(nativeGetHint, jstring, GetHint)
SETTER(nativeSetTextConversion, jint, SetTextConversion)
GETTER(nativeGetTextConversion, jint, GetTextConversion)
GETTER(nativeIsAllUpperCase, jboolean, IsAllUpperCase)
GETTER(nativeIsTextRtl, jboolean, IsTextRtl)

/// Always returns an empty text: the engine shows no error dialog.
NATIVE(jstring, nativeGetErrorDialogText, jlong /*handle*/) {
    return U16StringToJString(env, u"");
}

// Colours. ----------------------------------------------------------------------------------------

NATIVE(void, nativeSetTextColor, jlong handle, jint argb) {
    if (UIText* text = SELF(handle)) {
        text->SetTextColor(Colors::RgbColor::FromArgbInt(argb));
    }
}

GETTER(nativeGetTextColor, jint, GetTextColor)

NATIVE(void, nativeSetTextStateColor, jlong handle, jlong colors) {
    if (UIText* text = SELF(handle)) {
        text->SetTextColor(FromHandle<UIStateColor>(colors));
    }
}

GETTER(nativeGetTextStateColor, jlong, GetTextStateColor)

NATIVE(void, nativeSetHintTextColor, jlong handle, jint argb) {
    if (UIText* text = SELF(handle)) {
        text->SetHintTextColor(Colors::RgbColor::FromArgbInt(argb));
    }
}

GETTER(nativeGetHintTextColor, jint, GetHintTextColor)

NATIVE(void, nativeSetHintStateColor, jlong handle, jlong colors) {
    if (UIText* text = SELF(handle)) {
        text->SetHintTextColor(FromHandle<UIStateColor>(colors));
    }
}

GETTER(nativeGetHintStateColor, jlong, GetHintStateColor)
SETTER(nativeSetSelectionColor, jint, SetSelectionColor)
GETTER(nativeGetSelectionColor, jint, GetSelectionColor)
CALL(void, nativeSetTextShadow, SetTextShadow, jfloat, jfloat, jfloat, jint)
GETTER(nativeGetTextShadowOffsetX, jfloat, GetTextShadowOffsetX)
GETTER(nativeGetTextShadowOffsetY, jfloat, GetTextShadowOffsetY)
GETTER(nativeGetTextShadowRadius, jfloat, GetTextShadowRadius)
GETTER(nativeGetTextShadowColor, jint, GetTextShadowColor)

// Links. ------------------------------------------------------------------------------------------

SETTER(nativeSetHyperLinkFlag, jint, SetHyperLinkFlag)
GETTER(nativeGetHyperLinkFlag, jint, GetHyperLinkFlag)
SETTER(nativeSetHyperLinkClickable, jboolean, SetHyperLinkClickable)
GETTER(nativeIsHyperLinkClickable, jboolean, IsHyperLinkClickable)
SETTER(nativeSetHyperLinkColor, jint, SetHyperLinkColor)

NATIVE(void, nativeSetHyperLinkStateColor, jlong handle, jlong colors) {
    if (UIText* text = SELF(handle)) {
        text->SetHyperLinkColor(FromHandle<UIStateColor>(colors));
    }
}

GETTER(nativeGetHyperLinkStateColor, jlong, GetHyperLinkStateColor)

// The font and the paint. -------------------------------------------------------------------------

SETTER(nativeSetTextSize, jint, SetTextSize)
GETTER(nativeGetTextSize, jint, GetTextSize)
SETTER(nativeSetLetterSpacing, jfloat, SetLetterSpacing)
GETTER(nativeGetLetterSpacing, jfloat, GetLetterSpacing)
SETTER(nativeSetTextHorizontalScale, jfloat, SetTextHorizontalScale)
GETTER(nativeGetTextHorizontalScale, jfloat, GetTextHorizontalScale)
SETTER(nativeSetFont, jlong, SetFont)
SETTER(nativeSetFontFamilyType, jint, SetFontFamilyType)
GETTER(nativeGetFontFamilyType, jint, GetFontFamilyType)
SETTER(nativeSetFontFeatures, jstring, SetFontFeatures)
GETTER(nativeGetFontFeatures, jstring, GetFontFeatures)
// Despite its name, passes the font variations to their listener, even if they have not changed.
CALL(void, nativeCheckFontVariationsChanged, CheckFontVariationsChanged)
SETTER(nativeSetFallbackFontMetricsEnabled, jboolean, SetFallbackFontMetricsEnabled)
GETTER(nativeIsFallbackFontMetricsEnabled, jboolean, IsFallbackFontMetricsEnabled)
CALL(void, nativeUpdatePaint, UpdatePaint)

// Lines and alignment. ----------------------------------------------------------------------------

NATIVE(void, nativeSetMultipleLine, jlong handle, jboolean multiple) {
    if (UIText* text = SELF(handle)) {
        // Also replaces the conversion, which says how the text is shown. So a password, which was
        // shown as dots, becomes readable.
        text->SetMultipleLine(multiple, /*updateConversion=*/true);
    }
}

GETTER(nativeIsMultipleLine, jboolean, IsMultipleLine)
CALL(jboolean, nativeSetTextAlignment, SetTextAlignment, jint)
GETTER(nativeGetTextAlignment, jint, GetTextAlignment)
CALL(void, nativeSetLineSpacing, SetLineSpacing, jfloat, jfloat)
GETTER(nativeGetLineSpacingExtra, jfloat, GetLineSpacingExtra)
GETTER(nativeGetLineSpacingMultiplier, jfloat, GetLineSpacingMultiplier)
SETTER(nativeSetLineHeight, jint, SetLineHeight)
GETTER(nativeGetLineHeight, jint, GetLineHeight)
GETTER(nativeGetLineCount, jint, GetLineCount)
CALL(jint, nativeGetLineBaseLine, GetBaseLine, jint)

NATIVE(void, nativeGetBoundingRect, jlong handle, jint line, jintArray rect) {
    UIText* text = SELF(handle);
    if (text == nullptr || !HasElements(env, rect, 4)) {
        return;
    }
    Rect bounds;
    text->GetBoundingRect(line, bounds);
    const jint edges[] = {TruncToInt(bounds.x), TruncToInt(bounds.y),
                          TruncToInt(bounds.x + bounds.width),
                          TruncToInt(bounds.y + bounds.height)};
    WriteArray(env, rect, edges, std::size(edges));
}

CALL(jint, nativeGetOffsetByCoordinates, GetOffsetByCoordinates, jfloat, jfloat)
SETTER(nativeSetJustifyStrategy, jint, SetJustifyStrategy)
GETTER(nativeGetJustifyStrategy, jint, GetJustifyStrategy)
SETTER(nativeSetHyphenationStrategy, jint, SetHyphenationStrategy)
GETTER(nativeGetHyphenationType, jint, GetHyphenationStrategy)
SETTER(nativeSetLineBreakStrategy, jint, SetLineBreakStrategy)
GETTER(nativeGetLineBreakStrategy, jint, GetLineBreakStrategy)
SETTER(nativeSetTextDirectionStrategy, jint, SetTextDirectionStrategy)
GETTER(nativeGetTextDirectionStrategy, jint, GetTextDirectionStrategy)

// Limits. -----------------------------------------------------------------------------------------

SETTER(nativeSetTextWidth, jint, SetTextWidth)
SETTER(nativeSetMinTextWidth, jint, SetMinTextWidth)
GETTER(nativeGetMinTextWidth, jint, GetMinTextWidth)
SETTER(nativeSetMaxTextWidth, jint, SetMaxTextWidth)
GETTER(nativeGetMaxTextWidth, jint, GetMaxTextWidth)
SETTER(nativeSetTextWidthInEms, jint, SetTextWidthInEms)
SETTER(nativeSetMinWidthInEms, jint, SetMinWidthInEms)
GETTER(nativeGetMinWidthInEms, jint, GetMinWidthInEms)
SETTER(nativeSetMaxWidthInEms, jint, SetMaxWidthInEms)
GETTER(nativeGetMaxWidthInEms, jint, GetMaxWidthInEms)
SETTER(nativeSetTextHeight, jint, SetTextHeight)
SETTER(nativeSetMinTextHeight, jint, SetMinTextHeight)
GETTER(nativeGetMinTextHeight, jint, GetMinTextHeight)
SETTER(nativeSetMaxTextHeight, jint, SetMaxTextHeight)
GETTER(nativeGetMaxTextHeight, jint, GetMaxTextHeight)
SETTER(nativeSetLines, jint, SetLines)
SETTER(nativeSetMinTextLines, jint, SetMinTextLines)
GETTER(nativeGetMinTextLines, jint, GetMinLines)
SETTER(nativeSetMaxLines, jint, SetMaxLines)
GETTER(nativeGetMaxLines, jint, GetMaxLines)

// Text that does not fit: ellipsis, marquee and scrolling. ----------------------------------------

SETTER(nativeSetEllipsize, jint, SetEllipsize)

/// Unlike a GETTER of this file, logs a warning for handle 0.
NATIVE(jint, nativeGetEllipsize, jlong handle) {
    const UIText* text = SELF(handle);
    if (text == nullptr) {
        LogWarn("view not found");
        return 0;
    }
    return text->GetEllipsize();
}

CALL(void, nativeStartAutoScroll, StartAutoScroll)
CALL(void, nativeStopAutoScroll, StopAutoScroll)
SETTER(nativeSetAutoScrollCount, jint, SetAutoScrollCount)
GETTER(nativeGetAutoScrollCount, jint, GetAutoScrollCount)
SETTER(nativeSetAutoScrollDuration, jlong, SetAutoScrollDuration)
GETTER(nativeGetAutoScrollDuration, jlong, GetAutoScrollDuration)
SETTER(nativeSetFadeEffectBoundaryWidth, jint, SetFadeEffectBoundaryWidth)
GETTER(nativeGetFadeEffectBoundaryWidth, jint, GetFadeEffectBoundaryWidth)
SETTER(nativeSetScrollable, jboolean, SetScrollable)
GETTER(nativeIsScrollable, jboolean, IsScrollable)
SETTER(nativeOnWindowFocusChanged, jboolean, OnWindowFocusChanged)

// Automatic font size. ----------------------------------------------------------------------------

CALL(void, nativeSetAutoFontSize, SetAutoFontSize, jboolean, jboolean)
GETTER(nativeGetAutoFontSize, jboolean, IsAutoFontSize)
SETTER(nativeSetAutoFontWrapFirst, jboolean, SetAutoFontWrapFirst)
CALL(void, nativeSetAutoFontSizeConfiguration, SetAutoFontSizeConfiguration, jint, jint, jint)
GETTER(nativeGetMinAutoFontSize, jint, GetMinAutoFontSize)
GETTER(nativeGetMaxAutoFontSize, jint, GetMaxAutoFontSize)
GETTER(nativeGetAutoFontSizeStep, jint, GetAutoFontSizeStep)

NATIVE(void, nativeSetAutoFontSizePreSet, jlong handle, jintArray sizes) {
    UIText* text = SELF(handle);
    if (text == nullptr || sizes == nullptr) {
        return;
    }
    std::vector<jint> validSizes = ReadArray(env, sizes);
    std::erase_if(validSizes, [](jint size) { return size < 0; });
    text->SetAutoFontSizePreSet({validSizes.begin(), validSizes.end()});
}

NATIVE(jintArray, nativeGetAutoFontSizeRule, jlong handle) {
    const UIText* text = SELF(handle);
    if (text == nullptr) {
        return nullptr;
    }
    const std::vector<uint32_t> sizes = text->GetAutoFontSizeRule();
    return NewArray<jint>(env, std::vector<jint>(sizes.begin(), sizes.end()),
                          "Fail to new int array of java UIText");
}

GETTER(nativeGetAutoFontSizeRuleSize, jint, GetAutoFontSizeRuleSize)

// The elements around the text, and paddings. -----------------------------------------------------

NATIVE(void, nativeSetAroundElements, jlong handle, jlongArray elements) {
    SetFourElements(env, handle, elements, &UIText::SetAroundElements);
}

NATIVE(void, nativeSetAroundElementsRelative, jlong handle, jlongArray elements) {
    SetFourElements(env, handle, elements, &UIText::SetAroundElementsRelative);
}

SETTER(nativeSetAroundElementsPadding, jint, SetAroundElementsPadding)
GETTER(nativeGetAroundElementsPadding, jint, GetAroundElementsPadding)
SETTER(nativeSetAroundElementsTintList, jlong, SetAroundElementsTintList)
SETTER(nativeRefreshElement, jlong, RefreshElement)
CALL(void, nativeRefreshElementState, RefreshElementState)
GETTER(nativeGetCombinedPaddingLeft, jint, GetCombinedPaddingLeft)
GETTER(nativeGetCombinedPaddingTop, jint, GetCombinedPaddingTop)
GETTER(nativeGetCombinedPaddingRight, jint, GetCombinedPaddingRight)
GETTER(nativeGetCombinedPaddingBottom, jint, GetCombinedPaddingBottom)
GETTER(nativeGetCombinedPaddingStart, jint, GetCombinedPaddingStart)
GETTER(nativeGetCombinedPaddingEnd, jint, GetCombinedPaddingEnd)
GETTER(nativeGetTextToTopSpace, jint, GetTextToTopSpace)
GETTER(nativeGetTextToBottomSpace, jint, GetTextToBottomSpace)
SETTER(nativeSetPaddingForText, jboolean, SetPaddingForText)
GETTER(nativeGetPaddingForText, jboolean, IsFontPaddingIncluded)
SETTER(nativeSetFirstBaselineToTopHeight, jint, SetFirstBaselineToTopHeight)
GETTER(nativeGetFirstBaselineToTopHeight, jint, GetFirstBaselineToTopHeight)
SETTER(nativeSetLastBaselineToBottomHeight, jint, SetLastBaselineToBottomHeight)
GETTER(nativeGetLastBaselineToBottomHeight, jint, GetLastBaselineToBottomHeight)

// Filters. ----------------------------------------------------------------------------------------

SETTER(nativeAddCharInputFilter, jlong, AddInputFilter)
SETTER(nativeAddUpperCaseInputFilter, jlong, AddInputFilter)

/// Apart from adding the filter, sets its length as the limit up to which Append and Insert add
/// text.
NATIVE(void, nativeAddLengthInputFilter, jlong handle, jlong filter) {
    UIText* text = SELF(handle);
    auto* length = FromHandle<LengthFilter>(filter);
    if (text != nullptr && length != nullptr) {
        text->SetMaxCharacters(length->GetMaxLength());
        text->AddInputFilter(length);
    }
}

CALL(void, nativeClearInputFilters, ClearInputFilters)

// Editing. ----------------------------------------------------------------------------------------

NATIVE(void, nativeSetEditable, jlong handle, jboolean editable, jlong helper) {
    if (UIText* text = SELF(handle)) {
        text->SetEditor(FromHandle<UITextFieldHelper>(helper));
        text->SetEditable(editable);
    }
}

GETTER(nativeIsEditable, jboolean, IsEditable)

NATIVE(jstring, nativeGetEditableText, jlong handle) {
    const UIText* text = SELF(handle);
    return text != nullptr && text->IsEditable() ? U16StringToJString(env, text->GetEditableText())
                                                 : nullptr;
}

SETTER(nativeAppend, jstring, Append)

NATIVE(void, nativeInsertText, jlong handle, jstring inserted, jint position) {
    if (UIText* text = SELF(handle)) {
        text->Insert(JStringToU16String(env, inserted), ToPosition(position));
    }
}

NATIVE(void, nativeDeleteText, jlong handle, jint count, jboolean backward, jint position) {
    if (UIText* text = SELF(handle)) {
        text->Delete(count, backward, ToPosition(position));
    }
}

CALL(void, nativeSetTextInputType, SetTextInputType, jint, jboolean)
GETTER(nativeGetTextInputType, jint, GetTextInputType)
// Returns whether Enter does something else than to break the line.
GETTER(nativeCanReplaceOnEnter, jboolean, CanReplaceOnEnter)
CALL(jboolean, nativeOnTextMenuItemClick, OnTextMenuItemClick, jint)
CALL(void, nativeLockEditingState, LockEditingState)
CALL(void, nativeUnlockEditingState, UnlockEditingState)
CALL(void, nativeClearComposingText, ClearComposingText)
GETTER(nativeIsInputMethodActive, jboolean, IsInputMethodActive)
CALL(jboolean, nativeRequestInputMethodShowKeyboard, RequestInputMethodShowKeyboard)

// Cursor and selection. ---------------------------------------------------------------------------

SETTER(nativeSetCursorVisible, jboolean, SetCursorVisible)
GETTER(nativeIsCursorVisible, jboolean, IsCursorVisible)
SETTER(nativeSetTextCursorElement, jlong, SetTextCursorElement)
SETTER(nativeSetAutoCursorAdjustmentEnabled, jboolean, SetAutoCursorAdjustmentEnabled)
CALL(jboolean, nativeAdjustCursorPosition, AdjustCursorPosition)
CALL(jboolean, nativeMoveToPosition, MoveToPosition, jint)
SETTER(nativeSetTextSelectable, jboolean, SetTextSelectable)
GETTER(nativeIsTextSelectable, jboolean, IsTextSelectable)
SETTER(nativeSetAutoSelectEnabled, jboolean, SetAutoSelectEnabled)
GETTER(nativeIsAutoSelectEnabled, jboolean, IsAutoSelectEnabled)

NATIVE(jboolean, nativeSetSelection, jlong handle, jint start, jint end) {
    UIText* text = SELF(handle);
    return text != nullptr && text->SetSelectText(start, end, text->GetSelectionColor());
}

GETTER(nativeGetSelectionStart, jint, GetSelectionStart)
GETTER(nativeGetSelectionEnd, jint, GetSelectionEnd)
GETTER(nativeIsTextSelected, jboolean, IsTextSelected)
GETTER(nativeIsFocusedByTouch, jboolean, IsFocusedByTouch)
// Until the next tap, a long press does not bring up the keyboard.
CALL(void, nativeIgnoreLongPressUpEvent, IgnoreLongPressUpEvent)

// The bubbles of the cursor and of the two ends of a selection. -----------------------------------

SETTER(nativeSetCursorBubbleElement, jlong, SetTextCursorBubbleElement)
GETTER(nativeGetTextBubbleElement, jlong, GetTextCursorBubbleElement)
CALL(void, nativeSetBubbleSize, SetBubbleSize, jint, jint)
GETTER(nativeGetBubbleWidth, jint, GetBubbleWidth)
GETTER(nativeGetBubbleHeight, jint, GetBubbleHeight)
SETTER(nativeSetSelectionLeftBubbleElement, jlong, SetSelectionLeftBubbleElement)
GETTER(nativeGetLeftBubbleElement, jlong, GetSelectionLeftBubbleElement)
CALL(void, nativeSetLeftBubbleSize, SetLeftBubbleSize, jint, jint)
GETTER(nativeGetSelectionLeftBubbleWidth, jint, GetSelectionLeftBubbleWidth)
GETTER(nativeGetSelectionLeftBubbleHeight, jint, GetSelectionLeftBubbleHeight)
SETTER(nativeSetSelectionRightBubbleElement, jlong, SetSelectionRightBubbleElement)
GETTER(nativeGetRightBubbleElement, jlong, GetSelectionRightBubbleElement)
CALL(void, nativeSetRightBubbleSize, SetRightBubbleSize, jint, jint)
GETTER(nativeGetSelectionRightBubbleWidth, jint, GetSelectionRightBubbleWidth)
GETTER(nativeGetSelectionRightBubbleHeight, jint, GetSelectionRightBubbleHeight)

// Listeners. --------------------------------------------------------------------------------------

NATIVE(void, nativeSetTextObserversHandler, jlong handle, jobject listener) {
    UIText* text = SELF(handle);
    if (text == nullptr) {
        return;
    }
    if (listener == nullptr) {
        text->ClearTextObservers();
        return;
    }
    const JniCallbackInterface hostListener(env, handle, hostSelf, TEXT_OBSERVERS);
    const UIText::TextObserver observer{
        hostListener.Method("onTextChanged", "(Ljava/lang/String;III)V")};
    text->AddTextObserver(std::make_shared<UIText::TextObserver>(observer));
}

/// Ignores a null listener: the functions that an earlier call has set read the host's field each
/// time, and do nothing while it is null.
NATIVE(void, nativeSetOnEditingFunctionCallback, jlong handle, jobject listener) {
    UIText* text = SELF(handle);
    if (text == nullptr || listener == nullptr) {
        return;
    }
    const JniCallbackInterface hostListener(env, handle, hostSelf, EDITING_LISTENER);
    // While the host has no listener, the text copies and cuts nothing: nobody would store it.
    text->SetOnCopyFunctionCallback(hostListener.Method("onCopy", TAKES_STRING),
                                    hostListener.MakeListenerCheck());
    text->SetOnPasteFunctionCallback(hostListener.Method("onPaste", "()V"));
    text->SetOnEditStartCallback(hostListener.Method("onEditStart", "()V"));
    text->SetOnEditEndCallback(hostListener.Method("onEditEnd", "()V"));
}

/// Ignores a null listener, like nativeSetOnEditingFunctionCallback.
NATIVE(void, nativeSetFontVariationsChangeCallback, jlong handle, jobject listener) {
    UIText* text = SELF(handle);
    if (text == nullptr || listener == nullptr) {
        return;
    }
    const JniCallbackInterface hostListener(env, handle, hostSelf, VARIATIONS_LISTENER);
    text->SetFontVariationFunctionCallback(
        hostListener.Method("onFontVariationsChanged", TAKES_STRING));
}
