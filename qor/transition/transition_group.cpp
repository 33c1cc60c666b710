#include "qor/transition/transition_group.h"

#include <algorithm>

#include "base/logger.h"
#include "qor/component/ui_component.h"

namespace KIVO::QOR {

namespace {

constexpr char TAG[] = "TransitionGroup:";

/// On a copy: a visit may change the list.
template <typename Visitor>
void ForEachLiving(const Transition::Links& transitions, const Visitor& visit) {
    for (const SharedDataPointer<Transition>& transition : Transition::Links(transitions)) {
        if (transition) {
            visit(*transition);
        }
    }
}

void ForgetGone(Transition::Links& transitions) {
    std::erase_if(transitions, [](const SharedDataPointer<Transition>& link) { return !link; });
}

}  // namespace

TransitionGroup::~TransitionGroup() {
    AbandonRun();
    if (hasSaves_) {
        TransitionGroup::DropSaves();
    }
}

void TransitionGroup::SetOrdering(int ordering) {
    if (ordering != TOGETHER && ordering != IN_SEQUENCE) {
        LogError("%s fail to set ordering flag： %d", TAG, ordering);
        return;
    }
    together_ = ordering == TOGETHER;
}

void TransitionGroup::AddTransition(Transition* transition) {
    if (transition == nullptr || transition->Contains(this)) {
        LogError("%s fail to add transition ", TAG);
        return;
    }
    ForgetGone(members_);
    if (std::ranges::count(members_, transition, &SharedDataPointer<Transition>::Get) == 0) {
        members_.emplace_back(transition);
    }
}

void TransitionGroup::RemoveTransition(Transition* transition) {
    std::erase(members_, transition);
}

bool TransitionGroup::Contains(const Transition* transition) const {
    return transition == this ||
           std::ranges::any_of(members_, [=](const SharedDataPointer<Transition>& member) {
               return member && member->Contains(transition);
           });
}

void TransitionGroup::PrecludeElement(int id, bool preclude) {
    ForEachLiving(members_, [=](Transition& member) { member.PrecludeElement(id, preclude); });
    Transition::PrecludeElement(id, preclude);
}

void TransitionGroup::AddTransitionEndListener(std::function<void()> listener) {
    ForEachLiving(members_, [&](Transition& member) { member.AddTransitionEndListener(listener); });
}

void TransitionGroup::SaveProperties(UIComponent* component, bool isStart) {
    if (component != nullptr && IsPrecludeElement(component->GetId()) >= 0) {
        return;
    }
    hasSaves_ = true;
    ForEachLiving(members_, [&](Transition& member) { member.SaveProperties(component, isStart); });
}

void TransitionGroup::CreateAnimators(UIComponentContainer* newRoot, UIComponentContainer* holder,
                                      UIComponent* oldTree) {
    hasSaves_ = false;
    ForgetGone(members_);
    runners_ = members_;
    if (runners_.empty()) {
        BeginRun(newRoot, holder, oldTree);  // so that FinishRun takes the old tree away
        return;
    }
    ForEachLiving(runners_, [&](Transition& member) {
        if (!hasSaves_) {  // else a listener has begun the next switch
            member.CreateAnimators(newRoot, holder, oldTree);
        }
    });
}

void TransitionGroup::RunAnimators() {
    if (together_) {
        ForEachLiving(runners_, [](Transition& member) { member.RunAnimators(); });
        return;
    }
    ForgetGone(runners_);
    if (runners_.empty()) {
        return;
    }
    for (auto member = runners_.begin(); member + 1 != runners_.end(); ++member) {
        (*member)->AddSuccessors({member + 1, runners_.end()});
    }
    runners_.front()->RunAnimators();
}

void TransitionGroup::AddSuccessors(const Links& successors) {
    ForEachLiving(runners_, [&](Transition& member) { member.AddSuccessors(successors); });
}

void TransitionGroup::FinishRun() {
    ForEachLiving(runners_, [](Transition& member) { member.FinishRun(); });
    Transition::FinishRun();
}

void TransitionGroup::DropSaves() {
    hasSaves_ = false;
    ForEachLiving(members_, [](Transition& member) { member.DropSaves(); });
}

}  // namespace KIVO::QOR
