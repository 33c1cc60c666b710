// Makes a text component editable, and connects it with its editor, the input method and the keys.
#include "base/call_if_set.h"
#include "qor/component/window_scene_manager.h"
#include "qor/editing/editing.h"
#include "qor/editing/text_keys.h"
#include "qor/editing/ui_text_field_helper.h"
#include "qor/event/key_codes.h"
#include "qor/event/key_event.h"
#include "qor/event/unified_event.h"
#include "qor/label/text_log.h"
#include "qor/label/ui_text.h"
#include "qor/text/ui_text_layer.h"

namespace KIVO::QOR {

namespace {

/// Returns whether Enter never breaks the line in a text with this variation.
bool IsUnbroken(uint32_t variation) {
    return variation == 0x20000 || variation == 0x30000;
}

}  // namespace

Editing& UIText::GetOrCreateEditing() {
    if (editing_ == nullptr) {
        editing_ = std::make_unique<Editing>(*this);
    }
    return *editing_;
}

// The editor. ------------------------------------------------------------------------------------

void UIText::SetEditor(UITextFieldHelper* editor) {
    GetOrCreateEditing().nextEditor = editor;  // GetEditor returns it after SetEditable(true)
}

UITextFieldHelper* UIText::GetEditor() const {
    return editing_ != nullptr ? editing_->editor : nullptr;
}

void UIText::SetEditable(bool editable) {
    TEXT_TRACE("[%s] start! editable: %d textInputType_:%d", GetDescription(), editable,
               textInputType_);
    editable_ = editable;
    if (editable) {
        // Without an input type, IsEditable returns false, and the cursor can't start.
        if ((textInputType_ & INPUT_CLASS_MASK) == INPUT_CLASS_NONE) {
            textInputType_ = (textInputType_ & ~INPUT_CLASS_MASK) | INPUT_CLASS_TEXT;
            UpdateSingleLineForEditor(singleLine_);  // sets or clears the multi-line flag
        }

        Editing& editing = GetOrCreateEditing();
        editing.cursor.CreateLayer();
        editing.cursor.SetWanted(true);
        editing.BindEditor();
        textLayer_->SetEllipsize(QORPaint::TRUNCATE_NONE);

        SetTextSelectable(true);
        // SetTextSelectable does nothing if the text was selectable already. SetClickable(false)
        // may have taken its clicks since then.
        SetTakesClicks(FOR_EDITING, true);
    } else if (editing_ != nullptr && !IsTextSelectable()) {
        editing_->selection.RestoreSettings();
    }
    RequestLayout();  // the measured width includes the cursor

    if (IsFocused() && editing_ != nullptr) {
        if (editable) {
            CheckSelectionChangeState();
            StartCursor();
        } else {
            StopCursor();
        }
        editing_->bubbles.UpdateVisibility();
    }
}

// What the editor reports to the input method. ---------------------------------------------------

void UIText::NotifyEditorOfTextChange(int start, int before, int after) {
    if (UITextFieldHelper* editor = GetEditor()) {
        editor->OnEditingTextChange(start, before, after);
    }
}

void UIText::AfterUpdate() {
    UIComponent::AfterUpdate();
    if (UITextFieldHelper* editor = GetEditor()) {
        editor->UpdateCurosrInfo();
        editor->CheckEditingTextChange();
    }
}

// Batches of edits. ------------------------------------------------------------------------------

// The editor reports no changes during a batch, and all of them together at its end.

void UIText::LockEditingState() {
    if (UITextFieldHelper* editor = GetEditor()) {
        editor->Lock();
    }
}

void UIText::UnlockEditingState() {
    if (UITextFieldHelper* editor = GetEditor()) {
        editor->Unlock();
    }
}

void UIText::SetOnEditStartCallback(std::function<void()> callback) {
    GetOrCreateEditing().onEditStart = std::move(callback);
}

void UIText::SetOnEditEndCallback(std::function<void()> callback) {
    GetOrCreateEditing().onEditEnd = std::move(callback);
}

void UIText::OnLockEditingState() const {
    if (editing_ != nullptr) {
        CallIfSet(editing_->onEditStart);
    }
}

void UIText::OnUnlockEditingState() const {
    if (editing_ != nullptr) {
        CallIfSet(editing_->onEditEnd);
    }
}

// The input method. ------------------------------------------------------------------------------

bool UIText::IsInputMethodActive() const {
    return UIInputMethodWrapper::GetInstance()->IsAvailable();
}

bool UIText::RequestInputMethodShowKeyboard() const {
    if (!IsEditable() || !GetEditor()->IsSoftInputVisible()) {
        return false;
    }
    if (const std::shared_ptr<WindowSceneManager> window = GetWindowSceneManager()) {
        window->StartInputMethod();
    }
    return true;
}

void UIText::SetOnEditorActionListener(const std::function<bool(int)>& listener) {
    if (UITextFieldHelper* editor = GetEditor()) {
        editor->SetOnEditorActionListener(listener);
    }
}

// Keys. ------------------------------------------------------------------------------------------

bool UIText::DispatchKeyEvent(const KeyEvent& event) {
    if (OfferKeyToCallback(event) || (IsEnabled() && HandleTextKey(*this, event))) {
        return true;
    }
    // UnifiedEvent clicks a component on Enter. An editable text is never clicked by an Enter that
    // it has no use for, such as Ctrl+Enter: that key is left to other components.
    const bool isEnter = event.keyCode == KeyCode::ENTER || event.keyCode == KeyCode::NUMPAD_ENTER;
    return !(isEnter && IsEditable()) && UnifiedEvent::OnKeyEvent(*this, event);
}

bool UIText::CanReplaceOnEnter() const {
    const bool isUnbrokenText = (textInputType_ & INPUT_CLASS_MASK) == INPUT_CLASS_TEXT &&
                                IsUnbroken(textInputType_ & INPUT_VARIATION_MASK);
    return IsEditable() && (!IsMultipleLine() || isUnbrokenText);
}

}  // namespace KIVO::QOR
