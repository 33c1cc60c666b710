#pragma once

namespace KIVO::QOR {

class UIComponent;
class UIComponentContainer;

/// Animates the children of a container when they are added, removed or moved. It is attached to
/// one container at a time. The container does not own it: when a transition is destroyed, it
/// detaches itself.
///
/// The container calls SetupAppearingAnimation for each child that it adds, and
/// SetupDisappearingAnimation for each that it removes. It calls SetupChangingAnimation before a
/// layout and RunTransition after it.
class IComponentTransition {
public:
    using HandleType = IComponentTransition;  // the host's handles point to this base class

    enum Type : unsigned {
        APPEARING = 0,
        DISAPPEARING = 1,
        // Three types for moves. If any of them is enabled, all moves are animated.
        CHANGE_APPEARING = 2,
        CHANGE_DISAPPEARING = 3,
        CHANGING = 4,
    };

    virtual ~IComponentTransition() = default;

    /// Attaches the transition to a container. Null detaches it.
    virtual void AttachToLayout(UIComponentContainer* container) = 0;
    /// Returns null while the transition is detached.
    virtual UIComponentContainer* GetAttachedLayout() const = 0;
    virtual bool IsTransitionEnabled(unsigned type) const = 0;

    virtual void SetupAppearingAnimation(UIComponent* child) = 0;
    /// Called when the child is no longer in the container's list of children. It remains visible
    /// until the transition passes it to the container's ClearDisappearingComponent.
    virtual void SetupDisappearingAnimation(UIComponent* child) = 0;
    /// Called before a layout. Animates the moves of the children in that layout.
    virtual void SetupChangingAnimation() = 0;
    /// Called after a layout. Starts the animations that were set up.
    virtual void RunTransition() = 0;
    /// Ends the running animations at once. The children jump to their final state.
    virtual void StopTransition() = 0;
    /// Drops the animations that were set up, but have not started. Children that were removed
    /// disappear at once.
    virtual void AbandonSetup() {}
    /// Called when a finger drags the child, or something in it. A running move of the child ends:
    /// it is shown at its final position from now on.
    virtual void EndAnimationOffset(const UIComponent& /*child*/) {}
};

}  // namespace KIVO::QOR
