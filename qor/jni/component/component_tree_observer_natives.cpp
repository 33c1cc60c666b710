#include "kivo_qor_components_ComponentTreeObserver.h"
#include "qor/component/ui_component.h"
#include "qor/component/ui_component_tree_observer.h"
#include "qor/jni/callback/jni_callback.h"

using namespace KIVO::QOR;

#define NATIVE_CLASS kivo_qor_components_ComponentTreeObserver

STATIC_NATIVE(jlong, nativeGetComponentTreeObserverHandle, jobject hostComponent, jlong handle) {
    // The component owns the observer, so the host needs no handle to release it. It always gets 1.
    constexpr jlong NO_REAL_HANDLE = 1;
    UIComponent* component = FromHandle<UIComponent>(handle);
    UIComponentTreeObserver* observer =
        component != nullptr ? component->GetTreeObserver() : nullptr;
    if (observer == nullptr) {
        return NO_REAL_HANDLE;
    }
    const JniCallbackInterface hostListener(
        env, handle, hostComponent,
        {"mComponentTreeObserver", "Lkivo/qor/components/ComponentTreeObserver;"});
    observer->AddOnWindowFocusChangedCallback(
        hostListener.Method("dispatchOnWindowFocusChanged", "(Z)V"));
    observer->AddOnWindowAttachCallback(hostListener.Method("dispatchOnWindowAttached", "()V"),
                                        hostListener.Method("dispatchOnWindowDetached", "()V"));
    observer->AddOnScrollChangedCallback(hostListener.Method("dispatchOnScrollChanged", "()V"));
    observer->AddOnGlobalFocusChangeCallback(
        hostListener.Method("dispatchOnGlobalFocusChanged",
                            "(Lkivo/qor/components/Component;Lkivo/qor/components/Component;)V"));
    observer->AddOnGlobalLayoutCallback(hostListener.Method("dispatchOnGlobalLayout", "()V"));
    return NO_REAL_HANDLE;
}
