#include "qor/jni/callback/hook_call.h"

#include "base/logger.h"

namespace KIVO::QOR {

// Normally, a HostCall ends by calling releaseLink in the host, which then may release the objects
// that the engine has looked up. After these hooks, hosts do not expect that call, so
// KEEP_FOUND_OBJECTS leaves it out.
HookCall::HookCall(const char* proxy, const char* hook)
    : HostCall(KEEP_FOUND_OBJECTS), proxy_(proxy), hook_(hook) {
    if (GetEnv() == nullptr) {
        Require(nullptr, "env");  // logs that it is missing
    }
}

jobject HookCall::Require(const RequiredObject& object) {
    return hasAllObjects_ ? Require(Find(object.handle), object.name) : nullptr;
}

jobject HookCall::Require(jobject object, const char* name) {
    if (hasAllObjects_ && object == nullptr) {
        LogInfo("%s:%s %s null.", proxy_, hook_, name);
        hasAllObjects_ = false;
    }
    return hasAllObjects_ ? object : nullptr;
}

}  // namespace KIVO::QOR
