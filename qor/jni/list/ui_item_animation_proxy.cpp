#include "qor/jni/list/ui_item_animation_proxy.h"

#include <memory>

#include "base/logger.h"
#include "qor/jni/list/host_list_values.h"
#include "qor/list/recycle/ui_component_owner.h"
#include "qorcoreui_adapter/host/jni_exceptions.h"
#include "qorcoreui_adapter/host/jobj_holder.h"

namespace KIVO::QOR {

namespace {

constexpr const char* PROXY = "UIItemAnimationProxy";  // in log lines
constexpr const char* ANIMATION = "animationProxyObj";
constexpr const char* TAKES_OWNER_AND_FLAG =
    "(Lkivo/qor/components/listcomponent/ComponentOwner;Z)V";

/// Returns an owner as an argument for CallHook. The owner is looked up before the host animation.
/// That order only decides which of the two is logged if both are missing.
RequiredObject HostOwner(UIComponentOwner& owner) {
    return {&owner, "ownerObj", RequiredObject::BEFORE_HOST_OBJECT};
}

/// Returns a callback for the end of all animations. It calls the listener, if any, that is set on
/// the host animation at that time. The host animation is registered under `handle`.
std::shared_ptr<OnItemAnimationFinishedCallbacks> InitOnAnimationsFinishedCallback(
    JNIEnv* env, jobject hostAnimation, jlong handle) {
    LogInfo("UIItemAnimationProxy:%s in.", __func__);
    const JobjHolder type(env, env->GetObjectClass(hostAnimation));
    const jfieldID field = env->GetFieldID(
        static_cast<jclass>(type.Get()), "mItemAnimationFinishedListener",
        "Lkivo/qor/components/listcomponent/ItemAnimation$ItemAnimationFinishedListener;");
    ClearHostException(env);

    auto callbacks = std::make_shared<OnItemAnimationFinishedCallbacks>();
    callbacks->onAnimationsFinished = [handle, field] {
        LogDebug(
            "UIItemAnimationProxy::InitOnAnimationsFinishedCallback "
            "onItemAnimationFinishedCallBack_");
        HookCall call(PROXY, __func__);
        const jobject animation = call.Require({handle, "manager"});  // so named in log lines
        if (animation != nullptr && field != nullptr) {
            const jobject listener = call->GetObjectField(animation, field);
            call.Call(listener, FindMethod(call.GetEnv(), listener, "onAnimationsEnd", "()V"));
        }
    };
    LogInfo("UIItemAnimationProxy:%s out.", __func__);
    return callbacks;
}

}  // namespace

// Hooks of all item animations. -------------------------------------------------------------------
//
// In log lines, the names of the hooks end with "Proxy".

template <typename Animation>
UIItemAnimationProxy<Animation>::UIItemAnimationProxy(JNIEnv* env, jobject hostAnimation)
    : host_(ToHandle(this), {PROXY, ANIMATION}),
      isRunning_(FindMethod(env, hostAnimation, "isRunning", "()Z")),
      finished_(FindMethod(env, hostAnimation, "onAnimationFinished", TAKES_COMPONENT_OWNER)) {
    this->SetFinishedListener(InitOnAnimationsFinishedCallback(env, hostAnimation, ToHandle(this)));
}

template <typename Animation>
bool UIItemAnimationProxy<Animation>::IsRunning() {
    return host_.CallHook<bool>("IsRunningProxy", isRunning_).value_or(false);
}

template <typename Animation>
void UIItemAnimationProxy<Animation>::OnAnimationFinished(UIComponentOwner& owner) {
    host_.CallHook("OnAnimationFinishedProxy", finished_, HostOwner(owner));
}

// Hooks for removals, additions, moves and changes. -----------------------------------------------

template <typename Animation>
UIBaseItemAnimationProxy<Animation>::UIBaseItemAnimationProxy(JNIEnv* env, jobject hostAnimation)
    : UIItemAnimationProxy<Animation>(env, hostAnimation),
      host_(ToHandle(this), {"UIBaseItemAnimationProxy", ANIMATION}),
      removeStarting_(FindMethod(env, hostAnimation, "onRemoveStarting", TAKES_COMPONENT_OWNER)),
      removeFinished_(FindMethod(env, hostAnimation, "onRemoveFinished", TAKES_COMPONENT_OWNER)),
      addStarting_(FindMethod(env, hostAnimation, "onAddStarting", TAKES_COMPONENT_OWNER)),
      addFinished_(FindMethod(env, hostAnimation, "onAddFinished", TAKES_COMPONENT_OWNER)),
      moveStarting_(FindMethod(env, hostAnimation, "onMoveStarting", TAKES_COMPONENT_OWNER)),
      moveFinished_(FindMethod(env, hostAnimation, "onMoveFinished", TAKES_COMPONENT_OWNER)),
      changeStarting_(FindMethod(env, hostAnimation, "onChangeStarting", TAKES_OWNER_AND_FLAG)),
      changeFinished_(FindMethod(env, hostAnimation, "onChangeFinished", TAKES_OWNER_AND_FLAG)) {}

template <typename Animation>
void UIBaseItemAnimationProxy<Animation>::OnRemoveStarting(UIComponentOwner& owner) {
    host_.CallHook("OnRemoveStartingProxy", removeStarting_, HostOwner(owner));
}

template <typename Animation>
void UIBaseItemAnimationProxy<Animation>::OnRemoveFinished(UIComponentOwner& owner) {
    host_.CallHook("OnRemoveFinishedProxy", removeFinished_, HostOwner(owner));
}

template <typename Animation>
void UIBaseItemAnimationProxy<Animation>::OnAddStarting(UIComponentOwner& owner) {
    host_.CallHook("OnAddStartingProxy", addStarting_, HostOwner(owner));
}

template <typename Animation>
void UIBaseItemAnimationProxy<Animation>::OnAddFinished(UIComponentOwner& owner) {
    host_.CallHook("OnAddFinishedProxy", addFinished_, HostOwner(owner));
}

template <typename Animation>
void UIBaseItemAnimationProxy<Animation>::OnMoveStarting(UIComponentOwner& owner) {
    host_.CallHook("OnMoveStartingProxy", moveStarting_, HostOwner(owner));
}

template <typename Animation>
void UIBaseItemAnimationProxy<Animation>::OnMoveFinished(UIComponentOwner& owner) {
    host_.CallHook("OnMoveFinishedProxy", moveFinished_, HostOwner(owner));
}

template <typename Animation>
void UIBaseItemAnimationProxy<Animation>::OnChangeStarting(UIComponentOwner& owner, bool oldItem) {
    host_.CallHook("OnChangeStartingProxy", changeStarting_, HostOwner(owner), oldItem);
}

template <typename Animation>
void UIBaseItemAnimationProxy<Animation>::OnChangeFinished(UIComponentOwner& owner, bool oldItem) {
    host_.CallHook("OnChangeFinishedProxy", changeFinished_, HostOwner(owner), oldItem);
}

template class UIItemAnimationProxy<UIItemAnimation>;
template class UIItemAnimationProxy<UIBaseItemAnimation>;
template class UIItemAnimationProxy<UIDefaultItemAnimation>;
template class UIBaseItemAnimationProxy<UIBaseItemAnimation>;
template class UIBaseItemAnimationProxy<UIDefaultItemAnimation>;

// UIItemAnimationProxyImpl. -----------------------------------------------------------------------
//
// This class animates nothing. Its Animate functions report the end at once, and return false: they
// have queued no animation.

bool UIItemAnimationProxyImpl::AnimateDisappearance(UIComponentOwner& owner, Info, Info) {
    ForwardAnimationFinished(owner);
    return false;
}

bool UIItemAnimationProxyImpl::AnimateAppearance(UIComponentOwner& owner, Info, Info) {
    ForwardAnimationFinished(owner);
    return false;
}

bool UIItemAnimationProxyImpl::AnimatePersistence(UIComponentOwner& owner, Info, Info) {
    ForwardAnimationFinished(owner);
    return false;
}

bool UIItemAnimationProxyImpl::AnimateChange(UIComponentOwner& oldOwner, UIComponentOwner& newOwner,
                                             Info, Info) {
    ForwardAnimationFinished(oldOwner);
    if (&newOwner != &oldOwner) {
        ForwardAnimationFinished(newOwner);
    }
    return false;
}

// UIBaseItemAnimationProxyImpl. -------------------------------------------------------------------
//
// This class animates nothing. Its Animate functions report the end at once, and return false: they
// have queued no animation.

bool UIBaseItemAnimationProxyImpl::AnimateRemove(UIComponentOwner& owner) {
    ForwardRemoveFinished(owner);
    return false;
}

bool UIBaseItemAnimationProxyImpl::AnimateAdd(UIComponentOwner& owner) {
    ForwardAddFinished(owner);
    return false;
}

bool UIBaseItemAnimationProxyImpl::AnimateMove(UIComponentOwner& owner, int, int, int, int) {
    ForwardMoveFinished(owner);
    return false;
}

bool UIBaseItemAnimationProxyImpl::AnimateChange(UIComponentOwner& oldOwner,
                                                 UIComponentOwner& newOwner, int, int, int, int) {
    ForwardChangeFinished(oldOwner, /*oldItem=*/true);
    if (&newOwner != &oldOwner) {
        ForwardChangeFinished(newOwner, /*oldItem=*/false);
    }
    return false;
}

}  // namespace KIVO::QOR
