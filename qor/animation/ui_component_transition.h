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
/// removed, and move to where a layout pass puts them. All that was set up before a pass plays as
/// one run after it. The new run takes the last one to its end; a pass that moves nothing leaves
/// that alone.
///
/// A move only changes how the child is drawn. If layouts or translations move the child meanwhile,
/// it arrives at the position that they give it.
class UIComponentTransition : public IComponentTransition {
public:
    UIComponentTransition();
    /// Ends the run, and takes itself off its container.
    ~UIComponentTransition() override;

    const SelfReference<UIComponentTransition>& GetSelfReference() const { return self_; }

    // Settings, by Type. A number that is no type is logged. --------------------------------------

    /// All but CHANGING are on at first. Moves are animated while any of the three changing types
    /// is on.
    void EnableTransition(unsigned type);
    void DisableTransition(unsigned type);
    bool IsTransitionEnabled(unsigned type) const override;
    /// Milliseconds, 300 at first. The three changing types share one duration; two of them set
    /// that of appearing or disappearing as well.
    void SetDuration(unsigned type, unsigned duration);

    /// A model whose copies replace the built-in animation of APPEARING, DISAPPEARING or CHANGING;
    /// under any other number it is only kept. Not owned: null, and its end, take it away.
    void SetViewPropertyAnimator(unsigned type, ViewPropertyAnimator* animator);
    ViewPropertyAnimator* GetViewPropertyAnimator(unsigned type) const;

    /// Called once, at the end of the next run. While there is one, children that have disappeared
    /// stay so, and are left for it to hand to the container's ClearDisappearingComponent.
    void SetEndAnimationCallback(std::function<void()> callback);
    /// Despite its name, the callback runs once, at the end of the next run, after the end
    /// animation callback.
    void SetOnChangedCallback(std::function<void()> callback);

    // For the container. --------------------------------------------------------------------------

    void AttachToLayout(UIComponentContainer* container) override;
    UIComponentContainer* GetAttachedLayout() const override;

    /// Each replaces what was set up for the child since the last run. One that is removed before
    /// it began to appear goes at once.
    void SetupAppearingAnimation(UIComponent* child) override;
    void SetupDisappearingAnimation(UIComponent* child) override;
    void SetupChangingAnimation() override;
    /// A run with nothing to animate ends inside the call.
    void RunTransition() override;
    void StopTransition() override;
    /// For a child that the layout pass has brought into view: it moves in by the same distance as
    /// `neighbour`.
    void AnimateMoveWith(UIComponent* child, const UIComponent* neighbour);
    void AbandonSetup() override;
    void EndAnimationOffset(const UIComponent& child) override;

    bool IsRunning() const { return animatorSet_.IsRunning(); }
    /// Drops what was set up, and the animators of the runs that are over.
    void Clear();

private:
    static constexpr unsigned TYPE_COUNT = 5;
    static constexpr unsigned DEFAULT_DURATION = 300;

    /// The animation of one child.
    struct Change : ViewPropertyAnimator {
        /// A child whose change never starts is left as the layout has made it.
        void Start() override;
        void ShowStart(UIComponent& child);
        void OnUpdate(UIComponent& child, float value) override;
        /// Once it has stopped, for the callbacks of the run may put the child to use again.
        void Restore();
        /// Removes the child from `removedFrom` for good, and resets that. Does nothing if it is
        /// null.
        void CompleteRemoval();

        Type type = CHANGING;
        AnimationEffect::Values from;  // shown on top of what a model does
        AnimationEffect::Values to;
        std::optional<AnimationEffect> effect;       // while it plays
        SharedDataPointer<UIComponent> removedFrom;  // until CompleteRemoval
        bool started = false;
    };
    using Changes = std::list<Change>;

    struct OldPosition {
        SharedDataPointer<UIComponent> child;
        Vector2<int> position;  // without the animation offset
    };

    /// Logs when it is none.
    static bool IsType(unsigned type, const char* call);
    bool AnimatesMoves() const;
    bool CanAnimateMove(const UIComponent& child) const;
    /// Returns the distance from the child's old position to the one that the pass has given it;
    /// zero if the move is not to be animated.
    Vector2<int> GetMoveDistance(const OldPosition& old) const;
    /// Whether the child has gone into another container, or is disappearing from one.
    bool IsInOtherContainer(const UIComponent& child) const;

    /// A new change of the next run, with the settings of the type's custom animator if it has one.
    Change& Prepare(Type type, UIComponent& child);
    /// Forgets that the child was to appear or disappear. True when it was to appear.
    bool Unprepare(const UIComponent& child);
    void SetupAppearing(UIComponent& child);
    void SetupDisappearing(UIComponent& child);
    void SetupChanging(UIComponent& child, const Vector2<int>& offset);
    /// Empties all that was set up, and returns its changes.
    Changes TakePrepared();

    void OnDisappeared(Change& change, const UIComponent* child);
    void OnRunStopped();
    /// Restores the children of the last run and drops its animators, unless the next run is
    /// playing already.
    void ReleaseLastRun();
    /// Leaves no removal half done.
    static void Discard(Changes changes);

    std::bitset<TYPE_COUNT> enabledTypes_{0b01111};
    unsigned appearingDuration_ = DEFAULT_DURATION;
    unsigned disappearingDuration_ = DEFAULT_DURATION;
    unsigned changingDuration_ = DEFAULT_DURATION;
    std::map<unsigned, SharedDataPointer<Animator>> customAnimators_;
    std::function<void()> endAnimationCallback_;
    std::function<void()> onChangedCallback_;
    SharedDataPointer<UIComponent> container_;

    // Set up for the next run. Children are filed under their unique ids.
    Changes prepared_;
    std::unordered_map<uint64_t, Changes::iterator> comingAndGoing_;
    std::map<uint64_t, OldPosition> oldPositions_;
    unsigned changingDelay_ = 0;

    Changes running_;
    AnimatorSet animatorSet_;
    SelfReference<UIComponentTransition> self_{this};
};

}  // namespace KIVO::QOR
