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

/// Makes an element use `props`, the handle of an Element::SharedProps, which several elements can
/// use. 0 stands for new properties with default values. If `copy` is set, the element uses a copy
/// of `props`. (An element container always does.) Returns the properties in use, or 0 if `element`
/// is null. The caller owns properties that are created here: a copy or new ones.
template <typename Props, typename Kind>
jlong ReplacePropsOf(Kind* element, jlong props, bool copy) {
    return element != nullptr ? ToHandle(element->SetSharedProps(FromHandle<Props>(props), copy))
                              : 0;
}

/// Makes an element use `props`, which a host object owns. For 0, the element uses default
/// properties that it owns itself.
template <typename Props, typename Kind>
void BindProps(Kind* element, jlong props) {
    const jlong propsInUse = ReplacePropsOf<Props>(element, props, /*copy=*/false);
    if (props == 0) {
        // ReplacePropsOf has created new properties, which no host object would ever delete. So
        // delete them here. The element is notified of that, and then uses its own.
        delete FromHandle<Props>(propsInUse);
    }
}

/// Returns whether the last call to the host threw an exception. If so, clears it and logs
/// `message`, unless that is null.
bool ClearHostFailure(JNIEnv* env, const char* message);

/// Creates objects of one host class with one of its constructors.
struct HostConstructor {
    /// Returns a local reference to a new object. If it can't be created, returns null and leaves
    /// no exception pending.
    template <typename... Arguments>
    jobject New(JNIEnv* env, Arguments... arguments) const {
        const JobjHolder holder(env, env->FindClass(classPath));
        const auto type = static_cast<jclass>(holder.Get());
        if (ClearHostFailure(env, noClass)) {
            return nullptr;
        }
        const jmethodID constructor = env->GetMethodID(type, "<init>", signature);
        if (ClearHostFailure(env, noConstructor)) {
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
