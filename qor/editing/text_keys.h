#pragma once

namespace KIVO::QOR {

class UIText;
struct KeyEvent;

/// What a text does with a key that its component's callback has left: it moves, types, deletes,
/// uses the clipboard or acts on Enter. False for a key that is for others.
bool HandleTextKey(UIText& text, const KeyEvent& event);

}  // namespace KIVO::QOR
