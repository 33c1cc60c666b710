#include <algorithm>
#include <functional>
#include <limits>

#include "kivo_eventhandler_EventHandler.h"
#include "qor/jni/callback/jni_java_caller.h"
#include "qorcoreui_adapter/host/global_wrapper.h"
#include "qorcoreui_adapter/host/host_call.h"
#include "qorcoreui_adapter/host/jobj_holder.h"
#include "qorcoreui_adapter/jni/native.h"
#include "qorcoreui_adapter/thread/thread_looper.h"

#define NATIVE_CLASS kivo_eventhandler_EventHandler

using namespace KIVO::QOR;

namespace {

/// Returns the task's method `run`, or null if there is no task or it has no such method.
jmethodID FindRun(JNIEnv* env, jobject task) {
    if (task == nullptr) {
        return nullptr;
    }
    const JobjHolder type(env, env->GetObjectClass(task));
    jmethodID run = env->GetMethodID(static_cast<jclass>(type.Get()), "run", "()V");
    env->ExceptionClear();
    return run;
}

/// Returns a function that calls `run` of the task.
std::function<void()> TaskOf(JNIEnv* env, jobject task) {
    return [run = FindRun(env, task), task = GlobalWrapper(task)] {
        const HostCall host;
        if (host) {
            CallMethod<void>(host, task.Get(), run);
        }
    };
}

}  // namespace

// The host never releases a handler: each one lives until the process ends.

STATIC_NATIVE(jlong, nativeFromRunner, jlong runner) {
    return runner != 0 ? ToHandle(FromHandle<ThreadLooper>(runner)->GetHandler().release()) : 0;
}

STATIC_NATIVE(jlong, nativeCurrent) {
    std::unique_ptr<ThreadHandler> handler = ThreadHandler::Create();
    return handler->IsValid() ? ToHandle(handler.release()) : 0;
}

STATIC_NATIVE(void, nativeSendEvent, jlong handler, jobject task) {
    if (handler != 0) {
        FromHandle<ThreadHandler>(handler)->PostTask(TaskOf(env, task));
    }
}

STATIC_NATIVE(void, nativeSendEventDelayed, jlong handler, jlong delayMicroseconds, jobject task) {
    if (handler == 0) {
        return;
    }
    // A longer delay would not fit into a jlong when it is converted to nanoseconds.
    constexpr jlong LONGEST = std::numeric_limits<jlong>::max() / 1000;
    const jlong delayNs = std::clamp(delayMicroseconds, -LONGEST, LONGEST) * 1000;
    ThreadHandler* target = FromHandle<ThreadHandler>(handler);
    target->PostTask(delayNs, target->CreateTask(TaskOf(env, task)), /*param=*/0);
}
