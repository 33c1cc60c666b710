#pragma once

#include <jni.h>

#include "qorcoreui_adapter/host/handle.h"
#include "qorcoreui_adapter/host/jni_env_helper.h"

namespace KIVO::QOR {

/// Makes calls into the host, from any thread:
///
///     HostCall host;
///     if (host) {
///         host->CallVoidMethod(host.Find(component), method);
///     }
///
/// The constructor attaches the thread to the virtual machine if necessary, and puts aside an
/// exception that is already pending. The destructor prints and clears an exception that the host
/// has thrown in the meantime, and releases all local references that were made. Then it makes the
/// earlier exception pending again, and detaches the thread if the constructor has attached it.
class HostCall {
public:
    /// How often the destructor calls CallbackHelper.releaseLink, with which a host may release the
    /// objects that Find has returned. Hosts expect a fixed number of these calls for each kind of
    /// callback, such as two after a listener. The CallbackHelper in host/java/ ignores them.
    enum ReleaseCalls : int {
        KEEP_FOUND_OBJECTS = 0,  // a host listener that is running may need them
        RELEASE_FOUND_OBJECTS = 1,
        RELEASE_FOUND_OBJECTS_TWICE = 2,
    };

    explicit HostCall(ReleaseCalls releaseCalls = RELEASE_FOUND_OBJECTS);
    ~HostCall();
    HostCall(const HostCall&) = delete;
    HostCall& operator=(const HostCall&) = delete;

    /// Returns false if the host cannot be reached. The constructor has logged that.
    explicit operator bool() const { return env_ != nullptr; }
    JNIEnv* operator->() const { return env_; }
    JNIEnv* GetEnv() const { return env_; }

    /// Returns the host object that is registered for a native object, or null.
    jobject Find(jlong handle) const;
    template <typename T>
    jobject Find(T* nativeObject) const {
        return Find(ToHandle(nativeObject));
    }

    /// Creates a host object. `signature` is that of its constructor, whose arguments follow.
    /// Returns null if that fails, and leaves no exception pending.
    jobject New(const char* classPath, const char* signature, ...) const;

    /// Prints and clears the exception that the host has thrown. Returns false if there is none.
    /// Call it between two calls if the second makes no sense after a failure of the first.
    bool ClearException() const;

private:
    JniEnvHelper envHelper_;
    JNIEnv* env_;
    ReleaseCalls releaseCalls_;
    jthrowable pendingException_ = nullptr;
};

}  // namespace KIVO::QOR
