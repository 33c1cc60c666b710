#pragma once

#include <jni.h>

#include "qorcoreui_adapter/host/handle.h"
#include "qorcoreui_adapter/host/jni_env_helper.h"

namespace KIVO::QOR {

/// One call into the host, from any thread:
///
///     HostCall host;
///     if (host) {
///         host->CallVoidMethod(host.Find(component), method);
///     }
///
/// The destructor describes and clears an exception that the host threw, releases all local
/// references made meanwhile and what Find returned, and detaches a thread that had to be attached.
/// An exception that was pending before is put aside, and is pending again afterwards.
class HostCall {
public:
    /// How often the destructor calls CallbackHelper.releaseLink, which lets go of what Find
    /// returned: not at all for a call without Find, whose links may be those of a listener that is
    /// running; twice after a listener, as the host expects; otherwise once.
    enum Links : int { KEEP_LINKS = 0, RELEASE_LINKS = 1, RELEASE_LINKS_TWICE = 2 };

    explicit HostCall(Links links = RELEASE_LINKS);
    ~HostCall();
    HostCall(const HostCall&) = delete;
    HostCall& operator=(const HostCall&) = delete;

    /// False, with a log line, when the host cannot be reached.
    explicit operator bool() const { return env_ != nullptr; }
    JNIEnv* operator->() const { return env_; }
    JNIEnv* GetEnv() const { return env_; }

    /// The host object registered for a native one, or null.
    jobject Find(jlong handle) const;
    template <typename T>
    jobject Find(T* nativeObject) const {
        return Find(ToHandle(nativeObject));
    }

    /// A new host object; the arguments are those of the constructor's signature. Null, and no
    /// exception, when it cannot be made.
    jobject New(const char* classPath, const char* signature, ...) const;

    /// Describes and clears the exception that the host threw. Returns false if there is none. Call
    /// it between two calls if the second makes no sense after a failure of the first.
    bool ClearException() const;

private:
    JniEnvHelper thread_;
    JNIEnv* env_;
    Links links_;
    jthrowable pendingException_ = nullptr;
};

}  // namespace KIVO::QOR
