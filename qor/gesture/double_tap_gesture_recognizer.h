#pragma once

#include <chrono>

#include "qor/gesture/gesture_listeners.h"
#include "qor/gesture/gesture_recognizer.h"

namespace KIVO::QOR {

class Timer;

/// A tap, and soon after it a second down of the same pointer. It holds the first tap's arena
/// meanwhile, so that a single tap is reported only when no second one came.
class DoubleTapGestureRecognizer : public GestureRecognizer {
public:
    /// From the first up to the second down.
    static constexpr std::chrono::microseconds DOUBLE_TAP_TIME{300'000};

    DoubleTapGestureRecognizer(GestureOwner* owner, std::shared_ptr<OnDoubleTapListener> listener);
    DoubleTapGestureRecognizer(GestureOwner* owner, std::function<void()> onDoubleTap);
    ~DoubleTapGestureRecognizer() override;

    const std::shared_ptr<OnDoubleTapListener>& GetListener() const { return listener_; }
    void SetListener(std::shared_ptr<OnDoubleTapListener> listener) {
        listener_ = OrEmpty(std::move(listener));
    }

    /// A first down, while somebody listens.
    bool IsPointerPermitted(const TouchPointerEvent& event) const;
    /// The next down is a first one.
    void Reset() { awaitingFirstTap_ = true; }

    GestureType GetGestureType() const override { return GestureType::DOUBLE_TAP; }
    bool IsWaitingFor(const TouchPointerEvent& down) const override;
    void AddTouchPointer(const TouchPointerEvent& event) override;
    void HandleTouchEvent(const TouchPointerEvent& event) override;
    void AcceptGesture(int pointerId) override;
    void RejectGesture(int pointerId) override;
    void StopHandleFinalPointer(int pointerId) override;
    void ClearGestureListener() override;

private:
    void InitTimer();
    void StopTimer();
    void TrackingFirstTap(const TouchPointerEvent& event);
    void RegisterFirstTap(const TouchPointerEvent& event);
    void OnExceedTime();

    bool awaitingFirstTap_ = true;
    std::shared_ptr<OnDoubleTapListener> listener_;
    int firstTapPointerId_ = NO_POINTER;
    std::unique_ptr<Timer> timer_;
};

}  // namespace KIVO::QOR
