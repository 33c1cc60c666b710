#pragma once

#include <jni.h>

namespace KIVO::QOR {

/// Holds a local reference to a host object.
class JobjHolder {
public:
    JobjHolder(JNIEnv* env, jobject object) : env_(env), object_(object) {}
    ~JobjHolder();
    JobjHolder(const JobjHolder&) = delete;
    JobjHolder& operator=(const JobjHolder&) = delete;

    jobject Get() const { return object_; }

    /// Finds the host class CallbackHelper. All or none of what follows is set; false for none.
    static bool Initialize(JNIEnv* env);

    static jclass sJavaHelperClass_;
    static jmethodID sFindObjectMethod_;
    static jmethodID sReleaseLinkMethod_;
    static jmethodID sRemoveObjectMappingMethod_;

private:
    JNIEnv* env_;
    jobject object_;
};

/// What the host reads as the number of its recorded references. Nothing counts them.
struct ReferenceRecord {
    static int refCnt_;
};

}  // namespace KIVO::QOR
