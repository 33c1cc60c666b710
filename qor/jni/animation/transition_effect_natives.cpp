#include "kivo_qor_transition_TransitionFade.h"
#include "kivo_qor_transition_TransitionRotation.h"
#include "kivo_qor_transition_TransitionSlide.h"
#include "kivo_qor_transition_TransitionZoomingMove.h"
#include "qor/transition/transition_change_bounds.h"
#include "qor/transition/transition_fade.h"
#include "qor/transition/transition_rotation.h"
#include "qor/transition/transition_slide.h"
#include "qorcoreui_adapter/jni/native.h"

using namespace KIVO::QOR;

namespace {

constexpr Receiver<Transition> SELF;

}  // namespace

// Each class has two natives for the duration in milliseconds: one takes a float, the other a long.

#define NATIVE_CLASS kivo_qor_transition_TransitionFade

STATIC_NATIVE(jlong, nativeGetTransitionHandle) {
    return ToHandle(new TransitionFade());
}

SETTER(nativeSetTransitionDuration, jfloat, SetDuration)
SETTER(nativeSetTransitionDurationLong, jlong, SetDuration)

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_transition_TransitionRotation

STATIC_NATIVE(jlong, nativeGetTransitionHandle) {
    return ToHandle(new TransitionRotation());
}

STATIC_NATIVE(jlong, nativeGetTransitionRotationHandle, jfloat degrees) {
    return ToHandle(new TransitionRotation(degrees));
}

SETTER(nativeSetTransitionDuration, jfloat, SetDuration)
SETTER(nativeSetTransitionDurationLong, jlong, SetDuration)

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_transition_TransitionSlide

STATIC_NATIVE(jlong, nativeGetTransitionHandle) {
    return ToHandle(new TransitionSlide());
}

STATIC_NATIVE(jlong, nativeGetTransitionSlideHandle, jint type) {
    return ToHandle(new TransitionSlide(static_cast<SlideType>(type)));
}

SETTER(nativeSetTransitionDuration, jfloat, SetDuration)
SETTER(nativeSetTransitionDurationLong, jlong, SetDuration)

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_transition_TransitionZoomingMove

/// The engine's name for this transition is TransitionChangeBounds.
STATIC_NATIVE(jlong, nativeGetTransitionHandle, jint type) {
    return ToHandle(new TransitionChangeBounds(static_cast<SlideType>(type)));
}

SETTER(nativeSetTransitionDuration, jfloat, SetDuration)
SETTER(nativeSetTransitionDurationLong, jlong, SetDuration)
