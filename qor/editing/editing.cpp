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
    delete editor;
}

void Editing::BindEditor() {
    if (nextEditor != nullptr) {  // set by UIText::SetEditor
        editor = nextEditor;
        editor->SetNativeTextPtr(&text);
    } else if (editor == nullptr) {
        editor = new UITextFieldHelper(&text);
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
