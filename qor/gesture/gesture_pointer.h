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

/// One finger, with the recognizers of the components on which it went down. Those that join it
/// hear its events and compete for it: the first to claim it wins. If it is lifted unclaimed, the
/// first that still competes wins. While a double tap competes, that decision waits for a second
/// down, or until it is too late for one.
///
/// A listener may remove or destroy any recognizer. So each has its place in `entries_` until the
/// finger goes, and is skipped there once it is gone. A recognizer whose owner can no longer be
/// touched is cancelled when its turn comes.
class GesturePointer : public std::enable_shared_from_this<GesturePointer> {
public:
    using Recognizers = std::vector<std::shared_ptr<GestureRecognizer>>;

    /// From the first up to the second down.
    static constexpr std::chrono::milliseconds DOUBLE_TAP_TIME{300};
    static constexpr float DOUBLE_TAP_WAY_VP = 100;

    /// The recognizers come from the inside out.
    GesturePointer(int id, const Recognizers& touched);

    // What the finger does. -----------------------------------------------------------------------

    void Down(const TouchPointerEvent& event);
    void Move(const TouchPointerEvent& event);
    void Up(const TouchPointerEvent& event);
    /// It has been taken away, or its up was lost: all gestures that it has a part in are
    /// cancelled.
    void Cancel();
    /// After its up: a finger has come down on `touched`. True when that makes a double tap, which
    /// has the new finger for itself. Otherwise a tap that has waited for it comes now.
    bool FinishTap(const TouchPointerEvent& down, const Recognizers& touched);

    int GetId() const { return id_; }
    bool IsUp() const { return up_; }
    /// It is up, and no tap waits for the next down.
    bool IsOver() const { return up_ && !timer_.IsActive(); }

    // What its recognizers do. --------------------------------------------------------------------

    /// Hears its events from now on, and competes for it.
    void Join(const GestureRecognizer& recognizer);
    /// The recognizer no longer hears its events, nor competes for it.
    void Leave(const GestureRecognizer& recognizer);
    /// Wins, if it still competes and its owner may take the touch.
    void Claim(const GestureRecognizer& recognizer);
    /// Returns the drag that should have the finger. The first drag that asks here decides the
    /// type. Of the drags of that type on the same component or around it, the one with the highest
    /// priority is chosen, even if another has the finger already.
    std::shared_ptr<GestureRecognizer> ChooseDrag(const GestureRecognizer& drag);
    /// Cancels one drag, and starts the other where the finger is.
    void HandOver(const TouchPointerEvent& event, GestureRecognizer& from, GestureRecognizer& to);

private:
    using Recognizer = std::shared_ptr<GestureRecognizer>;

    struct Entry {
        std::weak_ptr<GestureRecognizer> recognizer;
        GestureType type;
        bool hears = false;
        bool competes = false;
    };

    /// The recognizer, or null. If its owner can no longer be touched, its gesture is cancelled
    /// first.
    static Recognizer GetOrCancel(const Entry& entry);
    static Recognizer GetCompetitorOrCancel(const Entry& entry) {
        return entry.competes ? GetOrCancel(entry) : nullptr;
    }
    Entry* Find(const GestureRecognizer& recognizer);
    const Entry* Find(const GestureRecognizer& recognizer) const {
        return const_cast<GesturePointer*>(this)->Find(recognizer);
    }
    /// Whether the finger went down on content that moves by itself, and fast. The finger then
    /// stops that content, and neither taps nor presses anything.
    bool IsOnFastContent() const;

    /// Starts the timer for the next GestureRecognizer::HandleHold. `rested` is the time since the
    /// down.
    void AwaitHold(std::chrono::nanoseconds rested);
    void OnHold(std::chrono::nanoseconds rested);

    bool IsAwaitingSecondTap() const;
    bool IsSecondTap(const TouchPointerEvent& down, const GestureRecognizer& doubleTap) const;
    /// Rejects the double taps, and lets the first recognizer win that still competes.
    void DecideAsTap();
    bool TryTakeTouch(GestureRecognizer& recognizer) const;
    void Decide(Entry& winner, bool mayWin);
    void Reject(Entry& entry);

    const int id_;
    std::vector<Entry> entries_;  // in the order in which they would win
    size_t firstDrag_;            // that has asked for the finger
    bool up_ = false;
    Vector2<float> upPosition_;
    bool outdated_ = false;  // another touch has begun, which this finger's winner must not take
    LoopTimer timer_;        // for long presses, and after the up for double taps
};

}  // namespace KIVO::QOR
