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

/// The host calls this when it loads this library, and again when it loads one that links it.
extern "C" JNIEXPORT jint JNICALL JNI_OnLoad(JavaVM* vm, void*) {
    JNIEnv* env = nullptr;
    if (vm->GetEnv(reinterpret_cast<void**>(&env), JNI_VERSION_1_6) != JNI_OK) {
        return JNI_ERR;
    }
    if (JobjHolder::sJavaHelperClass_ != nullptr) {
        return JNI_VERSION_1_6;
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
