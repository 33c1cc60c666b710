#include "qor/transition/transition_fade.h"

#include <unordered_set>

#include "base/logger.h"
#include "qor/animation/view_property_animator.h"
#include "qor/component/ui_component.h"

namespace KIVO::QOR {

Animator& TransitionFade::CreateAnimators(TransitionSwitch& trees) const {
    std::vector<Animator*> all;
    const auto fade = [&](Look& look, float from, float to) {
        if (ViewPropertyAnimator* animator = AddAnimator(trees, look)) {
            look.fades = true;
            LogDebug("create animator on view: %d", look.component->GetId());
            look.component->SetAlpha(from);  // at once: in a sequence its turn comes later
            animator->Alpha(to);
            all.push_back(animator);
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
            fade(look, look.alpha, 0);
        }
    }
    for (Look& look : trees.GetNewTree()) {
        if (look.component && !staying.contains(look.component.Get())) {
            LogDebug("new view is : %d, alpha is: %f", look.component->GetId(), look.alpha);
            fade(look, 0, look.alpha);
        }
    }
    return trees.AddSet({all});
}

}  // namespace KIVO::QOR
