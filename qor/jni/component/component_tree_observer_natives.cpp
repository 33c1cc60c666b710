#include "kivo_qor_components_ComponentTreeObserver.h"
#include "qor/component/ui_component.h"
#include "qor/component/ui_component_tree_observer.h"
#include "qor/jni/callback/jni_callback.h"

using namespace KIVO::QOR;

#define NATIVE_CLASS kivo_qor_components_ComponentTreeObserver

STATIC_NATIVE(jlong, nativeGetComponentTreeObserverHandle, jobject hostComponent, jlong handle) {
    constexpr jlong NO_REAL_HANDLE = 1;  // the observer belongs to its component
    UIComponent* component = FromHandle<UIComponent>(handle);
    UIComponentTreeObserver* observer =
        component != nullptr ? component->GetTreeObserver() : nullptr;
    if (observer == nullptr) {
        return NO_REAL_HANDLE;
    }
    const JniCallbackInterface host(
        env, handle, hostComponent,
        {"mComponentTreeObserver", "Lkivo/qor/components/ComponentTreeObserver;"});
    observer->AddOnWindowFocusChangedCallback(host.Method("dispatchOnWindowFocusChanged", "(Z)V"));
    observer->AddOnWindowAttachCallback(host.Method("dispatchOnWindowAttached", "()V"),
                                        host.Method("dispatchOnWindowDetached", "()V"));
    observer->AddOnScrollChangedCallback(host.Method("dispatchOnScrollChanged", "()V"));
    observer->AddOnGlobalFocusChangeCallback(
        host.Method("dispatchOnGlobalFocusChanged",
                    "(Lkivo/qor/components/Component;Lkivo/qor/components/Component;)V"));
    observer->AddOnGlobalLayoutCallback(host.Method("dispatchOnGlobalLayout", "()V"));
    return NO_REAL_HANDLE;
}
