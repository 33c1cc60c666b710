/*
 * Connects the host's page indicator to a UIPageSliderIndicator. The host creates the indicator,
 * then attaches a page slider and a pair of elements by their handles. Positions chosen by the
 * host are checked for a negative value here, and the remaining properties go straight to the
 * engine object.
 */
#include "kivo_qor_components_PageSliderIndicator.h"
#include "qor/element/element.h"
#include "qor/widget/pager/ui_page_slider_indicator.h"
#include "qorcoreui_adapter/host/jni_arrays.h"
#include "qorcoreui_adapter/jni/native.h"

using namespace KIVO::QOR;

namespace {

constexpr Receiver<UIPageSliderIndicator> SELF;

}  // namespace

#define NATIVE_CLASS kivo_qor_components_PageSliderIndicator

STATIC_NATIVE(jlong, nativeGetHandle) {
    return ToHandle(new UIPageSliderIndicator());
}

NATIVE(void, nativeSetPageSlider, jlong handle, jlong slider) {
    if (UIPageSliderIndicator* indicator = SELF(handle)) {
        // A negative handle counts as none, like 0.
        indicator->SetPageSlider(slider > 0 ? FromHandle<UIPageSlider>(slider) : nullptr);
    }
}

NATIVE(void, nativeSetItemElements, jlong handle, jlongArray elements) {
    jlong normalAndSelected[2];
    // The order of the tests matters: without an indicator the host array is not read, and if
    // ReadFirstElements returns false, `normalAndSelected` has no usable values and must not be
    // turned into elements. Entry 0 is the normal element and entry 1 the selected one.
    if (UIPageSliderIndicator* indicator = SELF(handle);
        indicator != nullptr && ReadFirstElements(env, elements, normalAndSelected)) {
        indicator->SetItemElement(FromHandle<Element>(normalAndSelected[0]),
                                  FromHandle<Element>(normalAndSelected[1]));
    }
}

NATIVE(void, nativeSetSelected, jlong handle, jint position) {
    if (position < 0) {
        // Texts of the log are an interface. This one has the native's full signature.
        LogWarn("%s item position [%d] must be greater than or equal to zero",
                "void Java_kivo_qor_components_PageSliderIndicator_nativeSetSelected(JNIEnv *, "
                "jobject, jlong, jint)",
                position);
    } else if (UIPageSliderIndicator* indicator = SELF(handle)) {
        // Only the lower limit is checked above, so 0 arrives here and -1 does not.
        indicator->SetCurrentItem(position);
    }
}

GETTER(nativeGetCount, jint, GetItemCount)
GETTER(nativeGetSelected, jint, GetCurrentItem)
SETTER(nativeSetItemOffset, jint, SetItemOffset)
GETTER(nativeGetItemOffset, jint, GetItemOffset)
SETTER(nativeSetAnimationEnable, jboolean, EnableAnimation)
CALL(void, nativeSetContentWidthHeight, SetContentWidthHeight, jint, jint)
