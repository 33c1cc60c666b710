#pragma once

#include "qor/component/layout_axis.h"
#include "qor/gesture/velocity_detector.h"

namespace KIVO::QOR {

struct MultimodalEventImpl;

/// Lets wheel and crown act on the drag hooks of a component as a finger does. A finger may move in
/// between: then each begins its drag anew. The wheel stops with its last step, and only the crown
/// lets a fling follow.
class TurnedDrag {
public:
    explicit TurnedDrag(UIComponent& component) : component_(component) {}

    /// From the start until the release.
    bool IsRunning() const { return running_; }
    /// The wheel does not pull the component beyond its ends: no hand would let go of it there.
    bool IsByWheel() const { return running_ && !byCrown_ && !IsTaken(); }
    void Start(const MultimodalEventImpl& event);
    /// The crown, which gives both the same, turns along the axis.
    void Move(LayoutAxis axis, float dx, float dy);
    /// May come before the last step. Then the next one begins a new drag.
    void End();

private:
    void Begin();
    /// Whether a finger has the drag now.
    bool IsTaken() const;

    UIComponent& component_;
    Vector2<double> point_;  // slow turns make steps of less than a pixel
    VelocityDetector velocity_;
    bool running_ = false;
    bool byCrown_ = false;
};

}  // namespace KIVO::QOR
