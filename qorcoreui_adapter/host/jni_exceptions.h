#pragma once

#include <jni.h>

namespace KIVO::QOR {

/// Raises a host exception, delivered when the native method that is under way returns. One that is
/// under way already stays. Only for threads that the host knows.
void JniThrowQorException(const char* className, const char* message);

/// Raises an IllegalStateException, in place of one that is under way.
void JniThrowUIThreadException();

/// Describes and clears the pending host exception. Returns false if there is none.
bool ClearHostException(JNIEnv* env);

}  // namespace KIVO::QOR
