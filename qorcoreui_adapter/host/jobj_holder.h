#pragma once

#include <jni.h>

namespace KIVO::QOR {

/// Owns a local reference to a host object.
///
/// The static members serve another purpose: they hold the host class CallbackHelper, here called
/// the Java helper, and its methods. The method `find` returns the host object of a handle.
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

    static jclass sJavaHelperClass_;
    static jmethodID sFindObjectMethod_;
    static jmethodID sReleaseLinkMethod_;
    static jmethodID sRemoveObjectMappingMethod_;

private:
    JNIEnv* env_;
    jobject object_;
};

/// Despite its name, records nothing. The host can read the number, which is always 0.
struct ReferenceRecord {
    static int refCnt_;
};

}  // namespace KIVO::QOR
