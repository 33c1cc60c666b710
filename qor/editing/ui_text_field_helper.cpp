#include "qor/editing/ui_text_field_helper.h"

#include <algorithm>
#include <utility>

#include "base/logger.h"
#include "qor/editing/editor_log.h"
#include "qor/editing/focus_walk.h"
#include "qor/editing/key_event_listener.h"
#include "qor/editing/text_field_input_data_channel.h"
#include "qor/editing/ui_text_bubble_controller.h"
#include "qor/event/key_codes.h"
#include "qor/event/key_event.h"
#include "qor/label/ui_text.h"

namespace KIVO::QOR {

UITextFieldHelper::UITextFieldHelper(UIText* text) : text_(text) {}

UITextFieldHelper::~UITextFieldHelper() = default;

void UITextFieldHelper::SetNativeTextPtr(UIText* text) {
    if (text == nullptr) {
        LogError("%s ::%s text is null", EDITOR_TAG, __func__);
        return;
    }
    text_ = text;
}

UIText* UITextFieldHelper::GetNativeText() const {
    return static_cast<UIText*>(text_.Get());
}

UIText* UITextFieldHelper::RequireText(const char* operation) const {
    if (!text_) {
        LogError("%s ::%s text is null", EDITOR_TAG, operation);
    }
    return GetNativeText();
}

UITextFieldHelper::TextFieldInputDataChannel* UITextFieldHelper::GetInputDataChannel() {
    if (channel_ == nullptr) {
        channel_ = std::make_unique<TextFieldInputDataChannel>(this);
    }
    return channel_.get();
}

// Batches. ---------------------------------------------------------------------------------------

// Lock begins a batch of edits, and Unlock ends it. The changes are reported only at the end.

void UITextFieldHelper::Lock() {
    const UIText* text = GetNativeText();
    if (text == nullptr) {
        return;
    }
    ++lockDepth_;
    const bool isNested = lockDepth_ > 1;
    if (isNested) {
        return;
    }
    if (textChanged_) {
        // An edit before this batch has not been reported yet. The end of the batch reports the
        // whole text then, in place of the one that the input method has.
        const int reportedLength = std::max(SaturatingSubtract(text->Length(), change_.growth), 0);
        change_ = Change{0, reportedLength, change_.growth};
    } else {
        // `change_` may still hold edits from a time when the input method did not want reports.
        // Drop them: an input method that asks for reports reads the text first, and so knows them.
        change_ = Change();
    }
    text->OnLockEditingState();
}

void UITextFieldHelper::Unlock() {
    if (lockDepth_ > 0 && --lockDepth_ == 0) {
        FinishLock();
    }
}

void UITextFieldHelper::EndAllBatches() {
    if (std::exchange(lockDepth_, 0) > 0) {
        FinishLock();
    }
}

void UITextFieldHelper::FinishLock() {
    if (const UIText* text = GetNativeText()) {
        text->OnUnlockEditingState();
    }
    UpdateEditingText();
    NotifySelectionChanged();
}

// Reports. ---------------------------------------------------------------------------------------

void UITextFieldHelper::SetEditingCapability(int token, int capability) {
    editingToken_ = token;
    editingCapability_ = capability;
}

void UITextFieldHelper::OnEditingTextChange(int start, int before, int after) {
    if (channel_ != nullptr) {
        channel_->MoveMark(start, before, after);
    }
    textChanged_ = true;
    // Extend `change_` to this edit. Its end is an offset in the text before the first edit. Since
    // then, the text has grown by `change_.growth`.
    const bool isFirstEdit = change_.start < 0;
    const int endInOldText = SaturatedInt(int64_t{start} + before - change_.growth);
    change_.end = isFirstEdit ? endInOldText : std::max(change_.end, endInOldText);
    change_.start = isFirstEdit ? start : std::min(change_.start, start);
    change_.growth = SaturatedInt(int64_t{change_.growth} + after - before);
}

bool UITextFieldHelper::UpdateEditingText() {
    const bool hasChanged = std::exchange(textChanged_, false);
    const bool isWanted = (editingCapability_ & CAPABILITY_REPORT_TEXT) != 0;
    if (!hasChanged || !isWanted) {
        return false;
    }
    // Reset `change_` first: the input method may edit the text while it gets the report.
    const Change change = std::exchange(change_, {});
    if (UpdateEditingTextInternal(change)) {
        return true;
    }
    change_ = change;
    return false;
}

bool UITextFieldHelper::UpdateEditingTextInternal(const Change& change) {
    UIText* text = RequireText(__func__);
    if (text == nullptr) {
        return false;
    }
    InputMethodImplInterface::EditingText report;
    report.token = editingToken_;
    if (change.start < 0) {
        report.text = text->GetText();
    } else {
        // Report the new text between the start of the change and its end, which has moved by the
        // growth.
        report.changedStart = change.start;
        report.changedEnd = change.end;
        const int64_t length = text->Length();
        const int64_t from = std::min<int64_t>(change.start, length);
        const int64_t to = std::clamp(int64_t{change.end} + change.growth, from, length);
        report.text = text->GetText().substr(from, to - from);
    }
    report.flags = text->IsSingleLine() ? report.FLAG_SINGLE_LINE : 0;
    report.selectionStart = text->GetSelectionStart();
    report.selectionEnd = text->GetSelectionEnd();
    report.hint = text->GetHint();
    inputMethod_->NotifyEditingTextChanged(report);
    return true;
}

void UITextFieldHelper::CheckEditingTextChange() {
    if (textChanged_ && lockDepth_ == 0 && inputMethod_->IsAvailable()) {
        UpdateEditingText();
    }
}

void UITextFieldHelper::UpdateCurosrInfo() {
    // This runs for every editable text in every frame, so the calls to the host come last.
    UIText* text = GetNativeText();
    if (text == nullptr || !UITextBubbleController::GetInstance()->IsCurrentComponentMatch(text) ||
        !inputMethod_->IsAvailable() || !inputMethod_->IsCursorSubscribed()) {
        return;
    }
    const auto top = static_cast<float>(text->GetCursorPositionOnScreenY());
    const InputMethodImplInterface::CursorCoordinate cursor{
        .horizontal = static_cast<float>(text->GetCursorPositionOnScreenX()),
        .bottom = top + static_cast<float>(text->GetCursorHeight()),
        .top = top,
        .matrix = {1, 0, 0, 0, 1, 0, 0, 0, 1},  // the identity
        .matrixSize = 9,
    };
    if (std::exchange(lastCursorCoordinate_, cursor) != cursor) {
        inputMethod_->NotifyCursorChanged(cursor);
    }
}

void UITextFieldHelper::NotifySelectionChanged() {
    UIText* text = GetNativeText();
    if (text == nullptr || lockDepth_ > 0) {
        return;
    }
    const int start = text->GetSelectionStart();
    const int end = text->GetSelectionEnd();
    if (start == lastNotifiedSelectionStart_ && end == lastNotifiedSelectionEnd_) {
        return;
    }
    lastNotifiedSelectionStart_ = start;
    lastNotifiedSelectionEnd_ = end;
    inputMethod_->NotifySelectionChanged(start, end);
}

void UITextFieldHelper::OnEnterKeyAction() {
    UIText* text = GetNativeText();
    if (text == nullptr) {
        return;
    }
    if (!text->CanReplaceOnEnter()) {  // Enter only breaks the line in this text
        KeyEvent enter = KeyEvent::obtain(KeyEvent::KEY_DOWN, KeyCode::ENTER);
        enter.character = u'\n';
        TextKeyEventListener::GetInstance()->OnKeyDown(*text, enter);
        return;
    }
    UIComponent* next = FindNextEditable(*text, UIComponent::FOCUS_NEXT);
    if (next != nullptr && next != text) {
        StartInputAt(*next);
    } else {
        StopInputAt(*text);
    }
}

// Focus and blinking. ----------------------------------------------------------------------------

void UITextFieldHelper::OnFocusChanged(bool focused) {
    UIText* text = RequireText(__func__);
    if (text == nullptr) {
        return;
    }
    EndAllBatches();
    if (focused) {
        MakeBlink();
    } else {
        text->StopBlink();
    }
}

void UITextFieldHelper::OnWindowFocusChanged(bool focused) {
    if (focused) {
        MakeBlink();
        return;
    }
    if (UIText* text = GetNativeText()) {
        text->StopBlink();
    }
    EndAllBatches();
}

void UITextFieldHelper::MakeBlink() {
    UIText* text = RequireText(__func__);
    if (text != nullptr && ShouldBlink()) {
        text->StartBlink();
    }
}

bool UITextFieldHelper::ShouldBlink() const {
    const UIText* text = RequireText(__func__);
    return text != nullptr && text->IsCursorVisible() && text->IsFocused();
}

}  // namespace KIVO::QOR
