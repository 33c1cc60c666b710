#include "kivo_qor_components_listcomponent_ListComponentPool.h"
#include "qor/jni/list/host_list_values.h"
#include "qor/jni/widget/host_proxy.h"
#include "qor/list/recycle/ui_component_owner.h"
#include "qor/list/recycle/ui_list_component_pool.h"
#include "qorcoreui_adapter/jni/native.h"
#include "qorcoreui_adapter/thread/release_on_ui_thread.h"

namespace KIVO::QOR {

namespace {

/// What log lines call an owner whose host object is missing.
constexpr const char* OWNER = "voObj";

/// The engine's side of a host ListComponentPool, which keeps the host objects of the cached owners
/// alive.
class UIListComponentPoolProxy final : public UIListComponentPool, private HostProxy {
public:
    UIListComponentPoolProxy(JNIEnv* env, jobject hostPool)
        : HostProxy(ToHandle<UIListComponentPool>(this), {"UIListComponentPoolProxy", "poolObj"}),
          hold_(FindMethod(env, hostPool, "holdComponentOwner", TAKES_COMPONENT_OWNER)),
          release_(FindMethod(env, hostPool, "releaseComponentOwner", TAKES_COMPONENT_OWNER)),
          releaseAll_(FindMethod(env, hostPool, "releaseAllComponentOwner", "()V")) {}

    void HoldComponentOwner(UIComponentOwner* owner) override {
        CallHook(__func__, hold_, RequiredObject(owner, OWNER));
    }
    void ReleaseComponentOwner(UIComponentOwner* owner) override {
        CallHook(__func__, release_, RequiredObject(owner, OWNER));
    }
    void ReleaseAllComponentOwner() override { CallHook(__func__, releaseAll_); }

private:
    const jmethodID hold_, release_, releaseAll_;
};

}  // namespace

/// Finds the engine's pool by its handle. The parameter `hostSelf` of a native is the host's pool.
constexpr Receiver<UIListComponentPool> SELF;

#define NATIVE_CLASS kivo_qor_components_listcomponent_ListComponentPool

NATIVE(jlong, nativeGetHandle) {
    return ToHandle<UIListComponentPool>(new UIListComponentPoolProxy(env, hostSelf));
}

CALL(void, nativeSetMaxCachedSize, SetMaxCachedSize, jint, jint)
CALL(void, nativeClear, Clear)
CALL(jint, nativeGetCachedViewCount, GetCachedViewCount, jint)
// Despite its name, removes an owner of this view type from the pool, and returns it.
CALL(jlong, nativeGetCachedView, GetCachedView, jint)

NATIVE(jboolean, nativePutCachedView, jlong handle, jobject hostOwner) {
    UIListComponentPool* const pool = SELF(handle);
    UIComponentOwner* const owner = pool != nullptr ? ReadOwner(env, hostOwner) : nullptr;
    return owner != nullptr && pool->PutCachedView(*owner);
}

#undef NATIVE_CLASS
#define NATIVE_CLASS \
    kivo_qor_components_listcomponent_ListComponentPool_00024ListComponentPoolCleaner

STATIC_NATIVE(void, nativeRelease, jlong handle) {
    ReleaseOnUiThread(SELF(handle));
}

}  // namespace KIVO::QOR
