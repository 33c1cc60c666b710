#pragma once

#include <functional>
#include <vector>

#include "qor/transition/transition.h"

namespace KIVO::QOR {

/// Plays other transitions over the same switch, together or one after another. It does not own
/// them, and its own duration and curve reach none of them.
class TransitionGroup : public Transition {
public:
    enum Ordering : int { TOGETHER = 0, IN_SEQUENCE = 1 };

    /// Any other number is logged and refused.
    void SetOrdering(int ordering);
    int GetOrdering() const { return together_ ? TOGETHER : IN_SEQUENCE; }
    /// Null, and a member through which the group would contain itself, are logged and refused. One
    /// that is added twice plays once.
    void AddTransition(Transition* transition);
    void RemoveTransition(Transition* transition);
    /// On the present members and on the group.
    void PrecludeElement(int id, bool preclude) override;
    /// Goes to the present members: together each of them calls it at its own end, in sequence
    /// only the last.
    void AddTransitionEndListener(std::function<void()> listener) override;

    bool MovesComponents() const override;
    Animator& CreateAnimators(TransitionSwitch& trees) const override;
    void ListEndListeners(std::vector<EndListener>& listeners) const override;
    void LogSaved(const TransitionSwitch::SavedComponent& saved, bool isStart,
                  bool isShared) const override;
    void LogEnd(TransitionSwitch& trees) const override;
    bool Contains(const Transition* transition) const override;

private:
    std::vector<Transition*> GetMembers() const;

    bool together_ = true;
    std::vector<SharedDataPointer<Transition>> members_;
};

}  // namespace KIVO::QOR
