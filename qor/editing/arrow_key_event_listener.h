#pragma once

#include <cstdint>

#include "qor/editing/key_event_listener.h"

namespace KIVO::QOR {

/// Handles the arrow keys, the page keys, Home and End. They move the cursor or, with Shift, extend
/// the selection:
///
///                         without Alt             with Alt                with Ctrl and Alt
///     Left, Right         by a letter             to an edge of the line  not handled
///     Up, Down            by a line               to an end of the text   as with Alt
///     Page Up, Page Down  by a page               to an end of the text   as with Alt
///     Home, End           to an edge of the line  to an end of the text   as with Alt
///
/// With Ctrl and without Alt, no key is handled.
class ArrowKeyEventListener : public BaseKeyEventListener {
public:
    static ArrowKeyEventListener* GetInstance();
    /// Returns whether the key is one of these keys.
    static bool IsMoveKey(int32_t keyCode);

    /// Returns false if the key is not handled, if the text has no layout, or if the cursor can't
    /// move further by the letter, line or page that the key stands for.
    bool OnKeyDown(UIText& text, const KeyEvent& event) override;
};

}  // namespace KIVO::QOR
