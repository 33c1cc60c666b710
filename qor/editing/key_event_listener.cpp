#include "qor/editing/key_event_listener.h"

#include <unicode/utf16.h>

#include <algorithm>

#include "qor/editing/length_filter.h"
#include "qor/event/key_codes.h"
#include "qor/event/key_event.h"
#include "qor/label/ui_text.h"
#include "qor/text/paragraph/const_layout.h"
#include "qor/text/selection.h"

namespace KIVO::QOR {

namespace {

/// Deletes the text between two offsets. If one of them splits a surrogate pair or a "\r\n",
/// deletes both halves: in a password or a single line each half looks like a character, and the
/// cursor can stand between them.
void DeleteWholeCharacters(UIText& text, uint32_t from, uint32_t to) {
    const std::u16string& source = text.GetText();
    const auto splits = [&](uint32_t offset) {
        return offset > 0 && offset < source.size() &&
               (LengthFilter::IsHighSurrogate(source[offset - 1]) ||
                source.substr(offset - 1, 2) == u"\r\n");
    };
    if (from != to) {
        uint32_t& low = from < to ? from : to;
        uint32_t& high = from < to ? to : from;
        low -= splits(low);
        high += splits(high);
    }
    // Not sorted: the observers of the text get `from` as the place of the change, even if `to` is
    // less.
    text.DeleteText(from, to);
}

/// Deletes what the cursor would pass with one step. Returns false if the cursor can't make a step,
/// or if the text has no layout.
bool DeleteStep(UIText& text, int cursor, CursorMoveDirection direction) {
    const std::shared_ptr<ConstLayout> layout = text.GetCurrentLayout();
    if (layout == nullptr) {
        return false;
    }
    const auto from = static_cast<uint32_t>(cursor);
    const uint32_t to = std::min(layout->GetOffsetByMoveDirection(from, direction), text.Length());
    DeleteWholeCharacters(text, from, to);
    return from != to;
}

}  // namespace

// Deleting. --------------------------------------------------------------------------------------

bool BaseKeyEventListener::OnKeyDown(UIText& text, const KeyEvent& event) {
    const bool isBackspace = event.keyCode == KeyCode::BACKSPACE;
    return (isBackspace || event.keyCode == KeyCode::FORWARD_DELETE) &&
           BackspaceKeyOrDeleteKey(isBackspace, text);
}

uint32_t BaseKeyEventListener::GetInputType() const {
    return UIText::INPUT_CLASS_NONE;
}

bool BaseKeyEventListener::BackspaceKeyOrDeleteKey(bool isBackspace, UIText& text) {
    const auto length = static_cast<int>(text.Length());
    const int start = std::min(text.GetSelectionStart(), length);
    const int end = std::min(text.GetSelectionEnd(), length);
    if (start != end) {
        return OnDeleteSelection(text, start, end);
    }
    const bool isSelectionSet = start > Selection::NONE;  // also true for an empty selection
    const int cursor = isSelectionSet
                           ? start
                           : static_cast<int>(std::min(text.GetCursorPosition(), text.Length()));
    return isBackspace ? OnBackspaceKey(text, cursor) : OnDeleteKey(text, length, cursor);
}

bool BaseKeyEventListener::OnDeleteSelection(UIText& text, int start, int end) {
    if (start < 0 || end < 0) {
        return false;
    }
    text.DeleteText(start, end);
    return true;
}

bool BaseKeyEventListener::OnBackspaceKey(UIText& text, int cursor) {
    if (cursor > 1) {
        return DeleteStep(text, cursor, CursorMoveDirection::BEFORE);
    }
    // At most one unit is before the cursor. It can be deleted without a layout.
    DeleteWholeCharacters(text, 0, cursor);
    return true;
}

bool BaseKeyEventListener::OnDeleteKey(UIText& text, int length, int cursor) {
    if (cursor == length) {
        return false;
    }
    if (cursor < length - 1) {
        return DeleteStep(text, cursor, CursorMoveDirection::AFTER);
    }
    // The last unit can be deleted without a layout.
    DeleteWholeCharacters(text, cursor, length);
    return true;
}

// Typing. ----------------------------------------------------------------------------------------

void BaseKeyEventListener::Type(UIText& text, char16_t unit) {
    const int selectionStart = std::min(text.GetSelectionStart(), text.GetSelectionEnd());
    const bool isSelectionSet = selectionStart > Selection::NONE;  // also true for an empty one
    const uint32_t offset = isSelectionSet ? selectionStart : text.GetCursorPosition();
    if (U16_IS_TRAIL(unit) && (offset == 0 || offset > text.Length() ||
                               !LengthFilter::IsHighSurrogate(text.GetText()[offset - 1]))) {
        return;  // the first half of the pair is missing: an input filter may have dropped it
    }
    text.Insert({unit}, isSelectionSet ? offset : UIText::AT_CURSOR);
}

bool QwertyKeyEventListener::OnKeyDown(UIText& text, const KeyEvent& event) {
    if (event.character == 0) {
        return BaseKeyEventListener::OnKeyDown(text, event);
    }
    Type(text, static_cast<char16_t>(event.character));
    return true;
}

uint32_t QwertyKeyEventListener::GetInputType() const {
    return UIText::INPUT_CLASS_TEXT;
}

QwertyKeyEventListener* TextKeyEventListener::GetInstance() {
    static QwertyKeyEventListener instance;
    return &instance;
}

}  // namespace KIVO::QOR
