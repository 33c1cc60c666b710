#pragma once

#include <jni.h>

#include "qor/jni/callback/jni_callback.h"

namespace KIVO::QOR {

/// The base of an engine object whose hooks are methods of a host object. It holds no reference
/// into the host: each call finds the object anew, and answers JniJavaCaller::Default without it.
///
///     size_t GetItemId(size_t position) const override { return CallHost<jlong>(id_, position); }
class HostProxy {
public:
    /// The host object that is registered under `key`.
    HostProxy(jlong key, HostCall::Links links)
        : target_{key, nullptr, JniCallbackBase::HOST_OBJECT}, links_(links) {}
    /// What a field of that object holds.
    HostProxy(jlong key, jfieldID field, HostCall::Links links)
        : target_{key, field, JniCallbackBase::INSTANCE_FIELD}, links_(links) {}

    /// The host may destroy the proxy meanwhile, here and in the next.
    template <typename Result = void, typename... Arguments>
    Result CallHost(JniJavaCaller method, const Arguments&... arguments) const {
        const HostCall host(links_);
        return host ? method.CallIn<Result>(host, target_.GetFieldValue(host), arguments...)
                    : JniJavaCaller::Default<Result>();
    }

    /// For a method that answers an object: what `read(env, object)` makes of it. A null object
    /// gives the empty value.
    template <typename Read, typename... Arguments>
    auto ReadFromHost(Read read, JniJavaCaller method, const Arguments&... arguments) const {
        const HostCall host(links_);
        const jobject answer =
            host ? method.CallIn<jobject>(host, target_.GetFieldValue(host), arguments...)
                 : nullptr;
        using Result = decltype(read(host.GetEnv(), answer));
        return answer != nullptr ? read(host.GetEnv(), answer) : Result();
    }

private:
    JniCallbackBase target_;
    HostCall::Links links_;
};

}  // namespace KIVO::QOR
