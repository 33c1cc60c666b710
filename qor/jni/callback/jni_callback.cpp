#include "qor/jni/callback/jni_callback.h"

#include <string>

#include "qorcoreui_adapter/host/jni_exceptions.h"
#include "qorcoreui_adapter/host/jobj_holder.h"

namespace KIVO::QOR {

static bool IsOfClass(const HostCall& host, jobject object, const char* name) {
    const jclass type = host->FindClass(name);
    return !host.ClearException() && host->IsInstanceOf(object, type);
}

jobject JniCallbackBase::GetFieldValue(const HostCall& host) const {
    const jobject object = host.Find(handle);
    if (object == nullptr || kind == HOST_OBJECT) {
        return object;
    }
    if (field == nullptr || (hostClass != nullptr && !IsOfClass(host, object, hostClass))) {
        return nullptr;
    }
    return kind == STATIC_FIELD ? host->GetStaticObjectField(host->GetObjectClass(object), field)
                                : host->GetObjectField(object, field);
}

JniCallbackImpl JniCallbackImpl::GetCallbackWithThis() const {
    JniCallbackImpl callback = *this;
    if (callback.target_) {
        callback.target_->withThis = true;
    }
    return callback;
}

JniCallbackInterface::JniCallbackInterface(JNIEnv* env, jlong handle, jobject hostObject,
                                           const ListenerField& field, bool hasListener)
    : env_(env),
      listener_{handle, /*field=*/nullptr, field.kind, field.hostClass},
      hasListener_(hasListener) {
    if (!hasListener || hostObject == nullptr) {
        return;
    }
    const jclass type = env->GetObjectClass(hostObject);
    const JobjHolder typeHolder(env, type);
    listener_.field = field.kind == JniCallbackBase::STATIC_FIELD
                          ? env->GetStaticFieldID(type, field.name, field.interface)
                          : env->GetFieldID(type, field.name, field.interface);
    if (ClearHostException(env)) {
        return;
    }
    const std::string signature = field.interface;  // the class is between `L` and `;`
    listenerClass_ = env->FindClass(signature.substr(1, signature.size() - 2).c_str());
    ClearHostException(env);
}

JniCallbackInterface::JniCallbackInterface(JNIEnv* env, jlong handle, jobject hostObject)
    : env_(env),
      listener_{handle, /*field=*/nullptr, JniCallbackBase::HOST_OBJECT},
      listenerClass_(hostObject != nullptr ? env->GetObjectClass(hostObject) : nullptr) {}

JniCallbackInterface::~JniCallbackInterface() {
    env_->DeleteLocalRef(listenerClass_);
}

JniCallbackImpl JniCallbackInterface::Method(const char* name, const char* signature) const {
    if (!hasListener_) {
        return {};
    }
    return {listener_, JniJavaCaller(env_, listenerClass_, name, signature)};
}

std::function<bool()> JniCallbackInterface::MakeListenerCheck() const {
    return [listener = listener_] {
        const HostCall host;
        return host && listener.GetFieldValue(host) != nullptr;
    };
}

}  // namespace KIVO::QOR
