#pragma once

#include "qor/transition/transition.h"

namespace KIVO::QOR {

/// Rotates the components of both trees to an angle while they move. At the end of the transition,
/// they are not turned back: callers may rely on it.
class TransitionRotation : public Transition {
public:
    explicit TransitionRotation(float degrees = 180) : angle_(degrees) {}

protected:
    void Animate(const Movement& movement, const Endpoints& positions,
                 ViewPropertyAnimator& animator, AnimationEffect::Values& arrival) const override;

private:
    float angle_;
};

}  // namespace KIVO::QOR
