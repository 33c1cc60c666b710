#include "kivo_qor_transition_TransitionScheduler.h"
#include "qor/jni/animation/host_curve.h"
#include "qor/transition/transition.h"
#include "qor/transition/transition_scene.h"
#include "qor/transition/transition_scheduler.h"
#include "qorcoreui_adapter/thread/release_on_ui_thread.h"

using namespace KIVO::QOR;

namespace {

constexpr Receiver<TransitionScheduler> SELF;

}  // namespace

#define NATIVE_CLASS kivo_qor_transition_TransitionScheduler

STATIC_NATIVE(jlong, nativeGetTransitionSchedulerHandle) {
    return ToHandle(new TransitionScheduler());
}

SETTER(nativeSetTransition, jlong, SetTransition)
SETTER(nativeStartTransition, jlong, StartTransition)
CALL(void, nativeStartNewRootTransition, StartNewRootTransition, jlong, jlong)

NATIVE(void, nativeSetTransitionEndListener, jlong handle, jobject listener) {
    if (TransitionScheduler* scheduler = SELF(handle, "TransitionScheduler is null in jni.")) {
        const JniCallbackInterface hostListener(
            env, handle, hostSelf,
            {"mListener", "Lkivo/qor/transition/TransitionScheduler$ITransitionEndListener;"},
            listener != nullptr);
        // Despite its name, AddTransitionEndListener replaces the present listener. The transition
        // keeps the new one, and may outlive the scheduler.
        scheduler->AddTransitionEndListener(
            WhileAlive<void()>(scheduler, hostListener.Method("onTransitionEnd", "()V")));
    }
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_transition_TransitionScheduler_00024SchedulerCleaner

STATIC_NATIVE(void, nativeSchedulerRelease, jlong handle) {
    ReleaseOnUiThread(SELF(handle));
}
