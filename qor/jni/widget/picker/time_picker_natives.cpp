#include "kivo_qor_components_Picker.h"
#include "kivo_qor_components_TimePicker.h"
#include "qor/jni/callback/jni_callback.h"
#include "qor/jni/widget/picker/picker_hooks.h"
#include "qor/widget/picker/ui_time_picker.h"
#include "qorcoreui_adapter/host/jni_arrays.h"
#include "qorcoreui_adapter/jni/native.h"

using namespace KIVO::QOR;

namespace {

constexpr Receiver<UITimePicker> SELF;
constexpr ListenerField CHANGED_LISTENER{"mTimeChangedListener",
                                         "Lkivo/qor/components/TimePicker$TimeChangedListener;"};
/// All time pickers share this listener, so its method takes the picker as an argument.
constexpr ListenerField SOUND_LISTENER{"ON_PLAY_SOUND_LISTENER",
                                       "Lkivo/qor/components/TimePicker$OnPlaySoundListener;",
                                       JniCallbackBase::STATIC_FIELD};
constexpr size_t RANGE_SIZE = 6;  // hour, minute and second of the start, and of the end

/// Lets the user turn the wheel, or fixes it. Unlike a disabled wheel, a fixed one keeps its text
/// colours. IsEnabled returns false for both.
void EnableWheel(jlong handle, UITimePicker::WheelIndex wheel, bool enabled) {
    if (const UITimePicker* picker = SELF(handle)) {
        picker->GetPicker(wheel).SetFixed(!enabled);
    }
}

void ShowWheel(jlong handle, UITimePicker::WheelIndex wheel, bool shown) {
    if (const UITimePicker* picker = SELF(handle)) {
        picker->GetPicker(wheel).SetVisibility(shown ? UIComponent::VISIBLE : UIComponent::HIDDEN);
    }
}

bool CheckWheel(jlong handle, UITimePicker::WheelIndex wheel, bool (UIComponent::*check)() const) {
    const UITimePicker* picker = SELF(handle);
    return picker != nullptr && (picker->GetPicker(wheel).*check)();
}

}  // namespace

#define NATIVE_CLASS kivo_qor_components_TimePicker

NATIVE(jlong, nativeGetTimePickerHandle) {
    auto* picker = new UITimePicker();
    picker->numberFormatter_ = MakeTextHook(env, ToHandle(picker), hostSelf, "formatNumber");
    return ToHandle(picker);
}

// Sets the values to which the wheels are still turning.
CALL(void, nativeCommitTargetValues, CommitTargetValues)
SETTER(nativeSetTimePickerHour, jint, SetHour)
GETTER(nativeGetTimePickerHour, jint, GetHour)
SETTER(nativeSetTimePickerMinute, jint, SetMinute)
GETTER(nativeGetTimePickerMinute, jint, GetMinute)
SETTER(nativeSetTimePickerSecond, jint, SetSecond)
GETTER(nativeGetTimePickerSecond, jint, GetSecond)
SETTER(nativeSetTimePicker24Hour, jboolean, Set24Hour)
GETTER(nativeIsTimePicker24Hour, jboolean, Is24Hour)
SETTER(nativeSetTimePickerAmPmOrder, jint, SetAmPmOrder)
GETTER(nativeGetTimePickerAmPmOrder, jint, GetAmPmOrder)
CALL(void, nativeSetTimePickerAmPmStrings, SetAmPmStrings, jstring, jstring)
SETTER(nativeSetTimePickerAmString, jstring, SetAmString)
SETTER(nativeSetTimePickerPmString, jstring, SetPmString)

SETTER(nativeSetTimePickerNormalTextSize, jint, SetNormalTextSize)
GETTER(nativeGetTimePickerNormalTextSize, jint, GetNormalTextSize)
SETTER(nativeSetTimePickerSelectedTextSize, jint, SetSelectedTextSize)
GETTER(nativeGetTimePickerSelectedTextSize, jint, GetSelectedTextSize)
SETTER(nativeSetTimePickerNormalTextColor, jint, SetNormalTextColor)
GETTER(nativeGetTimePickerNormalTextColor, jint, GetNormalTextColor)
SETTER(nativeSetTimePickerSelectedTextColor, jint, SetSelectedTextColor)
GETTER(nativeGetTimePickerSelectedTextColor, jint, GetSelectedTextColor)
SETTER(nativeSetTimePickerOperatedTextColor, jint, SetOperatedTextColor)
GETTER(nativeGetTimePickerOperatedTextColor, jint, GetOperatedTextColor)
SETTER(nativeSetTimePickerShaderColor, jint, SetShaderColor)
GETTER(nativeGetTimePickerShaderColor, jint, GetShaderColor)
SETTER(nativeSetTimePickerNormalTextFont, jlong, SetNormalTextFont)
SETTER(nativeSetTimePickerSelectedTextFont, jlong, SetSelectedTextFont)
SETTER(nativeSetSelectedTextBackground, jlong, SetSelectedTextBackground)
SETTER(nativeSetOperatedTextBackground, jlong, SetOperatedTextBackground)
SETTER(nativeSetTimePickerSelectedNormalTextMarginRatio, jfloat, SetSelectedNormalTextMarginRatio)
GETTER(nativeGetTimePickerSelectedNormalTextMarginRatio, jfloat, GetSelectedNormalTextMarginRatio)
SETTER(nativeSetTimePickerSelectorItemNum, jint, SetSelectorWheelItemNum)
GETTER(nativeGetTimePickerSelectorItemNum, jint, GetSelectorWheelItemNum)
CALL(void, nativeSetTimePickerDisplayedLinesElements, SetDisplayedLinesElements, jlong, jlong)
CALL(jboolean, nativeSetWheelModeEnabled, SetWrapSelectorWheel, jboolean)
GETTER(nativeIsWheelModeEnabled, jboolean, GetWrapSelectorWheel)

NATIVE(void, nativeTimePickerEnableHour, jlong handle, jboolean enabled) {
    EnableWheel(handle, UITimePicker::HOUR, enabled);
}

NATIVE(jboolean, nativeIsTimePickerHourEnabled, jlong handle) {
    return CheckWheel(handle, UITimePicker::HOUR, &UIComponent::IsEnabled);
}

NATIVE(void, nativeTimePickerShowHour, jlong handle, jboolean shown) {
    ShowWheel(handle, UITimePicker::HOUR, shown);
}

NATIVE(jboolean, nativeIsTimePickerHourShown, jlong handle) {
    return CheckWheel(handle, UITimePicker::HOUR, &UIComponent::IsShown);
}

NATIVE(void, nativeTimePickerEnableMinute, jlong handle, jboolean enabled) {
    EnableWheel(handle, UITimePicker::MINUTE, enabled);
}

NATIVE(jboolean, nativeIsTimePickerMinuteEnabled, jlong handle) {
    return CheckWheel(handle, UITimePicker::MINUTE, &UIComponent::IsEnabled);
}

NATIVE(void, nativeTimePickerShowMinute, jlong handle, jboolean shown) {
    ShowWheel(handle, UITimePicker::MINUTE, shown);
}

NATIVE(jboolean, nativeIsTimePickerMinuteShown, jlong handle) {
    return CheckWheel(handle, UITimePicker::MINUTE, &UIComponent::IsShown);
}

NATIVE(void, nativeTimePickerEnableSecond, jlong handle, jboolean enabled) {
    EnableWheel(handle, UITimePicker::SECOND, enabled);
}

NATIVE(jboolean, nativeIsTimePickerSecondEnabled, jlong handle) {
    return CheckWheel(handle, UITimePicker::SECOND, &UIComponent::IsEnabled);
}

NATIVE(void, nativeTimePickerShowSecond, jlong handle, jboolean shown) {
    ShowWheel(handle, UITimePicker::SECOND, shown);
}

NATIVE(jboolean, nativeIsTimePickerSecondShown, jlong handle) {
    return CheckWheel(handle, UITimePicker::SECOND, &UIComponent::IsShown);
}

NATIVE(void, nativeSetTimePickerRange, jlong handle, jintArray range) {
    UITimePicker* picker = SELF(handle);
    jint values[RANGE_SIZE];
    if (picker != nullptr && ReadFirstElements(env, range, values)) {
        picker->SetRange({values[0], values[1], values[2], values[3], values[4], values[5]});
    }
}

NATIVE(void, nativeGetTimePickerRange, jlong handle, jintArray out) {
    if (const UITimePicker* picker = SELF(handle)) {
        const UITimePicker::Ranges& range = picker->GetRange();
        const jint values[] = {range.startHour, range.startMinute, range.startSecond,
                               range.endHour,   range.endMinute,   range.endSecond};
        WriteArray(env, out, values, RANGE_SIZE);
    }
}

NATIVE(jobjectArray, nativeGetTimePickerAmPmStrings, jlong handle) {
    const UITimePicker* picker = SELF(handle);
    if (picker == nullptr) {
        return nullptr;
    }
    const jobjectArray texts =
        env->NewObjectArray(2, env->FindClass("java/lang/String"), /*initialElement=*/nullptr);
    if (texts != nullptr) {
        env->SetObjectArrayElement(texts, 0, U16StringToJString(env, picker->GetAmString()));
        env->SetObjectArrayElement(texts, 1, U16StringToJString(env, picker->GetPmString()));
    }
    return texts;
}

NATIVE(void, nativeSetTimePickerOnTimeChangedCallback, jlong handle, jobject listener) {
    if (UITimePicker* picker = SELF(handle)) {
        const JniCallbackInterface hostListener(env, handle, hostSelf, CHANGED_LISTENER,
                                                listener != nullptr);
        picker->onTimeChanged_ =
            hostListener.Method("onTimeChanged", "(Lkivo/qor/components/TimePicker;III)V");
    }
}

NATIVE(void, nativeSetOnPlaySoundCallback, jlong handle) {
    if (UITimePicker* picker = SELF(handle)) {
        const JniCallbackInterface hostListener(env, handle, hostSelf, SOUND_LISTENER);
        picker->SetOnPlaySoundCallback(
            hostListener.Method("onPlaySound", "(Lkivo/qor/components/TimePicker;)V")
                .GetCallbackWithThis());
    }
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_components_Picker

// The host declares this native in its class Picker, but passes the handle of a time picker.
CALL(void, nativeSetTimePickerDisplayedLinesElements, SetDisplayedLinesElements, jlong, jlong)
