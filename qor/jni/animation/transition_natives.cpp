#include "kivo_qor_transition_Transition.h"
#include "qor/jni/animation/host_curve.h"
#include "qor/transition/transition.h"
#include "qorcoreui_adapter/thread/release_on_ui_thread.h"

using namespace KIVO::QOR;

namespace {

constexpr Receiver<Transition> SELF;

}  // namespace

#define NATIVE_CLASS kivo_qor_transition_Transition

STATIC_NATIVE(jlong, nativeGetTransitionHandle) {
    return ToHandle(new Transition());
}

SETTER(nativeSetTransitionDuration, jfloat, SetDuration)
SETTER(nativeSetTransitionDurationLong, jlong, SetDuration)
SETTER(nativeSetCurveType, jint, SetTransitionCurveType)

NATIVE(void, nativeSetCurve, jlong handle, jobject curve) {
    SetHostCurve(env, SELF(handle), hostSelf, curve);
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_transition_Transition_00024TransitionCleaner

STATIC_NATIVE(void, nativeTransitionRelease, jlong handle) {
    ReleaseOnUiThread(SELF(handle));
    LogDebug("%s: Transition jni QOR_SAFE_DELETE finished.", "Transition");
}
