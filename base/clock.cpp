/*
 * Every reader gets either the real steady clock or one fixed time shared by all threads. Set
 * stores that time, and Release puts back the marker NOT_SET, which lets real time through again.
 */
#include "base/clock.h"

#include <atomic>
#include <chrono>
#include <limits>

namespace KIVO::QOR {
namespace {

// The smallest value serves as the marker, so 0 and the other negative times can still be set.
constexpr int64_t NOT_SET = std::numeric_limits<int64_t>::min();

std::atomic<int64_t> g_setTime{NOT_SET};

}  // namespace

int64_t SteadyClock::NowNs() {
    // Loaded once: a second load after the check could return NOT_SET as a time if another thread
    // called Release in between.
    const int64_t setTime = g_setTime.load(std::memory_order_relaxed);
    if (setTime != NOT_SET) {
        return setTime;
    }
    const auto now = std::chrono::steady_clock::now().time_since_epoch();
    return std::chrono::duration_cast<std::chrono::nanoseconds>(now).count();
}

void SteadyClock::Set(int64_t nanoseconds) {
    g_setTime = nanoseconds;
}

void SteadyClock::Release() {
    g_setTime = NOT_SET;
}

bool SteadyClock::IsSet() {
    return g_setTime != NOT_SET;
}

int64_t TimeUtils::CurrentTimeMillis() {
    return SteadyClock::NowNs() / 1'000'000;
}

}  // namespace KIVO::QOR
