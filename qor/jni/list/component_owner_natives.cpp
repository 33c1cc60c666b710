#include "kivo_qor_components_listcomponent_ComponentOwner.h"
#include "qor/jni/widget/host_component.h"
#include "qor/list/data/ui_provider.h"
#include "qor/list/recycle/ui_component_owner.h"
#include "qorcoreui_adapter/jni/native.h"
#include "qorcoreui_adapter/thread/release_on_ui_thread.h"

namespace KIVO::QOR {

// Positions, the id and the view type of handle 0 are -1.
constexpr Receiver<UIComponentOwner> SELF{nullptr, -1};

#define NATIVE_CLASS kivo_qor_components_listcomponent_ComponentOwner

// An owner has no hooks, and so needs no class of its own on this side.
STATIC_NATIVE(jlong, nativeGetHandle, jobject hostItem) {
    UIComponent* const item = ComponentOf(env, hostItem);
    return item != nullptr ? ToHandle(new UIComponentOwner(*item)) : 0;
}

GETTER(nativeGetLayoutPosition, jint, GetLayoutPosition)
GETTER(nativeGetBindingProviderPosition, jint, GetBindingProviderPosition)
GETTER(nativeGetAbsoluteProviderPosition, jint, GetAbsoluteProviderPosition)
GETTER(nativeGetOldPosition, jint, GetOldPosition)
GETTER(nativeGetItemId, jlong, GetItemId)
GETTER(nativeGetItemViewType, jint, GetItemViewType)
GETTER(nativeToString, jstring, ToString)
SETTER(nativeSetIsRecyclable, jboolean, SetIsRecyclable)
GETTER(nativeIsRecyclable, jboolean, IsRecyclable)

NATIVE(jlong, nativeGetBindingProvider, jlong handle) {
    const UIComponentOwner* const owner = SELF(handle);
    return owner != nullptr ? ToHandle(owner->GetBindingProvider()) : 0;
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_components_listcomponent_ComponentOwner_00024ComponentOwnerCleaner

STATIC_NATIVE(void, nativeRelease, jlong handle) {
    ReleaseOnUiThread(SELF(handle));
}

}  // namespace KIVO::QOR
