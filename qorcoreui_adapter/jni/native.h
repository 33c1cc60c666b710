#pragma once

#include <jni.h>

#include "base/logger.h"

/// Native methods of the host classes, one definition each:
///
///     // Written by javac; holds the natives of the nested classes too.
///     #include "kivo_qor_render_Path.h"
///     #include "qorcoreui_adapter/jni/native.h"
///
///     #define NATIVE_CLASS kivo_qor_render_Path
///     NATIVE(void, nativeMoveTo, jlong handle, jfloat x, jfloat y) {
///         PathOf(handle)->MoveTo(x, y);
///     }
///     #undef NATIVE_CLASS
///
///     #define NATIVE_CLASS kivo_qor_render_Path_00024PathCleaner
///     STATIC_NATIVE(void, nativeRelease, jlong handle) { ... }
///
/// NATIVE is for instance methods, STATIC_NATIVE for static ones. The body may use `env` and `self`
/// (the host object or class). A misspelt name or a signature that differs from the host's does not
/// compile. An overloaded method carries its signature: nativeMove__F.
#define NATIVE(result, name, ...) \
    QOR_NATIVE(NATIVE_CLASS, jobject, result, name __VA_OPT__(, ) __VA_ARGS__)
#define STATIC_NATIVE(result, name, ...) \
    QOR_NATIVE(NATIVE_CLASS, jclass, result, name __VA_OPT__(, ) __VA_ARGS__)

// In two steps, so that NATIVE_CLASS is expanded before it is joined to the name.
#define QOR_NATIVE(host_class, self_type, result, name, ...) \
    QOR_NATIVE_OF(host_class, self_type, result, name __VA_OPT__(, ) __VA_ARGS__)
#define QOR_NATIVE_OF(host_class, self_type, result, name, ...)                  \
    using Declared_##host_class##_##name = decltype(Java_##host_class##_##name); \
    extern "C" JNIEXPORT result JNICALL Java_##host_class##_##name(              \
        [[maybe_unused]] JNIEnv* env, [[maybe_unused]] self_type self __VA_OPT__(, ) __VA_ARGS__)

/// For macros that define a family of natives and are given what follows the handle in parentheses:
/// STATIC_NATIVE(void, name, jlong handle QOR_PARAMETERS parameters)
#define QOR_PARAMETERS(...) __VA_OPT__(, ) __VA_ARGS__

namespace KIVO::QOR {

/// The native object behind a host object's handle.
template <typename T>
T* FromHandle(jlong handle) {
    return reinterpret_cast<T*>(handle);
}

/// The same where 0 is a mistake: it is logged, and `object` stays as it is.
template <typename T>
bool FindObject(jlong handle, T*& object, const char* message) {
    if (handle == 0) {
        LogError("%s", message);
        return false;
    }
    object = FromHandle<T>(handle);
    return true;
}

/// A failed reader has logged a line of its own; that of the native follows.
inline bool Check(bool wasRead, const char* message) {
    if (!wasRead) {
        LogError("%s", message);
    }
    return wasRead;
}

/// A handle is the object's address: convert the object to the type that it will be read as.
template <typename T>
jlong ToHandle(T* object) {
    return reinterpret_cast<jlong>(object);
}

/// The same for an object that may not have been made: null is logged.
template <typename T>
jlong ToHandle(T* object, const char* message) {
    if (object == nullptr) {
        LogError("%s", message);
    }
    return ToHandle(object);
}

}  // namespace KIVO::QOR
