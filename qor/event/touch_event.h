#pragma once

#include <algorithm>
#include <array>
#include <cstdint>
#include <span>

#include "qor/event/multimodal_event_impl.h"
#include "qorcoreui_adapter/geometry/vector2.h"

namespace KIVO::QOR {

/// The host uses the same numbers.
enum class TouchAction : int32_t {
    NONE = 0,
    FIRST_DOWN = 1,
    LAST_UP = 2,
    MOVE = 3,
    OTHER_DOWN = 4,  ///< A finger has come down while others were down.
    OTHER_UP = 5,    ///< A finger has been lifted while others stay down.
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
    // The engine does not use these fields. Hosts may rely on the layout of the record.
    int64_t secondPosition = 0;
    int32_t wordA = 0;
    int32_t wordB = 0;
};

/// A change of the fingers on the screen. It has a pointer for each finger that is down, and for
/// the one that has just been lifted.
struct TouchEvent {
    static constexpr int32_t MAX_POINTERS = 10;
    static constexpr int32_t PHASE_CANCEL = 4;
    static constexpr int32_t PHASE_NONE = 5;

    /// Returns whether the id is in range. The engine ignores a pointer with another id.
    static constexpr bool IsValidPointerId(int32_t id) { return id >= 0 && id < MAX_POINTERS; }

    /// Returns the first `pointerCount` pointers.
    std::span<const TouchPointer> GetPointers() const {
        return std::span(pointers).first(std::clamp(pointerCount, 0, MAX_POINTERS));
    }

    /// Returns the pointer that went down or up, or null if the host's index or the pointer's id is
    /// out of range.
    const TouchPointer* GetChangedPointer() const {
        if (actionIndex < 0 || actionIndex >= MAX_POINTERS) {
            return nullptr;
        }
        return IsValidPointerId(pointers[actionIndex].id) ? &pointers[actionIndex] : nullptr;
    }

    int64_t hostTouchEvent = 0;  ///< The host's touch event object, which the host owns, or 0.
    int64_t hostMouseEvent = 0;  ///< The host's mouse event object, if the touch comes from one.
    Vector2<float> position;     ///< The position of the first pointer in the host's event.
    int64_t time = 0;            ///< The time of the steady clock, in ns.
    TouchAction action = TouchAction::NONE;
    int32_t actionIndex = 0;  ///< The index of the changed pointer in `pointers`.
    int32_t source = SourceDevice::TOUCH;
    int32_t phase = PHASE_NONE;  ///< The host's number for the phase of the touch, 0 to 5.
    int32_t pointerCount = 0;
    std::array<TouchPointer, MAX_POINTERS> pointers;
    /// The pointers that the component tracks: bit n stands for the id n. Set only if the event was
    /// split for one component.
    uint32_t trackedPointerMask = 0;
};

}  // namespace KIVO::QOR
