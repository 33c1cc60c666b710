#pragma once

#include <chrono>

#include "qor/gesture/gesture_listeners.h"
#include "qor/gesture/primary_gesture_recognizer.h"

namespace KIVO::QOR {

/// Recognizes a finger that rests for half a second. After that the press goes on until the finger
/// is lifted, wherever it moves.
class LongPressGestureRecognizer : public PrimaryGestureRecognizer {
public:
    static constexpr std::chrono::microseconds LONG_PRESS_TIME{500'000};

    LongPressGestureRecognizer(GestureOwner* owner, std::shared_ptr<OnLongPressListener> listener)
        : PrimaryGestureRecognizer(owner), listener_(OrEmpty(std::move(listener))) {}

    const std::shared_ptr<OnLongPressListener>& GetListener() const { return listener_; }

    /// Despite its name, sets how long a finger has to rest for a long press. Applies from the next
    /// down on. A negative number stands for the usual time.
    void SetEventTimeInterval(int microseconds);

    GestureType GetGestureType() const override { return GestureType::LONG_PRESS; }
    void AddTouchPointer(const TouchPointerEvent& event) override;
    std::chrono::nanoseconds GetHoldTime() const override { return holdTime_; }
    void HandleHold() override;
    void AcceptGesture(int pointerId) override;
    bool HasListener() const override;
    void ClearGestureListener() override { *listener_ = {}; }

protected:
    void HandleMotionEvent(const TouchPointerEvent& event) override;
    void HandleUp() override;
    bool IsUnderWay() const override { return accepted_; }
    void HandleCancel() override { End(/*wasCancelled=*/true); }

private:
    LongPressInfo MakeInfo(const TouchPointerEvent& event) const;
    /// Reports the end of the press, if it had started. After a cancelled press, the listener must
    /// not drop or choose anything.
    void End(bool wasCancelled);

    const std::shared_ptr<OnLongPressListener> listener_;
    std::chrono::microseconds holdTime_ = LONG_PRESS_TIME;
    bool accepted_ = false;
};

}  // namespace KIVO::QOR
