#pragma once

#include <cmath>

#include "qor/gesture/drag_gesture_recognizer.h"

namespace KIVO::QOR {

/// The drag of a handle. It starts after a shorter way than other drags, and so comes before that
/// of the text below.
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
