#pragma once

#include <jni.h>

#include <type_traits>

namespace KIVO::QOR {

/// Returns `object` as a pointer to its HandleType. The address in that pointer is the handle.
///
/// Pointers to one object can hold different addresses if it has several base classes: each points
/// to the part of its own class. A handle has to mean the same to the natives of all these classes,
/// so one base class defines HandleType, and the address of that part is the handle:
///
///     class UIComponent {
///     public:
///         using HandleType = UIComponent;
///
/// Without a HandleType, the handle is the address of the T.
template <typename T>
auto* ToHandleBase(T* object) {
    static_assert(sizeof(T) > 0, "the class must be complete, or its HandleType is unknown");
    if constexpr (requires { typename T::HandleType; }) {
        return static_cast<const typename T::HandleType*>(object);
    } else {
        return static_cast<const T*>(object);
    }
}

/// Returns 0 for null.
template <typename T>
jlong ToHandle(T* object) {
    return reinterpret_cast<jlong>(ToHandleBase(object));
}

/// Returns null for 0. The handle must be that of a T: this is not checked.
template <typename T>
T* FromHandle(jlong handle) {
    using Base = std::remove_cvref_t<decltype(*ToHandleBase<T>(nullptr))>;
    return static_cast<T*>(reinterpret_cast<Base*>(handle));
}

}  // namespace KIVO::QOR
