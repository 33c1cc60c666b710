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

/// Sets `object` to the object behind `handle` and returns true. For handle 0, logs `message` if it
/// is not null, leaves `object` as it is and returns false. A native can read several arguments
/// with calls joined by `&&`.
template <typename T>
bool RequireObject(jlong handle, T*& object, const char* message) {
    if (handle == 0) {
        if (message != nullptr) {
            LogError("%s", message);
        }
        return false;
    }
    object = FromHandle<T>(handle);
    return true;
}

/// Converts a value of the host to the engine's type `T`: a handle to a pointer to its object, an
/// int to an enumerator or an ARGB colour, a float to an integer by truncation, and a Java string
/// to a std::string, std::u16string or std::wstring.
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
        // The host may pass any number for an enum. So such an enum needs a fixed underlying type:
        // without one, casting a number beyond its range is undefined behaviour.
        return static_cast<T>(value);
    }
}

/// Converts a value of the engine to the host's type `Host`: the reverse of FromHost.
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

/// An argument from the host. FromHost converts it to the type of the parameter that it is passed
/// to.
template <typename Host>
struct HostArgument {
    template <typename T>
    operator T() const {
        return FromHost<std::remove_cv_t<T>>(env, value);
    }

    JNIEnv* env;
    Host value;
};

/// Finds the object on which the natives of a host class are called, and defines what they do for
/// handle 0:
///
///     // Logs nothing, and returns 0, false or null.
///     constexpr Receiver<UISlider> SELF;
///     // Logs the message, and returns -1, false or null.
///     constexpr Receiver<QORPaint> SELF{"JNI: paint is nullptr", -1};
template <typename T>
struct Receiver {
    const char* message = nullptr;  // logged for handle 0, if it is not null
    int numberForHandleZero = 0;    // returned for handle 0 by natives that return a number

    /// Returns the object behind `handle`, or null for handle 0. `ownMessage`, if given, is logged
    /// in place of `message`. A native that reads several arguments uses Find.
    T* operator()(jlong handle, const char* ownMessage = nullptr) const {
        T* object = nullptr;
        Find(handle, object, ownMessage);
        return object;
    }

    /// Like RequireObject, but logs `ownMessage` or, if that is null, `message`.
    bool Find(jlong handle, T*& object, const char* ownMessage = nullptr) const {
        return RequireObject(handle, object, ownMessage != nullptr ? ownMessage : message);
    }

    /// Calls `operation` on the object behind `handle`, and converts its arguments and its result.
    /// The macros SETTER, GETTER and CALL in native.h use it.
    template <typename Result, typename Operation, typename... Host>
    Result Call(JNIEnv* env, jlong handle, Operation operation, Host... values) const {
        T* object = (*this)(handle);
        if (object == nullptr) {
            constexpr bool IS_NUMBER = std::is_signed_v<Result>;  // a jboolean is unsigned
            if constexpr (IS_NUMBER) {
                return static_cast<Result>(numberForHandleZero);
            } else {
                return Result();
            }
        }
        // A HostArgument converts to any type, so a call of an overloaded operation is ambiguous.
        // Then the values are passed unconverted, and their types select the overload.
        if constexpr (std::is_invocable_v<Operation, T&, HostArgument<Host>...>) {
            return CallAndConvertResult<Result>(env, operation, *object,
                                                HostArgument<Host>{env, values}...);
        } else {
            return CallAndConvertResult<Result>(env, operation, *object, values...);
        }
    }

private:
    template <typename Result, typename Operation, typename... Arguments>
    static Result CallAndConvertResult(JNIEnv* env, Operation operation, T& object,
                                       Arguments... arguments) {
        if constexpr (std::is_void_v<Result>) {
            operation(object, arguments...);
        } else if constexpr (std::is_same_v<decltype(operation(object, arguments...)), T&>) {
            // The operation returns its own object, for chaining. So it can't fail, and the native
            // returns true.
            operation(object, arguments...);
            return JNI_TRUE;
        } else {
            return ToHost<Result>(env, operation(object, arguments...));
        }
    }
};

}  // namespace KIVO::QOR
