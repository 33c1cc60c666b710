#pragma once

// What the recognizers call. Any function may be empty, and may remove its recognizer while it
// runs.

#include <functional>

#include "qor/gesture/gesture_info.h"

namespace KIVO::QOR {

struct OnTapListener {
    std::function<void()> onCancel;  ///< A down that was reported ends without a tap.
    std::function<void(const TapUpDownInfo&)> onDown;  ///< At once, before any decision.
    std::function<void(const TapUpDownInfo&)> onUp;    ///< The tap has won.
    std::function<void()> onTap;                       ///< Right after `onUp`.
};

struct OnDoubleTapListener {
    std::function<void()> onDoubleTap;  ///< At the second down.
};

struct OnLongPressListener {
    std::function<void()> onLongPress;
    std::function<void(const LongPressInfo&)> onStart;  ///< Right after `onLongPress`.
    std::function<void(const LongPressInfo&)> onMotion;
    std::function<void(const LongPressInfo&)> onEnd;  ///< At the up, or at a cancel.
    std::function<void()> onUp;                       ///< Right after `onEnd`.
    /// Whether it may begin at this local point. Empty means yes.
    std::function<bool(const Vector2<float>&)> onPreAccept;
};

struct OnDragListener {
    std::function<void(const DragInfo&)> onDown;
    std::function<void(const DragInfo&)> onStart;
    std::function<void(const DragInfo&)> onUpdate;
    std::function<void(const DragInfo&)> onEnd;      ///< A drag that had started has ended.
    std::function<void(const DragInfo&)> onCancel;   ///< The gesture ended without a drag.
    std::function<bool(DragDirection)> onPreAccept;  ///< Whether it may start. Empty means yes.
};

struct OnScaleListener {
    std::function<void(const ScaleInfo&)> onStart;
    std::function<void(const ScaleInfo&)> onUpdate;
    std::function<void(const ScaleInfo&)> onEnd;  ///< One of the two lifts.
};

}  // namespace KIVO::QOR
