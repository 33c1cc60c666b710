#pragma once

#include <array>
#include <memory>
#include <optional>
#include <utility>

#include "base/delayed_ref_singleton.h"
#include "qor/editing/bubble.h"
#include "qor/editing/edge_stepper.h"
#include "qorcoreui/timer/vsync_timer.h"

namespace KIVO::QOR {

class UIText;

/// Owns the three bubbles of the process: one for the cursor, and one for each end of a selection.
/// They are attached to one text at a time, the focused text. UI thread only.
///
/// 1. When a text gets the focus, SetFocusedText adds the bubbles to the root of its scene.
/// 2. When its selection changes, SetCursorBubblePosition moves the bubbles to the new offsets.
///    When the text moves or scrolls, UpdateCursorBubblePosition lets them follow.
/// 3. After either, UpdateCursorAndBubbleVisibility shows the bubbles that the text needs, and
///    hides the others. The cursor's bubble shows only for some seconds after a touch: see
///    HandleCaptured.
/// 4. While the user drags a bubble, the controller sets the selection of the text, which leads to
///    step 2.
///
/// Without a focused text, functions that need one log an error and do nothing.
class UITextBubbleController {
public:
    using BubbleType = Bubble::BubbleType;

    /// The dragged bubble: a BubbleType, or NONE.
    enum class HandleType : int { CURSOR = 0, LEFT = 1, RIGHT = 2, NONE = 3 };
    /// The stage of a drag, or of a long press, which drags a bubble too. IsBubbleDragging relies
    /// on the order.
    enum class HandleState : int {
        IDLE = 0,
        DRAG_STARTED = 2,
        DRAG_MOVED = 3,
        LONG_PRESS_STARTED = 4,
        LONG_PRESS_MOVED = 5,
        DRAG_ENDED = 6,
        LONG_PRESS_ENDED = 7,
    };

    static constexpr int CURSOR_BUBBLE_TIMEOUT_MS = 5000;
    /// If the finger rests for this time, the drag ends.
    static constexpr int DRAG_TIMEOUT_MS = 1000;

    /// Never null.
    static UITextBubbleController* GetInstance();

    // The focused text. ---------------------------------------------------------------------------

    /// Attaches the bubbles to `text`, and so takes them from any other. Null is ignored.
    void SetFocusedText(UIText* text);
    /// Removes the bubbles if `text` has them. Does not call any function of the text, which may be
    /// in its destructor.
    void ClearFocusedText(UIText* text);
    UIText* GetFocusedText() const { return RequireText(__func__); }
    /// Despite its name, returns whether no text has the bubbles.
    bool IsInvalid() const { return focusedText_ == nullptr; }
    bool IsCurrentComponentMatch(const UIText* text) const { return text == focusedText_; }
    /// Makes the bubbles the last children of the root, and gives them the text's look.
    void AddBubble();
    void RemoveBubble();
    /// Despite its name, adds the bubbles that have lost their parent to the root again.
    void CheckBubbleParentState();

    // The bubbles and their look. -----------------------------------------------------------------

    /// Never null. Left and right exchange their objects when one is dragged past the other.
    Bubble* GetTargetBubble(BubbleType type);
    int GetTargetBubbleCursor(BubbleType type) { return GetTargetBubble(type)->GetCursorOffset(); }
    /// Gives the bubbles the elements that the focused text has stored for them.
    void UpdateBubbleElement();
    /// Gives the bubbles the sizes that the focused text has stored for them.
    void UpdateBubbleSize();
    /// Despite its name, sets the element that the knob of the bubble shows.
    void ArrangeBubbleElement(Element& element, BubbleType type) {
        GetTargetBubble(type)->ArrangeBubbleElement(element);
    }
    void ResetBubbleElement(BubbleType type) { GetTargetBubble(type)->ResetBubbleElement(); }
    Element* GetBubbleElement(BubbleType type) { return GetTargetBubble(type)->GetBubble(); }
    Element* GetDefaultBubbleElement(BubbleType type) {
        return GetTargetBubble(type)->GetDefaultBubble();
    }
    /// Sets the size of the knob. A negative length stands for the default.
    void SetTargetBubbleSize(int width, int height, BubbleType type);
    /// Unlike SetTargetBubbleSize, sets the width of the frame around the knob.
    void SetTargetBubbleWidth(int width, BubbleType type) {
        GetTargetBubble(type)->SetWidth(width);
    }
    /// Sets the height of that frame.
    void SetTargetBubbleHeight(int height, BubbleType type) {
        GetTargetBubble(type)->SetHeight(height);
    }

    // Position. -----------------------------------------------------------------------------------

    // Functions that move the cursor's bubble also move the cursor of the text.

    /// Moves the bubbles to the ends of a new selection, or to a new cursor.
    void SetCursorBubblePosition(unsigned start, unsigned end);
    /// Moves a bubble to an offset, which is clamped to the text. If the text is not editable, logs
    /// a warning for the cursor's bubble and leaves it where it is.
    void SetBubbleCursorOffset(unsigned offset, BubbleType type);
    /// Moves the bubble to its offset, unless the user drags it.
    void UpdateCursorBubblePosition(Bubble& bubble);
    void UpdateCursorBubblePosition(BubbleType type) {
        UpdateCursorBubblePosition(*GetTargetBubble(type));
    }
    /// Despite its name, changes `position` from the point of an offset to the top left corner of a
    /// cursor there. If the cursor sticks out of the text at one side, moves it inside and sets
    /// `shift` to the distance.
    void CalculateFixWidth(Vector2<int>& position, int& shift) const;

    // Visibility. ---------------------------------------------------------------------------------

    /// Shows the cursor and the bubbles that the state of the text calls for, if they are in view.
    /// Hides the others.
    void UpdateCursorAndBubbleVisibility();
    /// Shows or hides a bubble. For CURSOR, also shows or hides the cursor. The cursor's bubble
    /// itself shows only for a while after HandleCaptured.
    void SetBubbleAndCursorVisibility(bool visible, BubbleType type);
    /// Shows or hides only the bubble. It stays invisible while IsCovered returns true.
    void SetBubbleVisibility(bool visible, BubbleType type);
    bool IsTargetBubbleVisible(BubbleType type);
    bool IsBubbleShowing();
    /// Call it when the text was touched. From then on, the cursor's bubble may show. With
    /// `startTimer`, it may show only for CURSOR_BUBBLE_TIMEOUT_MS.
    void HandleCaptured(bool startTimer);

    /// Despite its name, hides the bubbles that are scrolled out of view.
    void CheckCursorBubbleRangeState();
    /// Hides the cursor's bubble or, if text is selected, the other two.
    void HideCurrentBubble();
    /// Despite its name, hides the bubbles that are visible. That of the cursor stays hidden until
    /// the next HandleCaptured.
    void HandleEnded();
    /// Hides the cursor's bubble, unless the user drags a bubble.
    void HideCursorBubbleAfterTyping();

    // Dragging. -----------------------------------------------------------------------------------

    bool IsBubbleDragging() const {
        return dragState_ >= HandleState::DRAG_STARTED && dragState_ < HandleState::DRAG_ENDED;
    }
    /// Returns whether the user drags the left or the right bubble.
    bool IsSelectionBubbleDragging() const {
        return IsBubbleDragging() && (IsDragged(Bubble::LEFT) || IsDragged(Bubble::RIGHT));
    }

    /// Returns whether something lies over the letter that a bubble points at.
    bool IsCovered(const Bubble& bubble) const;

    // Called by the bubbles for their gestures. A tap has no effect.
    void NotifyBubbleTapUp(const TapUpDownInfo& /*info*/) const { RequireText(__func__); }
    /// Called when a dragged shadow is dropped on a bubble. Passes that on to the text.
    void NotifyShadowComponentDrop(const LongPressInfo& info);
    void NotifyBubbleLongPressStart(const LongPressInfo& info, BubbleType type);
    void NotifyBubbleLongPressMotion(const LongPressInfo& info);
    void NotifyBubbleLongPressEnd(const LongPressInfo& info, BubbleType type);

private:
    friend class DelayedRefSingleton<UITextBubbleController>;

    UITextBubbleController() = default;

    /// Returns the focused text. If there is none, logs an error that names `operation`.
    UIText* RequireText(const char* operation) const;
    UIComponentContainer* RequireRoot(const char* operation) const;
    /// Creates the bubbles when they are first needed.
    void InitBubbleController();
    /// Moves the bubble to its offset, `shift` pixels further right in the text. Unlike
    /// UpdateCursorBubblePosition, does not move the cursor.
    void UpdateBubblePosition(Bubble& bubble, int shift);
    /// Despite its name, adds the bubbles to the root again if `bubble` has lost its parent.
    /// Otherwise only logs the state of `bubble`.
    void CheckBubbleState(Bubble& bubble);
    bool IsOutOfRange(BubbleType type) const;
    /// Despite its name, hides the bubble if it is scrolled out of view.
    void CheckTargetCursorBubbleRangeState(BubbleType type);
    void OnCursorBubbleTimer();
    /// Hides the cursor's bubble before its time is over.
    void HideCursorBubble();
    /// Returns the upper and the lower end of the stem of a bubble at `offset`, on the screen. The
    /// stem lies `shift` pixels further right in the text.
    std::pair<Vector2<int>, Vector2<int>> GetStemAt(unsigned offset, int shift) const;
    int GetStemLengthAt(unsigned offset) const;

    bool IsDragged(BubbleType type) const { return draggedType_ == static_cast<HandleType>(type); }
    Bubble& GetDraggedBubble() { return *GetTargetBubble(static_cast<BubbleType>(draggedType_)); }
    // The steps of a drag. See ui_text_bubble_controller_dragging.cpp.
    void ConfigureBubbleListener(Bubble& bubble, OnDragListener& listener);
    void OnBubbleDragStart(const DragInfo& info, BubbleType type);
    void OnBubbleDragUpdate(const DragInfo& info);
    void OnBubbleDragEnd(BubbleType type);
    void InternalDragBubbleStartAction(const Vector2<double>& point);
    void InternalDragBubbleUpdateAction(const Vector2<double>& point);
    void InternalDragBubbleEndAction();
    void DragCursorTo(const Vector2<double>& point);
    void ResolveNewBubbleOffset(unsigned offset, BubbleType type);
    void CheckAndSwapBubble(unsigned leftOffset, unsigned rightOffset);
    void ResetBubbleDragTimer();
    void OnBubbleDragTimer();
    /// Ends the drag, if there is one, without calling the text.
    void ResetDrag();

    UIText* focusedText_ = nullptr;
    std::array<std::unique_ptr<Bubble>, Bubble::TYPE_COUNT> bubbles_;  // by type
    Vector2<double> dragStart_;
    Vector2<double> lastDragUpdate_;
    HandleType draggedType_ = HandleType::NONE;
    HandleState dragState_ = HandleState::IDLE;
    // Both timers are created with the bubbles.
    std::optional<VsyncTimer> cursorBubbleTimer_;
    std::optional<VsyncTimer> dragTimer_;
    EdgeStepper edgeStepper_;
    bool swapped_ = false;  // set if this drag has moved one end of the selection past the other
    /// Set by HandleCaptured. Reset when the time of the cursor's bubble is over, when the user
    /// types, and when the bubbles are removed.
    bool cursorBubbleMayShow_ = false;
    bool textVisible_ = false;  // when it got the bubbles; if not, they do not show
};

}  // namespace KIVO::QOR
