#include "qorcoreui_adapter/host/global_wrapper.h"

#include "qorcoreui_adapter/host/jni_env_helper.h"

namespace KIVO::QOR {

GlobalWrapper::GlobalWrapper(jobject object) {
    if (object == nullptr) {
        return;
    }
    const JniEnvHelper env;
    if (env.Get() != nullptr) {
        object_ = env.Get()->NewGlobalRef(object);
    }
}

GlobalWrapper::~GlobalWrapper() {
    if (object_ == nullptr) {
        return;
    }
    const JniEnvHelper env;
    if (env.Get() != nullptr) {
        env.Get()->DeleteGlobalRef(object_);
    }
}

}  // namespace KIVO::QOR
