#pragma once

#include <cmath>

#include "qor/gesture/drag_gesture_recognizer.h"

namespace KIVO::QOR {

/// Recognizes the drag of a bubble. It starts after a shorter distance than the drag of the text
/// below the bubble, and so wins the finger.
class BubbleDragRecognizer : public HorzVertDragGestureRecognizer {
public:
    static constexpr float ACCEPT_DISTANCE_VP = 5;

    using HorzVertDragGestureRecognizer::HorzVertDragGestureRecognizer;

protected:
    bool ShouldAcceptCurrentGesture() override {
        return std::abs(primaryTotal_) > vp2px(ACCEPT_DISTANCE_VP);
    }
};

}  // namespace KIVO::QOR
