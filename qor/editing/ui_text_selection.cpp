// The selection of a text component, its menu and its clipboard.
#include <algorithm>
#include <utility>

#include "base/call_if_set.h"
#include "qor/device/audio_manager.h"
#include "qor/editing/editing.h"
#include "qor/label/text_log.h"
#include "qor/label/ui_text.h"

namespace KIVO::QOR {

// Compares with the state in effect, not with a stored flag. A text without editing state counts
// as not selectable, so a call with false creates none.
void UIText::SetTextSelectable(bool selectable) {
    if (selectable == IsTextSelectable()) {
        return;
    }
    TextSelection& selection = GetOrCreateEditing().selection;
    if (selectable) {
        selection.MakeSelectable();
    } else {
        selection.MakeUnselectable(editable_);
    }
}

bool UIText::IsTextSelectable() const {
    return editing_ != nullptr && editing_->selection.IsSelectable();
}

void UIText::SetAutoSelectEnabled(bool enabled) {
    GetOrCreateEditing().selection.SetAutoSelect(enabled);
}

bool UIText::IsAutoSelectEnabled() const {
    return editing_ != nullptr && editing_->selection.IsAutoSelect();
}

// Reading the selection. -------------------------------------------------------------------------

Selection* UIText::GetSelection() {
    // A Selection is the part of a TextSelection that has the two offsets and the colour.
    return &GetOrCreateEditing().selection.GetSelection();
}

// Goes through GetSelection, which creates the editing state if there is none. That is why this is
// not const, unlike IsTextSelected.
int UIText::GetSelectionStart() {
    return GetSelection()->GetSelectionStart();
}

int UIText::GetSelectionEnd() {
    return GetSelection()->GetSelectionEnd();
}

bool UIText::IsTextSelected() const {
    return editing_ != nullptr && editing_->selection.IsActive();
}

// Changing the selection. ------------------------------------------------------------------------

bool UIText::SetSelectText(uint32_t start, uint32_t end) {
    // Length() itself is valid: it is the place behind the last letter. In a text of 5 letters, 5
    // stays 5 and 6 becomes 0.
    if (start > Length()) {
        TEXT_TRACE("Invalid Start, would fix to 0: %d", start);
        start = 0;
    }
    if (end > Length()) {
        TEXT_TRACE("Invalid end, would fix to 0: %d", end);
        end = 0;
    }
    GetSelection()->SetSelection(static_cast<int>(start), end);
    if (!IsFocused() && start == end) {
        // With the focus, TextSelection decides whether to scroll.
        MoveToPosition(start);
    }
    // Also true if an offset was replaced by 0 or if nothing changed.
    return true;
}

bool UIText::SetSelectText(uint32_t start, uint32_t end, Colors::RgbColor color) {
    // As in the other SetSelectText, an offset beyond the text counts as 0.
    const bool selectsText = (start > Length() ? 0 : start) != (end > Length() ? 0 : end);
    // Compares the offsets as they will be stored. With 5 letters, 9 and 0 both count as 0, so
    // nothing is selected and no sound plays.
    SetSelected(selectsText);
    if (selectsText) {
        PlaySound(Audio::SOUND_CLICK);
    }
    GetSelection()->SetColor(color);
    return SetSelectText(start, end);
}

// An empty text still gets the selection 0..0, but the result is false.
bool UIText::SelectAllText() {
    const uint32_t length = Length();
    SetSelectText(0, length);
    return length > 0;
}

/// Despite its name, selects the word.
void UIText::FindWordByIndex(uint32_t index) {
    constexpr std::u16string_view SEPARATORS = u" \n";
    const std::u16string_view text = GetText();
    // The limit is needed because substr throws if it starts or is cut at a position behind the
    // end of the text.
    const size_t position = std::min<size_t>(index, text.size());
    size_t start = text.substr(0, position).find_last_of(SEPARATORS) + 1;  // 0 if there is none
    // In "ab cd", index 3 gives a start of 3, behind the space, and finds no separator after it,
    // so the end is 5 and "cd" is selected.
    const size_t end = std::min(text.find_first_of(SEPARATORS, position), text.size());
    // In "a  b", index 2 gives 2 for both start and end. The character before is a space, so 1..2
    // is selected. Behind a line break, the result stays an empty selection.
    if (start == end && start > 0 && text[start - 1] == u' ') {
        --start;  // there is no word here: select the space before it
    }
    SetSelectText(static_cast<uint32_t>(start), static_cast<uint32_t>(end));
}

void UIText::CancelSelection() {
    if (IsTextSelected()) {
        // A cursor position beyond the text becomes 0. The selection is set directly, not through
        // SetSelectText, so this method does not ask for a scroll.
        const uint32_t cursor = GetCursorPosition() <= Length() ? GetCursorPosition() : 0;
        GetSelection()->SetSelection(static_cast<int>(cursor), cursor);
    }
}

void UIText::CheckSelectionChangeState() {
    GetOrCreateEditing().selection.Update();
}

// Menu and clipboard. ----------------------------------------------------------------------------

bool UIText::OnTextMenuItemClick(int id) {
    if (id == MENU_SELECT_ALL) {
        SelectAllText();
    } else if (id == MENU_CUT && CanCut()) {
        Cut();
    } else if (id == MENU_COPY && CanCopy()) {
        Copy();
    } else if ((id == MENU_PASTE || id == MENU_PASTE_PLAIN) && CanPaste()) {
        Paste();
    }
    // Takes the ids from MENU_SELECT_ALL to MENU_PASTE_PLAIN as one unbroken run, so an item with
    // an id outside it would be reported as not handled.
    return id >= MENU_SELECT_ALL && id <= MENU_PASTE_PLAIN;  // also if the item had no effect
}

void UIText::SetOnCopyFunctionCallback(std::function<void(const std::u16string&)> callback,
                                       std::function<bool()> hasListener) {
    GetOrCreateEditing().onCopy = std::move(callback);
    // The line above has created editing_ if it was null, so this order matters.
    editing_->hasCopyListener = std::move(hasListener);
}

void UIText::SetOnPasteFunctionCallback(std::function<void()> callback) {
    GetOrCreateEditing().onPaste = std::move(callback);
}

// Copying needs an onCopy callback and a text that is not shown as a password. A missing
// hasCopyListener does not forbid it, but one that is set has to return true.
bool UIText::IsCopyAllowed() const {
    return editing_ != nullptr && editing_->onCopy && !IsTextDisplayedWithPassword() &&
           (!editing_->hasCopyListener || CallIfSet(editing_->hasCopyListener));
}

void UIText::Copy() {
    if (!IsCopyAllowed()) {
        return;
    }
    // Read before the callback runs, which may change the selection. Afterwards the cursor stands
    // at the old end.
    const uint32_t end = editing_->selection.GetRange().end;
    CallIfSet(editing_->onCopy, editing_->selection.GetText());
    SetSelectText(end, end);
}

void UIText::Cut() {
    if (!IsCopyAllowed()) {
        return;
    }
    // Hands the text over before DeleteText removes it.
    CallIfSet(editing_->onCopy, editing_->selection.GetText());
    const TextRange range = editing_->selection.GetRange();
    DeleteText(range.start, range.end);
}

void UIText::Paste() {
    if (editing_ != nullptr) {
        CallIfSet(editing_->onPaste);
    }
}

}  // namespace KIVO::QOR
