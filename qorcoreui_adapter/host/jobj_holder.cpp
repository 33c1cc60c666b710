/*
 * Releases the local reference of a holder, and looks up the host class and methods that the
 * static members keep. Initialize has to succeed before those members can be used.
 */
#include "qorcoreui_adapter/host/jobj_holder.h"

#include "base/logger.h"

namespace KIVO::QOR {

jclass JobjHolder::sJavaHelperClass_ = nullptr;
jmethodID JobjHolder::sFindObjectMethod_ = nullptr;
jmethodID JobjHolder::sReleaseLinkMethod_ = nullptr;
jmethodID JobjHolder::sRemoveObjectMappingMethod_ = nullptr;

int ReferenceRecord::refCnt_ = 0;

JobjHolder::~JobjHolder() {
    if (env_ != nullptr && object_ != nullptr) {
        env_->DeleteLocalRef(object_);
    }
}

bool JobjHolder::Initialize(JNIEnv* env) {
    // The holder releases the local class reference on both return paths, and does nothing if the
    // class was not found.
    const JobjHolder classHolder(env, env->FindClass("kivo/qor/utils/CallbackHelper"));
    const auto helperClass = static_cast<jclass>(classHolder.Get());
    jmethodID find = nullptr;
    jmethodID releaseLink = nullptr;
    jmethodID remove = nullptr;
    // Stops at the first failed lookup, whose exception is then still pending for
    // ExceptionDescribe, which prints and clears it.
    const bool complete =
        helperClass != nullptr &&
        (find = env->GetStaticMethodID(helperClass, "find", "(J)Ljava/lang/Object;")) &&
        (releaseLink = env->GetStaticMethodID(helperClass, "releaseLink", "()V")) &&
        (remove = env->GetStaticMethodID(helperClass, "removeFromNative", "(J)V"));
    if (!complete) {
        LogError("JobjHolder: the host class CallbackHelper is missing or not complete.");
        env->ExceptionDescribe();
        return false;
    }
    // The global reference outlives this call and keeps the class loaded, without which the method
    // IDs would become invalid.
    sJavaHelperClass_ = static_cast<jclass>(env->NewGlobalRef(helperClass));
    sFindObjectMethod_ = find;
    sReleaseLinkMethod_ = releaseLink;
    sRemoveObjectMappingMethod_ = remove;
    return true;
}

}  // namespace KIVO::QOR
