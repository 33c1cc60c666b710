// Natives with which the preview's scripts read the engine's clock, and replace CallbackHelper, the
// class with which the engine finds its host objects. They have their full names, because the build
// makes no headers for the preview's classes.
#include <jni.h>

#include <chrono>

#include "base/system_clock.h"
#include "qorcoreui_adapter/host/jobj_holder.h"

using namespace KIVO::QOR;

extern "C" {

JNIEXPORT jlong JNICALL Java_kivo_qor_preview_EngineHooks_getTimeOfDay(JNIEnv*, jclass) {
    const auto time = SystemClock::Now().time_since_epoch();
    return std::chrono::duration_cast<std::chrono::milliseconds>(time).count();
}

JNIEXPORT void JNICALL Java_kivo_qor_preview_EngineHooks_setCallbackHelper(JNIEnv* env, jclass,
                                                                           jclass helper) {
    JobjHolder::sFindObjectMethod_ =
        env->GetStaticMethodID(helper, "find", "(J)Ljava/lang/Object;");
    JobjHolder::sReleaseLinkMethod_ = env->GetStaticMethodID(helper, "releaseLink", "()V");
    JobjHolder::sRemoveObjectMappingMethod_ =
        env->GetStaticMethodID(helper, "removeFromNative", "(J)V");
    JobjHolder::sJavaHelperClass_ = static_cast<jclass>(env->NewGlobalRef(helper));
}

}  // extern "C"
