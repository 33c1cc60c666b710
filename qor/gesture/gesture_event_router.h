#pragma once

#include <map>
#include <memory>
#include <vector>

#include "qor/event/touch_pointer_event.h"

namespace KIVO::QOR {

class GestureOwner;
class GestureRecognizer;

/// Takes each pointer's events to the recognizers that handle it, and lets the drags of nested
/// components agree on who gets it. One for all scenes; for the UI thread.
class GestureEventRouter {
public:
    using Recognizer = std::shared_ptr<GestureRecognizer>;

    static GestureEventRouter& Instance();

    // ---- Routes

    void AddRoute(int pointerId, Recognizer recognizer);
    void RemoveRoute(int pointerId, const GestureRecognizer* recognizer);
    /// To all of the pointer's route that have an owner, in the order in which they joined.
    void Route(const TouchPointerEvent& event);
    /// The event as the owner saw it: with its local position, and with the action that its own
    /// share of the touch had. Unchanged without an owner.
    static TouchPointerEvent Convert2Relative(const TouchPointerEvent& event,
                                              const GestureOwner* owner);

    /// Forgets the pointer's route and candidates.
    void Clear(int pointerId);
    /// The same, after disposing all on the route.
    void Abort(int pointerId);
    /// Takes it out of the candidates of all pointers.
    void RemoveCandidate(const GestureRecognizer* recognizer);

    // ---- Candidates: all recognizers under a pointer's down, in the order of its arena

    void SelectCandidates(int pointerId, std::vector<Recognizer> recognizers);
    bool HasCandidates(int pointerId) const { return candidates_.contains(pointerId); }
    /// Keeps the recognizer, and those of its type after it. Only the first call after a down
    /// counts.
    void FilterCandidates(int pointerId, const GestureRecognizer& recognizer);
    /// The first of those with the highest priority; null when there are none.
    Recognizer SelectWinner(int pointerId) const;
    /// Shows all candidates the event of `from` as a down.
    void HandleTouchEventByCandidates(int pointerId, const TouchPointerEvent& event,
                                      GestureOwner& from);
    /// A down at the same place, local to another owner.
    static TouchPointerEvent ConvertTouchEvent(const TouchPointerEvent& event,
                                               const GestureOwner& from, const GestureOwner& to);
    /// One gesture ends, and the other starts where the pointer is. Needs the owners of both.
    void TransferTouchEvent(const TouchPointerEvent& event, GestureRecognizer& from,
                            GestureRecognizer& to);

private:
    struct Candidates {
        std::vector<Recognizer> recognizers;
        bool filtered = false;
    };

    GestureEventRouter() = default;

    /// A copy, to be walked while its recognizers call out.
    std::vector<Recognizer> GetRoute(int pointerId) const;

    std::map<int, std::vector<Recognizer>> routes_;
    std::map<int, Candidates> candidates_;
};

}  // namespace KIVO::QOR
