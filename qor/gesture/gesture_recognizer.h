#pragma once

#include <chrono>
#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "base/call_if_set.h"
#include "qor/event/touch_pointer_event.h"
#include "qor/gesture/gesture_owner.h"

namespace KIVO::QOR {

class GesturePointer;

constexpr bool IsDrag(GestureType type) {
    return type >= GestureType::HORZ_VERT_DRAG && type <= GestureType::VERTICAL_DRAG;
}

/// Watches the fingers on a component, its owner, for one type of gesture. It competes for them
/// with the other recognizers under them. GesturePointer, which stands for one finger, decides who
/// wins. Always owned by a shared pointer. UI thread only.
///
/// AddTouchPointer is called for each finger that goes down on the owner. The recognizer may call
/// Begin or Join there, and then gets the finger's events in HandleTouchEvent. It calls Claim when
/// it has recognized its gesture. In the end it gets AcceptGesture or RejectGesture.
class GestureRecognizer : public std::enable_shared_from_this<GestureRecognizer> {
public:
    static constexpr float TOUCH_SLOP_VP = 8;
    static constexpr int NO_POINTER = -1;
    static constexpr std::chrono::nanoseconds NEVER = std::chrono::nanoseconds::max();

    /// `owner` may be null, and may be destroyed before the recognizer.
    explicit GestureRecognizer(GestureOwner* owner);
    virtual ~GestureRecognizer() = default;

    /// Returns null if there is no owner, or if it has been destroyed.
    GestureOwner* GetOwner() const { return owner_.Get(); }
    /// Returns whether a gesture may begin or go on. The owner has to be in its window. It also has
    /// to be visible, unless the gesture has already won: a component may hide while it is dragged.
    bool CanBeTouched() const {
        return owner_ && owner_->IsInWindow() && (IsUnderWay() || owner_->IsVisible());
    }
    /// Converts vp to pixels with the density of the owner, or with a density of 3 if there is
    /// none.
    float vp2px(float vp) const;
    /// Takes the touch away from the components inside the owner. Returns false if one of them
    /// forbids that.
    bool TryInterceptTouchBeforeAccept();

    virtual GestureType GetGestureType() const = 0;
    /// Returns the type by which the recognizer competes: that of the movement on the screen. A
    /// vertical drag of an owner that is turned by 90 degrees competes as a horizontal one.
    virtual GestureType GetTypeOnScreen() const { return GetGestureType(); }
    const char* GetGestureName() const;
    int GetPriority() const;
    /// For the log.
    const char* GetDescription() const;
    /// Returns whether this recognizer comes before `other` when they compete. The recognizer with
    /// the greater type comes first. If the types are equal, the one with the higher priority does.
    /// But drags of the same type keep their order: GesturePointer::ChooseDrag compares their
    /// priorities.
    bool operator<(const GestureRecognizer& other) const;

    // What GesturePointer calls. ------------------------------------------------------------------

    /// Called for each finger that goes down on the owner, before AddTouchPointer. From then on the
    /// recognizer can join the finger.
    void RememberPointer(const std::shared_ptr<GesturePointer>& pointer);
    /// Called when a finger goes down on the owner.
    virtual void AddTouchPointer(const TouchPointerEvent& event) = 0;
    /// Called with each move and the up of a finger that the recognizer has joined.
    virtual void HandleTouchEvent(const TouchPointerEvent& event) = 0;
    /// Returns how long after its down the finger triggers HandleHold.
    virtual std::chrono::nanoseconds GetHoldTime() const { return NEVER; }
    /// Called when the finger has been down for GetHoldTime, if the recognizer still competes for
    /// it.
    virtual void HandleHold() {}
    /// Called when the recognizer has won the finger.
    virtual void AcceptGesture(int pointerId) = 0;
    /// Called when the recognizer has lost the finger. It gets no more events of it.
    virtual void RejectGesture(int /*pointerId*/) { Cancel(); }

    // The listener, and the end of a gesture. -----------------------------------------------------

    /// Returns whether the listener has a function that could be called for a gesture.
    virtual bool HasListener() const = 0;
    /// Empties the listener's functions.
    virtual void ClearGestureListener() = 0;
    /// Reports a cancel to the listener, and does not call it any more in this touch. The
    /// recognizer still competes for its fingers, so that no other component gets them.
    void Mute();
    /// Reports a cancel to the listener, and leaves all fingers. The recognizer is ready for the
    /// next touch.
    void Cancel();

protected:
    /// Begins a gesture with this finger, and joins it. The listener of a disabled owner is not
    /// called during this gesture.
    void Begin(int pointerId);
    /// Gets the events of a further finger, and competes for it.
    void Join(int pointerId);
    void Leave(int pointerId);
    /// Claims all fingers that the recognizer has joined.
    void Claim();
    /// Returns null if the finger is gone.
    std::shared_ptr<GesturePointer> FindPointer(int id) const;
    /// Returns whether a gesture has won and has not ended.
    virtual bool IsUnderWay() const { return false; }
    /// Ends the gesture, if there is one: resets the recognizer's own state, and reports a cancel
    /// to the listener if that has a function for it.
    virtual void HandleCancel() = 0;

    /// Calls a function of the listener, if it is set. Does nothing while the recognizer is muted.
    template <typename Result, typename... Parameters, typename... Arguments>
    Result CallListener(const std::function<Result(Parameters...)>& function,
                        Arguments&&... arguments) {
        return muted_ ? Result() : CallIfSet(function, std::forward<Arguments>(arguments)...);
    }
    /// Returns a listener without functions in place of null.
    template <typename Listener>
    static std::shared_ptr<Listener> OrEmpty(std::shared_ptr<Listener> listener) {
        return listener != nullptr ? std::move(listener) : std::make_shared<Listener>();
    }

    /// Returns how many pixels a finger may move and still count as resting.
    float GetTouchSlop() const { return touchSlop_; }
    /// Returns null if there is no owner.
    UIComponent* GetComponent() const;

private:
    /// Returns the pointers of RememberPointer that still exist.
    std::vector<std::shared_ptr<GesturePointer>> GetPointers() const;

    SharedDataPointer<GestureOwner> owner_;
    std::vector<std::weak_ptr<GesturePointer>> pointers_;
    float touchSlop_;
    mutable std::string description_;  // empty until asked for
    bool muted_ = false;
};

}  // namespace KIVO::QOR
