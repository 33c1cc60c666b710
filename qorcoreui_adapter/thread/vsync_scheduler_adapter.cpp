#include "qorcoreui_adapter/thread/vsync_scheduler_adapter.h"

#include "base/logger.h"
#include "qorcoreui_adapter/host/cur_java_vm.h"
#include "qorcoreui_adapter/host/host_call.h"

namespace KIVO::QOR {
namespace {

/// The host gets the address of a token with each request, and passes it back with the tick. By
/// then, the scheduler may have been destroyed.
using Token = std::weak_ptr<VsyncSchedulerAdapter>;

jclass g_clazz = nullptr;
jmethodID g_requestVsyncMethod = nullptr;
jmethodID g_postThreadInfo = nullptr;

/// Attaches the calling thread to the virtual machine. It is not detached afterwards, because it
/// will make more requests.
bool AttachCurrentThread() {
    JavaVM* vm = CurJavaVM::GetInstance()->GetJavaVM();
    if (vm == nullptr) {
        LogError("VsyncSchedulerAdapter:jvm is null.");
        return false;
    }
    JNIEnv* env = nullptr;
    if (vm->AttachCurrentThread(reinterpret_cast<void**>(&env), nullptr) != JNI_OK) {
        LogError("VsyncSchedulerAdapter:AttachCurrentThread failed.");
        return false;
    }
    return true;
}

}  // namespace

// ExceptionDescribe prints the pending exception, and also clears it.
bool VsyncSchedulerAdapter::Register(JNIEnv* env) {
    jclass local = env->FindClass("kivo/qor/vsync/VsyncSchedulerNativeAdapter");
    if (local == nullptr) {
        LogError("VsyncSchedulerAdapter:can not find class.");
        env->ExceptionDescribe();
        return false;
    }
    const auto clazz = static_cast<jclass>(env->NewGlobalRef(local));
    env->DeleteLocalRef(local);
    if (clazz == nullptr) {
        LogError("VsyncSchedulerAdapter:NewGlobalRef failed.");
        env->ExceptionDescribe();
        return false;
    }
    jmethodID requestVsync = env->GetStaticMethodID(clazz, "requestVsync", "(J)V");
    if (requestVsync == nullptr) {
        LogError("VsyncSchedulerAdapter:can not find method requestVsync.");
        env->ExceptionDescribe();
        env->DeleteGlobalRef(clazz);
        return false;
    }
    const JNINativeMethod onVsync = {const_cast<char*>("nativeOnVsync"), const_cast<char*>("(JJ)V"),
                                     reinterpret_cast<void*>(&NativeOnVsync)};
    if (env->RegisterNatives(clazz, &onVsync, 1) != JNI_OK) {
        LogError("VsyncSchedulerAdapter:RegisterNatives failed.");
        env->ExceptionDescribe();
        env->DeleteGlobalRef(clazz);
        return false;
    }
    g_clazz = clazz;
    g_requestVsyncMethod = requestVsync;
    LogDebug("VsyncSchedulerAdapter:jni is registered.");
    return true;
}

bool VsyncSchedulerAdapter::RequestVsyncPlatform() {
    if (!AttachCurrentThread()) {
        return false;
    }
    const HostCall host(HostCall::KEEP_FOUND_OBJECTS);  // a host listener may be running
    if (g_clazz == nullptr && !Register(host.GetEnv())) {
        LogError("VsyncSchedulerAdapter:Register failed.");
        return false;
    }
    auto* token = new Token(weak_from_this());
    host->CallStaticVoidMethod(g_clazz, g_requestVsyncMethod, reinterpret_cast<jlong>(token));
    // After an exception, the token is not deleted: the host may have stored it, and may still call
    // nativeOnVsync with it.
    return !host.ClearException();
}

void VsyncSchedulerAdapter::NativeOnVsync(JNIEnv*, jclass, jlong token, jlong timestampNs) {
    const std::unique_ptr<Token> ownedToken(reinterpret_cast<Token*>(token));
    const std::shared_ptr<VsyncSchedulerAdapter> target =
        ownedToken != nullptr ? ownedToken->lock() : nullptr;
    if (target == nullptr) {
        LogError("VsyncSchedulerAdapter:The target object has been released.");
        return;
    }
    target->OnVsync(timestampNs);
}

void VsyncSchedulerAdapter::PostRenderThreadInfo(int firstId, int secondId) {
    if (g_clazz == nullptr) {
        LogError("VsyncSchedulerAdapter:PostRenderThreadInfo g_class is null.");
        return;
    }
    if (!AttachCurrentThread()) {
        return;
    }
    const HostCall host(HostCall::KEEP_FOUND_OBJECTS);
    // Register does not look for this method: a host without it can still send ticks.
    if (g_postThreadInfo == nullptr) {
        g_postThreadInfo = host->GetStaticMethodID(g_clazz, "postRenderThreadInfo", "(II)V");
    }
    if (g_postThreadInfo == nullptr) {
        LogError("VsyncSchedulerAdapter:can not find method postRenderThreadInfo.");
        return;
    }
    host->CallStaticVoidMethod(g_clazz, g_postThreadInfo, firstId, secondId);
}

}  // namespace KIVO::QOR
