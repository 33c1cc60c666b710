// How a picker is turned by fingers, keys, the mouse wheel and the crown.
#include <algorithm>
#include <cstdint>
#include <cstdlib>

#include "base/call_if_set.h"
#include "base/numbers.h"
#include "qor/component/own_coordinates.h"
#include "qor/device/barrierfree_records.h"
#include "qor/event/key_codes.h"
#include "qor/event/key_event.h"
#include "qor/event/wheel_lock.h"
#include "qor/label/ui_text.h"
#include "qor/widget/picker/ui_picker.h"

namespace KIVO::QOR {

// Scrolling. --------------------------------------------------------------------------------------

int UIPicker::GetStepDistance() const {
    return SaturatingAdd(selected_.BoxHeight(), normal_.BoxHeight()) / 2;
}

int UIPicker::ComputeVerticalScrollRange() const {
    const auto count = static_cast<int64_t>(maxValue_ + 1 - minValue_);
    // From the width, although the rows scroll vertically: callers may rely on that.
    const int64_t widthPerRow = GetWidth() / static_cast<int64_t>(std::max<size_t>(itemNum_, 1));
    return std::max(TruncToInt(static_cast<double>(count) * widthPerRow), 0);
}

size_t UIPicker::GetNeighbour(bool increase) const {
    return IsStoppedAt(increase) ? value_ : BringIntoRange(increase ? value_ + 1 : value_ - 1);
}

bool UIPicker::AvoidScrollIfNeeded(int dy) {
    const int offset = SaturatingAdd(scrollOffset_, dy);
    // The rows may always move back to their places.
    const bool movesAway = (offset > 0 && dy > 0) || (offset < 0 && dy < 0);
    if (!movesAway || !IsStoppedAt(dy > 0)) {
        return false;
    }
    StopScroll();
    return true;
}

void UIPicker::StopScroll() {
    if (!scroller_.IsFinished()) {
        scroller_.AbortAnimation();
        MoveRows(-scrollOffset_);  // the scroller does not call AlignAfterScroll any more
    }
}

void UIPicker::EndTurn() {
    nonTouchScroller_.EndDrag();
    StopScroll();
}

void UIPicker::MoveRows(int dy) {
    scrollOffset_ = SaturatingAdd(scrollOffset_, dy);
    for (const std::unique_ptr<UIText>& row : rows_) {
        row->SetPositionY(SaturatingSubtract(row->GetTop(), dy));
    }
}

void UIPicker::ScrollBy(int /*dx*/, int dy) {
    if (AvoidScrollIfNeeded(dy)) {
        return;
    }
    const int64_t offset = SaturatingAdd(scrollOffset_, dy);
    const int64_t distance = GetStepDistance();
    const bool increase = offset >= distance;
    const bool reachesNextStep = std::abs(offset) >= distance;
    // At an end of the range, the rows only move back, however far they are from their places: the
    // picker or the range may have become smaller during the drag.
    if (!reachesNextStep || IsStoppedAt(increase)) {
        MoveRows(dy);
        return;
    }
    // While the rows have no height, each call makes one step.
    const auto newOffset = static_cast<int>(distance > 0 ? offset % distance : 0);
    const int64_t steps = distance > 0 ? std::abs(offset / distance) : 1;
    // The rest of a longer jump is dropped: all visible rows are new anyway.
    const auto maxSteps = static_cast<int64_t>(itemNum_);
    for (int64_t step = std::min(steps, maxSteps); step > 0 && !IsStoppedAt(increase); --step) {
        const size_t next = GetNeighbour(increase);
        StepNow(increase, newOffset);
        if (value_ != next || !IsEnabled()) {
            break;  // a listener has set another value, or disabled the picker
        }
    }
}

void UIPicker::StepNow(bool increase, int newOffset) {
    scrollOffset_ = newOffset;  // the next layout puts the rows there
    ChangeValueByOne(increase, /*direct=*/true);
    if (IsStoppedAt(newOffset > 0)) {
        scrollOffset_ = 0;  // the rows do not go on beyond the end of the range
    }
    CallIfSet(playSoundCallback_);
}

void UIPicker::ChangeValueByOne(bool increase, bool direct) {
    if (direct) {
        HandleRotationVibrationEffect(increase);
        SetValueInternal(GetNeighbour(increase));
    } else {
        ScrollByOneRow(increase);
    }
}

void UIPicker::ScrollByOneRow(bool increase) {
    HandleRotationVibrationEffect(increase);
    const int step = increase ? GetStepDistance() : -GetStepDistance();
    scroller_.StartScroll(GetScrollY(), SaturatingSubtract(step, scrollOffset_));
}

void UIPicker::AlignAfterScroll() {
    const bool increase = scrollOffset_ > 0;
    const bool pastHalf = 2 * std::abs(int64_t{scrollOffset_}) > GetStepDistance();
    if (scrollOffset_ == 0) {
        scroller_.AbortAnimation();
    } else if (pastHalf && IsEnabled() && !IsStoppedAt(increase)) {
        ScrollByOneRow(increase);
    } else {
        ScrollRowsBack();
    }
}

void UIPicker::ScrollRowsBack() {
    scroller_.StartScroll(GetScrollY(), -scrollOffset_);
}

void UIPicker::SetEnabled(bool enabled) {
    SetPermission({enabled, permission_.fixed});
}

void UIPicker::SetFixed(bool fixed) {
    SetPermission({permission_.enabled || !fixed, fixed});  // freeing also enables
}

void UIPicker::SetPermission(const Permission& permission) {
    const bool turns = permission.enabled && !permission.fixed;
    if (!turns) {
        CommitTargetValue();
    }
    permission_ = permission;
    UIDirectionalLayout::SetEnabled(turns);
    for (const std::unique_ptr<UIText>& row : rows_) {
        row->SetEnabled(permission.enabled);
    }
    if (!turns) {
        scroller_.AbortAnimation();
        AlignAfterScroll();
    }
}

// Fingers. ----------------------------------------------------------------------------------------

void UIPicker::HandleTapUp(const TapUpDownInfo& info) {
    UIComponent::HandleTapUp(info);
    // A fling finishes on the horizontal axis with its first frame.
    const bool isTimedScroll = !scroller_.AxisX().IsFinished() && !scroller_.AxisY().IsFinished();
    if (!IsEnabled() || isTimedScroll) {
        return;
    }
    // A tap in the upper third turns the wheel back by one row, and one in the lower third forward.
    const int third = GetHeight() / 3;
    const double y = ToLocalPoint(*this, info.localPoint).y;
    if (y >= third && y <= 2 * third) {
        return;
    }
    lastDragPosition_ = 0;
    ScrollByOneRow(/*increase=*/y > 2 * third);
    OnScrollStateChange(SCROLL_IDLE);  // SCROLL_FLINGING stays set after a fling
}

void UIPicker::HandleScrollStart(const DragInfo& info) {
    if (!IsEnabled()) {
        return;
    }
    OnScrollStateChange(SCROLL_IDLE);  // SCROLL_FLINGING stays set after a fling
    lastDragPosition_ = TruncToInt(info.startPoint.y);
    scroller_.AbortAnimation();
    SendBarrierfreeEvent(BarrierfreeEvent::SCROLL_STARTED, /*force=*/false);
}

void UIPicker::HandleScrollUpdate(const DragInfo& info) {
    if (!IsEnabled()) {
        return;
    }
    const int y = TruncToInt(info.updatePoint.y);
    const int dy = SaturatingSubtract(lastDragPosition_, y);
    OnScrollStateChange(SCROLL_DRAGGING);
    if (AvoidScrollIfNeeded(dy)) {
        return;  // the rows follow again once the finger is back at the last position
    }
    lastDragPosition_ = y;
    ScrollBy(/*dx=*/0, dy);
}

void UIPicker::HandleScrollEnd(const DragInfo& info) {
    if (!IsEnabled()) {
        return;
    }
    lastDragPosition_ = 0;
    if (wheelState_ != SCROLL_DRAGGING) {
        if (scroller_.IsFinished() && scrollOffset_ != 0) {
            AlignAfterScroll();  // the drag has stopped a scroll, but has not moved the rows
        }
        return;
    }
    if (info.wasCancelled) {
        ScrollRowsBack();
    } else {
        scroller_.Fling(GetScrollY(), TruncToInt(-info.velocity.y), /*minY=*/0,
                        ComputeVerticalScrollRange());
    }
    OnScrollStateChange(SCROLL_FLINGING);
}

void UIPicker::HandleScrollCancel(const DragInfo& /*info*/) {
    if (scroller_.IsFinished()) {  // a running scroll goes on undisturbed
        HandleScrollEnd({});
    }
}

// Keys. -------------------------------------------------------------------------------------------

bool UIPicker::DispatchKeyEvent(const KeyEvent& event) {
    const bool isArrow = event.keyCode == KeyCode::DPAD_UP || event.keyCode == KeyCode::DPAD_DOWN;
    if (isArrow && event.IsKeyDown() && IsEnabled() && HandleArrowDown(event)) {
        return true;
    }
    if (isArrow && event.IsKeyUp() && event.keyCode == lastKeyCode_) {
        lastKeyCode_ = NO_KEY;
        return true;
    }
    return UIDirectionalLayout::DispatchKeyEvent(event);
}

bool UIPicker::HandleArrowDown(const KeyEvent& event) {
    const bool increase = event.keyCode == KeyCode::DPAD_DOWN;
    if (event.IsRepeat()) {
        // A held key turns only the wheel on which it was pressed. At the end of the range it is
        // still consumed, so that it does not move the focus.
        const bool turns = event.keyCode == lastKeyCode_;
        if (turns && scroller_.IsFinished() && !IsStoppedAt(increase)) {
            ScrollByOneRow(increase);
        }
        return turns;
    }
    if (scroller_.IsFinished() && IsStoppedAt(increase)) {
        return false;
    }
    RequestFocus();
    lastKeyCode_ = event.keyCode;  // after RequestFocus, which may reset it
    const int pendingStep = GetPendingStep();
    const size_t endValue = increase ? maxValue_ : minValue_;
    if (!GetWrapSelectorWheel() && value_ + pendingStep == endValue) {
        return true;  // the running scroll leads to the end of the range already
    }
    // Each of several quick presses counts. So first make the step to which a running scroll leads.
    StopScroll();
    if (pendingStep != 0) {
        StepNow(pendingStep > 0);
    }
    ScrollByOneRow(increase);
    return true;
}

int UIPicker::GetPendingStep() const {
    if (scroller_.IsFinished()) {
        return 0;
    }
    const int offset = SaturatingAdd(scrollOffset_, scroller_.GetRemainingDistance());
    const bool pastHalf = 2 * std::abs(int64_t{offset}) > GetStepDistance();
    if (!pastHalf || IsStoppedAt(offset > 0)) {
        return 0;
    }
    return offset > 0 ? 1 : -1;
}

void UIPicker::CommitTargetValue() {
    if (!IsEnabled() || scroller_.GetRemainingDistance() == 0) {
        return;
    }
    const int pendingStep = GetPendingStep();
    if (pendingStep != 0) {
        // The rows stay where they are on the screen, and the scroll goes on.
        StepNow(pendingStep > 0,
                SaturatingSubtract(scrollOffset_, pendingStep * GetStepDistance()));
    }
}

void UIPicker::OnFocusChanged(bool focused) {
    if (!focused) {
        lastKeyCode_ = NO_KEY;
        CommitTargetValue();
    }
    UIDirectionalLayout::OnFocusChanged(focused);
}

// Mouse wheel and crown. --------------------------------------------------------------------------
//
// The mouse wheel and the crown drag the rows like a finger.

bool UIPicker::OnNonTouchScrollStart(const MultimodalEventImpl& event) {
    if (event.sourceDevice == SourceDevice::ROTATION) {
        rotating_ = true;
    }
    const int pendingStep = GetPendingStep();  // read before StartDrag, which ends the scroll
    nonTouchScroller_.StartDrag(event);
    // Go on from where the last turn has left the rows, so that slow turns add up.
    if (const auto lastPlace = WheelLock::TakePlace(*this)) {
        const auto [lastValue, lastOffset] = *lastPlace;  // as OnNonTouchScrollEnd has stored them
        if (lastValue != static_cast<int>(value_)) {
            return true;
        }
        if (pendingStep != 0) {
            StepNow(pendingStep > 0);
        } else if (std::abs(lastOffset) > std::abs(scrollOffset_)) {
            MoveRows(SaturatingSubtract(lastOffset, scrollOffset_));
        }
    }
    return true;
}

bool UIPicker::OnNonTouchScrollUpdate(const MultimodalEventImpl& event, float /*dx*/, float dy) {
    if (IsStoppedAt(dy < 0)) {  // a negative `dy` leads to larger values
        return false;
    }
    if (event.sourceDevice == SourceDevice::MOUSE) {
        // At the default sensitivity, a notch is one step, whatever the height of the rows.
        const float notches = event.scrollY * GetRotationSensitivity() / ROTATION_SENSITIVITY;
        dy = notches * static_cast<float>(std::max(GetStepDistance(), 1));
    }
    nonTouchScroller_.MoveDrag(Y_AXIS, /*dx=*/0, dy);
    return true;
}

bool UIPicker::OnNonTouchScrollEnd() {
    rotating_ = false;
    WheelLock::StorePlace(*this, {static_cast<int>(value_), scrollOffset_});
    nonTouchScroller_.EndDrag();
    return true;
}

void UIPicker::HandleRotationVibrationEffect(bool increase) {
    if (!IsVibrationEffectEnabled() || !rotating_) {
        return;
    }
    const size_t next = GetNeighbour(increase);
    const bool reachesEnd = !GetWrapSelectorWheel() && (next == minValue_ || next == maxValue_);
    PerformVibrationEffect(reachesEnd ? CROWN_EFFECT_STRONG : CROWN_EFFECT_MEDIUM);
}

}  // namespace KIVO::QOR
