#include "qor/event/kept_turn.h"

#include <cmath>
#include <utility>

#include "base/clock.h"
#include "qor/component/ui_component.h"

namespace KIVO::QOR {

bool KeptTurn::GoesOn(const Source& source, float density) {
    const Source last = std::exchange(source_, source);
    const int64_t now = SteadyClock::NowNs();
    const std::chrono::nanoseconds pause(now - std::exchange(lastStepNs_, now));
    const Vector2<float> way = source.pointer - last.pointer;
    kept_ &= last.wheel == source.wheel && last.ctrl == source.ctrl && pause < REST &&
             std::hypot(way.x, way.y) <= SLOP_VP * density;
    return kept_;
}

void KeptTurn::Keep(UIComponent& component) {
    if (!std::exchange(kept_, true)) {
        keeper_ = &component;
    }
}

}  // namespace KIVO::QOR
