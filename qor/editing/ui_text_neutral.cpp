// What a label calls of editing. A text that has no editor, cursor or handles has nothing to do.
#include <algorithm>

#include "qor/element/element.h"
#include "qor/label/ui_text.h"

namespace KIVO::QOR {

// The editor. ------------------------------------------------------------------------------------

void UIText::NotifyEditorOfTextChange(int /*start*/, int /*before*/, int /*after*/) {}

void UIText::NotifyEditorOfHintChange() {}

void UIText::ReleaseEditing() {}

// Stores the flag. If the text becomes editable while its input type has no class, only the class
// bits change, to INPUT_CLASS_TEXT, and the other bits stay. Switching back to false leaves the
// type as it is, so a later call with true finds a class and changes nothing more.
void UIText::SetEditable(bool editable) {
    editable_ = editable;
    if (editable && (textInputType_ & INPUT_CLASS_MASK) == INPUT_CLASS_NONE) {
        textInputType_ = (textInputType_ & ~INPUT_CLASS_MASK) | INPUT_CLASS_TEXT;
        // Comes after the assignment, so that it runs with the new input type in place. The line
        // mode itself stays as it was.
        UpdateSingleLineForEditor(singleLine_);
    }
}

void UIText::LockEditingState() {}

void UIText::UnlockEditingState() {}

bool UIText::IsInputMethodActive() const {
    return false;
}

bool UIText::RequestInputMethodShowKeyboard() const {
    return false;
}

void UIText::OnWindowFocusChanged(bool focused) {
    ToggleAutoScroll(focused);
}

// Edits, menu and keys. ---------------------------------------------------------------------------

void UIText::Append(const std::u16string& /*text*/) {}

void UIText::Insert(const std::u16string& /*text*/, uint32_t /*position*/) {}

void UIText::Delete(uint32_t /*count*/, bool /*backward*/, uint32_t /*position*/) {}

bool UIText::OnTextMenuItemClick(int /*id*/) {
    return false;
}

bool UIText::CanReplaceOnEnter() const {
    return false;
}

// Cursor and selection. --------------------------------------------------------------------------

bool UIText::SetSelectText(uint32_t /*start*/, uint32_t /*end*/) {
    return false;
}

bool UIText::SetSelectText(uint32_t /*start*/, uint32_t /*end*/, Colors::RgbColor /*color*/) {
    return false;
}

void UIText::SetTextSelectable(bool selectable) {
    textSelectable_ = selectable;
}

void UIText::SetCursorVisible(bool visible) {
    cursorVisible_ = visible;
}

void UIText::SetTextCursorElement(Element* /*element*/) {}

bool UIText::AdjustCursorPosition() {
    return false;
}

bool UIText::MoveToPosition(uint32_t /*offset*/) {
    return false;
}

uint32_t UIText::GetOffsetByCoordinates(float /*x*/, float /*y*/) {
    // Every point gives offset 0, which lies within any text, even an empty one.
    return 0;
}

void UIText::CheckSelectionChangeState() {}

void UIText::CheckCursorPositionAndTryScroll() {}

int UIText::DeterminCursorHeight(uint32_t /*offset*/) {
    return 0;
}

void UIText::OnCursorTimer() {}

// The handles. -----------------------------------------------------------------------------------

void UIText::RegisterOnScrollCallback() {}

// One element may serve several kinds, but the text listens for its destruction as a single
// listener. So the listener goes only when the last kind lets go of the element. Null clears the
// slot.
void UIText::SetBubbleElement(BubbleKind kind, Element* element) {
    Element* old = std::exchange(bubbleLooks_[kind].element, element);
    // Counts after the exchange, so the slot just changed no longer counts for the old element. If
    // two kinds share an element, replacing the first leaves a count of 1 and keeps the listener;
    // replacing the second gives 0 and removes it.
    if (old != nullptr && std::ranges::count(bubbleLooks_, old, &BubbleLook::element) == 0) {
        old->GetDestroyNotificator().RemoveDestroyListener(this);
    }
    if (element != nullptr) {
        element->GetDestroyNotificator().AddDestroyListener(this);
    }
}

Element* UIText::GetBubbleElement(BubbleKind kind) const {
    return bubbleLooks_[kind].element;
}

void UIText::ResizeBubble(BubbleKind kind, int width, int height) {
    // A negative size counts as 0: a width of -5 is stored as 0.
    bubbleLooks_[kind].width = std::max(width, 0);
    bubbleLooks_[kind].height = std::max(height, 0);
}

void UIText::UpdateSelectionBubble() {}

bool UIText::IsBubbleDragged() const {
    return false;
}

}  // namespace KIVO::QOR
