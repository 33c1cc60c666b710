#include "qor/transition/transition_fade.h"

#include <algorithm>
#include <unordered_set>

#include "base/logger.h"
#include "qor/animation/view_property_animator.h"
#include "qor/component/ui_component.h"

namespace KIVO::QOR {
namespace {

using Components = std::unordered_set<const UIComponent*>;

Components ListComponents(const std::vector<TransitionSwitch::SavedComponent>& tree) {
    Components components;
    for (const TransitionSwitch::SavedComponent& saved : tree) {
        components.insert(saved.component.Get());
    }
    return components;
}

/// Returns the old components of the shared elements.
Components ListSharedElements(const std::vector<TransitionSwitch::Movement>& movements) {
    Components elements;
    for (const TransitionSwitch::Movement& movement : movements) {
        if (movement.newElement != nullptr && movement.moved->component) {
            elements.insert(movement.moved->component.Get());
        }
    }
    return elements;
}

/// Returns whether the component is one of the elements, or inside one.
bool IsIn(const Components& elements, const UIComponent& component) {
    return std::ranges::any_of(elements, [&component](const UIComponent* element) {
        return component.IsWithin(*element);
    });
}

}  // namespace

Animator& TransitionFade::CreateAnimators(TransitionSwitch& treeSwitch) const {
    std::vector<Animator*> all;
    const auto fade = [&](SavedComponent& saved, float from, float to) {
        ViewPropertyAnimator* const animator = AddAnimator(treeSwitch, saved, all);
        if (animator == nullptr) {
            return;
        }
        if (saved.fadeEffect != nullptr) {
            // Another member of the TransitionGroup fades it. This animator changes nothing, and
            // only lets the duration of this fade pass.
            return;
        }
        // Set the start alpha now. In a sequence the animator starts only later.
        saved.fadeEffect = std::make_shared<AnimationEffect>(
            *saved.component, AnimationEffect::Values{.alpha = from});
        AnimateEffect(saved.fadeEffect, {.alpha = from}, {.alpha = to}, *animator);
    };

    // Components that are in both trees do not fade, and neither do the shared elements, which
    // another member of the group moves across.
    const Components inOldTree = ListComponents(treeSwitch.GetOldTree());
    const Components inNewTree = ListComponents(treeSwitch.GetNewTree());
    const Components sharedElements = ListSharedElements(treeSwitch.GetMovements());
    for (SavedComponent& saved : treeSwitch.GetOldTree()) {
        const bool isShared = saved.component && IsIn(sharedElements, *saved.component);
        if (!isShared && !inNewTree.contains(saved.component.Get())) {
            fade(saved, /*from=*/1, /*to=*/0);  // logs an error for a destroyed component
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
        if (saved.fadeEffect != nullptr && saved.component) {
            LogDebug("old layout  view: %d, alpha: %f", saved.id, saved.component->GetAlpha());
        }
    }
}

}  // namespace KIVO::QOR
