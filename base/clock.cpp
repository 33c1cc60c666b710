#include "base/clock.h"

#include <atomic>
#include <chrono>
#include <limits>

namespace KIVO::QOR {
namespace {

constexpr int64_t RUNNING = std::numeric_limits<int64_t>::min();

std::atomic<int64_t> g_setTime{RUNNING};

}  // namespace

int64_t SteadyClock::NowNs() {
    const int64_t setTime = g_setTime.load(std::memory_order_relaxed);
    if (setTime != RUNNING) {
        return setTime;
    }
    const auto now = std::chrono::steady_clock::now().time_since_epoch();
    return std::chrono::duration_cast<std::chrono::nanoseconds>(now).count();
}

void SteadyClock::Set(int64_t nanoseconds) {
    g_setTime = nanoseconds;
}

void SteadyClock::Release() {
    g_setTime = RUNNING;
}

bool SteadyClock::IsSet() {
    return g_setTime != RUNNING;
}

int64_t TimeUtils::CurrentTimeMillis() {
    return SteadyClock::NowNs() / 1'000'000;
}

}  // namespace KIVO::QOR
