#pragma once

#include <cstdint>
#include <initializer_list>
#include <list>
#include <memory>
#include <unordered_map>
#include <vector>

#include "qor/component/animation_effect.h"
#include "qor/list/animation/ui_base_item_animation.h"

namespace KIVO::QOR {

class UIChildManager;
class UIComponent;
class UIListComponent;
class ViewPropertyAnimator;

/// Animates the changes of a layout pass in three stages: removed items fade out; then moved items
/// slide while changed ones cross-fade; then added items fade in.
///
/// The Animate functions queue an `Item`, and give its component the look with which the animation
/// begins. RunPendingAnimations starts an animator for each, with the delay of its stage. When the
/// animator stops for any reason, Finish removes the effects from the component and reports the
/// end.
class UIDefaultItemAnimation : public UIBaseItemAnimation {
    QOR_TYPE(UIDefaultItemAnimation, UIBaseItemAnimation)

public:
    /// Ends all animations, without calling the finished listener.
    ~UIDefaultItemAnimation() override;

    // Each Animate function ends the present animation of the item, and queues another. This starts
    // from what is seen now, except that an added item is invisible first. If the position stays
    // the same, AnimateMove lets the present animation go on.

    using UIBaseItemAnimation::AnimateChange;
    bool AnimateRemove(UIComponentOwner& owner) override;
    bool AnimateAdd(UIComponentOwner& owner) override;
    bool AnimateMove(UIComponentOwner& owner, int fromX, int fromY, int toX, int toY) override;
    bool AnimateChange(UIComponentOwner& oldOwner, UIComponentOwner& newOwner, int fromX, int fromY,
                       int toX, int toY) override;

    /// Starts the queued animations. The hooks for the start are called during this call, also for
    /// the items whose stage begins later.
    void RunPendingAnimations() override;
    /// Ends the animation of the owner. Calls the finished listener if it was the last one.
    void EndAnimation(UIComponentOwner& owner) override;
    /// Ends all animations. Calls the finished listener if one was running, not if all were only
    /// queued.
    void EndAnimations() override;
    bool IsRunning() override { return !items_.empty(); }
    /// Returns true if the change has payloads or the owner is invalid.
    bool CanReuseUpdatedComponentOwner(UIComponentOwner& owner,
                                       const std::vector<int64_t>& payloads) override;

    /// Called by the list that uses this animation, and with null when the list stops using it.
    void SetListComponent(UIListComponent* list);
    /// Called before a component becomes a child of the list. Creates its animator.
    void AddComponent(UIComponent& component);
    /// Called before a child is removed from the list. Ends its animation.
    void RemoveView(UIComponent& component);

private:
    enum class Kind { REMOVE, MOVE, CHANGE, ADD };     // in the order in which they are started
    enum class Phase { PENDING, RUNNING, FINISHING };  // FINISHING while the end is reported

    /// The animation of one owner. A change has two: one for the old owner and one for the new one.
    struct Item {
        Kind kind;
        SharedDataPointer<UIComponentOwner> owner;
        SharedDataPointer<UIComponent> component;
        bool oldItem = false;          // set for the old owner of a change
        AnimationEffect::Values from;  // the effect on the component at the start
        AnimationEffect::Values to;    // the effect on the component at the end
        Phase phase = Phase::PENDING;
        std::shared_ptr<ViewPropertyAnimator> animator;  // null unless RUNNING
        /// The effects on its own component and on its *followers*: items that have scrolled into
        /// view beside a moving item, and move along with it.
        std::list<AnimationEffect> effects;
    };
    using Items = std::vector<std::shared_ptr<Item>>;

    /// Returns whether a present animation will leave the component visible at its own position.
    bool IsComingToRest(const UIComponent& component) const;
    /// Ends the present animation of the item, and returns the effect that it had on the component.
    /// Creates the animator of the component if there is none.
    AnimationEffect::Values ResetAnimation(UIComponentOwner& owner);
    /// Queues an animation, and shows the component with the effect `from`.
    void Record(Kind kind, UIComponentOwner& owner, const AnimationEffect::Values& from,
                const AnimationEffect::Values& to, bool oldItem = false);
    /// Returns the present effect of an animation on the component.
    AnimationEffect::Values GetEffectValuesOf(const UIComponent& component) const;
    /// Returns the items in this phase, in the order of `kinds`. Items of the same kind are in the
    /// order in which they were queued.
    Items Select(Phase phase, std::initializer_list<Kind> kinds) const;
    int CountPending(Kind kind) const;
    int64_t GetDuration(Kind kind) const;

    void Start(const std::shared_ptr<Item>& item, int64_t delay);
    static void LogStart(const Item& item, int64_t delay);
    /// Ends these animations at once. Cancels the animators of the running ones, which then call
    /// Finish.
    void End(const Items& items);
    void Finish(const std::shared_ptr<Item>& item);
    void NotifyStarting(const Item& item);
    void NotifyFinished(const Item& item);

    /// Returns the animation that moves the component, as its own or as a follower, or null.
    Item* FindMove(const UIComponent& component) const;
    /// Makes the component a follower if an item beside it moves.
    void FollowNeighbour(UIComponent& component);
    /// Removes the component from the followers, if it is one, and shows it at its own position.
    void StopFollowing(UIComponent& component);

    bool HasAnimator(const UIComponent& component) const;
    /// Returns the animator of the component, and creates it if there is none.
    const std::shared_ptr<ViewPropertyAnimator>& GetOrCreateAnimator(UIComponent& component);

    Items items_;
    /// Set if the finished listener has to be called when the last item finishes.
    bool finishedListenerDue_ = false;
    std::unordered_map<const UIComponent*, std::shared_ptr<ViewPropertyAnimator>> animators_;
    std::shared_ptr<UIChildManager> childManager_;
    SharedDataPointer<UIListComponent> list_;
};

}  // namespace KIVO::QOR
