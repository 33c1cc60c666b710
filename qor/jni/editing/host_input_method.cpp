#include "qor/jni/editing/host_input_method.h"

#include <algorithm>
#include <span>

#include "qor/jni/callback/jni_callback.h"
#include "qorcoreui_adapter/host/jni_arrays.h"

namespace KIVO::QOR {

using CursorCoordinate = InputMethodImplInterface::CursorCoordinate;
using EditingText = InputMethodImplInterface::EditingText;

// Stands for the object of the outer class, which the constructors below take first but do not use.
constexpr jobject NO_OUTER = nullptr;

// ToHostValue calls these two overloads when it converts the arguments of the listener.

static jobject JniNative2Java(const HostCall& host, const CursorCoordinate& cursor) {
    const int size = std::clamp<int>(cursor.matrixSize, 0, cursor.matrix.size());
    const jfloatArray matrix =
        NewArray<jfloat>(host.GetEnv(), std::span(cursor.matrix).first(size));
    if (host.ClearException()) {
        return nullptr;
    }
    return host.New("kivo/qor/components/InputMethodWrapper$CursorCoordinate",
                    "(Lkivo/qor/components/InputMethodWrapper;FFF[FI)V", NO_OUTER,
                    cursor.horizontal, cursor.bottom, cursor.top, matrix, size);
}

static jobject JniNative2Java(const HostCall& host, const EditingText& text) {
    const std::vector<int> values{text.changedStart, text.changedEnd, text.selectionStart,
                                  text.selectionEnd, text.flags,      text.reserved};
    return host.New(
        "kivo/qor/components/InputMethodWrapper$EditingTextWrapper",
        "(Lkivo/qor/components/InputMethodWrapper;I[ILjava/lang/String;Ljava/lang/String;)V",
        NO_OUTER, text.token, JniNative2Java(host, values), JniNative2Java(host, text.hint),
        JniNative2Java(host, text.text));
}

constexpr ListenerField INPUT_METHOD_LISTENER{
    .name = "mInputMethodWrapperListener",
    .interface = "Lkivo/qor/components/InputMethodWrapper$InputMethodListener;",
    .hostClass = "kivo/qor/components/TextFieldHelper",
};

UIInputMethodWrapper::InputMethodCallback MakeHostInputMethod(JNIEnv* env, jlong handle,
                                                              jobject helper) {
    const JniCallbackInterface listener(env, handle, helper, INPUT_METHOD_LISTENER);
    return {
        .notifyCursorChanged =
            listener.Method("notifyCursorCoordinateChanged",
                            "(Lkivo/qor/components/InputMethodWrapper$CursorCoordinate;)V"),
        .notifySelectionChanged = listener.Method("notifySelectionChanged", "(II)V"),
        .startInput = listener.Method("startInput", "(I)Z"),
        .stopInput = listener.Method("stopInput", "(I)Z"),
        .restartInput = listener.Method("restartInput", "(I)Z"),
        .getKeyboardWindowHeight = listener.Method("getKeyboardWindowHeight", "()I"),
        .isFullScreenMode = listener.Method("isFullScreenMode", "()Z"),
        .setCursorNotifyMode = listener.Method("setCursorCoordinateNotifyMode", "(I)V"),
        .isCursorSubscribed = listener.Method("isCursorCoordinateSubscribed", "()Z"),
        .isAvailable = listener.Method("isAvailable", "()Z"),
        .notifyEditingTextChanged =
            listener.Method("notifyEditingTextChanged",
                            "(Lkivo/qor/components/InputMethodWrapper$EditingTextWrapper;)V"),
    };
}

}  // namespace KIVO::QOR
