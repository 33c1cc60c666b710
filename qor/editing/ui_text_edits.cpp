// Changes a part of the source of a text component: inserts, deletes and replaces. The source is
// the text itself. What is shown may be a converted copy of it, or the hint.
#include <algorithm>

#include "qor/editing/editing.h"
#include "qor/editing/length_filter.h"
#include "qor/label/text_log.h"
#include "qor/label/ui_text.h"
#include "qor/text/rich/rich_text.h"
#include "qorcoreui_adapter/paint/qor_paint.h"

namespace KIVO::QOR {

namespace {

// Values for `moveOption` of QORPaint::MeasureOffsetForCursor.
constexpr unsigned STEP_NEXT = 0;
constexpr unsigned STEP_PREVIOUS = 2;

/// Returns the offset to which `steps` steps of the cursor lead from `offset`. Stops at the end of
/// the text.
uint32_t MoveByCursorSteps(const UIText& text, uint32_t offset, uint32_t steps, bool backward) {
    const uint32_t edge = backward ? 0 : text.Length();
    for (uint32_t step = 0; step < steps && offset != edge; ++step) {
        const int next = text.GetPaint()->MeasureOffsetForCursor(
            text.GetText(), 0, text.Length(), text.IsLayoutRtl(), offset,
            backward ? STEP_PREVIOUS : STEP_NEXT);
        if (next < 0 || static_cast<uint32_t>(next) == offset) {
            break;
        }
        offset = next;
    }
    return offset;
}

}  // namespace

// Adding. ----------------------------------------------------------------------------------------

void UIText::Append(const std::u16string& text) {
    const uint32_t length = Length();
    if (maxCharacters_ <= length) {
        TEXT_TRACE("Text Length Limit!");
        return;
    }
    const std::u16string_view added = FitToLimit(text, /*replaced=*/0);
    ReplaceRange({length, length}, added, length, static_cast<int>(added.size()));
}

void UIText::Insert(const std::u16string& text, uint32_t position) {
    if (!CheckEditable()) {
        return;
    }
    const uint32_t offset =
        std::min(position == AT_CURSOR ? GetCursorPosition() : position, Length());
    const TextRange range =
        IsTextSelected() ? editing_->selection.GetRange() : TextRange{offset, offset};
    const std::u16string added = FitInput(text, range.start, range.end);

    // If nothing of `text` may be added, the selection stays. But it is deleted if the source would
    // be full even without it: hosts may rely on that.
    const bool isRefused = added.empty() && !text.empty();
    const bool isFullWithoutSelection = Length() - range.Length() >= maxCharacters_;
    if (isRefused && (range.Length() == 0 || !isFullWithoutSelection)) {
        return;
    }
    MarkCursorMoved();  // so that the containers around the text scroll to the cursor
    ReplaceRange(range, added, position == AT_CURSOR ? range.start : position,
                 static_cast<int>(added.size()));
}

std::u16string UIText::FitInput(std::u16string text, uint32_t start, uint32_t end) const {
    end = std::min(end, Length());
    start = std::min(start, end);
    RunFilters(text, GetText(), {start, end});
    return std::u16string(FitToLimit(text, end - start));
}

void UIText::RunFilters(std::u16string& text, const std::u16string& dest,
                        TextRange replaced) const {
    for (const SharedDataPointer<InputFilter>& filter : *inputFilters_) {
        if (filter && !text.empty()) {
            filter->Filter(
                text, {0, static_cast<int32_t>(text.size())}, dest,
                {static_cast<int32_t>(replaced.start), static_cast<int32_t>(replaced.end)});
        }
    }
}

std::u16string_view UIText::FitToLimit(std::u16string_view text, uint32_t replaced) const {
    const uint32_t keptLength = Length() - replaced;
    const uint32_t room = maxCharacters_ - std::min(keptLength, maxCharacters_);
    return LengthFilter::Head(text, room);
}

// Deleting and replacing. ------------------------------------------------------------------------

void UIText::Delete(uint32_t count, bool backward, uint32_t position) {
    if (!CheckEditable() || count == 0) {
        return;
    }
    if (position == AT_CURSOR) {
        // Without the focus, a cursor at 0 stands for the end of the text: a new field has its
        // cursor at 0, and the first focus moves it to the end.
        position = GetCursorPosition() == 0 && !IsFocused() ? Length() : GetCursorPosition();
    }
    MarkCursorMoved();
    // The observers get the requested count, even if fewer units are deleted.
    const auto observedCount = static_cast<int>(-count);
    if (IsTextSelected()) {
        ReplaceRange(editing_->selection.GetRange(), {}, position, observedCount);
        return;
    }
    const uint32_t from = std::min(position, Length());
    const uint32_t to = MoveByCursorSteps(*this, from, count, backward);
    TEXT_TRACE("minus from:%d to:%d", from, to);
    ReplaceRange({std::min(from, to), std::max(from, to)}, {}, position, observedCount);
}

void UIText::DeleteText(uint32_t start, uint32_t end) {
    if (!CheckEditable() || start == end) {
        return;
    }
    const auto [low, high] = std::minmax(start, end);
    // If the range ends beyond the text, a rich text deletes nothing, and a plain text deletes up
    // to its end.
    if (isRichText_ && !RichText::CheckRange(Length(), low, high)) {
        return;
    }
    if (low > Length()) {
        TEXT_ERROR("the start position to be deleted is out of range! ");
        return;
    }
    MarkCursorMoved();
    ReplaceRange({low, std::min(high, Length())}, {}, start, static_cast<int>(low - high));
}

void UIText::Replace(const std::u16string& text, uint32_t start, uint32_t end) {
    // If `start` is behind `end`, `low` equals `end`: the text is inserted there.
    const uint32_t low = std::min(start, end);
    if (!CheckEditable() || (isRichText_ && !RichText::CheckRange(Length(), low, end))) {
        return;
    }
    if (low > Length()) {
        TEXT_ERROR("the start position to be replaced is out of range!");
        return;
    }
    MarkCursorMoved();
    // Unlike after the other edits, the observers get a positive count if the text has become
    // shorter. Hosts rely on it.
    ReplaceRange({low, std::min(end, Length())}, text, low,
                 static_cast<int>(end - low - text.size()));
}

// The steps that all edits share. ----------------------------------------------------------------

bool UIText::CheckEditable() const {
    if (!IsEditable()) {
        TEXT_TRACE("IsEditable() is false!Text not support editing currently.");
    }
    return IsEditable();
}

/// The observers get `observedStart` and `observedCount`, which may differ from the range that has
/// changed. Hosts rely on these numbers.
void UIText::ReplaceRange(TextRange range, std::u16string_view text, uint32_t observedStart,
                          int observedCount) {
    // 1. Change the source. If its rich text was destroyed, continue with an empty plain text.
    const uint32_t oldLength = Length();
    if (richText_) {
        richText_->Replace(range.start, range.end, text);
    } else {
        if (std::exchange(isRichText_, false)) {
            text_.clear();
        }
        text_.replace(range.start, range.Length(), text);
    }

    // 2. Filter the whole source and show it.
    const std::optional unfiltered =
        inputFilters_->empty() ? std::nullopt : std::optional(GetText());
    OnTextUpdateInternal();

    // 3. Find out what to report. If the filters have changed the source, that is all of it, and
    //    the cursor is behind what they have left of the text before it.
    TextRange replaced = range;
    auto newLength = static_cast<uint32_t>(text.size());
    uint32_t cursor = range.start + newLength;
    const bool filtersChangedSource = unfiltered && *unfiltered != GetText();
    if (filtersChangedSource) {
        cursor = GetFilteredLength(unfiltered->substr(0, cursor));
        replaced = {0, oldLength};
        newLength = Length();
    }

    // 4. Report the change. The editor gets it first, since a listener may make the next change.
    //    The editor only records it, and informs the input method later.
    if (editing_ != nullptr) {
        editing_->bubbles.HideAfterTyping();
    }
    NotifyEditorOfTextChange(static_cast<int>(replaced.start), static_cast<int>(replaced.Length()),
                             static_cast<int>(newLength));
    cursor = std::min(cursor, Length());
    SetSelectText(cursor, cursor);
    NotifyTextObservers(observedStart, oldLength, observedCount);
}

uint32_t UIText::GetFilteredLength(std::u16string text) const {
    RunFilters(text, {}, {});
    return static_cast<uint32_t>(text.size());
}

// The text around the cursor or the selection. ---------------------------------------------------

std::u16string UIText::GetTextBeforeCursor(uint32_t count, uint32_t cursor) const {
    const uint32_t end = std::min(cursor, Length());
    count = std::min(count, end);
    return GetText().substr(end - count, count);
}

std::u16string UIText::GetTextAfterCursor(uint32_t count, uint32_t cursor) const {
    return GetText().substr(std::min(cursor, Length()), count);
}

std::u16string UIText::GetTextBeforeCursor(uint32_t count) const {
    return GetTextBeforeCursor(
        count, IsTextSelected() ? editing_->selection.GetRange().start : GetCursorPosition());
}

std::u16string UIText::GetTextAfterCursor(uint32_t count) const {
    return GetTextAfterCursor(
        count, IsTextSelected() ? editing_->selection.GetRange().end : GetCursorPosition());
}

}  // namespace KIVO::QOR
