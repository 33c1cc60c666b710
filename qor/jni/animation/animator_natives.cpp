/*
 * Connects the host's Animator class to the engine's animator, which calls reach through a handle.
 * Control calls and properties are passed straight on. A listener setter wraps methods of the
 * host's listener as engine callbacks, which later carry events back to the host. The native
 * object is given up through the cleaner class at the end.
 */
#include "kivo_qor_animation_Animator.h"
#include "qor/jni/animation/host_curve.h"
#include "qoranimation/animator.h"
#include "qorcoreui_adapter/host/global_wrapper.h"
#include "qorcoreui_adapter/thread/release_on_ui_thread.h"

using namespace KIVO::QOR;

namespace {

constexpr Receiver<Animator> SELF;

// JNI type signatures of the host's listener fields. They must match the declared types of those
// fields exactly, or the lookup by name and type fails.
constexpr const char* STATE_CHANGED = "Lkivo/qor/animation/Animator$StateChangedListener;";
constexpr const char* LOOPED = "Lkivo/qor/animation/Animator$LoopedListener;";

/// Returns a callback that calls `method` of the listener. It does nothing once `animator` has been
/// destroyed: a layout transition copies the callback to animators that may live longer.
Animator::Callback MakeCallback(Animator* animator, const JniCallbackInterface& listener,
                                const char* method) {
    // The engine's callback has no arguments, so the animator object that the host method expects
    // has to come from GetCallbackWithThis.
    return WhileAlive<void()>(
        animator,
        listener.Method(method, "(Lkivo/qor/animation/Animator;)V").GetCallbackWithThis());
}

}  // namespace

#define NATIVE_CLASS kivo_qor_animation_Animator

STATIC_NATIVE(void, nativeStartAnimator, jlong handle) {
    if (Animator* animator = SELF(handle)) {
        animator->Start();
        // Keeps the host object while the animator runs, even if the application drops its
        // reference. Otherwise the garbage collector would end the engine's animator too.
        if (const HostCall host; host) {
            // This native is static and receives no host object, so the object is looked up from
            // the engine's animator.
            animator->HoldWhilePlaying(std::make_shared<GlobalWrapper>(host.Find(animator)));
        }
    }
}

CALL(void, nativeStopAnimator, Stop)
CALL(void, nativeCancelAnimator, Cancel)
CALL(void, nativeEndAnimator, End)
CALL(void, nativePauseAnimator, Pause)
CALL(void, nativeResumeAnimator, Resume)
GETTER(nativeIsPaused, jboolean, IsPaused)
GETTER(nativeIsRunning, jboolean, IsRunning)

SETTER(nativeSetDuration, jlong, SetDuration)
GETTER(nativeGetDuration, jlong, GetDuration)
SETTER(nativeSetDelay, jlong, SetDelay)
GETTER(nativeGetDelay, jlong, GetDelay)
SETTER(nativeSetRepeatCount, jint, SetRepeatCount)
GETTER(nativeGetRepeatCount, jint, GetRepeatCount)
SETTER(nativeSetCurveType, jint, SetInterpolatorType)
GETTER(nativeGetCurveType, jint, GetInterpolatorType)

NATIVE(void, nativeSetCurve, jlong handle, jobject curve) {
    SetHostCurve(env, SELF(handle), hostSelf, curve);
}

NATIVE(void, nativeSetStartListener, jlong handle, jobject listener) {
    if (Animator* animator = SELF(handle)) {
        // The `listener` argument only tells whether there is a listener; the object itself is
        // identified by the field. With null, the four callbacks below are still replaced.
        const JniCallbackInterface hostListener(
            env, handle, hostSelf, {"mStartListener", STATE_CHANGED}, listener != nullptr);
        animator->SetStartCallback(MakeCallback(animator, hostListener, "onStart"));
        animator->SetStopCallback(MakeCallback(animator, hostListener, "onStop"));
        animator->SetCancelCallback(MakeCallback(animator, hostListener, "onCancel"));
        animator->SetEndCallback(MakeCallback(animator, hostListener, "onEnd"));
    }
}

NATIVE(void, nativeSetPauseListener, jlong handle, jobject listener) {
    if (Animator* animator = SELF(handle)) {
        // Pause and resume have a field of their own, though of the same interface type, so
        // setting them leaves the four callbacks of the start listener alone.
        const JniCallbackInterface hostListener(
            env, handle, hostSelf, {"mPauseListener", STATE_CHANGED}, listener != nullptr);
        animator->SetPauseCallback(MakeCallback(animator, hostListener, "onPause"));
        animator->SetResumeCallback(MakeCallback(animator, hostListener, "onResume"));
    }
}

NATIVE(void, nativeSetRepeatListener, jlong handle, jobject listener) {
    if (Animator* animator = SELF(handle)) {
        const JniCallbackInterface hostListener(env, handle, hostSelf, {"mLoopedListener", LOOPED},
                                                listener != nullptr);
        // The field has another interface type here, but onRepeat must still take just the
        // animator and return nothing, since MakeCallback uses one signature for all methods.
        animator->SetRepeatCallback(MakeCallback(animator, hostListener, "onRepeat"));
    }
}

#undef NATIVE_CLASS
// In JNI names, _00024 is the escape for a dollar sign, so this is the nested class
// Animator$AnimatorCleaner.
#define NATIVE_CLASS kivo_qor_animation_Animator_00024AnimatorCleaner

STATIC_NATIVE(void, nativeAnimatorRelease, jlong handle) {
    // The cleaner may call from another thread, so the animator is handed to the UI thread instead
    // of being deleted here.
    ReleaseOnUiThread(SELF(handle));
}
