#include "qor/editing/text_selection.h"

#include <algorithm>
#include <utility>

#include "qor/editing/text_bubbles.h"
#include "qor/editing/text_cursor.h"
#include "qor/editing/ui_text_field_helper.h"
#include "qor/label/text_log.h"
#include "qor/text/ui_text_layer.h"

namespace KIVO::QOR {

TextSelection::TextSelection(UIText& text, TextCursor& cursor, TextBubbles& bubbles)
    : text_(text), cursor_(cursor), bubbles_(bubbles) {
    selection_.SetSelectionCallback([this] { Update(); });
}

TextRange TextSelection::GetRange() const {
    const auto clampToText = [this](int offset) {
        return std::min<uint32_t>(std::max(offset, 0), text_.Length());
    };
    const uint32_t start = clampToText(selection_.GetSelectionStart());
    const uint32_t end = clampToText(selection_.GetSelectionEnd());
    return {std::min(start, end), std::max(start, end)};
}

std::u16string TextSelection::GetText() const {
    const TextRange range = GetRange();
    return text_.GetText().substr(range.start, range.Length());
}

void TextSelection::MakeSelectable() {
    selectable_ = true;
    // Keep the settings that an earlier call has stored: they are the original ones.
    settingsBefore_ = settingsBefore_.value_or(
        Settings{text_.IsScrollable(), text_.GetFocusable(), text_.IsFocusableInTouchMode()});
    text_.SetScrollable(true);
    text_.SetTakesClicks(UIText::FOR_EDITING, true);
    text_.SetTakesLongClicks(UIText::FOR_EDITING, true);
    text_.SetFocusableInTouchMode(true);
}

void TextSelection::MakeUnselectable(bool isEditable) {
    text_.CancelSelection();  // first: only a selectable text hides the bubbles at its ends
    selectable_ = false;
    text_.SetTakesLongClicks(UIText::FOR_EDITING, false);
    if (!isEditable) {
        RestoreSettings();
    }
}

void TextSelection::RestoreSettings() {
    text_.SetTakesClicks(UIText::FOR_EDITING, false);
    if (const std::optional<Settings> before = std::exchange(settingsBefore_, std::nullopt)) {
        text_.SetScrollable(before->scrollable);
        text_.SetFocusableInTouchMode(before->focusableInTouchMode);
        text_.SetFocusable(before->focusable);
    }
}

void TextSelection::UpdateActive() {
    active_ = selection_.GetSelectionStart() != selection_.GetSelectionEnd() ||
              bubbles_.IsSelectionDragged();
}

// Showing the selection. -------------------------------------------------------------------------

void TextSelection::Update() {
    if (!text_.IsFocused()) {
        UpdateWithoutFocus();
    } else if (text_.IsEditable() && selection_.GetSelectionStart() == Selection::NONE) {
        text_.SetSelectText(text_.Length(), text_.Length());  // calls Update again
    } else {
        UpdateWithFocus();
    }
}

void TextSelection::UpdateWithNewFocus() {
    hasNewFocus_ = true;
    if (selectsAll_) {
        text_.SelectAllText();
    } else {
        Update();
    }
}

void TextSelection::UpdateWithFocus() {
    const int start = selection_.GetSelectionStart();
    const int end = selection_.GetSelectionEnd();
    const auto [low, high] = std::minmax(start, end);
    const bool hasNewFocus = hasNewFocus_;
    TEXT_TRACE("new select: %d %d [%d %d] pre: %d %d", start, end, low, high, lastStart_, lastEnd_);

    // 1. Attach the bubbles. A text of another window may have them.
    const bool usesBubbles = text_.IsEditable() || selectable_;
    const bool attachesBubbles = usesBubbles && !bubbles_.AreAttached();
    if (attachesBubbles) {
        bubbles_.Attach();
    }

    // 2. Update the highlight and the cursor.
    text_.GetTextLayer()->SetSelection(start, end, selection_.GetColor());
    UpdateActive();
    MoveCursorToSelectionEnd();
    if (low == lastStart_ && high == lastEnd_ && !hasNewFocus && !attachesBubbles) {
        bubbles_.FollowText();
        return;
    }

    // 3. Find the end that has moved. If the lower end is where one of the two was before, the
    //    higher one has moved: it may have passed the other.
    const bool lowHasStayed = low == lastStart_ || low == lastEnd_;
    const int movedEnd = lowHasStayed ? high : low;

    // 4. Move the bubbles, scroll, and inform the editor. Each of them may call a listener that
    //    changes the selection again, so the new ends are stored first.
    lastStart_ = low;
    lastEnd_ = high;
    hasNewFocus_ = false;
    bubbles_.SetOffsets(low, high);
    // A text that has just got the focus does not scroll to its cursor: the finger that gave it the
    // focus points at what is in view now.
    if (usesBubbles && text_.IsScrollable() && (active_ || !hasNewFocus)) {
        text_.MoveToPosition(movedEnd);
    }
    if (UITextFieldHelper* editor = text_.GetEditor()) {
        editor->NotifySelectionChanged();
    }
}

void TextSelection::UpdateWithoutFocus() {
    const int start = selection_.GetSelectionStart();
    const int end = selection_.GetSelectionEnd();
    const int low = std::min(start, end);
    TEXT_TRACE("focus lost, only update visibility: %d %d", start, end);
    if (text_.GetLayout() != nullptr) {
        // An empty range removes the highlight.
        text_.GetTextLayer()->SetSelection(low, low, selection_.GetColor());
    }
    text_.HideCursor();
    active_ = start != end;
    MoveCursorToSelectionEnd();
}

void TextSelection::MoveCursorToSelectionEnd() {
    if (const int end = selection_.GetSelectionEnd(); end != Selection::NONE) {
        cursor_.SetOffset(static_cast<uint32_t>(end));
    }
}

}  // namespace KIVO::QOR
