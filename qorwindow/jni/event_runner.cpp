#include "kivo_eventhandler_EventRunner.h"
#include "qorcoreui_adapter/jni/native.h"
#include "qorcoreui_adapter/thread/thread_looper.h"

#define NATIVE_CLASS kivo_eventhandler_EventRunner

using namespace KIVO::QOR;

// The host never releases a runner: each one lives until the process ends.

// nativeCreate and nativeCurrent do the same: they return the loop of the calling thread, and
// create it if there is none.

STATIC_NATIVE(jlong, nativeCreate) {
    return ToHandle(ThreadLooper::Create().release());
}

STATIC_NATIVE(jlong, nativeCurrent) {
    return ToHandle(ThreadLooper::Create().release());
}

// Runs the tasks of the runner for ever. Returns at once for handle 0.
STATIC_NATIVE(void, nativeCycle, jlong runner) {
    while (runner != 0) {
        FromHandle<ThreadLooper>(runner)->ProcessOneMessage(/*timeoutMs=*/-1);
    }
}
