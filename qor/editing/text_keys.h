#pragma once

namespace KIVO::QOR {

class UIText;
struct KeyEvent;

/// Handles a key that the application's key callback has not consumed: moves the cursor, types,
/// deletes, uses the clipboard, or does what Enter does. Returns false if the text has no use for
/// the key.
bool HandleTextKey(UIText& text, const KeyEvent& event);

}  // namespace KIVO::QOR
