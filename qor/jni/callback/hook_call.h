#pragma once

#include <jni.h>

#include <type_traits>

#include "qor/jni/callback/jni_java_caller.h"

namespace KIVO::QOR {

/// A host object that a hook cannot do without, and what the log calls it when it is missing.
struct RequiredObject {
    /// Whether it is looked for before the object that is called, or after it. The order only
    /// decides which missing object is logged.
    enum LookupOrder { LOOK_UP_BEFORE_TARGET, LOOK_UP_AFTER_TARGET };

    RequiredObject(jlong key, const char* name) : key(key), name(name) {}
    template <typename T>
    RequiredObject(T* nativeObject, const char* name, LookupOrder turn = LOOK_UP_AFTER_TARGET)
        : key(ToHandle(nativeObject)), name(name), turn(turn) {}

    jlong key;
    const char* name;
    LookupOrder turn = LOOK_UP_AFTER_TARGET;
};

/// One run of a hook of a proxy, which releases no links. The first thing that is missing is logged
/// as "proxy:hook name null.", and from then on nothing is found or called. Most hooks need no more
/// than HostProxy::CallHook.
class HookCall : public HostCall {
public:
    HookCall(const char* proxy, const char* hook);

    /// While nothing is missing.
    bool HasAllObjects() const { return whole_; }
    jobject Require(const RequiredObject& object);
    /// Returns `object`, which the caller has got by other means, or logs that it is missing.
    jobject Require(jobject object, const char* name);

    /// The arguments are numbers and host objects, of the types that the method takes. A null
    /// target or method makes no call. A returned object is valid as long as this HookCall.
    template <typename Result = void, typename... Arguments>
    HostAnswer<Result> Call(jobject target, jmethodID method, Arguments... arguments) const {
        static_assert(
            ((std::is_arithmetic_v<Arguments> || std::is_convertible_v<Arguments, jobject>)&&...));
        return CallMethod<Result>(*this, whole_ ? target : nullptr, method, arguments...);
    }

private:
    const char* proxy_;
    const char* hook_;
    bool whole_ = true;
};

}  // namespace KIVO::QOR
