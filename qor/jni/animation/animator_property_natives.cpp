/*
 * Lets the host create a property animator, choose its target and set the values to animate.
 * Position, alpha and scale have a starting, a plain and a relative setter, while rotation has no
 * starting one.
 */
#include "kivo_qor_animation_AnimatorProperty.h"
#include "qor/animation/view_property_animator.h"
#include "qor/component/ui_component.h"
#include "qorcoreui_adapter/jni/native.h"

using namespace KIVO::QOR;

constexpr Receiver<ViewPropertyAnimator> SELF;

#define NATIVE_CLASS kivo_qor_animation_AnimatorProperty

STATIC_NATIVE(jlong, nativeGetPropertyAnimatorHandle) {
    return ToHandle(new ViewPropertyAnimator());
}

// The target comes as a jlong, the type that carries native handles, unlike the float properties
// below.
SETTER(nativeSetTarget, jlong, SetTarget)
CALL(void, nativeResetAnimator, Reset)

SETTER(nativeMoveFromX, jfloat, MoveFromX)
SETTER(nativeMoveToX, jfloat, MoveToX)
SETTER(nativeMoveByX, jfloat, MoveByX)
SETTER(nativeMoveFromY, jfloat, MoveFromY)
SETTER(nativeMoveToY, jfloat, MoveToY)
SETTER(nativeMoveByY, jfloat, MoveByY)
SETTER(nativeAlphaFrom, jfloat, AlphaFrom)
SETTER(nativeAlpha, jfloat, Alpha)
SETTER(nativeAlphaBy, jfloat, AlphaBy)
SETTER(nativeScaleXFrom, jfloat, ScaleXFrom)
SETTER(nativeScaleX, jfloat, ScaleX)
SETTER(nativeScaleXBy, jfloat, ScaleXBy)
SETTER(nativeScaleYFrom, jfloat, ScaleYFrom)
SETTER(nativeScaleY, jfloat, ScaleY)
SETTER(nativeScaleYBy, jfloat, ScaleYBy)
SETTER(nativeRotation, jfloat, Rotation)
SETTER(nativeRotationBy, jfloat, RotationBy)
