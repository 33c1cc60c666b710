#include "qor/gesture/gesture_pointer.h"

#include <algorithm>
#include <cmath>

#include "base/logger.h"
#include "qor/gesture/gesture_recognizer.h"
#include "qorcoreui/timer/app_config.h"

namespace KIVO::QOR {

namespace {

/// With the position from the owner's corner, and with the action that the owner's own share of the
/// touch had.
TouchPointerEvent AsSeenBy(const GestureRecognizer& recognizer, const TouchPointerEvent& event) {
    const GestureOwner* owner = recognizer.GetOwner();
    if (owner == nullptr) {
        return event;
    }
    TouchPointerEvent seen = event;
    const Vector2<int> corner = owner->GetLocationOnScreen();
    seen.localPosition =
        event.position - Vector2<float>(static_cast<float>(corner.x), static_cast<float>(corner.y));
    if (const GestureOwner::SeenTouch last = owner->GetLastSeenTouch(); last.time == event.time) {
        seen.action = last.action;
    }
    return seen;
}

}  // namespace

GesturePointer::GesturePointer(int id, const Recognizers& touched)
    : id_(id), firstDrag_(touched.size()) {
    Recognizers sorted = touched;
    std::ranges::stable_sort(sorted, [](const auto& a, const auto& b) { return *a < *b; });
    for (const Recognizer& recognizer : sorted) {
        places_.push_back({recognizer, recognizer->GetTypeOnScreen()});
    }
}

GesturePointer::Recognizer GesturePointer::Visit(const Place& place) {
    Recognizer recognizer = place.recognizer.lock();
    if (recognizer != nullptr && !recognizer->CanBeTouched()) {
        recognizer->Cancel();
        return nullptr;
    }
    return recognizer;
}

GesturePointer::Place* GesturePointer::Find(const GestureRecognizer& recognizer) {
    const auto found = std::ranges::find_if(places_, [&recognizer](const Place& place) {
        return place.recognizer.lock().get() == &recognizer;
    });
    return found != places_.end() ? &*found : nullptr;
}

// What the finger does. ---------------------------------------------------------------------------

bool GesturePointer::IsCatching() const {
    return std::ranges::any_of(places_, [](const Place& place) {
        const Recognizer recognizer = IsDrag(place.type) ? place.recognizer.lock() : nullptr;
        return recognizer != nullptr && recognizer->GetOwner() != nullptr &&
               recognizer->GetOwner()->IsRushing();
    });
}

void GesturePointer::Down(const TouchPointerEvent& event) {
    for (const Place& place : places_) {
        if (const Recognizer recognizer = place.recognizer.lock()) {
            recognizer->Meet(shared_from_this());
        }
    }
    const bool catching = IsCatching();
    for (const Place& place : places_) {
        const bool moves = IsDrag(place.type) || place.type == GestureType::SCALE;
        if (const Recognizer recognizer = moves || !catching ? Visit(place) : nullptr) {
            recognizer->AddTouchPointer(AsSeenBy(*recognizer, event));
        }
    }
    AwaitRest(std::chrono::nanoseconds::zero());
}

void GesturePointer::Move(const TouchPointerEvent& event) {
    // Listed first: a drag that gets the finger in this loop starts with the next event.
    std::vector<const Place*> hearing;
    for (const Place& place : places_) {
        if (place.hears) {
            hearing.push_back(&place);
        }
    }
    for (const Place* place : hearing) {
        if (const Recognizer recognizer = place->hears ? Visit(*place) : nullptr) {
            recognizer->HandleTouchEvent(AsSeenBy(*recognizer, event));
        }
    }
}

void GesturePointer::Up(const TouchPointerEvent& event) {
    Move(event);
    up_ = true;
    upPosition_ = event.position;
    for (Place& place : places_) {
        place.hears = false;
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
    up_ = true;
    timer_.Stop();
    for (const Place& place : places_) {
        const Recognizer recognizer = place.recognizer.lock();
        if (recognizer != nullptr && (place.hears || place.competes)) {
            recognizer->Cancel();
        }
    }
}

bool GesturePointer::FinishTap(const TouchPointerEvent& down, const Recognizers& touched) {
    outdated_ = true;
    for (Place& place : places_) {
        const Recognizer recognizer =
            place.type == GestureType::DOUBLE_TAP ? VisitCompetitor(place) : nullptr;
        if (recognizer != nullptr && IsSecondTap(down, *recognizer) &&
            std::ranges::find(touched, recognizer) != touched.end()) {
            timer_.Stop();
            outdated_ = false;  // the new touch is its own
            Decide(place, MayWin(*recognizer));
            return true;
        }
    }
    DecideAsTap();
    return false;
}

// What its recognizers do. ------------------------------------------------------------------------

void GesturePointer::Join(const GestureRecognizer& recognizer) {
    if (Place* place = Find(recognizer)) {
        place->hears = place->competes = true;
    }
}

void GesturePointer::Leave(const GestureRecognizer& recognizer) {
    if (Place* place = Find(recognizer)) {
        place->hears = place->competes = false;
    }
    if (up_ && timer_.IsActive() && !IsAwaitingSecondTap()) {
        DecideAsTap();
    }
}

void GesturePointer::Claim(const GestureRecognizer& recognizer) {
    Place* place = Find(recognizer);
    if (place == nullptr || !place->competes) {
        return;
    }
    if (const Recognizer claimant = place->recognizer.lock(); MayWin(*claimant)) {
        Decide(*place, true);
    } else {
        LogDebug("Resolve reject instead of accept in %s for touch not preemptable",
                 claimant->GetDescription());
        Lose(*place);
        place->recognizer.reset();  // nor may it be chosen any more
        if (firstDrag_ < places_.size() && place == &places_[firstDrag_]) {
            firstDrag_ = places_.size();
        }
    }
}

std::shared_ptr<GestureRecognizer> GesturePointer::ChooseDrag(const GestureRecognizer& drag) {
    if (const Place* place = Find(drag); place != nullptr && firstDrag_ == places_.size()) {
        firstDrag_ = place - places_.data();
    }
    Recognizer chosen;
    for (size_t i = firstDrag_; i < places_.size(); i++) {
        const Recognizer each =
            places_[i].type == places_[firstDrag_].type ? Visit(places_[i]) : nullptr;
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
    from.Cancel();
    to.AddTouchPointer(down);
    if (Place* place = Find(to)) {
        Decide(*place, true);
    }
}

// Long presses. -----------------------------------------------------------------------------------

void GesturePointer::AwaitRest(std::chrono::nanoseconds rested) {
    std::chrono::nanoseconds next = GestureRecognizer::NEVER;
    for (const Place& place : places_) {
        const Recognizer recognizer = place.competes ? place.recognizer.lock() : nullptr;
        if (recognizer != nullptr && recognizer->GetRestTime() > rested) {
            next = std::min(next, recognizer->GetRestTime());
        }
    }
    if (next == GestureRecognizer::NEVER) {
        return;
    }
    timer_.Start(next - rested, [self = weak_from_this(), next] {
        if (const auto pointer = self.lock()) {
            pointer->OnRest(next);
        }
    });
}

void GesturePointer::OnRest(std::chrono::nanoseconds rested) {
    for (const Place& place : places_) {
        const Recognizer recognizer = VisitCompetitor(place);
        if (recognizer != nullptr && recognizer->GetRestTime() <= rested) {
            recognizer->HandleRest();
        }
    }
    AwaitRest(rested);
}

// The decision. -----------------------------------------------------------------------------------

bool GesturePointer::IsAwaitingSecondTap() const {
    return std::ranges::any_of(places_, [](const Place& place) {
        return place.competes && place.type == GestureType::DOUBLE_TAP;
    });
}

bool GesturePointer::IsSecondTap(const TouchPointerEvent& down,
                                 const GestureRecognizer& doubleTap) const {
    const Vector2<float> offset = down.position - upPosition_;
    return down.pointerId == id_ &&
           std::hypot(offset.x, offset.y) <= doubleTap.vp2px(DOUBLE_TAP_WAY_VP) &&
           AsSeenBy(doubleTap, down).action == TouchAction::FIRST_DOWN;
}

void GesturePointer::DecideAsTap() {
    timer_.Stop();
    for (Place& place : places_) {
        if (place.type == GestureType::DOUBLE_TAP) {
            Lose(place);
        }
    }
    for (Place& place : places_) {
        if (const Recognizer first = VisitCompetitor(place)) {
            Decide(place, MayWin(*first));
        }
    }
}

bool GesturePointer::MayWin(GestureRecognizer& recognizer) const {
    return !AppConfig::isTouchGestureBound_ || outdated_ ||
           recognizer.TryInterceptTouchBeforeAccept();
}

void GesturePointer::Decide(Place& winner, bool mayWin) {
    const Recognizer recognizer = winner.recognizer.lock();
    LogDebug("Resolve(Accept) %s, AcceptForMatchedStageMember. canConsume=%d",
             recognizer->GetDescription(), mayWin);
    if (mayWin) {
        winner.competes = false;
        recognizer->AcceptGesture(id_);
    }
    for (Place& place : places_) {
        Lose(place);
    }
}

void GesturePointer::Lose(Place& place) {
    if (!place.competes) {
        return;
    }
    place.hears = place.competes = false;
    if (const Recognizer recognizer = place.recognizer.lock()) {
        recognizer->RejectGesture(id_);
    }
}

}  // namespace KIVO::QOR
