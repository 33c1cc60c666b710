#pragma once

#include <algorithm>
#include <array>
#include <cstdint>
#include <span>

#include "qor/event/multimodal_event_impl.h"
#include "qorcoreui_adapter/geometry/vector2.h"

namespace KIVO::QOR {

/// The numbers are the host's.
enum class TouchAction : int32_t {
    NONE = 0,
    FIRST_DOWN = 1,
    LAST_UP = 2,
    MOVE = 3,
    OTHER_DOWN = 4,  ///< Another pointer was down already.
    OTHER_UP = 5,    ///< Another pointer stays down.
    CANCEL = 6,
    IGNORED = 7,
};

constexpr bool IsDown(TouchAction action) {
    return action == TouchAction::FIRST_DOWN || action == TouchAction::OTHER_DOWN;
}

constexpr bool IsUp(TouchAction action) {
    return action == TouchAction::LAST_UP || action == TouchAction::OTHER_UP;
}

/// One finger of a touch.
struct TouchPointer {
    int32_t id = 0;
    Vector2<float> position;  ///< In the coordinates of the scene's root.
    // Only carried:
    int64_t secondPosition = 0;
    int32_t wordA = 0;
    int32_t wordB = 0;
};

/// A change of the fingers on the screen, with all that are down, the lifted one included.
struct TouchEvent {
    static constexpr int32_t MAX_POINTERS = 10;
    static constexpr int32_t PHASE_CANCEL = 4;
    static constexpr int32_t PHASE_NONE = 5;

    /// Only pointers with such an id are tracked.
    static constexpr bool IsValidPointerId(int32_t id) { return id >= 0 && id < MAX_POINTERS; }

    /// The first `pointerCount` pointers.
    std::span<const TouchPointer> GetPointers() const {
        return std::span(pointers).first(std::clamp(pointerCount, 0, MAX_POINTERS));
    }

    /// The pointer that went down or up. Null when the host's index or that pointer's id is out of
    /// range.
    const TouchPointer* GetChangedPointer() const {
        if (actionIndex < 0 || actionIndex >= MAX_POINTERS) {
            return nullptr;
        }
        return IsValidPointerId(pointers[actionIndex].id) ? &pointers[actionIndex] : nullptr;
    }

    int64_t hostTouchEvent = 0;  ///< The host's event object, borrowed; 0 for none.
    int64_t hostMouseEvent = 0;  ///< The same for a touch that was made of a mouse event.
    Vector2<float> position;     ///< Of the first pointer, before any split.
    int64_t time = 0;            ///< Nanoseconds of the steady clock.
    TouchAction action = TouchAction::NONE;
    int32_t actionIndex = 0;  ///< Where in `pointers` the changed one stands.
    int32_t source = SourceDevice::TOUCH;
    int32_t phase = PHASE_NONE;  ///< The host's, 0 to 5.
    int32_t pointerCount = 0;
    std::array<TouchPointer, MAX_POINTERS> pointers;
    /// In an event that was split for one component: a bit for the id of each pointer that it has.
    uint32_t trackedPointerMask = 0;
};

}  // namespace KIVO::QOR
