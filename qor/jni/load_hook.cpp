#include <jni.h>

#include "platform/font/font_manager.h"
#include "qor/event/scene_event_manager.h"
#include "qorcoreui/common/qor_throw.h"
#include "qorcoreui_adapter/host/cur_java_vm.h"
#include "qorcoreui_adapter/host/jni_exceptions.h"
#include "qorcoreui_adapter/host/jobj_holder.h"
#include "qorcoreui_adapter/thread/qor_ui_director.h"
#include "qorcoreui_adapter/thread/vsync_scheduler_adapter.h"

using namespace KIVO::QOR;

namespace {

/// The engine calls the host classes that loaded it first. Others with the same names would get no
/// frame and no event, and so are told at once.
bool IsSameHost(JNIEnv* env) {
    const JobjHolder helper(env, env->FindClass("kivo/qor/utils/CallbackHelper"));
    if (helper.Get() == nullptr) {
        return false;  // the host has the reason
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

/// The host calls this when it loads this library, and again when it loads one that links it.
extern "C" JNIEXPORT jint JNICALL JNI_OnLoad(JavaVM* vm, void*) {
    JNIEnv* env = nullptr;
    if (vm->GetEnv(reinterpret_cast<void**>(&env), JNI_VERSION_1_6) != JNI_OK) {
        return JNI_ERR;
    }
    if (JobjHolder::sJavaHelperClass_ != nullptr) {
        return IsSameHost(env) ? JNI_VERSION_1_6 : JNI_ERR;
    }
    CurJavaVM::GetInstance()->SetJavaVM(vm);
    SceneEventManager::SetExceptionCallBack(JniThrowUIThreadException);
    SetJavaExceptionCallBack(JniThrowQorException);
    VsyncSchedulerAdapter::Register(env);
    FontManager::SystemFontInitialize();
    if (!JobjHolder::Initialize(env)) {
        return JNI_ERR;  // no listener could ever be called
    }
    QORUIDirector::InstanceForThread();
    return JNI_VERSION_1_6;
}
