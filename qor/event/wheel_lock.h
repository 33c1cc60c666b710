#pragma once

#include <array>
#include <chrono>
#include <cstdint>
#include <optional>
#include <vector>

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
    /// Pause after the last step that ends the lock.
    static constexpr std::chrono::milliseconds REST{600};
    /// How far the pointer may move from one step to the next.
    static constexpr float SLOP_VP = 16;

    /// Each has a lock of its own, so that a swipe through a row can be followed at once by one
    /// down the page.
    enum Source { CROWN, WHEEL, WHEEL_SIDEWAYS, SOURCES };

    /// The root calls BeginStep before it offers a step to its components, and EndStep afterwards.
    void BeginStep(Source source, const Vector2<float>& pointer, float density);
    void EndStep() { isOffered_ = false; }
    /// The component that gets all steps. Null without one, and when it has been destroyed: then
    /// nothing scrolls until the lock ends.
    UIComponent* GetLockedComponent() const {
        return turns_[source_].isLocked ? turns_[source_].lockedComponent.Get() : nullptr;
    }
    /// Whether the component may scroll by the present step. Always true for a step that the root
    /// does not offer.
    static bool IsScrollAllowed(const UIComponent& component);
    /// Call it after IsScrollAllowed has returned true, with whether the component has scrolled.
    /// The first component that has is locked: it gets all further steps. Returns whether the step
    /// is consumed. The locked component consumes every step, even at its end.
    static bool LockIfScrolled(UIComponent& component, UnifiedNonTouchScroller* scroller,
                               bool hasTurned);
    void End() { *this = {}; }
    /// Ends the lock, and the running scrolls of the locked components.
    void Finish();

    // A component that snaps back after each step, such as a picker, stores here the place to which
    // the step has moved it. The next step goes on from there, so that slow steps add up. What
    // `place` means is up to the component.

    static void StorePlace(UIComponent& component, const Vector2<int>& place);
    /// Drops the component's place, as the application has scrolled it elsewhere.
    static void Forget(const UIComponent& component);
    /// Returns the component's place if it has stored one and a component is locked. Drops it in
    /// any case.
    static std::optional<Vector2<int>> TakePlace(const UIComponent& component);

private:
    struct Turn {
        bool isLocked = false;
        SharedDataPointer<UIComponent> lockedComponent;
        UnifiedNonTouchScroller* scroller = nullptr;  // of the locked component; may be null
        int64_t lastStepNs = 0;
        Vector2<float> pointer;  // at the last step
    };

    struct Place {
        SharedDataPointer<UIComponent> component;
        Vector2<int> place;
    };

    void DropPlace(const UIComponent& component);

    std::array<Turn, SOURCES> turns_;
    Source source_ = CROWN;
    bool isOffered_ = false;     // set while the root offers a step to its components
    std::vector<Place> places_;  // one for each component: a row and a column may turn by turns
};

}  // namespace KIVO::QOR
