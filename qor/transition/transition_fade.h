#pragma once

#include "qor/transition/transition.h"

namespace KIVO::QOR {

/// Fades the old tree out and the new one in, both where they stand, and always evenly. Ids,
/// symbols and curves mean nothing to it.
class TransitionFade : public Transition {
public:
    bool MovesComponents() const override { return false; }
    Animator& CreateAnimators(TransitionSwitch& trees) const override;
    // What a group saves is for its other members.
    void LogSaved(const TransitionSwitch::SavedComponent&, bool, bool) const override {}
    void LogEnd(TransitionSwitch& trees) const override;

protected:
    void LogCreation(int id, bool made) const override;
};

}  // namespace KIVO::QOR
