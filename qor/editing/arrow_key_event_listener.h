#pragma once

#include <cstdint>

#include "qor/editing/key_event_listener.h"

namespace KIVO::QOR {

/// Handles the arrow keys, the page keys, Home and End. They move the cursor or, with Shift, extend
/// the selection.
///
/// - Without Alt, Home and End go to the left and the right edge of the line.
/// - With Alt, Left and Right go to these edges, and the other keys to the start or the end of the
///   text.
/// - With Ctrl and Alt, the other keys do the same, but Left and Right are not handled.
/// - With Ctrl and without Alt, no key is handled.
class ArrowKeyEventListener : public BaseKeyEventListener {
public:
    static ArrowKeyEventListener* GetInstance();
    static bool IsMoveKey(int32_t keyCode);

    /// Returns false if the key is not handled, if the text has no layout, or if the cursor can't
    /// move further by the letter, line or page that the key stands for.
    bool OnKeyDown(UIText& text, const KeyEvent& event) override;
};

}  // namespace KIVO::QOR
