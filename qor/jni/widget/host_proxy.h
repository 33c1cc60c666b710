#pragma once

#include <jni.h>

#include <type_traits>

#include "qor/jni/callback/hook_call.h"
#include "qor/jni/callback/jni_callback.h"

namespace KIVO::QOR {

/// Calls methods of one host object. Proxies have it as a base class or as a member. It does not
/// keep the host object alive, but looks it up at each call:
///
///     size_t GetItemId(size_t position) const override { return CallHost<jlong>(id_, position); }
///
/// There are two kinds of calls. CallHost and ReadFromHost return a default value if the host
/// object is gone. CallHook also logs that, and lets the caller choose the value.
class HostProxy {
public:
    /// The names of the proxy and its host object in log lines, such as "UIListProviderProxy" and
    /// "providerObj".
    struct Names {
        const char* proxy = "";
        const char* host = "";
    };

    /// Calls the host object that is registered under `handle`. `releaseCalls`: see HostCall.
    HostProxy(jlong handle, HostCall::ReleaseCalls releaseCalls)
        : target_{handle, /*field=*/nullptr, JniCallbackBase::HOST_OBJECT},
          releaseCalls_(releaseCalls) {}
    /// Calls the object that this field of the registered host object holds at the time of a call.
    HostProxy(jlong handle, jfieldID field, HostCall::ReleaseCalls releaseCalls)
        : target_{handle, field, JniCallbackBase::INSTANCE_FIELD}, releaseCalls_(releaseCalls) {}
    /// Calls the registered host object with CallHook, whose log lines contain the names.
    HostProxy(jlong handle, Names names) : HostProxy(handle, HostCall::KEEP_FOUND_OBJECTS) {
        names_ = names;
    }

    /// Returns the result of the method. If there is no host object, or if it throws, returns -1
    /// for a number, and otherwise false or null.
    template <typename Result = void, typename... Arguments>
    Result CallHost(JniJavaCaller method, const Arguments&... arguments) const {
        const HostCall host(releaseCalls_);
        return host ? method.CallIn<Result>(host, target_.GetFieldValue(host), arguments...)
                    : JniJavaCaller::Default<Result>();
    }

    /// Calls a method that returns an object, and returns `read(env, object)`. Returns an empty
    /// value if the method returns null, there is no host object, or it throws.
    template <typename Read, typename... Arguments>
    auto ReadFromHost(Read read, JniJavaCaller method, const Arguments&... arguments) const {
        const HostCall host(releaseCalls_);
        const jobject object =
            host ? method.CallIn<jobject>(host, target_.GetFieldValue(host), arguments...)
                 : nullptr;
        using Result = decltype(read(host.GetEnv(), object));
        return object != nullptr ? read(host.GetEnv(), object) : Result();
    }

    /// Calls a method. Each host object that it takes is passed as a RequiredObject. If one of
    /// these or the host object of the proxy is missing, logs the first missing one and makes no
    /// call. Returns an empty optional, or false for a method that returns nothing, if no call was
    /// made or the host threw.
    ///
    ///     CallHook(__func__, hold_, RequiredObject(&owner, "voObj"));
    ///     return CallHook<jint>(__func__, count_).value_or(0);
    template <typename Result = void, typename... Arguments>
    HostResult<Result> CallHook(const char* hook, jmethodID method, Arguments... arguments) const {
        // The caller would get a reference that is no longer valid.
        static_assert(!std::is_pointer_v<Result>, "a host object ends with its HookCall");
        return LookUpAndCall<Result>(hook, method, HookArgument<Arguments>{arguments}...);
    }

    /// Returns the host object as an argument for HookCall::Require, which a hook needs if it makes
    /// its own HookCall.
    RequiredObject GetHost() const { return {target_.handle, names_.host}; }

private:
    /// An argument of CallHook.
    template <typename T>
    struct HookArgument {
        static constexpr bool IS_HOST_OBJECT = std::is_same_v<T, RequiredObject>;

        /// Looks up the argument if it is a host object whose turn it is.
        void LookUp(HookCall& call, RequiredObject::LookupOrder order) {
            if constexpr (IS_HOST_OBJECT) {
                if (argument.lookupOrder == order) {
                    hostObject = call.Require(argument);
                }
            }
        }
        /// Returns the argument as the host's method takes it.
        auto GetValue() const {
            if constexpr (IS_HOST_OBJECT) {
                return hostObject;
            } else {
                return argument;
            }
        }

        T argument;
        jobject hostObject = nullptr;
    };

    /// Looks up the target of the call, and the host objects among the arguments: some before it,
    /// the others after it. The first missing object is logged.
    template <typename Result, typename... Arguments>
    HostResult<Result> LookUpAndCall(const char* hook, jmethodID method,
                                     Arguments... arguments) const {
        HookCall call(names_.proxy, hook);
        (arguments.LookUp(call, RequiredObject::BEFORE_HOST_OBJECT), ...);
        const jobject target = call.Require(GetHost());
        (arguments.LookUp(call, RequiredObject::AFTER_HOST_OBJECT), ...);
        return call.Call<Result>(target, method, arguments.GetValue()...);
    }

    JniCallbackBase target_;
    HostCall::ReleaseCalls releaseCalls_;
    Names names_;
};

}  // namespace KIVO::QOR
