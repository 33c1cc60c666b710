#pragma once

#include <jni.h>

namespace KIVO::QOR {

/// Owns a local reference to a host object.
///
/// The static members serve another purpose: they hold the host class CallbackHelper, which knows
/// the host object of each handle, and its methods.
class JobjHolder {
public:
    JobjHolder(JNIEnv* env, jobject object) : env_(env), object_(object) {}
    ~JobjHolder();
    JobjHolder(const JobjHolder&) = delete;
    JobjHolder& operator=(const JobjHolder&) = delete;

    jobject Get() const { return object_; }

    /// Despite its name, prepares no holder: looks up CallbackHelper and its methods, and sets the
    /// static members. If the class or a method is missing, logs an error, sets none and returns
    /// false.
    static bool Initialize(JNIEnv* env);

    static jclass sJavaHelperClass_;               // CallbackHelper
    static jmethodID sFindObjectMethod_;           // returns the host object of a handle, or null
    static jmethodID sReleaseLinkMethod_;          // called after the use of that object
    static jmethodID sRemoveObjectMappingMethod_;  // called when the engine object is gone

private:
    JNIEnv* env_;
    jobject object_;
};

/// Despite its name, records nothing. The host can read the number, which is always 0.
struct ReferenceRecord {
    static int refCnt_;
};

}  // namespace KIVO::QOR
