#pragma once

#include <functional>

#include "base/shared_data_pointer.h"

namespace KIVO::QOR {

class Transition;
class TransitionScene;
class UIComponentContainer;

/// Starts switches from one component tree to another. Each switch is a TransitionSwitch, which
/// goes on even if the scheduler is destroyed. Several schedulers may switch the same root.
class TransitionScheduler {
public:
    const SelfReference<TransitionScheduler>& GetSelfReference() const { return self_; }

    /// Sets the transition of the next switches. With null, they show the new tree without an
    /// animation.
    void SetTransition(Transition* transition);
    Transition* GetTransition() const { return transition_.Get(); }
    /// Despite its name, replaces the end listener of the present transition. Does nothing if there
    /// is no transition.
    void AddTransitionEndListener(std::function<void()> listener);

    /// Replaces the first child of the scene's root by the scene's layout. If that is already
    /// shown, only calls the end listener.
    void StartTransition(TransitionScene* scene);
    /// Switches from one root to another. While the switch plays, the old tree, which is the first
    /// child of the old root, is shown over the new root. Then it goes back to the old root. The
    /// caller has to show the new root and to request its layout.
    void StartNewRootTransition(UIComponentContainer* oldRoot, UIComponentContainer* newRoot);

private:
    SelfReference<TransitionScheduler> self_{this};
    SharedDataPointer<Transition> transition_;
};

}  // namespace KIVO::QOR
