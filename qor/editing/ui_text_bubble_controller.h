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

/// Owns the three handles of the process, and lends them to one text at a time: it adds them to the
/// root of that text's scene, places, shows and hides them, and turns their drags into cursor and
/// selection. For the UI thread.
///
/// What needs a focused text logs an error without one, and does nothing.
class UITextBubbleController {
public:
    using BubbleType = Bubble::BubbleType;

    /// A BubbleType, or none.
    enum class HandleType : int { CURSOR = 0, LEFT = 1, RIGHT = 2, NONE = 3 };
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
    /// A drag ends when the finger rests for so long.
    static constexpr int DRAG_TIMEOUT_MS = 1000;

    /// Never null.
    static UITextBubbleController* GetInstance();

    // The focused text. ---------------------------------------------------------------------------

    /// Null does nothing.
    void SetFocusedText(UIText* text);
    /// Does nothing for any other text. It calls nothing of the text, which may be ending.
    void ClearFocusedText(UIText* text);
    UIText* GetFocusedText() const { return RequireText(__func__); }
    bool IsInvalid() const { return focusedText_ == nullptr; }
    bool IsCurrentComponentMatch(const UIText* text) const { return text == focusedText_; }
    /// Makes the handles the last children of the root, and gives them the text's look.
    void AddBubble();
    void RemoveBubble();
    /// Despite its name, adds the handles that have lost their parent to the root again.
    void CheckBubbleParentState();

    // The handles and their look. -----------------------------------------------------------------

    /// Never null. Left and right exchange their objects when one is dragged past the other.
    Bubble* GetTargetBubble(BubbleType type);
    int GetTargetBubbleCursor(BubbleType type) { return GetTargetBubble(type)->GetCursorOffset(); }
    // Give the handles the look that the focused text asks for.
    void UpdateBubbleElement();
    void UpdateBubbleSize();
    /// Despite its name, sets the element that the knob of the handle shows.
    void ArrangeBubbleElement(Element& element, BubbleType type) {
        GetTargetBubble(type)->ArrangeBubbleElement(element);
    }
    void ResetBubbleElement(BubbleType type) { GetTargetBubble(type)->ResetBubbleElement(); }
    Element* GetBubbleElement(BubbleType type) { return GetTargetBubble(type)->GetBubble(); }
    Element* GetDefaultBubbleElement(BubbleType type) {
        return GetTargetBubble(type)->GetDefaultBubble();
    }
    /// Sets the knob's size; a negative length is the default.
    void SetTargetBubbleSize(int width, int height, BubbleType type);
    /// Sets the width of the knob's frame.
    void SetTargetBubbleWidth(int width, BubbleType type) {
        GetTargetBubble(type)->SetWidth(width);
    }
    void SetTargetBubbleHeight(int height, BubbleType type) {
        GetTargetBubble(type)->SetHeight(height);
    }

    // Placing. The cursor's handle takes the text's cursor along. ---------------------------------

    /// Moves the handles to the ends of a new selection, or to a new cursor.
    void SetCursorBubblePosition(unsigned start, unsigned end);
    /// Clamped to the text. The cursor's handle is refused in one that cannot be edited.
    void SetBubbleCursorOffset(unsigned offset, BubbleType type);
    /// Moves the handle to its offset, unless the user drags it.
    void UpdateCursorBubblePosition(Bubble& bubble);
    void UpdateCursorBubblePosition(BubbleType type) {
        UpdateCursorBubblePosition(*GetTargetBubble(type));
    }
    /// Turns the point of an offset into the corner of the cursor. One that just sticks out of the
    /// text is moved in, and `fixWidth` gets the step.
    void CalculateFixWidth(Vector2<int>& position, int& fixWidth) const;

    // Showing and hiding. -------------------------------------------------------------------------

    /// Shows what the state of the text asks for, and hides what is scrolled out of view.
    void UpdateCursorAndBubbleVisibility();
    /// The cursor's handle shows only while it is captured.
    void SetBubbleAndCursorVisibility(bool visible, BubbleType type);
    void SetBubbleVisibility(bool visible, BubbleType type);
    bool IsTargetBubbleVisible(BubbleType type);
    bool IsBubbleShowing();
    /// Despite its name, hides the handles that are scrolled out of view.
    void CheckCursorBubbleRangeState();
    void HideCurrentBubble();
    /// The text was touched: the cursor's handle may show, with the timer for five seconds.
    void HandleCaptured(bool startTimer);
    /// Call it when a key has typed. Does nothing while the user drags a handle.
    void HideCursorBubbleAfterTyping();
    /// Hides the handles that show.
    void HandleEnded();

    // Dragging. -----------------------------------------------------------------------------------

    bool IsBubbleDragging() const {
        return dragState_ >= HandleState::DRAG_STARTED && dragState_ < HandleState::DRAG_ENDED;
    }
    /// Whether the user drags the left or the right handle.
    bool IsSelectionBubbleDragging() const {
        return IsBubbleDragging() && (IsDragged(Bubble::LEFT) || IsDragged(Bubble::RIGHT));
    }

    /// Whether something lies over the letter that a handle points at.
    bool IsCovered(const Bubble& bubble) const;

    // The handles report their gestures here.
    void NotifyBubbleTapUp(const TapUpDownInfo& /*info*/) const { RequireText(__func__); }
    void NotifyShadowComponentDrop(const LongPressInfo& info);
    void NotifyBubbleLongPressStart(const LongPressInfo& info, BubbleType type);
    void NotifyBubbleLongPressMotion(const LongPressInfo& info);
    void NotifyBubbleLongPressEnd(const LongPressInfo& info, BubbleType type);

private:
    friend class DelayedRefSingleton<UITextBubbleController>;

    UITextBubbleController() = default;

    /// The focused text. Null, with a log line that names the operation, when there is none.
    UIText* RequireText(const char* operation) const;
    UIComponentContainer* RequireRoot(const char* operation) const;
    /// Once, when a handle is first needed.
    void InitBubbleController();
    void UpdateBubblePosition(Bubble& bubble, int fixWidth);
    void CheckBubbleState(Bubble& bubble);
    bool IsOutOfRange(BubbleType type) const;
    void CheckTargetCursorBubbleRangeState(BubbleType type);
    void OnCursorBubbleTimer();
    /// The upper and the lower end of a stem at that offset, on the screen.
    std::pair<Vector2<int>, Vector2<int>> GetStemAt(unsigned offset, int fixWidth) const;
    int GetStemLengthAt(unsigned offset) const;

    bool IsDragged(BubbleType type) const { return draggedType_ == static_cast<HandleType>(type); }
    Bubble& GetDraggedBubble() { return *GetTargetBubble(static_cast<BubbleType>(draggedType_)); }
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
    /// Ends it without a word to the text.
    void AbandonDrag();

    UIText* focusedText_ = nullptr;
    std::array<std::unique_ptr<Bubble>, Bubble::TYPE_COUNT> bubbles_;  // by type
    Vector2<double> dragStart_;
    Vector2<double> lastDragUpdate_;
    HandleType draggedType_ = HandleType::NONE;
    HandleState dragState_ = HandleState::IDLE;
    std::optional<VsyncTimer> cursorBubbleTimer_;  // both come with the handles
    std::optional<VsyncTimer> dragTimer_;
    EdgeStepper edgeStepper_;
    bool swapped_ = false;      // left and right, during this drag
    bool captured_ = false;     // the cursor's handle may show
    bool textVisible_ = false;  // when it took the focus
};

}  // namespace KIVO::QOR
