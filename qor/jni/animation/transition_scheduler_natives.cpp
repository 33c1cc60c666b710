#include "kivo_qor_transition_TransitionScheduler.h"
#include "qor/jni/animation/host_curve.h"
#include "qor/jni/animation/host_hold.h"
#include "qor/transition/transition.h"
#include "qor/transition/transition_scene.h"
#include "qor/transition/transition_scheduler.h"
#include "qorcoreui_adapter/thread/release_on_ui_thread.h"

using namespace KIVO::QOR;

namespace {

constexpr Receiver<TransitionScheduler> SELF;

/// The host may let go of all that takes part in a switch, also of the tree that goes.
std::shared_ptr<void> HoldAll(TransitionScheduler& scheduler, const UIComponentContainer* oldRoot) {
    return HoldHostObjects(&scheduler, scheduler.GetTransition(),
                           oldRoot != nullptr ? oldRoot->GetChildAt(0) : nullptr);
}

}  // namespace

#define NATIVE_CLASS kivo_qor_transition_TransitionScheduler

STATIC_NATIVE(jlong, nativeGetTransitionSchedulerHandle) {
    return ToHandle(new TransitionScheduler());
}

SETTER(nativeSetTransition, jlong, SetTransition)
STATIC_NATIVE(void, nativeStartTransition, jlong handle, jlong scene) {
    if (TransitionScheduler* scheduler = SELF(handle)) {
        auto* const next = FromHandle<TransitionScene>(scene);
        scheduler->StartTransition(
            next, HoldAll(*scheduler, next != nullptr ? next->GetTransitionSceneRoot() : nullptr));
    }
}

STATIC_NATIVE(void, nativeStartNewRootTransition, jlong handle, jlong fromRoot, jlong toRoot) {
    if (TransitionScheduler* scheduler = SELF(handle)) {
        auto* const oldRoot = FromHandle<UIComponentContainer>(fromRoot);
        scheduler->StartNewRootTransition(oldRoot, FromHandle<UIComponentContainer>(toRoot),
                                          HoldAll(*scheduler, oldRoot));
    }
}

NATIVE(void, nativeSetTransitionEndListener, jlong handle, jobject listener) {
    if (TransitionScheduler* scheduler = SELF(handle, "TransitionScheduler is null in jni.")) {
        const JniCallbackInterface hosted(
            env, handle, self,
            {"mListener", "Lkivo/qor/transition/TransitionScheduler$ITransitionEndListener;"},
            listener);
        // The transition keeps the callback, and may outlive the scheduler.
        scheduler->AddTransitionEndListener(
            WhileAlive<void()>(scheduler, hosted.Method("onTransitionEnd", "()V")));
    }
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_transition_TransitionScheduler_00024SchedulerCleaner

STATIC_NATIVE(void, nativeSchedulerRelease, jlong handle) {
    ReleaseOnUiThread(SELF(handle));
}
