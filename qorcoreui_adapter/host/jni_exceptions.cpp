#include "qorcoreui_adapter/host/jni_exceptions.h"

#include <jni.h>

#include <utility>

#include "base/logger.h"
#include "qorcoreui_adapter/host/cur_java_vm.h"

namespace KIVO::QOR {
namespace {

/// Returns null for a thread that is not attached to the virtual machine.
JNIEnv* FindEnv(JavaVM* vm) {
    JNIEnv* env = nullptr;
    const jint result = vm->GetEnv(reinterpret_cast<void**>(&env), JNI_VERSION_1_6);
    return result == JNI_OK ? env : nullptr;
}

void Throw(JNIEnv* env, const char* className, const char* message) {
    jclass exception = env->FindClass(className);
    if (exception != nullptr) {
        env->ThrowNew(exception, message);
        env->DeleteLocalRef(exception);
    }
}

/// The calls from one thread to the host, each with a HostCall object. They are nested when the
/// host calls a native that calls the host.
struct HostCalls {
    int depth = 0;
    /// Set after a StackOverflowError, until only the outermost call still runs. No listener is
    /// called meanwhile.
    bool hasOverflowed = false;
    /// The first StackOverflowError since the outermost HostCall began, as a global reference.
    jthrowable firstOverflow = nullptr;
};

thread_local HostCalls g_calls;

jclass GetStackOverflowError(JNIEnv* env) {
    static const auto type =
        static_cast<jclass>(env->NewGlobalRef(env->FindClass("java/lang/StackOverflowError")));
    return type;
}

void PrintException(JNIEnv* env, jthrowable exception) {
    env->Throw(exception);
    env->ExceptionDescribe();  // prints and clears it
}

}  // namespace

void JniThrowQorException(const char* className, const char* message) {
    JavaVM* vm = CurJavaVM::GetInstance()->GetJavaVM();
    if (vm == nullptr) {
        LogError("JniThrowQorException GetJavaVM fail.");
        return;
    }
    JNIEnv* env = FindEnv(vm);
    if (env == nullptr) {
        LogError("JniThrowQorException GetEnv fails with class=%s and message=%s", className,
                 message);
        return;
    }
    if (!env->ExceptionCheck()) {
        Throw(env, className, message);
    }
}

void JniThrowUIThreadException() {
    JavaVM* vm = CurJavaVM::GetInstance()->GetJavaVM();
    if (vm == nullptr) {
        LogError("JniThrowUIThreadException GetJavaVM fail.");
        return;
    }
    JNIEnv* env = FindEnv(vm);
    if (env == nullptr) {
        LogError("JniThrowUIThreadException GetEnv fail.");
        return;
    }
    env->ExceptionClear();
    Throw(env, "java/lang/IllegalStateException", "Attempt to update UI in non-UI thread.");
}

bool ClearHostException(JNIEnv* env) {
    const jthrowable exception = env->ExceptionOccurred();
    if (exception == nullptr) {
        return false;
    }
    env->ExceptionClear();
    if (g_calls.depth > 0 && env->IsInstanceOf(exception, GetStackOverflowError(env))) {
        // The stack is too full for printing. EndHostCall prints the error later.
        g_calls.hasOverflowed = true;
        if (g_calls.firstOverflow == nullptr) {
            g_calls.firstOverflow = static_cast<jthrowable>(env->NewGlobalRef(exception));
        }
    } else {
        PrintException(env, exception);
    }
    env->DeleteLocalRef(exception);
    return true;
}

void BeginHostCall(JNIEnv* env) {
    GetStackOverflowError(env);  // Looks up the class before the stack can be full.
    ++g_calls.depth;
}

void EndHostCall(JNIEnv* env) {
    // At depth 1 only the outermost call still runs. That is usually a task or a frame, whose
    // further listeners have to be called.
    if (--g_calls.depth <= 1) {
        g_calls.hasOverflowed = false;
    }
    // The outermost call may have filled the stack itself, so the error is only printed after it.
    if (g_calls.depth == 0 && g_calls.firstOverflow != nullptr) {
        PrintException(env, g_calls.firstOverflow);
        env->DeleteGlobalRef(std::exchange(g_calls.firstOverflow, nullptr));
    }
}

bool HasHostStackOverflowed() {
    return g_calls.hasOverflowed;
}

}  // namespace KIVO::QOR
