#include "base/system_clock.h"

#include <atomic>

namespace KIVO::QOR {
namespace {

constexpr SystemClock::TimePoint NOT_SET = SystemClock::TimePoint::min();

std::atomic<SystemClock::TimePoint> g_setTime{NOT_SET};

}  // namespace

SystemClock::TimePoint SystemClock::Now() {
    const TimePoint setTime = g_setTime.load(std::memory_order_relaxed);
    return setTime != NOT_SET
               ? setTime
               : std::chrono::floor<TimePoint::duration>(std::chrono::system_clock::now());
}

int64_t SystemClock::NowSeconds() {
    return std::chrono::floor<std::chrono::seconds>(Now()).time_since_epoch().count();
}

void SystemClock::Set(TimePoint time) {
    g_setTime = time;
}

void SystemClock::Release() {
    g_setTime = NOT_SET;
}

}  // namespace KIVO::QOR
