#include <algorithm>
#include <cmath>

#include "kivo_qor_components_ScrollHelper.h"
#include "qor/scroll/scroll_helper.h"
#include "qorcoreui_adapter/jni/native.h"

using namespace KIVO::QOR;

namespace {

/// The engine's side of a host ScrollHelper. The host does not read where the axes are now, but the
/// reported position. All natives that move the axes update it, except for nativeStartScroll.
class HostScrollHelper : public ScrollHelper {
public:
    /// With the flywheel, a fling also gets the velocity of one that still runs in its direction.
    HostScrollHelper() : ScrollHelper(/*flywheel=*/true) {}

    const Vector2<int>& GetReportedPosition() const { return reportedPosition_; }
    void ReportPosition() { reportedPosition_ = {GetPosition(AxisX()), GetPosition(AxisY())}; }

private:
    /// Returns the position of an axis. A fling may run past its final position and then jump back
    /// there, so its position is limited to the way between start and final position.
    int GetPosition(const SplineScrollHelper& axis) const {
        if (GetMode() != Mode::FLINGING) {
            return axis.GetCurrent();
        }
        return std::clamp(axis.GetCurrent(), std::min(axis.GetStart(), axis.GetFinal()),
                          std::max(axis.GetStart(), axis.GetFinal()));
    }

    Vector2<int> reportedPosition_;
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
        helper->ReportPosition();
    }
}

NATIVE(void, nativeStartScroll, jlong handle, jint startX, jint startY, jint dx, jint dy) {
    if (HostScrollHelper* helper = SELF(handle)) {
        // Does not report the position: until the next update, hosts still read where the previous
        // scroll has ended, and may rely on it.
        helper->StartScroll(startX, startY, dx, dy, /*velocityX=*/0, /*velocityY=*/0);
    }
}

NATIVE(jboolean, nativeUpdateScroll, jlong handle) {
    HostScrollHelper* helper = SELF(handle);
    if (helper == nullptr || !helper->ComputeScrollOffset()) {
        return false;
    }
    helper->ReportPosition();
    return true;
}

NATIVE(void, nativeAbortAnimation, jlong handle) {
    if (HostScrollHelper* helper = SELF(handle)) {
        helper->AbortAnimation();
        helper->ReportPosition();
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
    return helper != nullptr ? helper->GetReportedPosition().x : 0;
}

NATIVE(jint, nativeGetCurrY, jlong handle) {
    const HostScrollHelper* helper = SELF(handle);
    return helper != nullptr ? helper->GetReportedPosition().y : 0;
}

NATIVE(jfloat, nativeGetCurrentVelocity, jlong handle) {
    const HostScrollHelper* helper = SELF(handle);
    if (helper == nullptr) {
        return 0;
    }
    return static_cast<jfloat>(
        std::hypot(helper->GetFlingVelocityX(), helper->GetFlingVelocityY()));
}

/// Despite its name, returns whether both axes still move.
NATIVE(jboolean, nativeIsOverScrolled, jlong handle) {
    const HostScrollHelper* helper = SELF(handle);
    return helper != nullptr && !helper->AxisX().IsFinished() && !helper->AxisY().IsFinished();
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_components_ScrollHelper_00024ScrollHelperCleaner

STATIC_NATIVE(void, nativeRelease, jlong handle) {
    delete FromHandle<HostScrollHelper>(handle);
}
