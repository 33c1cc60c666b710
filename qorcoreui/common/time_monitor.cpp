/*
 * Turns pairs of Begin and End into a list of durations, and computes sums and averages over a
 * range of that list. The flag `active_` pairs the calls: an End without a Begin adds nothing.
 */
#include "qorcoreui/common/time_monitor.h"

#include <algorithm>
#include <numeric>

#include "base/clock.h"

namespace KIVO::QOR {

void TimeMonitor::Reset() {
    active_ = false;
    samples_.clear();
}

void TimeMonitor::Begin() {
    if (active_) {
        return;
    }
    beginNs_ = SteadyClock::NowNs();
    active_ = true;
}

size_t TimeMonitor::End() {
    if (active_) {
        samples_.push_back((SteadyClock::NowNs() - beginNs_) / 1000);  // in microseconds
        active_ = false;
    }
    return samples_.size();
}

uint64_t TimeMonitor::GetTotalTime(unsigned long from, unsigned long to) const {
    // An end beyond the last sample is cut back, so callers may pass a large number to mean all
    // samples.
    to = std::min(to, samples_.size());
    if (from >= to) {
        return 0;
    }
    // The type of the start value is the type of the sum. A plain 0 would add up in an int.
    return std::accumulate(samples_.begin() + from, samples_.begin() + to, uint64_t{0});
}

uint64_t TimeMonitor::GetAverageTime(unsigned long from, unsigned long to) const {
    to = std::min(to, samples_.size());
    if (from >= to) {
        return 0;
    }
    const uint64_t count = to - from;
    const uint64_t total = GetTotalTime(from, to);
    // Compares in integers whether the remainder is more than half of the count. For 62 / 3 the
    // remainder is 2, and 4 > 3 gives 21. For 51 / 2 it is 1, and 2 > 2 is false, so the result
    // stays 25.
    const bool roundsUp = 2 * (total % count) > count;
    return total / count + (roundsUp ? 1 : 0);
}

}  // namespace KIVO::QOR
