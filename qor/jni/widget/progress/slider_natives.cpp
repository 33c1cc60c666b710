#include "kivo_qor_components_Slider.h"
#include "qor/jni/callback/jni_callback.h"
#include "qor/widget/progress/ui_slider.h"
#include "qorcoreui_adapter/jni/native.h"

namespace KIVO::QOR {

namespace {

constexpr Receiver<UISlider> SELF;
constexpr ListenerField VALUE_CHANGED_LISTENER{"mValueChangedListener",
                                               "Lkivo/qor/components/Slider$ValueChangedListener;"};
constexpr const char* SLIDER_SIGNATURE = "(Lkivo/qor/components/Slider;)V";

UIComponent::Callback MakeClickCallback(JNIEnv* env, jlong handle, jobject hostSelf,
                                        const char* field, jobject listener) {
    return JniCallbackInterface(env, handle, hostSelf,
                                {field, "Lkivo/qor/components/Component$ClickedListener;"},
                                listener != nullptr)
        .Method("onClick", "(Lkivo/qor/components/Component;)V");
}

}  // namespace

#define NATIVE_CLASS kivo_qor_components_Slider

STATIC_NATIVE(jlong, nativeGetSliderHandle) {
    return ToHandle(new UISlider());
}

NATIVE(void, nativeSetValueChangedListener, jlong handle, jobject listener) {
    if (UISlider* slider = SELF(handle)) {
        const JniCallbackInterface hostListener(env, handle, hostSelf, VALUE_CHANGED_LISTENER,
                                                listener != nullptr);
        slider->SetValueChangedListener(
            hostListener.Method("onProgressUpdated", "(Lkivo/qor/components/Slider;IZ)V"));
        slider->SetTouchStartListener(hostListener.Method("onTouchStart", SLIDER_SIGNATURE));
        slider->SetTouchEndListener(hostListener.Method("onTouchEnd", SLIDER_SIGNATURE));
    }
}

NATIVE(void, nativeSetIncreaseButton, jlong handle, jlong element, jobject listener) {
    if (UISlider* slider = SELF(handle)) {
        slider->SetIncreaseButton(
            FromHandle<Element>(element),
            MakeClickCallback(env, handle, hostSelf, "mIncreaseClickListener", listener));
    }
}

NATIVE(void, nativeSetDecreaseButton, jlong handle, jlong element, jobject listener) {
    if (UISlider* slider = SELF(handle)) {
        slider->SetDecreaseButton(
            FromHandle<Element>(element),
            MakeClickCallback(env, handle, hostSelf, "mDecreaseClickListener", listener));
    }
}

}  // namespace KIVO::QOR
