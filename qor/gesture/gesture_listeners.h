#pragma once

// The callbacks of the gesture recognizers. Each of them may be empty, and may remove its
// recognizer.

#include <functional>

#include "qor/gesture/gesture_info.h"

namespace KIVO::QOR {

struct OnTapListener {
    std::function<void()> onCancel;  ///< Called after `onDown` if there is no tap.
    std::function<void(const TapUpDownInfo&)> onDown;  ///< Called when the finger goes down.
    std::function<void(const TapUpDownInfo&)> onUp;    ///< Called when the tap has won the finger.
    std::function<void()> onTap;                       ///< Called right after `onUp`.
};

struct OnDoubleTapListener {
    std::function<void()> onDoubleTap;  ///< Called at the second down.
};

struct OnLongPressListener {
    std::function<void()> onLongPress;  ///< Called when the finger has rested long enough.
    std::function<void(const LongPressInfo&)> onStart;   ///< Called right after `onLongPress`.
    std::function<void(const LongPressInfo&)> onMotion;  ///< Called at each move after the start.
    std::function<void(const LongPressInfo&)> onEnd;     ///< Called at the up or a cancel.
    std::function<void()> onUp;                          ///< Called right after `onEnd`.
    /// Returns whether a press may begin at this local point. If empty, it may.
    std::function<bool(const Vector2<float>&)> onPreAccept;
};

struct OnDragListener {
    std::function<void(const DragInfo&)> onDown;
    std::function<void(const DragInfo&)> onStart;
    std::function<void(const DragInfo&)> onUpdate;
    std::function<void(const DragInfo&)> onEnd;
    /// Called in place of `onEnd` if the drag has not started.
    std::function<void(const DragInfo&)> onCancel;
    /// Returns whether a drag in this direction may start. If empty, it may.
    std::function<bool(DragDirection)> onPreAccept;
};

struct OnScaleListener {
    std::function<void(const ScaleInfo&)> onStart;
    std::function<void(const ScaleInfo&)> onUpdate;
    /// Called when one of the two fingers is lifted, but not when the pinch is cancelled.
    std::function<void(const ScaleInfo&)> onEnd;
};

}  // namespace KIVO::QOR
