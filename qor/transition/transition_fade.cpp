#include "qor/transition/transition_fade.h"

#include <algorithm>
#include <unordered_set>

#include "base/logger.h"
#include "qor/animation/view_property_animator.h"
#include "qor/component/ui_component.h"

namespace KIVO::QOR {

Animator& TransitionFade::CreateAnimators(TransitionSwitch& trees) const {
    std::vector<Animator*> all;
    const auto fade = [&](SavedComponent& saved, float from, float to) {
        ViewPropertyAnimator* const animator = AddAnimator(trees, saved, all);
        if (animator == nullptr || saved.fade != nullptr) {  // by another member of a group
            return;
        }
        // At once: in a sequence its turn comes later.
        saved.fade = std::make_shared<AnimationEffect>(*saved.component,
                                                       AnimationEffect::Values{.alpha = from});
        AnimateEffect(saved.fade, {.alpha = from}, {.alpha = to}, *animator);
    };
    std::unordered_set<const UIComponent*> coming;
    for (const SavedComponent& saved : trees.GetNewTree()) {
        coming.insert(saved.component.Get());
    }
    // Another member of a group has the shared elements travel, and they are there all the time.
    std::vector<const UIComponent*> travellers;
    for (const Passage& passage : trees.GetPassages()) {
        if (passage.twin != nullptr && passage.saved->component) {
            travellers.push_back(passage.saved->component.Get());
        }
    }
    const auto travels = [&travellers](const UIComponent& component) {
        return std::ranges::any_of(travellers, [&component](const UIComponent* traveller) {
            return traveller == &component || component.IsDescendantOf(traveller);
        });
    };
    std::unordered_set<const UIComponent*> staying;
    for (SavedComponent& saved : trees.GetOldTree()) {
        if (coming.contains(saved.component.Get())) {
            staying.insert(saved.component.Get());
        } else if (!saved.component || !travels(*saved.component)) {
            fade(saved, 1, 0);
        }
    }
    for (SavedComponent& saved : trees.GetNewTree()) {
        if (saved.component && !staying.contains(saved.component.Get())) {
            LogDebug("new view is : %d, alpha is: %f", saved.id, saved.component->GetAlpha());
            fade(saved, 0, 1);
        }
    }
    return PlayTogether(trees, all);
}

void TransitionFade::LogCreation(int id, bool made) const {
    if (made) {
        LogDebug("create animator on view: %d", id);
    } else {
        LogError("fail to create animator , view is empty");
        LogError("fail to create animator on view: %d", id);
    }
}

void TransitionFade::LogEnd(TransitionSwitch& trees) const {
    LogDebug("entering TransitionFade OnTransitionEnd");
    for (const SavedComponent& saved : trees.GetOldTree()) {
        if (saved.fade != nullptr && saved.component) {
            LogDebug("old layout  view: %d, alpha: %f", saved.id, saved.component->GetAlpha());
        }
    }
}

}  // namespace KIVO::QOR
