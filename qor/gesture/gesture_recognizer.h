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

/// Watches the fingers that go down on its owner, and competes for them with the recognizers of all
/// components under them: see GesturePointer. Always owned through a shared pointer; for the UI
/// thread.
class GestureRecognizer : public std::enable_shared_from_this<GestureRecognizer> {
public:
    static constexpr float TOUCH_SLOP_VP = 8;
    static constexpr int NO_POINTER = -1;
    static constexpr std::chrono::nanoseconds NEVER = std::chrono::nanoseconds::max();

    /// The owner may be null, and may go first.
    explicit GestureRecognizer(GestureOwner* owner);
    virtual ~GestureRecognizer() = default;

    /// Null when there is none.
    GestureOwner* GetOwner() const { return owner_.Get(); }
    /// Whether its gesture may go on: what is dragged may hide.
    bool CanBeTouched() const {
        return owner_ && owner_->IsInWindow() && (IsUnderWay() || owner_->IsVisible());
    }
    /// With the owner's density; with 3 without an owner.
    float vp2px(float vp) const;
    /// Whether it may take the touch away from the components below its own. If so, it does.
    bool TryInterceptTouchBeforeAccept();

    virtual GestureType GetGestureType() const = 0;
    /// The type by which it competes: that of a drag follows its axis on the screen.
    virtual GestureType GetTypeOnScreen() const { return GetGestureType(); }
    const char* GetGestureName() const;
    int GetPriority() const;
    /// For the log.
    const char* GetDescription() const;
    /// Whether it comes before the other where they compete: the greater type does, then the
    /// greater priority. Drags of one type keep their order; their priorities count when one claims
    /// the finger.
    bool operator<(const GestureRecognizer& other) const;

    // What the finger tells it. -------------------------------------------------------------------

    /// Called first for each finger that goes down on the owner: the recognizer can join it now.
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

    // The end. ------------------------------------------------------------------------------------

    /// Whether any function is there that could hear of the gesture.
    virtual bool HasListener() const = 0;
    /// Empties the listener's functions.
    virtual void ClearGestureListener() = 0;
    /// The listener hears of the end, as when the system takes the touch away, and of nothing more
    /// in this touch. The gesture goes on all the same, so that nobody else gets it.
    void Mute();
    /// Mutes the listener and ends the gesture. It is ready for the next touch.
    void Cancel();

protected:
    /// A gesture begins with this finger. The listener of a disabled owner is not told.
    void Begin(int pointerId);
    /// Takes a further finger in.
    void Join(int pointerId);
    void Leave(int pointerId);
    /// Claims all fingers that it has joined.
    void Claim();
    /// Null when the finger is gone.
    std::shared_ptr<GesturePointer> FindPointer(int id) const;
    /// Whether a gesture has won, and lasts.
    virtual bool IsUnderWay() const { return false; }
    /// Tells the listener that the gesture has ended, and resets the recognizer's own state.
    virtual void HandleCancel() = 0;

    /// Calls a function of the listener, if it is set. Does nothing while the recognizer is muted.
    template <typename Result, typename... Parameters, typename... Arguments>
    Result CallListener(const std::function<Result(Parameters...)>& function,
                        Arguments&&... arguments) {
        return muted_ ? Result() : CallIfSet(function, std::forward<Arguments>(arguments)...);
    }
    /// No listener counts as one without functions.
    template <typename Listener>
    static std::shared_ptr<Listener> OrEmpty(std::shared_ptr<Listener> listener) {
        return listener != nullptr ? std::move(listener) : std::make_shared<Listener>();
    }

    /// Pixels: how far a finger may stray and still count as resting.
    float GetTouchSlop() const { return touchSlop_; }
    /// Null without an owner.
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
