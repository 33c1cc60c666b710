#include "qor/jni/callback/hook_call.h"

#include "base/logger.h"
#include "qorcoreui_adapter/host/jni_exceptions.h"
#include "qorcoreui_adapter/host/jobj_holder.h"

namespace KIVO::QOR {

jmethodID FindMethod(JNIEnv* env, jclass type, const char* name, const char* signature) {
    const jmethodID method = type != nullptr ? env->GetMethodID(type, name, signature) : nullptr;
    return TakeHostException(env) ? nullptr : method;
}

jmethodID FindMethod(JNIEnv* env, jobject object, const char* name, const char* signature) {
    const JobjHolder type(env, object != nullptr ? env->GetObjectClass(object) : nullptr);
    return FindMethod(env, static_cast<jclass>(type.Get()), name, signature);
}

HookCall::HookCall(const char* proxy, const char* hook)
    : HostCall(KEEP_LINKS), proxy_(proxy), hook_(hook) {
    if (GetEnv() == nullptr) {
        Need(nullptr, "env");
    }
}

jobject HookCall::Need(const Needed& object) {
    return whole_ ? Need(Find(object.key), object.name) : nullptr;
}

jobject HookCall::Need(jobject object, const char* name) {
    if (whole_ && object == nullptr) {
        LogInfo("%s:%s %s null.", proxy_, hook_, name);
        whole_ = false;
    }
    return whole_ ? object : nullptr;
}

}  // namespace KIVO::QOR
