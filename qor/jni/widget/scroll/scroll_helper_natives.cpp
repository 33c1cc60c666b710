#include <algorithm>
#include <cmath>

#include "kivo_qor_components_ScrollHelper.h"
#include "qor/scroll/scroll_helper.h"
#include "qorcoreui_adapter/jni/native.h"

using namespace KIVO::QOR;

namespace {

/// A helper of the host, which sees it move with each update: a scroll that has just started is
/// still where the last one has led.
class HostScrollHelper : public ScrollHelper {
public:
    HostScrollHelper() : ScrollHelper(true) {}

    const Vector2<int>& GetShownPosition() const { return shown_; }
    void ShowPosition() { shown_ = {PositionOf(AxisX()), PositionOf(AxisY())}; }

private:
    /// A fling waits at its limit instead of passing it and jumping back.
    int PositionOf(const SplineScrollHelper& axis) const {
        if (GetMode() != Mode::FLINGING) {
            return axis.GetCurrent();
        }
        return std::clamp(axis.GetCurrent(), std::min(axis.GetStart(), axis.GetFinal()),
                          std::max(axis.GetStart(), axis.GetFinal()));
    }

    Vector2<int> shown_;
};

constexpr Receiver<HostScrollHelper> SELF;

}  // namespace

#define NATIVE_CLASS kivo_qor_components_ScrollHelper

STATIC_NATIVE(jlong, nativeCreateScrollHelper) {
    return ToHandle(new HostScrollHelper());
}

NATIVE(void, nativeDoFling, jlong handle, jint startX, jint startY, jint velocityX, jint velocityY,
       jint minX, jint maxX, jint minY, jint maxY) {
    if (HostScrollHelper* helper = SELF(handle)) {
        helper->Fling(startX, startY, velocityX, velocityY, minX, maxX, minY, maxY);
        helper->ShowPosition();
    }
}

NATIVE(void, nativeStartScroll, jlong handle, jint startX, jint startY, jint dx, jint dy) {
    if (HostScrollHelper* helper = SELF(handle)) {
        helper->StartScroll(startX, startY, dx, dy, 0, 0);
    }
}

NATIVE(jboolean, nativeUpdateScroll, jlong handle) {
    HostScrollHelper* helper = SELF(handle);
    if (helper == nullptr || !helper->ComputeScrollOffset()) {
        return false;
    }
    helper->ShowPosition();
    return true;
}

NATIVE(void, nativeAbortAnimation, jlong handle) {
    if (HostScrollHelper* helper = SELF(handle)) {
        helper->AbortAnimation();
        helper->ShowPosition();
    }
}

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
    const HostScrollHelper* helper = SELF(handle);
    return helper != nullptr ? helper->GetShownPosition().x : 0;
}

NATIVE(jint, nativeGetCurrY, jlong handle) {
    const HostScrollHelper* helper = SELF(handle);
    return helper != nullptr ? helper->GetShownPosition().y : 0;
}

NATIVE(jfloat, nativeGetCurrentVelocity, jlong handle) {
    const HostScrollHelper* helper = SELF(handle);
    if (helper == nullptr) {
        return 0;
    }
    return static_cast<jfloat>(
        std::hypot(helper->GetFlingVelocityX(), helper->GetFlingVelocityY()));
}

NATIVE(jboolean, nativeIsOverScrolled, jlong handle) {
    const HostScrollHelper* helper = SELF(handle);
    return helper != nullptr && !helper->AxisX().IsFinished() && !helper->AxisY().IsFinished();
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_components_ScrollHelper_00024ScrollHelperCleaner

STATIC_NATIVE(void, nativeRelease, jlong handle) {
    delete FromHandle<HostScrollHelper>(handle);
}
