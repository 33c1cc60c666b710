// What a text component does when its state changes.
#include "qor/label/ui_text.h"
#include "qor/text/selection.h"

namespace KIVO::QOR {

void UIText::OnComponentStateChanged() {
    OnStateColorUpdateInternal();
}

void UIText::CreateSelectionIfNeeded() {
    if (selection_ != nullptr) {
        return;
    }
    selection_ = std::make_unique<Selection>();
    selection_->SetSelectionCallback([this] { CheckSelectionChangeState(); });
}

int UIText::GetSelectionStart() {
    CreateSelectionIfNeeded();
    return selection_->GetSelectionStart();
}

int UIText::GetSelectionEnd() {
    CreateSelectionIfNeeded();
    return selection_->GetSelectionEnd();
}

}  // namespace KIVO::QOR
