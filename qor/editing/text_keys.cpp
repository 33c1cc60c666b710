#include "qor/editing/text_keys.h"

#include "base/call_if_set.h"
#include "qor/editing/arrow_key_event_listener.h"
#include "qor/editing/focus_walk.h"
#include "qor/editing/key_event_listener.h"
#include "qor/editing/ui_text_bubble_controller.h"
#include "qor/editing/ui_text_field_helper.h"
#include "qor/event/key_codes.h"
#include "qor/event/key_event.h"
#include "qor/label/ui_text.h"

namespace KIVO::QOR {

namespace {

bool IsUnmodified(const KeyEvent& event) {
    return !event.shift && !event.ctrl && !event.alt && !event.meta;
}

bool IsEnter(const KeyEvent& event) {
    return event.keyCode == KeyCode::ENTER || event.keyCode == KeyCode::NUMPAD_ENTER;
}

/// Returns whether the only effect of Enter in this editable text is a line break.
bool DoesEnterBreakLine(const UIText& text) {
    return !text.CanReplaceOnEnter();
}

/// Passes the key to the listener that types and deletes. All its edits form one batch. Hosts may
/// rely on the empty batch of a key that edits nothing.
bool ForwardKey(UIText& text, const KeyEvent& event) {
    text.LockEditingState();
    BaseKeyEventListener& listener = *TextKeyEventListener::GetInstance();
    const bool used =
        event.IsKeyDown() ? listener.OnKeyDown(text, event) : listener.OnKeyUp(text, event);
    text.UnlockEditingState();
    return used;
}

/// Returns whether the key edits text or uses the clipboard. An editable text consumes such a key
/// even if there is nothing to delete, cut or paste. Otherwise, Delete in an empty field could
/// reach another component, and delete more than a letter there.
bool IsEditingKey(const KeyEvent& event) {
    const int32_t key = event.keyCode;
    return key == KeyCode::BACKSPACE || key == KeyCode::FORWARD_DELETE ||
           (event.ctrl &&
            (key == KeyCode::A || key == KeyCode::C || key == KeyCode::V || key == KeyCode::X));
}

/// Handles Ctrl with A, C, V or X. Returns false for another key, or if it has no effect now.
bool OnShortcut(UIText& text, int32_t keyCode) {
    if (keyCode == KeyCode::A && text.CanSelect()) {
        text.SelectAllText();
    } else if (keyCode == KeyCode::C && text.CanCopy()) {
        text.Copy();
    } else if (keyCode == KeyCode::V && text.CanPaste()) {
        text.Paste();
    } else if (keyCode == KeyCode::X && text.CanCut()) {
        text.Cut();
    } else {
        return false;
    }
    return true;
}

/// Calls the editor's action listener. Without one, in a text that takes no line break, moves the
/// focus to the next editable component, or stops the input if there is none. Returns false if
/// Enter should break the line.
bool OnEnter(UIText& text, const KeyEvent& event) {
    UITextFieldHelper* editor = text.GetEditor();
    const bool callsListener = editor != nullptr && editor->GetOnEditorActionListener() &&
                               text.GetTextInputType() != UIText::INPUT_CLASS_NONE;
    if (!callsListener && DoesEnterBreakLine(text)) {
        return false;
    }
    if (event.IsRepeat()) {
        return true;  // a held key acts only once
    }
    if (callsListener) {
        CallIfSet(editor->GetOnEditorActionListener(), /*action=*/0);
    } else if (UIComponent* next = FindNextEditable(text, UIComponent::FOCUS_NEXT);
               next != nullptr && next != &text) {
        next->RequestFocus();
    } else if (UITextBubbleController::GetInstance()->IsCurrentComponentMatch(&text)) {
        // The text has the bubbles, so it is the one that the user edits.
        UIInputMethodWrapper::GetInstance()->StopInput(/*flags=*/0);
    }
    return true;
}

// Key down. --------------------------------------------------------------------------------------

bool OnKeyDown(UIText& text, const KeyEvent& event) {
    if (ArrowKeyEventListener::IsMoveKey(event.keyCode)) {
        return text.IsTextSelectable() &&
               ArrowKeyEventListener::GetInstance()->OnKeyDown(text, event);
    }
    const bool worksInAnyText = event.keyCode == KeyCode::A || event.keyCode == KeyCode::C;
    if (event.ctrl && (text.IsEditable() || worksInAnyText) && OnShortcut(text, event.keyCode)) {
        return true;
    }
    if (event.keyCode == KeyCode::TAB || !text.IsEditable()) {
        return false;
    }
    const bool isUnmodified = IsUnmodified(event);
    if (isUnmodified && IsEnter(event) && OnEnter(text, event)) {
        return true;
    }
    if (isUnmodified && event.keyCode == KeyCode::DPAD_CENTER && !DoesEnterBreakLine(text)) {
        return true;  // the key acts when it goes up: see OnDpadCenterKeyUp
    }
    if (IsEnter(event) && event.character != 0 && !text.IsMultipleLine()) {
        // Enter with a modifier. It would type a line break, which a single line would keep, but
        // not show.
        return true;
    }
    return ForwardKey(text, event) || IsEditingKey(event);
}

// Key up. ----------------------------------------------------------------------------------------

/// Clicks an editable text, and shows the keyboard. If the text is not editable, or if its editor
/// keeps the keyboard hidden, does neither and returns false. Also returns false if the text is in
/// no window.
bool OnDpadCenterKeyUp(UIText& text) {
    if (!text.IsEditable() || !text.GetEditor()->IsSoftInputVisible()) {
        return false;
    }
    // End the press that UnifiedEvent may have begun when the key went down.
    text.SetPressed(false);
    text.UIComponent::HandleTap();  // UIText::HandleTap would ask for the keyboard a second time
    const bool hasWindow = text.GetWindowSceneManager() != nullptr;
    text.RequestInputMethodShowKeyboard();
    return hasWindow;
}

bool OnKeyUp(UIText& text, const KeyEvent& event) {
    if (IsEnter(event) && text.IsEditable()) {
        // Enter may have pressed the text before it became editable.
        text.SetPressed(false);
        return true;  // Enter acted when it went down, maybe in another component
    }
    if (event.keyCode == KeyCode::DPAD_CENTER && IsUnmodified(event) && OnDpadCenterKeyUp(text)) {
        return true;
    }
    // Hosts may rely on getting no batch for Space in a text that is not editable.
    if (event.keyCode != KeyCode::SPACE || text.IsEditable()) {
        ForwardKey(text, event);
    }
    return false;
}

}  // namespace

bool HandleTextKey(UIText& text, const KeyEvent& event) {
    return event.IsKeyDown() ? OnKeyDown(text, event) : event.IsKeyUp() && OnKeyUp(text, event);
}

}  // namespace KIVO::QOR
