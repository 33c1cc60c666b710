#include "qor/editing/text_field_input_data_channel.h"

#include <algorithm>
#include <utility>

#include "base/call_if_set.h"
#include "base/logger.h"
#include "qor/editing/editor_log.h"
#include "qor/editing/focus_walk.h"
#include "qor/editing/key_event_listener.h"
#include "qor/event/key_codes.h"
#include "qor/event/key_event.h"
#include "qor/label/ui_text.h"
#include "qor/text/selection.h"
#include "qor/text/util/text_utils.h"

namespace KIVO::QOR {

namespace {

using Channel = UITextFieldHelper::TextFieldInputDataChannel;

int ClampToText(const UIText& text, int offset) {
    return std::clamp(offset, 0, static_cast<int>(text.Length()));
}

}  // namespace

UIText* Channel::RequireTextWithContent(const char* operation) const {
    UIText* text = Text();
    if (text == nullptr || text->GetEditableText().empty()) {
        LogWarn("%s ::Channel::%s content is null", EDITOR_TAG, operation);
        return nullptr;
    }
    return text;
}

// Committing and deleting. -----------------------------------------------------------------------

bool Channel::InsertText(const std::u16string& text) {
    UIText* target = Text();
    if (target == nullptr) {
        return false;
    }
    // Leave out only the first U+0000: callers rely on it.
    std::u16string committed = text;
    if (const size_t zero = committed.find(u'\0'); zero != committed.npos) {
        committed.erase(zero, 1);
    }
    if (IsTextMarking()) {
        // The new text replaces the marked range, and not a selection. DeleteText also moves the
        // cursor to where it has deleted something, so the new text is inserted there. If the
        // marked range is empty, the new text goes to the cursor, which the user may have moved.
        CollapseSelectionToMark();
        EnsureMarkIndex(static_cast<int>(target->Length()));
        target->DeleteText(std::exchange(markStart_, NO_MARK), std::exchange(markEnd_, NO_MARK));
    }
    target->Insert(committed, UIText::AT_CURSOR);
    return true;
}

bool Channel::DeleteBackward(int length) {
    return PressDeleteKey(KeyCode::BACKSPACE, length);
}

bool Channel::DeleteForward(int length) {
    const UIText* text = Text();
    // While a range is marked, Delete works only at its end, or on a selection. Input methods may
    // rely on it.
    if (text != nullptr && IsTextMarking() && !text->IsTextSelected() &&
        std::cmp_not_equal(text->GetCursorPosition(), markEnd_)) {
        return true;
    }
    return PressDeleteKey(KeyCode::FORWARD_DELETE, length);
}

bool Channel::PressDeleteKey(int32_t keyCode, int times) {
    UIText* text = Text();
    if (text == nullptr) {
        return false;
    }
    const KeyEvent key = KeyEvent::obtain(KeyEvent::KEY_DOWN, keyCode);
    for (; times > 0; --times) {
        const uint32_t length = text->Length();
        TextKeyEventListener::GetInstance()->OnKeyDown(*text, key);
        if (text->Length() >= length) {
            break;  // there is nothing left to delete
        }
    }
    return true;
}

bool Channel::ReviseText(int /*offset*/, const std::u16string& /*oldText*/,
                         const std::u16string& /*newText*/) {
    LogWarn("%s ::Channel::%s Unsupport now", EDITOR_TAG, __func__);
    return Text() != nullptr;
}

// Composing. -------------------------------------------------------------------------------------

bool Channel::MarkText(int start, int end) {
    if (const UIText* text = RequireTextWithContent(__func__)) {
        markStart_ = start;
        markEnd_ = end;
        EnsureMarkIndex(static_cast<int>(text->Length()));
    }
    return Text() != nullptr;
}

bool Channel::UnmarkText() {
    markStart_ = markEnd_ = NO_MARK;
    return Text() != nullptr;
}

void Channel::EnsureMarkIndex(int length) {
    if (markStart_ > markEnd_) {
        std::swap(markStart_, markEnd_);
    }
    markStart_ = std::clamp(markStart_, 0, length);
    markEnd_ = std::clamp(markEnd_, 0, length);
}

void Channel::CollapseSelectionToMark() {
    UIText& text = *Text();
    if (text.GetSelectionStart() != text.GetSelectionEnd()) {
        const int cursor = ClampToText(text, markEnd_);
        text.SetSelectText(cursor, cursor);
    }
}

bool Channel::ReplaceMarkedText(const std::u16string& text) {
    UIText* target = Text();
    if (target == nullptr) {
        return false;
    }
    if (!target->IsEditable()) {
        return true;
    }
    if (IsTextMarking()) {
        CollapseSelectionToMark();
    } else {
        target->Insert(u"", UIText::AT_CURSOR);  // removes the selection
        markStart_ = markEnd_ = target->GetSelectionStart();
    }
    EnsureMarkIndex(static_cast<int>(target->Length()));
    replacingMark_ = true;
    target->Replace(target->FitInput(text, markStart_, markEnd_), markStart_, markEnd_);
    replacingMark_ = false;
    if (IsTextMarking()) {  // an observer may have called UnmarkText
        target->SetSelectText(markEnd_, markEnd_);
    }
    return true;
}

void Channel::MoveMark(int start, int removed, int added) {
    if (!IsTextMarking()) {
        return;
    }
    const int end = start + removed;  // in the old text, like the mark
    const int growth = added - removed;
    const bool isNewMark = std::exchange(replacingMark_, false);
    if (isNewMark) {  // ReplaceMarkedText marks the new text
        markEnd_ = std::max(markEnd_ + growth, markStart_);
    } else if (start <= markStart_ && end >= markEnd_) {  // no marked text is left
        UnmarkText();
    } else if (end <= markStart_) {  // the change is before the marked text
        markStart_ += growth;
        markEnd_ += growth;
    } else if (start < markEnd_) {
        // The change overlaps the marked text. What is left of the marked text stays marked. New
        // text inside it is marked too.
        markStart_ = start < markStart_ ? start + added : markStart_;
        markEnd_ = end > markEnd_ ? start : markEnd_ + growth;
    }
}

// Reading and selecting. -------------------------------------------------------------------------

std::u16string Channel::GetTextBeforeCursor(unsigned length) const {
    return Text() != nullptr ? Text()->GetTextBeforeCursor(length) : u"";
}

std::u16string Channel::GetTextAfterCursor(unsigned length) const {
    return Text() != nullptr ? Text()->GetTextAfterCursor(length) : u"";
}

std::u16string Channel::GetSelectedText(int /*flags*/) const {
    UIText* text = RequireTextWithContent(__func__);
    if (text == nullptr) {
        return {};
    }
    const auto [low, high] = std::minmax({text->GetSelectionStart(), text->GetSelectionEnd()});
    if (low == high || low < 0) {
        LogWarn("%s ::Channel::%s content length is invalid", EDITOR_TAG, __func__);
        return {};
    }
    return text->GetText().substr(ClampToText(*text, low), high - low);
}

int Channel::GetAutoCapitalizeMode(int requestedModes) const {
    UIText* text = RequireTextWithContent(__func__);
    if (text == nullptr) {
        return 0;
    }
    const int start = std::min(text->GetSelectionStart(), text->GetSelectionEnd());
    return TextUtils::DetermineCapsMode(text->GetText(), start, requestedModes);
}

bool Channel::SelectText(int start, int end) {
    UIText* text = RequireTextWithContent(__func__);
    if (text == nullptr) {
        return false;
    }
    start = ClampToText(*text, start);
    end = ClampToText(*text, end);
    if (start == end && softKeyboardShiftPressed_) {
        text->GetSelection()->ExtendSelection(start);
    } else {
        text->SetSelectText(start, end);
    }
    return true;
}

bool Channel::SetCursorPosition(unsigned position) {
    UIText* text = Text();
    if (text == nullptr) {
        return false;
    }
    position = std::min(position, text->Length());
    text->SetSelectText(position, position);
    return true;
}

// Keys and actions. ------------------------------------------------------------------------------

bool Channel::SendKeyEvent(const KeyEvent& event) {
    UIText* text = Text();
    if (text == nullptr || !event.IsKeyDown()) {
        return false;
    }
    switch (event.keyCode) {
        case KeyCode::DPAD_UP:
        case KeyCode::DPAD_DOWN:
        case KeyCode::DPAD_LEFT:
        case KeyCode::DPAD_RIGHT:
            return MoveByArrow(*text, event.keyCode);
        case KeyCode::MOVE_HOME:
        case KeyCode::MOVE_END:
            return MoveToEdge(*text, event.keyCode == KeyCode::MOVE_HOME);
        case KeyCode::SHIFT_LEFT:
        case KeyCode::SHIFT_RIGHT:
            softKeyboardShiftPressed_ = true;
            return true;
        case KeyCode::CTRL_LEFT:
        case KeyCode::CTRL_RIGHT:
            softKeyboardCtrlPressed_ = true;
            return true;
        default:
            return false;
    }
}

bool Channel::MoveByArrow(UIText& text, int32_t keyCode) {
    const bool extend = std::exchange(softKeyboardShiftPressed_, false) && text.CanSelect();
    const Selection::LayoutPointer layout = text.GetCurrentLayout();
    Selection& selection = *text.GetSelection();
    switch (keyCode) {
        case KeyCode::DPAD_UP:
            return extend ? selection.ExtendUp(layout) : selection.MoveUp(layout);
        case KeyCode::DPAD_DOWN:
            return extend ? selection.ExtendDown(layout, text.Length())
                          : selection.MoveDown(layout, text.Length());
        case KeyCode::DPAD_LEFT:
            return extend ? selection.ExtendLeft(layout) : selection.MoveLeft(layout);
        default:
            return extend ? selection.ExtendRight(layout) : selection.MoveRight(layout);
    }
}

bool Channel::MoveToEdge(UIText& text, bool left) {
    // Home and End release both Shift and Ctrl, even if they do not move the cursor.
    const bool extend = std::exchange(softKeyboardShiftPressed_, false);
    if (!std::exchange(softKeyboardCtrlPressed_, false) || !text.CanSelect()) {
        return false;
    }
    const Selection::LayoutPointer layout = text.GetCurrentLayout();
    Selection& selection = *text.GetSelection();
    if (left) {
        return extend ? selection.ExtendToLeftEdge(layout) : selection.MoveToLeftEdge(layout);
    }
    return extend ? selection.ExtendToRightEdge(layout) : selection.MoveToRightEdge(layout);
}

bool Channel::ClearNoncharacterKeyState(int /*states*/) {
    softKeyboardShiftPressed_ = softKeyboardCtrlPressed_ = false;
    return Text() != nullptr;
}

bool Channel::SendKeyFunction(int action) {
    const UIText* text = Text();
    if (text == nullptr) {
        return false;
    }
    if (const auto& listener = owner_->GetOnEditorActionListener()) {
        CallIfSet(listener, action);  // unlike a direct call, lets the listener replace itself
    } else if (action == ACTION_PREVIOUS) {
        HandleImePreviousAction();
    } else if (action == ACTION_NEXT) {
        HandleImeNextAction();
    } else if (action == ACTION_DONE) {
        StopInputAt(*text);
    } else {
        owner_->OnEnterKeyAction();
    }
    return true;
}

void Channel::HandleImeNextAction() {
    UIText* text = Text();
    UIComponent* next = text != nullptr ? FindNextEditable(*text, UIText::FOCUS_NEXT) : nullptr;
    if (next != nullptr && next != text) {
        StartInputAt(*next);
    }
}

void Channel::HandleImePreviousAction() {
    UIText* text = Text();
    UIComponent* previous =
        text != nullptr ? FindNextEditable(*text, UIText::FOCUS_PREVIOUS) : nullptr;
    // Unlike the next action, this may lead back to the text itself, and then starts its input
    // again. Input methods may rely on it.
    if (previous != nullptr) {
        StartInputAt(*previous);
    }
}

// Reports of the cursor, and batches of edits. ---------------------------------------------------

bool Channel::SubscribeCaretContext(int mode) {
    if ((mode & ~(CARET_AT_ONCE | CARET_ON_CHANGE)) != 0) {
        LogError("%s ::Channel::%s unknow mode", EDITOR_TAG, __func__);
        return false;
    }
    UIText* text = Text();
    if (text == nullptr) {
        return false;
    }
    UIInputMethodWrapper::GetInstance()->SetCursorNotifyMode(mode);
    if ((mode & CARET_AT_ONCE) != 0 && !text->IsWaitingUpdate()) {
        text->RequestLayout();  // the cursor is reported at the end of the frame
    }
    return true;
}

bool Channel::Lock() {
    const std::lock_guard lock(mutex_);
    if (Text() == nullptr) {
        return false;
    }
    ++lockCount_;
    owner_->Lock();
    return true;
}

bool Channel::Unlock() {
    const std::lock_guard lock(mutex_);
    if (Text() == nullptr) {
        return false;
    }
    if (lockCount_ < 1) {
        Logger("QOR").Output(Logger::FATAL, "%s ::Channel::%s is not in locking!", EDITOR_TAG,
                             __func__);
        return true;
    }
    --lockCount_;
    owner_->Unlock();
    return true;
}

void Channel::Close() {
    UnmarkText();
    const std::lock_guard lock(mutex_);
    for (int open = std::exchange(lockCount_, 0); open > 0; --open) {
        owner_->Unlock();
    }
}

}  // namespace KIVO::QOR
