#include "kivo_qor_components_listcomponent_DecelerateStickHelper.h"
#include "kivo_qor_components_listcomponent_LinearStickHelper.h"
#include "kivo_qor_components_listcomponent_PagerStickHelper.h"
#include "kivo_qor_components_listcomponent_StickHelper.h"
#include "qor/jni/widget/host_component.h"
#include "qor/list/stick/ui_decelerate_stick_helper.h"
#include "qor/list/stick/ui_pager_stick_helper.h"
#include "qor/list/ui_list_component.h"
#include "qorcoreui_adapter/jni/native.h"
#include "qorcoreui_adapter/thread/release_on_ui_thread.h"

using namespace KIVO::QOR;

#define NATIVE_CLASS kivo_qor_components_listcomponent_StickHelper

NATIVE(void, nativeBoundToListContainer, jlong handle, jobject hostList) {
    auto* helper = FromHandle<UIStickHelper>(handle);
    if (helper == nullptr) {
        return;
    }
    auto* list = static_cast<UIListComponent*>(ReadComponent(env, hostList));
    if (hostList != nullptr) {
        LogInfo("%s uiListComponent:%p lc:%p", __func__, static_cast<void*>(list),
                static_cast<void*>(helper->GetListComponent()));
    }
    helper->BoundToListContainer(list);  // null detaches the helper
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_components_listcomponent_StickHelper_00024StickHelperCleaner

STATIC_NATIVE(void, nativeRelease, jlong handle) {
    ReleaseOnUiThread(FromHandle<UIStickHelper>(handle));
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_components_listcomponent_PagerStickHelper

STATIC_NATIVE(jlong, nativeGetHandle) {
    auto* helper = new UIPagerStickHelper();
    LogInfo("%s IN:%p", __func__, static_cast<void*>(helper));
    return ToHandle(helper);
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_components_listcomponent_DecelerateStickHelper

STATIC_NATIVE(jlong, nativeGetHandle) {
    return ToHandle(new UIDecelerateStickHelper());
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_components_listcomponent_LinearStickHelper

namespace {

constexpr Receiver<UILinearStickHelper> SELF;

}  // namespace

STATIC_NATIVE(jlong, nativeGetHandle) {
    return ToHandle(new UILinearStickHelper());
}

SETTER(nativeSetStickType, jint, SetStickType)
GETTER(nativeGetStickType, jint, GetStickType)
SETTER(nativeSetMaxPositionOffsetForFling, jint, SetMaxPositionOffsetForFling)
GETTER(nativeGetMaxPositionOffsetForFling, jint, GetMaxPositionOffsetForFling)
