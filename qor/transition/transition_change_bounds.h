#pragma once

#include "qor/transition/transition.h"

namespace KIVO::QOR {

/// Moves the components as Transition does. If a component of the old tree and one of the new tree
/// have the same transition symbol, also scales the old one to the size of the new one.
class TransitionChangeBounds : public Transition {
public:
    using SlideType = QOR::SlideType;

    explicit TransitionChangeBounds(SlideType type) : Transition(type) {}

    void LogSaved(const TransitionSwitch::SavedComponent& saved, bool isStart,
                  bool isShared) const override;

protected:
    void Animate(const Movement& movement, const Endpoints& positions,
                 ViewPropertyAnimator& animator, AnimationEffect::Values& arrival) const override;
    void LogCreation(int id, bool made) const override;
};

}  // namespace KIVO::QOR
