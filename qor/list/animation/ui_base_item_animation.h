#pragma once

#include "qor/list/animation/ui_item_animation.h"

namespace KIVO::QOR {

/// An item animation that knows four things: items are removed, added, moved and changed. A
/// subclass animates these, and reports the start and the finish of each.
class UIBaseItemAnimation : public UIItemAnimation {
    QOR_TYPE(UIBaseItemAnimation, UIItemAnimation)

public:
    /// A removal; but an item that was only pushed out of sight is put there, and moved.
    bool AnimateDisappearance(UIComponentOwner& owner, Info preInfo, Info postInfo) override;
    /// An addition; but an item that comes from another place is moved.
    bool AnimateAppearance(UIComponentOwner& owner, Info preInfo, Info postInfo) override;
    /// A move, which is finished at once for an item that stays where it is.
    bool AnimatePersistence(UIComponentOwner& owner, Info preInfo, Info postInfo) override;
    bool AnimateChange(UIComponentOwner& oldOwner, UIComponentOwner& newOwner, Info preInfo,
                       Info postInfo) override;

    /// With change animations only an invalid owner is reused.
    bool CanReuseUpdatedComponentOwnerImpl(UIComponentOwner& owner) override;
    bool GetSupportsChangeAnimations() const { return supportsChangeAnimations_; }
    void SetSupportsChangeAnimations(bool supports) { supportsChangeAnimations_ = supports; }

    // True when something was queued. The places are top left corners in the list.

    virtual bool AnimateRemove(UIComponentOwner& owner) = 0;
    virtual bool AnimateAdd(UIComponentOwner& owner) = 0;
    virtual bool AnimateMove(UIComponentOwner& owner, int fromX, int fromY, int toX, int toY) = 0;
    virtual bool AnimateChange(UIComponentOwner& oldOwner, UIComponentOwner& newOwner, int fromX,
                               int fromY, int toX, int toY) = 0;

    // Each calls its hook, then ForwardAnimationFinished or ForwardAnimationStarted. `oldItem`
    // tells the two owners of a change apart.

    virtual void ForwardRemoveFinished(UIComponentOwner& owner);
    virtual void ForwardMoveFinished(UIComponentOwner& owner);
    virtual void ForwardAddFinished(UIComponentOwner& owner);
    virtual void ForwardChangeFinished(UIComponentOwner& owner, bool oldItem);
    virtual void ForwardRemoveStarting(UIComponentOwner& owner);
    virtual void ForwardMoveStarting(UIComponentOwner& owner);
    virtual void ForwardAddStarting(UIComponentOwner& owner);
    virtual void ForwardChangeStarting(UIComponentOwner& owner, bool oldItem);

    virtual void OnRemoveStarting(UIComponentOwner& /*owner*/) {}
    virtual void OnRemoveFinished(UIComponentOwner& /*owner*/) {}
    virtual void OnAddStarting(UIComponentOwner& /*owner*/) {}
    virtual void OnAddFinished(UIComponentOwner& /*owner*/) {}
    virtual void OnMoveStarting(UIComponentOwner& /*owner*/) {}
    virtual void OnMoveFinished(UIComponentOwner& /*owner*/) {}
    virtual void OnChangeStarting(UIComponentOwner& /*owner*/, bool /*oldItem*/) {}
    virtual void OnChangeFinished(UIComponentOwner& /*owner*/, bool /*oldItem*/) {}

private:
    bool supportsChangeAnimations_ = true;
};

}  // namespace KIVO::QOR
