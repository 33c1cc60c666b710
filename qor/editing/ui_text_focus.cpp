// What a text component does when its focus or its state changes. Listeners hear of most steps,
// and may destroy it.
#include "qor/editing/ui_text_bubble_controller.h"
#include "qor/editing/ui_text_field_helper.h"
#include "qor/label/ui_text.h"
#include "qor/text/ui_text_layer.h"

namespace KIVO::QOR {

using Link = SharedDataPointer<UIComponent>;

void UIText::OnFocusChanged(bool focused) {
    const Link alive(this);
    if (editable_) {
        editor_->OnFocusChanged(focused);
    }
    if (!alive) {
        return;
    }
    if (!focused) {
        FocusLostAction();
    } else if (IsEditable() || textSelectable_) {
        forceSelectionNotify_ = true;  // showing the selection takes the handles
        if (selectAll_) {
            SelectAllText();
        } else {
            CheckSelectionChangeState();
        }
    }
    if (alive) {
        ToggleAutoScroll(focused);
        UIComponent::OnFocusChanged(focused);
    }
}

void UIText::FocusLostAction() {
    clickedSinceFocus_ = false;
    focusSelectedByTap_ = false;
    const Link alive(this);
    if (textSelectable_) {
        CheckSelectionChangeState();
    }
    if (alive) {
        CancelSelection();
    }
    if (!alive) {
        return;
    }
    HideCursor();
    if (HasBubbles()) {
        UITextBubbleController::GetInstance()->ClearFocusedText(this);
    }
}

void UIText::OnWindowFocusChanged(bool focused) {
    const Link alive(this);
    if (editor_ != nullptr) {
        editor_->OnWindowFocusChanged(focused);
    }
    if (alive) {
        ToggleAutoScroll(focused);
    }
}

void UIText::SetEnabled(bool enabled) {
    if (enabled == IsEnabled()) {
        return;
    }
    const Link alive(this);
    UIComponent::SetEnabled(enabled);
    if (alive && !enabled && HasBubbles() && IsInputMethodActive()) {
        UIInputMethodWrapper::GetInstance()->StopInput(0);
    }
    if (alive && !enabled && IsFocused()) {
        ClearFocus();
    }
    if (alive && editor_ != nullptr) {
        editor_->MakeBlink();
    }
}

void UIText::SetVisibility(unsigned visibility) {
    const Link alive(this);
    UIComponent::SetVisibility(visibility);
    if (alive && visibility != VISIBLE) {
        ClearFocus();
    }
}

void UIText::SetVisibilityOfTree(bool shown) {
    const Link alive(this);
    UIComponent::SetVisibilityOfTree(shown);
    if (alive && !(IsVisible() && IsVisibleInTree())) {
        ClearFocus();
    }
}

void UIText::SetSelected(bool selected) {
    if (selected == IsSelected()) {
        return;
    }
    const Link alive(this);
    UIComponent::SetSelected(selected);
    if (alive && textLayer_->GetEllipsize() == QORPaint::MARQUEE) {
        selected ? StartAutoScroll() : StopAutoScroll();
    }
}

void UIText::OnComponentStateChanged() {
    OnStateColorUpdateInternal();
}

}  // namespace KIVO::QOR
