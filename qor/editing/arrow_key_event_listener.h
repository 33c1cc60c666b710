#pragma once

#include <cstdint>

#include "qor/editing/key_event_listener.h"

namespace KIVO::QOR {

/// Moves the cursor for the arrows, the page keys, Home and End. Shift extends the selection, Alt
/// goes as far as can be, and what comes with Ctrl is left to others.
class ArrowKeyEventListener : public BaseKeyEventListener {
public:
    static ArrowKeyEventListener* GetInstance();
    static bool IsMoveKey(int32_t keyCode);

    /// False too where there is nowhere to go, and for a text without a layout.
    bool OnKeyDown(UIText& text, const KeyEvent& event) override;
};

}  // namespace KIVO::QOR
