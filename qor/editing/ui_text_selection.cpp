// The selection of a text component, and what follows when it changes.
#include <algorithm>
#include <utility>

#include "base/numbers.h"
#include "qor/device/audio_manager.h"
#include "qor/editing/editing.h"
#include "qor/editing/ui_text_bubble_controller.h"
#include "qor/editing/ui_text_field_helper.h"
#include "qor/label/text_log.h"
#include "qor/label/ui_text.h"
#include "qor/text/paragraph/const_layout.h"
#include "qor/text/ui_text_layer.h"

namespace KIVO::QOR {

void UIText::SetTextSelectable(bool selectable) {
    if (selectable == textSelectable_) {
        return;
    }
    textSelectable_ = selectable;
    CreateSelectionIfNeeded();
    SetScrollable(true);
    SetClickable(true);
    SetLongClickable(selectable);
    if (selectable) {
        SetFocusableInTouchMode(true);
    } else {
        SetFocusable(0);
        CancelSelection();
    }
}

// Reading it. ------------------------------------------------------------------------------------

void UIText::CreateSelectionIfNeeded() {
    std::unique_ptr<Selection>& selection = ProvideEditing().selection;
    if (selection == nullptr) {
        selection = std::make_unique<Selection>();
        selection->SetSelectionCallback([this] { CheckSelectionChangeState(); });
    }
}

Selection* UIText::GetSelection() {
    CreateSelectionIfNeeded();
    return editing_->selection.get();
}

int UIText::GetSelectionStart() {
    return GetSelection()->GetSelectionStart();
}

int UIText::GetSelectionEnd() {
    return GetSelection()->GetSelectionEnd();
}

UIText::Range UIText::GetSelectedRange() {
    const auto cut = [this](int offset) {
        return std::min<uint32_t>(std::max(offset, 0), Length());
    };
    const uint32_t start = cut(GetSelectionStart());
    const uint32_t end = cut(GetSelectionEnd());
    return {std::min(start, end), std::max(start, end)};
}

std::u16string UIText::GetSelectedText() {
    const Range range = GetSelectedRange();
    return GetText().substr(range.start, range.Length());
}

std::shared_ptr<ConstLayout> UIText::GetCurrentLayout() {
    if (layout_ == nullptr || IsHintShowing()) {
        return nullptr;
    }
    if (textLayer_->GetLayoutDirtyFlag() != UITextLayer::LayoutDirty::NOTHING) {
        const int measured = RestOf(GetContentMeasuredWidth(), GetNonTextWidth());
        MakeLayoutFor(measured > 0 ? measured : INT_MAX);  // a text that was empty has no width
    }
    return layout_;
}

// Setting it. ------------------------------------------------------------------------------------

bool UIText::SetSelectText(uint32_t start, uint32_t end) {
    if (start > Length()) {
        TEXT_TRACE("%s Invalid Start, would fix to 0: %d", start);
        start = 0;
    }
    if (end > Length()) {
        TEXT_TRACE("%s Invalid end, would fix to 0: %d", end);
        end = 0;
    }
    GetSelection()->SetSelection(static_cast<int>(start), end);
    return true;
}

bool UIText::SetSelectText(uint32_t start, uint32_t end, Colors::RgbColor color) {
    const bool any = (start > Length() ? 0 : start) != (end > Length() ? 0 : end);
    SetSelected(any);
    if (any) {
        PlaySound(Audio::SOUND_CLICK);
    }
    GetSelection()->SetColor(color);
    return SetSelectText(start, end);
}

bool UIText::SelectAllText() {
    const uint32_t length = Length();
    SetSelectText(0, length);
    return length > 0;
}

void UIText::FindWordByIndex(uint32_t index) {
    constexpr std::u16string_view SEPARATORS = u" \n";
    const std::u16string_view text = GetText();
    const size_t at = std::min<size_t>(index, text.size());
    size_t start = text.substr(0, at).find_last_of(SEPARATORS) + 1;  // 0 without one
    const size_t end = std::min(text.find_first_of(SEPARATORS, at), text.size());
    if (start == end && start > 0 && text[start - 1] == u' ') {
        --start;
    }
    SetSelectText(static_cast<uint32_t>(start), static_cast<uint32_t>(end));
}

void UIText::SetAutoSelectEnabled(bool enabled) {
    ProvideEditing().selectAll = enabled;
}

bool UIText::IsAutoSelectEnabled() const {
    return GetEditing().selectAll;
}

void UIText::CancelSelection() {
    if (textSelected_) {
        SetSelectText(GetCursorPosition(), GetCursorPosition());  // NO_CURSOR counts as 0
    }
}

// What follows. ----------------------------------------------------------------------------------

void UIText::CheckSelectionChangeState() {
    if (!IsFocused()) {
        ShowSelectionWithoutFocus();
    } else if (IsEditable() && GetSelectionStart() == Selection::NONE) {
        SetSelectText(Length(), Length());  // which comes back here
    } else {
        ShowSelectionWithFocus();
    }
}

void UIText::ShowSelectionWithFocus() {
    const int start = GetSelectionStart();
    const int end = GetSelectionEnd();
    const auto [low, high] = std::minmax(start, end);
    Editing& editing = *editing_;
    const bool gainsFocus = editing.forceNotify;
    TEXT_TRACE("%s new select: %d %d [%d %d] pre: %d %d", start, end, low, high, editing.lastStart,
               editing.lastEnd);

    // 1. A text of another window may have taken the handles.
    UITextBubbleController& controller = *UITextBubbleController::GetInstance();
    const bool usesBubbles = IsEditable() || textSelectable_;
    if (usesBubbles && !HasBubbles()) {
        controller.SetFocusedText(this);
        editing.forceNotify = true;
    }

    // 2. The highlight.
    textLayer_->SetSelection(start, end, editing.selection->GetColor());
    UpdateTextSelectState();
    if (!textSelected_ && start != Selection::NONE) {
        SetCursorPosition(static_cast<uint32_t>(start));
    }
    if (low == editing.lastStart && high == editing.lastEnd && !editing.forceNotify) {
        UpdateCursorAndBubblePosition();
        return;
    }

    // 3. Handles, scrolling and editor. The listener of each may select anew.
    const int moved = low == editing.lastStart ? high : low;
    editing.lastStart = low;
    editing.lastEnd = high;
    editing.forceNotify = false;
    if (HasBubbles()) {
        controller.SetCursorBubblePosition(std::min<uint32_t>(low, Length()),
                                           std::min<uint32_t>(high, Length()));
    }
    // With the focus the text stays: the finger that gave it means what stands there now.
    if (usesBubbles && scrollable_ && (textSelected_ || !gainsFocus)) {
        MoveToPosition(moved);
    }
    OnSelectionChanged();
}

void UIText::ShowSelectionWithoutFocus() {
    const int low = std::min(GetSelectionStart(), GetSelectionEnd());
    TEXT_TRACE("%s focus lost, only update visibility: %d %d", GetSelectionStart(),
               GetSelectionEnd());
    if (layout_ != nullptr) {
        textLayer_->SetSelection(low, low, GetSelection()->GetColor());
    }
    HideCursor();
    textSelected_ = GetSelectionStart() != GetSelectionEnd();
    if (!textSelected_ && low != Selection::NONE && std::cmp_not_equal(low, GetCursorPosition())) {
        SetCursorPosition(static_cast<uint32_t>(low));
        MoveToPosition(low);
    }
}

void UIText::UpdateTextSelectState() {
    textSelected_ =
        GetSelectionStart() != GetSelectionEnd() ||
        (HasBubbles() && UITextBubbleController::GetInstance()->IsSelectionBubbleDragging());
}

void UIText::OnSelectionChanged() {
    if (IsFocused() && IsCursorShowable()) {
        StartCursor();
    }
    if (UITextFieldHelper* editor = GetEditor()) {
        editor->NotifySelectionChanged();
    }
}

}  // namespace KIVO::QOR
