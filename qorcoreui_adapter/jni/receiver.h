#pragma once

#include <jni.h>

#include <string>
#include <type_traits>

#include "base/logger.h"
#include "base/numbers.h"
#include "qorcoreui_adapter/color/colors.h"
#include "qorcoreui_adapter/host/handle.h"
#include "qorcoreui_adapter/host/jni_strings.h"

namespace KIVO::QOR {

/// The object behind a handle where 0 is a mistake: it is logged, unless there is no message, and
/// `object` stays as it is. A native reads its arguments in a row, joined by `&&`.
template <typename T>
bool FindObject(jlong handle, T*& object, const char* message) {
    if (handle == 0) {
        if (message != nullptr) {
            LogError("%s", message);
        }
        return false;
    }
    object = FromHandle<T>(handle);
    return true;
}

/// A value of the host as the engine takes it: a handle as its object, an int as an enumerator or
/// as an ARGB colour, a float as an integer by truncation, a string in any of the three widths.
template <typename T, typename Host>
T FromHost(JNIEnv* env, Host value) {
    if constexpr (std::is_pointer_v<T>) {
        static_assert(std::is_same_v<Host, jlong>);
        return FromHandle<std::remove_pointer_t<T>>(value);
    } else if constexpr (std::is_same_v<T, Colors::RgbColor>) {
        return Colors::RgbColor::FromArgbInt(value);
    } else if constexpr (std::is_same_v<T, std::u16string>) {
        return JStringToU16String(env, value);
    } else if constexpr (std::is_same_v<T, std::wstring>) {
        return JStringToWString(env, value);
    } else if constexpr (std::is_same_v<T, std::string>) {
        return JStringToString(env, value);
    } else if constexpr (std::is_integral_v<T> && std::is_floating_point_v<Host>) {
        return static_cast<T>(TruncToInt(value));
    } else {
        // An enum that takes the host's numbers has a fixed underlying type, which holds them all.
        return static_cast<T>(value);
    }
}

/// The way back.
template <typename Host, typename T>
Host ToHost(JNIEnv* env, const T& value) {
    if constexpr (std::is_pointer_v<T>) {
        static_assert(std::is_same_v<Host, jlong>);
        return ToHandle(value);
    } else if constexpr (std::is_same_v<T, Colors::RgbColor>) {
        return static_cast<jint>(value.AsArgbInt());
    } else if constexpr (std::is_same_v<T, std::u16string>) {
        return U16StringToJString(env, value);
    } else if constexpr (std::is_same_v<T, std::wstring>) {
        return WStringToJString(env, value);
    } else if constexpr (std::is_same_v<T, std::string>) {
        return StringToJString(env, value);
    } else if constexpr (std::is_integral_v<Host> && std::is_floating_point_v<T>) {
        return static_cast<Host>(TruncToInt(value));
    } else {
        return static_cast<Host>(value);
    }
}

/// An argument of the host that becomes what the parameter needs, by FromHost.
template <typename Host>
struct HostArgument {
    template <typename T>
    operator T() const {
        return FromHost<std::remove_cv_t<T>>(env, value);
    }

    JNIEnv* env;
    Host value;
};

/// What the natives of a host class work on, and what handle 0 logs and returns:
///
///     constexpr Receiver<UISlider> SELF;                              // nothing; 0, false, null
///     constexpr Receiver<QORPaint> SELF{"JNI: paint is nullptr", -1}; // a line; -1, false, null
template <typename T>
struct Receiver {
    const char* message = nullptr;
    int number = 0;

    /// Null for 0. Some natives have a message of their own.
    T* operator()(jlong handle, const char* ownMessage = nullptr) const {
        T* object = nullptr;
        Find(handle, object, ownMessage);
        return object;
    }

    /// False for 0. For natives that read several arguments one after the other.
    bool Find(jlong handle, T*& object, const char* ownMessage = nullptr) const {
        return FindObject(handle, object, ownMessage != nullptr ? ownMessage : message);
    }

    /// The body of SETTER, GETTER and CALL.
    template <typename Result, typename Operation, typename... Host>
    Result Call(JNIEnv* env, jlong handle, Operation operation, Host... values) const {
        T* object = (*this)(handle);
        if (object == nullptr) {
            constexpr bool IS_NUMBER = std::is_signed_v<Result>;  // a jboolean is unsigned
            if constexpr (IS_NUMBER) {
                return static_cast<Result>(number);
            } else {
                return Result();
            }
        }
        // Among overloads, only the host's own types tell which one is meant.
        if constexpr (std::is_invocable_v<Operation, T&, HostArgument<Host>...>) {
            return Answer<Result>(env, operation, *object, HostArgument<Host>{env, values}...);
        } else {
            return Answer<Result>(env, operation, *object, values...);
        }
    }

private:
    template <typename Result, typename Operation, typename... Arguments>
    static Result Answer(JNIEnv* env, Operation operation, T& object, Arguments... arguments) {
        if constexpr (std::is_void_v<Result>) {
            operation(object, arguments...);
        } else if constexpr (std::is_same_v<decltype(operation(object, arguments...)), T&>) {
            operation(object, arguments...);
            return JNI_TRUE;  // it returns its own object, for chaining, and cannot fail
        } else {
            return ToHost<Result>(env, operation(object, arguments...));
        }
    }
};

}  // namespace KIVO::QOR
