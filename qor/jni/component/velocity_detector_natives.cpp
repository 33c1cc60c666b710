#include "kivo_qor_components_VelocityDetector.h"
#include "qor/gesture/velocity_detector.h"
#include "qorcoreui_adapter/jni/native.h"

using namespace KIVO::QOR;

namespace {

constexpr Receiver<VelocityDetectorState> SELF;

Vector2<float> VelocityOf(jlong handle) {
    Vector2<float> velocity;
    if (const VelocityDetectorState* detector = SELF(handle)) {
        detector->GetVelocity(velocity.x, velocity.y);
    }
    return velocity;
}

}  // namespace

#define NATIVE_CLASS kivo_qor_components_VelocityDetector

STATIC_NATIVE(jlong, nativeGetHandle) {
    return ToHandle(new VelocityDetectorState(VelocityDetector::STRATEGY_DEFAULT));
}

CALL(void, nativeAddMovement, AddMovement, jfloat, jfloat)
CALL(void, nativeCalculateCurrentVelocity, ComputeCurrentVelocity, jint, jfloat, jfloat)
CALL(void, nativeClear, Clear)

STATIC_NATIVE(jfloat, nativeGetXVelocity, jlong handle) {
    return VelocityOf(handle).x;
}

STATIC_NATIVE(jfloat, nativeGetYVelocity, jlong handle) {
    return VelocityOf(handle).y;
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_components_VelocityDetector_00024VelocityDetectorCleaner

STATIC_NATIVE(void, nativeDispose, jlong handle) {
    delete SELF(handle);
}
