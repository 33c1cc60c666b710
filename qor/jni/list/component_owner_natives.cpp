#include "kivo_qor_components_listcomponent_ComponentOwner.h"
#include "qor/jni/widget/host_component.h"
#include "qor/list/data/ui_provider.h"
#include "qor/list/recycle/ui_child_manager.h"
#include "qor/list/recycle/ui_component_owner.h"
#include "qor/list/ui_list_component.h"
#include "qorcoreui_adapter/jni/native.h"
#include "qorcoreui_adapter/thread/release_on_ui_thread.h"

namespace KIVO::QOR {

namespace {

/// Removes an item that has animated out, if it is still a hidden child of its list. The list
/// removes such an item when the animation ends, but only if the owner is recyclable then. Called
/// when the host has changed whether the owner is recyclable.
void RemoveIfLeftHidden(UIComponentOwner& owner) {
    UIListComponent* const list = owner.GetListComponent();
    UIComponent* const item = owner.GetItemView();
    if (list == nullptr || item == nullptr || !owner.IsRecyclable() ||
        !list->GetChildManager()->IsHidden(*item)) {
        return;
    }
    // Remove the item without recycling its owner: the owner's provider may have been replaced
    // since the animation.
    owner.SetIsRecyclable(false);
    list->RemoveAnimatingView(item);
    owner.SetIsRecyclable(true);
}

}  // namespace

constexpr Receiver<UIComponentOwner> SELF{.numberForHandleZero = -1};

#define NATIVE_CLASS kivo_qor_components_listcomponent_ComponentOwner

STATIC_NATIVE(jlong, nativeGetHandle, jobject hostItem) {
    UIComponent* const item = ReadComponent(env, hostItem);
    return item != nullptr ? ToHandle(new UIComponentOwner(*item)) : 0;
}

GETTER(nativeGetLayoutPosition, jint, GetLayoutPosition)
GETTER(nativeGetBindingProviderPosition, jint, GetBindingProviderPosition)
GETTER(nativeGetAbsoluteProviderPosition, jint, GetAbsoluteProviderPosition)
GETTER(nativeGetOldPosition, jint, GetOldPosition)
GETTER(nativeGetItemId, jlong, GetItemId)
GETTER(nativeGetItemViewType, jint, GetItemViewType)
GETTER(nativeToString, jstring, ToString)
GETTER(nativeIsRecyclable, jboolean, IsRecyclable)

NATIVE(void, nativeSetIsRecyclable, jlong handle, jboolean recyclable) {
    if (UIComponentOwner* owner = SELF(handle)) {
        owner->SetIsRecyclable(recyclable);
        RemoveIfLeftHidden(*owner);
    }
}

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
