#pragma once

#include <chrono>

namespace KIVO::QOR {

/// The date and time that clocks and pickers show. Tests can set it.
class SystemClock {
public:
    using TimePoint = std::chrono::sys_time<std::chrono::microseconds>;

    static TimePoint Now();
    /// Whole seconds since the epoch.
    static int64_t NowSeconds();

    /// Stops the clock at `time` until Release is called.
    static void Set(TimePoint time);
    static void Release();
};

}  // namespace KIVO::QOR
