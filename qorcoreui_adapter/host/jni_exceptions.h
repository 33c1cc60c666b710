#pragma once

#include <jni.h>

namespace KIVO::QOR {

/// Throws a host exception, which takes effect when the running native returns. `className` is
/// written with slashes, as in "java/lang/Error". Does nothing if an exception is already pending.
/// On a thread that is not attached to the virtual machine, only logs an error.
void JniThrowQorException(const char* className, const char* message);

/// Throws an IllegalStateException whose message says that only the UI thread may change the UI.
/// Replaces a pending exception.
void JniThrowUIThreadException();

/// Prints and clears the pending host exception. Returns false if there is none.
///
/// While the thread has a HostCall, the object with which the engine calls the host, a
/// StackOverflowError is only cleared: the stack is too full for printing. The first such error is
/// printed when the thread's outermost HostCall ends.
bool ClearHostException(JNIEnv* env);

// Called by the constructor and the destructor of HostCall.
void BeginHostCall(JNIEnv* env);
void EndHostCall(JNIEnv* env);

/// Returns true after an overflow of the host's stack, until only the thread's outermost HostCall
/// still runs. Until then the engine calls no further listener. Otherwise, listeners that call each
/// other would fill the stack again after each return, almost for ever.
bool HasHostStackOverflowed();

}  // namespace KIVO::QOR
