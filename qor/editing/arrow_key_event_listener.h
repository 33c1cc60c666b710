#pragma once

#include <cstdint>

#include "qor/editing/key_event_listener.h"

namespace KIVO::QOR {

/// Handles the arrow keys, the page keys, Home and End. They move the cursor or, with Shift, extend
/// the selection. With Alt, Left and Right go to an edge of the line, and the other keys to the
/// start or the end of the text. Keys with Ctrl are left to others, except those that Ctrl and Alt
/// send to the start or the end of the text.
class ArrowKeyEventListener : public BaseKeyEventListener {
public:
    static ArrowKeyEventListener* GetInstance();
    static bool IsMoveKey(int32_t keyCode);

    /// Also returns false if the selection can't move any further, or if the text has no layout.
    bool OnKeyDown(UIText& text, const KeyEvent& event) override;
};

}  // namespace KIVO::QOR
