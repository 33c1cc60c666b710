#include "qor/transition/transition_fade.h"

#include <algorithm>
#include <unordered_set>

#include "base/logger.h"
#include "qor/animation/view_property_animator.h"
#include "qor/component/ui_component.h"

namespace KIVO::QOR {

Animator& TransitionFade::CreateAnimators(TransitionSwitch& treeSwitch) const {
    std::vector<Animator*> all;
    const auto fade = [&](SavedComponent& saved, float from, float to) {
        ViewPropertyAnimator* const animator = AddAnimator(treeSwitch, saved, all);
        if (animator == nullptr) {
            return;
        }
        if (saved.fade != nullptr) {
            // Another member of the TransitionGroup fades it. This animator changes nothing.
            return;
        }
        // Set the start alpha now. In a sequence the animator starts only later.
        saved.fade = std::make_shared<AnimationEffect>(*saved.component,
                                                       AnimationEffect::Values{.alpha = from});
        AnimateEffect(saved.fade, {.alpha = from}, {.alpha = to}, *animator);
    };

    // 1. Find out what does not fade. These are the components that are in both trees, and the
    // shared elements, which another member of the group moves across.
    const auto listComponents = [](const std::vector<SavedComponent>& tree) {
        std::unordered_set<const UIComponent*> components;
        for (const SavedComponent& saved : tree) {
            components.insert(saved.component.Get());
        }
        return components;
    };
    const std::unordered_set<const UIComponent*> inOldTree =
        listComponents(treeSwitch.GetOldTree());
    const std::unordered_set<const UIComponent*> inNewTree =
        listComponents(treeSwitch.GetNewTree());
    std::vector<const UIComponent*> sharedElements;
    for (const Movement& movement : treeSwitch.GetMovements()) {
        if (movement.newElement != nullptr && movement.moved->component) {
            sharedElements.push_back(movement.moved->component.Get());
        }
    }
    const auto isInSharedElement = [&sharedElements](const UIComponent& component) {
        return std::ranges::any_of(sharedElements, [&component](const UIComponent* element) {
            return element == &component || component.IsDescendantOf(element);
        });
    };

    // 2. Fade the others. For a destroyed component of the old tree, AddAnimator logs an error.
    for (SavedComponent& saved : treeSwitch.GetOldTree()) {
        if (!inNewTree.contains(saved.component.Get()) &&
            (!saved.component || !isInSharedElement(*saved.component))) {
            fade(saved, /*from=*/1, /*to=*/0);
        }
    }
    for (SavedComponent& saved : treeSwitch.GetNewTree()) {
        if (saved.component && !inOldTree.contains(saved.component.Get())) {
            LogDebug("new view is : %d, alpha is: %f", saved.id, saved.component->GetAlpha());
            fade(saved, /*from=*/0, /*to=*/1);
        }
    }
    return PlayTogether(treeSwitch, all);
}

void TransitionFade::LogCreation(int id, bool made) const {
    if (made) {
        LogDebug("create animator on view: %d", id);
    } else {
        LogError("fail to create animator , view is empty");
        LogError("fail to create animator on view: %d", id);
    }
}

void TransitionFade::LogEnd(TransitionSwitch& treeSwitch) const {
    LogDebug("entering TransitionFade OnTransitionEnd");
    for (const SavedComponent& saved : treeSwitch.GetOldTree()) {
        if (saved.fade != nullptr && saved.component) {
            LogDebug("old layout  view: %d, alpha: %f", saved.id, saved.component->GetAlpha());
        }
    }
}

}  // namespace KIVO::QOR
