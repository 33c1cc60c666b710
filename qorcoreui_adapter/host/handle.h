#pragma once

#include <jni.h>

#include <type_traits>

namespace KIVO::QOR {

/// A handle is the address of an object as the root of its family, so that every native of the
/// family reads it alike, also when the object has several bases. The root says so once:
///
///     class UIComponent {
///     public:
///         using HandleType = UIComponent;
///
/// A class that inherits no such name is a family of its own.
template <typename T>
auto* HandleBase(T* object) {
    static_assert(sizeof(T) > 0, "the class must be complete to tell its family");
    if constexpr (requires { typename T::HandleType; }) {
        return static_cast<const typename T::HandleType*>(object);
    } else {
        return static_cast<const T*>(object);
    }
}

/// 0 for null.
template <typename T>
jlong ToHandle(T* object) {
    return reinterpret_cast<jlong>(HandleBase(object));
}

/// Null for 0. The host is trusted with the kind of the object.
template <typename T>
T* FromHandle(jlong handle) {
    using Base = std::remove_cvref_t<decltype(*HandleBase<T>(nullptr))>;
    return static_cast<T*>(reinterpret_cast<Base*>(handle));
}

}  // namespace KIVO::QOR
