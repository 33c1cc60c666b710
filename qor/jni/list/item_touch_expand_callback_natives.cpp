#include <vector>

#include "kivo_qor_components_listcomponent_ItemTouchExpandCallback.h"
#include "qor/jni/list/host_list_values.h"
#include "qor/jni/list/ui_item_touch_expand_callback_proxy.h"
#include "qor/list/recycle/ui_component_owner.h"
#include "qorcoreui_adapter/host/jobj_holder.h"
#include "qorcoreui_adapter/jni/native.h"
#include "qorcoreui_adapter/thread/release_on_ui_thread.h"

using namespace KIVO::QOR;

namespace {

using Callback = UIItemTouchExpandCallbackProxy;

constexpr Receiver<Callback> SELF;

/// Returns the owners in a java.util.List. Returns none if the list is null or throws.
std::vector<UIComponentOwner*> ReadOwners(JNIEnv* env, jobject hostOwners) {
    const HookCall call("UIItemTouchExpandCallbackProxy", __func__);
    const jmethodID size = FindMethod(env, hostOwners, "size", "()I");
    const jmethodID get = FindMethod(env, hostOwners, "get", "(I)Ljava/lang/Object;");
    std::vector<UIComponentOwner*> owners;
    for (jint i = 0, count = call.Call<jint>(hostOwners, size).value_or(0); i < count; ++i) {
        const std::optional<jobject> element = call.Call<jobject>(hostOwners, get, i);
        if (!element) {
            return {};
        }
        const JobjHolder holder(env, *element);  // releases the reference to the element
        if (UIComponentOwner* owner = ReadOwner(env, *element)) {
            owners.push_back(owner);
        }
    }
    return owners;
}

}  // namespace

#define NATIVE_CLASS kivo_qor_components_listcomponent_ItemTouchExpandCallback

NATIVE(jlong, nativeGetHandle, jint dragDirections, jint swipeDirections) {
    return ToHandle(new Callback(env, hostSelf, dragDirections, swipeDirections));
}

// Settings. ---------------------------------------------------------------------------------------

SETTER(nativeSetDefaultSwipeDirs, jint, SetDefaultSwipeDirections)
SETTER(nativeSetDefaultDragDirs, jint, SetDefaultDragDirections)
SETTER(nativeSetLongPressDragEnabled, jboolean, SetLongPressDragEnabled)
GETTER(nativeGetLongPressDragEnabled, jboolean, GetLongPressDragEnabled)
SETTER(nativeSetItemViewSwipeEnabled, jboolean, SetItemViewSwipeEnabled)
GETTER(nativeGetItemViewSwipeEnabled, jboolean, GetItemViewSwipeEnabled)
SETTER(nativeSetMarginOfBoundingBox, jint, SetMarginOfBoundingBox)
GETTER(nativeGetMarginOfBoundingBox, jint, GetMarginOfBoundingBox)

NATIVE(jint, nativeGetSwipeDirs, jlong handle, jobject hostList, jobject hostOwner) {
    UIListComponent* list = ReadList(env, hostList);
    UIComponentOwner* owner = ReadOwner(env, hostOwner);
    return handle != 0 && list != nullptr && owner != nullptr
               ? SELF(handle)->GetSwipeDirections(*list, *owner)
               : 0;
}

NATIVE(jint, nativeGetDragDirs, jlong handle, jobject hostList, jobject hostOwner) {
    UIListComponent* list = ReadList(env, hostList);
    UIComponentOwner* owner = ReadOwner(env, hostOwner);
    return handle != 0 && list != nullptr && owner != nullptr
               ? SELF(handle)->GetDragDirections(*list, *owner)
               : 0;
}

// The swipe threshold is a share of the size of the list, the move threshold one of the size of the
// item.

NATIVE(void, nativeSetSwipeThreshold, jlong handle, jlong owner, jfloat share) {
    if (handle != 0 && owner != 0) {
        SELF(handle)->SetSwipeThreshold(*FromHandle<UIComponentOwner>(owner), share);
    }
}

NATIVE(jfloat, nativeGetSwipeThreshold, jlong handle, jlong owner) {
    return handle != 0 && owner != 0
               ? SELF(handle)->GetSwipeThreshold(*FromHandle<UIComponentOwner>(owner))
               : 0;
}

NATIVE(void, nativeSetMoveThreshold, jlong handle, jlong owner, jfloat share) {
    if (handle != 0 && owner != 0) {
        SELF(handle)->SetMoveThreshold(*FromHandle<UIComponentOwner>(owner), share);
    }
}

NATIVE(jfloat, nativeGetMoveThreshold, jlong handle, jlong owner) {
    return handle != 0 && owner != 0
               ? SELF(handle)->GetMoveThreshold(*FromHandle<UIComponentOwner>(owner))
               : 0;
}

// Default behaviour. ------------------------------------------------------------------------------

// These natives call static functions. They still do nothing for handle 0, like all others.

// Called by the host's `onSelectedItemUpdated`, unless that is overridden. The proxy's
// OnSelectedChanged would call that method again.
NATIVE(void, nativeOnSelectedChanged, jlong handle, jobject hostOwner, jint touchState) {
    UIComponentOwner* owner = ReadOwner(env, hostOwner);
    if (handle != 0 && owner != nullptr) {
        Callback::OnSelectedChangedBase(*owner, touchState);
    }
}

// Called by the host's `selectDropObjective`, unless that is overridden. The proxy's
// ChooseDropTarget would call that method again. `curX` and `curY` are the corner of the dragged
// item in the list.
NATIVE(jlong, nativeChooseDropTarget, jlong handle, jobject hostSelected, jobject hostTargets,
       jint curX, jint curY) {
    UIComponentOwner* selected = ReadOwner(env, hostSelected);
    if (handle == 0 || selected == nullptr) {
        return 0;
    }
    return ToHandle(
        Callback::ChooseDropTargetBase(*selected, ReadOwners(env, hostTargets), curX, curY));
}

NATIVE(jlong, nativeGetAnimationDuration, jlong handle, jobject hostList, jint recoverType,
       jfloat dx, jfloat dy) {
    UIListComponent* list = ReadList(env, hostList);
    return handle != 0 && list != nullptr
               ? Callback::GetAnimationDuration(*list, recoverType, dx, dy)
               : 0;
}

#undef NATIVE_CLASS
#define NATIVE_CLASS \
    kivo_qor_components_listcomponent_ItemTouchExpandCallback_00024ItemTouchExpandCallbackCleaner

STATIC_NATIVE(void, nativeRelease, jlong handle) {
    ReleaseOnUiThread(SELF(handle));
}
