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

/// What taps, drags and long presses do to a text once the component has had them.
class TextTouches {
public:
    TextTouches(UIText& text, TextBubbles& bubbles, TextSelection& selection);

    /// Flings a text that is not editable when the finger lifts; not without a scroller.
    void Follow(TouchAction action, Vector2<float> point, Scroller* scroller);

    /// Places the cursor, or selects all with the first click after the focus came.
    void PlaceCursor(Vector2<double> point);
    /// Brings the keyboard.
    void FinishTap();

    void StartScroll();
    void Scroll(const DragInfo& info);
    void FinishScroll(const DragInfo& info);
    /// Whether each drag of the text ends with a cursor in view.
    void SetAutoCursorAdjustment(bool on) { adjustsCursor_ = on; }

    /// Forgets a long press that was cancelled, and so has reported no end.
    void ForgetLongPress();
    /// Selects the word there, or goes to the end of a field that is pressed beside its text.
    void LongPress(Vector2<float> point);
    /// Selects from what the press had selected to the finger.
    void MoveLongPress(Vector2<float> point);
    void FinishLongPress(bool takenAway);

    void OnFocusLost();
    /// Whether a tap has brought the keyboard since the focus came.
    bool IsFocusedByTap() const { return focusedByTap_; }
    /// Until the next tap, the end of a long press brings no keyboard.
    void IgnoreLongPressEnd() { ignoresLongPressEnd_ = true; }

private:
    /// Returns whether this is the first click since the focus came.
    bool ConsumeFirstClick() { return !std::exchange(clicked_, true); }
    void SelectWord(Vector2<float> point);
    void SelectTo(const Vector2<double>& point);
    void BringKeyboard();

    UIText& text_;
    TextBubbles& bubbles_;
    TextSelection& selection_;
    std::optional<VelocityDetector> velocityDetector_;  // while a finger is down
    std::optional<TextRange> pressSelected_;            // by a long press, before it moved
    EdgeStepper edgeStepper_;
    bool scrolling_ = false;  // with the finger
    bool adjustsCursor_ = true;
    bool clicked_ = false;  // since the focus came
    bool focusedByTap_ = false;
    bool ignoresLongPressEnd_ = false;
};

}  // namespace KIVO::QOR
