#include "kivo_qor_components_listcomponent_Provider.h"
#include "qor/jni/list/host_list_values.h"
#include "qor/jni/list/ui_list_provider_proxy.h"
#include "qor/list/recycle/ui_component_owner.h"
#include "qorcoreui_adapter/jni/native.h"
#include "qorcoreui_adapter/thread/release_on_ui_thread.h"

namespace KIVO::QOR {

constexpr Receiver<UIProvider> SELF;

#define NATIVE_CLASS kivo_qor_components_listcomponent_Provider

NATIVE(jlong, nativeGetHandle) {
    return ToHandle<UIProvider>(new UIListProviderProxy(env, hostSelf));
}

GETTER(nativeHasUniqueIdentifier, jboolean, HasUniqueIdentifier)
SETTER(nativeSetHasUniqueIdentifier, jboolean, SetHasUniqueIdentifier)
GETTER(nativeHasObservers, jboolean, HasObservers)

// An item or a range that has changed is reported with a payload, the jlong: it says what changed.
CALL(void, nativeNotifyDataChanged, NotifyDataChanged)
CALL(void, nativeNotifyItemChanged, NotifyItemChanged, jint, jlong)
CALL(void, nativeNotifyItemRangeChanged, NotifyItemRangeChanged, jint, jint, jlong)
CALL(void, nativeNotifyItemInserted, NotifyItemInserted, jint)
CALL(void, nativeNotifyItemRangeInserted, NotifyItemRangeInserted, jint, jint)
CALL(void, nativeNotifyItemRemoved, NotifyItemRemoved, jint)
CALL(void, nativeNotifyItemRangeRemoved, NotifyItemRangeRemoved, jint, jint)
CALL(void, nativeNotifyItemMoved, NotifyItemMoved, jint, jint)

NATIVE(jint, nativeFindRelativeProviderPositionIn, jlong handle, jobject hostProvider,
       jobject hostOwner, jint position) {
    UIProvider* const provider = SELF(handle);
    UIProvider* const other = SELF(ReadNativePtr(env, hostProvider));
    auto* const owner = FromHandle<UIComponentOwner>(ReadNativePtr(env, hostOwner));
    if (provider == nullptr || other == nullptr || owner == nullptr) {
        return 0;
    }
    return provider->FindRelativeProviderPositionIn(*other, *owner, position);
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_components_listcomponent_Provider_00024ProviderCleaner

STATIC_NATIVE(void, nativeRelease, jlong handle) {
    ReleaseOnUiThread(SELF(handle));
}

}  // namespace KIVO::QOR
