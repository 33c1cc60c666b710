/*
 * Runs the competition of the recognizers under one finger, from its down until one of them wins.
 * Each entry has two flags: `getsEvents` for moves and the up, and `competes` for a chance to win.
 * Recognizers change them through Join, Leave and Claim while an event or a timer is being
 * handled, so the loops read them afresh for each entry. Decide accepts one recognizer and rejects
 * the other competitors, after a claim, at the up, or when no second tap is awaited any more. One
 * timer serves the holds before the up and the wait for a second tap after it.
 */
#include "qor/gesture/gesture_pointer.h"

#include <algorithm>
#include <cmath>

#include "base/logger.h"
#include "qor/gesture/gesture_recognizer.h"
#include "qorcoreui/timer/app_config.h"

namespace KIVO::QOR {

namespace {

/// Returns the event as the recognizer's owner sees it: with a local position, and with an action
/// that counts only the fingers on the owner.
TouchPointerEvent AsSeenBy(const GestureRecognizer& recognizer, const TouchPointerEvent& event) {
    const GestureOwner* owner = recognizer.GetOwner();
    if (owner == nullptr) {
        return event;
    }
    TouchPointerEvent seen = event;
    const Vector2<int> corner = owner->GetLocationOnScreen();
    seen.localPosition =
        event.position - Vector2<float>(static_cast<float>(corner.x), static_cast<float>(corner.y));
    // If the owner has got this touch event too, use the action that it got.
    if (const GestureOwner::SeenTouch last = owner->GetLastSeenTouch(); last.time == event.time) {
        seen.action = last.action;
    }
    return seen;
}

}  // namespace

GesturePointer::GesturePointer(int id, const Recognizers& touched) : id_(id) {
    Recognizers sorted = touched;
    std::ranges::stable_sort(sorted, [](const auto& a, const auto& b) { return *a < *b; });
    for (const Recognizer& recognizer : sorted) {
        // Entries refer weakly to their recognizers, so the type is stored beside them. The
        // entries must stay in place from here on: firstDrag_ and the receivers in Move point to
        // them.
        entries_.push_back({recognizer, recognizer->GetTypeOnScreen()});
    }
}

// Returns null for a recognizer that is gone or can't be touched. The cancel comes only when an
// event or a timer gets to the entry: a box that leaves its window under a resting finger is
// cancelled at the next hold. Cancel may change the flags of entries, so callers must not rely on
// values read before.
GesturePointer::Recognizer GesturePointer::GetOrCancel(const Entry& entry) {
    Recognizer recognizer = entry.recognizer.lock();
    if (recognizer != nullptr && !recognizer->CanBeTouched()) {
        recognizer->Cancel();
        return nullptr;
    }
    return recognizer;
}

GesturePointer::Entry* GesturePointer::Find(const GestureRecognizer& recognizer) {
    const auto found = std::ranges::find_if(entries_, [&recognizer](const Entry& entry) {
        return entry.recognizer.lock().get() == &recognizer;
    });
    return found != entries_.end() ? &*found : nullptr;
}

// What the finger does. ---------------------------------------------------------------------------

bool GesturePointer::IsOnUnsettledContent() const {
    return std::ranges::any_of(entries_, [](const Entry& entry) {
        const Recognizer recognizer = IsDrag(entry.type) ? entry.recognizer.lock() : nullptr;
        return recognizer != nullptr && recognizer->GetOwner() != nullptr &&
               recognizer->GetOwner()->IsTooUnsettledToTap();
    });
}

void GesturePointer::Down(const TouchPointerEvent& event) {
    for (const Entry& entry : entries_) {
        if (const Recognizer recognizer = entry.recognizer.lock()) {
            recognizer->RememberPointer(shared_from_this());
        }
    }
    // Asked once, before any drag gets the down. Drags come before taps, so if one stopped its
    // content at the down, a later check would let the tap in.
    const bool isOnUnsettledContent = IsOnUnsettledContent();
    for (const Entry& entry : entries_) {
        const bool movesContent = IsDrag(entry.type) || entry.type == GestureType::SCALE;
        if (isOnUnsettledContent && !movesContent) {
            continue;  // the finger stops the content, and neither taps nor presses
        }
        if (const Recognizer recognizer = GetOrCancel(entry)) {
            recognizer->AddTouchPointer(AsSeenBy(*recognizer, event));
        }
    }
    StartHoldTimer(std::chrono::nanoseconds::zero());
}

void GesturePointer::Move(const TouchPointerEvent& event) {
    // A recognizer may join or leave the finger during this event. One that joins, such as a drag
    // that takes the finger over, gets only the next event. One that leaves gets no more.
    std::vector<const Entry*> receivers;
    for (const Entry& entry : entries_) {
        if (entry.getsEvents) {
            receivers.push_back(&entry);
        }
    }
    for (const Entry* entry : receivers) {
        if (!entry->getsEvents) {
            continue;
        }
        if (const Recognizer recognizer = GetOrCancel(*entry)) {
            recognizer->HandleTouchEvent(AsSeenBy(*recognizer, event));
        }
    }
}

void GesturePointer::Up(const TouchPointerEvent& event) {
    // up_ is still false here, though the hold timer may be running. If it were set first, a
    // double tap that leaves during this call would make Leave decide before all have got the up.
    Move(event);  // the recognizers get the up like a move
    up_ = true;
    upPosition_ = event.position;
    for (Entry& entry : entries_) {
        entry.getsEvents = false;
    }
    if (!IsAwaitingSecondTap()) {
        DecideAsTap();
        return;
    }
    timer_.Start(DOUBLE_TAP_TIME, [self = weak_from_this()] {
        if (const auto pointer = self.lock()) {
            pointer->DecideAsTap();
        }
    });
}

void GesturePointer::Cancel() {
    // Both are set before the cancels, so that Leave sees no pending tap and lets no other
    // recognizer win. The loop below also reaches a winner: it competes no more, but still gets
    // events.
    up_ = true;
    timer_.Stop();
    for (const Entry& entry : entries_) {
        const Recognizer recognizer = entry.recognizer.lock();
        if (recognizer != nullptr && (entry.getsEvents || entry.competes)) {
            recognizer->Cancel();
        }
    }
}

bool GesturePointer::FinishTap(const TouchPointerEvent& down, const Recognizers& touched) {
    // Set this first: the loop may cancel the last double tap, and so let a tap win.
    isNextTouchDown_ = true;
    for (Entry& entry : entries_) {
        const Recognizer recognizer =
            entry.type == GestureType::DOUBLE_TAP ? GetCompetitorOrCancel(entry) : nullptr;
        if (recognizer != nullptr && IsSecondTap(down, *recognizer) &&
            std::ranges::find(touched, recognizer) != touched.end()) {
            timer_.Stop();
            isNextTouchDown_ = false;  // the double tap may take the new touch
            Decide(entry, TryTakeTouch(*recognizer));
            return true;
        }
    }
    // Changes nothing if a cancel in the loop has already brought the decision, since no entry
    // competes then.
    DecideAsTap();
    return false;
}

// What its recognizers do. ------------------------------------------------------------------------

void GesturePointer::Join(const GestureRecognizer& recognizer) {
    if (Entry* entry = Find(recognizer)) {
        entry->getsEvents = entry->competes = true;
    }
}

void GesturePointer::Leave(const GestureRecognizer& recognizer) {
    if (Entry* entry = Find(recognizer)) {
        entry->getsEvents = entry->competes = false;
    }
    // Before the up, an active timer measures a hold; only after it does it mean the wait for a
    // second tap.
    const bool isTapPending = up_ && timer_.IsActive();
    if (isTapPending && !IsAwaitingSecondTap()) {
        DecideAsTap();  // the last double tap has left, so no second tap is awaited any more
    }
}

void GesturePointer::Claim(const GestureRecognizer& recognizer) {
    Entry* entry = Find(recognizer);
    // A decision clears `competes` for all entries, so a claim that comes after it has no effect.
    if (entry == nullptr || !entry->competes) {
        return;
    }
    const Recognizer claimant = entry->recognizer.lock();
    if (TryTakeTouch(*claimant)) {
        Decide(*entry, /*mayWin=*/true);
        return;
    }
    LogDebug("Resolve reject instead of accept in %s for touch not preemptable",
             claimant->GetDescription());
    Reject(*entry);
    entry->recognizer.reset();  // ChooseDrag must not return it any more
    if (entry == firstDrag_) {
        firstDrag_ = nullptr;  // the next drag that calls ChooseDrag takes its place
    }
}

std::shared_ptr<GestureRecognizer> GesturePointer::ChooseDrag(const GestureRecognizer& drag) {
    if (firstDrag_ == nullptr) {
        firstDrag_ = Find(drag);
    }
    const Entry* const first = firstDrag_;
    // Entries of one type run from the innermost component to the outermost. Of equal priorities,
    // the first drag wins.
    Recognizer chosen;
    for (const Entry& entry : entries_) {
        // Compares addresses, which needs entries_ to be contiguous. With the first drag at
        // priority 1 and two around it at 3, the inner of those two is chosen; drags inside the
        // first are not considered.
        const bool isFirstOrAroundIt =
            first != nullptr && &entry >= first && entry.type == first->type;
        const Recognizer each = isFirstOrAroundIt ? GetOrCancel(entry) : nullptr;
        if (each != nullptr && each->HasListener() &&
            (chosen == nullptr || each->GetPriority() > chosen->GetPriority())) {
            chosen = each;
        }
    }
    return chosen;
}

void GesturePointer::HandOver(const TouchPointerEvent& event, GestureRecognizer& from,
                              GestureRecognizer& to) {
    LogDebug("TransferTouchEvent %s -> %s", from.GetDescription(), to.GetDescription());
    TouchPointerEvent down = AsSeenBy(to, event);
    down.action = TouchAction::FIRST_DOWN;
    // Ends the old gesture before the new one gets its down. Decide does not look at the
    // `competes` flag of `to`, so `to` can win even if an earlier decision has rejected it.
    from.Cancel();
    to.AddTouchPointer(down);
    if (Entry* entry = Find(to)) {
        Decide(*entry, /*mayWin=*/true);
    }
}

// Long presses. -----------------------------------------------------------------------------------

void GesturePointer::StartHoldTimer(std::chrono::nanoseconds rested) {
    std::chrono::nanoseconds next = GestureRecognizer::NEVER;
    for (const Entry& entry : entries_) {
        const Recognizer recognizer = entry.competes ? entry.recognizer.lock() : nullptr;
        // Strictly greater, so that a hold just served is not timed again. With hold times of 300
        // and 500 ms, the timer first runs for 300 ms, and after OnHold for the remaining 200.
        if (recognizer != nullptr && recognizer->GetHoldTime() > rested) {
            next = std::min(next, recognizer->GetHoldTime());
        }
    }
    if (next == GestureRecognizer::NEVER) {
        return;
    }
    timer_.Start(next - rested, [self = weak_from_this(), next] {
        if (const auto pointer = self.lock()) {
            pointer->OnHold(next);
        }
    });
}

void GesturePointer::OnHold(std::chrono::nanoseconds rested) {
    for (const Entry& entry : entries_) {
        // Asked for each entry in turn: once a press has won in HandleHold, the others no longer
        // compete and are passed over.
        const Recognizer recognizer = GetCompetitorOrCancel(entry);
        if (recognizer != nullptr && recognizer->GetHoldTime() <= rested) {
            recognizer->HandleHold();
        }
    }
    StartHoldTimer(rested);
}

// The decision. -----------------------------------------------------------------------------------

bool GesturePointer::IsAwaitingSecondTap() const {
    return std::ranges::any_of(entries_, [](const Entry& entry) {
        return entry.competes && entry.type == GestureType::DOUBLE_TAP;
    });
}

bool GesturePointer::IsSecondTap(const TouchPointerEvent& down,
                                 const GestureRecognizer& doubleTap) const {
    // Measured from where the finger was lifted, not from the first down: an offset of 3,4 counts
    // as 5 pixels.
    const Vector2<float> offset = down.position - upPosition_;
    return down.pointerId == id_ &&
           std::hypot(offset.x, offset.y) <= doubleTap.vp2px(DOUBLE_TAP_DISTANCE_VP) &&
           AsSeenBy(doubleTap, down).action == TouchAction::FIRST_DOWN;
}

void GesturePointer::DecideAsTap() {
    // Stopped before the rejections, since a double tap that calls Leave while being rejected
    // would otherwise start this decision again.
    timer_.Stop();
    for (Entry& entry : entries_) {
        if (entry.type == GestureType::DOUBLE_TAP) {
            Reject(entry);
        }
    }
    for (Entry& entry : entries_) {
        if (const Recognizer first = GetCompetitorOrCancel(entry)) {
            // Only the first competitor gets a try. If it can't take the touch, Decide rejects
            // all, and no outer tap wins instead.
            Decide(entry, TryTakeTouch(*first));
            return;
        }
    }
}

bool GesturePointer::TryTakeTouch(GestureRecognizer& recognizer) const {
    // The order matters, because the last call doesn't just ask: it takes the touch from inner
    // components. Once the next touch is down, a late tap must win without that, or it would take
    // the new touch.
    return !AppConfig::isTouchGestureBound_ || isNextTouchDown_ ||
           recognizer.TryInterceptTouchBeforeAccept();
}

void GesturePointer::Decide(Entry& candidate, bool mayWin) {
    const Recognizer recognizer = candidate.recognizer.lock();
    LogDebug("Resolve(Accept) %s, AcceptForMatchedStageMember. canConsume=%d",
             recognizer->GetDescription(), mayWin);
    // The flag is cleared first, so that the loop below passes over the winner. Without `mayWin`
    // the candidate still competes and is rejected with the rest.
    if (mayWin) {
        candidate.competes = false;
        recognizer->AcceptGesture(id_);
    }
    for (Entry& entry : entries_) {
        Reject(entry);
    }
}

void GesturePointer::Reject(Entry& entry) {
    if (!entry.competes) {
        return;
    }
    // Cleared before the call, so that a recognizer that calls back from RejectGesture is already
    // out and isn't rejected twice.
    entry.getsEvents = entry.competes = false;
    if (const Recognizer recognizer = entry.recognizer.lock()) {
        recognizer->RejectGesture(id_);
    }
}

}  // namespace KIVO::QOR
