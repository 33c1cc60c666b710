/*
 * Lets the host create a value animator and receive its updates through a listener.
 */
#include "kivo_qor_animation_AnimatorValue.h"
#include "qor/jni/callback/jni_callback.h"
#include "qoranimation/value_animator.h"

using namespace KIVO::QOR;

constexpr Receiver<ValueAnimator> SELF;

#define NATIVE_CLASS kivo_qor_animation_AnimatorValue

STATIC_NATIVE(jlong, nativeGetValueAnimatorHandle) {
    return ToHandle(new ValueAnimator());
}

NATIVE(void, nativeSetUpdateListener, jlong handle, jobject listener) {
    if (ValueAnimator* animator = SELF(handle)) {
        const JniCallbackInterface hostListener(
            env, handle, hostSelf,
            {"mUpdateListener", "Lkivo/qor/animation/AnimatorValue$ValueUpdateListener;"},
            listener != nullptr);
        // The signature has a float after the animator, so each update brings the host one value.
        // Passing a null listener also replaces the earlier callback.
        animator->SetUpdateCallback(
            hostListener.Method("onUpdate", "(Lkivo/qor/animation/AnimatorValue;F)V")
                .GetCallbackWithThis());
    }
}
