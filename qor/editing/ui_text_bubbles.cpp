// What a text component asks of the controller of the handles.
#include <algorithm>

#include "qor/editing/editing.h"
#include "qor/editing/ui_text_bubble_controller.h"
#include "qor/element/element.h"
#include "qor/label/ui_text.h"

namespace KIVO::QOR {

namespace {

// Keeps the looks of a text's handles in the text's editing state and passes changes on to one
// shared controller, which has a single current component at a time. Changes of look reach the
// controller only while this text is that component, and moves of a handle need focus as well.
// After a scroll, the places are updated first and visibility is decided last.
UITextBubbleController& Controller() {
    return *UITextBubbleController::GetInstance();
}

constexpr Bubble::BubbleType TypeOf(UIText::BubbleKind kind) {
    return static_cast<Bubble::BubbleType>(kind);
}

// TypeOf casts by number, so both enums must give their kinds equal values; renumbering just one
// of them stops the build here.
static_assert(TypeOf(UIText::CURSOR_BUBBLE) == Bubble::CURSOR &&
              TypeOf(UIText::LEFT_BUBBLE) == Bubble::LEFT &&
              TypeOf(UIText::RIGHT_BUBBLE) == Bubble::RIGHT);

}  // namespace

bool UIText::HasBubbles() const {
    // A plain label, which may live on any thread, never asks the controller.
    return editing_ != nullptr && Controller().IsCurrentComponentMatch(this);
}

// The drag state belongs to the shared controller, so a drag in another text must not count as one
// here.
bool UIText::IsBubbleDragged() const {
    return HasBubbles() && Controller().IsBubbleDragging();
}

// Their look. ------------------------------------------------------------------------------------

const UIText::BubbleLook& UIText::GetBubbleLook(BubbleKind kind) const {
    return GetEditing().bubbleLooks[kind];
}

void UIText::SetBubbleElement(BubbleKind kind, Element* element) {
    // Stored even while the controller serves another text, so GetBubbleElement finds it either
    // way.
    ProvideEditing().bubbleLooks[kind].element = element;
    if (!HasBubbles()) {
        return;
    }
    if (element != nullptr) {
        Controller().ArrangeBubbleElement(*element, TypeOf(kind));
    } else {
        Controller().ResetBubbleElement(TypeOf(kind));
    }
}

Element* UIText::GetBubbleElement(BubbleKind kind) const {
    Element* own = GetBubbleLook(kind).element.Get();
    return own != nullptr ? own : Controller().GetDefaultBubbleElement(TypeOf(kind));
}

void UIText::ResizeBubble(BubbleKind kind, int width, int height) {
    BubbleLook& look = ProvideEditing().bubbleLooks[kind];
    // Negative sizes become 0, so -5 by 20 is both stored and passed on as 0 by 20.
    width = look.width = std::max(width, 0);
    height = look.height = std::max(height, 0);
    if (HasBubbles()) {
        Controller().SetTargetBubbleSize(width, height, TypeOf(kind));
        // The place is worked out after the controller knows the new size, and only if the text
        // has focus.
        UpdateTargetCursorPosition(kind);
    }
}

// Their places, and whether they show. -----------------------------------------------------------

void UIText::UpdateTargetCursorPosition(BubbleKind kind) {
    if (IsFocused() && HasBubbles()) {
        Controller().UpdateCursorBubblePosition(TypeOf(kind));
    }
}

void UIText::UpdateSelectionBubble() {
    UpdateTargetCursorPosition(LEFT_BUBBLE);
    UpdateTargetCursorPosition(RIGHT_BUBBLE);
}

void UIText::UpdateCursorAndBubblePosition() {
    if (!IsFocused()) {
        return;
    }
    textSelected_ ? UpdateSelectionBubble() : UpdateCursorBubble();
    UpdateCursorAndBubbleVisibility();
}

void UIText::UpdateCursorAndBubbleVisibility() {
    // Without focus the cursor is hidden directly, since the controller may be serving another
    // text by then.
    if (!IsFocused()) {
        SetCursorVisibility(false, false);
    } else if (HasBubbles()) {
        Controller().UpdateCursorAndBubbleVisibility();
    }
}

void UIText::CaptureCursorBubble() {
    if (HasBubbles()) {
        Controller().HandleCaptured(true);
    }
}

void UIText::OnBubbleDragFinish() {
    // Has to run before the test below, which must see the selection as the drag left it. If
    // letters are still selected, the cursor stays off.
    UpdateTextSelectState();
    if (textSelected_) {
        return;
    }
    if (IsCursorShowable()) {
        StartCursor();
    }
    CaptureCursorBubble();
}

void UIText::OnScroll() {
    if (textSelected_) {
        UpdateSelectionBubble();
    } else if (IsCursorVisible()) {
        UpdateCursorBubble();
    }
    UpdateCursorAndBubbleVisibility();
}

}  // namespace KIVO::QOR
