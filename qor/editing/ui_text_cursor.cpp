// The cursor of a text component, and the bubbles.
#include "base/call_if_set.h"
#include "base/numbers.h"
#include "qor/editing/editing.h"
#include "qor/label/text_log.h"
#include "qor/label/ui_text.h"
#include "qor/layer/ui_element_layer.h"

namespace KIVO::QOR {

// The layer. -------------------------------------------------------------------------------------

UIElementLayer* UIText::GetCursorLayer() const {
    // Runs the cursor of a text and its bubbles on top of an editing state that setters create
    // when first needed; without it, getters answer with defaults. Whether the cursor is wanted is
    // kept apart from whether it is drawn at the moment. Blinking starts only if the cursor is
    // wanted, the text is editable and nothing is selected. The offset in the text and the
    // position of the drawn layer are also set separately.
    return editing_ != nullptr ? editing_->cursor.GetLayer() : nullptr;
}

// An element passed while the cursor is not valid is dropped, not remembered for later, and null
// leaves the current element in place.
void UIText::SetTextCursorElement(Element* element) {
    if (!IsCursorValid() || element == nullptr) {
        return;
    }
    element->SetBlendMode(SkBlendMode::kDst);  // disables the element's tint
    GetCursorLayer()->SetElement(element, GetComponentState(), GetLayoutDirection());
}

Element* UIText::GetTextCursorElement() const {
    return IsCursorValid() ? GetCursorLayer()->GetElement() : nullptr;
}

void UIText::SetCursorPosition(Vector2<int> position) {
    if (IsCursorValid()) {  // moves only the drawn cursor, not its offset
        GetCursorLayer()->SetPosition(position);
    }
}

void UIText::SetCursorHeight(uint32_t offset) {
    if (IsCursorValid()) {
        GetCursorLayer()->SetHeight(DeterminCursorHeight(offset));
    }
}

// A line of 20 pixels with a cursor 6 pixels wide gives 20 + 6 = 26. The sum saturates, so a huge
// line height cannot wrap around to a negative one.
int UIText::DeterminCursorHeight(uint32_t offset) {
    // The cursor is higher than its line by its own width: half of that sticks out above the line,
    // and half below.
    return SaturatingAdd(GetLineHeightByOffset(offset), ConvertVp2Px(TextCursor::WIDTH_VP));
}

// Relies on the rule that an editable text has its editing state, as IsCursorVisible does too.
// Code that sets editable_ must keep this rule, because editing_ is not checked here.
int UIText::GetCursorWidth() const {
    return editable_ ? editing_->cursor.GetWidth() : 0;
}

// The offset. ------------------------------------------------------------------------------------

void UIText::SetCursorPosition(uint32_t offset) {
    // Takes an offset in the text, unlike the overload for a Vector2, which moves the drawn layer.
    GetOrCreateEditing().cursor.SetOffset(offset);
}

uint32_t UIText::GetCursorPosition() const {
    // A text without editing state gives the same 0 as one whose cursor stands at the start.
    return editing_ != nullptr ? editing_->cursor.GetOffset() : 0;
}

void UIText::SetOnCursorChangeCallback(const std::function<void(uint32_t, uint32_t)>& callback) {
    GetOrCreateEditing().onCursorChange = callback;
}

void UIText::OnCursorChange(uint32_t offset) {
    if (editing_ != nullptr) {
        CallIfSet(editing_->onCursorChange, offset, offset);  // hosts get the offset twice
    }
}

// Showing and blinking. --------------------------------------------------------------------------

bool UIText::IsCursorVisible() const {
    // Stays true during the dark half of a blink, because it tells whether the cursor is wanted,
    // not whether it is drawn.
    return editable_ && editing_->cursor.IsWanted();
}

bool UIText::IsCursorShowable() const {
    return IsCursorVisible() && IsEditable() && !IsTextSelected();
}

void UIText::SetCursorVisible(bool visible) {
    // Only showing needs an editor; hiding is accepted without one.
    if (visible && GetEditor() == nullptr) {
        TEXT_WARN("Set cursor visible fail.");
        return;
    }
    // Has to precede StartCursor, which reads this wish through IsCursorShowable. Without focus
    // the wish is just stored.
    GetOrCreateEditing().cursor.SetWanted(visible);
    if (IsFocused()) {
        if (visible) {
            StartCursor();
        } else {
            StopCursor();
        }
        editing_->bubbles.UpdateVisibility();
    }
}

void UIText::SetCursorVisibility(bool visible, bool force) {
    if (editing_ != nullptr) {
        editing_->cursor.SetVisibility(visible, force);
    }
}

void UIText::ShowCursor() {
    if (IsCursorVisible()) {
        SetCursorVisibility(true, /*force=*/false);
    }
}

void UIText::HideCursor() {
    if (editing_ != nullptr) {
        editing_->cursor.Hide();
    }
}

void UIText::StartCursor() {
    // Passing this test also proves that editing_ is set, so the call below needs no check of its
    // own.
    if (!IsCursorShowable()) {
        TEXT_WARN("can not show cursor, timer can not started: %d %d %d", IsCursorVisible(),
                  IsEditable(), IsTextSelected());
        return;
    }
    editing_->cursor.StartBlinking();
}

void UIText::StartBlink() {
    // A cursor that already blinks is left alone, so repeated calls request no further text
    // updates. IsCursorVisible comes first because it guards the use of editing_.
    if (!IsCursorVisible() || IsTextSelected() || editing_->cursor.IsBlinking() ||
        GetSceneRoot() == nullptr) {
        return;
    }
    OnTextUpdateInternal();  // the next layout scrolls to the cursor
    ShowCursor();
    StartCursor();
}

void UIText::StopBlink() {
    // Blinking stops even if the cursor is no longer wanted; hiding it and showing the source
    // again depend on that wish.
    if (editing_ != nullptr) {
        editing_->cursor.StopBlinking();
    }
    if (IsCursorVisible()) {
        SetCursorVisibility(false, /*force=*/false);
        ShowSource();  // callers may rely on the input filters, which run again here
    }
}

void UIText::OnCursorTimer() {
    if (editing_ != nullptr) {
        editing_->cursor.Blink();
    }
}

// The bubbles. -----------------------------------------------------------------------------------

UIText::BubbleLook UIText::GetBubbleLook(BubbleKind kind) const {
    return editing_ != nullptr ? editing_->bubbles.GetLook(kind) : BubbleLook();
}

void UIText::SetBubbleElement(BubbleKind kind, Element* element) {
    GetOrCreateEditing().bubbles.SetElement(kind, element);
}

Element* UIText::GetBubbleElement(BubbleKind kind) const {
    // Null here covers both a text without editing state and one that has no element of its own
    // for this kind.
    Element* own = GetBubbleLook(kind).element.Get();
    return own != nullptr ? own : TextBubbles::GetDefaultElement(kind);
}

void UIText::ResizeBubble(BubbleKind kind, int width, int height) {
    GetOrCreateEditing().bubbles.Resize(kind, width, height);
}

void UIText::OnBubbleDragFinish() {
    Editing& editing = GetOrCreateEditing();
    editing.selection.UpdateActive();  // an empty selection was active only during the drag
    // If both ends were dragged together, say to 3 and 3, nothing counts as selected any more, so
    // the cursor blinks again and its bubble may show. A selection that still holds letters ends
    // the work here.
    if (IsTextSelected()) {
        return;
    }
    if (IsCursorShowable()) {
        StartCursor();
    }
    editing.bubbles.ShowAfterTouch();
}

void UIText::OnAbsPositionChange() {
    if (editing_ != nullptr && IsFocused()) {
        editing_->bubbles.FollowText();
    }
}

}  // namespace KIVO::QOR
