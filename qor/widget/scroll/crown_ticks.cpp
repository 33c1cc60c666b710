/*
 * Turns the steps of a crown rotation into vibrations. Steps add up in one signed distance, whose
 * sign decides which end of the content counts, and that end is checked before a weak tick.
 */
#include "qor/widget/scroll/crown_ticks.h"

#include <utility>

#include "qor/component/ui_component.h"

namespace KIVO::QOR {
namespace {

/// How far a component scrolls between two ticks, the short vibrations of the device.
constexpr float TICK_DISTANCE_VP = 30;

}  // namespace

void CrownTicks::StartRotation() {
    rotating_ = true;
    distance_ = 0;
}

void CrownTicks::Count(UIComponent& component, int step, bool atStart, bool atEnd) {
    if (!rotating_ || !component.IsVibrationEffectEnabled()) {
        return;
    }
    distance_ = SaturatingAdd(distance_, step);
    const int tickDistance = TruncToInt(component.GetDensity() * TICK_DISTANCE_VP);
    if (tickDistance <= 0 || distance_ == 0) {
        return;
    }
    const bool isAtBorder = distance_ > 0 ? atEnd : atStart;
    if (isAtBorder) {
        if (!std::exchange(borderTicked_, true)) {
            component.PerformVibrationEffect(UIComponent::CROWN_EFFECT_STRONG);
        }
        return;
    }
    borderTicked_ = false;
    if (distance_ > tickDistance || distance_ < -tickDistance) {
        // The remainder keeps its sign and counts towards the next tick. With a tick distance of
        // 60, a distance of 130 ticks once and leaves 10.
        distance_ %= tickDistance;
        component.PerformVibrationEffect(UIComponent::CROWN_EFFECT_WEAK);
    }
}

}  // namespace KIVO::QOR
