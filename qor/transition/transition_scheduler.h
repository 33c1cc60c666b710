#pragma once

#include <functional>

#include "base/shared_data_pointer.h"

namespace KIVO::QOR {

class Transition;
class TransitionScene;
class UIComponentContainer;

/// Begins switches from one component tree to another, with a transition. They play by themselves,
/// and any number of schedulers may serve a root: see TransitionSwitch.
class TransitionScheduler {
public:
    const SelfReference<TransitionScheduler>& GetSelfReference() const { return self_; }

    /// Used by the next switches. May be null: they then show the new tree without any animation.
    void SetTransition(Transition* transition);
    Transition* GetTransition() const { return transition_.Get(); }
    /// Goes to the present transition, if there is one, and stays with it.
    void AddTransitionEndListener(std::function<void()> listener);

    /// The scene's layout takes the place of its root's first child, which leaves the tree. If it
    /// is shown already, only the end is reported.
    void StartTransition(TransitionScene* scene);
    /// The old root's first child is the old tree, and returns there at the end. Showing the new
    /// root, and asking for its layout, is up to the caller.
    void StartNewRootTransition(UIComponentContainer* oldRoot, UIComponentContainer* newRoot);

private:
    SelfReference<TransitionScheduler> self_{this};
    SharedDataPointer<Transition> transition_;
};

}  // namespace KIVO::QOR
