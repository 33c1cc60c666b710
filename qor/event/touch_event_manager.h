#pragma once

#include <memory>
#include <vector>

#include "qor/event/touch_pointer_event.h"

namespace KIVO::QOR {

class GestureRecognizer;
class TouchEventDispatcher;

/// Lets the recognizers of the touched components compete, after the components have had the touch
/// itself. One for all scenes, which share their pointer ids; for the UI thread.
class TouchEventManager {
public:
    using Recognizers = std::vector<std::shared_ptr<GestureRecognizer>>;

    static TouchEventManager& Instance();

    void CompeteForGesture(const TouchEvent& event, const TouchEventDispatcher& dispatcher);
    /// One for each pointer of a move, or the one for the changed pointer; none for a pointer that
    /// is out of range.
    static std::vector<TouchPointerEvent> SplitTouchEvent(const TouchEvent& event);

    /// Opens the pointer's arena for the recognizers under it, given from the inside out.
    void HandleTouchDown(const TouchPointerEvent& down, Recognizers recognizers);
    /// Routes the up; then the first who is left in the arena wins.
    void HandleTouchUp(const TouchPointerEvent& up);
    /// The pointer will not come up: whoever still handles it ends as on a cancel.
    void AbortPointer(int pointerId);

private:
    TouchEventManager() = default;

    void SettleOlderTouches(const TouchPointerEvent& down, const Recognizers& recognizers);
};

}  // namespace KIVO::QOR
