#include "qor/transition/transition_fade.h"

#include <algorithm>
#include <unordered_set>

#include "base/logger.h"
#include "qor/animation/view_property_animator.h"
#include "qor/component/ui_component.h"

namespace KIVO::QOR {

Animator& TransitionFade::CreateAnimators(TransitionSwitch& trees) const {
    std::vector<Animator*> all;
    const auto fade = [&](SavedComponent& look, float from, float to) {
        ViewPropertyAnimator* const animator = AddAnimator(trees, look, all);
        if (animator == nullptr || look.fade != nullptr) {  // by another member of a group
            return;
        }
        // At once: in a sequence its turn comes later.
        look.fade = std::make_shared<AnimationEffect>(*look.component,
                                                      AnimationEffect::Values{.alpha = from});
        Lend(look.fade, {.alpha = from}, {.alpha = to}, *animator);
    };
    std::unordered_set<const UIComponent*> coming;
    for (const SavedComponent& look : trees.GetNewTree()) {
        coming.insert(look.component.Get());
    }
    // Another member of a group has the shared elements travel, and they are there all the time.
    std::vector<const UIComponent*> travellers;
    for (const Passage& passage : trees.GetPassages()) {
        if (passage.twin != nullptr && passage.look->component) {
            travellers.push_back(passage.look->component.Get());
        }
    }
    const auto travels = [&travellers](const UIComponent& component) {
        return std::ranges::any_of(travellers, [&component](const UIComponent* traveller) {
            return traveller == &component || component.IsDescendantOf(traveller);
        });
    };
    std::unordered_set<const UIComponent*> staying;
    for (SavedComponent& look : trees.GetOldTree()) {
        if (coming.contains(look.component.Get())) {
            staying.insert(look.component.Get());
        } else if (!look.component || !travels(*look.component)) {
            fade(look, 1, 0);
        }
    }
    for (SavedComponent& look : trees.GetNewTree()) {
        if (look.component && !staying.contains(look.component.Get())) {
            LogDebug("new view is : %d, alpha is: %f", look.id, look.component->GetAlpha());
            fade(look, 0, 1);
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
    for (const SavedComponent& look : trees.GetOldTree()) {
        if (look.fade != nullptr && look.component) {
            LogDebug("old layout  view: %d, alpha: %f", look.id, look.component->GetAlpha());
        }
    }
}

}  // namespace KIVO::QOR
