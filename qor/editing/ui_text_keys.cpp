// The menu, the clipboard and the keys of a text component.
#include "base/fire.h"
#include "qor/editing/arrow_key_event_listener.h"
#include "qor/editing/editing.h"
#include "qor/editing/focus_walk.h"
#include "qor/editing/key_event_listener.h"
#include "qor/editing/ui_text_field_helper.h"
#include "qor/event/key_codes.h"
#include "qor/event/key_event.h"
#include "qor/event/unified_event.h"
#include "qor/label/ui_text.h"

namespace KIVO::QOR {

namespace {

/// Of the variation bits above the lowest, only this one marks a text that takes no line breaks.
constexpr uint32_t UNBROKEN_VARIATION = 0x20000;
// Bits 17 to 23, without bit 16. 0x30000 masked with this gives 0x20000 and matches, while 0x60000
// stays 0x60000 and does not.
constexpr uint32_t UNBROKEN_VARIATION_MASK = 0xFE0000;

bool IsUnmodified(const KeyEvent& event) {
    return !event.shift && !event.ctrl && !event.alt && !event.meta;
}

bool IsEnter(const KeyEvent& event) {
    return event.keyCode == KeyCode::ENTER || event.keyCode == KeyCode::NUMPAD_ENTER;
}

/// Whether a text that cannot be edited leaves the key to others when it goes down.
bool NeedsEditableText(const KeyEvent& event) {
    // V and X count with or without Ctrl, so cutting and pasting stop here in a text that cannot
    // be edited, while Ctrl+A and Ctrl+C still reach OnShortcut.
    const int32_t code = event.keyCode;
    return IsEnter(event) || code == KeyCode::DPAD_CENTER || code == KeyCode::SPACE ||
           code == KeyCode::V || code == KeyCode::X;
}

}  // namespace

// Menu and clipboard. ----------------------------------------------------------------------------

bool UIText::OnTextMenuItemClick(int id) {
    if (id == MENU_SELECT_ALL) {
        SelectAllText();
    } else if (id == MENU_CUT && CanCut()) {
        Cut();
    } else if (id == MENU_COPY && CanCopy()) {
        Copy();
    } else if ((id == MENU_PASTE || id == MENU_PASTE_PLAIN) && CanPaste()) {
        Paste();
    }
    // Tells whether the id belongs to this menu, not whether anything happened: a cut that CanCut
    // refuses still returns true. The test needs the ids to stay one unbroken range.
    return id >= MENU_SELECT_ALL && id <= MENU_PASTE_PLAIN;
}

void UIText::SetOnCopyFunctionCallback(std::function<void(const std::u16string&)> callback) {
    ProvideEditing().onCopy = std::move(callback);
}

void UIText::SetOnPasteFunctionCallback(std::function<void()> callback) {
    ProvideEditing().onPaste = std::move(callback);
}

void UIText::Copy() {
    const auto& onCopy = GetEditing().onCopy;
    if (!onCopy) {
        return;
    }
    // Taken before the callback runs, so the cursor lands at the old end even if the callback
    // changes the selection. With 2 to 5 selected it lands at 5.
    const uint32_t end = GetSelectedRange().end;
    Fire(onCopy, GetSelectedText());
    SetSelectText(end, end);
}

void UIText::Cut() {
    const auto& onCopy = GetEditing().onCopy;
    // Without a callback to take the text, nothing is deleted either, so the letters are not lost.
    if (!onCopy) {
        return;
    }
    Fire(onCopy, GetSelectedText());
    Delete(GetSelectedRange().Length(), false, GetCursorPosition());
}

void UIText::Paste() {
    Fire(GetEditing().onPaste);
}

// Keys. ------------------------------------------------------------------------------------------

bool UIText::DispatchKeyEvent(const KeyEvent& event) {
    if (OfferKeyToCallback(event)) {
        return true;
    }
    // A disabled text skips its own key handling, but the callback above and the unified event
    // below still get the key.
    const bool used = IsEnabled() && (event.IsKeyDown() ? OnKeyDownEvent(event)
                                                        : event.IsKeyUp() && OnKeyUpEvent(event));
    return used || UnifiedEvent::OnKeyEvent(*this, event);
}

bool UIText::OnKeyDownEvent(const KeyEvent& event) {
    if (ArrowKeyEventListener::IsMoveKey(event.keyCode)) {
        return textSelectable_ && ArrowKeyEventListener::GetInstance()->OnKeyDown(*this, event);
    }
    if (event.keyCode == KeyCode::TAB || (NeedsEditableText(event) && !IsEditable())) {
        return false;
    }
    // A shortcut that cannot run now, such as Ctrl+C with CanCopy false, is not used up and goes
    // on to the steps below.
    if (event.ctrl && OnShortcut(event.keyCode)) {
        return true;
    }
    if (IsUnmodified(event) && IsEnter(event) && CallEditorAction()) {
        return true;
    }
    // Claims the press without forwarding it to the listener; moving the focus or showing the
    // keyboard waits for the key to go up. With Shift held, Enter is forwarded instead.
    const bool confirms = IsEnter(event) || event.keyCode == KeyCode::DPAD_CENTER;
    return (confirms && IsUnmodified(event) && CanReplaceOnEnter()) || ForwardKey(event);
}

bool UIText::OnKeyUpEvent(const KeyEvent& event) {
    if (IsUnmodified(event) && ((IsEnter(event) && OnEnterKeyUp()) ||
                                (event.keyCode == KeyCode::DPAD_CENTER && OnDpadCenterKeyUp()))) {
        return true;
    }
    return (event.keyCode != KeyCode::SPACE || IsEditable()) && ForwardKey(event);
}

bool UIText::OnShortcut(int32_t keyCode) {
    if (keyCode == KeyCode::A && CanSelect()) {
        SelectAllText();
    } else if (keyCode == KeyCode::C && CanCopy()) {
        Copy();
    } else if (keyCode == KeyCode::V && CanPaste()) {
        Paste();
    } else if (keyCode == KeyCode::X && CanCut()) {
        Cut();
    } else {
        return false;
    }
    return true;
}

bool UIText::ForwardKey(const KeyEvent& event) {
    LockEditingState();
    BaseKeyEventListener& listener = *TextKeyEventListener::GetInstance();
    // The result is kept so that the state is unlocked before returning; an early return here
    // would leave it locked.
    const bool used =
        event.IsKeyDown() ? listener.OnKeyDown(*this, event) : listener.OnKeyUp(*this, event);
    UnlockEditingState();
    return used;
}

// Enter and the centre key. ----------------------------------------------------------------------

bool UIText::CanReplaceOnEnter() const {
    return IsEditable() &&
           (!IsMultipleLine() || (textInputType_ & (INPUT_CLASS_MASK | UNBROKEN_VARIATION_MASK)) ==
                                     (INPUT_CLASS_TEXT | UNBROKEN_VARIATION));
}

bool UIText::CallEditorAction() {
    UITextFieldHelper* editor = GetEditor();
    if (editor == nullptr || !editor->GetOnEditorActionListener() ||
        textInputType_ == INPUT_CLASS_NONE) {
        return false;
    }
    Fire(editor->GetOnEditorActionListener(), 0);
    return true;
}

bool UIText::OnEnterKeyUp() {
    if (CallEditorAction()) {
        return true;
    }
    if (!CanReplaceOnEnter()) {
        // Here the text takes line breaks or cannot be edited. The first kind keeps the key, the
        // second leaves it to others.
        return IsEditable();
    }
    // The search may come back to this text, which then counts as finding no next one, and the
    // input is stopped if there are bubbles.
    if (UIComponent* next = FindNextEditable(*this, FOCUS_NEXT); next != nullptr && next != this) {
        next->RequestFocus();
    } else if (HasBubbles()) {
        UIInputMethodWrapper::GetInstance()->StopInput(0);
    }
    return true;
}

bool UIText::OnDpadCenterKeyUp() {
    if (!IsEditable() || !GetEditor()->IsSoftInputVisible()) {
        return false;
    }
    UIComponent::HandleTap();
    // The keyboard is requested either way; the window decides just whether the key counts as
    // used.
    const bool hasWindow = GetWindowSceneManager() != nullptr;
    RequestInputMethodShowKeyboard();
    return hasWindow;
}

}  // namespace KIVO::QOR
