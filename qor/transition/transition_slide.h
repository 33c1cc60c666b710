#pragma once

#include "qor/transition/transition.h"

namespace KIVO::QOR {

/// Moves the components in from one side, and out to the other.
class TransitionSlide : public Transition {
public:
    using SlideType = QOR::SlideType;

    explicit TransitionSlide(SlideType type = SlideType::FROM_LEFT) : Transition(type) {}
};

}  // namespace KIVO::QOR
