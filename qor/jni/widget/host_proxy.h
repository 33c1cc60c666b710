#pragma once

#include <jni.h>

#include <tuple>

#include "qor/jni/callback/hook_call.h"
#include "qor/jni/callback/jni_callback.h"

namespace KIVO::QOR {

/// The base of an engine object whose hooks are methods of a host object. It holds no reference
/// into the host: each call finds the object anew, and returns JniJavaCaller::Default without it.
///
///     size_t GetItemId(size_t position) const override { return CallHost<jlong>(id_, position); }
class HostProxy {
public:
    /// What the log calls the proxy and its host object: {"UIListProviderProxy", "providerObj"}.
    struct Names {
        const char* proxy = "";
        const char* host = "";
    };

    /// The host object that is registered under `key`.
    HostProxy(jlong key, HostCall::Links links)
        : target_{key, nullptr, JniCallbackBase::HOST_OBJECT}, links_(links) {}
    /// What a field of that object holds.
    HostProxy(jlong key, jfieldID field, HostCall::Links links)
        : target_{key, field, JniCallbackBase::INSTANCE_FIELD}, links_(links) {}
    /// For a proxy that uses CallHook.
    HostProxy(jlong key, Names names) : HostProxy(key, HostCall::KEEP_LINKS) { names_ = names; }

    template <typename Result = void, typename... Arguments>
    Result CallHost(JniJavaCaller method, const Arguments&... arguments) const {
        const HostCall host(links_);
        return host ? method.CallIn<Result>(host, target_.GetFieldValue(host), arguments...)
                    : JniJavaCaller::Default<Result>();
    }

    /// For a method that returns an object: what `read(env, object)` makes of it. A null object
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

    /// For a hook that makes no call without the host objects that it needs, logs the one that is
    /// missing, and has a neutral value of its own. A RequiredObject arrives as its host object.
    ///
    ///     CallHook(__func__, hold_, RequiredObject(&owner, "voObj"));
    ///     return CallHook<jint>(__func__, count_).value_or(0);
    template <typename Result = void, typename... Arguments>
    HostAnswer<Result> CallHook(const char* hook, jmethodID method, Arguments... arguments) const {
        static_assert(!std::is_pointer_v<Result>, "a host object ends with its HookCall");
        HookCall call(names_.proxy, hook);
        std::tuple<decltype(Resolve(call, arguments))...> values;
        const auto resolve = [&]([[maybe_unused]] RequiredObject::LookupOrder lookupOrder,
                                 auto&... value) {
            (ResolveIf(GetLookupOrder(arguments) == lookupOrder, call, arguments, value), ...);
        };
        return std::apply(
            [&](auto&... value) {
                resolve(RequiredObject::LOOK_UP_BEFORE_TARGET, value...);
                const jobject target = call.Require(GetHost());
                resolve(RequiredObject::LOOK_UP_AFTER_TARGET, value...);
                return call.Call<Result>(target, method, value...);
            },
            values);
    }

    /// For a hook that has more to do, with a HookCall of its own.
    RequiredObject GetHost() const { return {target_.key, names_.host}; }

private:
    static RequiredObject::LookupOrder GetLookupOrder(RequiredObject object) {
        return object.lookupOrder;
    }
    static RequiredObject::LookupOrder GetLookupOrder(auto /*value*/) {
        return RequiredObject::LOOK_UP_AFTER_TARGET;
    }
    static jobject Resolve(HookCall& call, RequiredObject object) { return call.Require(object); }
    static auto Resolve(HookCall& /*call*/, auto value) { return value; }
    static void ResolveIf(bool isItsTurn, HookCall& call, auto argument, auto& value) {
        if (isItsTurn) {
            value = Resolve(call, argument);
        }
    }

    JniCallbackBase target_;
    HostCall::Links links_;
    Names names_;
};

}  // namespace KIVO::QOR
