#pragma once

#include "qor/list/animation/ui_item_animation.h"

namespace KIVO::QOR {

/// Turns the calls of the list into four kinds of animations: items are removed, added, moved or
/// changed. A subclass plays these, and calls a Forward function at the start and at the end of
/// each.
class UIBaseItemAnimation : public UIItemAnimation {
    QOR_TYPE(UIBaseItemAnimation, UIItemAnimation)

public:
    /// Calls AnimateRemove. For an item that still exists and has only been pushed out of view,
    /// places its component at the new position and calls AnimateMove instead.
    bool AnimateDisappearance(UIComponentOwner& owner, Info preInfo, Info postInfo) override;
    /// Calls AnimateAdd, or AnimateMove if the item comes from another position.
    bool AnimateAppearance(UIComponentOwner& owner, Info preInfo, Info postInfo) override;
    /// Calls AnimateMove. If the item stays where it is, only calls ForwardMoveFinished.
    bool AnimatePersistence(UIComponentOwner& owner, Info preInfo, Info postInfo) override;
    /// Calls the AnimateChange that takes coordinates.
    bool AnimateChange(UIComponentOwner& oldOwner, UIComponentOwner& newOwner, Info preInfo,
                       Info postInfo) override;

    /// Returns true if the owner is invalid or change animations are off.
    bool CanReuseUpdatedComponentOwnerImpl(UIComponentOwner& owner) override;
    bool GetSupportsChangeAnimations() const { return supportsChangeAnimations_; }
    void SetSupportsChangeAnimations(bool supports) { supportsChangeAnimations_ = supports; }

    // The animations. -----------------------------------------------------------------------------

    // Each function queues an animation, and returns whether it has. The coordinates are those of
    // the item's top left corner in the list.

    virtual bool AnimateRemove(UIComponentOwner& owner) = 0;
    virtual bool AnimateAdd(UIComponentOwner& owner) = 0;
    virtual bool AnimateMove(UIComponentOwner& owner, int fromX, int fromY, int toX, int toY) = 0;
    virtual bool AnimateChange(UIComponentOwner& oldOwner, UIComponentOwner& newOwner, int fromX,
                               int fromY, int toX, int toY) = 0;

    // The start and the end of an animation. ------------------------------------------------------

    // Each Forward function calls its hook, such as OnRemoveFinished, and then
    // ForwardAnimationFinished or ForwardAnimationStarted. `oldItem` is true for the owner that a
    // change replaces.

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
