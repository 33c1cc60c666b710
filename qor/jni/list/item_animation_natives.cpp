#include "kivo_qor_components_listcomponent_BaseItemAnimation.h"
#include "kivo_qor_components_listcomponent_DefaultItemAnimation.h"
#include "kivo_qor_components_listcomponent_ItemAnimation.h"
#include "qor/jni/list/host_list_values.h"
#include "qor/jni/list/ui_item_animation_proxy.h"
#include "qorcoreui_adapter/jni/native.h"
#include "qorcoreui_adapter/thread/release_on_ui_thread.h"

using namespace KIVO::QOR;

#define NATIVE_CLASS kivo_qor_components_listcomponent_ItemAnimation

namespace ItemAnimationNatives {

constexpr Receiver<UIItemAnimation> SELF;

NATIVE(jlong, nativeGetHandle) {
    return ToHandle(new UIItemAnimationProxyImpl(env, hostSelf));
}

SETTER(nativeSetAddDuration, jlong, SetAddDuration)
SETTER(nativeSetRemoveDuration, jlong, SetRemoveDuration)
SETTER(nativeSetMoveDuration, jlong, SetMoveDuration)
SETTER(nativeSetChangeDuration, jlong, SetChangeDuration)

// For the handle 0, the getters return the default durations.

NATIVE(jlong, nativeGetAddDuration, jlong handle) {
    return handle != 0 ? SELF(handle)->GetAddDuration() : UIItemAnimation::DEFAULT_ADD_DURATION;
}

NATIVE(jlong, nativeGetRemoveDuration, jlong handle) {
    return handle != 0 ? SELF(handle)->GetRemoveDuration()
                       : UIItemAnimation::DEFAULT_REMOVE_DURATION;
}

NATIVE(jlong, nativeGetMoveDuration, jlong handle) {
    return handle != 0 ? SELF(handle)->GetMoveDuration() : UIItemAnimation::DEFAULT_MOVE_DURATION;
}

NATIVE(jlong, nativeGetChangeDuration, jlong handle) {
    return handle != 0 ? SELF(handle)->GetChangeDuration()
                       : UIItemAnimation::DEFAULT_CHANGE_DURATION;
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_components_listcomponent_ItemAnimation_00024ItemAnimationCleaner

STATIC_NATIVE(void, nativeRelease, jlong handle) {
    ReleaseOnUiThread(SELF(handle));
}

}  // namespace ItemAnimationNatives

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_components_listcomponent_BaseItemAnimation

namespace BaseItemAnimationNatives {

constexpr Receiver<UIBaseItemAnimation> SELF;

NATIVE(jlong, nativeGetHandle) {
    return ToHandle(new UIBaseItemAnimationProxyImpl(env, hostSelf));
}

SETTER(nativeSetSupportsChangeAnimations, jboolean, SetSupportsChangeAnimations)
GETTER(nativeGetSupportsChangeAnimations, jboolean, GetSupportsChangeAnimations)

}  // namespace BaseItemAnimationNatives

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_components_listcomponent_DefaultItemAnimation

namespace DefaultItemAnimationNatives {

constexpr Receiver<UIDefaultItemAnimation> SELF;

NATIVE(jlong, nativeGetHandle) {
    return ToHandle(new UIDefaultItemAnimationProxyImpl(env, hostSelf));
}

// Calls the function of the base class. The proxy's override would call the host's isRunning, which
// calls this native.
GETTER(nativeIsRunning, jboolean, UIDefaultItemAnimation::IsRunning)

CALL(void, nativeEndAnimations, EndAnimations)

NATIVE(void, nativeEndAnimation, jlong handle, jobject hostOwner) {
    UIComponentOwner* owner = ReadOwner(env, hostOwner);
    if (handle != 0 && owner != nullptr) {
        SELF(handle)->EndAnimation(*owner);
    }
}

}  // namespace DefaultItemAnimationNatives
