#pragma once

#include <jni.h>

#include "platform/image/pixel_map.h"
#include "qor/element/ui_component_state.h"
#include "qorcoreui_adapter/host/jni_arrays.h"
#include "qorcoreui_adapter/host/jni_exceptions.h"
#include "qorcoreui_adapter/host/jobj_holder.h"
#include "qorcoreui_adapter/jni/native.h"

// What the natives of elements, colours and images share.

namespace KIVO::QOR {

/// A positive value requires its bits, a negative one excludes those of its magnitude. Null matches
/// any state.
UIComponentStateMask ReadStateMask(JNIEnv* env, jintArray states);

/// The pixels behind a host's PixelMap, which keeps them. Null, without a word, when there are
/// none.
Media::PixelMap* GetPixelMapFromJava(JNIEnv* env, jobject pixelMap);

/// Has an element use these shared properties, a copy of them if `copy` is set, or new ones for 0.
/// An element container always makes its own. Returns the properties that the element uses now; 0
/// for a null element. The host owns what is made here.
template <typename Props, typename Kind>
jlong ReplacePropsOf(Kind* element, jlong props, bool copy) {
    return element != nullptr ? ToHandle(element->SetSharedProps(FromHandle<Props>(props), copy))
                              : 0;
}

/// Has an element share the host's properties, or for 0 start again with default ones.
template <typename Props, typename Kind>
void BindProps(Kind* element, jlong props) {
    const jlong inUse = ReplacePropsOf<Props>(element, props, false);
    if (props == 0) {
        // Nobody owns them. Without them the element makes defaults that it owns.
        delete FromHandle<Props>(inUse);
    }
}

/// Whether the last call into the host threw. Clears the exception, and logs `message` if there is
/// one.
bool HostCallFailed(JNIEnv* env, const char* message);

/// Makes the host objects that a native returns.
struct HostConstructor {
    /// A local reference. Null, and no exception, when the object cannot be made.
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
    const char* signature;
    const char* noClass = nullptr;  // log lines, where there are any
    const char* noConstructor = nullptr;
};

}  // namespace KIVO::QOR
