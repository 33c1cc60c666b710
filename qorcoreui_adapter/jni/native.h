#pragma once

#include <jni.h>

#include "base/logger.h"
#include "qorcoreui_adapter/jni/receiver.h"

/// Macros that define the natives of host classes. A file with natives looks like this:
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
/// A native does not compile if its name or signature differs from the host's declaration. The name
/// of an overloaded method ends with its signature: nativeMove__F. A file with natives defines no
/// macro but NATIVE_CLASS.
///
/// Despite their names, most natives like nativeGetSliderHandle create the object whose handle they
/// return.

/// Begins the definition of a native: NATIVE for an instance method, STATIC_NATIVE for a static
/// one. The body may use `env` and `hostSelf`, the host object or class.
#define NATIVE(result, name, ...) \
    QOR_NATIVE(NATIVE_CLASS, jobject, result, name __VA_OPT__(, ) __VA_ARGS__)
#define STATIC_NATIVE(result, name, ...) \
    QOR_NATIVE(NATIVE_CLASS, jclass, result, name __VA_OPT__(, ) __VA_ARGS__)

/// Defines a native, static or not, that calls `operation` on the object whose handle is the first
/// argument. The Receiver named SELF finds the object, and decides what happens for handle 0. The
/// types of the further arguments follow the operation. FromHost and ToHost in receiver.h convert
/// them and the result.
///
/// `call` declares its result with decltype, because Receiver::Call asks which arguments it takes.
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

// In two steps, so that NATIVE_CLASS is expanded before it is joined to the name. The alias
// `Declared_...` is only a check: it does not compile unless the host's header declares the native.
#define QOR_NATIVE(host_class, self_type, result, name, ...) \
    QOR_NATIVE_OF(host_class, self_type, result, name __VA_OPT__(, ) __VA_ARGS__)
#define QOR_NATIVE_OF(host_class, self_type, result, name, ...)                  \
    using Declared_##host_class##_##name = decltype(Java_##host_class##_##name); \
    extern "C" JNIEXPORT result JNICALL Java_##host_class##_##name(              \
        [[maybe_unused]] JNIEnv* env,                                            \
        [[maybe_unused]] self_type hostSelf __VA_OPT__(, ) __VA_ARGS__)
#define QOR_SELF_TYPE(host_class, name) QOR_SELF_TYPE_OF(host_class, name)
#define QOR_SELF_TYPE_OF(host_class, name) \
    decltype(KIVO::QOR::SelfOfNative(Java_##host_class##_##name))

// QOR_EACH(QOR_PARAMETER, jint, jfloat) is `, jint a1, jfloat a2`, and QOR_EACH(QOR_ARGUMENT, jint,
// jfloat) is `, a1, a2`. Takes up to six types.
#define QOR_PARAMETER(type, name) , type name
#define QOR_ARGUMENT(type, name) , name
#define QOR_EACH(form, ...) __VA_OPT__(QOR_EACH_1(form, __VA_ARGS__))
#define QOR_EACH_1(form, type, ...) form(type, a1) __VA_OPT__(QOR_EACH_2(form, __VA_ARGS__))
#define QOR_EACH_2(form, type, ...) form(type, a2) __VA_OPT__(QOR_EACH_3(form, __VA_ARGS__))
#define QOR_EACH_3(form, type, ...) form(type, a3) __VA_OPT__(QOR_EACH_4(form, __VA_ARGS__))
#define QOR_EACH_4(form, type, ...) form(type, a4) __VA_OPT__(QOR_EACH_5(form, __VA_ARGS__))
#define QOR_EACH_5(form, type, ...) form(type, a5) __VA_OPT__(form(__VA_ARGS__, a6))

namespace KIVO::QOR {

/// Has no definition, because only its return type is used: jclass if the host has declared the
/// native as static, else jobject.
template <typename Result, typename Self, typename... Parameters>
Self SelfOfNative(Result (*native)(JNIEnv*, Self, Parameters...));

/// Returns `succeeded`, and logs `message` if that is false.
inline bool RequireTrue(bool succeeded, const char* message) {
    if (!succeeded) {
        LogError("%s", message);
    }
    return succeeded;
}

/// Returns the handle of the object. If `object` is null, logs `message` and returns 0.
template <typename T>
jlong ToHandle(T* object, const char* message) {
    RequireTrue(object != nullptr, message);
    return ToHandle(object);
}

}  // namespace KIVO::QOR
