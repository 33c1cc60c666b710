/*
 * Keeps two lists for each pointer id: the route, whose recognizers get the pointer's events, and
 * the candidates, from which a winner is picked by priority. The first filter call after
 * SelectCandidates narrows the candidates to one type, and SelectWinner reads what is left.
 * TransferTouchEvent ends one recognizer's gesture and starts another's at the same place. Both
 * lists hold shared pointers, so a listed recognizer stays alive until it is removed or the
 * pointer is cleared.
 */
#include "qor/gesture/gesture_event_router.h"

#include <algorithm>
#include <utility>

#include "base/logger.h"
#include "qor/gesture/gesture_recognizer.h"

namespace KIVO::QOR {

namespace {

using Recognizer = GestureEventRouter::Recognizer;

void Erase(std::vector<Recognizer>& recognizers, const GestureRecognizer* recognizer) {
    std::erase_if(recognizers, [recognizer](const auto& each) { return each.get() == recognizer; });
}

Vector2<float> GetLocation(const GestureOwner& owner) {
    const Vector2<int> location = owner.GetLocationOnScreen();
    return {static_cast<float>(location.x), static_cast<float>(location.y)};
}

/// Null for one that an earlier listener of this event has removed.
const GestureOwner* GetActiveOwner(const GestureRecognizer& recognizer) {
    return recognizer.IsWithdrawn() ? nullptr : recognizer.GetOwner();
}

}  // namespace

GestureEventRouter& GestureEventRouter::Instance() {
    static GestureEventRouter instance;
    return instance;
}

void GestureEventRouter::AddRoute(int pointerId, Recognizer recognizer) {
    routes_[pointerId].push_back(std::move(recognizer));
}

void GestureEventRouter::RemoveRoute(int pointerId, const GestureRecognizer* recognizer) {
    const auto route = routes_.find(pointerId);
    if (route == routes_.end()) {
        return;
    }
    Erase(route->second, recognizer);
    // Drops an emptied list too, so that routes_ does not collect ids of pointers that no
    // recognizer handles any more.
    if (route->second.empty()) {
        routes_.erase(route);
    }
}

std::vector<Recognizer> GestureEventRouter::GetRoute(int pointerId) const {
    const auto route = routes_.find(pointerId);
    return route != routes_.end() ? route->second : std::vector<Recognizer>();
}

void GestureEventRouter::Route(const TouchPointerEvent& event) {
    // The copied route fixes who gets this event: one that joins during the loop waits for the
    // next, and one that leaves still gets this one unless it is withdrawn.
    for (const Recognizer& recognizer : GetRoute(event.pointerId)) {
        if (const GestureOwner* owner = GetActiveOwner(*recognizer)) {
            recognizer->HandleTouchEvent(Convert2Relative(event, owner));
        }
    }
}

TouchPointerEvent GestureEventRouter::Convert2Relative(const TouchPointerEvent& event,
                                                       const GestureOwner* owner) {
    if (owner == nullptr) {
        return event;
    }
    TouchPointerEvent converted = event;
    converted.localPosition = event.position - GetLocation(*owner);
    // Equal times mean that the owner got this touch event too. A second finger on the screen that
    // is the first on the owner then becomes a FIRST_DOWN; otherwise the event keeps its own
    // action.
    if (const GestureOwner::SeenTouch seen = owner->GetLastSeenTouch(); seen.time == event.time) {
        converted.action = seen.action;
    }
    return converted;
}

void GestureEventRouter::Clear(int pointerId) {
    routes_.erase(pointerId);
    candidates_.erase(pointerId);
}

void GestureEventRouter::Abort(int pointerId) {
    for (const Recognizer& recognizer : GetRoute(pointerId)) {
        recognizer->Dispose();
    }
    Clear(pointerId);
}

void GestureEventRouter::RemoveCandidate(const GestureRecognizer* recognizer) {
    for (auto& [pointerId, candidates] : candidates_) {
        // An emptied list stays in the map, so HasCandidates remains true; SelectWinner then
        // returns null.
        Erase(candidates.recognizers, recognizer);
    }
}

void GestureEventRouter::SelectCandidates(int pointerId, std::vector<Recognizer> recognizers) {
    candidates_[pointerId] = Candidates{std::move(recognizers)};
}

void GestureEventRouter::FilterCandidates(int pointerId, const GestureRecognizer& recognizer) {
    const auto found = candidates_.find(pointerId);
    if (found == candidates_.end() || std::exchange(found->second.filtered, true)) {
        return;
    }
    std::vector<Recognizer>& candidates = found->second.recognizers;
    // Cuts off everything before the recognizer. From a vertical drag, a tap and another vertical
    // drag, filtering by the first leaves the first and the third. If the recognizer is not
    // listed, find returns the end and the list becomes empty.
    candidates.erase(candidates.begin(),
                     std::ranges::find(candidates, &recognizer, &Recognizer::get));
    std::erase_if(candidates, [type = recognizer.GetGestureType()](const Recognizer& candidate) {
        return candidate->GetGestureType() != type;
    });
}

Recognizer GestureEventRouter::SelectWinner(int pointerId) const {
    const auto found = candidates_.find(pointerId);
    if (found == candidates_.end() || found->second.recognizers.empty()) {
        return nullptr;
    }
    // Priorities 1, 3, 3 give the second entry, since max_element returns the first of equal
    // maxima.
    return *std::ranges::max_element(found->second.recognizers, {},
                                     &GestureRecognizer::GetPriority);
}

void GestureEventRouter::HandleTouchEventByCandidates(int pointerId, const TouchPointerEvent& event,
                                                      GestureOwner& from) {
    const auto found = candidates_.find(pointerId);
    if (found == candidates_.end()) {
        return;
    }
    for (const Recognizer& candidate : std::vector(found->second.recognizers)) {
        if (const GestureOwner* owner = GetActiveOwner(*candidate)) {
            candidate->HandleTouchEvent(ConvertTouchEvent(event, from, *owner));
        }
    }
}

TouchPointerEvent GestureEventRouter::ConvertTouchEvent(const TouchPointerEvent& event,
                                                        const GestureOwner& from,
                                                        const GestureOwner& to) {
    TouchPointerEvent down = event;
    // With `from` at 200,0 and `to` at 180,20, the local point 50,70 becomes 70,50; both mean
    // 250,70 on the screen.
    down.localPosition += GetLocation(from) - GetLocation(to);
    down.action = TouchAction::FIRST_DOWN;
    return down;
}

void GestureEventRouter::TransferTouchEvent(const TouchPointerEvent& event, GestureRecognizer& from,
                                            GestureRecognizer& to) {
    if (from.GetOwner() == nullptr || to.GetOwner() == nullptr) {
        return;
    }
    LogDebug("TransferTouchEvent %s -> %s", from.GetDescription(), to.GetDescription());
    const TouchPointerEvent down = ConvertTouchEvent(event, *from.GetOwner(), *to.GetOwner());
    // The down is converted before this, while both owners are known to exist. Dispose may
    // withdraw `to` or end its owner, so that is checked again before `to` starts.
    from.Dispose();
    if (GetActiveOwner(to) != nullptr) {
        to.AddTouchPointer(down);
        to.AcceptGesture(event.pointerId);
    }
}

}  // namespace KIVO::QOR
