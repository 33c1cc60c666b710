#pragma once

#include <optional>
#include <utility>

#include "qor/component/ui_component.h"
#include "qor/editing/edge_stepper.h"
#include "qor/editing/text_range.h"
#include "qor/gesture/velocity_detector.h"

namespace KIVO::QOR {

class Scroller;
class TextBubbles;
class TextSelection;
class UIText;

/// Lets taps, drags and long presses move the cursor, scroll, select, and show the keyboard. UIText
/// calls these functions:
///
/// - Each touch event: Follow.
/// - A tap: PlaceCursor, then FinishTap.
/// - A drag: StartScroll, Scroll with each move, and FinishScroll.
/// - A long press: ForgetLongPress, LongPress, MoveLongPress with each move, and FinishLongPress. A
///   press on the selection drags it instead: see TextDragAndDrop.
class TextTouches {
public:
    TextTouches(UIText& text, TextBubbles& bubbles, TextSelection& selection);

    /// Measures how fast the finger moves. If it lifts after a drag, flings the text, unless that
    /// is editable. Does nothing if `scroller` is null.
    void Follow(TouchAction action, Vector2<float> point, Scroller* scroller);

    /// Moves the cursor to `point`. The first click after the text got the focus selects all
    /// instead if TextSelection::IsAutoSelect.
    void PlaceCursor(Vector2<double> point);
    /// Shows the keyboard if the text is editable.
    void FinishTap();

    void StartScroll();
    void Scroll(const DragInfo& info);
    /// If the finger is lifted over a text without the focus, gives it the focus, and moves the
    /// cursor to the finger.
    void FinishScroll(const DragInfo& info);
    /// Sets whether the end of a drag moves a cursor that is out of view back into it.
    void SetAutoCursorAdjustment(bool on) { adjustsCursor_ = on; }

    /// Call it before a new press. Drops the state of an earlier press for which FinishLongPress
    /// was not called.
    void ForgetLongPress();
    /// Selects the word at `point`. In an editable text, a press beside the letters moves the
    /// cursor to the end of the text instead.
    void LongPress(Vector2<float> point);
    /// Extends what the press has selected to `point`.
    void MoveLongPress(Vector2<float> point);
    void FinishLongPress(bool wasCancelled);

    void OnFocusLost();
    /// Returns whether a tap or a long press has shown the keyboard since the text got the focus.
    bool HasShownKeyboard() const { return hasShownKeyboard_; }
    /// Called for the host. Until the next tap, the end of a long press does not show the keyboard.
    void IgnoreLongPressEnd() { ignoresLongPressEnd_ = true; }

private:
    /// Returns whether this is the first click since the text got the focus.
    bool ConsumeFirstClick() { return !std::exchange(clicked_, true); }
    /// Scrolls on after the finger has lifted. `velocity` is that of the finger.
    void Fling(Scroller& scroller, Vector2<int> velocity);
    void SelectWord(Vector2<float> point);
    void SelectTo(const Vector2<double>& point);
    void ShowKeyboard();

    UIText& text_;
    TextBubbles& bubbles_;
    TextSelection& selection_;
    std::optional<VelocityDetector> velocityDetector_;  // set while a finger is down
    std::optional<TextRange> pressedRange_;  // selected by the press before the finger moved
    EdgeStepper edgeStepper_;
    bool scrolling_ = false;  // the finger drags the text
    bool adjustsCursor_ = true;
    bool clicked_ = false;  // since the text got the focus
    bool hasShownKeyboard_ = false;
    bool ignoresLongPressEnd_ = false;
};

}  // namespace KIVO::QOR
