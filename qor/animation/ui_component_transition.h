#pragma once

#include <bitset>
#include <cstdint>
#include <functional>
#include <list>
#include <map>
#include <optional>
#include <unordered_map>

#include "base/shared_data_pointer.h"
#include "qor/animation/animator_set.h"
#include "qor/animation/view_property_animator.h"
#include "qor/component/animation_effect.h"
#include "qor/component/i_component_transition.h"
#include "qorcoreui_adapter/geometry/vector2.h"

namespace KIVO::QOR {

/// Animates the children of a container: they grow when they are added, shrink when they are
/// removed, and move to the positions that a layout gives them.
///
/// The container calls SetupAppearingAnimation or SetupDisappearingAnimation for each child that it
/// adds or removes. Before a layout it calls SetupChangingAnimation, which saves the positions of
/// the children, and after it RunTransition, which plays all that was set up as one run. A new run
/// ends the one before, whose children jump to their final state. But if a layout moves no child,
/// and nothing else was set up, the present run goes on.
///
/// A move only changes how the child is drawn. If layouts or translations move the child meanwhile,
/// it arrives at the position that they give it.
class UIComponentTransition : public IComponentTransition {
public:
    UIComponentTransition();
    /// Ends the run, and detaches from the container.
    ~UIComponentTransition() override;

    const SelfReference<UIComponentTransition>& GetSelfReference() const { return self_; }

    // Settings. -----------------------------------------------------------------------------------

    // `type` is one of Type. Other numbers are logged as errors, except where noted.

    /// At first, all types but CHANGING are enabled. Moves are animated if any of CHANGE_APPEARING,
    /// CHANGE_DISAPPEARING and CHANGING is enabled.
    void EnableTransition(unsigned type);
    void DisableTransition(unsigned type);
    bool IsTransitionEnabled(unsigned type) const override;
    /// Sets a duration in milliseconds; the default is 300. CHANGE_APPEARING, CHANGE_DISAPPEARING
    /// and CHANGING all set the duration of moves. CHANGE_APPEARING also sets that of APPEARING,
    /// and CHANGE_DISAPPEARING that of DISAPPEARING.
    void SetDuration(unsigned type, unsigned duration);

    /// Sets a custom animator for APPEARING, DISAPPEARING or CHANGING. Each child gets a copy of
    /// it, in place of the built-in animation. For any other number the animator is stored, but not
    /// used. Does not own it: null removes the animator, and so does its destruction.
    void SetViewPropertyAnimator(unsigned type, ViewPropertyAnimator* animator);
    ViewPropertyAnimator* GetViewPropertyAnimator(unsigned type) const;

    /// The callback runs once, at the end of the next run. If there is one, children that have
    /// disappeared remain in the scene: the callback has to pass them to the container's
    /// ClearDisappearingComponent.
    void SetEndAnimationCallback(std::function<void()> callback);
    /// Despite its name, the callback runs once, at the end of the next run, after the end
    /// animation callback.
    void SetOnChangedCallback(std::function<void()> callback);

    // For the container. --------------------------------------------------------------------------

    void AttachToLayout(UIComponentContainer* container) override;
    UIComponentContainer* GetAttachedLayout() const override;

    /// Replaces a disappearing animation that was set up for the child and has not begun.
    void SetupAppearingAnimation(UIComponent* child) override;
    /// If the child was set up to appear and has not begun to, removes it without an animation.
    void SetupDisappearingAnimation(UIComponent* child) override;
    void SetupChangingAnimation() override;
    /// If there is nothing to animate, the new run ends during this call.
    void RunTransition() override;
    void StopTransition() override;
    /// Lets `child` move by the same distance as `neighbour`. Lists call this before RunTransition
    /// for an item that the layout has brought into view, and that has no old position.
    void AnimateMoveWith(UIComponent* child, const UIComponent* neighbour);
    void AbandonSetup() override;
    void EndAnimationOffset(const UIComponent& child) override;

    bool IsRunning() const { return animatorSet_.IsRunning(); }
    /// Drops all that was set up, and the animators of the last run if it is over.
    void Clear();

private:
    static constexpr unsigned TYPE_COUNT = 5;
    static constexpr unsigned DEFAULT_DURATION = 300;

    /// The animation of one child.
    struct Change : ViewPropertyAnimator {
        /// Does not change the child if it is not in a scene, where the animator refuses to start.
        void Start() override;
        /// Shows the child as it looks at the start.
        void ShowStart(UIComponent& child);
        void OnUpdate(UIComponent& child, float value) override;
        /// Removes the effect from the child. If the child has disappeared, also undoes what a
        /// custom animator has changed. Does nothing while the animator plays. Has to come before
        /// the callbacks of the run, which may use the child again.
        void Restore();
        /// Ends the removal of the child from `removedFrom`, which is null afterwards. Does nothing
        /// if it is null already.
        void CompleteRemoval();

        Type type = CHANGING;
        // The effect at the start and at the end. It adds to what a custom animator does.
        AnimationEffect::Values from;
        AnimationEffect::Values to;
        std::optional<AnimationEffect> effect;       // set while the change plays
        SharedDataPointer<UIComponent> removedFrom;  // set until the removal is complete
        bool started = false;
    };
    using Changes = std::list<Change>;

    struct OldPosition {
        SharedDataPointer<UIComponent> child;
        Vector2<int> position;  // without the animation offset
    };

    /// Returns whether `type` is one of Type. If not, logs an error that names the call.
    static bool RequireType(unsigned type, const char* call);
    bool AnimatesMoves() const;
    /// Returns whether the child takes part in layouts, and is not set up to appear or disappear.
    bool CanAnimateMove(const UIComponent& child) const;
    /// Returns the distance from the child's old position to the one that the layout has given it;
    /// zero if the move is not to be animated.
    Vector2<int> GetMoveDistance(const OldPosition& old) const;
    /// Returns whether the child has moved to another container, or is disappearing from another.
    bool IsInOtherContainer(const UIComponent& child) const;

    // These functions fill or empty the members that are set up for the next run.

    /// Adds a change with the settings of the custom animator, if there is one.
    Change& AddPrepared(Type type, UIComponent& child);
    /// Drops the appearing or disappearing animation that was set up for the child. Returns true if
    /// the child was to appear.
    bool DropPrepared(const UIComponent& child);
    void SetupAppearing(UIComponent& child);
    void SetupDisappearing(UIComponent& child);
    void SetupChanging(UIComponent& child, const Vector2<int>& distance);
    /// Returns the changes that were set up, and clears all that belongs to them.
    Changes TakePrepared();

    /// Begins a run in which all these changes play together.
    void Play(Changes changes);
    /// Called when the animation of a removed child has stopped.
    void OnDisappeared(Change& change, const UIComponent* child);
    void OnRunStopped();
    /// Restores the children of the last run and drops its animators, unless the next run is
    /// playing already.
    void ReleaseLastRun();
    /// Destroys the changes. If the animation of a removed child has never started, completes its
    /// removal.
    static void Discard(Changes changes);

    std::bitset<TYPE_COUNT> enabledTypes_{0b01111};
    unsigned appearingDuration_ = DEFAULT_DURATION;
    unsigned disappearingDuration_ = DEFAULT_DURATION;
    unsigned changingDuration_ = DEFAULT_DURATION;
    std::map<unsigned, SharedDataPointer<Animator>> customAnimators_;
    std::function<void()> endAnimationCallback_;
    std::function<void()> onChangedCallback_;
    SharedDataPointer<UIComponent> container_;

    // Set up for the next run. The keys are the unique ids of the children.
    Changes prepared_;
    std::unordered_map<uint64_t, Changes::iterator> addedOrRemoved_;
    std::map<uint64_t, OldPosition> oldPositions_;  // before the layout
    unsigned changingDelay_ = 0;                    // until the moves begin, in ms

    Changes running_;
    AnimatorSet animatorSet_;
    SelfReference<UIComponentTransition> self_{this};
};

}  // namespace KIVO::QOR
