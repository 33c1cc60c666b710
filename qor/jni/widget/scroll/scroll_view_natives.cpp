/*
 * Connects the host's scroll containers to their engine objects. Each creating native hands a new
 * object out as a handle, and the later natives of ScrollView turn that handle back into a
 * UIScrollView through SELF. Where a body is written out, a handle that yields no view makes the
 * call do nothing. NATIVE_CLASS names the host class of the natives below it, so it is redefined
 * before each group.
 */
#include "kivo_qor_components_NestedScrollCoordinator.h"
#include "kivo_qor_components_NestedScrollView.h"
#include "kivo_qor_components_ScrollView.h"
#include "qor/jni/widget/scroll/host_rebound_params.h"
#include "qor/widget/scroll/ui_nested_scroll_coordinator.h"
#include "qor/widget/scroll/ui_nested_scroll_view.h"
#include "qorcoreui_adapter/jni/native.h"

using namespace KIVO::QOR;

namespace {

constexpr Receiver<UIScrollView> SELF;

}  // namespace

#define NATIVE_CLASS kivo_qor_components_ScrollView

STATIC_NATIVE(jlong, nativeGetScrollViewHandle) {
    return ToHandle(new UIScrollView());
}

NATIVE(void, nativeScrollViewFling, jlong handle, jint velocityX, jint velocityY) {
    if (UIScrollView* view = SELF(handle)) {
        view->Fling({velocityX, velocityY});
    }
}

CALL(void, nativeScrollViewSmoothScrollBy, SmoothScrollBy, jint, jint)
CALL(void, nativeScrollViewSmoothScrollTo, SmoothScrollTo, jint, jint)
CALL(void, nativeScrollViewSmoothScrollByX, SmoothScrollByX, jint)
CALL(void, nativeScrollViewSmoothScrollByY, SmoothScrollByY, jint)
CALL(void, nativeScrollViewSmoothScrollXTo, SmoothScrollXTo, jint)
CALL(void, nativeScrollViewSmoothScrollYTo, SmoothScrollYTo, jint)
CALL(void, nativeAddScrollPausePositionX, AddScrollPausePositionX, jint)
CALL(void, nativeAddScrollPausePositionY, AddScrollPausePositionY, jint)
SETTER(nativeScrollViewSetFillViewport, jboolean, SetFillComponentPort)
GETTER(nativeScrollViewGetFillViewport, jboolean, GetFillViewport)
SETTER(nativeSetReboundEffect, jboolean, SetReboundEffect)
GETTER(nativeGetReboundEffect, jboolean, GetReboundEffect)

NATIVE(void, nativeSetReboundEffectParams, jlong handle, jint percent, jfloat rate, jint remain) {
    if (UIScrollView* view = SELF(handle)) {
        // The braces fill OverscrollParams by position, so the order percent, rate, remain has to
        // agree with that type.
        view->SetOverscrollParams({percent, rate, remain});
    }
}

NATIVE(void, nativeGetReboundEffectParams, jlong handle, jobject params) {
    // Without a view, the host's object keeps the values it had. A null `params` needs no check
    // here, since WriteReboundParams accepts it.
    if (const UIScrollView* view = SELF(handle)) {
        WriteReboundParams(env, params, view->GetOverscrollParams());
    }
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_components_NestedScrollView

STATIC_NATIVE(jlong, nativeGetNestedScrollViewHandle) {
    return ToHandle(new UINestedScrollView());
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_components_NestedScrollCoordinator

STATIC_NATIVE(jlong, nativeGetHandle) {
    return ToHandle(new UINestedScrollCoordinator());
}
