#include "qor/jni/component/component_natives.h"
#include "qor/jni/callback/jni_callback.h"
#include "qor/style/ui_style.h"
#include "qorcoreui_adapter/thread/release_on_ui_thread.h"

using namespace KIVO::QOR;

#define NATIVE_CLASS kivo_qor_components_Component

STATIC_NATIVE(jlong, nativeGetComponentHandle) {
    return ToHandle(new UIComponent());
}

// Identity, host binding, style and saved state. --------------------------------------------------

SETTER(nativeSetId, jint, SetId)
GETTER(nativeGetId, jint, GetId)
SETTER(nativeSetName, jstring, SetName)
GETTER(nativeGetName, jstring, GetName)
SETTER(nativeSetContentDescription, jstring, SetContentDescription)
GETTER(nativeGetContentDescription, jstring, GetContentDescription)
SETTER(nativeSetTransitionSymbol, jstring, SetTransitionSymbol)

/// Called when the component gets its host object. From now on it asks that object for the layout
/// direction of the host's locale, and has it resolve the layout configuration.
NATIVE(void, nativeObjectBind, jlong handle) {
    UIComponent* component = SELF(handle);
    if (component == nullptr) {
        return;
    }
    const JniCallbackInterface hostObject(env, handle, hostSelf);
    component->SetObjectBound();
    component->SetResolveLayoutConfigCallback(
        hostObject.Method("resolveLayoutConfigFromNative", "(I)V"));
    component->SetIsLayoutRtlFromContextCallback(
        hostObject.Method("isLayoutRtlFromContext", "()Z"));
    if (component->NeedResolveRtlFromContext()) {
        // The direction depends on the host's locale, which the component can read only now.
        component->ResolveRtlPropertiesIfNeeded();
    }
}

NATIVE(void, nativeApplyStyle, jlong handle, jlong style) {
    UIComponent* component = SELF(handle);
    if (component != nullptr && style != 0) {
        component->ApplyStyle(UIStyles::UIStyle::Borrow(FromHandle<UIStyles::UIStyle>(style)));
    }
}

/// From now on, the host object is told when some of the component's properties change.
NATIVE(void, nativeSetObserverManager, jlong handle) {
    if (UIComponent* component = SELF(handle)) {
        const JniCallbackInterface hostListener(
            env, handle, hostSelf,
            {"mComponentObserverManager",
             "Lkivo/qor/components/Component$ComponentObserverManager;"});
        component->SetObserverManager(
            std::make_shared<UIComponent::ObserverManager>(UIComponent::ObserverManager{
                hostListener.Method("onChange", "(Ljava/lang/String;[I)V")}));
    }
}

NATIVE(void, nativeOnSaveState, jlong handle, jlong state) {
    UIComponent* component = SELF(handle);
    if (component != nullptr && state != 0) {
        component->OnSaveState(*FromHandle<SaveStateMap>(state));
    }
}

NATIVE(void, nativeOnRestoreState, jlong handle, jlong state) {
    UIComponent* component = SELF(handle);
    if (component != nullptr && state != 0) {
        component->OnRestoreState(*FromHandle<SaveStateMap>(state));
    }
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_components_Component_00024ComponentCleaner

STATIC_NATIVE(void, nativeComponentRelease, jlong handle) {
    if (UIComponent* component = SELF(handle)) {
        ReleaseOnUiThread(component);
    }
}
