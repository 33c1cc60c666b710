#pragma once

#include <functional>
#include <list>
#include <memory>
#include <optional>
#include <vector>

#include "qor/animation/animator_set.h"
#include "qor/component/animation_effect.h"
#include "qor/transition/container_link.h"
#include "qorcoreui_adapter/geometry/vector2.h"

namespace KIVO::QOR {

class Transition;
class ViewPropertyAnimator;

/// One switch of a root from an old component tree to a new one. It holds the trees, what was saved
/// of their components, and the animators. The transition only tells how each component goes.
///
/// A switch waits for the next layout of the new tree. Then the old tree is laid over it, and the
/// animators play. At the end every component is where its own tree has it, and the old tree goes.
///
/// A root has one switch at a time: one that begins takes the place of one that waits, and first
/// finishes those that play on its components. Root, trees and transition may end at any moment.
class TransitionSwitch : public std::enable_shared_from_this<TransitionSwitch> {
public:
    using EndListener = std::shared_ptr<std::function<void()>>;

    /// How the window shows what lies in a component: its corner, and how large. Turns are left
    /// out.
    struct View {
        Vector2<float> origin;
        Vector2<float> zoom{1, 1};
    };

    /// A component as one of the two trees has it, and the effects on it until the end.
    struct SavedComponent {
        SharedDataPointer<UIComponent> component;
        int id;
        Vector2<int> position;  // of the content
        View view;              // only for one with a symbol
        Vector2<int> size;
        bool movesWithAncestor;  // has no id, and lies in one that has
        std::shared_ptr<AnimationEffect> move = nullptr;
        std::shared_ptr<AnimationEffect> fade = nullptr;
    };

    /// From where to where a component moves, in content positions. One without a start is only in
    /// the new tree, one without an end only in the old tree.
    struct Passage {
        SavedComponent* saved;
        std::optional<Vector2<int>> start;
        std::optional<Vector2<int>> end;
        /// For a shared element: its new component. `saved` is the old one.
        const SavedComponent* twin = nullptr;
        Vector2<float> startZoom{1, 1};  // of the pages that it travels between
        Vector2<float> endZoom{1, 1};
    };

    /// The layout takes the place of the root's first child, from wherever it is. If it is shown
    /// there already, the end listeners are called in a message of their own, or at the end of the
    /// switch that shows it.
    static void ShowLayout(UIComponentContainer& root, UIComponentContainer& layout,
                           Transition* transition);
    /// The first child of the old root is the old tree, and returns there. The caller sees to it
    /// that the new root is shown and laid out.
    static void ShowRoot(UIComponentContainer& oldRoot, UIComponentContainer& newRoot,
                         Transition* transition);

    /// Call ShowLayout or ShowRoot instead. The constructor is public for std::make_shared.
    TransitionSwitch(UIComponentContainer& root, Transition* transition);

    // For the transition. -------------------------------------------------------------------------

    /// All components that were saved, parents before their children.
    std::vector<SavedComponent>& GetOldTree() { return old_; }
    std::vector<SavedComponent>& GetNewTree() { return new_; }
    /// A passage for each shared element, and one for each id. What has no id goes along with an
    /// ancestor, if one has.
    const std::vector<Passage>& GetPassages() const { return passages_; }
    /// How far away a component is out of sight.
    Vector2<int> GetDistance() const;

    /// A new animator of the component.
    ViewPropertyAnimator& AddAnimator(const SavedComponent& saved);
    /// A new set that plays these rounds.
    AnimatorSet& AddSet(const std::vector<std::vector<Animator*>>& rounds);
    /// A new set of all that one transition plays. Its end listener is called when the set is over,
    /// if the others go on. That of an empty set is called at the end of the switch.
    AnimatorSet& AddSet(const std::vector<Animator*>& all, const EndListener& endListener);

private:
    enum class State { WAITING, PLAYING, OVER };

    static std::shared_ptr<TransitionSwitch> FindWaiting(const UIComponentContainer& root);
    /// For a switch to what the root shows already.
    static void ReportEndAtRest(const UIComponentContainer& root, const Transition* transition);
    /// Finishes the switches that play on a root in this tree or around it.
    static void FinishOverlappingSwitches(const UIComponent& tree);
    void Finish();
    /// Ends the layout animations in the tree, which would otherwise be saved half way.
    static void FinishTransitionsIn(UIComponent& tree);

    /// The components below the container. Of the old tree only those that have been seen.
    void Save(UIComponentContainer& container, std::vector<SavedComponent>& tree,
              bool isInOneWithId = false) const;
    void SaveOldTree(UIComponentContainer& home);
    void Wait();
    void OnLaidOut();
    void Start(UIComponentContainer& root, const Transition& transition);

    void FindPassages(const Transition& transition);
    /// Returns the old component with the same transition symbol, or null. Both have to be visible.
    SavedComponent* FindOldSharedComponent(const SavedComponent& saved);
    void LayOldTreeOver(UIComponentContainer& root);
    /// Lays the overlay out over the whole content of the root, with its layers above those of the
    /// new tree.
    void PlaceOverlay();
    void LiftSharedElements();
    /// Shows the old component above both trees. In its own tree it keeps its place.
    void Lift(const Passage& passage);
    void MoveLayersToOverlay(const UIComponent* lifted);
    void MoveLayersBack(UIComponent& lifted) const;

    void OnMemberStopped(const EndListener& endListener);
    void CallEndListener(const EndListener& endListener);
    void OnStopped();
    void End();
    void LogWhatIsGone() const;
    void RemoveEffects();
    void RemoveOverlay();

    State state_ = State::WAITING;
    ContainerLink root_;
    SharedDataPointer<Transition> transition_;
    std::shared_ptr<TransitionSwitch> self_;  // while it plays; before that the root has it

    SharedDataPointer<UIComponent> oldTree_;
    ContainerLink home_;  // the old tree's parent; null when the layout of the root is switched
    std::unique_ptr<UIComponentContainer> overlay_;  // shows the old tree and the shared elements
    std::vector<SharedDataPointer<UIComponent>> lifted_;
    /// Hides the new components of shared elements until the end. Also moves the old tree aside if
    /// it would cover the new one.
    std::list<AnimationEffect> effects_;

    std::vector<SavedComponent> old_;
    std::vector<SavedComponent> new_;
    std::vector<Passage> passages_;

    std::vector<std::unique_ptr<ViewPropertyAnimator>> animators_;
    std::vector<std::unique_ptr<AnimatorSet>> sets_;
    AnimatorSet all_;
    bool lastWasCutShort_ = false;
    std::vector<EndListener> endListeners_;  // that are yet to be called
};

}  // namespace KIVO::QOR
