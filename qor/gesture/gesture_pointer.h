#pragma once

#include <chrono>
#include <cstddef>
#include <memory>
#include <vector>

#include "qor/event/touch_pointer_event.h"
#include "qor/gesture/gesture_info.h"
#include "qorcoreui/timer/loop_timer.h"

namespace KIVO::QOR {

class GestureRecognizer;

/// One finger. It decides which of the recognizers under it wins:
///
/// 1. Down offers the finger to the recognizers of all components on which it went down. Those that
///    call Join get its events and compete for it.
/// 2. The first recognizer that calls Claim wins. The others are rejected. Only a drag may still
///    lose the finger later, to a drag with a higher priority (HandOver).
/// 3. If the finger is lifted before that, the first recognizer that still competes wins, usually a
///    tap. While a double tap competes, this decision is pending until the next down (FinishTap) or
///    until DOUBLE_TAP_TIME has passed.
///
/// A listener may remove or destroy any recognizer. So `entries_` has weak links and never changes
/// its size. A recognizer whose owner can no longer be touched is cancelled when its turn comes.
class GesturePointer : public std::enable_shared_from_this<GesturePointer> {
public:
    using Recognizers = std::vector<std::shared_ptr<GestureRecognizer>>;

    // The greatest time and distance from the up of the first tap to the down of the second.
    static constexpr std::chrono::milliseconds DOUBLE_TAP_TIME{300};
    static constexpr float DOUBLE_TAP_DISTANCE_VP = 100;

    /// `touched` are the recognizers under the finger, those of inner components first.
    GesturePointer(int id, const Recognizers& touched);

    // What the finger does. -----------------------------------------------------------------------

    void Down(const TouchPointerEvent& event);
    void Move(const TouchPointerEvent& event);
    void Up(const TouchPointerEvent& event);
    /// Cancels all gestures in which the finger takes part. Call it when the system takes the touch
    /// away, or when the up was lost.
    void Cancel();
    /// Call it when a finger goes down on the recognizers `touched` after this one was lifted.
    /// Returns true if that is the second tap of a double tap: then no other gesture gets the new
    /// finger. Otherwise decides a pending tap now.
    bool FinishTap(const TouchPointerEvent& down, const Recognizers& touched);

    int GetId() const { return id_; }
    bool IsUp() const { return up_; }
    /// Returns whether the finger is up and no tap is pending.
    bool IsOver() const { return up_ && !timer_.IsActive(); }

    // What its recognizers do. --------------------------------------------------------------------

    /// The recognizer gets the finger's events from now on, and competes for it.
    void Join(const GestureRecognizer& recognizer);
    /// The recognizer no longer gets the finger's events, nor competes for it.
    void Leave(const GestureRecognizer& recognizer);
    /// Lets the recognizer win if it still competes. Rejects it if its owner may not take the
    /// touch.
    void Claim(const GestureRecognizer& recognizer);
    /// Returns the drag that should have the finger, or null: the one with the highest priority,
    /// even if another has the finger already. Only the first drag that calls this can have it, and
    /// those of the same GestureType, such as HORIZONTAL_DRAG, on its component and around it.
    std::shared_ptr<GestureRecognizer> ChooseDrag(const GestureRecognizer& drag);
    /// Cancels the drag `from`, and starts the drag `to` where the finger is.
    void HandOver(const TouchPointerEvent& event, GestureRecognizer& from, GestureRecognizer& to);

private:
    using Recognizer = std::shared_ptr<GestureRecognizer>;

    struct Entry {
        std::weak_ptr<GestureRecognizer> recognizer;
        GestureType type;
        bool getsEvents = false;
        bool competes = false;
    };

    /// Returns the recognizer, or null if it has been destroyed. If its owner can no longer be
    /// touched, cancels its gesture and returns null.
    static Recognizer GetOrCancel(const Entry& entry);
    /// Like GetOrCancel, but returns null for a recognizer that does not compete.
    static Recognizer GetCompetitorOrCancel(const Entry& entry) {
        return entry.competes ? GetOrCancel(entry) : nullptr;
    }
    Entry* Find(const GestureRecognizer& recognizer);
    const Entry* Find(const GestureRecognizer& recognizer) const {
        return const_cast<GesturePointer*>(this)->Find(recognizer);
    }
    /// Returns whether the finger went down on content that moves by itself, and too much for a
    /// tap. The finger then stops that content, and neither taps nor presses anything.
    bool IsOnUnsettledContent() const;

    /// Starts the timer for the next call of GestureRecognizer::HandleHold. `rested` is the time
    /// since the down.
    void StartHoldTimer(std::chrono::nanoseconds rested);
    void OnHold(std::chrono::nanoseconds rested);

    bool IsAwaitingSecondTap() const;
    bool IsSecondTap(const TouchPointerEvent& down, const GestureRecognizer& doubleTap) const;
    /// Rejects the double taps, and lets the first recognizer win that still competes.
    void DecideAsTap();
    /// Takes the touch away from the components inside the recognizer's owner. Returns false if one
    /// of them forbids that: then the recognizer can't win. Does nothing and returns true if
    /// AppConfig::isTouchGestureBound_ is false, or if the next touch has begun.
    bool TryTakeTouch(GestureRecognizer& recognizer) const;
    /// Accepts `candidate` if `mayWin` is true, or else rejects it. Rejects all others that
    /// compete.
    void Decide(Entry& candidate, bool mayWin);
    void Reject(Entry& entry);

    const int id_;
    std::vector<Entry> entries_;  // in the order in which they would win
    /// The first drag that called ChooseDrag. Null if there is none.
    const Entry* firstDrag_ = nullptr;
    bool up_ = false;
    Vector2<float> upPosition_;
    /// Set when another touch has begun after the up. The winner must not take that touch.
    bool isNextTouchDown_ = false;
    LoopTimer timer_;  // runs for long presses, and after the up for double taps
};

}  // namespace KIVO::QOR
