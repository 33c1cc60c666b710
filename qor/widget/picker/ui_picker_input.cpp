// What turns a picker: fingers, keys, the mouse wheel and the crown.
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
    const int64_t rowLength = GetWidth() / static_cast<int64_t>(std::max<size_t>(itemNum_, 1));
    return std::max(TruncToInt(static_cast<double>(count) * rowLength), 0);
}

size_t UIPicker::GetNeighbour(bool increase) const {
    return IsStoppedAt(increase) ? value_ : BringIntoRange(increase ? value_ + 1 : value_ - 1);
}

bool UIPicker::AvoidScrollIfNeeded(int dy) {
    const int offset = SaturatingAdd(scrollOffset_, dy);
    const bool leadsOut = (offset > 0 && dy > 0) || (offset < 0 && dy < 0);
    if (!leadsOut || !IsStoppedAt(dy > 0)) {
        return false;
    }
    StopScroll();
    return true;
}

void UIPicker::StopScroll() {
    if (!scroller_.IsFinished()) {
        scroller_.AbortAnimation();
        MoveRows(-scrollOffset_);  // no alignment follows
    }
}

void UIPicker::EndTurn() {
    turn_.EndDrag();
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
    // Where no step can follow, a picker that has been made smaller may be further out.
    if ((!increase && offset > -distance) || IsStoppedAt(increase)) {
        MoveRows(dy);
        return;
    }
    const auto rest = static_cast<int>(distance > 0 ? offset % distance : 0);
    const int64_t steps = distance > 0 ? std::abs(offset / distance) : 1;
    const auto most = static_cast<int64_t>(itemNum_);  // in one frame: more than one can see
    for (int64_t step = std::min(steps, most); step > 0 && !IsStoppedAt(increase); --step) {
        const size_t next = GetNeighbour(increase);
        StepNow(increase, rest);
        if (value_ != next || !IsEnabled()) {
            break;  // a listener has set another, or disabled it
        }
    }
}

void UIPicker::StepNow(bool increase, int rest) {
    scrollOffset_ = rest;  // the next layout puts the rows there
    ChangeValueByOne(increase, true);
    if (IsStoppedAt(rest > 0)) {
        scrollOffset_ = 0;
    }
    CallIfSet(playSoundCallback_);
}

void UIPicker::ChangeValueByOne(bool increase, bool direct) {
    HandleRotationVibrationEffect(increase);
    if (direct) {
        SetValueInternal(GetNeighbour(increase));
        return;
    }
    const int step = increase ? GetStepDistance() : -GetStepDistance();
    scroller_.StartScroll(GetScrollY(), SaturatingSubtract(step, scrollOffset_));
}

void UIPicker::AlignAfterScroll() {
    const bool increase = scrollOffset_ > 0;
    const bool pastHalf = 2 * std::abs(int64_t{scrollOffset_}) > GetStepDistance();
    if (scrollOffset_ == 0) {
        scroller_.AbortAnimation();
    } else if (pastHalf && IsEnabled() && !IsStoppedAt(increase)) {
        ChangeValueByOne(increase, false);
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
    SetPermission({permission_.enabled || !fixed, fixed});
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
    // A fling has finished on its horizontal axis from the start: only a timed scroll ignores taps.
    if (!IsEnabled() || !(scroller_.AxisX().IsFinished() || scroller_.AxisY().IsFinished())) {
        return;
    }
    const int third = GetHeight() / 3;
    const double y = ToLocalPoint(*this, info.localPoint).y;
    if (y >= third && y <= 2 * third) {
        return;
    }
    lastDragPosition_ = 0;
    ChangeValueByOne(y >= third, false);
    OnScrollStateChange(SCROLL_IDLE);
}

void UIPicker::HandleScrollStart(const DragInfo& info) {
    if (!IsEnabled()) {
        return;
    }
    OnScrollStateChange(SCROLL_IDLE);
    lastDragPosition_ = TruncToInt(info.startPoint.y);
    scroller_.AbortAnimation();
    SendBarrierfreeEvent(BarrierfreeEvent::SCROLL_STARTED, false);
}

void UIPicker::HandleScrollUpdate(const DragInfo& info) {
    if (!IsEnabled()) {
        return;
    }
    const int y = TruncToInt(info.updatePoint.y);
    const int dy = SaturatingSubtract(lastDragPosition_, y);
    OnScrollStateChange(SCROLL_DRAGGING);
    if (AvoidScrollIfNeeded(dy)) {
        return;
    }
    lastDragPosition_ = y;
    ScrollBy(0, dy);
}

void UIPicker::HandleScrollEnd(const DragInfo& info) {
    if (!IsEnabled()) {
        return;
    }
    lastDragPosition_ = 0;
    if (wheelState_ != SCROLL_DRAGGING) {
        if (scroller_.IsFinished() && scrollOffset_ != 0) {
            AlignAfterScroll();  // the drag has only stopped the rows on their way
        }
        return;
    }
    if (info.takenAway) {
        ScrollRowsBack();
    } else {
        scroller_.Fling(GetScrollY(), TruncToInt(-info.velocity.y), 0,
                        ComputeVerticalScrollRange());
    }
    OnScrollStateChange(SCROLL_FLINGING);
}

void UIPicker::HandleScrollCancel(const DragInfo& /*info*/) {
    if (scroller_.IsFinished()) {  // else no drag has begun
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
        // A held key turns the wheel where it went down, and stays there at the end.
        const bool turns = event.keyCode == lastKeyCode_;
        if (turns && scroller_.IsFinished() && !IsStoppedAt(increase)) {
            ChangeValueByOne(increase, false);
        }
        return turns;
    }
    if (scroller_.IsFinished() && IsStoppedAt(increase)) {
        return false;
    }
    RequestFocus();
    lastKeyCode_ = event.keyCode;  // after a change of the focus, which forgets it
    // Quick presses all count: what is left of the last step is done at once, but for one that
    // already leads to the end.
    const int coming = GetTargetStep();
    const size_t last = increase ? maxValue_ : minValue_;
    if (GetWrapSelectorWheel() || value_ + coming != last) {
        StopScroll();
        if (coming != 0) {
            StepNow(coming > 0);
        }
        ChangeValueByOne(increase, false);
    }
    return true;
}

int UIPicker::GetTargetStep() const {
    if (scroller_.IsFinished()) {
        return 0;
    }
    const int offset = SaturatingAdd(scrollOffset_, scroller_.GetRemainingDistance());
    const bool arrives =
        2 * std::abs(int64_t{offset}) > GetStepDistance() && !IsStoppedAt(offset > 0);
    return !arrives ? 0 : offset > 0 ? 1 : -1;
}

void UIPicker::CommitTargetValue() {
    const bool turns = IsEnabled() && scroller_.GetRemainingDistance() != 0;
    if (const int coming = turns ? GetTargetStep() : 0; coming != 0) {
        StepNow(coming > 0, SaturatingSubtract(scrollOffset_, coming * GetStepDistance()));
    }
}

void UIPicker::OnFocusChanged(bool focused) {
    if (!focused) {
        lastKeyCode_ = NO_KEY;
        CommitTargetValue();
    }
    UIDirectionalLayout::OnFocusChanged(focused);
}

// Wheel and crown, which act as a drag. -----------------------------------------------------------

bool UIPicker::OnNonTouchScrollStart(const MultimodalEventImpl& event) {
    if (event.sourceDevice == SourceDevice::ROTATION) {
        rotating_ = true;
    }
    const int coming = GetTargetStep();
    turn_.StartDrag(event);
    const auto left = WheelLock::TakePlace(*this);
    if (!left || left->x != static_cast<int>(value_)) {
        return true;
    }
    if (coming != 0) {
        StepNow(coming > 0);
    } else if (std::abs(left->y) > std::abs(scrollOffset_)) {
        MoveRows(SaturatingSubtract(left->y, scrollOffset_));
    }
    return true;
}

bool UIPicker::OnNonTouchScrollUpdate(const MultimodalEventImpl& event, float /*dx*/, float dy) {
    if (IsStoppedAt(dy < 0)) {
        return false;
    }
    if (event.sourceDevice == SourceDevice::MOUSE) {
        const float notches = event.scrollY * GetRotationSensitivity() / ROTATION_SENSITIVITY;
        dy = notches * static_cast<float>(std::max(GetStepDistance(), 1));
    }
    turn_.MoveDrag(Y_AXIS, 0, dy);
    return true;
}

bool UIPicker::OnNonTouchScrollEnd() {
    rotating_ = false;
    WheelLock::StorePlace(*this, {static_cast<int>(value_), scrollOffset_});
    turn_.EndDrag();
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
