#pragma once

#include <jni.h>

#include "platform/image/pixel_map.h"
#include "qor/element/ui_component_state.h"
#include "qorcoreui_adapter/host/jni_arrays.h"
#include "qorcoreui_adapter/host/jni_exceptions.h"
#include "qorcoreui_adapter/host/jobj_holder.h"
#include "qorcoreui_adapter/jni/native.h"

// Shared by the natives of elements, colours and images.

namespace KIVO::QOR {

/// Converts component states of the host to a mask. A positive number requires its bits; a negative
/// one excludes the bits of its absolute value. Null matches any state.
UIComponentStateMask ReadStateMask(JNIEnv* env, jintArray states);

/// Returns the pixels of a host's PixelMap, or null if it is null or has none. The host object
/// keeps them alive.
Media::PixelMap* GetPixelMapFromJava(JNIEnv* env, jobject pixelMap);

/// Makes an element use `props`, or a copy of them if `copy` is set, or new properties if `props`
/// is 0. An element container uses a copy even if `copy` is not set. Returns the properties that
/// the element uses now, or 0 if `element` is null. The caller owns a copy or new properties.
template <typename Props, typename Kind>
jlong ReplacePropsOf(Kind* element, jlong props, bool copy) {
    return element != nullptr ? ToHandle(element->SetSharedProps(FromHandle<Props>(props), copy))
                              : 0;
}

/// Makes an element share the host's properties, or for 0 use default properties of its own.
template <typename Props, typename Kind>
void BindProps(Kind* element, jlong props) {
    const jlong propsInUse = ReplacePropsOf<Props>(element, props, false);
    if (props == 0) {
        // No host object owns these new properties, so they are deleted. The element then creates
        // default properties that it owns itself.
        delete FromHandle<Props>(propsInUse);
    }
}

/// Returns whether the last call to the host threw an exception. If so, clears it and logs
/// `message`, unless that is null.
bool HostCallFailed(JNIEnv* env, const char* message);

/// Creates objects of one host class with one of its constructors.
struct HostConstructor {
    /// Returns a local reference to a new object. If it can't be created, returns null and leaves
    /// no exception pending.
    template <typename... Arguments>
    jobject New(JNIEnv* env, Arguments... arguments) const {
        const JobjHolder holder(env, env->FindClass(classPath));
        const auto type = static_cast<jclass>(holder.Get());
        if (HostCallFailed(env, noClass)) {
            return nullptr;
        }
        const jmethodID constructor = env->GetMethodID(type, "<init>", signature);
        if (HostCallFailed(env, noConstructor)) {
            return nullptr;
        }
        const jobject object = env->NewObject(type, constructor, arguments...);
        return ClearHostException(env) ? nullptr : object;
    }

    const char* classPath;
    const char* signature;  // of the constructor
    // Log messages for a class or a constructor that the host lacks; null logs nothing.
    const char* noClass = nullptr;
    const char* noConstructor = nullptr;
};

}  // namespace KIVO::QOR
