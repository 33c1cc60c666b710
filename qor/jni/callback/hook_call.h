#pragma once

#include <jni.h>

#include <type_traits>

#include "qor/jni/callback/jni_java_caller.h"

namespace KIVO::QOR {

/// A host object without which a hook calls nothing, and its name in the log.
struct RequiredObject {
    /// Whether the object is looked up before or after the target of the call. The order only
    /// decides which missing object is logged.
    enum LookupOrder { LOOK_UP_BEFORE_TARGET, LOOK_UP_AFTER_TARGET };

    RequiredObject(jlong key, const char* name) : key(key), name(name) {}
    template <typename T>
    RequiredObject(T* nativeObject, const char* name,
                   LookupOrder lookupOrder = LOOK_UP_AFTER_TARGET)
        : key(ToHandle(nativeObject)), name(name), lookupOrder(lookupOrder) {}

    jlong key;
    const char* name;
    LookupOrder lookupOrder = LOOK_UP_AFTER_TARGET;
};

/// One run of a hook of a proxy, which releases no links. The first required object that is missing
/// is logged as "proxy:hook name null.". From then on `Require` returns null and `Call` calls
/// nothing. Most hooks need no more than HostProxy::CallHook.
class HookCall : public HostCall {
public:
    HookCall(const char* proxy, const char* hook);

    /// Returns false once a required object was missing.
    bool HasAllObjects() const { return hasAllObjects_; }
    /// Returns the host object, or logs that it is missing and returns null.
    jobject Require(const RequiredObject& object);
    /// Returns `object`, which the caller has got by other means, or logs that it is missing.
    jobject Require(jobject object, const char* name);

    /// The arguments are numbers and host objects, of the types that the method takes. A null
    /// target or method makes no call. A returned object is valid as long as this HookCall.
    template <typename Result = void, typename... Arguments>
    HostAnswer<Result> Call(jobject target, jmethodID method, Arguments... arguments) const {
        static_assert(
            ((std::is_arithmetic_v<Arguments> || std::is_convertible_v<Arguments, jobject>)&&...));
        return CallMethod<Result>(*this, hasAllObjects_ ? target : nullptr, method, arguments...);
    }

private:
    const char* proxy_;
    const char* hook_;
    bool hasAllObjects_ = true;
};

}  // namespace KIVO::QOR
