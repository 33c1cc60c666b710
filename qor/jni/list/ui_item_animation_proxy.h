#pragma once

#include <jni.h>

#include "qor/jni/widget/host_proxy.h"
#include "qor/list/animation/ui_default_item_animation.h"

// The engine's sides of the host's ItemAnimation, BaseItemAnimation and DefaultItemAnimation. These
// are the three classes whose names end with Impl. The two templates call the host for them.

namespace KIVO::QOR {

/// An item animation that asks its host object whether it is running, and notifies it when an item
/// has been animated and when all have. Without the host object it counts as not running.
template <typename Animation>
class UIItemAnimationProxy : public Animation {
public:
    UIItemAnimationProxy(JNIEnv* env, jobject hostAnimation);

    bool IsRunning() override;
    void OnAnimationFinished(UIComponentOwner& owner) override;

private:
    const HostProxy host_;
    const jmethodID isRunning_, finished_;
};

/// A UIItemAnimationProxy that also reports the start and the finish of each removal, addition,
/// move and change.
template <typename Animation>
class UIBaseItemAnimationProxy : public UIItemAnimationProxy<Animation> {
public:
    UIBaseItemAnimationProxy(JNIEnv* env, jobject hostAnimation);

    void OnRemoveStarting(UIComponentOwner& owner) override;
    void OnRemoveFinished(UIComponentOwner& owner) override;
    void OnAddStarting(UIComponentOwner& owner) override;
    void OnAddFinished(UIComponentOwner& owner) override;
    void OnMoveStarting(UIComponentOwner& owner) override;
    void OnMoveFinished(UIComponentOwner& owner) override;
    void OnChangeStarting(UIComponentOwner& owner, bool oldItem) override;
    void OnChangeFinished(UIComponentOwner& owner, bool oldItem) override;

private:
    const HostProxy host_;  // like that of the base class, but logs the name of this class
    const jmethodID removeStarting_, removeFinished_, addStarting_, addFinished_;
    const jmethodID moveStarting_, moveFinished_, changeStarting_, changeFinished_;
};

/// The engine's side of an ItemAnimation. It animates nothing. The list does not recycle an owner
/// before its animation is reported as finished, so this class reports that at once.
class UIItemAnimationProxyImpl final : public UIItemAnimationProxy<UIItemAnimation> {
public:
    using UIItemAnimationProxy::UIItemAnimationProxy;

    bool AnimateDisappearance(UIComponentOwner& owner, Info preInfo, Info postInfo) override;
    bool AnimateAppearance(UIComponentOwner& owner, Info preInfo, Info postInfo) override;
    bool AnimatePersistence(UIComponentOwner& owner, Info preInfo, Info postInfo) override;
    bool AnimateChange(UIComponentOwner& oldOwner, UIComponentOwner& newOwner, Info preInfo,
                       Info postInfo) override;

    void RunPendingAnimations() override {}
    void EndAnimation(UIComponentOwner& /*owner*/) override {}
    void EndAnimations() override {}
};

/// The engine's side of a BaseItemAnimation. It animates nothing, and reports each removal,
/// addition, move and change as finished at once.
class UIBaseItemAnimationProxyImpl final : public UIBaseItemAnimationProxy<UIBaseItemAnimation> {
public:
    using UIBaseItemAnimationProxy::UIBaseItemAnimationProxy;

    using UIBaseItemAnimation::AnimateChange;
    bool AnimateRemove(UIComponentOwner& owner) override;
    bool AnimateAdd(UIComponentOwner& owner) override;
    bool AnimateMove(UIComponentOwner& owner, int fromX, int fromY, int toX, int toY) override;
    bool AnimateChange(UIComponentOwner& oldOwner, UIComponentOwner& newOwner, int fromX, int fromY,
                       int toX, int toY) override;

    void RunPendingAnimations() override {}
    void EndAnimation(UIComponentOwner& /*owner*/) override {}
    void EndAnimations() override {}
};

/// The engine's side of a DefaultItemAnimation, which animates as UIDefaultItemAnimation does.
using UIDefaultItemAnimationProxyImpl = UIBaseItemAnimationProxy<UIDefaultItemAnimation>;

}  // namespace KIVO::QOR
