#pragma once

#include <functional>
#include <vector>

#include "qor/transition/transition.h"

namespace KIVO::QOR {

/// Plays other transitions, its members, for the same change of the component tree: together or one
/// after another. It does not own them. They have their own durations and interpolators, and ignore
/// those of the group.
class TransitionGroup : public Transition {
public:
    enum Ordering : int { TOGETHER = 0, IN_SEQUENCE = 1 };

    /// Ignores any number that is not an Ordering, and logs an error.
    void SetOrdering(int ordering);
    int GetOrdering() const { return together_ ? TOGETHER : IN_SEQUENCE; }
    /// Ignores null and any transition that contains this group, and logs an error. A transition
    /// that is added twice plays once.
    void AddTransition(Transition* transition);
    void RemoveTransition(Transition* transition);
    /// Applies to the present members and to the group itself.
    void PrecludeElement(int id, bool preclude) override;
    /// Passes the listener to the present members. If they play together, each member calls it at
    /// its end. In a sequence, only the last one does.
    void AddTransitionEndListener(std::function<void()> listener) override;

    bool MovesComponents() const override;
    Animator& CreateAnimators(TransitionSwitch& treeSwitch) const override;
    void ListEndListeners(std::vector<EndListener>& listeners) const override;
    void LogSaved(const TransitionSwitch::SavedComponent& saved, bool isStart,
                  bool isShared) const override;
    void LogEnd(TransitionSwitch& treeSwitch) const override;
    bool Contains(const Transition* transition) const override;

private:
    /// Returns the members that still exist.
    std::vector<Transition*> GetMembers() const;

    bool together_ = true;
    std::vector<SharedDataPointer<Transition>> members_;
};

}  // namespace KIVO::QOR
