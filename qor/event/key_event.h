#pragma once

#include "qor/event/multimodal_event_impl.h"

namespace KIVO::QOR {

/// A key that goes down or up, or that repeats while it is held.
struct KeyEvent : MultimodalEventImpl {
    // The host's numbers for `action`. The engine does not check events, so there may be others.
    static constexpr int32_t KEY_DOWN = 0;
    static constexpr int32_t KEY_UP = 1;

    KeyEvent(int32_t action, int32_t keyCode, uint64_t keyDownDuration, int32_t sourceDevice,
             std::wstring deviceId, int32_t inputDeviceId, uint64_t occurredTime)
        : MultimodalEventImpl(sourceDevice, std::move(deviceId), inputDeviceId, occurredTime),
          action(action),
          keyCode(keyCode),
          keyDownDuration(keyDownDuration) {}

    /// Like the constructor, but with defaults.
    static KeyEvent obtain(int32_t action, int32_t keyCode, uint64_t keyDownDuration = 0,
                           int32_t sourceDevice = 0, std::wstring deviceId = {},
                           int32_t inputDeviceId = 0, uint64_t occurredTime = 0) {
        return KeyEvent(action, keyCode, keyDownDuration, sourceDevice, std::move(deviceId),
                        inputDeviceId, occurredTime);
    }

    bool IsKeyDown() const { return action == KEY_DOWN; }
    bool IsKeyUp() const { return action == KEY_UP; }
    /// Returns whether the event repeats the down of a key that is held.
    bool IsRepeat() const { return IsKeyDown() && keyDownDuration > 0; }

    int32_t action;
    int32_t keyCode;
    uint64_t keyDownDuration;  ///< In ms. 0 when the key goes down, more while it is held.
    bool shift = false;
    bool ctrl = false;
    bool alt = false;
    bool meta = false;         ///< The modifier besides Shift, Ctrl and Alt.
    int32_t character = 0;     ///< The UTF-16 unit that the key types, or 0.
    int64_t hostKeyEvent = 0;  ///< The host's key event object, which the host owns, or 0.
};

}  // namespace KIVO::QOR
