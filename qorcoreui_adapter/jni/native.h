#pragma once

#include <jni.h>

#include "base/logger.h"
#include "qorcoreui_adapter/jni/receiver.h"

/// Native methods of the host classes, one definition each:
///
///     // Written by javac; holds the natives of the nested classes too.
///     #include "kivo_qor_components_Slider.h"
///     #include "qorcoreui_adapter/jni/native.h"
///
///     constexpr Receiver<UISlider> SELF;
///
///     #define NATIVE_CLASS kivo_qor_components_Slider
///     SETTER(nativeSetStep, jint, SetStep)
///     GETTER(nativeGetStep, jint, GetStep)
///     CALL(void, nativeSetRange, SetRange, jint, jint)
///
///     NATIVE(void, nativeSetThumbSize, jlong handle, jint width, jint height) {
///         if (UISlider* slider = SELF(handle)) {
///             slider->SetThumbSize({width, height});
///         }
///     }
///     #undef NATIVE_CLASS
///
///     #define NATIVE_CLASS kivo_qor_components_Slider_00024SliderCleaner
///     STATIC_NATIVE(void, nativeRelease, jlong handle) { ... }
///
/// A misspelt name or a signature that differs from the host's does not compile. An overloaded
/// method carries its signature: nativeMove__F. A file defines no other macros.

/// A function of its own, for an instance method or a static one. The body may use `env` and `self`
/// (the host object or class).
#define NATIVE(result, name, ...) \
    QOR_NATIVE(NATIVE_CLASS, jobject, result, name __VA_OPT__(, ) __VA_ARGS__)
#define STATIC_NATIVE(result, name, ...) \
    QOR_NATIVE(NATIVE_CLASS, jclass, result, name __VA_OPT__(, ) __VA_ARGS__)

/// A native, static or not, that passes one call on to the object behind its first argument, as the
/// Receiver named SELF finds it. The types of the further arguments follow the operation; they and
/// the result are converted by FromHost and ToHost.
#define CALL(result, name, operation, ...)                                                      \
    QOR_NATIVE(NATIVE_CLASS, QOR_SELF_TYPE(NATIVE_CLASS, name), result, name,                   \
               jlong handle QOR_EACH(QOR_PARAMETER, __VA_ARGS__)) {                             \
        const auto call = [](auto& object, auto... all) -> decltype(object.operation(all...)) { \
            return object.operation(all...);                                                    \
        };                                                                                      \
        return SELF.Call<result>(env, handle, call QOR_EACH(QOR_ARGUMENT, __VA_ARGS__));        \
    }
#define SETTER(name, type, operation) CALL(void, name, operation, type)
#define GETTER(name, type, operation) CALL(type, name, operation)

// In two steps, so that NATIVE_CLASS is expanded before it is joined to the name.
#define QOR_NATIVE(host_class, self_type, result, name, ...) \
    QOR_NATIVE_OF(host_class, self_type, result, name __VA_OPT__(, ) __VA_ARGS__)
#define QOR_NATIVE_OF(host_class, self_type, result, name, ...)                  \
    using Declared_##host_class##_##name = decltype(Java_##host_class##_##name); \
    extern "C" JNIEXPORT result JNICALL Java_##host_class##_##name(              \
        [[maybe_unused]] JNIEnv* env, [[maybe_unused]] self_type self __VA_OPT__(, ) __VA_ARGS__)
#define QOR_SELF_TYPE(host_class, name) QOR_SELF_TYPE_OF(host_class, name)
#define QOR_SELF_TYPE_OF(host_class, name) \
    decltype(KIVO::QOR::SelfOfNative(Java_##host_class##_##name))

// Gives each of up to six types a name.
#define QOR_PARAMETER(type, name) , type name
#define QOR_ARGUMENT(type, name) , name
#define QOR_EACH(form, ...) __VA_OPT__(QOR_EACH_1(form, __VA_ARGS__))
#define QOR_EACH_1(form, type, ...) form(type, a1) __VA_OPT__(QOR_EACH_2(form, __VA_ARGS__))
#define QOR_EACH_2(form, type, ...) form(type, a2) __VA_OPT__(QOR_EACH_3(form, __VA_ARGS__))
#define QOR_EACH_3(form, type, ...) form(type, a3) __VA_OPT__(QOR_EACH_4(form, __VA_ARGS__))
#define QOR_EACH_4(form, type, ...) form(type, a4) __VA_OPT__(QOR_EACH_5(form, __VA_ARGS__))
#define QOR_EACH_5(form, type, ...) form(type, a5) __VA_OPT__(form(__VA_ARGS__, a6))

namespace KIVO::QOR {

/// Only its type is used: jobject or jclass, as the host declared the native.
template <typename Result, typename Self, typename... Parameters>
Self SelfOfNative(Result (*native)(JNIEnv*, Self, Parameters...));

/// A failed reader has logged a line of its own; that of the native follows.
inline bool Check(bool wasRead, const char* message) {
    if (!wasRead) {
        LogError("%s", message);
    }
    return wasRead;
}

/// The handle of an object that may not have been made: null is logged.
template <typename T>
jlong ToHandle(T* object, const char* message) {
    Check(object != nullptr, message);
    return ToHandle(object);
}

}  // namespace KIVO::QOR
