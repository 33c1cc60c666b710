#pragma once

#include "qor/transition/transition.h"

namespace KIVO::QOR {

/// Slides, and scales the old component of a shared element to the size of the new one.
class TransitionChangeBounds : public Transition {
public:
    using SlideType = QOR::SlideType;

    explicit TransitionChangeBounds(SlideType type) : Transition(type) {}

protected:
    void Animate(const Passage& passage, const Way& way,
                 ViewPropertyAnimator& animator) const override;
};

}  // namespace KIVO::QOR
