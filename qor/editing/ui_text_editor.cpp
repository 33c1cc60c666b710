// How a text component becomes editable, and what it tells its editor.
#include "base/fire.h"
#include "qor/component/window_scene_manager.h"
#include "qor/editing/editing.h"
#include "qor/editing/ui_text_bubble_controller.h"
#include "qor/editing/ui_text_field_helper.h"
#include "qor/label/text_log.h"
#include "qor/label/ui_text.h"
#include "qor/text/ui_text_layer.h"

namespace KIVO::QOR {

// The state. -------------------------------------------------------------------------------------

const UIText::Editing& UIText::GetEditing() const {
    static const Editing* const DEFAULTS = new Editing();  // also while the process ends
    return editing_ != nullptr ? *editing_ : *DEFAULTS;
}

UIText::Editing& UIText::ProvideEditing() {
    if (editing_ == nullptr) {
        editing_ = std::make_unique<Editing>();
    }
    return *editing_;
}

void UIText::ReleaseEditing() {
    if (editing_ == nullptr) {
        return;
    }
    if (HasBubbles()) {
        UITextBubbleController::GetInstance()->ClearFocusedText(this);
    }
    delete std::exchange(editing_->editor, nullptr);
    editing_->dragShadowText.reset();
}

// The editor. ------------------------------------------------------------------------------------

void UIText::SetEditor(UITextFieldHelper* editor) {
    ProvideEditing().presetEditor = editor;
}

UITextFieldHelper* UIText::GetEditor() const {
    return GetEditing().editor;
}

void UIText::SetEditable(bool editable) {
    TEXT_TRACE("%s [%s] start! editable: %d textInputType_:%d", GetDescription(), editable,
               textInputType_);
    editable_ = editable;
    if (editable) {
        // First the type: until then no cursor can start.
        if ((textInputType_ & INPUT_CLASS_MASK) == INPUT_CLASS_NONE) {
            textInputType_ = (textInputType_ & ~INPUT_CLASS_MASK) | INPUT_CLASS_TEXT;
            UpdateSingleLineForEditor(singleLine_);
        }
        InitCursorLayer();
        CreateEditorIfNeeded();
        editing_->cursorVisible = true;
        if (textLayer_->GetEllipsize() != QORPaint::TRUNCATE_NONE) {
            textLayer_->SetEllipsize(QORPaint::TRUNCATE_NONE);
            RequestLayout();
        }
        SetClickable(true);
        SetTextSelectable(true);
    }
    if (IsFocused()) {
        if (editable) {
            CheckSelectionChangeState();
        }
        editable ? StartCursor() : StopCursor();
        UpdateCursorAndBubbleVisibility();
    }
}

void UIText::CreateEditorIfNeeded() {
    Editing& editing = ProvideEditing();
    if (editing.presetEditor != nullptr) {
        editing.editor = editing.presetEditor;
        editing.editor->SetNativeTextPtr(this);
    } else if (editing.editor == nullptr) {
        editing.editor = new UITextFieldHelper(this);
    }
}

// Reports. ---------------------------------------------------------------------------------------

void UIText::NotifyEditorOfTextChange(int start, int before, int after) {
    if (UITextFieldHelper* editor = GetEditor()) {
        editor->OnEditingTextChange(start, before, after);
    }
}

void UIText::NotifyEditorOfHintChange() {
    if (UITextFieldHelper* editor = GetEditor()) {
        editor->CheckEditingTextChange();
    }
}

void UIText::AfterUpdate() {
    UIComponent::AfterUpdate();
    if (UITextFieldHelper* editor = GetEditor()) {
        editor->UpdateCurosrInfo();
        editor->CheckEditingTextChange();
    }
}

// Batches. ---------------------------------------------------------------------------------------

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
    ProvideEditing().onEditStart = std::move(callback);
}

void UIText::SetOnEditEndCallback(std::function<void()> callback) {
    ProvideEditing().onEditEnd = std::move(callback);
}

void UIText::OnLockEditingState() const {
    Fire(GetEditing().onEditStart);
}

void UIText::OnUnlockEditingState() const {
    Fire(GetEditing().onEditEnd);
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

}  // namespace KIVO::QOR
