#pragma once

#include <map>
#include <memory>
#include <vector>

#include "qor/event/touch_pointer_event.h"

namespace KIVO::QOR {

class GesturePointer;
class GestureRecognizer;
class TouchEventDispatcher;

/// Passes the touches of one scene to the gesture recognizers of the touched components. For each
/// finger there is a GesturePointer, for which the recognizers compete. May be used only on the UI
/// thread.
class TouchEventManager {
public:
    using Recognizers = std::vector<std::shared_ptr<GestureRecognizer>>;

    /// Passes the event to the recognizers. Called after the dispatcher has passed it to the
    /// components.
    void CompeteForGesture(const TouchEvent& event, const TouchEventDispatcher& dispatcher);
    /// Returns an event for each pointer of a move, or one for the pointer that went down or up.
    /// Leaves out pointers whose id is out of range.
    static std::vector<TouchPointerEvent> SplitTouchEvent(const TouchEvent& event);
    /// CompeteForGesture for a finger that has come down. `recognizers` are those of the components
    /// under the finger, the inner ones first.
    void HandleTouchDown(const TouchPointerEvent& down, const Recognizers& recognizers);

private:
    /// Cancels the gestures of the fingers that the event ends. These count as up from then on.
    void CancelPointers(const TouchEvent& cancel, const TouchEventDispatcher& dispatcher);
    /// Returns the finger if it is down, or if its tap waits for a second one. Returns null
    /// otherwise.
    std::shared_ptr<GesturePointer> FindPointer(int id) const;
    /// Returns a copy, since the listeners of a recognizer may send touches that change the map.
    std::vector<std::shared_ptr<GesturePointer>> GetPointers() const;
    /// Called before a new down. Finishes the taps that have waited for it, and cancels fingers
    /// whose up has been lost. Returns whether the down makes a double tap.
    bool FinishOlderPointers(const TouchPointerEvent& down, const Recognizers& recognizers);
    /// Removes the pointers whose gestures are over.
    void DropFinished();

    std::map<int, std::shared_ptr<GesturePointer>> pointers_;  // by id
};

}  // namespace KIVO::QOR
