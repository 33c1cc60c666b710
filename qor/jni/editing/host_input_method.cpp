#include "qor/jni/editing/host_input_method.h"

#include <algorithm>
#include <span>

#include "qor/jni/callback/jni_java_caller.h"
#include "qorcoreui_adapter/host/jni_arrays.h"
#include "qorcoreui_adapter/host/jni_exceptions.h"
#include "qorcoreui_adapter/host/jobj_holder.h"

namespace KIVO::QOR {

using CursorCoordinate = InputMethodImplInterface::CursorCoordinate;
using EditingText = InputMethodImplInterface::EditingText;

// Both are inner classes of the host, and get no outer object.
constexpr jobject NO_OUTER = nullptr;

static jobject JniNative2Java(const HostCall& host, const CursorCoordinate& cursor) {
    const int size = std::clamp<int>(cursor.matrixSize, 0, cursor.matrix.size());
    const jfloatArray matrix =
        NewArray<jfloat>(host.GetEnv(), std::span(cursor.matrix).first(size));
    if (host.TakeException()) {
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

namespace {

constexpr char HELPER_CLASS[] = "kivo/qor/components/TextFieldHelper";
constexpr char LISTENER_CLASS[] = "kivo/qor/components/InputMethodWrapper$InputMethodListener";
constexpr char LISTENER_TYPE[] = "Lkivo/qor/components/InputMethodWrapper$InputMethodListener;";

/// Once the helper has ended, its key may come to stand for any other host object.
jobject FindListener(const HostCall& host, jlong key, jfieldID field) {
    const jobject object = host.Find(key);
    if (object == nullptr || field == nullptr) {
        return nullptr;
    }
    const jclass helperClass = host->FindClass(HELPER_CLASS);
    if (host.TakeException() || !host->IsInstanceOf(object, helperClass)) {
        return nullptr;
    }
    return host->GetObjectField(object, field);
}

template <typename Result>
auto Calling(jlong key, jfieldID field, const JniJavaCaller& method) {
    return [=](const auto&... arguments) {
        const HostCall host(HostCall::RELEASE_LINKS_TWICE);
        return host ? method.CallIn<Result>(host, FindListener(host, key, field), arguments...)
                    : JniJavaCaller::Default<Result>();
    };
}

}  // namespace

UIInputMethodWrapper::InputMethodCallback MakeHostInputMethod(JNIEnv* env, jlong key,
                                                              jobject helper) {
    const jclass helperClass = env->GetObjectClass(helper);
    const JobjHolder helperHolder(env, helperClass);
    const jfieldID field =
        env->GetFieldID(helperClass, "mInputMethodWrapperListener", LISTENER_TYPE);
    TakeHostException(env);
    const jclass listenerClass = env->FindClass(LISTENER_CLASS);
    const JobjHolder listenerHolder(env, listenerClass);
    TakeHostException(env);

    const auto method = [&](const char* name, const char* signature) {
        return JniJavaCaller(env, listenerClass, name, signature);
    };
    const auto tell = [&](const char* name, const char* signature) {
        return Calling<void>(key, field, method(name, signature));
    };
    const auto ask = [&](const char* name, const char* signature) {
        return Calling<bool>(key, field, method(name, signature));
    };
    return {
        .notifyCursorChanged = tell("notifyCursorCoordinateChanged",
                                    "(Lkivo/qor/components/InputMethodWrapper$CursorCoordinate;)V"),
        .notifySelectionChanged = tell("notifySelectionChanged", "(II)V"),
        .startInput = ask("startInput", "(I)Z"),
        .stopInput = ask("stopInput", "(I)Z"),
        .restartInput = ask("restartInput", "(I)Z"),
        .getKeyboardWindowHeight =
            Calling<int>(key, field, method("getKeyboardWindowHeight", "()I")),
        .isFullScreenMode = ask("isFullScreenMode", "()Z"),
        .setCursorNotifyMode = tell("setCursorCoordinateNotifyMode", "(I)V"),
        .isCursorSubscribed = ask("isCursorCoordinateSubscribed", "()Z"),
        .isAvailable = ask("isAvailable", "()Z"),
        .notifyEditingTextChanged =
            tell("notifyEditingTextChanged",
                 "(Lkivo/qor/components/InputMethodWrapper$EditingTextWrapper;)V"),
    };
}

}  // namespace KIVO::QOR
