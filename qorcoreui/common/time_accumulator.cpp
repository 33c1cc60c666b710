/*
 * Scales each time step by the current factor and adds it to a total, which is clamped to the
 * range of uint64_t.
 */
#include "qorcoreui/common/time_accumulator.h"

namespace KIVO::QOR {

void TimeAccumulator::Start() {
    active_ = true;
    factor_ = baseFactor_;
}

void TimeAccumulator::Stop() {
    active_ = false;
    elapsed_ = 0;
}

void TimeAccumulator::Update(unsigned long delta) {
    if (!active_) {
        return;
    }
    const float total = static_cast<float>(delta) * factor_ + static_cast<float>(elapsed_);
    // As a float, UINT64_MAX is rounded up to 2^64. So `>=` stops each total that the cast below
    // could not represent.
    if (total >= static_cast<float>(UINT64_MAX)) {
        elapsed_ = UINT64_MAX;
        return;
    }
    elapsed_ = total > 0 ? static_cast<uint64_t>(total) : 0;
}

}  // namespace KIVO::QOR
