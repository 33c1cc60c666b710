#pragma once

#include <vector>

#include "qor/transition/transition.h"

namespace KIVO::QOR {

/// Slides, and scales the old component of a shared element about its middle to the size of the new
/// one. It keeps that scale. The two need not have the same id.
class TransitionChangeBounds : public Transition {
public:
    using SlideType = QOR::SlideType;

    explicit TransitionChangeBounds(SlideType type) : Transition(type) {}

    void SaveProperties(UIComponent* component, bool isStart) override;

protected:
    AnimatorPointer CreateAnimator(UIComponent* component) override;
    void LogCreation(int id, bool made) const override;
    void ClearRun() override;

private:
    /// False when the size of the old one was not saved.
    bool Pair(const UIComponent& component, const UIComponent& old);

    VectorsById startBounds_;             // sizes of the content
    std::vector<Vector2<float>> scales_;  // in the order of the shared elements
};

}  // namespace KIVO::QOR
