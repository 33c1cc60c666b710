#pragma once

#include "qor/gesture/gesture_listeners.h"
#include "qor/gesture/primary_gesture_recognizer.h"

namespace KIVO::QOR {

/// A finger that goes down and up in one place. It never claims: it wins when nobody else has.
class TapGestureRecognizer : public PrimaryGestureRecognizer {
public:
    TapGestureRecognizer(GestureOwner* owner, std::shared_ptr<OnTapListener> listener);
    TapGestureRecognizer(GestureOwner* owner, std::function<void(const TapUpDownInfo&)> onDown,
                         std::function<void(const TapUpDownInfo&)> onUp,
                         std::function<void()> onCancel, std::function<void()> onTap);

    const std::shared_ptr<OnTapListener>& GetListener() const { return listener_; }
    void SetListener(std::shared_ptr<OnTapListener> listener) {
        listener_ = OrEmpty(std::move(listener));
    }

    /// A first down, while somebody listens.
    bool IsPointerPermitted(const TouchPointerEvent& event) const;
    /// Forgets the tap that is under way, without a word to the listener.
    void Reset();

    GestureType GetGestureType() const override { return GestureType::TAP; }
    void AddTouchPointer(const TouchPointerEvent& event) override;
    void AcceptGesture(int pointerId) override;
    void RejectGesture(int pointerId) override;
    void Resolve(GestureIntention intention) override;
    void ClearGestureListener() override;

protected:
    void HandlePrimaryPointer(const TouchPointerEvent& event) override;

private:
    TapUpDownInfo MakeInfo(const TouchPointerEvent& event) const;
    void CheckDown();
    void CheckUp();
    void CheckCancel(const char* reason);

    bool downNotified_ = false;
    bool accepted_ = false;
    std::shared_ptr<OnTapListener> listener_;
};

}  // namespace KIVO::QOR
