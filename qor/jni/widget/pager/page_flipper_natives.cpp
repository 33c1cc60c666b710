/*
 * Lets the host create a UIPageFlipper and drive it through the returned handle: choose the
 * current index, set the incoming and outgoing animations and the period, and start, stop or step
 * the flipping.
 */
#include "kivo_qor_components_PageFlipper.h"
#include "qor/animation/view_property_animator.h"
#include "qor/widget/pager/ui_page_flipper.h"
#include "qorcoreui_adapter/jni/native.h"

using namespace KIVO::QOR;

namespace {

constexpr Receiver<UIPageFlipper> SELF;

}  // namespace

#define NATIVE_CLASS kivo_qor_components_PageFlipper

STATIC_NATIVE(jlong, nativeGetHandle) {
    return ToHandle(new UIPageFlipper());
}

NATIVE(void, nativeSetCurrentIndex, jlong handle, jint index) {
    // The index is checked before the handle, so -1 is logged whatever the handle is, while 0 is
    // accepted. No upper limit is applied here.
    if (index < 0) {
        LogWarn("%s invalid input value: [%d]", __func__, index);
    } else if (UIPageFlipper* flipper = SELF(handle)) {
        flipper->SetCurrentIndex(index);
    }
}

GETTER(nativeGetCurrentIndex, jint, GetCurrentIndex)
SETTER(nativeSetIncomingAnimation, jlong, SetIncomingAnimation)
SETTER(nativeSetOutgoingAnimation, jlong, SetOutgoingAnimation)
SETTER(nativeSetFlipPeriod, jint, SetFlipPeriod)
GETTER(nativeGetFlipPeriod, jint, GetFlipPeriod)
CALL(void, nativeStartFlipping, StartFlipping)
CALL(void, nativeStopFlipping, StopFlipping)
GETTER(nativeIsFlipping, jboolean, IsFlipping)
CALL(void, nativeShowNext, ShowNext)
CALL(void, nativeShowPrevious, ShowPrevious)
