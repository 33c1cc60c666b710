#pragma once

#include "qor/transition/transition.h"

namespace KIVO::QOR {

/// Fades the old tree out and the new one in, without moving them. Components are not matched by id
/// or symbol. The fade is always linear: the interpolator is ignored.
class TransitionFade : public Transition {
public:
    bool MovesComponents() const override { return false; }
    Animator& CreateAnimators(TransitionSwitch& treeSwitch) const override;
    /// Logs nothing: a fade does not use the saved positions.
    void LogSaved(const TransitionSwitch::SavedComponent&, bool, bool) const override {}
    void LogEnd(TransitionSwitch& treeSwitch) const override;

protected:
    void LogCreation(int id, bool made) const override;
};

}  // namespace KIVO::QOR
