#pragma once

#include <jni.h>

#include <type_traits>

#include "qor/jni/callback/jni_java_caller.h"

namespace KIVO::QOR {

/// A host object that a hook needs: if it is missing, the hook calls nothing and logs `name`.
struct RequiredObject {
    /// Whether the object is looked up before or after the host object whose method is called. The
    /// order only decides which missing object is logged.
    enum LookupOrder { BEFORE_HOST_OBJECT, AFTER_HOST_OBJECT };

    RequiredObject(jlong handle, const char* name) : handle(handle), name(name) {}
    template <typename T>
    RequiredObject(T* nativeObject, const char* name, LookupOrder lookupOrder = AFTER_HOST_OBJECT)
        : handle(ToHandle(nativeObject)), name(name), lookupOrder(lookupOrder) {}

    jlong handle;
    const char* name;
    LookupOrder lookupOrder = AFTER_HOST_OBJECT;
};

/// Calls host methods for a hook of a proxy, and looks up the host objects that the hook needs. The
/// first one that is missing is logged as "proxy:hook name null.". From then on `Require` returns
/// null, and `Call` calls nothing. Most hooks can use HostProxy::CallHook instead.
class HookCall : public HostCall {
public:
    HookCall(const char* proxy, const char* hook);

    /// Returns false if a required object was missing.
    bool HasAllObjects() const { return hasAllObjects_; }
    /// Returns the host object, or logs that it is missing and returns null.
    jobject Require(const RequiredObject& object);
    /// Returns `object`, which the caller has looked up itself. If it is null, logs `name` as
    /// missing.
    jobject Require(jobject object, const char* name);

    /// Calls a method of `target`. The arguments are numbers and host objects, of the types that
    /// the method takes. Makes no call if `target` or `method` is null. A returned object is valid
    /// as long as this HookCall.
    template <typename Result = void, typename... Arguments>
    HostResult<Result> Call(jobject target, jmethodID method, Arguments... arguments) const {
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
