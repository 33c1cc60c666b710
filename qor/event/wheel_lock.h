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

/// Locks the wheel or the crown to one component: the first one that a step scrolls gets all
/// further steps, even at the end of its content. So the page around a list does not begin to move
/// when the list has reached its end. The lock ends when the steps pause, the pointer moves away,
/// or a key, a mouse button or a finger goes down. The application's listeners get all steps, and
/// lock nothing.
///
/// The root calls BeginStep, dispatches the step to its components, and calls EndStep. A component
/// that gets the step calls IsScrollAllowed. If that returns true, the component tries to scroll,
/// and calls LockIfScrolled.
class WheelLock {
public:
    /// A pause of this length between two steps ends the lock.
    static constexpr std::chrono::milliseconds REST{600};
    /// The pointer may move this far from one step to the next without ending the lock.
    static constexpr float SLOP_VP = 16;

    /// Each source has its own lock. So after a swipe along a row, a swipe down may scroll the page
    /// at once. SOURCES is their number.
    enum Source { CROWN, WHEEL, WHEEL_SIDEWAYS, SOURCES };

    /// Ends the lock of `source` if the steps have paused, or if the mouse pointer has moved away.
    /// `pointer` is its present position.
    void BeginStep(Source source, const Vector2<float>& pointer, float density);
    void EndStep() { isStepOffered_ = false; }
    /// Returns the component that gets all steps. Null if there is none, or if it has been
    /// destroyed. In the second case nothing scrolls until the lock ends.
    UIComponent* GetLockedComponent() const {
        return states_[source_].isLocked ? states_[source_].lockedComponent.Get() : nullptr;
    }
    /// Returns whether the component may scroll by the current step. Always true while no step is
    /// dispatched.
    static bool IsScrollAllowed(const UIComponent& component);
    /// Call it after IsScrollAllowed has returned true. Locks the component if it has scrolled and
    /// no other one is locked. Returns whether the step is consumed: the locked component consumes
    /// every step, even one that does not scroll it. `scroller` may be null.
    static bool LockIfScrolled(UIComponent& component, UnifiedNonTouchScroller* scroller,
                               bool hasScrolled);
    /// Ends the locks, but not the running scrolls.
    void Unlock() { *this = {}; }
    /// Ends the locks, and the running scrolls of the locked components.
    void UnlockAndEndScrolls();

    // The place of a component that snaps back. ---------------------------------------------------
    //
    // A picker, for example, snaps back to a row after each step. It stores the place to which the
    // step had moved it, and goes on from there with the next step. So slow steps add up. Each
    // component decides what the two numbers of its place mean.

    static void StorePlace(UIComponent& component, const Vector2<int>& place);
    /// Drops the place of the component. Call it when the application scrolls the component.
    static void ForgetPlace(const UIComponent& component);
    /// Returns the stored place of the component, from which the present step goes on, and drops
    /// it. Returns nothing if there is no place, or if the lock has ended since: after a pause, the
    /// step starts from where the component rests.
    static std::optional<Vector2<int>> TakePlace(const UIComponent& component);

private:
    struct SourceState {
        bool isLocked = false;
        SharedDataPointer<UIComponent> lockedComponent;
        /// The scroller of the locked component. May be null.
        UnifiedNonTouchScroller* scroller = nullptr;
        int64_t lastStepNs = 0;
        Vector2<float> pointer;  // at the last step
    };

    struct Place {
        SharedDataPointer<UIComponent> component;
        Vector2<int> place;
    };

    /// While the root offers no step to its components, the lock stops nothing.
    bool IsInForce() const { return isStepOffered_ && states_[source_].isLocked; }
    /// Also drops the places of components that have been destroyed.
    void DropPlace(const UIComponent& component);

    std::array<SourceState, SOURCES> states_;
    Source source_ = CROWN;
    bool isStepOffered_ = false;
    std::vector<Place> places_;  // one for each component: the user may turn two alternately
};

}  // namespace KIVO::QOR
