#include "kivo_qor_components_listcomponent_ItemTouchExpand.h"
#include "qor/jni/list/host_list_values.h"
#include "qor/list/touch/ui_item_touch_expand.h"
#include "qorcoreui_adapter/jni/native.h"
#include "qorcoreui_adapter/thread/release_on_ui_thread.h"

using namespace KIVO::QOR;

namespace {

constexpr Receiver<UIItemTouchExpand> SELF;

}  // namespace

#define NATIVE_CLASS kivo_qor_components_listcomponent_ItemTouchExpand

STATIC_NATIVE(jlong, nativeGetHandle, jobject hostCallback) {
    auto* callback =
        FromHandle<UIItemTouchExpandCallback>(CallHandleGetter(env, hostCallback, "getNativePtr"));
    return callback != nullptr ? ToHandle(new UIItemTouchExpand(*callback)) : 0;
}

NATIVE(void, nativeBoundToListContainer, jlong handle, jobject hostList) {
    UIItemTouchExpand* expand = SELF(handle);
    if (expand == nullptr) {
        return;
    }
    // Null detaches the expander. A host list without an engine's list changes nothing.
    if (hostList == nullptr) {
        expand->BoundToListContainer(nullptr);
    } else if (UIListComponent* list = ReadList(env, hostList)) {
        LogInfo("%s uiListComponent:%p lc:%p", __func__, static_cast<void*>(list),
                static_cast<void*>(expand->GetListComponent()));
        expand->BoundToListContainer(list);
    }
}

NATIVE(void, nativeStartDrag, jlong handle, jobject hostOwner) {
    UIComponentOwner* owner = ReadOwner(env, hostOwner);
    if (handle != 0 && owner != nullptr) {
        SELF(handle)->StartDrag(*owner);
    }
}

NATIVE(void, nativeStartSwipe, jlong handle, jobject hostOwner) {
    UIComponentOwner* owner = ReadOwner(env, hostOwner);
    if (handle != 0 && owner != nullptr) {
        SELF(handle)->StartSwipe(*owner);
    }
}

SETTER(nativeSetSwipeEscapeSpeed, jfloat, SetSwipeEscapeSpeed)
GETTER(nativeGetSwipeEscapeSpeed, jfloat, GetSwipeEscapeSpeed)

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_components_listcomponent_ItemTouchExpand_00024ItemTouchExpandCleaner

STATIC_NATIVE(void, nativeRelease, jlong handle) {
    ReleaseOnUiThread(SELF(handle));
}
