/*
 * Hands the stored angle to each animator it is given, whatever the movement and endpoints, and
 * leaves the arrival values untouched.
 */
#include "qor/transition/transition_rotation.h"

#include "qor/animation/view_property_animator.h"

namespace KIVO::QOR {

void TransitionRotation::Animate(const Movement& /*movement*/, const Endpoints& /*positions*/,
                                 ViewPropertyAnimator& animator,
                                 AnimationEffect::Values& /*arrival*/) const {
    animator.Rotation(angle_);
}

}  // namespace KIVO::QOR
