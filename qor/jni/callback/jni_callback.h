#pragma once

#include <jni.h>

#include <functional>
#include <optional>

#include "qor/jni/callback/jni_java_caller.h"
#include "qorcoreui_adapter/jni/native.h"

// How the engine calls a host listener. The names of the three classes say little:
//
// - JniCallbackInterface is created by the native that installs the listener. Its function `Method`
//   returns a JniCallbackImpl.
// - JniCallbackImpl is one method of the listener. It converts to the std::function that a setter
//   of the engine takes.
// - JniCallbackBase is what that function keeps: the handle of the host object, and the field from
//   which it reads the listener at each call.

/// Defines a native with the parameters (handle, listener). It gives a setter of the engine a
/// function that calls the listener's method, or an empty function if the listener is null. For a
/// listener with several methods, write the native out, like nativeSetOnScaleCallback.
#define LISTENER(name, setter, field, interface, method, signature)                            \
    NATIVE(void, name, jlong handle, jobject listener) {                                       \
        if (auto* object = SELF(handle)) {                                                     \
            const JniCallbackInterface hostListener(env, handle, hostSelf, {field, interface}, \
                                                    listener != nullptr);                      \
            object->setter(hostListener.Method(method, signature));                            \
        }                                                                                      \
    }

namespace KIVO::QOR {

/// Finds the listener of a host object. The listener is looked up at each call, so that no
/// reference to the host is kept.
struct JniCallbackBase {
    /// Where the listener is. With HOST_OBJECT, the host object is its own listener.
    enum FieldKind : int { INSTANCE_FIELD = 0, STATIC_FIELD = 1, HOST_OBJECT = 2 };

    /// Despite its name, returns the listener: the value of the field, or the host object itself
    /// for HOST_OBJECT. Returns null if the host object is gone or has no listener now.
    jobject GetFieldValue(const HostCall& host) const;

    jlong handle = 0;  ///< The handle under which CallbackHelper knows the host object.
    jfieldID field = nullptr;
    FieldKind kind = INSTANCE_FIELD;
    const char* hostClass = nullptr;  ///< If set, only objects of this class have the listener.
};

/// One method of a host listener. It converts to a std::function, which calls the method and may be
/// called on any thread. If there is no listener, or the call fails, the function returns
/// JniJavaCaller::Default.
class JniCallbackImpl {
public:
    /// Converts to an empty function.
    JniCallbackImpl() = default;
    JniCallbackImpl(const JniCallbackBase& listener, const JniJavaCaller& method)
        : target_(Target{listener, method}) {}

    /// Returns a copy that passes the host object to the method, before the engine's arguments.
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

    /// `target` is a copy, because the listener may clear or replace the std::function that is
    /// running.
    template <typename Result, typename... Arguments>
    static Result Call(Target target, const Arguments&... arguments) {
        // `host` would release the reference before it is returned.
        static_assert(!std::is_pointer_v<Result>, "a host object ends with its HostCall");
        const HostCall host(HostCall::RELEASE_FOUND_OBJECTS_TWICE);
        if (!host) {
            return JniJavaCaller::Default<Result>();
        }
        const jobject listener = target.listener.GetFieldValue(host);
        if (target.withThis && listener != nullptr) {
            const jobject hostSelf = host.Find(target.listener.handle);
            return target.method.CallIn<Result>(host, listener, hostSelf, arguments...);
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
    /// If set, only host objects of this class have the listener. Set it if the functions may live
    /// longer than the host object: its handle may then belong to an object of any class.
    const char* hostClass = nullptr;
};

/// Creates functions that call a listener of a host object. It exists only during the native that
/// installs the listener. If the host lacks the field, the interface or a method, the functions
/// call nothing, and no exception is left pending.
class JniCallbackInterface {
public:
    /// The host object is registered under `handle`. If `hasListener` is false, as in a native that
    /// gets null for its listener, `Method` returns only empty functions.
    JniCallbackInterface(JNIEnv* env, jlong handle, jobject hostObject, const ListenerField& field,
                         bool hasListener = true);
    /// Use this if the host object is its own listener.
    JniCallbackInterface(JNIEnv* env, jlong handle, jobject hostObject);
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
    bool hasListener_ = true;
};

}  // namespace KIVO::QOR
