#include "qor/transition/transition_fade.h"

#include "base/logger.h"
#include "qor/animation/view_property_animator.h"
#include "qor/component/ui_component_container.h"

namespace KIVO::QOR {

void TransitionFade::SaveProperties(UIComponent* component, bool isStart) {
    if (component == nullptr) {
        LogError("view is empty when saving properties in transition");
        return;
    }
    saved_.try_emplace(component->GetUniqueId(), Saved{component, isStart, component->GetAlpha()});
}

void TransitionFade::CreateAnimators(UIComponentContainer* newRoot, UIComponentContainer* holder,
                                     UIComponent* oldTree) {
    if (!BeginRun(newRoot, holder, oldTree)) {
        return;
    }
    for (const auto& [uniqueId, saved] : saved_) {
        AddAnimator(static_cast<int>(uniqueId), CreateAnimator(saved.component.Get()));
    }
}

Transition::AnimatorPointer TransitionFade::CreateAnimator(UIComponent* component) {
    AnimatorPointer animator = MakeAnimator(component);
    if (animator == nullptr) {
        return nullptr;
    }
    const Saved& saved = saved_.at(component->GetUniqueId());
    if (saved.wasStart) {
        animator->Alpha(0);
    } else {
        LogDebug("new view is : %d, alpha is: %f", component->GetId(), saved.alpha);
        component->SetAlpha(0);
        animator->Alpha(saved.alpha);
    }
    return animator;
}

void TransitionFade::LogCreation(int id, bool made) const {
    if (made) {
        LogDebug("create animator on view: %d", id);
    } else {
        LogError("fail to create animator on view: %d", id);
    }
}

void TransitionFade::OnTransitionEnd() {
    LogDebug("entering TransitionFade OnTransitionEnd");
    EndRun();
}

void TransitionFade::RestoreOldViews(UIComponent* /*component*/) {
    for (const auto& [uniqueId, saved] : saved_) {
        if (saved.wasStart && saved.component) {
            LogDebug("old layout  view: %d, alpha: %f", saved.component->GetId(), saved.alpha);
            saved.component->SetAlpha(saved.alpha);
        }
    }
}

void TransitionFade::SkipToEnd(UIComponent& component) {
    if (const auto saved = saved_.find(component.GetUniqueId()); saved != saved_.end()) {
        component.SetAlpha(saved->second.alpha);
    }
}

void TransitionFade::ClearRun() {
    Transition::ClearRun();
    saved_.clear();
}

}  // namespace KIVO::QOR
