// The bubble controller: a bubble follows the finger, and the cursor or an end of the selection
// follows the bubble.
#include <cmath>
#include <limits>
#include <utility>

#include "base/logger.h"
#include "qor/component/own_coordinates.h"
#include "qor/editing/ui_text_bubble_controller.h"
#include "qor/gesture/gesture_listeners.h"
#include "qor/label/ui_text.h"

namespace KIVO::QOR {

namespace {

template <typename T>
Vector2<double> Widen(const Vector2<T>& point) {
    return {static_cast<double>(point.x), static_cast<double>(point.y)};
}

Vector2<int> Truncate(const Vector2<double>& point) {
    return {TruncToInt(point.x), TruncToInt(point.y)};
}

bool IsSamePoint(const Vector2<double>& a, const Vector2<double>& b) {
    constexpr double TOLERANCE = std::numeric_limits<double>::epsilon();
    return std::abs(a.x - b.x) <= TOLERANCE && std::abs(a.y - b.y) <= TOLERANCE;
}

/// Converts a point of a drag gesture to the screen. The gesture measures the point from the corner
/// that the bubble had in the last frame. GetLocationOnScreen still returns that corner after the
/// bubble has moved.
Vector2<double> ToScreen(const Bubble& bubble, const Vector2<double>& point) {
    return Widen(bubble.GetLocationOnScreen()) + point;
}

Vector2<int> GetScroll(const UIText& text) {
    return {text.GetScrollX(), text.GetScrollY()};
}

/// Returns where in the component the cursor has to be once the finger has moved by `movement`. The
/// cursor moves by the same distance, from where it was when the drag began.
Vector2<double> GetDraggedCursor(const UIText& text, const Bubble::DragStart& start,
                                 const Vector2<double>& movement) {
    const Vector2<int> scrolledSinceStart = GetScroll(text) - start.textScroll;
    const Vector2<int> cursorAtStart = text.GetCursorPositionByOffset(start.cursorOffset) +
                                       scrolledSinceStart +
                                       Vector2<int>(text.GetContentLeft(), text.GetContentTop());
    return Widen(cursorAtStart) + ToLocalDistance(text, movement);
}

}  // namespace

// Drag gestures. ---------------------------------------------------------------------------------

/// Connects `listener` with the drags of the bubble. The listener asks the bubble for its type each
/// time, since CheckAndSwapBubble changes it.
void UITextBubbleController::ConfigureBubbleListener(Bubble& bubble, OnDragListener& listener) {
    listener.onStart = [this, &bubble](const DragInfo& info) {
        OnBubbleDragStart(info, bubble.GetType());
    };
    listener.onUpdate = [this](const DragInfo& info) { OnBubbleDragUpdate(info); };
    listener.onEnd = [this, &bubble](const DragInfo&) { OnBubbleDragEnd(bubble.GetType()); };
    listener.onCancel = listener.onEnd;
}

void UITextBubbleController::OnBubbleDragStart(const DragInfo& info, BubbleType type) {
    dragState_ = HandleState::DRAG_STARTED;
    draggedType_ = static_cast<HandleType>(type);  // both types have the same numbers
    InternalDragBubbleStartAction(ToScreen(GetDraggedBubble(), info.startPoint));
}

void UITextBubbleController::OnBubbleDragUpdate(const DragInfo& info) {
    if (draggedType_ != HandleType::NONE) {
        dragState_ = HandleState::DRAG_MOVED;
        InternalDragBubbleUpdateAction(ToScreen(GetDraggedBubble(), info.updatePoint));
    }
}

/// Ends the drag of the bubble of this type. Does nothing if the drag of that bubble never began,
/// as when two bubbles lie under the finger: the drag of the other one goes on.
void UITextBubbleController::OnBubbleDragEnd(BubbleType type) {
    if (IsDragged(type) &&
        (dragState_ == HandleState::DRAG_STARTED || dragState_ == HandleState::DRAG_MOVED)) {
        dragState_ = HandleState::DRAG_ENDED;
        InternalDragBubbleEndAction();
    }
}

// Long presses, which drag a bubble too. ---------------------------------------------------------

void UITextBubbleController::NotifyBubbleLongPressStart(const LongPressInfo& info,
                                                        BubbleType type) {
    dragState_ = HandleState::LONG_PRESS_STARTED;
    draggedType_ = static_cast<HandleType>(type);
    InternalDragBubbleStartAction(Widen(info.globalPoint));
}

void UITextBubbleController::NotifyBubbleLongPressMotion(const LongPressInfo& info) {
    if (draggedType_ != HandleType::NONE) {
        dragState_ = HandleState::LONG_PRESS_MOVED;
        InternalDragBubbleUpdateAction(Widen(info.globalPoint));
    }
}

void UITextBubbleController::NotifyBubbleLongPressEnd(const LongPressInfo& /*info*/,
                                                      BubbleType type) {
    if (IsDragged(type)) {
        dragState_ = HandleState::LONG_PRESS_ENDED;
        InternalDragBubbleEndAction();
    }
}

// The steps of both gestures. --------------------------------------------------------------------

void UITextBubbleController::InternalDragBubbleStartAction(const Vector2<double>& point) {
    const UIText* text = RequireText(__func__);
    if (text == nullptr) {
        return;
    }
    dragStart_ = lastDragUpdate_ = point;
    GetDraggedBubble().StoreDragData(GetScroll(*text));
    if (IsDragged(Bubble::CURSOR)) {
        // While the user drags the cursor's bubble, it shows its stem, and no timer hides it.
        GetDraggedBubble().SetHandleVisibility(true);
        cursorBubbleTimer_->Stop();
    }
    dragTimer_->Start();  // ends the drag if no touch event comes for some time
}

void UITextBubbleController::InternalDragBubbleUpdateAction(const Vector2<double>& point) {
    UIText* text = RequireText(__func__);
    if (text == nullptr) {
        return;
    }
    ResetBubbleDragTimer();  // any touch event shows that the drag goes on
    if (IsSamePoint(point, lastDragUpdate_)) {
        return;
    }
    lastDragUpdate_ = point;
    Bubble& bubble = GetDraggedBubble();
    const Bubble::DragStart start = bubble.GetDragStart();
    const Vector2<double> movement = point - dragStart_;
    const Vector2<double> target = GetDraggedCursor(*text, start, movement);

    // The bubble moves with the finger. Its stem gets the length for `target`.
    bubble.SetExcactPosition(Truncate(Widen(start.position) + movement),
                             GetStemLengthAt(text->GetCursorOffsetByCoordinates(target)));
    // While the finger is beyond the edge of the text, the cursor goes on step by step.
    edgeStepper_.Follow(*text, target,
                        [this](const Vector2<double>& reached) { DragCursorTo(reached); });
}

void UITextBubbleController::DragCursorTo(const Vector2<double>& point) {
    ResetBubbleDragTimer();  // a finger that rests beyond the edge of the text goes on dragging
    ResolveNewBubbleOffset(focusedText_->GetCursorOffsetByCoordinates(point),
                           GetDraggedBubble().GetType());
}

/// Moves the cursor, or the dragged end of the selection, to `offset`. Only sets the selection of
/// the text, which then calls SetCursorBubblePosition. That gives the bubbles their new offsets.
void UITextBubbleController::ResolveNewBubbleOffset(unsigned offset, BubbleType type) {
    UIText* text = RequireText(__func__);
    if (text == nullptr || GetTargetBubbleCursor(type) == static_cast<int>(offset)) {
        return;
    }
    // One end of the selection stays where it is. For the cursor's bubble, both are `offset`.
    const unsigned start = type == Bubble::RIGHT ? GetTargetBubbleCursor(Bubble::LEFT) : offset;
    const unsigned end = type == Bubble::LEFT ? GetTargetBubbleCursor(Bubble::RIGHT) : offset;
    CheckAndSwapBubble(start, end);
    text->SetSelectText(start, end);  // a selection may also end before its start
}

/// If the dragged end of the selection has passed the other end, the left bubble becomes the right
/// one and the right bubble the left one.
void UITextBubbleController::CheckAndSwapBubble(unsigned leftOffset, unsigned rightOffset) {
    if (leftOffset <= rightOffset) {
        return;
    }
    draggedType_ = IsDragged(Bubble::LEFT) ? HandleType::RIGHT : HandleType::LEFT;
    std::swap(bubbles_[Bubble::LEFT], bubbles_[Bubble::RIGHT]);
    bubbles_[Bubble::LEFT]->SetType(Bubble::LEFT);
    bubbles_[Bubble::RIGHT]->SetType(Bubble::RIGHT);
    swapped_ = true;
}

void UITextBubbleController::InternalDragBubbleEndAction() {
    UIText* text = RequireText(__func__);
    if (text == nullptr) {
        return;
    }
    Bubble& bubble = GetDraggedBubble();
    const bool swapped = swapped_;
    ResetDrag();  // also resets swapped_
    text->OnBubbleDragFinish();
    if (swapped) {  // give each end of the selection its own look again
        UpdateBubbleElement();
        UpdateBubbleSize();
        UpdateCursorBubblePosition(Bubble::LEFT);
        UpdateCursorBubblePosition(Bubble::RIGHT);
    }
    UpdateCursorBubblePosition(bubble);  // moves the bubble from the finger to its letter
    UpdateCursorAndBubbleVisibility();
}

void UITextBubbleController::ResetDrag() {
    if (IsBubbleDragging()) {
        dragState_ = HandleState::DRAG_ENDED;
    }
    if (IsDragged(Bubble::CURSOR)) {
        GetDraggedBubble().SetHandleVisibility(false);
    }
    draggedType_ = HandleType::NONE;
    edgeStepper_.Stop();
    swapped_ = false;
    dragTimer_->Stop();
}

void UITextBubbleController::ResetBubbleDragTimer() {
    if (dragTimer_->IsActive()) {
        dragTimer_->Stop();
        dragTimer_->Start();
    }
}

void UITextBubbleController::OnBubbleDragTimer() {
    LogError("%s Not receive drag update data in long time, drag action terminated.", __func__);
    InternalDragBubbleEndAction();
}

}  // namespace KIVO::QOR
