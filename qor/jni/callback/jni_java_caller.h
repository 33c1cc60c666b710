#pragma once

#include <jni.h>

#include <optional>
#include <string>
#include <type_traits>
#include <vector>

#include "base/trace.h"
#include "qorcoreui_adapter/host/host_call.h"
#include "qorcoreui_adapter/host/jni_exceptions.h"

namespace KIVO::QOR {

// These functions call a method of the host:
//
// - CallMethodA only makes the call. An exception of the host stays pending.
// - CallMethod also converts the arguments, and clears the exception. It returns an empty result if
//   the call fails.
// - JniJavaCaller::CallIn calls a method that the JniJavaCaller has found by its name. It returns a
//   default result if the call fails.
// - JniJavaCaller::Call does the same, but begins a HostCall of its own.

// JniNative2Java creates the host object for an argument that is neither a number nor a pointer.
// The object is valid during the HostCall. Returns null if it can't be created. Other headers add
// overloads for their types.
jobject JniNative2Java(const HostCall& host, const std::u16string& text);
jobject JniNative2Java(const HostCall& host, const std::vector<int>& values);

/// Returns a method of the class of `object`, or of the class `type`. If there is none, returns
/// null and leaves no exception pending.
jmethodID FindMethod(JNIEnv* env, jobject object, const char* name, const char* signature);
jmethodID FindMethod(JNIEnv* env, jclass type, const char* name, const char* signature);

/// Returns the name of the call in a trace: the class of `target` and the method, such as
/// "Laps$1.getItemNumber".
std::string GetTraceName(const HostCall& host, jobject target, jmethodID method);

/// The result of a call to the host: a std::optional, which is empty if no call was made or the
/// host threw an exception. For a void method it is a bool, which is false then.
template <typename Result>
using HostResult = std::conditional_t<std::is_void_v<Result>, bool, std::optional<Result>>;

template <typename T>
jvalue ToHostValue(const HostCall& host, const T& argument) {
    if constexpr (std::is_same_v<T, float>) {
        return {.f = argument};
    } else if constexpr (std::is_same_v<T, double>) {
        return {.d = argument};
    } else if constexpr (std::is_integral_v<T> || std::is_enum_v<T>) {
        return {.j = static_cast<jlong>(argument)};  // the low bytes hold an int or a boolean
    } else if constexpr (!std::is_pointer_v<T>) {
        return {.l = JniNative2Java(host, argument)};
    } else if constexpr (std::is_convertible_v<T, jobject>) {
        return {.l = argument};
    } else {
        return {.l = host.Find(argument)};
    }
}

template <typename Result>
Result CallMethodA(JNIEnv* env, jobject target, jmethodID method, const jvalue* values) {
    if constexpr (std::is_same_v<Result, bool>) {
        return env->CallBooleanMethodA(target, method, values) != JNI_FALSE;
    } else if constexpr (std::is_same_v<Result, float>) {
        return env->CallFloatMethodA(target, method, values);
    } else if constexpr (std::is_pointer_v<Result>) {
        return static_cast<Result>(env->CallObjectMethodA(target, method, values));
    } else if constexpr (sizeof(Result) == sizeof(jlong)) {
        static_assert(std::is_integral_v<Result>);
        return static_cast<Result>(env->CallLongMethodA(target, method, values));
    } else {
        return static_cast<Result>(env->CallIntMethodA(target, method, values));
    }
}

/// Calls a method of `target`. For a pointer to an engine object, the host gets the host object
/// that is registered for it. Makes no call if `target` or `method` is null, or after an overflow
/// of the host's stack. A returned object is valid as long as `host`.
template <typename Result, typename... Arguments>
HostResult<Result> CallMethod(const HostCall& host, jobject target, jmethodID method,
                              const Arguments&... arguments) {
    if (target == nullptr || method == nullptr || HasHostStackOverflowed()) {
        return {};
    }
    std::optional<FunctionTrace> trace;
    if (g_isTracing) {
        trace.emplace(GetTraceName(host, target, method).c_str());
    }
    // One element more than needed, since an array can't be empty.
    const jvalue values[sizeof...(Arguments) + 1] = {ToHostValue(host, arguments)...};
    if constexpr (std::is_void_v<Result>) {
        host->CallVoidMethodA(target, method, values);
        return !host.ClearException();
    } else {
        const Result result = CallMethodA<Result>(host.GetEnv(), target, method, values);
        return host.ClearException() ? std::nullopt : std::optional(result);
    }
}

/// Calls one method of a host class. Returns a default result if that fails.
class JniJavaCaller {
public:
    /// If the class has no such method, all calls return the default result.
    JniJavaCaller(JNIEnv* env, jclass type, const char* name, const char* signature)
        : method_(FindMethod(env, type, name, signature)) {}
    /// Looks the method up in the class of `object`.
    JniJavaCaller(JNIEnv* env, jobject object, const char* name, const char* signature)
        : method_(FindMethod(env, object, name, signature)) {}

    /// Returns the result of a call that was not made, or in which the host threw an exception: -1
    /// for a number, false or null.
    template <typename Result>
    static Result Default() {
        if constexpr (std::is_arithmetic_v<Result> && !std::is_same_v<Result, bool>) {
            return static_cast<Result>(-1);
        } else {
            return Result();
        }
    }

    /// Makes the call within a HostCall of its own, with HostCall::RELEASE_FOUND_OBJECTS. `target`
    /// may be null.
    template <typename Result = void, typename... Arguments>
    Result Call(jobject target, const Arguments&... arguments) const {
        static_assert(!std::is_pointer_v<Result>, "a host object ends with its HostCall");
        const HostCall host;
        return host ? CallIn<Result>(host, target, arguments...) : Default<Result>();
    }

    /// Makes the call within another HostCall.
    template <typename Result = void, typename... Arguments>
    Result CallIn(const HostCall& host, jobject target, const Arguments&... arguments) const {
        const auto result = CallMethod<Result>(host, target, method_, arguments...);
        if constexpr (!std::is_void_v<Result>) {
            return result.value_or(Default<Result>());
        }
    }

private:
    jmethodID method_ = nullptr;
};

}  // namespace KIVO::QOR
