#pragma once

#include "qor/gesture/gesture_listeners.h"
#include "qor/gesture/gesture_recognizer.h"

namespace KIVO::QOR {

/// A tap, and soon after it a second down of the same finger. While it competes, the GesturePointer
/// waits for that: so a single tap is reported only when no second one came.
class DoubleTapGestureRecognizer : public GestureRecognizer {
public:
    DoubleTapGestureRecognizer(GestureOwner* owner, std::shared_ptr<OnDoubleTapListener> listener)
        : GestureRecognizer(owner), listener_(OrEmpty(std::move(listener))) {}

    const std::shared_ptr<OnDoubleTapListener>& GetListener() const { return listener_; }

    GestureType GetGestureType() const override { return GestureType::DOUBLE_TAP; }
    void AddTouchPointer(const TouchPointerEvent& event) override;
    void HandleTouchEvent(const TouchPointerEvent& /*event*/) override {}
    void AcceptGesture(int /*pointerId*/) override { Tell(listener_->onDoubleTap); }
    bool HasListener() const override { return listener_->onDoubleTap != nullptr; }
    void ClearGestureListener() override { *listener_ = {}; }

protected:
    void HandleCancel() override {}

private:
    const std::shared_ptr<OnDoubleTapListener> listener_;
};

}  // namespace KIVO::QOR
