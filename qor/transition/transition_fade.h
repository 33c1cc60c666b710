#pragma once

#include "qor/transition/transition.h"

namespace KIVO::QOR {

/// Fades the old tree out and the new one in, both where they stand, and always evenly. Ids,
/// symbols and curves mean nothing to it.
class TransitionFade : public Transition {
public:
    bool MovesComponents() const override { return false; }
    Animator& CreateAnimators(TransitionSwitch& trees) const override;
};

}  // namespace KIVO::QOR
