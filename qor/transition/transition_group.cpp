/*
 * Combines several transitions into one by forwarding the calls of a switch to its members. The
 * group holds links to them, not ownership, so each pass first collects those that still exist.
 * Their animators are arranged in rounds: one shared round when they play together, otherwise one
 * for each member in the order of adding. Duration, listeners and effects come from the members.
 */
#include "qor/transition/transition_group.h"

#include <algorithm>

#include "base/logger.h"

namespace KIVO::QOR {

namespace {

constexpr char TAG[] = "TransitionGroup:";

}  // namespace

std::vector<Transition*> TransitionGroup::GetMembers() const {
    std::vector<Transition*> members;
    for (const SharedDataPointer<Transition>& member : members_) {
        if (member) {
            members.push_back(member.Get());
        }
    }
    return members;
}

void TransitionGroup::SetOrdering(int ordering) {
    if (ordering != TOGETHER && ordering != IN_SEQUENCE) {
        LogError("%s fail to set ordering flag： %d", TAG, ordering);
        return;
    }
    together_ = ordering == TOGETHER;
}

void TransitionGroup::AddTransition(Transition* transition) {
    // Refusing a transition that contains this group keeps the membership free of cycles. If A
    // contains B and B accepted A, Contains and CreateAnimators would recurse without end.
    if (transition == nullptr || transition->Contains(this)) {
        LogError("%s fail to add transition ", TAG);
        return;
    }
    // GetMembers only skips the links of destroyed members, so they are dropped here to keep the
    // list from growing.
    std::erase_if(members_, [](const SharedDataPointer<Transition>& link) { return !link; });
    if (std::ranges::count(GetMembers(), transition) == 0) {
        members_.emplace_back(transition);
    }
}

void TransitionGroup::RemoveTransition(Transition* transition) {
    std::erase(members_, transition);
}

bool TransitionGroup::Contains(const Transition* transition) const {
    return transition == this || std::ranges::any_of(GetMembers(), [=](const Transition* member) {
               return member->Contains(transition);
           });
}

void TransitionGroup::PrecludeElement(int id, bool preclude) {
    for (Transition* member : GetMembers()) {
        member->PrecludeElement(id, preclude);
    }
    // The group keeps the id as well, because IsPrecludeElement is not virtual and searches only
    // the group's own list.
    Transition::PrecludeElement(id, preclude);
}

void TransitionGroup::AddTransitionEndListener(std::function<void()> listener) {
    for (Transition* member : GetMembers()) {
        member->AddTransitionEndListener(listener);
    }
}

// A switch. ---------------------------------------------------------------------------------------

bool TransitionGroup::MovesComponents() const {
    return std::ranges::any_of(GetMembers(), &Transition::MovesComponents);
}

Animator& TransitionGroup::CreateAnimators(TransitionSwitch& treeSwitch) const {
    std::vector<std::vector<Animator*>> rounds;  // played one after another
    for (const Transition* member : GetMembers()) {
        // Members A and B give the rounds {A, B} together, but {A}, {B} in sequence. Without
        // members there are no rounds.
        if (!together_ || rounds.empty()) {
            rounds.emplace_back();
        }
        rounds.back().push_back(&member->CreateAnimators(treeSwitch));
    }
    return treeSwitch.AddSet(rounds);
}

void TransitionGroup::ListEndListeners(std::vector<EndListener>& listeners) const {
    const std::vector<Transition*> members = GetMembers();
    for (const Transition* member : members) {
        // The loop body does not run for an empty group, so back() always has an element.
        if (together_ || member == members.back()) {  // a sequence ends with its last member
            member->ListEndListeners(listeners);
        }
    }
}

void TransitionGroup::LogSaved(const TransitionSwitch::SavedComponent& saved, bool isStart,
                               bool isShared) const {
    for (const Transition* member : GetMembers()) {
        member->LogSaved(saved, isStart, isShared);
    }
}

void TransitionGroup::LogEnd(TransitionSwitch& treeSwitch) const {
    for (const Transition* member : GetMembers()) {
        member->LogEnd(treeSwitch);
    }
}

}  // namespace KIVO::QOR
