#pragma once

#include <array>
#include <chrono>
#include <cstdint>
#include <optional>

#include "base/shared_data_pointer.h"
#include "qorcoreui_adapter/geometry/vector2.h"

namespace KIVO::QOR {

class UIComponent;
class UnifiedNonTouchScroller;

/// What wheel or crown have begun to turn in a window keeps the turn, also at its end, until they
/// have rested, the pointer has moved away, or a key, a button or a finger has gone down. Each step
/// is offered to all as ever, but nothing else turns by it, only because it comes under the
/// pointer, or gets the focus, on the way. Listeners of the application keep nothing: some take
/// whatever nothing else does.
class KeptTurn {
public:
    /// After the last step.
    static constexpr std::chrono::milliseconds REST{600};
    /// How far the pointer may move from one step to the next.
    static constexpr float SLOP_VP = 16;

    /// Each has a keeper of its own: who swipes through a row goes on down the page at once.
    enum Source { CROWN, WHEEL, WHEEL_SIDEWAYS, SOURCES };

    /// Around the time in which the root offers a step.
    void BeginStep(Source source, const Vector2<float>& pointer, float density);
    void EndStep() { isOffered_ = false; }
    /// Null also when the keeper has gone. Then nothing turns until the end.
    UIComponent* GetKeeper() const {
        return turns_[source_].kept ? turns_[source_].keeper.Get() : nullptr;
    }
    /// Whether the component may turn by the present step, as by any that the root does not offer.
    static bool MayTurn(const UIComponent& component);
    /// For one that may, and whether it has. The first that has becomes the keeper. Returns whether
    /// the step is used up, as each one is by the keeper.
    static bool Keep(UIComponent& component, UnifiedNonTouchScroller* scroller, bool hasTurned);
    void End() { *this = {}; }
    /// Ends it together with the scrolls that are under way.
    void Finish();

    // What snaps back after each step goes on with the next one from where it was left, so that
    // slow steps add up. The place is in terms of its own.

    static void Leave(UIComponent& component, const Vector2<int>& place);
    /// The application has sent it elsewhere.
    static void Forget(const UIComponent& component);
    /// For what gets a step. Answers once, and only if its turn had begun before.
    static std::optional<Vector2<int>> TakeUp(const UIComponent& component);

private:
    struct Turn {
        bool kept = false;
        SharedDataPointer<UIComponent> keeper;
        UnifiedNonTouchScroller* scroller = nullptr;  // the keeper's
        int64_t lastStepNs = 0;
        Vector2<float> pointer;  // at the last step
    };

    std::array<Turn, SOURCES> turns_;
    Source source_ = CROWN;
    bool isOffered_ = false;  // the present step
    SharedDataPointer<UIComponent> left_;
    Vector2<int> leftAt_;
};

}  // namespace KIVO::QOR
