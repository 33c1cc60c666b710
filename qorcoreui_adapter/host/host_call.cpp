#include "qorcoreui_adapter/host/host_call.h"

#include "qorcoreui_adapter/host/jobj_holder.h"

namespace KIVO::QOR {

HostCall::HostCall(Links links) : env_(thread_.Get()), links_(links) {
    constexpr jint LOCAL_REFERENCES = 16;
    if (env_ == nullptr) {
        return;
    }
    earlier_ = env_->ExceptionOccurred();
    env_->ExceptionClear();
    env_->PushLocalFrame(LOCAL_REFERENCES);
}

HostCall::~HostCall() {
    if (env_ == nullptr) {
        return;
    }
    TakeException();
    if (links_ == RELEASE_LINKS && JobjHolder::sJavaHelperClass_ != nullptr) {
        env_->CallStaticVoidMethod(JobjHolder::sJavaHelperClass_, JobjHolder::sReleaseLinkMethod_);
        TakeException();
    }
    env_->PopLocalFrame(nullptr);
    if (earlier_ != nullptr) {
        env_->Throw(earlier_);
        env_->DeleteLocalRef(earlier_);
    }
}

jobject HostCall::Find(jlong handle) const {
    if (JobjHolder::sJavaHelperClass_ == nullptr) {
        return nullptr;
    }
    jobject found = env_->CallStaticObjectMethod(JobjHolder::sJavaHelperClass_,
                                                 JobjHolder::sFindObjectMethod_, handle);
    return TakeException() ? nullptr : found;
}

bool HostCall::TakeException() const {
    if (!env_->ExceptionCheck()) {
        return false;
    }
    env_->ExceptionDescribe();  // clears it, too
    return true;
}

}  // namespace KIVO::QOR
