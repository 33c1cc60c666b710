#pragma once

#include <map>
#include <memory>
#include <vector>

#include "qor/event/touch_pointer_event.h"

namespace KIVO::QOR {

class GesturePointer;
class GestureRecognizer;
class TouchEventDispatcher;

/// Lets the recognizers of the touched components compete for each finger, after the components
/// have had the touch itself. Each scene has one; for the UI thread.
class TouchEventManager {
public:
    using Recognizers = std::vector<std::shared_ptr<GestureRecognizer>>;

    void CompeteForGesture(const TouchEvent& event, const TouchEventDispatcher& dispatcher);
    /// An event for each pointer of a move, or one for the changed pointer; none for a pointer that
    /// is out of range.
    static std::vector<TouchPointerEvent> SplitTouchEvent(const TouchEvent& event);
    /// The recognizers under the finger come from the inside out.
    void HandleTouchDown(const TouchPointerEvent& down, const Recognizers& recognizers);

private:
    /// Null when the finger is not down, and no tap of it waits.
    std::shared_ptr<GesturePointer> FindPointer(int id) const;
    /// A copy, to be walked while their recognizers call out.
    std::vector<std::shared_ptr<GesturePointer>> GetPointers() const;
    /// Before a new down: decides taps that wait for a second one, and cancels fingers whose up was
    /// lost. True when the down makes a double tap.
    bool SettleOlderPointers(const TouchPointerEvent& down, const Recognizers& recognizers);

    void DropFinished();

    std::map<int, std::shared_ptr<GesturePointer>> pointers_;
};

}  // namespace KIVO::QOR
