/*
 * Each window has one WheelLock in its WindowSceneManager, and the static functions reach it
 * through the component they are given. BeginStep selects the source whose state the later calls
 * read, so it has to come first in each step. LockIfScrolled sets the lock, and BeginStep or
 * Unlock clears it. For a component without a window, nothing is locked and no place is kept.
 */
#include "qor/event/wheel_lock.h"

#include <cmath>
#include <utility>

#include "base/clock.h"
#include "qor/component/ui_component.h"
#include "qor/component/window_scene_manager.h"
#include "qor/event/unified_non_touch_scroller.h"

namespace KIVO::QOR {

void WheelLock::BeginStep(Source source, const Vector2<float>& pointer, float density) {
    source_ = source;
    isStepOffered_ = true;
    SourceState& state = states_[source];
    const int64_t now = SteadyClock::NowNs();
    const std::chrono::nanoseconds pause(now - std::exchange(state.lastStepNs, now));
    const Vector2<float> offset = pointer - std::exchange(state.pointer, pointer);
    // This can only clear the lock, never set it. At a density of 2, a move of 32 pixels keeps the
    // lock and one of 33 ends it. A pause of exactly 600 ms ends it too.
    state.isLocked &= pause < REST && std::hypot(offset.x, offset.y) <= SLOP_VP * density;
}

bool WheelLock::IsScrollAllowed(const UIComponent& component) {
    WindowSceneManager* const window = component.GetWindowSceneManager().get();
    if (window == nullptr) {
        return true;
    }
    const WheelLock& lock = window->GetWheelLock();
    return !lock.IsInForce() || lock.GetLockedComponent() == &component;
}

bool WheelLock::LockIfScrolled(UIComponent& component, UnifiedNonTouchScroller* scroller,
                               bool hasScrolled) {
    WindowSceneManager* const window = component.GetWindowSceneManager().get();
    if (window == nullptr) {
        return hasScrolled;
    }
    WheelLock& lock = window->GetWheelLock();
    SourceState& state = lock.states_[lock.source_];
    // A lock whose component has been destroyed still counts here, so no other component takes it
    // over.
    if (hasScrolled && !state.isLocked) {
        state.isLocked = true;
        state.lockedComponent = &component;
        state.scroller = scroller;
    }
    return hasScrolled || lock.IsInForce();
}

void WheelLock::UnlockAndEndScrolls() {
    // A copy, since a listener may end the locks.
    for (const SourceState& state : std::array(states_)) {
        // The component owns its scroller, so the raw pointer is used only while the component
        // exists.
        if (state.lockedComponent && state.scroller != nullptr) {
            state.scroller->Finish();
        }
    }
    // This resets the whole object, so the stored places are dropped as well.
    Unlock();
}

void WheelLock::StorePlace(UIComponent& component, const Vector2<int>& place) {
    if (WindowSceneManager* const window = component.GetWindowSceneManager().get()) {
        window->GetWheelLock().DropPlace(component);
        window->GetWheelLock().places_.push_back({&component, place});
    }
}

void WheelLock::ForgetPlace(const UIComponent& component) {
    if (WindowSceneManager* const window = component.GetWindowSceneManager().get()) {
        window->GetWheelLock().DropPlace(component);
    }
}

std::optional<Vector2<int>> WheelLock::TakePlace(const UIComponent& component) {
    WindowSceneManager* const window = component.GetWindowSceneManager().get();
    if (window == nullptr) {
        return std::nullopt;
    }
    WheelLock& lock = window->GetWheelLock();
    std::optional<Vector2<int>> taken;
    for (const Place& each : lock.places_) {
        if (each.component == &component && lock.states_[lock.source_].isLocked) {
            taken = each.place;
        }
    }
    // The place goes even if the lock has ended, so no later step can start from it.
    lock.DropPlace(component);
    return taken;
}

void WheelLock::DropPlace(const UIComponent& component) {
    std::erase_if(places_, [&](const Place& each) {
        return !each.component || each.component == &component;
    });
}

}  // namespace KIVO::QOR
