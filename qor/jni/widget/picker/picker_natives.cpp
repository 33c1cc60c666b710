#include <string>
#include <vector>

#include "kivo_qor_components_Picker.h"
#include "qor/jni/widget/picker/picker_hooks.h"
#include "qor/text/ui_text_layer.h"
#include "qor/widget/picker/ui_picker.h"
#include "qorcoreui_adapter/jni/native.h"

namespace KIVO::QOR {

namespace {

constexpr Receiver<UIPicker> SELF;
constexpr ListenerField FORMATTER{"mFormatter", "Lkivo/qor/components/Picker$Formatter;"};
constexpr ListenerField ELEMENT_FORMATTER{"mElementFormatter",
                                          "Lkivo/qor/components/Picker$ElementFormatter;"};
constexpr ListenerField VALUE_LISTENER{"mValueChangedListener",
                                       "Lkivo/qor/components/Picker$ValueChangedListener;"};
constexpr ListenerField SCROLL_LISTENER{"mScrolledListener",
                                        "Lkivo/qor/components/Picker$ScrolledListener;"};
/// All pickers share this listener, which is in a static field.
constexpr ListenerField SOUND_LISTENER{"ON_PLAY_SOUND_LISTENER",
                                       "Lkivo/qor/components/Picker$OnPlaySoundListener;",
                                       JniCallbackBase::STATIC_FIELD};

/// Returns whether the class of `picker` formats its numbers itself. By default they are digits.
bool OverridesFormatNumber(JNIEnv* env, jobject picker) {
    const auto find = [&](jclass type) {
        return FindMethod(env, type, "formatNumber", "(I)Ljava/lang/String;");
    };
    return find(env->GetObjectClass(picker)) != find(env->FindClass("kivo/qor/components/Picker"));
}

}  // namespace

#define NATIVE_CLASS kivo_qor_components_Picker

NATIVE(jlong, nativeGetPickerHandle) {
    auto* picker = new UIPicker();
    if (OverridesFormatNumber(env, hostSelf)) {
        picker->SetFormatter(MakeTextHook(env, ToHandle(picker), hostSelf, "formatNumber"));
    }
    return ToHandle(picker);
}

SETTER(nativeSetValue, jint, SetValue)
GETTER(nativeGetValue, jint, GetValue)
// Sets the value to which the wheel is still turning.
CALL(void, nativeTakeComingValue, CommitTargetValue)
SETTER(nativeSetMaxValue, jint, SetMaxValue)
GETTER(nativeGetMaxValue, jint, GetMaxValue)
SETTER(nativeSetMinValue, jint, SetMinValue)
GETTER(nativeGetMinValue, jint, GetMinValue)
CALL(jboolean, nativeSetWheelModeEnabled, SetWrapSelectorWheel, jboolean)
GETTER(nativeIsWheelModeEnabled, jboolean, GetWrapSelectorWheel)

SETTER(nativeSetSelectorItemNum, jint, SetSelectorWheelItemNum)
GETTER(nativeGetSelectorItemNum, jint, GetSelectorWheelItemNum)
SETTER(nativeSetNormalTextSize, jint, SetNormalTextSize)
GETTER(nativeGetNormalTextSize, jint, GetNormalTextSize)
SETTER(nativeSetSelectedTextSize, jint, SetSelectedTextSize)
GETTER(nativeGetSelectedTextSize, jint, GetSelectedTextSize)
CALL(void, nativeSetTextSize, SetTextSize, jint, jint)
SETTER(nativeSetNormalTextColor, jint, SetNormalTextColor)
GETTER(nativeGetNormalTextColor, jint, GetNormalTextColor)
SETTER(nativeSetSelectedTextColor, jint, SetSelectedTextColor)
GETTER(nativeGetSelectedTextColor, jint, GetSelectedTextColor)
CALL(void, nativeSetTextColor, SetTextColor, jint, jint)
SETTER(nativeSetNormalTextFont, jlong, SetNormalTextFont)
SETTER(nativeSetSelectedTextFont, jlong, SetSelectedTextFont)
SETTER(nativeSetSelectedNormalTextMarginRatio, jfloat, SetSelectedNormalTextMarginRatio)
GETTER(nativeGetSelectedNormalTextMarginRatio, jfloat, GetSelectedNormalTextMarginRatio)
SETTER(nativeSetShaderColor, jint, SetShaderColor)
GETTER(nativeGetShaderColor, jint, GetShaderColor)
CALL(void, nativeSetDisplayedLinesElements, SetDisplayedLinesElements, jlong, jlong)
SETTER(nativeSetSelectedTextBackground, jlong, SetSelectedTextBackground)
SETTER(nativeSetCompoundElementsPadding, jint, SetCompoundElementsPadding)
GETTER(nativeGetCompoundElementsPadding, jint, GetCompoundElementsPadding)

NATIVE(void, nativeSetDisplayedData, jlong handle, jobjectArray texts) {
    UIPicker* picker = SELF(handle);
    if (picker == nullptr) {
        return;
    }
    std::vector<std::u16string> values;
    const jsize count = texts != nullptr ? env->GetArrayLength(texts) : 0;
    for (jsize i = 0; i < count; ++i) {
        const auto text = static_cast<jstring>(env->GetObjectArrayElement(texts, i));
        values.push_back(JStringToU16String(env, text));
        env->DeleteLocalRef(text);
    }
    picker->SetDisplayedValues(values);
}

NATIVE(jobjectArray, nativeGetDisplayedData, jlong handle) {
    const UIPicker* picker = SELF(handle);
    if (picker == nullptr || picker->GetDisplayedValues().empty()) {
        return nullptr;
    }
    const std::vector<std::u16string>& values = picker->GetDisplayedValues();
    const auto count = static_cast<jsize>(values.size());
    const jobjectArray texts =
        env->NewObjectArray(count, env->FindClass("java/lang/String"), nullptr);
    for (jsize i = 0; texts != nullptr && i < count; ++i) {
        const jstring text = U16StringToJString(env, values[i]);
        if (text == nullptr) {
            return nullptr;
        }
        env->SetObjectArrayElement(texts, i, text);
        env->DeleteLocalRef(text);
    }
    return texts;
}

NATIVE(void, nativeSetFormatter, jlong handle, jobject formatter) {
    if (UIPicker* picker = SELF(handle)) {
        picker->SetFormatter(formatter != nullptr
                                 ? MakeTextHook(env, handle, hostSelf, FORMATTER, "format")
                                 : nullptr);
    }
}

NATIVE(void, nativeSetElementsFormatter, jlong handle, jobject formatter) {
    const auto hook = [&](const char* method) {
        return formatter != nullptr
                   ? MakeElementHook(env, handle, hostSelf, ELEMENT_FORMATTER, method)
                   : nullptr;
    };
    if (UIPicker* picker = SELF(handle)) {
        picker->SetElementsFormatter(hook("leftElement"), hook("rightElement"));
    }
}

NATIVE(void, nativeSetOnValueChangedListener, jlong handle, jobject listener) {
    if (UIPicker* picker = SELF(handle)) {
        const JniCallbackInterface hostListener(env, handle, hostSelf, VALUE_LISTENER,
                                                listener != nullptr);
        picker->onValueChanged_ =
            hostListener.Method("onValueChanged", "(Lkivo/qor/components/Picker;II)V");
    }
}

NATIVE(void, nativeSetOnScrollListener, jlong handle, jobject listener) {
    if (UIPicker* picker = SELF(handle)) {
        const JniCallbackInterface hostListener(env, handle, hostSelf, SCROLL_LISTENER,
                                                listener != nullptr);
        picker->onScrollStateChanged_ =
            hostListener.Method("onScrollStateUpdated", "(Lkivo/qor/components/Picker;I)V");
    }
}

NATIVE(void, nativeSetOnPlaySoundCallback, jlong handle) {
    if (UIPicker* picker = SELF(handle)) {
        const JniCallbackInterface hostListener(env, handle, hostSelf, SOUND_LISTENER);
        // The engine's callback has no arguments, but the listener takes the picker.
        picker->SetOnPlaySoundCallback(
            hostListener.Method("onPlaySound", "(Lkivo/qor/components/Picker;)V")
                .GetCallbackWithThis());
    }
}

}  // namespace KIVO::QOR
