#pragma once

#include <chrono>
#include <cstdint>
#include <memory>
#include <vector>

#include "qor/gesture/gesture_listeners.h"
#include "qor/gesture/primary_gesture_recognizer.h"

namespace KIVO::QOR {

class Timer;

/// A finger that rests for half a second. From then on it may go anywhere.
class LongPressGestureRecognizer : public PrimaryGestureRecognizer {
public:
    static constexpr std::chrono::microseconds LONG_PRESS_TIME{500'000};

    LongPressGestureRecognizer(GestureOwner* owner, std::shared_ptr<OnLongPressListener> listener);
    ~LongPressGestureRecognizer() override;

    const std::shared_ptr<OnLongPressListener>& GetListener() const { return listener_; }
    void SetListener(std::shared_ptr<OnLongPressListener> listener) {
        listener_ = OrEmpty(std::move(listener));
    }

    /// How long the finger must rest, from the next down on. Negative for the usual time.
    void SetEventTimeInterval(int microseconds);
    /// A first down, while somebody listens and accepts its place.
    bool IsPointerPermitted(const TouchPointerEvent& event) const;
    /// Forgets the press that is under way, without a word to the listener.
    void Reset();

    GestureType GetGestureType() const override { return GestureType::LONG_PRESS; }
    void AddTouchPointer(const TouchPointerEvent& event) override;
    void AcceptGesture(int pointerId) override;
    void RejectGesture(int pointerId) override;
    void StopHandleFinalPointer(int pointerId) override;
    void Resolve(GestureIntention intention) override;
    void Dispose() override;
    /// Also forgets the owner.
    void ClearGestureListener() override;

protected:
    void HandlePrimaryPointer(const TouchPointerEvent& event) override;
    void HandleMotionEvent(const TouchPointerEvent& event) override;

private:
    void InitTimer();
    void StopTimer();
    void HandlePrimaryPointDown(const TouchPointerEvent& event);
    void HandleOtherPointDown(const TouchPointerEvent& event);
    void OnTick();
    /// The long presses in its arena whose time ends before its own, the earliest first.
    std::vector<std::shared_ptr<LongPressGestureRecognizer>> GetRivalsDueBefore() const;
    bool IsHandlingPrimaryPointer() const { return IsHandling(primaryPointerId_); }
    void OnExceedTime();
    LongPressInfo MakeInfo(const TouchPointerEvent& event) const;
    void CheckStart();
    void CheckUp();

    /// Timers started since any recognizer's last reset. Each one waits a millisecond longer than
    /// the one before, so that the first in the arena claims first.
    static int intervalDiffCount_;

    std::chrono::microseconds interval_ = LONG_PRESS_TIME;
    int64_t dueNs_ = 0;  // when the timer runs out, by the steady clock
    bool started_ = false;
    bool accepted_ = false;
    bool isRejectedByOther_ = true;
    Vector2<float> startLocalPoint_;
    std::shared_ptr<OnLongPressListener> listener_;
    std::unique_ptr<Timer> timer_;
};

}  // namespace KIVO::QOR
