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

/// Plays the changes of a pass in three stages. Removed items fade out; then moved items slide
/// while changed ones cross-fade; then added items fade in. However an item's animation ends, what
/// it has done to alpha and translation is taken back, and it is reported as finished once.
class UIDefaultItemAnimation : public UIBaseItemAnimation {
    QOR_TYPE(UIDefaultItemAnimation, UIBaseItemAnimation)

public:
    /// Ends all items. The finished listener is not told.
    ~UIDefaultItemAnimation() override;

    // Each animation ends what the item was doing, and shows it as it is to look until its stage
    // begins. One that is on its way to a place goes on when it is sent there again.

    using UIBaseItemAnimation::AnimateChange;
    bool AnimateRemove(UIComponentOwner& owner) override;
    bool AnimateAdd(UIComponentOwner& owner) override;
    bool AnimateMove(UIComponentOwner& owner, int fromX, int fromY, int toX, int toY) override;
    bool AnimateChange(UIComponentOwner& oldOwner, UIComponentOwner& newOwner, int fromX, int fromY,
                       int toX, int toY) override;

    /// The starts of all stages are reported from here.
    void RunPendingAnimations() override;
    /// Tells the finished listener when it has ended the last one.
    void EndAnimation(UIComponentOwner& owner) override;
    /// Tells the finished listener when any had been started.
    void EndAnimations() override;
    bool IsRunning() override { return !items_.empty(); }
    /// With payloads, or when it is invalid.
    bool CanReuseUpdatedComponentOwner(UIComponentOwner& owner,
                                       const std::vector<int64_t>& payloads) override;

    /// For the list, whose children it watches from now on. Null for none.
    void SetListComponent(UIListComponent* list);
    /// For the child manager. A child has an animator while it is in the list, and its animation
    /// ends when it leaves.
    void AddComponent(UIComponent& component);
    void RemoveView(UIComponent& component);

private:
    enum class Kind { REMOVE, MOVE, CHANGE, ADD };  // in the order of their starts
    enum class Phase { PENDING, RUNNING, FINISHING };

    /// The animation of one owner. A change makes two.
    struct Item {
        Kind kind;
        SharedDataPointer<UIComponentOwner> owner;
        SharedDataPointer<UIComponent> component;
        bool oldItem = false;
        AnimationEffect::Values from;
        AnimationEffect::Values to;
        Phase phase = Phase::PENDING;
        std::shared_ptr<ViewPropertyAnimator> animator;  // while it runs
        /// To its component, and to items that have scrolled into view behind a moving one, and go
        /// along with it.
        std::list<AnimationEffect> effects;
    };
    using Items = std::vector<std::shared_ptr<Item>>;

    /// Whether it moves or fades in to where its frame is.
    bool IsComingToRest(const UIComponent& component) const;
    /// Ends what the item was doing, and sees to it that its component has an animator.
    void ResetAnimation(UIComponentOwner& owner);
    /// From now on the item is shown as at `from`.
    void Record(Kind kind, UIComponentOwner& owner, const AnimationEffect::Values& from,
                const AnimationEffect::Values& to, bool oldItem = false);
    /// What an item of this animation looks like at the moment.
    AnimationEffect::Values GetEffectValuesOf(const UIComponent& component) const;
    /// Kind after kind, each in the order of recording.
    Items Select(Phase phase, std::initializer_list<Kind> kinds) const;
    int CountPending(Kind kind) const;
    int64_t GetDuration(Kind kind) const;

    void Start(const std::shared_ptr<Item>& item, int64_t delay);
    static void LogStart(const Item& item, int64_t delay);
    void End(const Items& items);
    void Finish(const std::shared_ptr<Item>& item);
    void NotifyStarting(const Item& item);
    void NotifyFinished(const Item& item);

    /// Null when it neither moves nor follows.
    Item* FindMove(const UIComponent& component) const;
    void FollowNeighbour(UIComponent& component);
    /// It is in its place then.
    void StopFollowing(UIComponent& component);

    bool HasAnimator(const UIComponent& component) const;
    /// Makes it when there is none.
    const std::shared_ptr<ViewPropertyAnimator>& GetAnimator(UIComponent& component);

    Items items_;
    /// Whether the finished listener is to be told when the last item finishes.
    bool reportDue_ = false;
    std::unordered_map<const UIComponent*, std::shared_ptr<ViewPropertyAnimator>> animators_;
    std::shared_ptr<UIChildManager> childManager_;
    SharedDataPointer<UIListComponent> list_;
};

}  // namespace KIVO::QOR
