/*
 * Connects the host's RootContainerView to a UIRootContainerView: creation, the mode of its slide
 * recognizer, and the callback for the start of a slide. The callback is bound to the host's
 * listener field, and its method takes the view as its argument.
 */
#include "kivo_qor_components_RootContainerView.h"
#include "qor/jni/callback/jni_callback.h"
#include "qor/widget/surface/ui_root_container_view.h"
#include "qorcoreui_adapter/jni/native.h"

namespace KIVO::QOR {

namespace {

constexpr Receiver<UIRootContainerView> SELF;
constexpr ListenerField SLIDE_LISTENER{"mOnSlideListener",
                                       "Lkivo/qor/components/RootContainerView$OnSlideListener;"};

}  // namespace

#define NATIVE_CLASS kivo_qor_components_RootContainerView

STATIC_NATIVE(jlong, nativeGetRootContainerViewHandle) {
    return ToHandle(new UIRootContainerView());
}

SETTER(nativeSetSlideRecognizerMode, jint, SetSlideRecognizerMode)
GETTER(nativeGetSlideRecognizerMode, jint, GetSlideRecognizerMode)

NATIVE(void, nativeSetOnSlideCallback, jlong handle, jobject listener) {
    if (UIRootContainerView* view = SELF(handle)) {
        // Null removes the present listener. It is still logged as an error.
        if (listener == nullptr) {
            LogError("RootContainerView, onSlidelistener = null");
        }
        // There is no early return for null: the flag passes the missing listener on, and
        // SetOnSlideCallback still has to run to replace the callback set before.
        const JniCallbackInterface hostListener(env, handle, hostSelf, SLIDE_LISTENER,
                                                listener != nullptr);
        view->SetOnSlideCallback(
            hostListener.Method("onSlideStart", "(Lkivo/qor/components/RootContainerView;)V"));
    }
}

}  // namespace KIVO::QOR
