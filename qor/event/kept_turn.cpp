/*
 * Decides which component a run of wheel or crown steps belongs to. For each step, BeginStep first
 * drops the claim of the keeper after too long a pause or too far a move. Then components ask
 * MayTurn and report to Keep, which makes the first one that has turned the keeper. The static
 * functions reach the shared state through the component's window; without a window, they restrict
 * nothing and remember nothing.
 */
#include "qor/event/kept_turn.h"

#include <cmath>
#include <utility>

#include "base/clock.h"
#include "qor/component/ui_component.h"
#include "qor/component/window_scene_manager.h"
#include "qor/event/unified_non_touch_scroller.h"

namespace KIVO::QOR {

void KeptTurn::BeginStep(Source source, const Vector2<float>& pointer, float density) {
    source_ = source;
    isOffered_ = true;
    Turn& turn = turns_[source];
    const int64_t now = SteadyClock::NowNs();
    const std::chrono::nanoseconds pause(now - std::exchange(turn.lastStepNs, now));
    const Vector2<float> way = pointer - std::exchange(turn.pointer, pointer);
    // Can only clear the claim, which Keep sets. The distance counts from the previous step, not
    // from the first: at a density of 2, the pointer may move by 32 between two steps.
    turn.kept &= pause < REST && std::hypot(way.x, way.y) <= SLOP_VP * density;
}

bool KeptTurn::MayTurn(const UIComponent& component) {
    WindowSceneManager* const window = component.GetWindowSceneManager().get();
    if (window == nullptr) {
        return true;
    }
    const KeptTurn& turn = window->GetKeptTurn();
    return !turn.isOffered_ || !turn.turns_[turn.source_].kept || turn.GetKeeper() == &component;
}

bool KeptTurn::Keep(UIComponent& component, UnifiedNonTouchScroller* scroller, bool hasTurned) {
    WindowSceneManager* const window = component.GetWindowSceneManager().get();
    if (window == nullptr) {
        return hasTurned;
    }
    KeptTurn& all = window->GetKeptTurn();
    Turn& turn = all.turns_[all.source_];
    if (hasTurned && !turn.kept) {
        turn.kept = true;
        turn.keeper = &component;
        turn.scroller = scroller;
    }
    return hasTurned || (all.isOffered_ && turn.kept);
}

void KeptTurn::Finish() {
    for (const Turn& turn : std::array(turns_)) {
        // The scroller belongs to the keeper, so its pointer is not used once the keeper has gone.
        // `kept` is not tested, because a scroll may outlast the claim.
        if (turn.keeper && turn.scroller != nullptr) {
            turn.scroller->Finish();
        }
    }
    End();
}

void KeptTurn::Leave(UIComponent& component, const Vector2<int>& place) {
    if (WindowSceneManager* const window = component.GetWindowSceneManager().get()) {
        window->GetKeptTurn().left_ = &component;
        window->GetKeptTurn().leftAt_ = place;
    }
}

void KeptTurn::Forget(const UIComponent& component) {
    WindowSceneManager* const window = component.GetWindowSceneManager().get();
    if (window != nullptr && window->GetKeptTurn().left_ == &component) {
        window->GetKeptTurn().left_ = {};
    }
}

std::optional<Vector2<int>> KeptTurn::TakeUp(const UIComponent& component) {
    WindowSceneManager* const window = component.GetWindowSceneManager().get();
    if (window == nullptr) {
        return std::nullopt;
    }
    KeptTurn& turn = window->GetKeptTurn();
    // The exchange comes first, so that each query clears the place, even one by another component
    // or after a rest.
    const bool goesOn =
        std::exchange(turn.left_, {}) == &component && turn.turns_[turn.source_].kept;
    return goesOn ? std::optional(turn.leftAt_) : std::nullopt;
}

}  // namespace KIVO::QOR
