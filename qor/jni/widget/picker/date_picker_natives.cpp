/*
 * Connects the host's date picker to a UIDatePicker. Most natives pass one property to the engine
 * object behind the handle. The year, month and day wheels are fixed or freed by first asking the
 * picker where that wheel stands. In the other direction, the host supplies number and month texts
 * through its own methods, and date changes and sounds reach it through listeners held in fields.
 */
#include "kivo_qor_components_DatePicker.h"
#include "qor/jni/callback/jni_callback.h"
#include "qor/jni/widget/picker/picker_hooks.h"
#include "qor/widget/picker/ui_date_picker.h"
#include "qorcoreui_adapter/jni/native.h"

using namespace KIVO::QOR;

namespace {

constexpr Receiver<UIDatePicker> SELF;
// The engine side refers to the listener by the name and type of its field, so both strings must
// match the declaration in the host class exactly.
constexpr ListenerField CHANGED_LISTENER{"mValueChangedListener",
                                         "Lkivo/qor/components/DatePicker$ValueChangedListener;"};
/// All date pickers share this listener.
constexpr ListenerField SOUND_LISTENER{"ON_PLAY_SOUND_LISTENER",
                                       "Lkivo/qor/components/DatePicker$OnPlaySoundListener;",
                                       JniCallbackBase::STATIC_FIELD};

/// A getter for the position of the year, month or day wheel, which depends on the date order.
using PositionGetter = int (UIDatePicker::*)() const;

// The engine fixes wheels by position, so the position is asked for at the time of the call. If
// `getPosition` returns 2 for the year wheel, the picker receives SetPickerFixed(fixed, 2).
void SetFixed(jlong handle, PositionGetter getPosition, bool fixed) {
    if (UIDatePicker* picker = SELF(handle)) {
        picker->SetPickerFixed(fixed, (picker->*getPosition)());
    }
}

bool IsFixed(jlong handle, PositionGetter getPosition) {
    const UIDatePicker* picker = SELF(handle);
    // The null test comes first because the position getter is called on the picker itself.
    // Without a picker the answer is false.
    return picker != nullptr && picker->IsPickerFixed((picker->*getPosition)());
}

}  // namespace

#define NATIVE_CLASS kivo_qor_components_DatePicker

NATIVE(jlong, nativeGetDatePickerHandle) {
    // The picker is created without a reference to the host object, so the natives below that set
    // up callbacks each pass `hostSelf` themselves.
    return ToHandle(new UIDatePicker());
}

// Sets the values to which the wheels are still turning.
CALL(void, nativeCommitTargetValues, CommitTargetValues)
GETTER(nativeGetDatePickerYear, jint, GetYear)
GETTER(nativeGetDatePickerMonth, jint, GetMonth)
GETTER(nativeGetDatePickerDayOfMonth, jint, GetDayOfMonth)
CALL(void, nativeDatePickerUpdateDate, UpdateDate, jint, jint, jint)
SETTER(nativeSetDatePickerMinDate, jlong, SetMinDate)
GETTER(nativeGetDatePickerMinDate, jlong, GetMinDate)
SETTER(nativeSetDatePickerMaxDate, jlong, SetMaxDate)
GETTER(nativeGetDatePickerMaxDate, jlong, GetMaxDate)
SETTER(nativeSetDatePickerDateOrder, jint, SetDateOrder)
GETTER(nativeGetDatePickerDateOrder, jint, GetDateOrder)

SETTER(nativeSetDatePickerTextSize, jint, SetTextSize)
GETTER(nativeGetDatePickerTextSize, jint, GetTextSize)
SETTER(nativeSetDatePickerNormalTextSize, jint, SetNormalTextSize)
GETTER(nativeGetDatePickerNormalTextSize, jint, GetNormalTextSize)
SETTER(nativeSetDatePickerSelectedTextSize, jint, SetSelectedTextSize)
GETTER(nativeGetDatePickerSelectedTextSize, jint, GetSelectedTextSize)
SETTER(nativeSetDatePickerNormalTextColor, jint, SetNormalTextColor)
GETTER(nativeGetDatePickerNormalTextColor, jint, GetNormalTextColor)
SETTER(nativeSetDatePickerSelectedTextColor, jint, SetSelectedTextColor)
GETTER(nativeGetDatePickerSelectedTextColor, jint, GetSelectedTextColor)
SETTER(nativeSetDatePickerOperatedTextColor, jint, SetOperatedTextColor)
GETTER(nativeGetDatePickerOperatedTextColor, jint, GetOperatedTextColor)
SETTER(nativeSetDatePickerShaderColor, jint, SetShaderColor)
GETTER(nativeGetDatePickerShaderColor, jint, GetShaderColor)
SETTER(nativeSetDatePickerNormalTextFont, jlong, SetNormalTextFont)
SETTER(nativeSetDatePickerSelectedTextFont, jlong, SetSelectedTextFont)
SETTER(nativeSetSelectedTextBackground, jlong, SetSelectedTextBackground)
SETTER(nativeSetOperatedTextBackground, jlong, SetOperatedTextBackground)
SETTER(nativeSetDatePickerSelectedNormalTextMarginRatio, jfloat, SetSelectedNormalTextMarginRatio)
GETTER(nativeGetDatePickerSelectedNormalTextMarginRatio, jfloat, GetSelectedNormalTextMarginRatio)
SETTER(nativeSetDatePickerSelectorItemNum, jint, SetSelectorWheelItemNum)
GETTER(nativeGetDatePickerSelectorItemNum, jint, GetSelectorWheelItemNum)
CALL(void, nativeSetDatePickerDisplayedLinesElements, SetDisplayedLinesElements, jlong, jlong)
CALL(jboolean, nativeSetWheelModeEnabled, SetWrapSelectorWheel, jboolean)
GETTER(nativeIsWheelModeEnabled, jboolean, GetWrapSelectorWheel)

NATIVE(void, nativeSetDatePickerYearFixed, jlong handle, jboolean fixed) {
    SetFixed(handle, &UIDatePicker::GetYearPosition, fixed);
}

NATIVE(jboolean, nativeGetDatePickerYearFixed, jlong handle) {
    return IsFixed(handle, &UIDatePicker::GetYearPosition);
}

NATIVE(void, nativeSetDatePickerMonthFixed, jlong handle, jboolean fixed) {
    SetFixed(handle, &UIDatePicker::GetMonthPosition, fixed);
}

NATIVE(jboolean, nativeGetDatePickerMonthFixed, jlong handle) {
    return IsFixed(handle, &UIDatePicker::GetMonthPosition);
}

NATIVE(void, nativeSetDatePickerDayFixed, jlong handle, jboolean fixed) {
    SetFixed(handle, &UIDatePicker::GetDayPosition, fixed);
}

NATIVE(jboolean, nativeGetDatePickerDayFixed, jlong handle) {
    return IsFixed(handle, &UIDatePicker::GetDayPosition);
}

NATIVE(void, nativeSubscribeFormatters, jlong handle) {
    if (UIDatePicker* picker = SELF(handle)) {
        // These two hooks call methods of the host picker itself, not of a listener. If the host
        // gives no text, the hook falls back to the plain decimal number, so 7 is shown as "7".
        picker->SetNumFormatter(MakeTextHook(env, handle, hostSelf, "formatNumber"));
        picker->SetMonthFormatter(MakeTextHook(env, handle, hostSelf, "formatMonth"));
    }
}

NATIVE(void, nativeSetDatePickerDateChangedListener, jlong handle, jobject listener) {
    if (UIDatePicker* picker = SELF(handle)) {
        // `listener` is used only to tell whether there is one. The object itself is identified
        // through CHANGED_LISTENER, the field of the host picker.
        const JniCallbackInterface hostListener(env, handle, hostSelf, CHANGED_LISTENER,
                                                listener != nullptr);
        // The assignment also happens for a null listener, so the callback set earlier is replaced
        // in either case. The signature is the picker followed by three ints.
        picker->onDateChanged_ =
            hostListener.Method("onValueChanged", "(Lkivo/qor/components/DatePicker;III)V");
    }
}

NATIVE(void, nativeSetOnPlaySoundCallback, jlong handle) {
    if (UIDatePicker* picker = SELF(handle)) {
        // This native has no listener argument, because the listener is in a static field and not
        // in one that belongs to this picker.
        const JniCallbackInterface hostListener(env, handle, hostSelf, SOUND_LISTENER);
        // The engine calls back without arguments. GetCallbackWithThis adds the picker.
        picker->SetOnPlaySoundCallback(
            hostListener.Method("onPlaySound", "(Lkivo/qor/components/DatePicker;)V")
                .GetCallbackWithThis());
    }
}
