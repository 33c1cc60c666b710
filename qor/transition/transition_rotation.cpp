#include "qor/transition/transition_rotation.h"

#include "qor/animation/view_property_animator.h"

namespace KIVO::QOR {

void TransitionRotation::Animate(const Passage& /*passage*/, const Endpoints& /*ends*/,
                                 ViewPropertyAnimator& animator,
                                 AnimationEffect::Values& /*end*/) const {
    animator.Rotation(angle_);
}

}  // namespace KIVO::QOR
