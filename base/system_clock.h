#pragma once

#include <chrono>

namespace KIVO::QOR {

/// The time of day, for all that shows one. Tests set it by hand.
class SystemClock {
public:
    using TimePoint = std::chrono::sys_time<std::chrono::microseconds>;

    static TimePoint Now();
    /// Whole seconds since the epoch.
    static int64_t NowSeconds();

    /// From now on Now returns `time`, until Release.
    static void Set(TimePoint time);
    static void Release();
};

}  // namespace KIVO::QOR
