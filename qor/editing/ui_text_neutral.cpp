// What a label calls of editing. A text that has no editor, cursor or handles has nothing to do.
#include "qor/label/ui_text.h"

namespace KIVO::QOR {

// The editor. ------------------------------------------------------------------------------------

void UIText::NotifyEditorOfTextChange(int /*start*/, int /*before*/, int /*after*/) {}

void UIText::NotifyEditorOfHintChange() {}

void UIText::ReleaseEditing() {}

// Cursor and selection. --------------------------------------------------------------------------

bool UIText::SetSelectText(uint32_t /*start*/, uint32_t /*end*/) {
    return false;
}

void UIText::CheckSelectionChangeState() {}

void UIText::CheckCursorPositionAndTryScroll() {}

int UIText::DeterminCursorHeight(uint32_t /*offset*/) {
    return 0;
}

void UIText::OnCursorTimer() {}

// The handles. -----------------------------------------------------------------------------------

void UIText::RegisterOnScrollCallback() {}

void UIText::UpdateSelectionBubble() {}

void UIText::UpdateCursorBubble() {}

bool UIText::IsBubbleDragged() const {
    return false;
}

}  // namespace KIVO::QOR
