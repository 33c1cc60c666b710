#pragma once

#include "qor/transition/transition.h"

namespace KIVO::QOR {

/// Moves the components in and out along one axis.
class TransitionSlide : public Transition {
public:
    using SlideType = QOR::SlideType;

    explicit TransitionSlide(SlideType type = SlideType::FROM_LEFT) : Transition(type) {}
};

}  // namespace KIVO::QOR
