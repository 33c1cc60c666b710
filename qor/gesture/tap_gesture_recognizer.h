#pragma once

#include "qor/gesture/gesture_listeners.h"
#include "qor/gesture/primary_gesture_recognizer.h"

namespace KIVO::QOR {

/// Recognizes a finger that goes down and up in one place. A tap never claims the finger: it wins
/// at the up if no other gesture has won before.
class TapGestureRecognizer : public PrimaryGestureRecognizer {
public:
    TapGestureRecognizer(GestureOwner* owner, std::shared_ptr<OnTapListener> listener)
        : PrimaryGestureRecognizer(owner), listener_(OrEmpty(std::move(listener))) {}

    const std::shared_ptr<OnTapListener>& GetListener() const { return listener_; }

    GestureType GetGestureType() const override { return GestureType::TAP; }
    void AcceptGesture(int pointerId) override;
    bool HasListener() const override;
    void ClearGestureListener() override { *listener_ = {}; }

protected:
    void HandleDown() override;
    void HandleCancel() override;

private:
    TapUpDownInfo MakeInfo(const TouchPointerEvent& event) const;

    const std::shared_ptr<OnTapListener> listener_;
    bool downNotified_ = false;  // set from onDown until onUp or onCancel
};

}  // namespace KIVO::QOR
