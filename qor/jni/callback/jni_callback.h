#pragma once

#include <jni.h>

#include <functional>
#include <optional>

#include "qor/jni/callback/jni_java_caller.h"
#include "qorcoreui_adapter/jni/native.h"

/// A native (handle, listener) that hands one method of a host listener to one setter of the
/// engine, or an empty function for a null listener. A listener with more methods takes a function:
///
///     NATIVE(void, nativeSetOnScaleCallback, jlong handle, jobject listener) {
///         if (UIComponent* component = SELF(handle)) {
///             const JniCallbackInterface scaled(env, handle, self, SCALED_LISTENER, listener);
///             component->SetOnScaleCallback(scaled.Method("onScaleStart", SIGNATURE), ...);
///         }
///     }
#define LISTENER(name, setter, field, interface, method, signature)                             \
    NATIVE(void, name, jlong handle, jobject listener) {                                        \
        if (auto* object = SELF(handle)) {                                                      \
            const JniCallbackInterface hosted(env, handle, self, {field, interface}, listener); \
            object->setter(hosted.Method(method, signature));                                   \
        }                                                                                       \
    }

namespace KIVO::QOR {

/// Where the listener of a host object is found at each call. It holds no reference into the host.
struct JniCallbackBase {
    enum FieldKind : int { INSTANCE_FIELD = 0, STATIC_FIELD = 1, HOST_OBJECT = 2 };

    /// Null when the host object is gone, or has no listener now.
    jobject GetFieldValue(const HostCall& host) const;

    jlong key = 0;  ///< The handle under which CallbackHelper knows the host object.
    jfieldID field = nullptr;
    FieldKind kind = INSTANCE_FIELD;
    const char* hostClass = nullptr;  ///< See ListenerField.
};

/// One method of a host listener. It becomes the std::function that it is passed as, which any
/// thread may call, and which returns JniJavaCaller::Default when there is nobody to ask.
class JniCallbackImpl {
public:
    /// Becomes an empty function.
    JniCallbackImpl() = default;
    JniCallbackImpl(const JniCallbackBase& listener, const JniJavaCaller& method)
        : target_(Target{listener, method}) {}

    /// The host's method takes the host object before the engine's arguments.
    JniCallbackImpl GetCallbackWithThis() const;

    template <typename Result, typename... Parameters>
    operator std::function<Result(Parameters...)>() const {
        if (!target_) {
            return nullptr;
        }
        return [target = *target_](Parameters... arguments) {
            return Call<Result>(target, arguments...);
        };
    }

private:
    struct Target {
        JniCallbackBase listener;
        JniJavaCaller method;
        bool withThis = false;
    };

    /// On a copy: the listener may clear or replace the function that is running.
    template <typename Result, typename... Arguments>
    static Result Call(Target target, const Arguments&... arguments) {
        static_assert(!std::is_pointer_v<Result>, "a host object ends with its HostCall");
        const HostCall host(HostCall::RELEASE_LINKS_TWICE);
        if (!host) {
            return JniJavaCaller::Default<Result>();
        }
        const jobject listener = target.listener.GetFieldValue(host);
        if (target.withThis && listener != nullptr) {
            const jobject self = host.Find(target.listener.key);
            return target.method.CallIn<Result>(host, listener, self, arguments...);
        }
        return target.method.CallIn<Result>(host, listener, arguments...);
    }

    std::optional<Target> target_;
};

/// The field in which a host class keeps a listener.
struct ListenerField {
    const char* name;
    const char* interface;  ///< As a signature: "Lkivo/qor/components/Component$ClickedListener;".
    JniCallbackBase::FieldKind kind = JniCallbackBase::INSTANCE_FIELD;
    /// For functions that outlive the host object, whose key may then come to stand for any other:
    /// one that is not of this class has no listener.
    const char* hostClass = nullptr;
};

/// A listener of a host object, for the time of the native that installs it. A field, an interface
/// or a method that the host lacks gives functions that call nothing, and leaves no exception.
class JniCallbackInterface {
public:
    /// Unless `wanted`, for which most natives pass their listener, all methods are empty
    /// functions.
    JniCallbackInterface(JNIEnv* env, jlong key, jobject hostObject, const ListenerField& field,
                         bool wanted = true);
    /// The host object is its own listener.
    JniCallbackInterface(JNIEnv* env, jlong key, jobject hostObject);
    ~JniCallbackInterface();
    JniCallbackInterface(const JniCallbackInterface&) = delete;
    JniCallbackInterface& operator=(const JniCallbackInterface&) = delete;

    JniCallbackImpl Method(const char* name, const char* signature) const;
    /// Returns a function that tells whether the host object has a listener when it is called.
    std::function<bool()> MakeListenerCheck() const;

private:
    JNIEnv* env_;
    JniCallbackBase listener_;
    jclass listenerClass_ = nullptr;
    bool wanted_ = true;
};

}  // namespace KIVO::QOR
