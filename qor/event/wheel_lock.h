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

/// The first component that takes a step of wheel or crown gets all that follow, even at its end,
/// until the steps pause, the pointer moves away, or a key, button or finger goes down. Each step
/// is still offered to the application's listeners, which lock nothing.
class WheelLock {
public:
    /// After the last step.
    static constexpr std::chrono::milliseconds REST{600};
    /// How far the pointer may move from one step to the next.
    static constexpr float SLOP_VP = 16;

    /// Each has a lock of its own, so that a swipe through a row can be followed at once by one
    /// down the page.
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
