#include "qor/event/kept_turn.h"

#include <cmath>
#include <utility>

#include "base/clock.h"
#include "qor/component/ui_component.h"

namespace KIVO::QOR {

bool KeptTurn::GoesOn(Source source, const Vector2<float>& pointer, float density) {
    source_ = source;
    Turn& turn = turns_[source];
    const int64_t now = SteadyClock::NowNs();
    const std::chrono::nanoseconds pause(now - std::exchange(turn.lastStepNs, now));
    const Vector2<float> way = pointer - std::exchange(turn.pointer, pointer);
    turn.kept &= pause < REST && std::hypot(way.x, way.y) <= SLOP_VP * density;
    return turn.kept;
}

void KeptTurn::Keep(UIComponent& component) {
    Turn& turn = turns_[source_];
    if (!std::exchange(turn.kept, true)) {
        turn.keeper = &component;
    }
}

}  // namespace KIVO::QOR
