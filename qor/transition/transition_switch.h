#pragma once

#include <functional>
#include <list>
#include <memory>
#include <optional>
#include <unordered_set>
#include <vector>

#include "qor/animation/animator_set.h"
#include "qor/component/animation_effect.h"
#include "qor/transition/container_link.h"
#include "qorcoreui_adapter/geometry/vector2.h"

namespace KIVO::QOR {

class Transition;
class ViewPropertyAnimator;

/// Replaces the component tree that a root container shows, and animates the change. The Transition
/// decides how the components move.
///
/// - Movement: how one component moves.
/// - Shared element: two visible components with the same transition symbol, one in each tree. The
///   old one moves to the place of the new one, which is invisible until the end.
/// - Overlay: a container that shows the old tree and the shared elements above the new tree.
///
/// 1. ShowLayout and ShowRoot save the components of the old tree. ShowLayout also puts the new
///    tree into the root. Then the switch waits.
/// 2. After the next layout of the root, OnLaidOut calls Start. That saves the new tree, finds the
///    movements, moves the old tree to the overlay, and plays what Transition::CreateAnimators
///    returns.
/// 3. When the animators have stopped, End removes their effects and the overlay. It gives the old
///    tree back to its root, if ShowRoot was called, and calls the end listeners.
///
/// If a switch already waits for the root, a new one replaces it. Switches that play on the root,
/// an ancestor or a descendant are finished first. Roots, trees and transition may be destroyed at
/// any time.
class TransitionSwitch : public std::enable_shared_from_this<TransitionSwitch> {
public:
    using EndListener = std::shared_ptr<std::function<void()>>;

    /// Converts the coordinates of a component: multiplies them by `zoom` and adds `origin`.
    /// Rotations are ignored.
    struct Transform {
        Vector2<float> origin;
        Vector2<float> zoom{1, 1};
    };

    /// The state of a component when its tree was saved, and the effects on it during the switch.
    struct SavedComponent {
        SharedDataPointer<UIComponent> component;
        int id;
        Vector2<int> position;  // the content position
        Transform toWindow;     // only set for a component with a transition symbol
        Vector2<int> size;
        bool movesWithAncestor;  // the component has no id, but an ancestor has
        std::shared_ptr<AnimationEffect> moveEffect = nullptr;
        std::shared_ptr<AnimationEffect> fadeEffect = nullptr;
    };

    /// How one component moves: from `start` to `end`, which are positions in its parent or, for a
    /// shared element, in the root. Without a start, the component is only in the new tree; without
    /// an end, it is only in the old tree.
    struct Movement {
        SavedComponent* moved;
        std::optional<Vector2<int>> start;
        std::optional<Vector2<int>> end;
        /// The new component of a shared element, whose old one is `moved`. Null for others.
        const SavedComponent* newElement = nullptr;
        // The scales that a shared element gets from its ancestors in the old and in the new tree.
        Vector2<float> startZoom{1, 1};
        Vector2<float> endZoom{1, 1};
    };

    /// Replaces the first child of `root` by `layout`, which is taken from its parent. If `layout`
    /// is a child of the root already, only calls the end listeners: in a message of their own, or
    /// at the end of the switch that is under way.
    static void ShowLayout(UIComponentContainer& root, UIComponentContainer& layout,
                           Transition* transition);
    /// Shows the first child of `oldRoot` over `newRoot` during the switch; then the child returns.
    /// The caller has to show the new root and to request its layout.
    static void ShowRoot(UIComponentContainer& oldRoot, UIComponentContainer& newRoot,
                         Transition* transition);

    /// Call ShowLayout or ShowRoot instead. The constructor is public for std::make_shared.
    TransitionSwitch(UIComponentContainer& root, Transition* transition);

    // For the transition. -------------------------------------------------------------------------

    // The two trees list the saved components, parents before their children.

    std::vector<SavedComponent>& GetOldTree() { return oldComponents_; }
    std::vector<SavedComponent>& GetNewTree() { return newComponents_; }
    /// Returns a movement for each shared element, and at most one for each id. A component without
    /// an id has none if an ancestor has an id: it moves with that ancestor.
    const std::vector<Movement>& GetMovements() const { return movements_; }
    /// Returns how far from the root's origin components enter and leave: the size of the root, but
    /// at least SLIDE_OFFSET.
    Vector2<int> GetDistance() const;

    /// Creates an animator for the component. The switch owns it.
    ViewPropertyAnimator& AddAnimator(const SavedComponent& saved);
    /// Creates a set that plays one round after another, and the animators of a round together.
    AnimatorSet& AddSet(const std::vector<std::vector<Animator*>>& rounds);
    /// Creates a set that plays all animators of one transition together. Each member of a
    /// TransitionGroup has a set of its own. `endListener` is called when the set stops while other
    /// sets still play, or else at the end of the switch.
    AnimatorSet& AddSet(const std::vector<Animator*>& animators, const EndListener& endListener);

private:
    enum class State { WAITING, PLAYING, OVER };

    /// Returns the switch that waits for a layout of the root, or null.
    static std::shared_ptr<TransitionSwitch> FindWaiting(const UIComponentContainer& root);
    /// Returns whether a switch with this transition waits or plays on the root.
    static bool IsUnderWay(const UIComponentContainer& root, const Transition& transition);
    /// Called when the root shows the layout already. Calls the end listeners in a message of their
    /// own. Does nothing if a switch with this transition is under way, which will call them, or if
    /// one of these listeners has led to this call: it would be called forever.
    static void ReportEndWithoutSwitch(UIComponentContainer& root, Transition* transition);
    /// Finishes the switches that play on this component, an ancestor or a descendant.
    static void FinishOverlappingSwitches(const UIComponent& component);
    /// Ends the animators and the switch at once.
    void Finish();
    /// Ends the layout animations in the tree, so that its final positions can be saved.
    static void FinishLayoutAnimations(UIComponent& tree);

    /// Appends the descendants of the container to `tree`, except for those that
    /// Transition::PrecludeElement keeps out of the transition. In the old tree, also leaves out
    /// those that have not been laid out in the window.
    void Save(UIComponentContainer& container, std::vector<SavedComponent>& tree,
              bool ancestorHasId = false) const;
    void SaveOldTree(UIComponentContainer& root);
    /// Replaces the switch `waiting`, whose new tree nobody has seen yet. Takes over its old tree,
    /// unless that is `newTree` and so returns to the root.
    void Replace(TransitionSwitch& waiting, const UIComponent& newTree);
    void WaitForLayout();
    /// Called at the end of each layout of the root.
    void OnLaidOut();
    void Start(UIComponentContainer& root, const Transition& transition);

    /// Adds the movements of the shared elements. Returns these, with both components of each.
    std::vector<const SavedComponent*> MatchSharedElements();
    /// Returns the old component with the same transition symbol, or null. Both have to be visible.
    SavedComponent* FindOldSharedComponent(const SavedComponent& saved);
    /// Returns the components that remain in the root at the same position, such as a bar of tabs
    /// beside the trees.
    std::unordered_set<const UIComponent*> FindStayingComponents() const;
    /// Adds the movements of the other components, at most one for each id: the last component with
    /// the id in the new tree moves or, if there is none, the last one in the old tree. A component
    /// of the new tree starts where the old tree had its first, not its last component with that
    /// id: callers may rely on it.
    void MatchById(const Transition& transition, const std::vector<const SavedComponent*>& shared);
    void MoveOldTreeToOverlay(UIComponentContainer& root);
    /// Moves the old tree out of sight if other components move, but not the old tree itself: it
    /// would cover the new tree. In a fade nothing moves, and the old tree stays in view.
    void MoveOldTreeAside();
    /// Lays out the overlay over the whole content of the root, and puts its layers above those of
    /// the new tree.
    void LayOutOverlay();
    void LiftSharedElements();
    /// Shows the old component above both trees, and hides the new one. The old one remains a child
    /// of its parent; only its layers move.
    void Lift(const Movement& movement);
    void MoveLayersToOverlay(const UIComponent* lifted);
    void MoveLayersBack(UIComponent& lifted) const;

    /// Called when all animators of one transition have stopped.
    void OnTransitionStopped(const EndListener& endListener);
    /// Calls the listener, unless the switch has called it already.
    void CallEndListener(const EndListener& endListener);
    /// Called when all animators of the switch have stopped. Calls End.
    void OnStopped();
    void End();
    void LogMissingComponents() const;
    void RemoveEffects();
    void RemoveOverlay();

    State state_ = State::WAITING;
    ContainerLink root_;
    SharedDataPointer<Transition> transition_;
    /// Keeps the switch alive while it plays. While it waits, the root's callback does.
    std::shared_ptr<TransitionSwitch> self_;

    SharedDataPointer<UIComponent> oldTree_;
    ContainerLink oldRoot_;  // gets the old tree back at the end; null without ShowRoot
    std::unique_ptr<UIComponentContainer> overlay_;
    /// The old components of shared elements. Their layers are in the overlay.
    std::vector<SharedDataPointer<UIComponent>> lifted_;
    /// The effects that hide the new components of shared elements, and the one that moves the old
    /// tree aside if it would cover the new one.
    std::list<AnimationEffect> effects_;

    std::vector<SavedComponent> oldComponents_;
    std::vector<SavedComponent> newComponents_;
    std::vector<Movement> movements_;

    std::vector<std::unique_ptr<ViewPropertyAnimator>> animators_;
    std::vector<std::unique_ptr<AnimatorSet>> sets_;
    AnimatorSet allAnimators_;
    /// Set if the animator that stopped last did so because its target was removed. During a
    /// removal the trees must not change, so End and the end listeners run in a later message.
    bool stoppedByRemoval_ = false;
    std::vector<EndListener> endListeners_;  // those that have not been called yet
};

}  // namespace KIVO::QOR
