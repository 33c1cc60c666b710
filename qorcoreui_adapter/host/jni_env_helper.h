#pragma once

#include <jni.h>

namespace KIVO::QOR {

/// Gives the calling thread its JNI environment. The constructor attaches the thread to the virtual
/// machine if necessary; the destructor then detaches it again.
class JniEnvHelper {
public:
    JniEnvHelper();
    ~JniEnvHelper();
    JniEnvHelper(const JniEnvHelper&) = delete;
    JniEnvHelper& operator=(const JniEnvHelper&) = delete;

    /// Returns null if there is no virtual machine, or if the thread could not be attached. The
    /// constructor has logged that.
    JNIEnv* Get() const { return env_; }

private:
    JavaVM* vm_;
    JNIEnv* env_ = nullptr;
    bool attached_ = false;
};

}  // namespace KIVO::QOR
