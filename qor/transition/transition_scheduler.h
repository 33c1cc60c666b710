#pragma once

#include <functional>
#include <memory>

#include "qor/transition/container_link.h"
#include "qor/transition/transition.h"

namespace KIVO::QOR {

class TransitionScene;

/// Switches from one component tree to another, with a transition. The old tree is saved at once,
/// the new one at the end of its next layout; then the old tree is laid over it, and the animators
/// start. A switch that is begun during a run finishes that run first, and one that is begun while
/// another waits takes its place.
///
/// The scheduler owns neither transition nor components, and all may end in any order.
class TransitionScheduler {
public:
    TransitionScheduler() = default;
    /// A run goes on without it.
    ~TransitionScheduler();

    const SelfReference<TransitionScheduler>& GetSelfReference() const { return self_; }

    /// May be null: a switch then shows the new tree without any animation.
    void SetTransition(Transition* transition) { transition_ = transition; }
    Transition* GetTransition() const { return transition_.Get(); }
    /// Goes to the present transition, if there is one, and stays with it.
    void AddTransitionEndListener(std::function<void()> listener);

    /// The scene's layout takes the place of its root's first child, which the scheduler holds
    /// until the next such switch. Does nothing when the layout is shown already.
    void StartTransition(TransitionScene* scene);
    /// The old root's first child is the old tree, and returns there at the end. Showing the new
    /// root, and asking for its layout, is up to the caller.
    void StartNewRootTransition(UIComponentContainer* oldRoot, UIComponentContainer* newRoot);

    /// For a caller that drives a transition itself, over the trees of the last switch.
    void CreateAnimators();
    void RunTransition(Transition* transition);

private:
    void FinishRun();
    void SaveOldTree(UIComponentContainer* root);
    void SwitchScene(TransitionScene& scene);
    void AddOnPreDraw(UIComponentContainer* root);
    void RemoveOnPreDraw();
    void OnPreDraw();

    SelfReference<TransitionScheduler> self_{this};
    SharedDataPointer<Transition> transition_;
    SharedDataPointer<Transition> lastUsed_;  // has the saves or the run of the last switch
    ContainerLink oldRoot_;
    ContainerLink newRoot_;
    SharedDataPointer<UIComponent> oldTree_;
    ContainerLink preDrawOwner_;
    std::weak_ptr<void> preDraw_;  // ends when somebody else replaces the callback there
    UIComponentContainer holder_;  // never shown
};

}  // namespace KIVO::QOR
