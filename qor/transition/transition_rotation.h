#pragma once

#include "qor/transition/transition.h"

namespace KIVO::QOR {

/// Turns the components to an angle while they move. They keep it afterwards, in both trees.
class TransitionRotation : public Transition {
public:
    explicit TransitionRotation(float degrees = 180) : angle_(degrees) {}

protected:
    void Animate(const Passage& passage, const Endpoints& ends, ViewPropertyAnimator& animator,
                 AnimationEffect::Values& end) const override;

private:
    float angle_;
};

}  // namespace KIVO::QOR
