#include "qorcoreui_adapter/host/jni_exceptions.h"

#include <jni.h>

#include "base/logger.h"
#include "qorcoreui_adapter/host/cur_java_vm.h"

namespace KIVO::QOR {
namespace {

/// Null for a thread that the host does not know.
JNIEnv* EnvOf(JavaVM* vm) {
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

}  // namespace

void JniThrowQorException(const char* className, const char* message) {
    JavaVM* vm = CurJavaVM::GetInstance()->GetJavaVM();
    if (vm == nullptr) {
        LogError("JniThrowQorException GetJavaVM fail.");
        return;
    }
    JNIEnv* env = EnvOf(vm);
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
    JNIEnv* env = EnvOf(vm);
    if (env == nullptr) {
        LogError("JniThrowUIThreadException GetEnv fail.");
        return;
    }
    env->ExceptionClear();
    Throw(env, "java/lang/IllegalStateException", "Attempt to update UI in non-UI thread.");
}

bool ClearHostException(JNIEnv* env) {
    if (!env->ExceptionCheck()) {
        return false;
    }
    env->ExceptionDescribe();  // clears it, too
    return true;
}

}  // namespace KIVO::QOR
