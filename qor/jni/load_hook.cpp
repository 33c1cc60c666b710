#include <jni.h>

#include "base/logger.h"
#include "platform/font/font_manager.h"
#include "qor/event/scene_event_manager.h"
#include "qorcoreui/common/qor_throw.h"
#include "qorcoreui_adapter/host/cur_java_vm.h"
#include "qorcoreui_adapter/host/jni_exceptions.h"
#include "qorcoreui_adapter/host/jobj_holder.h"
#include "qorcoreui_adapter/thread/qor_ui_director.h"
#include "qorcoreui_adapter/thread/thread_looper.h"
#include "qorcoreui_adapter/thread/vsync_scheduler_adapter.h"

using namespace KIVO::QOR;

namespace {

/// Checks that the library is loaded again for the same host classes. Returns false and throws an
/// UnsatisfiedLinkError if they belong to another class loader: the engine calls only the classes
/// that loaded it first, so the others would get no frames and no events.
bool CheckSameHost(JNIEnv* env) {
    const JobjHolder helper(env, env->FindClass("kivo/qor/utils/CallbackHelper"));
    if (helper.Get() == nullptr) {
        return false;  // FindClass has thrown an error
    }
    if (env->IsSameObject(helper.Get(), JobjHolder::sJavaHelperClass_)) {
        return true;
    }
    const JobjHolder error(env, env->FindClass("java/lang/UnsatisfiedLinkError"));
    env->ThrowNew(static_cast<jclass>(error.Get()),
                  "The engine serves the host classes of another class loader in this process");
    return false;
}

}  // namespace

/// Called when the host loads this library, and again when it loads a library that links to it.
extern "C" JNIEXPORT jint JNICALL JNI_OnLoad(JavaVM* vm, void*) {
    JNIEnv* env = nullptr;
    if (vm->GetEnv(reinterpret_cast<void**>(&env), JNI_VERSION_1_6) != JNI_OK) {
        return JNI_ERR;
    }
    const bool isLoadedAgain = JobjHolder::sJavaHelperClass_ != nullptr;
    if (isLoadedAgain) {
        return CheckSameHost(env) ? JNI_VERSION_1_6 : JNI_ERR;
    }
    CurJavaVM::GetInstance()->SetJavaVM(vm);
    SceneEventManager::SetExceptionCallBack(JniThrowUIThreadException);
    SetJavaExceptionCallBack(JniThrowQorException);
    VsyncSchedulerAdapter::Register(env);
    FontManager::SystemFontInitialize();
    if (!JobjHolder::Initialize(env)) {
        return JNI_ERR;  // the engine could not call any listener
    }
    if (QORUIDirector::GetExistingInstance() == nullptr && !ThreadHandler::Create()->IsValid()) {
        // The first window creates the director, on the UI thread.
        LogFalseError("No looper prepared for main thread.");
    } else {
        QORUIDirector::InstanceForThread();  // creates it: this thread is the UI thread now
    }
    return JNI_VERSION_1_6;
}
