#include "qor/transition/transition_rotation.h"

#include "base/logger.h"
#include "qor/animation/view_property_animator.h"
#include "qor/component/ui_component_container.h"

namespace KIVO::QOR {

Transition::AnimatorPointer TransitionRotation::CreateAnimator(UIComponent* component) {
    AnimatorPointer animator = MakeAnimator(component);
    if (animator == nullptr) {
        return nullptr;
    }
    animator->Rotation(angle_);
    ApplyCurve(*animator);
    Move(*animator, GetWay(component->GetId()), IsShared(*component));
    return animator;
}

void TransitionRotation::LogCreation(int id, bool made) const {
    if (!made) {
        LogError("fail to create animator on view: %d", id);
    }
}

}  // namespace KIVO::QOR
