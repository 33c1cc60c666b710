#pragma once

#include <jni.h>

namespace KIVO::QOR {

/// Raises a host exception, delivered when the native method that is under way returns. One that is
/// under way already stays. Only for threads that the host knows.
void JniThrowQorException(const char* className, const char* message);

/// Raises an IllegalStateException, in place of one that is under way.
void JniThrowUIThreadException();

/// Describes and clears the pending host exception. Returns false if there is none. During a
/// HostCall, a StackOverflowError is cleared at once but described only when the thread's outermost
/// HostCall ends: until then the stack is too full.
bool ClearHostException(JNIEnv* env);

// For the constructor and the destructor of HostCall.
void BeginHostCall(JNIEnv* env);
void EndHostCall(JNIEnv* env);

/// Returns whether the host's stack has overflowed during the thread's outermost HostCall. No
/// listener is called until that ends, or two that call each other would go on almost for ever.
bool HasHostStackOverflowed();

}  // namespace KIVO::QOR
