/*
 * Asks the virtual machine for the thread's environment before attaching, so when helpers are
 * nested on one thread, only the one that attached it detaches it.
 */
#include "qorcoreui_adapter/host/jni_env_helper.h"

#include "base/logger.h"
#include "qorcoreui_adapter/host/cur_java_vm.h"

namespace KIVO::QOR {

JniEnvHelper::JniEnvHelper() : vm_(CurJavaVM::GetInstance()->GetJavaVM()) {
    if (vm_ == nullptr) {
        LogError("JavaVM is null.");
        return;
    }
    if (vm_->GetEnv(reinterpret_cast<void**>(&env_), JNI_VERSION_1_6) == JNI_OK) {
        // `attached_` stays false, so the destructor leaves the thread as it was.
        return;
    }
    env_ = nullptr;
    vm_->AttachCurrentThread(reinterpret_cast<void**>(&env_), nullptr);
    attached_ = env_ != nullptr;
    if (!attached_) {
        LogError("Get env for current thread failed.");
    }
}

JniEnvHelper::~JniEnvHelper() {
    if (attached_) {
        vm_->DetachCurrentThread();
    }
}

}  // namespace KIVO::QOR
