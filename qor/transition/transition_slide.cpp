/*
 * Builds the slide animator of one component: it is made first, then gets the curve, and last the
 * movement along the way found for the component's id.
 */
#include "qor/transition/transition_slide.h"

#include "base/logger.h"
#include "qor/animation/view_property_animator.h"
#include "qor/component/ui_component_container.h"

namespace KIVO::QOR {

Transition::AnimatorPointer TransitionSlide::CreateAnimator(UIComponent* component) {
    AnimatorPointer animator = MakeAnimator(component);
    // Without an animator there is nothing to set up, so the caller has to expect null.
    if (animator == nullptr) {
        return nullptr;
    }
    if (IsShared(*component)) {
        LogDebug("shared id is :%d", component->GetId());
    }
    ApplyCurve(*animator);
    Move(*animator, GetWay(component->GetId()), false);
    return animator;
}

void TransitionSlide::LogCreation(int id, bool made) const {
    if (made) {
        LogDebug("create animator on view: %d", id);
    } else {
        LogError("fail to create animator on view: %d", id);
    }
}

}  // namespace KIVO::QOR
