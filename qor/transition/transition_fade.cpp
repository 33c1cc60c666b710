#include "qor/transition/transition_fade.h"

#include <unordered_set>

#include "base/logger.h"
#include "qor/animation/view_property_animator.h"
#include "qor/component/ui_component.h"

namespace KIVO::QOR {

using OwnLook = ViewPropertyAnimator::OwnLook;

Animator& TransitionFade::CreateAnimators(TransitionSwitch& trees) const {
    std::vector<Animator*> all;
    const auto fade = [&](Look& look, OwnLook own) {
        ViewPropertyAnimator* const animator = AddAnimator(trees, look, all);
        if (animator == nullptr || look.fade != nullptr) {  // by another member of a group
            return;
        }
        look.fade = animator;
        animator->SetOwnLook(own);
        animator->Alpha(own == OwnLook::END ? look.alpha : 0);
        if (own == OwnLook::END) {
            look.component->SetAlpha(0);  // at once: in a sequence its turn comes later
        }
    };
    std::unordered_set<const UIComponent*> coming;
    for (const Look& look : trees.GetNewTree()) {
        coming.insert(look.component.Get());
    }
    std::unordered_set<const UIComponent*> staying;
    for (Look& look : trees.GetOldTree()) {
        if (coming.contains(look.component.Get())) {
            staying.insert(look.component.Get());
        } else {
            fade(look, OwnLook::START);
        }
    }
    for (Look& look : trees.GetNewTree()) {
        if (look.component && !staying.contains(look.component.Get())) {
            LogDebug("new view is : %d, alpha is: %f", look.id, look.alpha);
            fade(look, OwnLook::END);
        }
    }
    return trees.AddSet({all});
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
    for (const Look& look : trees.GetOldTree()) {
        if (look.fade != nullptr && look.component) {
            LogDebug("old layout  view: %d, alpha: %f", look.id, look.alpha);
        }
    }
}

}  // namespace KIVO::QOR
