#include "qor/editing/editing.h"

#include "qor/editing/ui_text_field_helper.h"

namespace KIVO::QOR {

Editing::Editing(UIText& text)
    : text(text),
      bubbles(text),
      cursor(text, bubbles),
      selection(text, cursor, bubbles),
      touches(text, bubbles, selection),
      dragAndDrop(text, selection) {}

Editing::~Editing() {
    bubbles.Detach();
    if (editor != defaultEditor.get()) {
        delete editor;
    }
}

void Editing::BindEditor() {
    if (nextEditor != nullptr) {
        editor = nextEditor;
        editor->SetNativeTextPtr(&text);
    } else if (editor == nullptr) {
        defaultEditor = std::make_unique<UITextFieldHelper>(&text);
        editor = defaultEditor.get();
    }
}

void Editing::OnFocusChanged(bool focused) {
    if (focused) {
        if (text.IsEditable() || selection.IsSelectable()) {
            selection.UpdateWithNewFocus();
        }
        return;
    }
    touches.OnFocusLost();
    if (selection.IsSelectable()) {
        selection.Update();  // without the focus, removes the highlight
    }
    text.CancelSelection();
    cursor.Hide();
    bubbles.Detach();
}

}  // namespace KIVO::QOR
