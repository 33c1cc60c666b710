#pragma once

#include <functional>

#include "qor/transition/transition.h"

namespace KIVO::QOR {

/// Runs other transitions over the same switch, together or one after another. It does not own
/// them, and its own duration and curve reach none of them. The old tree leaves with the first
/// member that ends.
class TransitionGroup : public Transition {
public:
    enum Ordering : int { TOGETHER = 0, IN_SEQUENCE = 1 };

    /// A run goes on without it.
    ~TransitionGroup() override;

    /// Any other number is logged and refused.
    void SetOrdering(int ordering);
    int GetOrdering() const { return together_ ? TOGETHER : IN_SEQUENCE; }
    /// Null, and a member through which the group would contain itself, are logged and refused. One
    /// that is added twice runs once.
    void AddTransition(Transition* transition);
    void RemoveTransition(Transition* transition);
    /// On the present members and on the group, which keeps the component, though not its children,
    /// out of all saves.
    void PrecludeElement(int id, bool preclude);
    /// Goes to the present members: together each of them calls it, in sequence only the last.
    void AddTransitionEndListener(std::function<void()> listener) override;

    void SaveProperties(UIComponent* component, bool isStart) override;
    void CreateAnimators(UIComponentContainer* newRoot, UIComponentContainer* holder,
                         UIComponent* oldTree) override;
    void RunAnimators() override;
    void FinishRun() override;
    void DropSaves() override;
    bool Contains(const Transition* transition) const override;
    void AddSuccessors(const Links& successors) override;

private:
    bool together_ = true;
    bool hasSaves_ = false;  // in its members, for a run that has not begun
    Links members_;
    Links runners_;  // the members at the last CreateAnimators
};

}  // namespace KIVO::QOR
