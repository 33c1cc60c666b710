/*
 * Exposes the engine's page slider to the host. The object behind each handle is a
 * UIPageSliderProxy, which can also call back into the host slider. Natives that need only engine
 * behaviour use it as a plain UIPageSlider, while setting a provider needs the proxy itself.
 */
#include "kivo_qor_components_PageSlider.h"
#include "qor/jni/widget/pager/ui_page_slider_proxy.h"
#include "qor/jni/widget/scroll/host_rebound_params.h"
#include "qorcoreui_adapter/jni/native.h"

using namespace KIVO::QOR;

namespace {

constexpr Receiver<UIPageSliderProxy> SELF;

}  // namespace

#define NATIVE_CLASS kivo_qor_components_PageSlider

NATIVE(jlong, nativeGetHandle) {
    // The constructor looks up the notification methods on the host object, so this native needs
    // `hostSelf` and cannot be static.
    return ToHandle(new UIPageSliderProxy(env, hostSelf));
}

NATIVE(void, nativeSetProvider, jlong handle, jobject provider) {
    if (UIPageSliderProxy* slider = SELF(handle)) {
        // `hostSelf` goes along because the provider is stored in a field of the host slider.
        slider->SetJavaProvider(env, hostSelf, provider);
    }
}

NATIVE(void, nativeSetPageCacheSize, jlong handle, jint size) {
    // The smallest size that passes is 1. For 0 or less the slider keeps its present limit.
    if (size <= 0) {
        LogWarn("%s invalid input value: [%d]", __func__, size);
    } else if (UIPageSlider* slider = SELF(handle)) {
        slider->SetOffscreenPageLimit(size);
    }
}

SETTER(nativeSetOrientation, jint, SetOrientation)
GETTER(nativeGetOrientation, jint, GetOrientation)
SETTER(nativeSetPageMargin, jint, SetPageMargin)
GETTER(nativeGetPageMargin, jint, GetPageMargin)
CALL(void, nativeSetCurrentItem, SetCurrentItem, jint, jboolean)
GETTER(nativeGetCurrentItem, jint, GetCurrentItem)
GETTER(nativeGetCurrentScrollState, jint, GetPageScrollState)
GETTER(nativeGetOffscreenPageLimit, jint, GetOffscreenPageLimit)
SETTER(nativeSetSlidingEnabled, jboolean, SetSlidingEnabled)
GETTER(nativeGetSlidingEnabled, jboolean, IsSlidingEnabled)
SETTER(nativeSetPageSwitchTime, jint, SetPageSwitchTime)
GETTER(nativeGetPageSwitchTime, jint, GetPageSwitchTime)
SETTER(nativeSetCircularModeEnabled, jboolean, SetCircularModeEnabled)
GETTER(nativeIsCircularModeEnabled, jboolean, IsCircularModeEnabled)
SETTER(nativeSetReboundEffect, jboolean, SetReboundEffect)
GETTER(nativeGetReboundEffect, jboolean, GetReboundEffect)

NATIVE(void, nativeSetReboundEffectParams, jlong handle, jint percent, jint remainVisible,
       jfloat rate) {
    if (UIPageSlider* slider = SELF(handle)) {
        // The order changes here: the host sends percent, remainVisible, rate, but the rate is the
        // second argument of OverscrollParams. A call with (40, 20, 0.5) builds
        // OverscrollParams(40, 0.5, 20).
        slider->SetOverscrollParams(OverscrollParams(percent, rate, remainVisible));
    }
}

NATIVE(void, nativeGetReboundEffectParams, jlong handle, jobject params) {
    if (const UIPageSlider* slider = SELF(handle)) {
        WriteReboundParams(env, params, slider->GetOverscrollParams());
    }
}
