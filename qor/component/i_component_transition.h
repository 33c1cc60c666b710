#pragma once

namespace KIVO::QOR {

class UIComponent;
class UIComponentContainer;

/// What animates the children of a container as they come, go and move. It serves one container at
/// a time, which does not own it; one that ends first takes itself off its container.
class IComponentTransition {
public:
    using HandleType = IComponentTransition;

    enum Type : unsigned {
        APPEARING = 0,
        DISAPPEARING = 1,
        CHANGE_APPEARING = 2,
        CHANGE_DISAPPEARING = 3,
        CHANGING = 4,
    };

    virtual ~IComponentTransition() = default;

    /// Null detaches.
    virtual void AttachToLayout(UIComponentContainer* container) = 0;
    /// Null while it is detached.
    virtual UIComponentContainer* GetAttachedLayout() const = 0;
    virtual bool IsTransitionEnabled(unsigned type) const = 0;

    virtual void SetupAppearingAnimation(UIComponent* child) = 0;
    /// The child has left the list and is still shown, until the transition hands it to the
    /// container's ClearDisappearingComponent.
    virtual void SetupDisappearingAnimation(UIComponent* child) = 0;
    /// Before a layout pass of the container.
    virtual void SetupChangingAnimation() = 0;
    /// After it: starts what was set up.
    virtual void RunTransition() = 0;
    /// Takes what runs to its end, at once.
    virtual void StopTransition() = 0;
    /// Drops what was set up and has not started. The children that were to disappear go at once.
    virtual void AbandonSetup() {}
    /// Called when a finger drags the child, or something in it. A running move of the child ends:
    /// it is shown at its final position from now on.
    virtual void EndAnimationOffset(const UIComponent& /*child*/) {}
};

}  // namespace KIVO::QOR
