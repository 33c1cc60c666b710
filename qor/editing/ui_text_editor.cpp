// How a text component becomes editable, and what it tells its editor.
#include "base/fire.h"
#include "qor/component/window_scene_manager.h"
#include "qor/editing/ui_text_bubble_controller.h"
#include "qor/editing/ui_text_field_helper.h"
#include "qor/label/text_log.h"
#include "qor/label/ui_text.h"
#include "qor/text/ui_text_layer.h"

namespace KIVO::QOR {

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
        cursorVisible_ = true;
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
    if (presetEditor_ != nullptr) {
        editor_ = presetEditor_;
        editor_->SetNativeTextPtr(this);
    } else if (editor_ == nullptr) {
        editor_ = new UITextFieldHelper(this);
    }
}

void UIText::ReleaseEditing() {
    if (HasBubbles()) {
        UITextBubbleController::GetInstance()->ClearFocusedText(this);
    }
    delete std::exchange(editor_, nullptr);
    dragShadowText_.reset();
}

// Reports. ---------------------------------------------------------------------------------------

void UIText::NotifyEditorOfTextChange(int start, int before, int after) {
    if (editor_ != nullptr) {
        editor_->OnEditingTextChange(start, before, after);
    }
}

void UIText::NotifyEditorOfHintChange() {
    if (editor_ != nullptr) {
        editor_->CheckEditingTextChange();
    }
}

void UIText::AfterUpdate() {
    UIComponent::AfterUpdate();
    if (editor_ != nullptr) {
        editor_->UpdateCurosrInfo();
        editor_->CheckEditingTextChange();
    }
}

// Batches. ---------------------------------------------------------------------------------------

void UIText::LockEditingState() {
    if (editor_ != nullptr) {
        editor_->Lock();
    }
}

void UIText::UnlockEditingState() {
    if (editor_ != nullptr) {
        editor_->Unlock();
    }
}

void UIText::OnLockEditingState() const {
    Fire(editStartCallback_);
}

void UIText::OnUnlockEditingState() const {
    Fire(editEndCallback_);
}

// The input method. ------------------------------------------------------------------------------

bool UIText::IsInputMethodActive() const {
    return UIInputMethodWrapper::GetInstance()->IsAvailable();
}

bool UIText::RequestInputMethodShowKeyboard() const {
    if (!IsEditable() || !editor_->IsSoftInputVisible()) {
        return false;
    }
    if (const std::shared_ptr<WindowSceneManager> window = GetWindowSceneManager()) {
        window->StartInputMethod();
    }
    return true;
}

void UIText::SetOnEditorActionListener(const std::function<bool(int)>& listener) {
    if (editor_ != nullptr) {
        editor_->SetOnEditorActionListener(listener);
    }
}

}  // namespace KIVO::QOR
