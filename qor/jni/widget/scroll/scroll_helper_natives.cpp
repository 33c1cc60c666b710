#include <algorithm>
#include <cmath>

#include "kivo_qor_components_ScrollHelper.h"
#include "qor/scroll/scroll_helper.h"
#include "qorcoreui_adapter/jni/native.h"

using namespace KIVO::QOR;

namespace {

constexpr Receiver<ScrollHelper> SELF;

/// The host shows this position, so a fling waits at its limit instead of passing it and jumping
/// back.
int ShownPosition(const ScrollHelper& helper, const SplineScrollHelper& axis) {
    if (helper.GetMode() != ScrollHelper::Mode::FLINGING) {
        return axis.GetCurrent();
    }
    return std::clamp(axis.GetCurrent(), std::min(axis.GetStart(), axis.GetFinal()),
                      std::max(axis.GetStart(), axis.GetFinal()));
}

}  // namespace

#define NATIVE_CLASS kivo_qor_components_ScrollHelper

STATIC_NATIVE(jlong, nativeCreateScrollHelper) {
    return ToHandle(new ScrollHelper(true));
}

NATIVE(void, nativeDoFling, jlong handle, jint startX, jint startY, jint velocityX, jint velocityY,
       jint minX, jint maxX, jint minY, jint maxY) {
    if (ScrollHelper* helper = SELF(handle)) {
        helper->Fling(startX, startY, velocityX, velocityY, minX, maxX, minY, maxY);
    }
}

NATIVE(void, nativeStartScroll, jlong handle, jint startX, jint startY, jint dx, jint dy) {
    if (ScrollHelper* helper = SELF(handle)) {
        helper->StartScroll(startX, startY, dx, dy, 0, 0);
    }
}

CALL(jboolean, nativeUpdateScroll, ComputeScrollOffset)
CALL(void, nativeAbortAnimation, AbortAnimation)
CALL(jint, nativeGetFlingDistanceX, GetFlingDistanceX, jint)
CALL(jint, nativeGetFlingDistanceY, GetFlingDistanceY, jint)
GETTER(nativeGetFlingVelocityX, jint, GetFlingVelocityX)
GETTER(nativeGetFlingVelocityY, jint, GetFlingVelocityY)
GETTER(nativeGetHorizontalBeginPosition, jint, GetStartX)
GETTER(nativeGetScrollDistanceX, jint, getScrollDistanceX)
GETTER(nativeGetScrollDistanceY, jint, getScrollDistanceY)
GETTER(nativeIsFinished, jboolean, IsFinished)
SETTER(nativeSetFriction, jfloat, SetFriction)
GETTER(nativeGetFriction, jfloat, GetFriction)

NATIVE(jint, nativeGetCurrX, jlong handle) {
    const ScrollHelper* helper = SELF(handle);
    return helper != nullptr ? ShownPosition(*helper, helper->AxisX()) : 0;
}

NATIVE(jint, nativeGetCurrY, jlong handle) {
    const ScrollHelper* helper = SELF(handle);
    return helper != nullptr ? ShownPosition(*helper, helper->AxisY()) : 0;
}

NATIVE(jfloat, nativeGetCurrentVelocity, jlong handle) {
    const ScrollHelper* helper = SELF(handle);
    if (helper == nullptr) {
        return 0;
    }
    return static_cast<jfloat>(
        std::hypot(helper->GetFlingVelocityX(), helper->GetFlingVelocityY()));
}

NATIVE(jboolean, nativeIsOverScrolled, jlong handle) {
    const ScrollHelper* helper = SELF(handle);
    return helper != nullptr && !helper->AxisX().IsFinished() && !helper->AxisY().IsFinished();
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_components_ScrollHelper_00024ScrollHelperCleaner

STATIC_NATIVE(void, nativeRelease, jlong handle) {
    delete FromHandle<ScrollHelper>(handle);
}
