#include "kivo_qor_components_TextFieldHelper.h"
#include "qor/editing/text_field_input_data_channel.h"
#include "qor/event/key_event.h"
#include "qor/jni/callback/jni_callback.h"
#include "qor/jni/editing/host_input_method.h"
#include "qorcoreui_adapter/host/jni_arrays.h"
#include "qorcoreui_adapter/host/jobj_holder.h"

#define NATIVE_CLASS kivo_qor_components_TextFieldHelper

// A TextFieldHelper is the editor of a text. The natives below call it an editor.
namespace KIVO::QOR::EditorNatives {

constexpr Receiver<UITextFieldHelper> SELF;

constexpr ListenerField ACTION_LISTENER{"mEditorActionListener",
                                        "Lkivo/qor/components/Text$EditorActionListener;"};

/// Like SELF, but logs the name of the native for handle 0.
static UITextFieldHelper* RequireEditor(jlong handle, const char* native) {
    if (handle == 0) {
        LogError("native Editor is null in %s", native);
    }
    return SELF(handle);
}

STATIC_NATIVE(jlong, nativeGetTextFieldHelperHandle) {
    return ToHandle(new UITextFieldHelper);
}

NATIVE(void, nativeSetInputMethodWrapper, jlong handle) {
    if (UITextFieldHelper* editor = RequireEditor(handle, __func__)) {
        auto callbacks = MakeHostInputMethod(env, handle, hostSelf);
        // Despite its name, GetIMWrapper returns the callbacks. All editors of the process share
        // them.
        const auto lock = UIInputMethodWrapper::GetInstance()->LockCallback();
        *editor->GetIMWrapper() = std::move(callbacks);
    }
}

NATIVE(void, nativeSetEditorActionListener, jlong handle) {
    if (UITextFieldHelper* editor = RequireEditor(handle, __func__)) {
        const JniCallbackInterface listener(env, handle, hostSelf, ACTION_LISTENER);
        editor->SetOnEditorActionListener(listener.Method("onTextEditorAction", "(I)Z"));
    }
}

CALL(void, nativeSetEditingCapability, SetEditingCapability, jint, jint)
SETTER(nativeSetSoftInputVisible, jboolean, SetSoftInputVisible)
GETTER(nativeIsSoftInputVisible, jboolean, IsSoftInputVisible)
GETTER(nativeInputDataChannelGetHandle, jlong, GetInputDataChannel)

}  // namespace KIVO::QOR::EditorNatives

// Natives of an editor's input data channel. Their `handle` is that of the channel.
namespace KIVO::QOR::ChannelNatives {

constexpr Receiver<UITextFieldHelper::TextFieldInputDataChannel> SELF;

/// Returns whether a host object is a string or null. To JNI, null is an instance of any class.
static bool IsStringOrNull(JNIEnv* env, jobject object) {
    const JobjHolder stringClass(env, env->FindClass("java/lang/String"));
    return env->IsInstanceOf(object, static_cast<jclass>(stringClass.Get()));
}

CALL(jboolean, nativeInputDataChannelInsertText, InsertText, jstring)
CALL(jboolean, nativeInputDataChannelDeleteBackward, DeleteBackward, jint)
CALL(jboolean, nativeInputDataChannelDeleteForward, DeleteForward, jint)
CALL(jboolean, nativeInputDataChannelReviseText, ReviseText, jint, jstring, jstring)

CALL(jboolean, nativeInputDataChannelMarkText, MarkText, jint, jint)
CALL(jboolean, nativeInputDataChannelUnmarkText, UnmarkText)
CALL(jboolean, nativeInputDataChannelReplaceMarkedText, ReplaceMarkedText, jstring)

CALL(jstring, nativeInputDataChannelGetTextBeforeCursor, GetTextBeforeCursor, jint)
CALL(jstring, nativeInputDataChannelGetTextAfterCursor, GetTextAfterCursor, jint)
CALL(jstring, nativeInputDataChannelGetSelectedText, GetSelectedText, jint)
CALL(jint, nativeInputDataChannelGetAutoCapitalizeMode, GetAutoCapitalizeMode, jint)
CALL(jboolean, nativeInputDataChannelSelectText, SelectText, jint, jint)

CALL(jboolean, nativeInputDataChannelClearNoncharacterKeyState, ClearNoncharacterKeyState, jint)
CALL(jboolean, nativeInputDataChannelSendKeyFunction, SendKeyFunction, jint)

CALL(jboolean, nativeInputDataChannelSubscribeCaretContext, SubscribeCaretContext, jint)
CALL(jboolean, nativeInputDataChannelLock, Lock)
CALL(jboolean, nativeInputDataChannelUnlock, Unlock)
CALL(void, nativeInputDataChannelClose, Close)

NATIVE(jboolean, nativeInputDataChannelSendEventKey, jlong handle, jintArray intArray,
       jlongArray longArray, jobjectArray objects) {
    auto* channel = SELF(handle);
    jint ints[9];
    jlong longs[2];
    if (channel == nullptr || !ReadFirstElements(env, intArray, ints) ||
        !ReadFirstElements(env, longArray, longs) || !HasElements(env, objects, 1)) {
        return false;
    }
    const auto [action, keyCode, sourceDevice, inputDeviceId, shift, ctrl, alt, meta, character] =
        ints;
    const auto [keyDownDuration, occurredTime] = longs;
    const auto deviceId = static_cast<jstring>(env->GetObjectArrayElement(objects, 0));
    const JobjHolder holder(env, deviceId);  // releases the reference at the end
    if (!IsStringOrNull(env, deviceId)) {
        return false;
    }

    KeyEvent event = KeyEvent::obtain(action, keyCode, keyDownDuration, sourceDevice,
                                      JStringToWString(env, deviceId), inputDeviceId, occurredTime);
    event.shift = shift != 0;
    event.ctrl = ctrl != 0;
    event.alt = alt != 0;
    event.meta = meta != 0;
    event.character = character;
    return channel->SendKeyEvent(event);
}

}  // namespace KIVO::QOR::ChannelNatives
