#pragma once

#include <jni.h>

namespace KIVO::QOR {

/// The environment of the calling thread. Attaches a thread that the host does not know, and
/// detaches it again at the end.
class JniEnvHelper {
public:
    JniEnvHelper();
    ~JniEnvHelper();
    JniEnvHelper(const JniEnvHelper&) = delete;
    JniEnvHelper& operator=(const JniEnvHelper&) = delete;

    /// Null, with a log line, when there is none to be had.
    JNIEnv* Get() const { return env_; }

private:
    JavaVM* vm_;
    JNIEnv* env_ = nullptr;
    bool attached_ = false;
};

}  // namespace KIVO::QOR
