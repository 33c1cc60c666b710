#pragma once

#include <jni.h>

#include <string>
#include <type_traits>
#include <vector>

#include "qorcoreui_adapter/host/host_call.h"

namespace KIVO::QOR {

// What is neither a number nor a pointer becomes a new host object, for the time of one HostCall;
// null when it cannot be made. A binding adds the overloads for its own records.
jobject JniNative2Java(const HostCall& host, const std::u16string& text);
jobject JniNative2Java(const HostCall& host, const std::vector<int>& values);

/// One method of a host class, to be called with the engine's values. A pointer arrives as the host
/// object that CallbackHelper knows for it.
class JniJavaCaller {
public:
    /// A method that cannot be found is never called, and leaves no exception behind.
    JniJavaCaller(JNIEnv* env, jclass type, const char* name, const char* signature);
    /// Looks it up on the class of `object`.
    JniJavaCaller(JNIEnv* env, jobject object, const char* name, const char* signature);

    /// The result when there is nobody to ask, or the host threw: false, -1 or null.
    template <typename Result>
    static Result Default() {
        if constexpr (std::is_arithmetic_v<Result> && !std::is_same_v<Result, bool>) {
            return static_cast<Result>(-1);
        } else {
            return Result();
        }
    }

    /// A call of its own, which releases the links. `target` may be null.
    template <typename Result = void, typename... Arguments>
    Result Call(jobject target, const Arguments&... arguments) const {
        static_assert(!std::is_pointer_v<Result>, "a host object ends with its HostCall");
        const HostCall host;
        return host ? CallIn<Result>(host, target, arguments...) : Default<Result>();
    }

    /// The same as a step of a HostCall that is under way.
    template <typename Result = void, typename... Arguments>
    Result CallIn(const HostCall& host, jobject target, const Arguments&... arguments) const {
        if (target == nullptr || method_ == nullptr) {
            return Default<Result>();
        }
        const jvalue values[sizeof...(Arguments) + 1] = {ToValue(host, arguments)...};
        if constexpr (std::is_void_v<Result>) {
            host->CallVoidMethodA(target, method_, values);
            host.TakeException();
        } else {
            const Result result = Ask<Result>(host, target, values);
            return host.TakeException() ? Default<Result>() : result;
        }
    }

private:
    template <typename T>
    static jvalue ToValue(const HostCall& host, const T& argument) {
        if constexpr (std::is_same_v<T, float>) {
            return {.f = argument};
        } else if constexpr (std::is_same_v<T, double>) {
            return {.d = argument};
        } else if constexpr (std::is_integral_v<T> || std::is_enum_v<T>) {
            return {.j = static_cast<jlong>(argument)};  // an int or a boolean is its low bytes
        } else if constexpr (std::is_convertible_v<T, jobject>) {
            return {.l = argument};
        } else if constexpr (std::is_pointer_v<T>) {
            return {.l = host.Find(argument)};
        } else {
            return {.l = JniNative2Java(host, argument)};
        }
    }

    template <typename Result>
    Result Ask(const HostCall& host, jobject target, const jvalue* values) const {
        if constexpr (std::is_same_v<Result, bool>) {
            return host->CallBooleanMethodA(target, method_, values) != JNI_FALSE;
        } else if constexpr (std::is_same_v<Result, float>) {
            return host->CallFloatMethodA(target, method_, values);
        } else if constexpr (std::is_pointer_v<Result>) {
            return static_cast<Result>(host->CallObjectMethodA(target, method_, values));
        } else if constexpr (sizeof(Result) == sizeof(jlong)) {
            static_assert(std::is_integral_v<Result>);
            return static_cast<Result>(host->CallLongMethodA(target, method_, values));
        } else {
            return static_cast<Result>(host->CallIntMethodA(target, method_, values));
        }
    }

    jmethodID method_ = nullptr;
};

}  // namespace KIVO::QOR
