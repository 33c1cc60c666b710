/*
 * Connects the host's index bar to a UIIndexBar in the engine. The host first gets a handle to a
 * new bar and passes it back with later calls, where SELF turns it into a pointer that is checked
 * before use. Paints also arrive as handles, with 0 for none, while string arrays are copied into
 * wide strings before the bar sees them. The selection can be set by index or by text, and a
 * listener in a field of the host object receives one int.
 */
#include "kivo_qor_components_IndexBar.h"
#include "qor/jni/callback/jni_callback.h"
#include "qor/widget/index/ui_index_bar.h"

using namespace KIVO::QOR;

namespace {

constexpr Receiver<UIIndexBar> SELF;

/// Returns the strings of the array, with an empty string for each null entry.
std::vector<std::wstring> ReadStrings(JNIEnv* env, jobjectArray array) {
    // The vector gets its full size here, so the loop assigns by index. An empty array gives an
    // empty vector and the loop does not run.
    std::vector<std::wstring> strings(env->GetArrayLength(array));
    for (jsize i = 0; i < std::ssize(strings); ++i) {
        const auto entry = static_cast<jstring>(env->GetObjectArrayElement(array, i));
        strings[i] = JStringToWString(env, entry);
        // Local references otherwise live until the native returns, so a long array could fill the
        // JNI reference table. The text has been converted by now, so `entry` is no longer needed.
        env->DeleteLocalRef(entry);
    }
    return strings;
}

// The member pointer `set` selects which paint changes. The setters take a reference, so a paint
// handle of 0 must stop here, and the bar then keeps its present paint.
void SetPaint(jlong handle, jlong paint, void (UIIndexBar::*set)(const QORPaint&)) {
    if (UIIndexBar* bar = SELF(handle); bar != nullptr && paint != 0) {
        (bar->*set)(*FromHandle<QORPaint>(paint));
    }
}

}  // namespace

#define NATIVE_CLASS kivo_qor_components_IndexBar

STATIC_NATIVE(jlong, nativeGetIndexBarHandle) {
    return ToHandle(new UIIndexBar());
}

CALL(void, nativeInitIndexBar, InitIndexBar)
SETTER(nativeSetIndexRadius, jfloat, SetIndexRadius)
GETTER(nativeGetIndexRadius, jfloat, GetIndexRadius)

NATIVE(void, nativeSetIndexPaint, jlong handle, jlong paint) {
    SetPaint(handle, paint, &UIIndexBar::SetIndexPaint);
}

NATIVE(void, nativeSetSelectedPaint, jlong handle, jlong paint) {
    SetPaint(handle, paint, &UIIndexBar::SetSelectedPaint);
}

NATIVE(void, nativeSetStringSelectedPaint, jlong handle, jlong paint) {
    SetPaint(handle, paint, &UIIndexBar::SetStringSelectedPaint);
}

NATIVE(void, nativeSetIndexString, jlong handle, jobjectArray strings, jlong paint) {
    if (UIIndexBar* bar = SELF(handle); bar != nullptr && strings != nullptr && paint != 0) {
        // Null entries become empty strings and are not dropped, so the vector and the count
        // agree: 27 entries, two of them null, give 27 strings and a count of 27.
        bar->SetIndexString(ReadStrings(env, strings), env->GetArrayLength(strings),
                            *FromHandle<QORPaint>(paint));
    }
}

NATIVE(void, nativeLanguageSwitch, jlong handle, jobjectArray strings) {
    if (UIIndexBar* bar = SELF(handle); bar != nullptr && strings != nullptr) {
        bar->LanguageSwitch(ReadStrings(env, strings), env->GetArrayLength(strings));
    }
}

// Despite their names, these two natives set and return the index of the selected string.
SETTER(nativeSetSelectedCount, jint, SetSelectedCount)

NATIVE(jint, nativeGetSelectedCount, jlong handle) {
    const UIIndexBar* bar = SELF(handle);
    // Without a bar the result is NO_INDEX, because 0 could be taken for the first string.
    return bar != nullptr ? bar->GetSelectedCount() : UIIndexBar::NO_INDEX;
}

NATIVE(void, nativeSetSelectedString, jlong handle, jstring text) {
    const std::wstring wanted = JStringToWString(env, text);
    // A null `text` converts to an empty string, as in ReadStrings, so null and empty both leave
    // the selection as it is.
    if (UIIndexBar* bar = SELF(handle); bar != nullptr && !wanted.empty()) {
        bar->SetSelectedString(wanted);
    }
}

GETTER(nativeGetSelectedString, jstring, GetSelectedString)
SETTER(nativeSetIndexBarExpandedStatus, jboolean, SetIndexBarExpandedStatus)
GETTER(nativeGetIndexBarStatus, jint, GetIndexBarStatus)
SETTER(nativeSetMaxCount, jint, SetMaxCount)
GETTER(nativeGetMaxCount, jint, GetMaxCount)
SETTER(nativeSetMinCount, jint, SetMinCount)
GETTER(nativeGetMinCount, jint, GetMinCount)
CALL(void, nativeSetMinCountAndMaxCount, SetMinCountAndMaxCount, jint, jint)
LISTENER(nativeSetSelectedCallback, SetSelectedCallback, "mListener",
         "Lkivo/qor/components/IndexBar$OnSelectedListener;", "onSelected", "(I)V")
