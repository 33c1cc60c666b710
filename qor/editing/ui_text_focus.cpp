// What a text component does when its focus or its state changes.
#include "qor/component/window_focus.h"
#include "qor/editing/editing.h"
#include "qor/editing/ui_text_field_helper.h"
#include "qor/label/ui_text.h"
#include "qor/text/ui_text_layer.h"

namespace KIVO::QOR {

void UIText::OnFocusChanged(bool focused) {
    if (editing_ != nullptr) {
        // The host may not have reported that the window has the focus again.
        editing_->cursor.SetPaused(false);
        if (editable_) {
            editing_->editor->OnFocusChanged(focused);
        }
        editing_->OnFocusChanged(focused);
    }
    ToggleAutoScroll(focused);
    UIComponent::OnFocusChanged(focused);
}

void UIText::OnWindowFocusChanged(bool focused) {
    if (editing_ != nullptr) {
        editing_->cursor.SetPaused(!focused);
    }
    if (UITextFieldHelper* editor = GetEditor()) {
        editor->OnWindowFocusChanged(focused);
    }
    ToggleAutoScroll(focused);
}

void UIText::SetEnabled(bool enabled) {
    if (enabled == IsEnabled()) {
        return;
    }
    UIComponent::SetEnabled(enabled);
    // If a form is disabled and enabled again in one task, its text keeps the focus.
    if (!enabled && !WindowFocus::KeepFocusUntilSettle(*this)) {
        ClearFocusWhenDisabled();
    }
    if (UITextFieldHelper* editor = GetEditor()) {
        editor->MakeBlink();
    }
}

void UIText::ClearFocusWhenDisabled() {
    // The bubbles are attached to the text that the user edits. If another text is disabled, the
    // input goes on.
    if (editing_ != nullptr && editing_->bubbles.AreAttached() && IsInputMethodActive()) {
        UIInputMethodWrapper::GetInstance()->StopInput(/*flags=*/0);
    }
    if (IsFocused()) {
        ClearFocus();
        RememberLostFocus(*this);
    }
}

void UIText::SetSelected(bool selected) {
    if (selected == IsSelected()) {
        return;
    }
    UIComponent::SetSelected(selected);
    if (textLayer_->GetEllipsize() == QORPaint::MARQUEE) {
        if (selected) {
            StartAutoScroll();
        } else {
            StopAutoScroll();
        }
    }
}

void UIText::OnComponentStateChanged() {
    OnStateColorUpdateInternal();
}

}  // namespace KIVO::QOR
