#include "qorcoreui_adapter/host/host_call.h"

#include <cstdarg>

#include "base/trace.h"
#include "qorcoreui_adapter/host/jni_exceptions.h"
#include "qorcoreui_adapter/host/jobj_holder.h"

namespace KIVO::QOR {

// The static members of JobjHolder are the host class CallbackHelper and its methods.

HostCall::HostCall(ReleaseCalls releaseCalls)
    : env_(envHelper_.Get()), releaseCalls_(releaseCalls) {
    constexpr jint LOCAL_REFERENCES = 16;
    if (env_ == nullptr) {
        return;
    }
    // This reference is made outside the local frame: the destructor needs it after it has popped
    // the frame.
    pendingException_ = env_->ExceptionOccurred();
    env_->ExceptionClear();
    env_->PushLocalFrame(LOCAL_REFERENCES);
    BeginHostCall(env_);  // counts nested calls, to recover from an overflow of the host's stack
    BeginTraceSection("HostCall");
}

HostCall::~HostCall() {
    if (env_ == nullptr) {
        return;
    }
    EndTraceSection();
    ClearException();
    for (int i = 0; i < releaseCalls_ && JobjHolder::sJavaHelperClass_ != nullptr; ++i) {
        env_->CallStaticVoidMethod(JobjHolder::sJavaHelperClass_, JobjHolder::sReleaseLinkMethod_);
        ClearException();
    }
    EndHostCall(env_);
    env_->PopLocalFrame(nullptr);
    if (pendingException_ != nullptr) {
        env_->Throw(pendingException_);
        env_->DeleteLocalRef(pendingException_);
    }
}

jobject HostCall::Find(jlong handle) const {
    if (JobjHolder::sJavaHelperClass_ == nullptr) {
        return nullptr;
    }
    jobject found = env_->CallStaticObjectMethod(JobjHolder::sJavaHelperClass_,
                                                 JobjHolder::sFindObjectMethod_, handle);
    return ClearException() ? nullptr : found;
}

jobject HostCall::New(const char* classPath, const char* signature, ...) const {
    const jclass hostClass = env_->FindClass(classPath);
    const JobjHolder classHolder(env_, hostClass);
    const jmethodID constructor =
        hostClass != nullptr ? env_->GetMethodID(hostClass, "<init>", signature) : nullptr;
    if (ClearException()) {
        return nullptr;
    }
    va_list arguments;
    va_start(arguments, signature);
    const jobject object = env_->NewObjectV(hostClass, constructor, arguments);
    va_end(arguments);
    return ClearException() ? nullptr : object;
}

bool HostCall::ClearException() const {
    return ClearHostException(env_);
}

}  // namespace KIVO::QOR
