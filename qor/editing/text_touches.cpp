/*
 * Turns recognized gestures on a text into cursor moves, scrolling, selection and keyboard
 * requests. Follow runs beside the gesture functions and sees the raw touches: it measures the
 * speed, and flings at the last lift if StartScroll has marked a drag. So it must see that lift
 * before FinishScroll clears the mark. Taps and long presses share one flag for the first click
 * since the focus came. A long press selects first, and its moves then extend the range that was
 * selected when they began.
 */
#include "qor/editing/text_touches.h"

#include <algorithm>

#include "base/numbers.h"
#include "qor/editing/focus_walk.h"
#include "qor/editing/text_bubbles.h"
#include "qor/editing/text_selection.h"
#include "qor/editing/ui_text_field_helper.h"
#include "qor/event/touch_event.h"
#include "qor/label/text_log.h"
#include "qor/scroll/scroller.h"

namespace KIVO::QOR {

TextTouches::TextTouches(UIText& text, TextBubbles& bubbles, TextSelection& selection)
    : text_(text), bubbles_(bubbles), selection_(selection) {}

void TextTouches::Follow(TouchAction action, Vector2<float> point, Scroller* scroller) {
    // Comes before the null check, so a mark left by an earlier drag is dropped even without a
    // scroller.
    if (action == TouchAction::FIRST_DOWN) {
        scrolling_ = false;
    }
    if (scroller == nullptr) {
        return;
    }
    if (action == TouchAction::FIRST_DOWN) {
        // A fresh detector keeps the moves of the previous touch out of the new speed.
        velocityDetector_.emplace();
        scroller->AbortAnimation();
        return;
    }
    // Without a first touch that came with a scroller, there is nothing to measure, so later moves
    // and lifts are ignored.
    if (!velocityDetector_) {
        return;
    }
    if (action == TouchAction::MOVE) {
        velocityDetector_->Add(TruncToInt(point.x), TruncToInt(point.y));
    } else if (action == TouchAction::LAST_UP) {
        const Vector2<int> velocity = velocityDetector_->GetFlingVelocity();
        velocityDetector_.reset();
        if (scrolling_ && !text_.IsEditable() && text_.CanDoTextScroll()) {
            Fling(*scroller, velocity);
        }
    }
}

void TextTouches::Fling(Scroller& scroller, Vector2<int> velocity) {
    const Sides range = text_.GetScrollRangeRect();
    // Flings along one axis only: a finger velocity of (300, -1200) becomes (0, 1200) in a
    // multi-line text and (-300, 0) in a single line. The saturating subtraction keeps the
    // negation of the lowest int from overflowing.
    const bool vertical = text_.IsMultipleLine();
    // The text moves with the finger, so its scroll position changes in the opposite direction.
    scroller.Fling(text_.GetScrollX(), text_.GetScrollY(),
                   vertical ? 0 : SaturatingSubtract(0, velocity.x),
                   vertical ? SaturatingSubtract(0, velocity.y) : 0, range.left, range.right,
                   range.top, range.bottom);
}

void TextTouches::OnFocusLost() {
    clicked_ = false;
    hasShownKeyboard_ = false;
    // Otherwise a step still to come could change the selection after the focus is gone.
    edgeStepper_.Stop();
}

// Taps. ------------------------------------------------------------------------------------------

void TextTouches::PlaceCursor(Vector2<double> point) {
    // Returns before the first click is consumed, so a tap without the focus does not use it up.
    if (!text_.IsFocused()) {
        return;
    }
    if (text_.IsEditable()) {
        bubbles_.ShowAfterTouch();
    }
    // ConsumeFirstClick stands on the left so that the click counts even if auto-select is off.
    // Switching it on later then does not make a later click select all.
    if (ConsumeFirstClick() && selection_.IsAutoSelect()) {
        text_.SelectAllText();
        return;
    }
    const uint32_t offset = text_.GetCursorOffsetByCoordinates(point);
    text_.SetSelectText(offset, offset);
}

void TextTouches::FinishTap() {
    ignoresLongPressEnd_ = false;
    ShowKeyboard();
}

void TextTouches::ShowKeyboard() {
    if (text_.IsEditable()) {
        // Records the request, whatever becomes of it.
        hasShownKeyboard_ = true;
        text_.RequestInputMethodShowKeyboard();
    }
}

// Drags. -----------------------------------------------------------------------------------------

void TextTouches::StartScroll() {
    scrolling_ = true;
}

void TextTouches::Scroll(const DragInfo& info) {
    // Truncation drops fractions and does not carry them over: a delta of 12.7 scrolls by -12, and
    // one of 0.6 not at all.
    const Vector2<int> step(TruncToInt(-info.deltaX), TruncToInt(-info.deltaY));
    if (text_.IsScrollable() && step != Vector2<int>()) {
        text_.ScrollTo(SaturatingAdd(text_.GetScrollX(), step.x),
                       SaturatingAdd(text_.GetScrollY(), step.y));
    }
}

void TextTouches::FinishScroll(const DragInfo& info) {
    scrolling_ = false;
    if (text_.IsEditable() && text_.IsHintShowing()) {
        text_.ScrollTo(0, 0);  // the cursor can't follow the drag: it stays before the hint
    }
    if (!text_.IsFocused()) {
        const Vector2<double>& point = info.updatePoint;
        const int x = TruncToInt(point.x);
        const int y = TruncToInt(point.y);
        // The edges count as inside. With a width of 200, x = 200 is over the text and 201 is not;
        // -0.5 truncates to 0 and is still over it.
        const bool isOverText = x >= 0 && x <= text_.GetWidth() && y >= 0 && y <= text_.GetHeight();
        if (info.wasCancelled || !isOverText) {
            return;
        }
        // The nearest cursor in view: one on a line that is partly hidden would scroll the text.
        const uint32_t offset = text_.FindNearestCursor(text_.GetCursorOffsetByCoordinates(point));
        text_.SetSelectText(offset, offset);
    }
    if (!selection_.IsActive() && adjustsCursor_) {
        text_.AdjustCursorPosition();  // if the cursor is out of view, moves it back into it
    }
    bubbles_.UpdateVisibility();
    TakeFocus(text_);
}

// Long presses. ----------------------------------------------------------------------------------

void TextTouches::ForgetLongPress() {
    scrolling_ = false;
    // A range left here would become the base that the next press extends.
    pressedRange_.reset();
    edgeStepper_.Stop();
}

void TextTouches::LongPress(Vector2<float> point) {
    UITextFieldHelper* editor = text_.GetEditor();
    if (editor != nullptr && !text_.IsTextDisplayedWithPassword()) {
        const bool isBesideText =
            text_.IsEditable() && text_.IsCursorVisible() && !text_.IsClickOnText(point);
        // A hook for editors of the application. The engine's own editor does nothing here.
        editor->PerformLongClick(isBesideText);
        if (isBesideText) {
            TakeFocus(text_);
            text_.SetSelectText(text_.Length(), text_.Length());
            return;
        }
    }
    SelectWord(point);
}

void TextTouches::SelectWord(Vector2<float> point) {
    // Takes the focus before the checks below, so even a text that can't be selected gets it. The
    // result is needed later: a press that brought the focus is not treated as one on the
    // selection.
    const bool tookFocus = TakeFocus(text_);
    if (bubbles_.IsDragged() || !selection_.IsSelectable()) {
        return;
    }
    if (ConsumeFirstClick() && selection_.IsAutoSelect()) {
        text_.SelectAllText();
        return;
    }
    if (!text_.IsClickOnText(point)) {  // there is no word beside the text
        bubbles_.ShowAfterTouch();
        bubbles_.UpdateVisibility();
        return;
    }

    const uint32_t offset = text_.GetCursorOffsetByCoordinates(point);
    TEXT_TRACE("Long push recognized position: %f %f cursor: %d", point.x, point.y, offset);
    if (!tookFocus && text_.IsClickInSelection(point)) {
        // The press is on the selection. Usually such a press drags the selection, and this
        // function is not called. But a hidden password can't be dragged, so the press moves the
        // cursor.
        text_.SetSelectText(offset, offset);
    } else if (UIText::IsPasswordTextInputType(text_.GetTextInputType())) {
        // Goes by the input type, so a password is selected as a whole even while it is displayed.
        text_.SelectAllText();
    } else {
        text_.FindWordByIndex(offset);  // selects the word
    }
}

void TextTouches::MoveLongPress(Vector2<float> point) {
    if (!selection_.IsActive()) {
        return;
    }
    // Taken once, at the first move. Reading it again after SelectTo has widened the selection
    // would keep the selection from shrinking when the finger returns.
    if (!pressedRange_) {
        pressedRange_ = selection_.GetRange();
    }
    // The callback reads `pressedRange_`, so whoever resets the range must also stop the stepper.
    edgeStepper_.Follow(text_, {point.x, point.y},
                        [this](const Vector2<double>& reached) { SelectTo(reached); });
}

void TextTouches::SelectTo(const Vector2<double>& point) {
    const uint32_t offset = text_.GetCursorOffsetByCoordinates(point);
    // The pressed range always stays selected. If it is 4 to 9, a finger at 15 selects 4 to 15,
    // one at 2 selects 2 to 9, and one at 6 selects 4 to 9.
    text_.SetSelectText(std::min(offset, pressedRange_->start),
                        std::max(offset, pressedRange_->end));
}

void TextTouches::FinishLongPress(bool wasCancelled) {
    pressedRange_.reset();
    edgeStepper_.Stop();
    if (!ignoresLongPressEnd_ && !wasCancelled) {
        ShowKeyboard();
    }
}

}  // namespace KIVO::QOR
