/*
 * Passes the wishes of one text on to the controller that all texts share, with the address of the
 * text to tell whose bubbles they are. Calls that change or query the attached bubbles ask
 * AreAttached first, and so leave them alone while another text has them.
 */
#include "qor/editing/text_bubbles.h"

#include <algorithm>

#include "qor/editing/ui_text_bubble_controller.h"
#include "qor/element/element.h"

namespace KIVO::QOR {

namespace {

UITextBubbleController& Controller() {
    return *UITextBubbleController::GetInstance();
}

constexpr Bubble::BubbleType TypeOf(TextBubbles::Kind kind) {
    return static_cast<Bubble::BubbleType>(kind);
}

// TypeOf casts the number as it is, so both enums must number the three bubbles alike. If one of
// them is reordered, the build stops here.
static_assert(TypeOf(UIText::CURSOR_BUBBLE) == Bubble::CURSOR &&
              TypeOf(UIText::LEFT_BUBBLE) == Bubble::LEFT &&
              TypeOf(UIText::RIGHT_BUBBLE) == Bubble::RIGHT);

}  // namespace

void TextBubbles::Attach() {
    Controller().SetFocusedText(&text_);
}

void TextBubbles::Detach() {
    Controller().ClearFocusedText(&text_);
}

bool TextBubbles::AreAttached() const {
    return Controller().IsCurrentComponentMatch(&text_);
}

// The look. --------------------------------------------------------------------------------------

Element* TextBubbles::GetDefaultElement(Kind kind) {
    return Controller().GetDefaultBubbleElement(TypeOf(kind));
}

void TextBubbles::SetElement(Kind kind, Element* element) {
    // Stored before the check, so that GetLook also returns an element that was set while the
    // bubbles were detached.
    looks_[kind].element = element;
    if (!AreAttached()) {
        return;
    }
    if (element != nullptr) {
        Controller().ArrangeBubbleElement(*element, TypeOf(kind));
    } else {
        Controller().ResetBubbleElement(TypeOf(kind));
    }
}

void TextBubbles::Resize(Kind kind, int width, int height) {
    // Writes the clamped lengths back to the parameters, so that the controller gets what is
    // stored: -5 by 20 becomes 0 by 20 in both places.
    width = looks_[kind].width = std::max(width, 0);
    height = looks_[kind].height = std::max(height, 0);
    if (AreAttached()) {
        Controller().SetTargetBubbleSize(width, height, TypeOf(kind));
        UpdatePosition(kind);
    }
}

// Drags. -----------------------------------------------------------------------------------------

bool TextBubbles::IsDragged() const {
    // The controller knows only of a drag as such. Without the first check, a drag in another text
    // would count as one in this text.
    return AreAttached() && Controller().IsBubbleDragging();
}

bool TextBubbles::IsSelectionDragged() const {
    return AreAttached() && Controller().IsSelectionBubbleDragging();
}

// Position and visibility. -----------------------------------------------------------------------

void TextBubbles::SetOffsets(int start, int end) {
    if (AreAttached()) {
        // In a text of length 5, the offsets 2 and 9 become 2 and 5. A negative offset turns into
        // a huge unsigned number, and so into 5 too.
        Controller().SetCursorBubblePosition(std::min<uint32_t>(start, text_.Length()),
                                             std::min<uint32_t>(end, text_.Length()));
    }
}

void TextBubbles::UpdatePosition(Kind kind) {
    if (text_.IsFocused() && AreAttached()) {
        Controller().UpdateCursorBubblePosition(TypeOf(kind));
    }
}

void TextBubbles::UpdateVisibility() {
    if (!text_.IsFocused()) {
        text_.SetCursorVisibility(/*visible=*/false, /*force=*/false);
    } else if (AreAttached()) {
        Controller().UpdateCursorAndBubbleVisibility();
    }
}

void TextBubbles::FollowText() {
    if (text_.IsTextSelected()) {
        UpdatePosition(UIText::LEFT_BUBBLE);
        UpdatePosition(UIText::RIGHT_BUBBLE);
    } else {
        UpdatePosition(UIText::CURSOR_BUBBLE);
    }
    // Comes after the moves, since it hides the bubbles that are now out of view.
    UpdateVisibility();
}

void TextBubbles::ShowAfterTouch() {
    if (AreAttached()) {
        Controller().HandleCaptured(/*startTimer=*/true);  // the timer hides the cursor's bubble
    }
}

void TextBubbles::HideAfterTyping() {
    if (AreAttached()) {
        Controller().HideCursorBubbleAfterTyping();
    }
}

}  // namespace KIVO::QOR
